// The ground that every content is fought on: its background, the fences of the limit dungeon, and the spawn points.
// The spots are points of the world, written in the map's template.
//
// A background is a bundle of its own, which is open only while it shows: the wide, soft pictures that the map puts up
// (two halves, or four layers in a lair), and the template of its scenery, which stands and moves before them.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "game/util/Enums.h"

struct tc_stage_bg;

class MainBGCtrler : public Component {
    COMPONENT(MainBGCtrler, mBG_L, mBG_R, mBG_Boss_Ground, mBG_Boss_Obj, mBG_Boss_Bg, mBG_Boss_Sky, mWave1SpawnPos,
              mWave2SpawnPos, mWave3SpawnPos, mWave4SpawnPos, mTimeAttackWave1SpawnPos, mTimeAttackWave2SpawnPos,
              mTimeAttackWave3SpawnPos, mDemolitionSpawnPos, mPuzzleSpawnPos, mLimitDungeonWave1SpawnPos,
              mLimitDungeonWave2SpawnPos, mLimitDungeonWave3SpawnPos, mDefenceSpawnPos, mLimitDungeonBossSpwanPos,
              mBossSpwanPos, mBigBossIntroCameraTime, mBigBossIntroCameraSize, mBigBossSpwanPos, mExplosionPos,
              mBossMeteorPos, mEventMeteorPos, mEventCardPos, mEventFlexPos, mNormalStage, mBossStage, mObjFence,
              mObjFenceCollider, mAnimatorFence)

public:
    // Shows this background, without fences.
    void SetBG(const tc_stage_bg& tc);

    // ---- Spawn points. Waves count from 0, and an unknown wave uses the points of the first. If there are more
    // monsters than points, the points are reused ----

    Vec2 GetSpawnPos(int wave, int index) const;
    Vec2 GetTimeAttackSpawnPos(int wave, int index) const;
    Vec2 GetLimitDungeonSpawnPos(int wave, int index) const;
    Vec2 GetDemolitionSpawnPos(int index) const;
    // An index past the end gives the first position.
    Vec2 GetPuzzleSpawnPos(int index) const;
    Vec2 GetDefenceSpawnPos() const { return mDefenceSpawnPos; }
    Vec2 GetBossSpawnPos() const { return mBossSpwanPos; }
    Vec2 GetLimitDungeonBossSpawnPos() const { return mLimitDungeonBossSpwanPos; }

    // ---- The entrance of a big boss: where it ends, how many seconds it takes, and the camera's size after it ----

    Vec2 GetBigBossSpawnPos(eBigBossType type) const;
    float GetBigBossIntroCameraTime(eBigBossType type) const { return mBigBossIntroCameraTime.at(size_t(type)); }
    float GetBigBossIntroCameraSize(eBigBossType type) const { return mBigBossIntroCameraSize.at(size_t(type)); }

    // ---- Where skills strike and cards fall ----

    // An index past the end gives the first position.
    Vec2 GetExplosionPos(int index) const;
    // For these, an index past the end gives the world's origin.
    int GetBossMeteorCount() const { return int(mBossMeteorPos.size()); }
    Vec2 GetBossMeteorPos(int index) const;
    int GetEventMeteorCount() const { return int(mEventMeteorPos.size()); }
    // The position plus a random offset of up to 1 on each axis.
    Vec2 GetEventMeteorPos(int index) const;
    int GetEventCardCount() const { return int(mEventCardPos.size()); }
    Vec2 GetEventCardPos(int index) const;
    int GetEventFlexCount() const { return int(mEventFlexPos.size()); }
    Vec2 GetEventFlexPos(int index) const;

    // ---- The fences of the limit dungeon, one after each wave ----

    void ShowFence(bool show) { mObjFence->SetActive(show); }
    // Closes all fences.
    void OnFenceAll();
    // Opens the fence with this index, if it exists.
    void OffFence(int index);

private:
    using Spots = std::vector<Vec2>;

    void OnDestroyed() override;
    void PutUp(const tc_stage_bg& tc);
    void TakeDown();
    void CloseBundle();

    Ref<Object> mNormalStage, mBossStage;
    Ref<SpriteRenderer> mBG_L, mBG_R, mBG_Boss_Ground, mBG_Boss_Obj, mBG_Boss_Bg, mBG_Boss_Sky;
    // The background that shows, and the paths of all that was loaded for it.
    int mShownTid = 0;
    Ref<Object> mScenery;
    std::vector<std::string> mLoaded;

    Spots mWave1SpawnPos, mWave2SpawnPos, mWave3SpawnPos, mWave4SpawnPos;
    Spots mTimeAttackWave1SpawnPos, mTimeAttackWave2SpawnPos, mTimeAttackWave3SpawnPos;
    Spots mLimitDungeonWave1SpawnPos, mLimitDungeonWave2SpawnPos, mLimitDungeonWave3SpawnPos;
    Spots mDemolitionSpawnPos, mPuzzleSpawnPos;
    Vec2 mDefenceSpawnPos, mLimitDungeonBossSpwanPos, mBossSpwanPos;
    Spots mExplosionPos, mBossMeteorPos, mEventMeteorPos, mEventCardPos, mEventFlexPos;

    // By eBigBossType.
    Spots mBigBossSpwanPos;
    std::vector<float> mBigBossIntroCameraTime, mBigBossIntroCameraSize;

    Ref<Object> mObjFence;
    std::vector<Ref<Object>> mObjFenceCollider;
    std::vector<Ref<Animator>> mAnimatorFence;
};
