#include "game/battle/units/effects/HpBar.h"

#include "engine/time/Clock.h"

void HpBar::ShowHp(float rate) {
    mHpGageTF->SetScale({rate, 1, 1});
    mShowTime = 0;
    SetActive(true);
}

void HpBar::OnLateUpdate() {
    if (mTagetShowTime >= 0 && mShowTime > mTagetShowTime) return SetActive(false);
    mShowTime += Clock::I().Delta();
    // It empties to the left, wherever its unit looks.
    if (Host().WorldPlace().a < 0) Host().SetAngles({0, 180 - Host().Angles().y, 0});
}
