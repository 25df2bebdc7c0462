/*
 * Puts a cover over the running battle that saves drawing and sound, and opens it by itself after
 * a time without touches. OnShow and OnHide call SetGame with opposite values, so what falling
 * asleep changes is restored on waking. In between, OnUpdate follows the slider, which fades the
 * cover, uncovers the field on the way and closes the screen at its end. AutoSleep does the
 * waiting and opens the same screen.
 */
#include "game/ui/hud/SleepMod.h"

#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "engine/math/Random.h"
#include "engine/ui/Input.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/RankInfoExtension.h"

namespace {

// At 30 frames a second with every third one drawn, the picture changes 10 times a second.
constexpr int sleepFrameRate = 30, sleepDrawInterval = 3;
// Positions of the slider at which the cover begins to fade, and at which the battle becomes visible.
constexpr float fadesFrom = 0.1f, showsFrom = 2 * fadesFrom;
constexpr float silence = -40;

}  // namespace

void SleepMod::OnShow() {
    UIBase::OnShow();
    // Must be read before SetGame lowers the rate, because ShowField restores this value.
    mAwakeFrameRate = Engine::I().targetFrameRate;
    // A slider left at its end by the last waking would close the screen at the first update.
    mUnlock->SetValue(0);
    mCover->alpha = 1;
    animator->Play(fmt::format("PLAY_{}", Random::Range(0, 4)));
    SetGame(false);

    mPlayTime.Start();
    totalRewardInfos = {};
    OnClickCloseRewardInfo();
    RefreshCurStage();
    DisplayBatteryGageAndTIme();
    GlobalEvent::RefreshSleepModStage.Add(shown, [this] { RefreshCurStage(); });
    GlobalEvent::RefreshSleepModReward.Add(shown, [this](auto& result) {
        totalRewardInfos.AddReward(result);
        // A closed list isn't filled. OnClickShowRewardInfo fills it from the totals when it
        // opens.
        if (mRewardInfo->IsActive()) mRewardScroll->SetItems(totalRewardInfos.Entries());
    });
}

void SleepMod::OnHide() {
    UIBase::OnHide();
    SetGame(true);
}

void SleepMod::OnUpdate() {
    if (CheckUnlockGage()) return SetActive(false);
    // Letting go early sends the slider back, and the next update covers the field again. The
    // check above comes first, so a slider released at its end still wakes the game.
    if (!Input::I().IsHeld()) mUnlock->SetValue(0);
    // Reading the battery takes long, so this happens only when the displayed time changes.
    if (mCurPlayTimeLabel->text != mPlayTime.Text()) DisplayBatteryGageAndTIme();
}

void SleepMod::SetGame(bool active) {
    // AutoSleep reads this flag and doesn't count while it is set.
    if (auto* scene = GameSceneManager::Find()) scene->effects.IsSleeping = !active;
    ShowField(active);
    if (!SoundManager::Exists()) return;
    auto& sound = SoundManager::I();
    if (active) return sound.RestoreVolumes();
    sound.SetBGMVolume(silence);
    sound.SetSFXVolume(silence);
    sound.SetVOICEVolume(silence);
}

// Runs at every update while the slider is below 0.1 or from 0.2 on, so it must stay harmless when
// repeated with the same value.
void SleepMod::ShowField(bool show) {
    Engine::I().targetFrameRate = show ? mAwakeFrameRate : sleepFrameRate;
    Engine::I().drawInterval = show ? 1 : sleepDrawInterval;
    mDumyCam->SetActive(!show);
    if (auto* scene = GameSceneManager::Find()) scene->MyTeam().ActivePlayerSprite(show);
}

// The cover is opaque below 0.1 and then follows 1 - value, so at 0.2 it is at 0.8 and the field
// appears behind it. Between the two positions the field keeps its last state, so small movements
// don't switch it back and forth.
bool SleepMod::CheckUnlockGage() {
    float value = mUnlock->value;
    mCover->alpha = value < fadesFrom ? 1 : 1 - value;
    if (value < fadesFrom) ShowField(false);
    if (value >= showsFrom) ShowField(true);
    return value >= 1;
}

void SleepMod::RefreshCurStage() {
    int stage = User().userStageInfo.cur_stage_id;
    mCurStageLabel->Host().name = fmt::format("stage_{}", stage);
    mCurStageLabel->text = LocalizeHelper::Format("현재 스테이지 {0}", RankInfoExtension::GetStageName(stage));
}

void SleepMod::DisplayBatteryGageAndTIme() {
    mCurPlayTimeLabel->text = mPlayTime.Text();
    std::chrono::hh_mm_ss time(DateTime::Local(Clock::I().Date()).TimeOfDay());
    // A 12-hour clock without a sign for the half of the day: 15:07 is shown as 03:07, and 00:07
    // as 12:07.
    mTimeLabel->text = fmt::format("{:02}:{:02}", std::chrono::make12(time.hours()).count(), time.minutes().count());
    auto battery = Engine::I().device->GetBattery();
    mBatteryLabel->text = battery.exists ? fmt::format("{:.0f}%", battery.level * 100) : "----";
    if (battery.exists) mBatteryImage->amount = battery.level;
}

void SleepMod::OnClickShowRewardInfo() {
    mBtnRewardInfo->SetActive(false);
    mRewardInfo->SetActive(true);
    mRewardScroll->SetItems(totalRewardInfos.Entries());
}

void SleepMod::OnClickCloseRewardInfo() {
    mBtnRewardInfo->SetActive(true);
    mRewardInfo->SetActive(false);
}

// ---- Falling asleep ----

void AutoSleep::OnCreate() {
    // Disabled until the world has been built, because the battle reads its options during that time.
    SetEnabled(false);
    GameSceneManager::WorldBuilt.Add(this, [this] { SetEnabled(true); });
    GlobalEvent::OnTouchEvent.Add(this, [this] { mAccumSleepTime = 0; });
}

void AutoSleep::OnUpdate() {
    auto* scene = GameSceneManager::Find();
    bool counts = scene && !scene->effects.IsSleeping && scene->effects.Options().IsAutoSleep;
    // The time isn't paused but goes back to 0 while the game sleeps, has no scene or has the
    // option off. After waking, the whole wait begins again.
    mAccumSleepTime = counts ? mAccumSleepTime + Clock::I().Delta() : 0;
    if (mAccumSleepTime < mAutoSleepTargetTime) return;
    // Otherwise the next update would open the screen again if the scene weren't marked as
    // sleeping yet.
    mAccumSleepTime = 0;
    // What the player hasn't read opens again when he wakes the game. An automatic summon goes on below.
    AppManager::I().line.TakeBack(false);
    AppManager::I().OpenUI(SleepMod::path, false, UIRootLayer::Screen, true, true);
}
