// Moves an object through the world. Nothing pushes it: the game says where it goes, and fences stop it on the way.
#pragma once

#include "engine/object/Object.h"

class RigidBody final : public Component {
    COMPONENT(RigidBody, velocity)

public:
    // Units a second; moves the body with every physics step.
    Vec2 velocity;

    Vec2 Position() const { return Host().WorldPosition(); }
    // Moves the object there at once, or as far as the fences let it; it slides along them.
    void MovePosition(Vec2 position);

private:
    void OnShow() override;
    void OnHide() override;
};
