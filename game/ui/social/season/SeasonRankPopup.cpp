/*
 * Runs the season's screen, from loading the standings to starting a fight. Each reply is stored
 * whole in SeasonRankPopup and then drawn; its tabs find the popup above them and read step, tier
 * and rank from it. Times, tickets and claimed steps come from the local user data instead, so
 * Refresh can update them without a request. Starting a fight has two ways to the same code: the
 * reply to the entry request, or the recovery when that reply is lost.
 */
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/PaidFight.h"
#include "game/net/RankCalls.h"
#include "game/tables/RankTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/social/ranking/MilestoneList.h"
#include "game/ui/social/ranking/RankRewardViewer.h"
#include "game/ui/social/ranking/RankingBoard.h"
#include "game/ui/social/season/SeasonRankSkillInfoPopup.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

static const UserSeasonRankInfo& Progress() {
    return User().userSeasonRankInfo;
}

// The season: its boss, the player's tier and the entry to a fight, with tabs for the rankings and the rewards. The
// standings are loaded whenever it is shown, and it stays empty until then. They are loaded again on each new day, which
// may have begun another round.
class SeasonRankPopup : public UIBase {
    COMPONENT(SeasonRankPopup, mSeasonRankContentTid, obj_active, txt_boss_name, img_ui_bg, txt_current_tier,
              img_current_tier, txt_remain_time_season, txt_remain_time_group, board, txt_resource, obj_ads, btn_enter,
              preset)
    ACTIONS(SeasonRankPopup, Refresh, OnClickEnterSeasonRank, OnClickShowSkillDesc, OnClickMyScores)

public:
    void Refresh();
    void OnClickEnterSeasonRank();
    void OnClickShowSkillDesc();
    void OnClickMyScores();

    // From the last reply. The tabs use these values.
    int GetCurrentStep() const { return mStandings.curScheduleStep; }
    eSeasonRankTier GetMyTier() const { return eSeasonRankTier(mStandings.currentTier); }
    // 0 means that the player has no entry in the standings.
    int64_t GetMyRank() const { return mStandings.myRankInfo ? mStandings.myRankInfo->rank : 0; }

private:
    void OnShow() override;
    void OnHide() override;
    void Load();
    void SetSeasonRankPopup(const GetMySeasonRankInfoRes& standings);

    // Handed to StartPaidFight. The boss does not follow from it but from the reply, or from the
    // schedule if the reply is lost.
    int mSeasonRankContentTid = 6;
    Ref<Object> obj_active;
    Ref<Text> txt_boss_name, txt_current_tier, txt_resource;
    Ref<Image> img_ui_bg, img_current_tier;
    Ref<Countdown> txt_remain_time_season, txt_remain_time_group;
    Ref<RankingBoard> board;
    Ref<AdButton> obj_ads;
    Ref<Button> btn_enter;
    Ref<ContentPreset> preset;

    // Not cleared when the popup is hidden. `obj_active` tells whether it has been filled for this
    // showing.
    GetMySeasonRankInfoRes mStandings;
};

void SeasonRankPopup::OnShow() {
    UIBase::OnShow();
    preset->SetInfo(eContentType::SeasonRankBigBossStage);
    UserState::Changed.Add(shown, [this] {
        // Until the standings are there, the content is hidden and has nothing to update.
        // SetSeasonRankPopup calls Refresh itself when they arrive.
        if (obj_active->IsActive()) Refresh();
    });
    GlobalEvent::MidnightRefreshCallback.Add(shown, [this] { Load(); });
    Load();
}

void SeasonRankPopup::Load() {
    auto standings = Network::SendGetMySeasonRankInfo();
    // The lambda keeps its own copy of `standings`, because the reply is read after Load has
    // returned. It is bound to `shown`, the showing that asked for it.
    standings.Then({shown, [this, standings] { SetSeasonRankPopup(*standings); }});
}

void SeasonRankPopup::OnHide() {
    UIBase::OnHide();
    // Makes the next showing start empty, and stops changes of the user data from refreshing old
    // content.
    obj_active->SetActive(false);
}

void SeasonRankPopup::SetSeasonRankPopup(const GetMySeasonRankInfoRes& standings) {
    // Must come first: the getters used below read the tier and the step from `mStandings`.
    mStandings = standings;
    obj_active->SetActive(true);
    txt_current_tier->text = RankInfoExtension::GetSeasonRankTierStr(GetMyTier());
    img_current_tier->sprite = RankInfoExtension::GetSeasonRankTierImg(GetMyTier());
    board->Show(standings.rankInfos, standings.myRankInfo);
    // If the step has no row in the schedule, the name and the background stay as they were, and
    // the rest is still filled.
    if (auto boss = TableMgr::Get<tc_season_rank_schedule>(GetCurrentStep())) {
        txt_boss_name->text = boss->NAME;
        img_ui_bg->sprite =
            LoadPicture("01_Contents/UI/SeasonRank/RES/Bundle/Textures/season_rank_ui_bg_", boss->UI_BG);
    }
    Refresh();
}

void SeasonRankPopup::Refresh() {
    auto& data = UserDataManager::I();
    DateTime now = TimeManager::I().GetServerTime();
    // Handled before any widget is updated, as the popup closes here and the rest of the method is
    // skipped.
    if (now >= data.seasonRankEndDate) {
        Refuse("시즌이 종료 되었습니다.");
        // The lobby hides the season's button at once, instead of at the next full minute.
        UserState::MarkChanged();
        return CloseUI();
    }
    // A round can end before the season does. If the round ends at 22:00 and the season two days
    // later, then from 22:00 the round's countdown is hidden and the entry disabled, while the
    // season's countdown goes on.
    bool isRoundOpen = now < data.seasonRankGroupEndDate;
    txt_remain_time_season->SetEnd(data.seasonRankEndDate);
    txt_remain_time_group->SetEnd(data.seasonRankGroupEndDate);
    // Switches the parent object and not just the countdown, so that everything placed with it
    // disappears too.
    txt_remain_time_group->Host().Parent()->SetActive(isRoundOpen);
    btn_enter->SetInteractable(isRoundOpen);

    BigInteger tickets = ResourceInfoExtension::GetAmount(eSubTypeResource::season_rank_ticket);
    txt_resource->text = LocalizeHelper::Format("오늘 남은 횟수 {0}", tickets);
    // An advertisement is offered only when no ticket is left.
    obj_ads->SetActive(tickets <= 0);
    obj_ads->SetInteractable(obj_ads->SetOffer(eAdRewardType::enter_seasonrank));
}

void SeasonRankPopup::OnClickEnterSeasonRank() {
    constexpr auto ticket = eSubTypeResource::season_rank_ticket;
    if (MustWaitForLostEntry() || ResourceInfoExtension::IsNotEnoughResource(ticket, 1)) return;
    // Shared by the normal reply and the recovery. Both can come when the popup is already gone,
    // so it is held by a Ref that is tested first, and `tid` is copied instead of being read from
    // the popup later.
    auto begin = [popup = Ref(this), tid = mSeasonRankContentTid](int bossTid, int bgTid) {
        if (popup && popup->IsActive()) popup->CloseUI();
        StartPaidFight(eContentType::SeasonRankBigBossStage, tid, [=] {
            auto& scene = *GameSceneManager::Find();
            scene.RankBossTid = bossTid;
            scene.RankBossBgTid = bgTid;
            // Read when the scene is prepared, not at the click.
            scene.seasonRankScore = Progress().best_score;
            return true;
        });
    };
    auto entry = Network::SendEnterSeasonRankStage(false, false);
    entry.Then([=] { begin(entry->targetBossTid, entry->targetBossBgTid); });

    // If the reply is lost, the fight starts against the boss shown on this screen.
    auto boss = TableMgr::Get<tc_season_rank_schedule>(GetCurrentStep());
    // Decides whether the lost entry was paid for by comparing the tickets with those at the
    // click. With 3 before and 2 now, the entry was charged; with 3 still there, it was not.
    // `boss` is tested as well, because the lambda for the recovery reads the boss from it.
    auto isCharged = [boss, before = BigInteger(ResourceInfoExtension::GetAmount(ticket))] {
        return boss && ResourceInfoExtension::GetAmount(ticket) < before;
    };
    RecoverLostEntry(entry, isCharged, [=] { begin(boss->MOB_TID, boss->BG_TID); });
}

void SeasonRankPopup::OnClickShowSkillDesc() {
    if (auto boss = TableMgr::Get<tc_season_rank_schedule>(GetCurrentStep())) ShowBossSkills(boss->MOB_TID);
}

void SeasonRankPopup::OnClickMyScores() {
    AppManager::I().OpenUI("01_Contents/UI/SeasonRank/RES/Bundle/SeasonRankMyScoreInfoPopup");
}

// ---- Its tabs ----

static const SeasonRankPopup& SeasonAbove(const Component& tab) {
    // The result is dereferenced without a test, so a tab must be placed below a SeasonRankPopup.
    return *tab.Host().GetAbove<SeasonRankPopup>();
}

// The ranking of the top tier.
class SeasonRankChampionGroupPopup : public Component {
    COMPONENT(SeasonRankChampionGroupPopup, champions)

private:
    void OnShow() override {
        champions->Ask([] { return Network::SendGetSeasonRankInfoByTier(eSeasonRankTier::champion); });
    }

    Ref<RankingBoard> champions;
};

// The rewards for the ranks in the player's group, which are sent after each round.
class SeasonRankRewardPopup_RankReward : public Component {
    COMPONENT(SeasonRankRewardPopup_RankReward, rewardListAdapter, txt_tier_group, txt_my_rank)

private:
    void OnShow() override {
        Refresh();
        UserState::Changed.Add(shown, [this] { Refresh(); });
    }
    void Refresh();

    Ref<RankRewardViewer> rewardListAdapter;
    Ref<Text> txt_tier_group, txt_my_rank;
};

void SeasonRankRewardPopup_RankReward::Refresh() {
    auto& season = SeasonAbove(*this);
    int64_t rank = season.GetMyRank();
    // Rank 12 is written as the number; rank 0 becomes the word for not having taken part.
    txt_my_rank->text =
        LocalizeHelper::Format("현재 순위: {0}", rank >= 1 ? std::to_string(rank) : LocalizeHelper::GetText("미참여"));
    txt_tier_group->text =
        LocalizeHelper::Format("현재: {0}그룹", RankInfoExtension::GetSeasonRankTierStr(season.GetMyTier()));
    // The bands depend on both the step and the tier, so players in different tiers of the same
    // round can see different rewards.
    rewardListAdapter->SetBands(
        TableMgr::GetList<tc_season_rank_reward>(season.GetCurrentStep(), int(season.GetMyTier())), rank);
}

// The rewards for reaching each tier, the highest first. They are sent by mail once in a season, so there is nothing to
// claim.
class SeasonRankRewardPopup_TierReward : public Component {
    COMPONENT(SeasonRankRewardPopup_TierReward, tierRewardListAdapter)

private:
    void OnShow() override;
    void Refresh();

    Ref<MilestoneList> tierRewardListAdapter;
};

void SeasonRankRewardPopup_TierReward::OnShow() {
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    int next = Progress().rewardedTierStep + 1;
    auto& tiers = tierRewardListAdapter->Data->List();
    // The list is sorted from high to low, so the number of tiers above the next one is its index.
    // With tiers 5 to 1 and step 2 rewarded, `next` is 3; tiers 5 and 4 are higher, and index 2 is
    // tier 3. When all are rewarded, the count is 0 and the list starts at the top.
    tierRewardListAdapter->ScrollToItem(
        int(std::ranges::count_if(tiers, [&](auto& tier) { return tier.step > next; })));
}

void SeasonRankRewardPopup_TierReward::Refresh() {
    auto& season = SeasonAbove(*this);
    int next = Progress().rewardedTierStep + 1;
    std::vector<Milestone> tiers;
    for (auto& row : tc_season_rank_tier_reward::Of(season.GetCurrentStep())) {
        auto tier = eSeasonRankTier(row->TIER);
        // Only the tier that directly follows the last rewarded one can be marked as reached. With
        // step 2 rewarded and the player in tier 4, tiers 1 and 2 count as done, tier 3 as
        // reached, and tier 4 as neither until tier 3 has been rewarded.
        tiers.push_back({row->TIER, RankInfoExtension::GetSeasonRankTierImg(tier),
                         RankInfoExtension::GetSeasonRankTierStr(tier), row->Rewards(),
                         StepStateOf(row->TIER == next && tier <= season.GetMyTier(), row->TIER < next)});
    }
    // OnShow computes its scroll position from this descending order.
    std::ranges::sort(tiers, std::greater(), &Milestone::step);
    tierRewardListAdapter->SetItems(std::move(tiers));
}

// The rewards for a number of fights in one season, which are claimed in order.
class SeasonRankRewardPopup_PlayReward : public Component {
    COMPONENT(SeasonRankRewardPopup_PlayReward, rewardListAdapter, txt_play_count)

private:
    void OnShow() override;
    void Refresh();

    Ref<MilestoneList> rewardListAdapter;
    Ref<Text> txt_play_count;
    // The next step. The list scrolls only when it changes.
    int mNext = 0;
};

void SeasonRankRewardPopup_PlayReward::OnShow() {
    // `next` is 1 when nothing has been claimed, so it differs from 0 and the first Refresh of a
    // showing scrolls.
    mNext = 0;
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void SeasonRankRewardPopup_PlayReward::Refresh() {
    int fights = Progress().playCount, next = Progress().rewardedPlayCountStep + 1;
    txt_play_count->text = LocalizeHelper::Format("현재 {0}회 참여", fights);
    std::vector<Milestone> steps;
    for (auto& row : TableMgr::GetAllList<tc_season_rank_play_reward>()) {
        // The request names no step, so just one row may be claimable at a time. With step 2
        // claimed and 10 fights, step 3 is open if it needs 10 or fewer; step 4 waits for step 3
        // even if its count is reached.
        steps.push_back({row->STEP, nullptr, LocalizeHelper::Format("참여 {0}회", row->PLAY_COUNT), row->Rewards(),
                         StepStateOf(row->STEP == next && fights >= row->PLAY_COUNT, row->STEP < next),
                         [] { Network::SendSeasonRankPlayReward(); }});
    }
    // Taken before the list is moved away, because the size of `steps` cannot be relied on
    // afterwards.
    int last = int(steps.size()) - 1;
    rewardListAdapter->SetItems(std::move(steps));
    // `std::exchange` stores the new step and returns the old one, so a refresh that changes
    // nothing else leaves the scroll position to the player. With 5 rows and `next` 3, the index
    // is 2. When all 5 are claimed, `next` is 6 and the index is limited to 4, the last row. An
    // empty table gives `last` -1, which is raised to 0.
    if (std::exchange(mNext, next) != next) rewardListAdapter->ScrollToItem(std::max(std::min(next - 1, last), 0));
}
