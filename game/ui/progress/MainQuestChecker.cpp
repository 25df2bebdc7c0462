/*
 * Picks one quest from the user's data, shows its text, progress and reward, and hands the arrow a
 * path. A change of the user's state picks the quest anew and then updates value and arrow, while
 * progress of a client-side quest only repeats these last two. The arrow follows the main quest
 * even while another quest is on display, so its row is looked up separately. A claim blocks
 * further clicks until its answer arrives.
 */
#include "engine/object/World.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/QuestCalls.h"
#include "game/tables/GuideTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/GuideArrow.h"
#include "game/ui/progress/QuestViewer.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/QuestExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "game/util/Const.h"

// The quest shown in the lobby: the current step of the main quest, or another quest that can be claimed. It also gives
// the arrow its path, as long as steps with a guide are left.
class MainQuestChecker : public Component {
    COMPONENT(MainQuestChecker, obj_root, rewardSlot, txt_quest_category, txt_quest_desc, txt_quest_value, gauge,
              obj_active_reward)
    ACTIONS(MainQuestChecker, SendQuestReward, OnClickMoveContent)

public:
    using Needs = RectTransform;
    void SendQuestReward();
    void OnClickMoveContent();

private:
    void OnStart() override;
    void OnShow() override;
    void RefreshQuestInfo();
    void RefreshValue();
    void ShowArrow();

    Ref<Object> obj_root, obj_active_reward;
    Ref<RewardSlot> rewardSlot;
    Ref<Text> txt_quest_category, txt_quest_desc, txt_quest_value;
    Ref<ProgressBar> gauge;

    Shared<QuestInfo> questInfo;
    Shared<const tc_quest> mRow;
    // True from the click on the reward until the call is answered, whether it succeeds or fails.
    bool mIsClaiming = false;
    // The last step of the main quest that was announced as complete.
    int curMainStep = 0;

    Ref<GuideArrow> mArrow;
    // The highest STEP among the rows that have a guide. Beyond it, the arrow gets an empty path.
    int mLastGuidedStep = 0;
};

// Up to this step, the lobby only shows the main quest.
static constexpr int lastUndisturbedStep = 11;

static Shared<QuestInfo> QuestToShow(const UserInfoClient& user) {
    auto first = [&](auto fits) {
        return Find(user.userQuestInfo.questInfos, [&](auto& quest) {
            auto row = tc_quest::Of(*quest);
            return row && fits(*row, quest->currentValue);
        });
    };
    Shared<QuestInfo> quest;
    // At step 11 this search is skipped. From step 12 on, a completed lobby quest goes before the
    // main quest.
    if (UserInfoExtension::GetMainQuestStep(user) > lastUndisturbedStep)
        quest = first([](auto& row, int64_t value) { return row.IsInLobby() && row.IsComplete(value); });
    if (!quest) quest = first([](auto& row, int64_t) { return row.QUEST_CATEGORY == eQuestCategory::main; });
    // Without a main quest, a lobby quest is shown even if it is incomplete, but not a client-side
    // one.
    return quest ? quest : first([](auto& row, int64_t) { return row.IsInLobby() && !row.IsClientSide(); });
}

void MainQuestChecker::OnStart() {
    // Must be set before the refresh below, as ShowArrow does nothing without it.
    mArrow = World::I().Find<GuideArrow>();
    for (auto& row : TableMgr::GetAllList<tc_quest>()) {
        if (row->GUIDE > 0) mLastGuidedStep = std::max(mLastGuidedStep, row->STEP);
    }
    // Listens while hidden too, so that the arrow continues after a content mode.
    UserState::Changed.Add(this, &MainQuestChecker::RefreshQuestInfo);
    GlobalEvent::UpdateClientSideQuestEvent.Add(this, [this] {
        if (mRow && mRow->IsClientSide()) RefreshValue();
    });
    RefreshQuestInfo();
}

void MainQuestChecker::OnShow() {
    RefreshQuestInfo();
}

void MainQuestChecker::RefreshQuestInfo() {
    auto user = UserDataManager::I().userInfo;
    questInfo = user ? QuestToShow(*user) : nullptr;
    mRow = questInfo ? tc_quest::Of(*questInfo) : nullptr;
    obj_root->SetActive(mRow != nullptr);
    if (!mRow) return;
    bool isMain = mRow->GROUP_ID == Const::MAIN_QUEST_GROUP_ID;
    obj_root->name = isMain ? fmt::format("main_quest_{}", mRow->STEP) : "side_quest";
    txt_quest_category->text = QuestExtension::GetQuestCategoryName(mRow->QUEST_CATEGORY);
    txt_quest_desc->text = (isMain ? fmt::format("{}. ", mRow->STEP) : "") + QuestExtension::GetQuestDesc(*mRow);
    RefreshValue();
}

void MainQuestChecker::RefreshValue() {
    int64_t value = questInfo->currentValue;
    bool isComplete = mRow->IsComplete(value);
    // The row must have at least one reward to show, since at(0) takes the first. Further rewards
    // don't appear here.
    Reward reward = RewardsToShow(mRow->Rewards()).at(0);
    reward.amount *= mRow->Times(value);
    rewardSlot->SetInfo(reward);
    txt_quest_value->text = fmt::format("{}/{}", UICommonMethod::GetResourceUnit(BigInteger(value)), mRow->GOAL);
    gauge->SetValue(value, mRow->GOAL);
    // Checks the flag too, so that a refresh during a claim doesn't bring the reward back.
    obj_active_reward->SetActive(isComplete && !mIsClaiming);
    // Announces each step once, and only while visible. If step 7 completes while this is hidden,
    // nothing happens until OnShow refreshes: then 0 < 7 announces it and stores 7, and later
    // refreshes find 7 < 7 false.
    if (isComplete && IsActive() && mRow->QUEST_CATEGORY == eQuestCategory::main && curMainStep < mRow->STEP) {
        curMainStep = mRow->STEP;
        AppManager::I().CompleteMainQuest();
    }
    ShowArrow();
}

void MainQuestChecker::ShowArrow() {
    auto user = UserDataManager::I().userInfo;
    if (!mArrow || !user) return;
    auto main = UserInfoExtension::GetMainQuestInfo(*user);
    auto row = main ? tc_quest::Of(*main) : nullptr;
    // The defaults of Lead also clear the detour and the callback of the previous step.
    if (!row || row->STEP > mLastGuidedStep) return mArrow->Lead("");
    const std::string& claim = obj_active_reward->name;
    if (row->IsComplete(main->currentValue)) return mArrow->Lead(claim, claim);
    // A step that asks the player to look at a screen is complete when the end of the path is reached.
    Callback<> walked;
    if (row->ACTION_TYPE == eQuestActionType::컨텐츠살펴보기)
        walked = {this, [row] { Network::SendClientSideQuestUpdate(row->ACTION_TYPE, int(row->TARGET), 1); }};
    // With the claim button as detour, a completed side quest on display is claimed first, and the
    // path continues afterwards. Lead keeps its progress if the path's text is the same, so
    // calling this at every refresh doesn't restart the path.
    mArrow->Lead(tc_guide::PathOf(row->GUIDE, int(row->TARGET)), claim, walked);
}

void MainQuestChecker::SendQuestReward() {
    // The exchange tests and sets the flag in one go, so a second click sends nothing.
    if (std::exchange(mIsClaiming, true)) return;
    obj_active_reward->SetActive(false);
    // Runs on failure too, or the reward would stay hidden and clicks blocked. The flag must fall
    // before the refresh, which reads it.
    Callback<> answered{this, [this] {
                            mIsClaiming = false;
                            RefreshQuestInfo();
                        }};
    Network::SendQuestReward(mRow->GROUP_ID, mRow->STEP, false, false).Then(answered).Else(answered);
}

void MainQuestChecker::OnClickMoveContent() {
    if (mIsClaiming) return;
    // While the arrow is pointing, the player is told to follow it instead of being taken there
    // directly.
    if (mRow->GUIDE > 0 && mArrow && mArrow->IsPointing())
        return AppManager::I().OpenGlobalFlowUI("화살표를 따라 진행해보세요.", 0.5f);
    QuestExtension::Move(mRow->ACTION_TYPE, mRow->TARGET, true);
}
