// Runs the battlefield, which lies under every screen of the game. It holds the one run that is being fought, and leads
// from one run to the next: from stage to stage, into a content mode and back. No scene is loaded for that. Whatever
// goes wrong on the way ends in the basic stage.
//
// Building the world and the transitions between runs are in GameSceneFlow.cpp.
#pragma once

#include "engine/observe/Event.h"
#include "game/battle/scene/TrackingCamera.h"
#include "game/battle/units/Battlefield.h"

class StageCtrlBase;
struct ContentMode;

class GameSceneManager : public Battlefield {
    COMPONENT(GameSceneManager, mTrackingCam, mCenter)

public:
    // The loaded scene, or null.
    static GameSceneManager* Find() { return static_cast<GameSceneManager*>(Battlefield::Find()); }
    // Raised once the first stage runs and the loading screen is gone. Stories and unlock announcements start from
    // here.
    static inline Event<void()> WorldBuilt;

    // ---- The field ----

    // What the camera looks at when it follows nobody.
    Object& Center() const { return *mCenter; }
    // Switches to another map during a run, so that the team can walk on into it.
    void ChangeMapInfo(int type);

    void TakeDamageMonster(Monster& monster, const BigInteger& damage) override;
    void DyingMonster(Monster& monster) override;

    // ---- The teams ----

    // The unit picked for the roguelike mode, as an ePlayerType; 0 before the first pick.
    int selectDeck = 0;

    // The opponent that the server has matched. Set before the arena is entered.
    Shared<UserInfoClient> enemyInfo;
    int64_t myRank = 0, enemyRank = 0;
    // Creates the opponent's team, paused, and makes the two teams enemies until the content changes.
    Task<> CreateEnemyPlayer();

    // ---- The run ----

    // The season's boss, his background and the player's best score against him; set before that fight is entered.
    int RankBossTid = 0, RankBossBgTid = 0;
    double seasonRankScore = 0;

    // Null between two runs.
    StageCtrlBase* CurStageCtrl() const { return mStageCtrl.get(); }
    // Ends the current run, clears the field and starts `run` with the units that are already there.
    void StartRun(Shared<StageCtrlBase> run, eContentType type, int tid);

    bool IsChangeContent() const { return mIsChangeContent; }
    bool IsMoveStage() const { return mIsMoveStage; }
    // From one basic stage to another, which the server has agreed to.
    void MoveStage(int stage);
    // Requests a basic stage, retrying until the server answers. Returns the stage that the server allows.
    static Task<int> EnterBasicStage(int stage);
    // Returns to the basic stage from any content, after `delay` milliseconds.
    void ReturnToBasicStage(double delay = 0);
    // Returns to the basic stage after an error that has already been logged.
    void Recover();

private:
    void RunScene() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroyed() override;

    void Listen();
    void SetSelectPlayer(ePlayerType type);
    void CheckDiePlayer(ePlayerType type);
    void SelectPlayerEffect(int hero);
    Task<> FieldActiveParty();

    Task<> InitWorld();
    void ChangeContent(eContentType type, int tid, bool createPlayer, bool openPopup);
    Task<> ChangeContentInternal(eContentType type, int tid, bool openPopup);
    Task<> BuildContent(ContentMode mode, int tid);
    Task<> CreatePlayer(ContentMode mode);
    void InitStageCamera(const ContentMode& mode);
    Task<> LowerCurtain(eContentType next);
    Task<> MoveStageInternal(int stage);
    Task<> GoBack(double delay);
    // Ends the current run and returns it. The caller keeps it alive, since that run may be the one asking for the
    // next.
    Shared<StageCtrlBase> EndRun();

    Ref<TrackingCamera> mTrackingCam;
    Ref<Object> mCenter;

    Shared<StageCtrlBase> mStageCtrl;
    bool mIsChangeContent = false, mIsMoveStage = false;
    Scope mWayBack{[this] { return Path(); }};
};
