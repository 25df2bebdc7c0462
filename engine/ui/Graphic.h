// Base of what an element of a screen shows: pictures, texts, and hit areas that show nothing.
#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/RectTransform.h"

class Graphic : public Component, public Drawable {
    COMPONENT(Graphic, color, hittable)

public:
    using Needs = RectTransform;
    Color color;
    // Whether presses reach it; one that isn't lets them through to what lies behind.
    bool hittable = true;

    RectTransform& Element() const;

    // The room that its content needs, for elements that don't name their size; negative when any size will do.
    virtual float ContentWidth() { return -1; }
    virtual float ContentHeight(float /*width*/) { return -1; }

protected:
    void OnCreate() override { Element(); }

private:
    mutable Ref<RectTransform> mRect;
};

// A new element with this component below a parent.
template <class T>
T& NewElement(std::string name, Object& parent) {
    Object& object = Object::New(std::move(name), &parent);
    if (!object.Get<RectTransform>()) object.Add<RectTransform>();
    if constexpr (std::is_same_v<T, RectTransform>) {
        return *object.Get<RectTransform>();
    } else {
        return object.Add<T>();
    }
}
