/*
 * Leads one fight from its setup to its result. InitStage prepares it and starts Run, which plays
 * the intro, releases the teams and waits for Fight; meanwhile Tick counts the time down and looks
 * for defeat. Both end in Decide, where mIsOver lets only the first outcome through, and Conclude
 * then reports it or leads back to the basic stage. Dispose closes the same latch without any
 * outcome. The fight and its ending run in separate scopes, so that ending the one doesn't stop
 * the other.
 */
#include "game/battle/scene/StageCtrlBase.h"

#include "game/battle/map/MainBGCtrler.h"
#include "game/battle/scene/ContentMode.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/net/StageCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/NeededRow.h"
#include "game/tables/StageTables.h"

std::string StageCtrlBase::Name() const {
    return std::string(mMode->controller);
}

Team& StageCtrlBase::MyTeam() const {
    return Scene().MyTeam();
}

MainBGCtrler& StageCtrlBase::Map() const {
    return Scene().Map();
}

// ---- The beginning ----

void StageCtrlBase::InitStage(GameSceneManager& scene, const ContentMode& mode, int tid) {
    mGameSceneManager = &scene;
    mMode = &mode;
    mLevel = tid;
    remainLimit = mLimit = float(tc_const::Value("contents_timer", int(mode.type)));
    if (mode.music != SOUND::None) SoundManager::I().PlayBGM(mode.music);
    GlobalEvent::RefreshStageInfoUI(mode.type, tid);
    ShowTimer(remainLimit, mLimit);
    // The level, the limit and the mode are set by now, so the controller's own setup may use or
    // change them.
    SetUp(tid);
    // Needed for controllers that never call SetNeedStat, so that the warning of the last run
    // doesn't stay.
    UpdateNeedStatUI();
    mFight.Run(Run());
}

Task<> StageCtrlBase::Run() {
    try {
        HoldTeam(true);
        co_await Intro();
        HoldTeam(false);
        // Tick needs both flags: while mPause is set the time stands still, and without
        // mIsFighting it doesn't look for defeat.
        mPause = false;
        mIsFighting = true;
        co_await Fight();
        // Comes last, because Decide ends mFight, the scope in which this coroutine runs.
        Decide(Outcome::Clear);
    } catch (...) {
        LogFailure(Name());
        Dispose();
        Scene().Recover();
    }
}

void StageCtrlBase::HoldTeam(bool hold) {
    MyTeam().PausePlayerFSM(hold);
    // Outside the arena there is no enemy team.
    if (Team* enemy = Scene().EnemyTeam()) enemy->PausePlayerFSM(hold);
    GlobalEvent::PauseDPad(hold);
    GlobalEvent::ShowStageInfoExit(!hold && mMode->canExit);
}

Task<> StageCtrlBase::Intro() {
    // Without a banner the fight begins at once. With one, the 1200 ms pass even if the popup
    // couldn't be opened.
    if (!mMode->banner) co_return;
    auto* banner =
        AppManager::I().OpenUI("01_Contents/UI/Dungeon/RES/Bundle/ContentStartPopup", false, UIRootLayer::Bottom);
    if (banner) banner->Call("SetInfo", std::to_string(mMode->banner));
    co_await Delay(1200);
}

void StageCtrlBase::SetBG(int bgTid) {
    Map().SetBG(*NeededRow<tc_stage_bg>(bgTid));
}

void StageCtrlBase::SetNeedStat(BigInteger pierce, BigInteger defence) {
    // Spawn copies these values into each monster, so they have to be set before the first one
    // comes.
    mNeedPierce = std::move(pierce);
    mNeedDefence = std::move(defence);
    UpdateNeedStatUI();
}

void StageCtrlBase::UpdateNeedStatUI() {
    // In modes without a fixed hero, zoffle's values stand for the whole party.
    const UnitStat& stat = MyTeam().StatOf(mMode->hero == ePlayerType::none ? ePlayerType::zoffle : mMode->hero);
    GlobalEvent::ShowNeedStatUI(stat.pierce < mNeedPierce, stat.defence < mNeedDefence);
}

// ---- The fight ----

Monster& StageCtrlBase::Spawn(MonsterInitParam param) {
    // Replaces whatever the caller has put into these two fields.
    param.pierce = mNeedPierce;
    param.defence = mNeedDefence;
    return Scene().monsters.Spawn(param);
}

Task<> StageCtrlBase::Beaten() {
    mIsWaitingForBeaten = true;
    // Waits at least one tick, even on an empty field. Monsters that are already dying no longer
    // count.
    do {
        co_await NextTick();
    } while (Scene().monsters.AnyStands());
    mIsWaitingForBeaten = false;
}

// Defeat is checked before the time advances, so that a kill in the last frame still counts.
void StageCtrlBase::Tick(float seconds) {
    if (mIsOver) return;
    if (mIsFighting && IsLost()) return Decide(Outcome::Failure);
    if (mPause || IsTimeOver()) return;
    // Never falls below zero: 0.01 seconds left minus a frame of 0.016 shows 0.
    remainLimit = std::max(remainLimit - seconds, 0.f);
    ShowTimer(remainLimit, mLimit);
}

void StageCtrlBase::ShowTimer(float remain, float limit) {
    GlobalEvent::RefreshTimer(remain, limit);
}

bool StageCtrlBase::IsLost() const {
    return MyTeam().IsAllDead() || IsTimeOver();
}

// ---- The end ----

void StageCtrlBase::Decide(Outcome outcome) {
    // If victory and defeat come together, the first call wins and the second does nothing.
    if (std::exchange(mIsOver, true)) return;
    mFight.End();
    GlobalEvent::ShowStageInfoExit(false);
    mEnding.Run(Conclude(outcome));
}

Task<> StageCtrlBase::Conclude(Outcome outcome) {
    try {
        bool leadsOn = co_await (outcome == Outcome::Clear ? Cleared() : Failed());
        // True from Cleared or Failed means that something else leads on, such as the result
        // screen, so the scene isn't sent back from here.
        if (!leadsOn) Scene().ReturnToBasicStage();
    } catch (...) {
        LogFailure(Name());
        Scene().Recover();
    }
}

Task<bool> StageCtrlBase::Cleared() {
    return Reported(Network::SendRewardContent(mMode->type, true, 0, mLevel, 0, 0));
}

Task<bool> StageCtrlBase::Reported(Network::SentCall report) {
    co_await Until([report] { return report.IsOver(); });
    // A report without a reply counts as leading on; one that failed otherwise sends the player
    // back.
    co_return bool(report) || report.GetOutcome() == Network::Outcome::NoReply;
}

bool StageCtrlBase::FindsOutAbout(const Network::SentCall& report) {
    // Without a reply it is unknown whether the server has counted the fight, so the content data
    // is requested again.
    if (report.GetOutcome() != Network::Outcome::NoReply) return false;
    Network::SendRefreshContentInfos();
    return true;
}

Task<bool> StageCtrlBase::Failed() {
    Scene().monsters.ClearAllMob();
    NetLinks::ShowContentResult({.type = mMode->type});
    co_return true;
}

void StageCtrlBase::ExitContent() {
    // The event can arrive although the button is hidden, so the mode's rule is checked here as
    // well.
    if (mIsOver || !mMode->canExit) return;
    Dispose();
    // The fight goes on without a result until the curtain covers it.
    Scene().ReturnToBasicStage();
}

void StageCtrlBase::Dispose() {
    // May be called repeatedly: LowerCurtain and EndRun both do so for the same run. It also stops
    // an ending that is under way.
    mIsOver = true;
    mFight.End();
    mEnding.End();
}

void StageCtrlBase::Reopen(bool openPopup) {
    const ContentMode::Screen& screen = mMode->screen;
    if (!openPopup || screen.path.empty()) return;
    // The callback may run after this controller is gone, so it captures only the screen, which
    // lies in the constant table.
    AppManager::I().OpenNext(std::string(screen.path), [&screen] {
        auto* opened = AppManager::I().OpenUI(std::string(screen.path));
        // For PromotionBigBossStage this calls "Shortcut" with "2". A screen without an action is
        // just opened.
        if (opened && !screen.action.empty()) opened->Call(screen.action, std::to_string(screen.argument));
    });
}
