// One animatable value of an object: its position, angle, scale or a field of one of its components. Animations and
// tweens change objects only through this, so both move units of the world and elements of screens alike.
#pragma once

#include <array>

#include "engine/draw/Sprite.h"
#include "engine/object/Object.h"

class Property {
public:
    enum class Kind : uint8_t {
        Position,  // x and y; for a UI element, its offset from where the layout puts it
        Angle,     // degrees about the axis that looks out of the picture
        Scale,     // width and height
        Color,     // red, green and blue of the field `color`
        Alpha,     // the field `alpha`, or else the alpha of the field `color`
        Sprite,    // the field `sprite`
        Number,    // any other field that is a number
    };
    // The kind for a name: "position", "angle", "scale", "color", "alpha", "sprite", or Number for any other field.
    static Kind KindOf(std::string_view name);

    struct Value {
        std::array<float, 3> numbers{};
        SpritePtr sprite;
        bool operator==(const Value&) const = default;
    };

    Property() = default;
    // The property converts to false if the object has no such field.
    Property(Object& object, std::string_view name);
    explicit operator bool() const { return bool(mOwner); }

    Kind GetKind() const { return mKind; }
    Value Get() const;
    void Set(const Value& value);

private:
    Object& Target() const { return *static_cast<Object*>(mOwner.Get()); }
    template <class T>
    bool FindField(Object& object, std::string_view name);

    Kind mKind = Kind::Number;
    Ref<Mortal> mOwner;      // the component that has the field, or else the object itself
    void* mField = nullptr;  // null for position, angle and scale
};
