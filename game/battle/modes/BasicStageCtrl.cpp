// The basic stage, which runs whenever no other content does: several waves and sometimes a boss, within one time
// limit. After a victory the same stage is repeated, or the next one starts if the player has chosen to advance. After
// a defeat the game goes back one stage.
#include "game/battle/map/MainBGCtrler.h"
#include "game/battle/modes/WaveStageCtrl.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/units/heroes/Ruzaz.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/net/StageCalls.h"
#include "game/tables/NeededRow.h"
#include "game/tables/StageTables.h"

class BasicStageCtrl : public WaveStageCtrl {
public:
    BasicStageCtrl() : WaveStageCtrl({.bannerTime = 1200, .scatter = 0.7f}) {}

private:
    void SetUp(int tid) override;
    Task<> Fight() override;
    Vec2 SpawnPos(int wave, int index) const override { return Map().GetSpawnPos(mLstWave.at(size_t(wave)), index); }
    void DyingMonster(Monster& monster) override;
    Task<bool> Cleared() override;
    Task<bool> Failed() override;

    bool HasLearnedToSteer() const;
    Task<> Celebrate(bool first);
    int NextStage() const;

    Shared<const tc_stage> mTcStage;
    // For each wave, the number of the map's set of spawn points.
    std::vector<int> mLstWave;
};
NAMED_CLASS(StageCtrlBase, BasicStageCtrl)

void BasicStageCtrl::SetUp(int tid) {
    mTcStage = NeededRow<tc_stage>(tid);
    SoundManager::I().PlayBGM(mTcStage->BG_TID);
    SetBG(mTcStage->BG_TID);
    SetMobs(*mTcStage);
    Scene().effects.SetDropList(*mTcStage);
    if (mTcStage->BOSS_TID >= 1) Scene().monsters.AddMonster(mTcStage->BOSS_TID);
    ShowWave(0, mTcStage->WAVE.size());
}

// ---- The fight ----

bool BasicStageCtrl::HasLearnedToSteer() const {
    constexpr int steeringStep = 2;
    auto quest = MyTeam().MainQuest();
    return !quest || quest->step > steeringStep || (quest->step == steeringStep && quest->currentValue > 0);
}

Task<> BasicStageCtrl::Fight() {
    // The first fight begins only after a new player has learned to move a hero.
    mPause = true;
    while (!HasLearnedToSteer()) co_await NextTick();

    mLstWave = ShuffledWaves(mTcStage->WAVE.size());
    co_await FightLevel(mTcStage);
}

void BasicStageCtrl::DyingMonster(Monster& monster) {
    StageCtrlBase::DyingMonster(monster);
    GlobalEvent::MonsterKillEvent(1);
}

// ---- The end ----

Task<bool> BasicStageCtrl::Cleared() {
    int next = MyTeam().User().userStageInfo.cur_stage_id;
    if (auto res = co_await Network::SendRewardBasicStage(mTcStage->TID, true)) {
        co_await Celebrate(res->clear_stage > 0);
        next = NextStage();
    }
    Scene().MoveStage(co_await GameSceneManager::EnterBasicStage(next));
    co_return true;
}

Task<> BasicStageCtrl::Celebrate(bool first) {
    if (auto* butler = dynamic_cast<Ruzaz*>(MyTeam().Get(ePlayerType::ruzaz))) butler->Getting();
    GlobalEvent::RefreshTotalClearStage();
    GlobalEvent::RewardBoxPlay();
    first ? GlobalEvent::OpenStageFirstClearFlowUI() : GlobalEvent::OpenStageClearFlowUI();
    co_await Delay(1000);
    Scene().effects.IsPickUp = true;
    co_await Delay(1400);
}

int BasicStageCtrl::NextStage() const {
    if (!GlobalEvent::IsTryStage()) return mTcStage->TID;
    int cleared = MyTeam().User().userStageInfo.clear_stage_id;
    if (TableMgr::Get<tc_stage>(cleared + 1)) return cleared + 1;
    // This was the last stage.
    GlobalEvent::RefreshTryStage(false);
    return cleared;
}

Task<bool> BasicStageCtrl::Failed() {
    MyTeam().ShowDefeat();
    GlobalEvent::OpenStageFailedUI(true);
    GlobalEvent::RefreshTryStage(false);
    co_await Delay(2000);
    Scene().MoveStage(co_await GameSceneManager::EnterBasicStage(std::max(mTcStage->TID - 1, 1)));
    co_return true;
}
