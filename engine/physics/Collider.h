// The shapes by which objects in the world detect each other. When two start or stop overlapping, the components on
// their objects and on their bodies' objects get Component::OnTriggerEnter or OnTriggerExit. A shape moves, turns,
// scales and is mirrored with its object.
#pragma once

#include "engine/object/Object.h"

class RigidBody;
struct PlacedCollider;

class Collider : public Component {
    COMPONENT(Collider, offset, solid)

public:
    // Offset from the object's position, in its local units.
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
    PlacedCollider* mPlaced = nullptr;  // set while the collider is active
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
