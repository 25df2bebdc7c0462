// Builds the battlefield, and switches from one content to another.
#include "engine/device/Heap.h"
#include "game/battle/scene/ContentMode.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/battle/scene/TrackingCamera.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/SceneController.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/StageCalls.h"
#include "game/tables/ConstTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ContentInfoExtension.h"

// Milliseconds before another attempt after an error.
static constexpr double breather = 3000;

// Read anew at each call, because the stage can change while a request is waiting.
static int CurrentStage() {
    return User().userStageInfo.cur_stage_id;
}

// ---- The start ----

// Sounds are loaded first, since they would otherwise take up the reserved memory.
static Task<> PrepareForPlay() {
    co_await SoundManager::ReadAhead();
    co_await Heap::Reserve();
}

Task<> GameSceneManager::InitWorld() {
    auto& app = AppManager::I();
    // Set for the whole build: MoveStage and ChangeContent turn requests away meanwhile, and
    // GoBack waits for it to fall.
    mIsChangeContent = true;
    // Not awaited, so the world is built without waiting for the sounds.
    life.Run(PrepareForPlay());
    co_await Until([&app] { return app.mUIManager() != nullptr; });
    SceneController::I().SetActiveScene(SceneDefine::NAME_GAME);
    try {
        co_await app.InitAds();
        if (mMyTeam->User().IsCreate) app.SendAppsFlyerEvent("af_cdndownload", {{"cdndownload", "1"}});
        LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
        LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(2);
        effects.Prepare();
        co_await NextFrame();
        LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(3);
        co_await BuildContent(ContentMode::Of(eContentType::BasicStage), CurrentStage());
        LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(5);
        // The table holds thousandths: 850 would become 0.85. The conversion comes before the
        // division to keep the fraction.
        GlobalEvent::ChangeCameraVision(float(tc_const::Value("contents_cam_rate")) / 1000);
        GlobalEvent::ChangeWorldCamZoom(GlobalEvent::GetCamType());
        co_await NextFrame();
    } catch (...) {
        LogFailure("building the world");
        // The lines below run after a failure too. They take the loading screen away and clear the
        // flag that the way back waits for.
        Recover();
    }
    mIsChangeContent = false;
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(0);
    WorldBuilt();
}

// ---- Runs ----

// Covers the field before anything on it changes. The run is over by then, but its units still move.
Task<> GameSceneManager::LowerCurtain(eContentType next) {
    GlobalEvent::MoveContentPlay(next == eContentType::BasicStage, int(next));
    // The run is stopped but stays in mStageCtrl, so blows that land during the delay still reach
    // it. EndRun takes it out.
    if (mStageCtrl) mStageCtrl->Dispose();
    co_await Delay(160);
}

Shared<StageCtrlBase> GameSceneManager::EndRun() {
    // Emptied first, so that whatever is raised while the field is cleared finds no current run.
    auto run = std::exchange(mStageCtrl, nullptr);
    if (run) run->Dispose();
    // Drops a return that is still waiting, which would otherwise pull the player out of the next
    // run. The transitions themselves run in `life` and aren't stopped by this.
    mWayBack.End();
    // Effects are cleared first, because some are destroyed together with their units.
    effects.Clear();
    monsters.ClearAllMob();
    // The effects of boss skills, which are stored beside the boss.
    FxManager::I().ReleasePools("01_Contents/World/Monster/");
    return run;
}

void GameSceneManager::StartRun(Shared<StageCtrlBase> run, eContentType type, int tid) {
    auto before = EndRun();
    // Looked up again instead of being passed in, because the run keeps the address. The mode in
    // BuildContent is a copy that ends with that coroutine.
    const ContentMode& mode = ContentMode::Of(type);
    mCurContent = type;
    mapInfo = MapInfo::Of(mode.mapType);
    mMyTeam->InitPlayer(mode.places, mode.fsmType, mapInfo);
    GlobalEvent::RefreshSkillInfo();
    // Set before InitStage, so that whoever asks for the current run during the setup gets the new
    // one.
    mStageCtrl = run;
    run->InitStage(*this, mode, tid);
    // Comes after InitStage, so that the kinds which the new run has just asked for keep their
    // pools.
    monsters.ReleaseUnused();
}

void GameSceneManager::MoveStage(int stage) {
    // A request during a transition is dropped, not queued.
    if (mCurContent != eContentType::BasicStage || mIsMoveStage || mIsChangeContent) return;
    if (effects.IsSleeping) GlobalEvent::RefreshSleepModStage();
    life.Run(MoveStageInternal(stage));
}

Task<> GameSceneManager::MoveStageInternal(int stage) {
    mIsMoveStage = true;
    co_await LowerCurtain(mCurContent);
    try {
        // The new controller is made before StartRun ends the old run. The team isn't created
        // again and the camera isn't set up again, which is what sets this apart from
        // ChangeContent.
        StartRun(ContentMode::Of(mCurContent).NewRun(), mCurContent, stage);
        GlobalEvent::ChangeCamZoom(GlobalEvent::GetCamType());
    } catch (...) {
        LogFailure("the way to the next stage");
        Recover();
    }
    mIsMoveStage = false;
    GlobalEvent::MoveContentEnd(true, 0);
}

// ---- From one content to another ----

void GameSceneManager::ChangeContent(eContentType type, int tid, bool, bool openPopup) {
    // A second request is answered with a short message and dropped. Code that must get through
    // has to wait for the flag first, as GoBack does.
    if (mIsChangeContent)
        return AppManager::I().OpenGlobalFlowUI(LocalizeHelper::GetText("콘텐츠 전환중입니다."), 0.5f);
    life.Run(ChangeContentInternal(type, tid, openPopup));
}

Task<> GameSceneManager::ChangeContentInternal(eContentType type, int tid, bool openPopup) {
    bool isBasic = type == eContentType::BasicStage;
    // Raised before the wait below, so that no further stage move can begin while the current one
    // ends.
    mIsChangeContent = true;
    while (mIsMoveStage) co_await NextFrame();
    // Who goes on to a mode's next level may read and write on.
    if (!isBasic && type != mCurContent) AppManager::I().InterruptAllUI();
    AppManager::I().OnCloseStageUI();
    SoundManager::I().StopAllVoice();
    co_await LowerCurtain(type);

    // Kept until the end of this coroutine, because the run that was left knows which screen to
    // reopen.
    auto left = EndRun();
    // Moved out first, so that mEnemyTeam is already null while the opponent's units go.
    if (auto enemy = std::move(mEnemyTeam)) enemy->DestoryPlayer();
    mMyTeam->DestoryPlayer();
    co_await NextTick();
    try {
        co_await BuildContent(ContentMode::Of(type), tid);
    } catch (...) {
        LogFailure(fmt::format("the way into content {}", int(type)));
        Recover();
        // After a failure no screen is reopened, since Recover is about to change the content
        // again.
        left = nullptr;
    }
    GlobalEvent::MoveContentEnd(isBasic, int(type));
    mIsChangeContent = false;
    // Only the way back to the basic stage reopens a screen, and only once the flag is down.
    // Leaving one basic stage for another opens nothing, since that row has no path.
    if (left && isBasic) left->Reopen(openPopup);
}

Task<> GameSceneManager::BuildContent(ContentMode mode, int tid) {
    bool isBasic = mode.type == eContentType::BasicStage, hasHeroes = mode.cast == ContentMode::Cast::Party;
    // Made first: if the controller is unknown, this throws while mCurContent and the team are
    // still untouched.
    auto run = mode.NewRun();
    // False when a mode leads to its own next level, in which case open screens are left alone
    // further down.
    bool isOther = std::exchange(mCurContent, mode.type) != mode.type;
    co_await CreatePlayer(mode);

    GlobalEvent::ShowMenuUI(isBasic);
    GlobalEvent::ShowPlayerUI(hasHeroes);
    GlobalEvent::ShowDamageInfoUI(hasHeroes && !isBasic);
    GlobalEvent::ShowPlayerFaceUI(int(mode.hero) - 1);
    // The scene listens to this event and changes mSelectPlayer, which the next line and
    // InitStageCamera both read.
    if (mode.hero != ePlayerType::none) GlobalEvent::SetSelectPlayer(mode.hero);
    GlobalEvent::SetPlayerSelectUI(int(mSelectPlayer));

    // StartRun sets this too, but the camera needs the new map's limits before that.
    mapInfo = MapInfo::Of(mode.mapType);
    InitStageCamera(mode);
    // The player may have opened a screen meanwhile.
    if (!isBasic && isOther) AppManager::I().InterruptAllUI();
    StartRun(run, mode.type, tid);
    GlobalEvent::ChangeCamZoom(mode.zoom == ContentMode::PLAYERS_ZOOM ? GlobalEvent::GetCamType() : mode.zoom);
}

Task<> GameSceneManager::CreatePlayer(ContentMode mode) {
    mMyTeam->ClearBuff();
    if (mode.cast == ContentMode::Cast::Butler) mMyTeam->Create(ePlayerType::ruzaz, 0);
    // With Cast::Nobody no unit is created here; with Cast::Butler ruzaz stands alone.
    if (mode.cast != ContentMode::Cast::Party) co_return;

    bool isBasic = mode.type == eContentType::BasicStage;
    // Preset -1 means the active party, as in FieldActiveParty. A hero other than none limits the
    // party to him.
    co_await mMyTeam->CreatePlayer(isBasic ? -1 : ContentInfoExtension::GetPreset(mode.type), mode.hero);
}

void GameSceneManager::InitStageCamera(const ContentMode& mode) {
    // Null when the selected hero isn't on the field, as with a cast of nobody. The camera then
    // looks at the centre.
    Player* followed = mMyTeam->Get(mSelectPlayer);
    mTrackingCam->Init(*MainCam(), followed ? followed->Host() : Center(), mapInfo, mode.tracking);
}

// ---- Back to the basic stage ----

Task<int> GameSceneManager::EnterBasicStage(int stage) {
    while (true) {
        // The server's stage is returned, which may differ from the one requested.
        if (auto res = co_await Network::SendEnterBasicStage(stage)) co_return res->stage;
        // The call repeats itself after errors. It only returns without success if another one is under way.
        co_await Delay(breather);
        // The other call may have moved the player on, so the next attempt asks for the stage that
        // holds now.
        stage = CurrentStage();
    }
}

void GameSceneManager::ReturnToBasicStage(double delay) {
    // A newer request replaces a waiting one, so at most one return is pending. It runs in the
    // scene's own scope and therefore outlives the run that asked for it.
    mWayBack.End();
    mWayBack.Run(GoBack(delay));
}

void GameSceneManager::Recover() {
    // The delay of 3000 ms keeps an error that repeats itself from rebuilding the stage without
    // pause.
    ReturnToBasicStage(breather);
}

Task<> GameSceneManager::GoBack(double delay) {
    if (delay > 0) co_await Delay(delay);
    int stage = co_await EnterBasicStage(CurrentStage());
    // Another transition may have begun during the request, and ChangeContent would turn this one
    // away.
    co_await Until([this] { return !mIsChangeContent; });
    // The last argument lets the mode that is left reopen its screen. The listener starts the
    // change in `life`, so it goes on when EndRun ends mWayBack.
    GlobalEvent::ChangeContent(eContentType::BasicStage, stage, false, true);
}
