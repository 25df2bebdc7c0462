// The two ranking events for points from special quests: the newcomers' event and the special event. Both use the same
// view. A RankingEvent contains the differences.
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/ToggleCategory.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/net/RankCalls.h"
#include "game/tables/RankTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/QuestViewer.h"
#include "game/ui/social/ranking/RankRewardViewer.h"
#include "game/ui/social/ranking/RankingBoard.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

namespace {

// Built anew from the user data for each refresh, so no copy has to be kept up to date. The
// defaults of the fields have a meaning for the view: a null banner leaves the picture alone, and
// a missing `rewardEnd` means that claiming has no deadline.
struct RankingEvent {
    std::string name, desc;
    SpritePtr banner;
    eSubTypeResource currency{};
    eQuestCategory quests{};
    eRankType bands{};
    // In seconds of the server's clock. Without `rewardEnd`, the reward can be claimed at any time later.
    int64_t end = 0;
    std::optional<int64_t> rewardEnd;
    bool isRewarded = false;
};

// Gives nothing while the player has no newcomers' channel. `banner` and `rewardEnd` are left at
// their defaults on purpose; ShowPeriod relies on the second to tell that this reward does not
// expire.
std::optional<RankingEvent> NewbieRanking() {
    auto& data = UserDataManager::I();
    if (!data.MyNewbieChannelInfo) return std::nullopt;
    return RankingEvent{.name = "신규 랭킹",
                        .desc = "함께 시작한 모험가들과 임무 점수를 겨루세요.",
                        .currency = eSubTypeResource::newbie_point,
                        .quests = eQuestCategory::newbie_ranking_quest,
                        .bands = eRankType::newbie_ranking,
                        .end = data.MyNewbieChannelInfo->expire_date,
                        .isRewarded = data.userInfo->newbieRankReward};
}

// Null without a channel, so callers must test the result before they read the row.
Shared<const tc_special_rank> SpecialRankingRow() {
    auto& channel = UserDataManager::I().MySPRankChannelInfo;
    return channel ? TableMgr::Get<tc_special_rank>(channel->open_tid) : nullptr;
}

// A row can be found only through MySPRankChannelInfo. Testing the row therefore also covers the
// two dates that are read from the channel below.
std::optional<RankingEvent> SpecialRanking() {
    auto& data = UserDataManager::I();
    auto row = SpecialRankingRow();
    if (!row) return std::nullopt;
    return RankingEvent{.name = row->NAME,
                        .desc = row->DESC,
                        .banner = LoadPicture("01_Contents/UI/Quest/RES/Bundle/Textures/specialrank_bg_", row->BANNER),
                        .currency = row->RESOURCE_TYPE,
                        .quests = eQuestCategory(row->QUEST_CATEGORY_ID),
                        .bands = eRankType(row->REWARD_TYPE),
                        .end = data.MySPRankChannelInfo->event_expire_date,
                        .rewardEnd = data.MySPRankChannelInfo->reward_expire_date,
                        .isRewarded = data.userInfo->specialRankReward};
}

}  // namespace

// The quests of an event. Their category is set after the event is known.
class RankingQuestViewer : public QuestViewer {
    COMPONENT(RankingQuestViewer)

public:
    // Takes effect the next time the list is shown.
    void SetCategory(eQuestCategory value) { category = value; }
};

// An event with its banner, countdown and claim button, and tabs for the ranking, the rewards and the quests.
class RankingEventView : public Component {
    COMPONENT(RankingEventView, rankType, img_banner, txt_name, txt_desc, slot, txt_period, txt_remain_time, toggles,
              toggle_category_quest, obj_quest_pipmark, btn_reward, obj_rewarded, board, bands, quests)
    ACTIONS(RankingEventView, Refresh, RefreshRanking, OnClickReward)

public:
    using Needs = RectTransform;

    // Fills the view from the local user data and the last known rank. It sends no request, so it
    // may run on every change of the user data.
    void Refresh();
    // Called when the tab of the ranking is selected or left.
    void RefreshRanking(bool isOpen);
    void OnClickReward();

private:
    void OnShow() override;
    // Any other rank type is treated as the special event.
    bool IsNewbie() const { return rankType == eRankType::newbie_ranking; }
    void ShowPeriod(const RankingEvent& event);

    eRankType rankType{};
    Ref<Image> img_banner;
    Ref<Text> txt_name, txt_desc, txt_period;
    Ref<RewardSlot> slot;
    Ref<Countdown> txt_remain_time;
    Ref<ToggleController> toggles;
    Ref<Toggle> toggle_category_quest;
    Ref<Button> btn_reward;
    Ref<Object> obj_quest_pipmark, obj_rewarded;
    Ref<RankingBoard> board;
    Ref<RankRewardViewer> bands;
    Ref<RankingQuestViewer> quests;

    // The player's rank in the last reply; 0 before the first.
    int64_t mRank = 0;
};

void RankingEventView::OnShow() {
    // The view may be shown again after an earlier ranking was loaded. Without the reset, the
    // first Refresh would pass that old rank to the reward bands.
    mRank = 0;
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void RankingEventView::Refresh() {
    auto event = IsNewbie() ? NewbieRanking() : SpecialRanking();
    // Without an event, the reward button is disabled and the other widgets keep what they last
    // showed.
    if (!event) return btn_reward->SetInteractable(false);
    if (event->banner) img_banner->sprite = event->banner;
    txt_name->text = event->name;
    txt_desc->text = event->desc;
    slot->SetInfo(Reward{eRewardMainType::resource, int(event->currency), 0});
    // `mRank` is still 0 on the first pass. RefreshRanking calls Refresh again when the reply has
    // brought the rank.
    bands->SetBands(TableMgr::GetList<tc_rank_reward>(event->bands), mRank);
    quests->SetCategory(event->quests);
    obj_quest_pipmark->SetActive(HasQuestReward(event->quests));
    ShowPeriod(*event);
}

// Chooses between three phases. With `end` 1000 and `rewardEnd` 2000, the ranking runs at 999, the
// claim period lasts from 1000 to 1999, and at 2000 all is over. With no `rewardEnd`, the text
// says from 1000 on that the ranking has ended and no countdown is shown, but the reward can still
// be claimed.
void RankingEventView::ShowPeriod(const RankingEvent& event) {
    int64_t now = TimeManager::I().GetUnixServerTime();
    // Both ends are exclusive: at the very second of `end` the ranking no longer runs. `rewardEnd`
    // is tested before it is read, since it may be empty.
    bool isRunning = now < event.end, isExpired = event.rewardEnd && now >= *event.rewardEnd;
    bool countsDown = isRunning || (event.rewardEnd && !isExpired);
    txt_remain_time->SetActive(countsDown);
    if (isRunning) {
        txt_period->text = LocalizeHelper::GetText("랭킹집계 종료까지");
        txt_remain_time->SetEnd(event.end);
    } else if (countsDown) {
        txt_period->text = "<color=#7BE85A>" + LocalizeHelper::GetText("보상 수령 기간") + "</color>";
        // `rewardEnd` is set here, because `countsDown` can be true after the ranking only if
        // there is a deadline that has not passed.
        txt_remain_time->SetEnd(*event.rewardEnd);
    } else {
        txt_period->text = "<color=#FF7A70>" + LocalizeHelper::GetText("랭킹집계 종료!") + "</color>";
    }

    // Uses `isExpired` and not `countsDown`, because a reward without a deadline stays claimable
    // although nothing is counted down.
    btn_reward->SetInteractable(!isRunning && !isExpired && !event.isRewarded);
    obj_rewarded->SetActive(event.isRewarded);
    // The quests are offered only while points count. If their tab is open when the ranking ends,
    // the view switches to the first tab before the toggle is hidden; otherwise the player would
    // stay on a tab whose toggle is gone.
    if (!isRunning && toggle_category_quest->on) toggles->ToggleChanged(0);
    toggle_category_quest->SetActive(isRunning);
}

void RankingEventView::RefreshRanking(bool isOpen) {
    if (!isOpen) return;
    // Generic, so that one body serves both requests; it needs just `rankInfos` and `myRankInfo`
    // in the reply. The lambda holds its own copy of `call`, because it reads the reply after this
    // method has returned.
    auto ask = [this](const auto& call) {
        board->Await(call, [this, call] {
            board->Show(call->rankInfos, call->myRankInfo);
            // A player without an entry has no `myRankInfo` and gets rank 0. The Refresh that
            // follows passes the new rank to the bands, so it must come after this line.
            mRank = call->myRankInfo ? call->myRankInfo->rank : 0;
            Refresh();
        });
    };
    IsNewbie() ? ask(Network::SendGetMyNewbieRankInfo()) : ask(Network::SendGetMySpecialRankInfo());
}

// Changes nothing on the screen itself. The button and the claimed mark follow from `isRewarded`,
// which Refresh reads again when UserState::Changed is raised.
void RankingEventView::OnClickReward() {
    if (IsNewbie()) {
        Network::SendNewbieRankReward();
    } else {
        Network::SendSpecialRankReward();
    }
}

// The lobby's buttons for both events. The newcomers' button disappears when the reward has been claimed.
class RankingEventChecker : public Component {
    COMPONENT(RankingEventChecker, btn_newbie_ranking, btn_special_ranking, txt_sprank_name)

private:
    void OnCreate() override;
    void OnShow() override { CheckOpen(); }
    void CheckOpen();

    Ref<LobbyButton> btn_newbie_ranking, btn_special_ranking;
    Ref<Text> txt_sprank_name;
};

void RankingEventChecker::OnCreate() {
    // Added once at creation and bound to the component, not to a single showing as in
    // RankingEventView.
    UserState::Changed.Add(this, &RankingEventChecker::CheckOpen);
    NetLinks::AnnounceNewbieRanking.Add(
        this, [] { AppManager::I().OpenLater("01_Contents/UI/Quest/RES/Bundle/OpenNewbieRankingPopup"); });
}

void RankingEventChecker::CheckOpen() {
    auto& data = UserDataManager::I();
    // The user data can change before `userInfo` is there, and it is read on the next line.
    if (!data.userInfo) return;
    // The end date is not tested, so the button stays after the ranking has ended and the reward
    // can still be reached.
    btn_newbie_ranking->SetOffered(data.MyNewbieChannelInfo && !data.userInfo->newbieRankReward);
    auto special = SpecialRankingRow();
    // Unlike the newcomers' button, this one does not depend on the claimed reward. It stays for
    // as long as the channel has a row.
    btn_special_ranking->SetOffered(special != nullptr);
    if (special) txt_sprank_name->text = special->NAME;
}
