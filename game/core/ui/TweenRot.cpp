/*
 * Adds rate times elapsed seconds to each angle and wraps it, keeping its sign: 370 becomes 10,
 * -370 becomes -10.
 */
#include "game/core/ui/TweenRot.h"

#include "engine/time/Clock.h"

void TweenRot::OnUpdate() {
    float seconds = Clock::I().Delta();
    auto turned = [&](float angle, float rate) { return rate == 0 ? 0 : std::fmod(angle + rate * seconds, 360.f); };
    Vec3 angles = Host().Angles();
    Host().SetAngles({turned(angles.x, mRotAxis.x), turned(angles.y, mRotAxis.y), turned(angles.z, mRotAxis.z)});
}
