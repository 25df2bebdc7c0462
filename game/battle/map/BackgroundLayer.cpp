/*
 * Scatters copies of one sprite over a strip once, then paints them with sway, twinkle and a shift
 * that follows the camera. BackgroundAnimation only advances the offset of the layer on its own
 * object, and Paint wraps the copies around.
 */
#include "game/battle/map/BackgroundLayer.h"

#include <numbers>

#include "engine/draw/Camera.h"
#include "engine/time/Clock.h"

void BackgroundLayer::OnCreate() {
    if (!sprite) return;
    // A random generator of its own, so that the landscape doesn't influence the random numbers of the fight.
    std::mt19937 dice(uint32_t(count * 7919 + int(Host().WorldPosition().y * 100) + int(size.high * 1000)));
    auto roll = [&] { return float(dice() % 1000) / 1000; };
    float width = sprite->source.w / sprite->pixelsPerUnit;
    // Each copy has a slot of its own: with a count of 4, copy 1 lies between 0.275 and 0.475 of
    // the strip.
    for (int i = 0; i < count; ++i) {
        mCopies.push_back({.along = (float(i) + 0.1f + 0.8f * roll()) / float(count),
                           .y = (roll() - 0.5f) * area.y,
                           .scale = std::lerp(size.low, size.high, roll()) / width,
                           .phase = roll() * 2 * std::numbers::pi_v<float>,
                           .isMirrored = roll() < 0.5f});
    }
    // Higher copies are painted first, so that lower ones cover them.
    std::ranges::stable_sort(mCopies, std::greater(), &Copy::y);
}

void BackgroundLayer::Paint(Painter& painter) {
    Camera* camera = Camera::Main();
    if (!camera) return;
    Rect sight = camera->Sight();
    Affine strip = Host().WorldPlace();
    // At distance 0 the strip stays in the world; at 1 it moves along with the camera.
    strip.x += sight.Center().x * distance;
    Painter own = painter;
    own.additive |= additive;
    for (auto& copy : mCopies) {
        float along = copy.along - offset;
        // Only the fraction counts: an along of -0.3 becomes 0.7, which is 0.2 of the width right
        // of the middle.
        Vec2 at = strip * Vec2{(along - std::floor(along) - 0.5f) * area.x, copy.y};
        if (std::abs(at.x - sight.Center().x) > sight.w / 2 + size.high) continue;
        float wave = float(std::sin(Clock::I().Now() * 1.4 + copy.phase));
        float height = copy.scale * strip.d, lean = wave * sway * std::numbers::pi_v<float> / 180;
        Color shade = color;
        // With a twinkle of 0.4, the alpha swings between 60% and 100% of the colour's own.
        shade.a *= 1 - twinkle * (wave + 1) / 2;
        own.Draw(*sprite, {copy.isMirrored ? -copy.scale : copy.scale, 0, lean * height, height, at.x, at.y}, shade);
    }
}

void BackgroundAnimation::OnUpdate() {
    float& offset = Ref(Host().Get<BackgroundLayer>())->offset;
    offset = std::fmod(offset + Clock::I().Delta() * mSpeed, 1.f);
}
