// A stage of the endless ladder, which runs whenever no other content does: some waves, perhaps a boss, all against one
// clock. After a clear the same stage comes again, or the next if the player wants to try; after a defeat the one
// before.
#include "engine/math/Random.h"
#include "game/battle/modes/StageCtrlBase.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/GaugeType.h"
#include "game/battle/scene/MainBGCtrler.h"
#include "game/battle/scene/NeededRow.h"
#include "game/battle/units/heroes/Ruzaz.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/net/StageCalls.h"
#include "game/tables/StageTables.h"

class BasicStageCtrl : public StageCtrlBase {
    void SetUp(int tid) override;
    Task<> Fight() override;
    // A wave comes out whole, whatever has become of the heroes meanwhile.
    bool IsLost() const override { return IsWaitingForBeaten() && StageCtrlBase::IsLost(); }
    void DyingMonster(Monster& monster) override;
    Task<bool> Cleared() override;
    Task<bool> Failed() override;

    bool HasLearnedToSteer() const;
    Task<> FightWave(int wave, int pattern);
    Task<> FightBoss();
    Task<> Celebrate(bool first);
    int NextStage() const;

    static constexpr double bannerTime = 1200;
    Shared<const tc_stage> mTcStage;
};
NAMED_CLASS(StageCtrlBase, BasicStageCtrl)

void BasicStageCtrl::SetUp(int tid) {
    mTcStage = NeededRow<tc_stage>(tid);
    SoundManager::I().PlayBGM(mTcStage->BG_TID);
    SetBG(mTcStage->BG_TID);
    SetNeedStat(mTcStage->NEED_PIERCE, mTcStage->NEED_DEFENCE);
    Scene().effects.SetDropList(*mTcStage);
    for (int kind : mTcStage->MOB_TID) Scene().monsters.AddMonster(kind);
    if (mTcStage->BOSS_TID >= 1) Scene().monsters.AddMonster(mTcStage->BOSS_TID);
    GlobalEvent::RefreshGauge(1, mTcStage->WAVE.size(), 0, 0, eGaugeType::normal);
}

// ---- The fight ----

bool BasicStageCtrl::HasLearnedToSteer() const {
    constexpr int steeringStep = 2;
    auto quest = MyTeam().MainQuest();
    return !quest || quest->step > steeringStep || (quest->step == steeringStep && quest->currentValue > 0);
}

Task<> BasicStageCtrl::Fight() {
    // A new player is left in peace until he has moved a hero.
    mPause = true;
    while (!HasLearnedToSteer()) co_await NextTick();
    mPause = false;

    std::vector<int> patterns(mTcStage->WAVE.size());
    std::iota(patterns.begin(), patterns.end(), 0);
    std::ranges::shuffle(patterns, Random::Generator());
    for (int wave = 0; wave < std::ssize(patterns); ++wave) co_await FightWave(wave, patterns[size_t(wave)]);
    if (mTcStage->BOSS_TID >= 1) co_await FightBoss();
}

Task<> BasicStageCtrl::FightWave(int wave, int pattern) {
    const tc_stage& row = *mTcStage;
    GlobalEvent::RefreshGauge(wave + 1, row.WAVE.size(), 0, 0, eGaugeType::normal);
    GlobalEvent::OpenStageWaveInfoFlowUI(wave + 1);
    co_await Delay(bannerTime);
    for (int i = 0; i < row.WAVE[size_t(wave)]; ++i) {
        Vec2 aside = Vec2{Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)}.Normalized();
        Spawn({.tid = row.MOB_TID.at(size_t(i) % std::max<size_t>(row.MOB_TID.size(), 1)),
               .pos = Map().GetSpawnPos(pattern, i) + aside * Random::Range(0.f, 0.7f),
               .hp = row.MOB_HP,
               .attack = row.MOB_ATK});
        co_await NextTick();
    }
    co_await Beaten();
}

Task<> BasicStageCtrl::FightBoss() {
    const tc_stage& row = *mTcStage;
    GlobalEvent::RefreshGauge(row.BOSS_HP, row.BOSS_HP, 0, 0, eGaugeType::percent);
    GlobalEvent::OpenStageWaveInfoFlowUI(0);
    co_await Delay(bannerTime);
    Spawn({.tid = row.BOSS_TID,
           .pos = Map().GetBossSpawnPos(),
           .hp = row.BOSS_HP,
           .attack = row.BOSS_ATK,
           .refrshGauge = true});
    co_await Beaten();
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
    // The top of the ladder.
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
