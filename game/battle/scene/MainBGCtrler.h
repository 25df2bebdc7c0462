// The ground that every content is fought on, and the markers that say where things come onto it.
#pragma once

#include "engine/object/Object.h"

struct tc_stage_bg;

class MainBGCtrler : public Component {
    COMPONENT(MainBGCtrler, mNormalStage, mWave1SpawnPos, mBossSpwanPos)

public:
    void SetBG(const tc_stage_bg& tc);

    // Where the monster of this number comes, in one of the patterns of a wave.
    Vec2 GetSpawnPos(int wave, int index) const;
    Vec2 GetBossSpawnPos() const { return mBossSpwanPos->WorldPosition(); }

private:
    Ref<Object> mNormalStage;
    std::vector<Ref<Object>> mWave1SpawnPos;
    Ref<Object> mBossSpwanPos;
};
