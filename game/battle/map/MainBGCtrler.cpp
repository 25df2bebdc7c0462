/*
 * Puts up one background at a time and answers where things stand on the map. SetBG takes down the
 * old background before it puts up the new one. mLoaded carries each path from PutUp to
 * CloseBundle, which unloads them on a change or when the component is destroyed. The position
 * getters share small lookups that differ in what an index without a spot gives: a reused spot,
 * the first one, or the origin.
 */
#include "game/battle/map/MainBGCtrler.h"

#include "engine/math/Random.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/tables/StageTables.h"

// ---- The background ----

void MainBGCtrler::SetBG(const tc_stage_bg& tc) {
    // Stands before the early return, so that the fences vanish even when the same background is
    // set again.
    ShowFence(false);
    if (tc.TID == mShownTid) return;
    TakeDown();
    PutUp(tc);
}

void MainBGCtrler::PutUp(const tc_stage_bg& tc) {
    auto load = [&]<class T>(std::shared_ptr<const T>& asset, std::string_view name) {
        // For TID 7, normal_BG_L becomes
        // 01_Contents/World/WorldMainBG/7/RES/Bundle/Textures/normal_BG_L_7. The path is noted
        // before the load, so CloseBundle covers it whatever Load returns.
        mLoaded.push_back(fmt::format("01_Contents/World/WorldMainBG/{0}/RES/Bundle/Textures/{1}_{0}", tc.TID, name));
        asset = ResourceMgr::I().Load<T>(mLoaded.back());
    };
    bool isLair = tc.BOSS > 0;
    mNormalStage->SetActive(!isLair);
    mBossStage->SetActive(isLair);
    if (isLair) {
        load(mBG_Boss_Ground->sprite, "boss_BossGround");
        load(mBG_Boss_Obj->sprite, "boss_BossGroundObj");
        load(mBG_Boss_Sky->sprite, "boss_BossSKY");
        load(mBG_Boss_Bg->sprite, "boss_BossBG");
    } else {
        load(mBG_L->sprite, "normal_BG_L");
        load(mBG_R->sprite, "normal_BG_R");
    }
    TemplatePtr scenery;
    load(scenery, "Scenery");
    if (scenery) mScenery = &scenery->Clone(&Host());
    mShownTid = tc.TID;
}

void MainBGCtrler::TakeDown() {
    // The renderers let go of their pictures before CloseBundle unloads them. Both sets are
    // cleared, whichever was up.
    for (auto& picture : {mBG_L, mBG_R, mBG_Boss_Ground, mBG_Boss_Obj, mBG_Boss_Bg, mBG_Boss_Sky})
        picture->sprite = nullptr;
    if (mScenery) {
        mScenery->SetActive(false);
        mScenery->Destroy();
    }
    CloseBundle();
}

void MainBGCtrler::CloseBundle() {
    // The exchange empties mLoaded first, so a second call unloads nothing.
    for (auto& path : std::exchange(mLoaded, {})) ResourceMgr::I().UnLoadAsset(path, true);
}

void MainBGCtrler::OnDestroyed() {
    if (ResourceMgr::Exists()) CloseBundle();
}

// ---- Spots ----

namespace {

using Spots = std::vector<Vec2>;

bool Has(const auto& list, int index) {
    return index >= 0 && index < std::ssize(list);
}

Vec2 InTurn(const Spots& spots, int index) {
    // With 3 spots, index 5 gives spot 2. For an empty list, max prevents a division by zero, and
    // at(0) then throws.
    return spots.at(size_t(index) % std::max<size_t>(spots.size(), 1));
}

Vec2 OrFirst(const Spots& spots, int index) {
    return spots.at(Has(spots, index) ? size_t(index) : 0);
}

Vec2 OrOrigin(const Spots& spots, int index) {
    return Has(spots, index) ? spots[size_t(index)] : Vec2();
}

const Spots& OfWave(int wave, std::initializer_list<const Spots*> waves) {
    // With four lists, wave 4 falls back to the first. The result refers to a member, not to the
    // temporary initializer list, so it stays valid after the call.
    return *waves.begin()[Has(waves, wave) ? wave : 0];
}

}  // namespace

Vec2 MainBGCtrler::GetSpawnPos(int wave, int index) const {
    return InTurn(OfWave(wave, {&mWave1SpawnPos, &mWave2SpawnPos, &mWave3SpawnPos, &mWave4SpawnPos}), index);
}

Vec2 MainBGCtrler::GetTimeAttackSpawnPos(int wave, int index) const {
    return InTurn(OfWave(wave, {&mTimeAttackWave1SpawnPos, &mTimeAttackWave2SpawnPos, &mTimeAttackWave3SpawnPos}),
                  index);
}

Vec2 MainBGCtrler::GetLimitDungeonSpawnPos(int wave, int index) const {
    return InTurn(OfWave(wave, {&mLimitDungeonWave1SpawnPos, &mLimitDungeonWave2SpawnPos, &mLimitDungeonWave3SpawnPos}),
                  index);
}

Vec2 MainBGCtrler::GetDemolitionSpawnPos(int index) const {
    return InTurn(mDemolitionSpawnPos, index);
}

Vec2 MainBGCtrler::GetPuzzleSpawnPos(int index) const {
    return OrFirst(mPuzzleSpawnPos, index);
}

Vec2 MainBGCtrler::GetBigBossSpawnPos(eBigBossType type) const {
    return OrFirst(mBigBossSpwanPos, int(type));
}

Vec2 MainBGCtrler::GetExplosionPos(int index) const {
    return OrFirst(mExplosionPos, index);
}

Vec2 MainBGCtrler::GetBossMeteorPos(int index) const {
    return OrOrigin(mBossMeteorPos, index);
}

Vec2 MainBGCtrler::GetEventMeteorPos(int index) const {
    // Without a spot the result is the exact origin, with no random offset.
    if (!Has(mEventMeteorPos, index)) return {};
    return mEventMeteorPos[size_t(index)] + Vec2{Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)};
}

Vec2 MainBGCtrler::GetEventCardPos(int index) const {
    return OrOrigin(mEventCardPos, index);
}

Vec2 MainBGCtrler::GetEventFlexPos(int index) const {
    return OrOrigin(mEventFlexPos, index);
}

// ---- Fences ----

void MainBGCtrler::OnFenceAll() {
    for (auto& fence : mAnimatorFence) fence->Play("FenceON");
    for (auto& collider : mObjFenceCollider) collider->SetActive(true);
}

void MainBGCtrler::OffFence(int index) {
    if (!Has(mAnimatorFence, index)) return;
    // The animator and the collider with the same index form one fence. If the collider list is
    // shorter, at() throws before the animation starts.
    mObjFenceCollider.at(size_t(index))->SetActive(false);
    mAnimatorFence[size_t(index)]->Play("FenceOFF");
}
