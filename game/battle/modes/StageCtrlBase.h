// One run of the basic stage or of a content mode, from its set-up to the way on. Each run is a new object. This base
// holds the team during the start banner, keeps the clock, counts kills, sees to exit, clear and failure, and finds the
// way back to the basic stage whatever goes wrong. A mode sets itself up, and writes its fight as one task:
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

    // The team stands at its places and the field is empty.
    void InitStage(GameSceneManager& scene, const ContentMode& mode, int tid);
    void Tick(float seconds);
    // Ends all that it does, without a result.
    void Dispose();
    // The player gives up: back to the basic stage, and nothing is reported.
    virtual void ExitContent();
    // Tells whether the heroes lack pierce or defence here.
    void UpdateNeedStatUI();
    // The next content has begun: the screen from which this one was entered opens again.
    virtual void Reopen(bool openPopup);

    // ---- For monsters ----

    virtual void TakeDamageMonster(Monster&, const BigInteger& /*damage*/) {}
    // It begins to die. Modes that override this call it first.
    virtual void DyingMonster(Monster&) { ++mKillMob; }

    // Whether the start is behind it.
    bool IsFighting() const { return mIsFighting; }
    // Whether it is decided, or left.
    bool IsOver() const { return mIsOver; }
    // Seconds on its clock.
    float RemainLimit() const { return remainLimit; }

protected:
    // ---- A mode's own word ----

    // Reads its rows, shows its background and its gauge, says what the heroes need, makes its monsters ready.
    virtual void SetUp(int tid) = 0;
    // What happens while the team is held and the clock stands: the start banner, if its row names one.
    virtual Task<> Intro();
    virtual Task<> Fight() = 0;
    // Asked in every frame of the fight, after that has had its turn: all heroes have fallen, or the time is over.
    virtual bool IsLost() const;
    // What follows the end: the report and the result. True when they lead on from here by themselves; after false, as
    // when the server has refused, the run returns to the basic stage. Unless a mode knows better, a clear reports
    // mLevel, and a failure shows its result without a report.
    virtual Task<bool> Cleared();
    virtual Task<bool> Failed();
    virtual void ShowTimer(float remain, float limit);

    // ---- For the modes ----

    GameSceneManager& Scene() const { return *mGameSceneManager; }
    Team& MyTeam() const;
    MainBGCtrler& Map() const;
    const ContentMode& Mode() const { return *mMode; }

    void SetBG(int bgTid);
    // What the heroes need from now on; monsters that come afterwards demand it.
    void SetNeedStat(BigInteger pierce, BigInteger defence);
    Monster& Spawn(MonsterInitParam param);
    // Waits until no monster stands that can be fought.
    Task<> Beaten();
    bool IsWaitingForBeaten() const { return mIsWaitingForBeaten; }
    bool IsTimeOver() const { return remainLimit <= 0; }
    // A report without a reply may have been taken all the same. For such a one it asks the server what the player has,
    // which leads back to the basic stage, and answers true.
    static bool FindsOutAbout(const Network::SentCall& report);
    // Waits for a report that shows its result, and that without a reply finds out what the server has and then the way
    // back. So it leads on unless it is refused.
    static Task<bool> Reported(Network::SentCall report);

    // The clock stands while this is set; it is cleared when the fight begins.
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

    // Two, because the fight is ended by what it leads to.
    Scope mFight{[this] { return Name(); }}, mEnding{[this] { return Name(); }};
};
