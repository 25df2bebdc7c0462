// Finds out which colliders overlap. In this game nothing falls or bounces, so no forces are worked out: Box2D compares
// the outlines, and the search for those that are near each other is our own. Box2D's search notices a pair only when
// one of the two is pushed by forces, and would have to make every outline anew when a unit turns round.
#pragma once

#include <vector>

#include "engine/math/Math.h"

class Collider;
class RigidBody;

class Physics {
public:
    // Runs one physics step: moves the bodies by their velocities and reports the overlaps that began or ended.
    static void Step();

    // The shown colliders that overlap a circle, or hold a point.
    static std::vector<Collider*> Within(Vec2 center, float radius);
    static std::vector<Collider*> At(Vec2 point) { return Within(point, 0); }

private:
    friend class Collider;
    friend class RigidBody;

    static void Enter(Collider& collider);
    // Ends the collider's overlaps at once, so that it starts afresh if it is shown again elsewhere.
    static void Leave(Collider& collider);
    static void Move(RigidBody& body, Vec2 position);

    static void Tell(Collider& first, Collider& second, bool begins);
    static void TellOne(Collider& self, Collider& other, bool begins);
};
