/*
 * Shows the ground and turns a monster's number into the position of a marker.
 */
#include "game/battle/scene/MainBGCtrler.h"

void MainBGCtrler::SetBG(const tc_stage_bg&) {
    mNormalStage->SetActive(true);
}

Vec2 MainBGCtrler::GetSpawnPos(int wave, int index) const {
    // Wave 2, index 1 gives 7; with six markers that wraps round to marker 1.
    return mWave1SpawnPos.at(size_t(wave * 3 + index) % mWave1SpawnPos.size())->WorldPosition();
}
