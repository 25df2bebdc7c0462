/*
 * Shows quests as rows that follow the player's progress, and lets him claim rewards or go to
 * where a quest is done. A row keeps only its group id and looks up the progress and the table row
 * again at each refresh, so a claim that moves the group to its next step shows up in the same
 * row. The view of a category fills its list when shown and afterwards updates only its claim-all
 * controls.
 */
#include "game/ui/progress/QuestViewer.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UILinks.h"
#include "game/net/QuestCalls.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/QuestExtension.h"

// Null before the login too, so callers need no check of their own for a player.
Shared<QuestInfo> QuestOf(int group) {
    auto user = UserDataManager::I().userInfo;
    return user ? FindHeld<QuestInfo>(*user, group) : nullptr;
}

std::vector<int> QuestGroupsOf(eQuestCategory category) {
    std::vector<int> groups;
    for (auto& row : TableMgr::GetAllList<tc_quest>()) {
        // Each group is represented by its first step, so one with steps 1 to 3 is listed once,
        // whichever step the player has reached.
        if (row->STEP == 1 && row->QUEST_CATEGORY == category && QuestOf(row->GROUP_ID))
            groups.push_back(row->GROUP_ID);
    }
    return groups;
}

bool HasQuestReward(eQuestCategory category) {
    auto user = UserDataManager::I().userInfo;
    return user && Exists(user->userQuestInfo.questInfos, [&](auto& quest) {
               // A finished group has no row for its step and therefore never counts as claimable.
               auto row = tc_quest::Of(*quest);
               return row && row->QUEST_CATEGORY == category && row->IsComplete(quest->currentValue);
           });
}

bool QuestExtension::Move(eQuestActionType actionType, int64_t target, bool closeAllUI) {
    auto [place, shortcut] = GetMoveLink(actionType, target);
    // Tested before anything is closed, so that a refusal leaves the open screens as they are.
    if (UILinks::IsContentsLocked(place)) {
        ContentsManager::TellOfLock(place);
        return false;
    }
    if (closeAllUI) AppManager::I().CloseAllUI();
    if (place == eLimitContentsType::max) return false;
    UILinks::MoveContents(place, shortcut);
    return true;
}

// ---- A row ----

void LobbyQuestSlot::SetInfo(int group_id) {
    quest_group_id = group_id;
    Host().name = fmt::format("quest_{}", group_id);
    RefreshQuestInfo();
}

void LobbyQuestSlot::OnShow() {
    UserState::Changed.Add(shown, [this] { RefreshQuestInfo(); });
    GlobalEvent::UpdateClientSideQuestEvent.Add(shown, [this] {
        // This event concerns only quests that are counted on the client; other rows wait for a
        // change of the player's state.
        if (tcquest && tcquest->IsClientSide()) RefreshQuestInfo();
    });
}

void LobbyQuestSlot::RefreshQuestInfo() {
    auto quest = QuestOf(quest_group_id);
    if (!quest) return;
    auto current = tc_quest::Of(*quest);
    // After the last claim the step points past the table. If a group has 3 steps and the player
    // is at step 4, there is no current row, so row 3 is shown as finished, with its goal as the
    // count, such as 10/10. If that row is missing as well, the slot is hidden.
    tcquest = current ? current : TableMgr::Get<tc_quest>(quest_group_id, quest->step - 1);
    if (!tcquest) return SetActive(false);
    txt_desc->text = QuestExtension::GetQuestDesc(*tcquest);
    UpdateState(current ? quest->currentValue : tcquest->GOAL, !current);
}

void LobbyQuestSlot::UpdateState(int64_t currentValue, bool finished) {
    txt_count->text = fmt::format("{}/{}", currentValue, tcquest->GOAL);
    slider->SetValue(currentValue, tcquest->GOAL, quest_group_id);

    auto rewards = RewardsToShow(tcquest->Rewards());
    // Only the first reward is multiplied. The row must have at least one, since at(0) throws on
    // an empty list.
    rewards.at(0).amount *= tcquest->Times(currentValue);
    rewardSlot->SetInfo(rewards[0]);
    secondRewardSlot->SetActive(showsSecondReward && rewards.size() > 1);
    if (rewards.size() > 1) secondRewardSlot->SetInfo(rewards[1]);

    auto purpose = tcquest->AdPurpose();
    // The offer is made only for a finished quest that has an ad purpose. If it is taken up, the
    // ad button replaces the completed mark below.
    bool paysAgain = finished && purpose && btn_ad_reward->SetOffer(*purpose);
    bool isComplete = tcquest->IsComplete(currentValue);
    // For quests about other quests or about resources, there is no single screen to open.
    using enum eQuestActionType;
    bool hasPlace = tcquest->ACTION_TYPE != 특정카테고리퀘스트클리어하기 && tcquest->ACTION_TYPE != 재화획득하기;
    btn_move->SetActive(!finished && hasPlace);
    btn_reward->SetActive(isComplete && !finished);
    btn_ad_reward->SetActive(paysAgain);
    obj_complete->SetActive(finished && !paysAgain);
}

void LobbyQuestSlot::SendQuestReward() {
    // The step sent is that of the row on display; the reward button is shown only while this is
    // the unclaimed current step.
    Network::SendQuestReward(quest_group_id, tcquest->STEP, false, false);
}

void LobbyQuestSlot::OnClickMove() {
    QuestExtension::Move(tcquest->ACTION_TYPE, tcquest->TARGET, true);
}

// ---- A category ----

void QuestViewer::OnShow() {
    scrollView->SetItems(QuestGroupsOf(category));
    UserState::Changed.Add(shown, [this] { CheckHaveReward(); });
    GlobalEvent::UpdateClientSideQuestEvent.Add(shown, [this] { CheckHaveReward(); });
    CheckHaveReward();
}

void QuestViewer::CheckHaveReward() {
    bool waits = HasQuestReward(category);
    for (auto& button : btn_rewardall) button->SetInteractable(waits);
    for (auto& object : obj_active_rewardall) object->SetActive(waits);
}

void QuestViewer::OnClickRewardAll() {
    Network::SendQuestRewardAll(category);
}
