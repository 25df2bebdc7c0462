/*
 * Dresses damage numbers, hit sparks, deaths and buffs, and finds each damage number a place. One
 * table maps the damage type to a colour, scale and spark, and serves both numbers and sparks.
 * SetInfo must scale the number and note its source before TakeLine, which measures the one and
 * compares the other. TakeLine works on a list shared by all numbers, so showing one can end
 * others.
 */
#include "game/battle/units/effects/SmallEffects.h"

#include "engine/animate/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Text.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Player.h"
#include "game/core/app/AnimatorId.h"

namespace {

// The look of the damage number and of the hit effect, for each kind of damage.
struct Look {
    eDamageType type;
    Color color;
    float scale;
    // 0 means no spark, and HitEffect::Play then leaves the animator alone.
    int32_t spark = 0;
};

constexpr Look looks[] = {
    {eDamageType::Normal, {1, 1, 1}, 1.5f, AnimatorId::HIT_EFFECT_2_ANI},
    {eDamageType::Critical_1, {1, 0.75f, 0.16f}, 1.7f, AnimatorId::HIT_EFFECT_3_ANI},
    {eDamageType::Critical_2, {0, 0.91f, 1}, 1.9f, AnimatorId::HIT_EFFECT_4_ANI},
    {eDamageType::Critical_3, {0.76f, 0.47f, 1}, 2.3f, AnimatorId::HIT_EFFECT_5_ANI},
    {eDamageType::Critical_4, {1, 0.2f, 1}, 2.6f, AnimatorId::HIT_EFFECT_6_ANI},
    {eDamageType::Need_Stat, {0.5f, 0.5f, 0.5f}, 1.5f, AnimatorId::HIT_EFFECT_1_ANI},
    {eDamageType::Heal, {0.15f, 1, 0.21f}, 1.6f},
    {eDamageType::Enemy, {1, 0, 0}, 1.2f},
};

Look LookOf(eDamageType type) {
    // A type without a row gets white letters at scale 1.5 and no spark.
    auto* look = std::ranges::find(looks, type, &Look::type);
    return look != std::end(looks) ? *look : Look{type, {1, 1, 1}, 1.5f};
}

// Dark enough for every colour of the letters to stand out.
Color OutlineOf(eDamageType type, ePlayerType attacker) {
    // Red needs a light outline on a hero, who turns red too.
    if (type == eDamageType::Enemy) return {1, 1, 1};
    switch (attacker) {
        case ePlayerType::zoffle:
            return {0.62f, 0.05f, 0.05f};
        case ePlayerType::dorvik:
            return {0.04f, 0.36f, 0.08f};
        case ePlayerType::pelmora:
            return {0.4f, 0.06f, 0.58f};
        case ePlayerType::quillo:
            return {0.04f, 0.18f, 0.62f};
        default:
            return {0.04f, 0.02f, 0.1f};
    }
}

bool Meet(Rect a, Rect b) {
    // Areas that only share an edge don't meet.
    Rect both = a.Overlap(b);
    return both.w > 0 && both.h > 0;
}

}  // namespace

void DamageHud::SetInfo(eDamageType type, std::string text, ePlayerType attacker) {
    Look look = LookOf(type);
    damageNumber->text = std::move(text);
    damageNumber->color = look.color;
    damageNumber->outlineColor = OutlineOf(type, attacker);
    Host().SetScale({look.scale, look.scale, 1});
    constexpr float usualCameraSize = 10;
    // A camera of size 15 gives 1.5, while one of 10 or less leaves the number at its usual size.
    float zoom = Camera::Main() ? std::max(Camera::Main()->size / usualCameraSize, 1.f) : 1;
    spot->SetScale({zoom, zoom, 1});
    Ref(Host().Get<Animator>())->Play("Rise");
    mSource = {attacker, type == eDamageType::Heal};
    TakeLine();
}

void DamageHud::TakeLine() {
    // The arena's ten fighters stand close, so each has room for one number only.
    auto* scene = Battlefield::Find();
    const int lines = scene && scene->EnemyTeam() ? 1 : 3;
    constexpr float letterWidth = 0.58f;  // of the font's size
    // Must come first, since the next pass reads through each reference. It also takes out this
    // number itself, which may still be listed from an earlier showing.
    std::erase_if(mShown, [this](auto& other) { return !other || other.Get() == this || !other->Host().IsActive(); });
    constexpr float sameTaker = 1.2f;
    std::erase_if(mShown, [this](auto& other) {
        Vec2 apart = other->Host().WorldPosition() - Host().WorldPosition();
        bool isOutdated = other->mSource == mSource && apart.Length() < sameTaker;
        if (isOutdated) other->End();
        return isOutdated;
    });
    spot->SetPosition(Vec2());
    const Object& canvas = *damageNumber->Host().Parent();
    float height = damageNumber->fontSize * canvas.WorldPlace().d;
    float width = height * letterWidth * float(damageNumber->text.size());
    Vec2 corner = canvas.WorldPosition() - Vec2{width, height} / 2;
    // The extra 0.05 keeps neighbouring lines from meeting: at a height of 1 they start 0, 1.05
    // and 2.1 above the corner.
    auto areaOf = [&](int line) { return Rect{corner.x, corner.y + float(line) * height * 1.05f, width, height}; };

    std::vector<Rect> faces;
    if (scene && lines > 1) {
        for (Player* hero : scene->MyTeam().Heroes())
            if (!hero->IsDead()) faces.push_back({hero->Pos().x - 0.7f, hero->Pos().y + 1, 1.4f, 1.2f});
    }
    auto coversFace = [&](int line) {
        return std::ranges::any_of(faces, [&](Rect face) { return Meet(face, areaOf(line)); });
    };

    // Prefers a line that covers no hero's face, then a free line, then the line whose latest number is the oldest.
    auto newestOn = [&](int line) {
        auto isThere = [&](auto& other) { return Meet(other->mArea, areaOf(line)); };
        // 0 if the line is free, otherwise the place of its newest number counted from the oldest:
        // if the second of three is the latest there, the result is 2.
        return mShown.rend() - std::find_if(mShown.rbegin(), mShown.rend(), isThere);
    };
    auto badness = [&](int line) { return std::pair(coversFace(line), newestOn(line)); };
    int best = 0;
    for (int line = 1; line < lines; ++line) {
        // Pairs compare the face first, and a tie keeps the lower line.
        if (badness(line) < badness(best)) best = line;
    }

    mArea = areaOf(best);
    spot->SetWorldPosition(Host().WorldPosition() + Vec2{0, mArea.y - corner.y});
    // Those ended here stay listed until the next call drops them as inactive.
    for (auto& other : mShown) {
        if (Meet(other->mArea, mArea)) other->End();
    }
    mShown.push_back(this);
}

void HitEffect::Play(eDamageType type) {
    if (int32_t spark = LookOf(type).spark) Ref(Host().Get<Animator>())->Play(spark);
}

void DeathEffect::DropItem() {
    if (auto* scene = Battlefield::Find()) scene->effects.ShowDropItem(Host().WorldPosition());
}

void BuffEffect::End() {
    SetActive(false);
    buffing->SetActive(true);
}
