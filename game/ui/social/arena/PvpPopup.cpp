/*
 * Runs the arena: its lobby, the way into a fight, and the tabs for rankings and rewards. The
 * standings are fetched before the lobby opens, and SetInfo keeps last week's rank from them for
 * the badge and the rank reward tab. Entering covers the lobby, sends the request and passes a
 * successful reply on to the battle scene. The rest is read from the player's state through
 * Arena() and redrawn when that state changes, while rankings are requested again after counted
 * fights.
 */
#include "game/ui/social/arena/PvpPopup.h"

#include "engine/ui/Button.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UILinks.h"
#include "game/net/ArenaCalls.h"
#include "game/net/PaidFight.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/RankTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/ScenarioManager.h"
#include "game/ui/social/ranking/MilestoneList.h"
#include "game/ui/social/ranking/RankRewardViewer.h"
#include "game/ui/social/ranking/RankingBoard.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

static const PvpInfo& Arena() {
    return User().pvpInfo;
}

// With tier 3 paid and tier 5 reached, a reward is due; with 5 and 5, none is.
static bool HasTierReward() {
    return Arena().reward_tier < Arena().higher_tier;
}

// ---- The lobby ----

void PvpPopup::Open(const GetPvpInfoRes& standings) {
    auto* popup = AppManager::I().OpenUI<PvpPopup>(path);
    if (!popup) return;
    // A successful entry leaves the lobby covered, so the cover is removed before the new
    // standings are shown.
    popup->EndWaiting();
    popup->SetInfo(standings);
}

// The variable exists only so that the answer is registered during static initialisation. The
// popup is opened from the reply, so it has standings to show from the start.
[[maybe_unused]] static const bool joined = UILinks::OpenArena.Answer([] {
    auto standings = Network::SendGetPvpInfo();
    standings.Then({AppManager::I().here, [standings] { PvpPopup::Open(*standings); }});
});

void PvpPopup::OnShow() {
    UIBase::OnShow();
    // Only step 1 plays the scenario, so it is skipped once the player's step has moved on to 2.
    if (Arena().open_step == 1) {
        ScenarioManager::PlayPvpScenario();
        Network::SendOpenPvp(2);
    }
    preset->SetInfo(eContentType::PvpStage);
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // A change of state only needs a redraw, but last week's rank comes with the standings and not
    // with the player's state, so a new day has to fetch them.
    GlobalEvent::MidnightRefreshCallback.Add(shown, [this] { Load(); });
}

void PvpPopup::Load() {
    auto standings = Network::SendGetPvpInfo();
    standings.Then({shown, [this, standings] { SetInfo(*standings); }});
    // The old standings would mark another reward than the server pays.
    standings.Else({shown, [this] { CloseUI(); }});
}

void PvpPopup::SetInfo(const GetPvpInfoRes& standings) {
    // Places without a leader are cleared: with three icons and two leaders, the third icon is
    // hidden and its name blanked. There must be at least as many name texts as icons, since at()
    // throws otherwise.
    for (size_t i = 0; i < playerIcon.size(); ++i) {
        auto leader = i < standings.rankInfos.size() ? standings.rankInfos[i] : nullptr;
        playerIcon[i]->SetActive(leader != nullptr);
        txt_rank_nick.at(i)->text = leader ? leader->nick : "";
        if (leader) playerIcon[i]->SetPlayerIcon(leader->uid, leader->viewInfo);
    }
    // Has to be stored before Refresh, which uses it to decide on the rank badge.
    mLastWeek = standings.lastWeekRankInfo;
    Refresh();
}

void PvpPopup::Refresh() {
    txt_count->text =
        LocalizeHelper::Format("오늘 남은 횟수 {0}", ResourceInfoExtension::GetAmount(eSubTypeResource::ticket_pvp));
    obj_rank_pipmark->SetActive(HasRankReward());
    obj_tier_pipmark->SetActive(HasTierReward());
}

bool PvpPopup::HasRankReward() const {
    // Three things are needed: a rank last week, a reward that hasn't been claimed, and a band in
    // the table that covers that rank.
    return mLastWeek && !Arena().reward_rank &&
           BandOf(TableMgr::GetList<tc_rank_reward>(eRankType::week_pvp), mLastWeek->rank);
}

void PvpPopup::OnClickWarCry() {
    AppManager::I().OpenUI("01_Contents/UI/Pvp/RES/Bundle/WarCryPopup");
}

// ---- Entering a fight ----

void PvpPopup::OnClickBattle() {
    // A fight that is still open is resumed without looking at the tickets. Otherwise a ticket is
    // needed, and without one the player is asked about paying with diamonds before Enter(true)
    // runs.
    if (Arena().is_playing || ResourceInfoExtension::GetAmount(eSubTypeResource::ticket_pvp) > 0) return Enter(false);
    AskFirst(LocalizeHelper::Format(
                 "결투장 티켓이 부족합니다.<br><color=green>{0} {1}개</color>를 사용하여 입장하시겠습니까?",
                 ResourceInfoExtension::GetResourceName(eSubTypeResource::diamond), tc_const::Value("pvp_cost_dia")),
             {this, [this] { Enter(true); }});
}

// From the server's reply until the fight is over.
static bool HasOpponent() {
    auto* scene = GameSceneManager::Find();
    return scene && scene->enemyInfo;
}

void PvpPopup::Enter(bool use_dia) {
    (Arena().is_playing ? obj_playing : obj_matching)->SetActive(true);
    // Enter can run again while a wait is still showing, as when a lost entry is recovered. Ending
    // the old loop first keeps two of them from writing to the same text.
    mMatching.End();
    mMatching.Run(MatchingLoop());

    auto entry = Network::SendEnterPvp(use_dia, ContentInfoExtension::GetPreset(eContentType::PvpStage));
    // After a success the lobby stays covered until the fight closes it.
    entry.Else({this, &PvpPopup::EndWaiting});
    // Holds the entry but not the popup, unlike the failure callback above, so it doesn't rely on
    // the lobby still being open. Both ranks are put on the scene before the fight is requested.
    entry.Then([entry] {
        auto* scene = GameSceneManager::Find();
        if (!scene) return;
        scene->myRank = entry->myRank;
        scene->enemyRank = entry->enemyRank;
        StartPaidFight(eContentType::PvpStage, 0, HasOpponent);
    });
    // Only the reply names the opponent, but an open fight can be entered again at no cost.
    RecoverLostEntry(
        entry, [] { return Arena().is_playing && !HasOpponent(); }, Callback<>(this, [this] { Enter(false); }));
}

// Hides both covers without asking which one is up, because is_playing may have changed since
// Enter chose between them.
void PvpPopup::EndWaiting() {
    mMatching.End();
    obj_matching->SetActive(false);
    obj_playing->SetActive(false);
}

Task<> PvpPopup::MatchingLoop() {
    // The dots go 1, 2, 3 and back to 1, as 3 % 3 + 1 = 1. The loop has no end of its own; it runs
    // until mMatching is ended.
    for (size_t dots = 1;; dots = dots % 3 + 1) {
        txt_matching->text = LocalizeHelper::GetText("대전 상대를 찾는중입니다") + std::string(dots, '.');
        co_await Delay(200);
    }
}

// ---- Its tabs ----

// Asks for the ranking now and after each fight that is counted. One that the player had left is counted while the lobby
// is open.
static void AskAfterFights(Scope& shown, std::function<void()> ask) {
    ask();
    auto count = [] { return Arena().win + Arena().lose; };
    // The state also changes for reasons other than fights, so only a different sum asks again.
    // With 10 wins and 5 losses, 15 is known; a win makes it 16, which asks once and is then the
    // known value. The number is shared because it must outlive this call and be updated from
    // inside the handler.
    UserState::Changed.Add(shown, [=, known = std::make_shared<int>(count())] {
        if (int now = count(); std::exchange(*known, now) != now) ask();
    });
}

// This week's ranking: either the first hundred players, or those around the player.
class PvpRankViewer : public Component {
    COMPONENT(PvpRankViewer, isTop100, board)

private:
    void OnShow() override {
        // The board is given a function that sends the request, with its own copy of the flag, so
        // that it can send the request itself.
        AskAfterFights(shown,
                       [this] { board->Ask([isTop100 = isTop100] { return Network::SendGetPvpRankInfo(isTop100); }); });
    }

    bool isTop100 = false;
    Ref<RankingBoard> board;
};

// The rewards for each rank, and the button to claim the reward for last week's rank.
class PvpRankRewardViewer : public Component {
    COMPONENT(PvpRankRewardViewer, bands, myRankingSlot, btn_reward, obj_rewarded)
    ACTIONS(PvpRankRewardViewer, OnClickReward)

public:
    void OnClickReward() { Network::SendRewardPvpRank(); }

private:
    void OnShow() override {
        Refresh();
        UserState::Changed.Add(shown, [this] { Refresh(); });
    }
    void Refresh();

    Ref<RankRewardViewer> bands;
    Ref<RankingSlot> myRankingSlot;
    Ref<Button> btn_reward;
    Ref<Object> obj_rewarded;
};

void PvpRankRewardViewer::Refresh() {
    // Last week's rank is held by the lobby, so this tab must sit below a PvpPopup.
    auto& lobby = *Host().GetAbove<PvpPopup>();
    auto& own = lobby.LastWeek();
    bands->SetBands(TableMgr::GetList<tc_rank_reward>(eRankType::week_pvp), own ? own->rank : 0);
    myRankingSlot->SetActive(own != nullptr);
    myRankingSlot->SetInfo(own);
    // Until the claim, the button stays visible even if there is nothing to collect, and is only
    // marked as selected when there is. Afterwards the claimed sign replaces it.
    btn_reward->selected = lobby.HasRankReward();
    btn_reward->SetActive(!Arena().reward_rank);
    obj_rewarded->SetActive(Arena().reward_rank);
}

// The rewards for reaching each tier, the highest first. Each is paid once. A claim takes those of all tiers that the
// player has reached.
class PvpTierRewardPopup : public Component {
    COMPONENT(PvpTierRewardPopup, tierRewardListAdapter, myRankingSlot, btn_reward)
    ACTIONS(PvpTierRewardPopup, OnClickReward)

public:
    void OnClickReward() { Network::SendRewardPvpTier(Arena().higher_tier); }

private:
    void OnShow() override;
    void Refresh();
    void LoadOwnRank();

    Ref<MilestoneList> tierRewardListAdapter;
    Ref<RankingSlot> myRankingSlot;
    Ref<Button> btn_reward;
};

void PvpTierRewardPopup::OnShow() {
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Comes after Refresh, which fills the list. Item 0 is the highest tier.
    tierRewardListAdapter->ScrollToItem(0);
    GlobalEvent::MidnightRefreshCallback.Add(shown, [this] { LoadOwnRank(); });
    AskAfterFights(shown, [this] { LoadOwnRank(); });
}

void PvpTierRewardPopup::LoadOwnRank() {
    // Hidden until the reply arrives, so that an outdated rank isn't shown meanwhile. It stays
    // hidden if the player has no rank.
    myRankingSlot->SetActive(false);
    auto ranking = Network::SendGetPvpRankInfo(false);
    ranking.Then({shown, [this, ranking] {
                      myRankingSlot->SetActive(ranking->myRankInfo != nullptr);
                      myRankingSlot->SetInfo(ranking->myRankInfo);
                  }});
}

void PvpTierRewardPopup::Refresh() {
    std::vector<Milestone> tiers;
    for (auto& row : TableMgr::GetAllList<tc_pvp_tier>()) {
        if (row->TIER <= 1) continue;
        // The first flag marks only the highest tier reached, the second those already paid. With
        // 5 reached and 3 paid, tier 5 has the first, tiers 2 and 3 the second, and tier 4
        // neither.
        tiers.push_back({row->TIER, RankInfoExtension::GetPvpRankTierImg(row->ICON), LocalizeHelper::GetText(row->NAME),
                         row->Rewards(),
                         StepStateOf(row->TIER == Arena().higher_tier, row->TIER <= Arena().reward_tier)});
    }
    // Highest first relies on the table listing its tiers in rising order.
    std::ranges::reverse(tiers);
    tierRewardListAdapter->SetItems(std::move(tiers));
    btn_reward->selected = HasTierReward();
}
