// One run of the basic stage or of a content mode, from its set-up to its result. Each run is a new object. This base
// class pauses the team during the start banner, runs the timer, counts kills, handles exit, clear and failure, and
// returns to the basic stage after any error. A mode sets itself up, and writes its fight as one task:
//
//     Task<> Fight() override {  // its end is the clear
//         for (int wave = 0; wave < int(row->WAVE.size()); ++wave) {
//             GlobalEvent::OpenStageWaveInfoFlowUI(wave + 1);
//             co_await Delay(2000);
//             for (...) Spawn({.tid = ..., .pos = ..., .hp = row->MOB_HP, .attack = row->MOB_ATK});
//             co_await Beaten();
//         }
//     }
//
// What differs between modes without being a part of the fight stands in ContentMode.
#pragma once

#include "game/battle/units/Monster.h"
#include "game/core/app/NamedClass.h"

class GameSceneManager;
class MainBGCtrler;
struct ContentMode;
namespace Network {
class SentCall;
}

class StageCtrlBase {
public:
    virtual ~StageCtrlBase() = default;

    // ---- For the scene ----

    // Starts the run. The team must already be in position and the field empty.
    void InitStage(GameSceneManager& scene, const ContentMode& mode, int tid);
    void Tick(float seconds);
    // Stops all the run's tasks, without a result.
    void Dispose();
    // The player gives up: back to the basic stage, and nothing is reported.
    virtual void ExitContent();
    // Updates the warning that the heroes lack pierce or defence for this fight.
    void UpdateNeedStatUI();
    // Called once the next content has begun. With `openPopup`, reopens the screen from which this mode was entered.
    virtual void Reopen(bool openPopup);

    // ---- For monsters ----

    virtual void TakeDamageMonster(Monster&, const BigInteger& /*damage*/) {}
    // Called when a monster starts dying. Overrides must call this first.
    virtual void DyingMonster(Monster&) { ++mKillMob; }

    // Whether the intro is over and the fight has begun.
    bool IsFighting() const { return mIsFighting; }
    // Whether the run has been won, lost or left.
    bool IsOver() const { return mIsOver; }
    // Seconds left on the timer.
    float RemainLimit() const { return remainLimit; }

protected:
    // ---- A mode's own word ----

    // Reads the mode's rows, shows its background and gauge, sets the required stats and preloads its monsters.
    virtual void SetUp(int tid) = 0;
    // Runs before the fight, while the team and the timer are paused. By default it shows the mode's start banner, if
    // any.
    virtual Task<> Intro();
    virtual Task<> Fight() = 0;
    // Checked every frame, after the fight's task has run. By default: all heroes are dead, or the time is up.
    virtual bool IsLost() const;
    // Report the outcome and show the result. They return true if they lead to the next run themselves; after false, as
    // when the server has refused, the run returns to the basic stage. By default a clear reports mLevel, and a failure
    // shows its result without a report.
    virtual Task<bool> Cleared();
    virtual Task<bool> Failed();
    virtual void ShowTimer(float remain, float limit);

    // ---- For the modes ----

    GameSceneManager& Scene() const { return *mGameSceneManager; }
    Team& MyTeam() const;
    MainBGCtrler& Map() const;
    const ContentMode& Mode() const { return *mMode; }

    void SetBG(int bgTid);
    // Sets the pierce and defence that the heroes need against monsters spawned from now on.
    void SetNeedStat(BigInteger pierce, BigInteger defence);
    Monster& Spawn(MonsterInitParam param);
    // Waits until no monster that can be fought is alive.
    Task<> Beaten();
    bool IsWaitingForBeaten() const { return mIsWaitingForBeaten; }
    bool IsTimeOver() const { return remainLimit <= 0; }
    // The server may have accepted a report whose reply was lost. If `report` got no reply, this reloads the player's
    // state, which leads back to the basic stage, and returns true.
    static bool FindsOutAbout(const Network::SentCall& report);
    // Waits for a report that handles its own result, including a lost reply. Returns false only if the server refused
    // it.
    static Task<bool> Reported(Network::SentCall report);

    // The timer stops while this is set. It is cleared when the fight begins.
    bool mPause = true;
    int mKillMob = 0;
    // The level that is fought; the one that it was entered with, unless SetUp chooses another.
    int mLevel = 0;

private:
    enum class Outcome { Clear, Failure };

    Task<> Run();
    void HoldTeam(bool hold);
    void Decide(Outcome outcome);
    Task<> Conclude(Outcome outcome);
    std::string Name() const;

    GameSceneManager* mGameSceneManager = nullptr;
    const ContentMode* mMode = nullptr;
    float mLimit = 0, remainLimit = 0;
    BigInteger mNeedPierce, mNeedDefence;
    bool mIsFighting = false, mIsWaitingForBeaten = false, mIsOver = false;

    // Two scopes, because the ending task stops the fight's tasks and must not stop itself.
    Scope mFight{[this] { return Name(); }}, mEnding{[this] { return Name(); }};
};
