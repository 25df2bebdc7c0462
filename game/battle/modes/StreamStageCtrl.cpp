// The medicine works and the space police, which differ only in their tables. Monsters appear at fixed intervals,
// whether or not earlier ones are still alive, and every few of them is a boss. The level is cleared when all are dead.
#include "engine/math/Random.h"
#include "game/battle/scene/ContentMode.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/core/app/GaugeType.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/ModeTables.h"
#include "game/tables/NeededRow.h"
#include "game/userdata/queries/ContentInfoExtension.h"

template <class Row>
class StreamStageCtrl : public StageCtrlBase {
    void SetUp(int) override {
        mLevel = ContentInfoExtension::GetClearedLevel(Mode().type) + 1;
        mTcStage = NeededRow<Row>(mLevel);
        SetBG(mTcStage->BG_TID);
        SetNeedStat(mTcStage->NEED_PIERCE, mTcStage->NEED_DEFENCE);
        for (int kind : mTcStage->MOB_TID) Scene().monsters.AddMonster(kind);
        Scene().monsters.AddMonster(mTcStage->BOSS_TID);
        ShowGauge();
    }

    Task<> Fight() override {
        for (int number = 0; number < mTcStage->MOB_COUNT; ++number) {
            co_await Delay(mTcStage->GEN_TIME * 1000);
            LetCome(number);
        }
        co_await Beaten();
    }

    // A boss replaces the monster that would have been next.
    void LetCome(int number) {
        const Row& row = *mTcStage;
        Vec2 pos{Map().GetDefenceSpawnPos().x, Random::Range(-96.06f, -95.f)};
        if (row.BOSS_COUNT > 0 && (number + 1) % row.BOSS_COUNT == 0) {
            Spawn({.tid = row.BOSS_TID, .pos = pos, .hp = row.BOSS_HP, .attack = row.BOSS_ATK});
        } else {
            int kind = row.MOB_TID.at(size_t(number) % std::max<size_t>(row.MOB_TID.size(), 1));
            Spawn({.tid = kind, .pos = pos, .hp = row.MOB_HP, .attack = row.MOB_ATK});
        }
    }

    void DyingMonster(Monster& monster) override {
        StageCtrlBase::DyingMonster(monster);
        ShowGauge();
    }

    void ShowGauge() const { GlobalEvent::RefreshGauge(mKillMob, mTcStage->MOB_COUNT, 0, 0, eGaugeType::reverse); }

    Task<bool> Failed() override {
        MyTeam().ShowDefeat();
        return StageCtrlBase::Failed();
    }

    Shared<const Row> mTcStage;
};

using JJMedicineStageCtrl = StreamStageCtrl<tc_jj_medicine_stage>;
using SpacePoliceStageCtrl = StreamStageCtrl<tc_space_police_stage>;
NAMED_CLASS(StageCtrlBase, JJMedicineStageCtrl)
NAMED_CLASS(StageCtrlBase, SpacePoliceStageCtrl)
