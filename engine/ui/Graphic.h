// Base class of the visible parts of UI elements (images, texts) and of invisible hit areas.
#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/RectTransform.h"

class Graphic : public Component, public Drawable {
    COMPONENT(Graphic, color, hittable)

public:
    using Needs = RectTransform;
    Color color;
    // Whether it receives presses. If not, they pass through to what lies behind.
    bool hittable = true;

    RectTransform& Element() const {
        if (!mElement) mElement = Host().Get<RectTransform>();
        return *mElement;
    }

    // The room that its content needs, for elements that don't name their size; negative when any size will do.
    virtual float ContentWidth() { return -1; }
    virtual float ContentHeight(float /*width*/) { return -1; }

private:
    mutable Ref<RectTransform> mElement;
};

// A new element with this component below a parent.
template <class T>
T& NewElement(std::string name, Object& parent) {
    Object& object = Object::New(std::move(name), &parent);
    auto& element = object.Add<RectTransform>();
    if constexpr (std::is_same_v<T, RectTransform>) {
        return element;
    } else {
        return object.Add<T>();
    }
}
