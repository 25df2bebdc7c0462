#include "game/battle/modes/StageCtrlBase.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ArenaCalls.h"
#include "game/net/NetLinks.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// The arena: the player's team against a copy of another player's, until one has fallen or the time is over. The team
// that has kept the greater part of its hit points wins, and a tie is the player's. There is no way out before that.
class PvpStageCtrl : public StageCtrlBase {
    static constexpr int arenaBG = 1002;
    static constexpr const char* startPopup = "01_Contents/UI/Dungeon/RES/Bundle/PVPStartPopup";

    void SetUp(int) override {
        AppManager::I().CloseAllUI();
        SetBG(arenaBG);
        // The opening shows both teams.
        GlobalEvent::ChangeTrackingTarget(&Scene().Center());
        // The clock doesn't wait for the opening.
        mPause = false;
    }

    Task<> Intro() override {
        co_await Scene().CreateEnemyPlayer();
        for (Team* team : Teams()) team->RefreshHpGauge();
        AppManager::I().OpenUI(startPopup, false, UIRootLayer::Bottom);
        co_await Delay(1000);
        GlobalEvent::ChangeTrackingSelectPlayer();
    }

    Task<> Fight() override {
        while (!IsTimeOver() && std::ranges::none_of(Teams(), &Team::IsAllDead)) co_await NextTick();
    }

    bool IsLost() const override { return false; }
    void ShowTimer(float remain, float limit) override { GlobalEvent::RefreshTimerPvp(remain, limit); }

    Task<bool> Cleared() override {
        auto [own, enemy] = Teams();
        bool win = own->GetAllCurHpPercent() >= enemy->GetAllCurHpPercent();
        for (Team* team : Teams()) team->PausePlayerFSM(true);
        co_await NextTick();
        (win ? enemy : own)->SetAllDie();
        AppManager::I().CloseUI(startPopup);
        co_return co_await OnResult(win);
    }

    Task<bool> OnResult(bool win) {
        auto opponent = std::exchange(Scene().enemyInfo, nullptr);
        int64_t before = ResourceInfoExtension::GetAmount(eSubTypeResource::pvp_point).ToInt64();
        auto standing = co_await Network::ReportPvp(opponent->uid, win);
        // The server tells the points that the player has now; the result shows what this fight made of them.
        if (standing) GlobalEvent::PvpStageResultFlowUI(win, standing->rank, standing->score - before);
        co_return standing.has_value();
    }

    // Its screen needs the new standings, and opens however the fight was left.
    void Reopen(bool) override {
        auto info = Network::SendGetPvpInfo();
        info.Then([info] { NetLinks::ShowArena(*info); });
    }

    std::array<Team*, 2> Teams() const { return {&MyTeam(), Scene().EnemyTeam()}; }
};

NAMED_CLASS(StageCtrlBase, PvpStageCtrl)
