/*
 * Gives all units their frame update, their facing, their movement within the map and the flash of
 * a hit. OnUpdate drives it: it fades a running flash and then calls the derived class's Tick,
 * which can use LookAhead and MoveTo. The flash is state that spans frames: TakeDmged starts it,
 * FadeFlash weakens it and finally clears it, and OnHide cuts it short.
 */
#include "game/battle/units/WorldUnit.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "game/battle/units/Battlefield.h"

WorldUnit* WorldUnit::Of(const Collider& collider) {
    auto* unit = collider.Host().GetAbove<WorldUnit>();
    // A collider below a unit in the hierarchy needn't be its body, so the unit itself decides
    // whether this one counts.
    return unit && unit->CmpCheckCollider(collider) ? unit : nullptr;
}

void WorldUnit::OnCreate() {
    mRigidbody = Host().Get<RigidBody>();
    mBattlefield = Battlefield::Find();
}

void WorldUnit::OnHide() {
    // Without this, a unit hidden in the middle of a flash would come back still tinted.
    mFlash.reset();
    SetFlashAmountAll(0);
}

void WorldUnit::OnUpdate() {
    float seconds = Clock::I().Delta();
    if (seconds <= 0) return;
    // Fading comes before Tick, so a flash that starts during Tick isn't weakened in the same
    // frame.
    if (mFlash) FadeFlash(seconds);
    Tick(seconds);
}

// ---- Place ----

// The best point by `isBetter`. If several are equal, the first one counts.
template <class Better>
static Vec2 BestPoint(const std::vector<Ref<Object>>& points, Vec2 from, Better isBetter) {
    // `points` must not be empty. Both callers check this and use the unit's position instead.
    Vec2 best = points.front()->WorldPosition();
    for (size_t i = 1; i < points.size(); ++i) {
        Vec2 point = points[i]->WorldPosition();
        if (isBetter((point - from).Length(), (best - from).Length())) best = point;
    }
    return best;
}

Vec2 WorldUnit::GetNearHitPos(Vec2 from) const {
    return mHitTF.empty() ? Pos() : BestPoint(mHitTF, from, std::less());
}

Vec2 WorldUnit::GetFarHitPos(Vec2 from) const {
    return mHitTF.empty() ? Pos() : BestPoint(mHitTF, from, std::greater());
}

Vec2 WorldUnit::Scatter(Vec2 point) const {
    if (!mHitRandom) return point;
    // Each coordinate moves by at most mHitDist. With a reach of 0.5 and draws of 0.4 and -1, the
    // offset is (0.2, -0.5).
    float reach = Random::Range(0.f, mHitDist);
    return point + Vec2{Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)} * reach;
}

void WorldUnit::LookTarget(Vec2 dir) {
    Vec3 angles{0, dir.x < 0 ? 0.f : 180.f, 0};
    if (angles != Host().Angles()) Host().SetAngles(angles);
}

void WorldUnit::LookAhead(Vec2 dir) {
    constexpr float moment = 0.1f;
    bool looksLeft = Host().Angles().y == 0;
    // Any frame in which facing and direction agree sets the count back to 0. With frames of 0.04
    // seconds, the count goes 0.04, 0.08, 0.12, and the unit turns in the third.
    mLookedBack = looksLeft == (dir.x < 0) ? 0 : mLookedBack + Clock::I().Delta();
    if (mLookedBack <= moment) return;
    mLookedBack = 0;
    LookTarget(dir);
}

Vec2 WorldUnit::Within(Vec2 pos) const {
    // If the bounds are ever crossed, the lower one wins, whereas std::clamp would be undefined.
    auto within = [](float value, float low, float high) { return std::max(low, std::min(value, high)); };
    return {within(pos.x, minPos.x, maxPos.x), within(pos.y, minPos.y, maxPos.y)};
}

void WorldUnit::MoveTo(Vec2 pos) {
    mRigidbody->MovePosition(Within(pos));
}

// ---- The flash of a hit ----

void WorldUnit::TakeDmged(float strength, float seconds) {
    if (mFlash) return;
    mFlash = Flash{strength, seconds};
    SetFlashAmountAll(strength);
}

void WorldUnit::FadeFlash(float seconds) {
    Flash& flash = *mFlash;
    if (flash.elapsed >= flash.seconds) {
        mFlash.reset();
        return SetFlashAmountAll(0);
    }
    flash.elapsed += seconds;
    // What is left of it after a sixtieth of a second.
    float rest = 1 - std::min(flash.elapsed * flash.seconds, 1.f);
    // The exponent adapts the fading to the frame time: it is 1 at 60 frames a second and 2 at 30.
    flash.strength *= std::pow(rest, seconds * 60);
    SetFlashAmountAll(flash.strength);
}

// A white flash would hide the outlines, so a monster only becomes a little brighter. A hero's flash is longer and
// stronger, so he turns red instead.
void WorldUnit::SetFlashAmountAll(float amount) {
    bool isHero = GetTeam() != nullptr;
    // At an amount of 1, green and blue fall to 0.45; at 0 the colour is plain white again. Alpha
    // is kept, so a sprite that is partly transparent stays so.
    float rest = 1 - amount * 0.55f;
    for (auto& picture : mSpriteRenderers) {
        if (!picture) continue;
        if (isHero) {
            picture->color = {1, rest, rest, picture->color.a};
        } else {
            picture->flash = amount * 0.6f;
        }
    }
}
