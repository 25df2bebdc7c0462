// The outlines by which things in the world notice each other. Whenever one begins or ceases to overlap another, every
// component beside it, and beside the body that it belongs to, hears of it (Component::OnTriggerEnter and OnTriggerExit).
// Outlines move, turn, grow and are mirrored with their object.
#pragma once

#include "engine/object/Object.h"

class RigidBody;
struct PlacedCollider;

class Collider : public Component {
    COMPONENT(Collider, offset, solid)

public:
    // From the object's place, in its own units.
    Vec2 offset;
    // Solid colliders don't notice each other. Those that belong to no body are fences: they stop the solid colliders of
    // bodies.
    bool solid = false;

    // The body at or above its object, or null.
    RigidBody* Body() const;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    friend class Physics;
    PlacedCollider* mPlaced = nullptr;  // while it is shown
};

class CircleCollider : public Collider {
    COMPONENT(CircleCollider, radius)

public:
    float radius = 0.5f;
};

class BoxCollider : public Collider {
    COMPONENT(BoxCollider, size)

public:
    Vec2 size{1, 1};
};
