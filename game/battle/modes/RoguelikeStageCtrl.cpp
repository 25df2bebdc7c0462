// An unfinished mode that no menu opens. The player picks one unit, which then stands on an empty field until another
// content starts.
#include "game/battle/scene/ContentMode.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/battle/units/Player.h"
#include "game/core/app/GaugeType.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/NeededRow.h"

class RoguelikeStageCtrl : public StageCtrlBase {
    void SetUp(int) override {
        auto row = NeededRow<tc_roguelike_stage>(1);
        SetBG(row->BG_TID);
        SetNeedStat(row->NEED_PIERCE, row->NEED_DEFENCE);
        GlobalEvent::RefreshStageInfoUI(eContentType::PuzzleStage, 1);
        GlobalEvent::RefreshGauge(0, row->MOB_COUNT, 0, 0, eGaugeType::reverse);
    }

    Task<> Fight() override {
        mPause = true;
        // The choice is kept for later runs.
        if (Scene().selectDeck <= 0) GlobalEvent::ShowRoguelikeStartDeck();
        while (Scene().selectDeck <= 0) co_await NextTick();
        CreateRoguelikePlayer(ePlayerType(Scene().selectDeck));
        while (true) co_await NextTick();
    }

    // Creates the unit with the first card of its kind.
    void CreateRoguelikePlayer(ePlayerType type) {
        if (type > ePlayerType::ruzaz) return;
        bool isButler = type == ePlayerType::ruzaz;
        Player& unit = MyTeam().Create(type, isButler ? 1 : int(type) * 1000);
        MyTeam().InitPlayer(Mode().places, Mode().fsmType, Scene().mapInfo);
        GlobalEvent::ChangeTrackingTarget(&unit.Host());
        if (isButler) return;
        GlobalEvent::ShowPlayerUI(true);
        GlobalEvent::ShowPlayerFaceUI(int(type) - 1);
        GlobalEvent::RefreshSkillInfo();
        GlobalEvent::ChangeTargetPlayer(int(type));
    }

    bool IsLost() const override { return false; }

    void ShowTimer(float, float) override {
        float limit = float(tc_const::Value("contents_timer", int(eContentType::PuzzleStage)));
        GlobalEvent::RefreshTimer(limit, limit);
    }
};
NAMED_CLASS(StageCtrlBase, RoguelikeStageCtrl)
