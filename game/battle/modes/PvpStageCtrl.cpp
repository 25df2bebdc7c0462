#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ArenaCalls.h"
#include "game/net/NetLinks.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// The arena: the player's team against a copy of another player's, until one team is defeated or the time is up. Then
// the team with the higher percentage of hit points wins, and a tie counts as a victory. The fight can't be left early.
class PvpStageCtrl : public StageCtrlBase {
    static constexpr int arenaBG = 1002;
    static constexpr const char* startPopup = "01_Contents/UI/Dungeon/RES/Bundle/PVPStartPopup";

    void SetUp(int) override {
        SetBG(arenaBG);
        // During the opening, the camera shows both teams.
        GlobalEvent::ChangeTrackingTarget(&Scene().Center());
        // The time runs during the opening too.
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
        // The server returns the new score. The result popup shows the difference to the old one.
        if (standing) GlobalEvent::PvpStageResultFlowUI(win, standing->rank, standing->score - before);
        co_return standing.has_value();
    }

    // Opens the arena screen with up-to-date rankings, however the fight was left.
    void Reopen(bool) override {
        auto info = Network::SendGetPvpInfo();
        info.Then([info] { NetLinks::ShowArena(*info); });
    }

    std::array<Team*, 2> Teams() const { return {&MyTeam(), Scene().EnemyTeam()}; }
};

NAMED_CLASS(StageCtrlBase, PvpStageCtrl)
