/*
 * Resolves a property name once, to an owner and perhaps the address of a field, and then reads
 * and writes through these two. The constructor picks them by kind; Get and Set switch on the same
 * kind to know what type the address has, so the three must agree. Both check the owner first:
 * without one, Get gives an empty value and Set does nothing.
 */
#include "engine/animate/Property.h"

#include "engine/ui/RectTransform.h"

Property::Kind Property::KindOf(std::string_view name) {
    static constexpr std::pair<std::string_view, Kind> kinds[] = {
        {"position", Kind::Position}, {"angle", Kind::Angle}, {"scale", Kind::Scale},
        {"color", Kind::Color},       {"alpha", Kind::Alpha}, {"sprite", Kind::Sprite},
    };
    for (auto& [known, kind] : kinds) {
        if (name == known) return kind;
    }
    return Kind::Number;
}

template <class T>
bool Property::FindField(Object& object, std::string_view name) {
    // The first component with a field of this name and exactly this type wins. A field of the
    // same name but another type is passed over, because Get and Set cast the address without a
    // further check.
    for (auto& component : object.Components()) {
        const Field* field = component->Class().Find(name);
        if (!field || field->type != &typeOf<T>) continue;
        mOwner = component.get();
        mField = field->In(component.get());
        return true;
    }
    return false;
}

Property::Property(Object& object, std::string_view name) : mKind(KindOf(name)) {
    switch (mKind) {
        case Kind::Position:
            mOwner = &object;
            // An element of a screen is moved through its RectTransform. The owner has to be that
            // component then, since the address points into it.
            if (auto* rect = object.Get<RectTransform>()) mOwner = rect, mField = &rect->position;
            return;
        case Kind::Angle:
        case Kind::Scale:
            mOwner = &object;
            return;
        case Kind::Color:
            FindField<Color>(object, name);
            return;
        case Kind::Alpha:
            if (FindField<float>(object, name)) return;
            // The address moves on from the colour to its fourth number, so that Get and Set can
            // treat both sorts of alpha as a plain float.
            if (FindField<Color>(object, "color")) mField = &static_cast<Color*>(mField)->a;
            return;
        case Kind::Sprite:
            FindField<SpritePtr>(object, name);
            return;
        case Kind::Number:
            FindField<float>(object, name);
            return;
    }
}

Property::Value Property::Get() const {
    if (!mOwner) return {};
    switch (mKind) {
        case Kind::Position: {
            Vec2 position = mField ? *static_cast<Vec2*>(mField) : Vec2(Target().Position());
            return {{position.x, position.y}, {}};
        }
        case Kind::Angle:
            return {{Target().Angles().z}, {}};
        case Kind::Scale:
            return {{Target().Scale().x, Target().Scale().y}, {}};
        case Kind::Color: {
            auto& color = *static_cast<Color*>(mField);
            return {{color.r, color.g, color.b}, {}};
        }
        case Kind::Sprite:
            return {{}, *static_cast<SpritePtr*>(mField)};
        case Kind::Alpha:
        case Kind::Number:
            return {{*static_cast<float*>(mField)}, {}};
    }
    return {};
}

void Property::Set(const Value& value) {
    if (!mOwner) return;
    // Kinds with fewer than three numbers ignore the rest, which Get leaves at zero so that two
    // values compare equal.
    auto [x, y, z] = value.numbers;
    switch (mKind) {
        case Kind::Position:
            if (mField) {
                *static_cast<Vec2*>(mField) = {x, y};
            } else {
                // Only x and y are animated; the depth is read back and kept. Angle and scale keep
                // their other axes in the same way.
                Target().SetPosition({x, y, Target().Position().z});
            }
            return;
        case Kind::Angle:
            Target().SetAngles({Target().Angles().x, Target().Angles().y, x});
            return;
        case Kind::Scale:
            Target().SetScale({x, y, Target().Scale().z});
            return;
        case Kind::Color: {
            auto& color = *static_cast<Color*>(mField);
            // Keeps the alpha, so that a colour and a fade can run on the same field.
            color = {x, y, z, color.a};
            return;
        }
        case Kind::Sprite:
            *static_cast<SpritePtr*>(mField) = value.sprite;
            return;
        case Kind::Alpha:
        case Kind::Number:
            *static_cast<float*>(mField) = x;
            return;
    }
}
