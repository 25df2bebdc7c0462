// The game fights by itself, so players leave it running. This cover is for that: the field isn't drawn, the sound is
// off and few frames are shown, while the stages go on below it. It tells the time, the battery, the stage and what has
// been gained meanwhile. Only its slider wakes the game; the back key doesn't.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Slider.h"
#include "game/battle/scene/StageTotals.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/RewardSlot.h"

class SleepMod : public UIBase {
    COMPONENT(SleepMod, mUnlock, mCover, mDumyCam, animator, mTimeLabel, mBatteryImage, mBatteryLabel, mCurStageLabel,
              mCurPlayTimeLabel, mBtnRewardInfo, mRewardInfo, mRewardScroll)
    ACTIONS(SleepMod, OnClickShowRewardInfo, OnClickCloseRewardInfo)

public:
    static constexpr const char* path = "01_Contents/UI/SleepMod/RES/Bundle/SleepMod";

    void OnClickShowRewardInfo();
    void OnClickCloseRewardInfo();
    // Modes that are tried again and again go on below it.
    void Leave() override {}

private:
    void OnShow() override;
    void OnHide() override;
    void OnUpdate() override;

    // SetGame wakes the game or puts it to sleep. ShowField does so only for the picture of the field.
    void SetGame(bool active);
    void ShowField(bool show);
    // Called as the slider moves. Returns true when it has reached its end.
    bool CheckUnlockGage();
    void RefreshCurStage();
    void DisplayBatteryGageAndTIme();

    Ref<Slider> mUnlock;
    // What fades as the slider moves.
    Ref<CanvasGroup> mCover;
    // A camera that shows nothing and replaces the field's camera during sleep.
    Ref<Object> mDumyCam;
    Ref<Animator> animator;
    Ref<Text> mTimeLabel, mBatteryLabel, mCurStageLabel, mCurPlayTimeLabel;
    Ref<Image> mBatteryImage;
    Ref<Object> mBtnRewardInfo, mRewardInfo;
    Ref<RewardGrid> mRewardScroll;

    PlayClock mPlayTime;
    RewardTotals totalRewardInfos;
    int mAwakeFrameRate = 0;
};

// Sends the game to sleep when nobody has touched it for a while, unless the player has switched that off.
class AutoSleep : public Component {
    COMPONENT(AutoSleep, mAutoSleepTargetTime)

private:
    void OnCreate() override;
    void OnUpdate() override;

    // In seconds of game time.
    float mAutoSleepTargetTime = 600;
    double mAccumSleepTime = 0;
};
