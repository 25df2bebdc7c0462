/*
 * Fills the list with the quest groups of one category and keeps the claim button in step with
 * what can be claimed. Choosing a category replaces the whole list. Apart from that, showing the
 * screen, a change of the user's state or an update of a client-side quest each make it ask again
 * for rewards.
 */
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UIBase.h"
#include "game/net/QuestCalls.h"
#include "game/tables/QuestTables.h"
#include "game/ui/progress/QuestViewer.h"
#include "game/userdata/client/UserState.h"

// Lists daily quests, repeatable quests and achievements. One button claims all that are complete.
class LobbyQuestPopup : public UIBase {
    COMPONENT(LobbyQuestPopup, scrollView, btn_rewardall, obj_rewardall_pipmark)
    ACTIONS(LobbyQuestPopup, OnChangeCategory, SendQuestAllReward)

public:
    void OnChangeCategory(eQuestCategory category);
    void SendQuestAllReward() { Network::SendQuestRewardAll(eQuestCategory::none); }

private:
    void OnShow() override;
    void CheckHaveReward();

    Ref<LobbyQuestSlotListAdapter> scrollView;
    Ref<Button> btn_rewardall;
    Ref<Object> obj_rewardall_pipmark;
};

void LobbyQuestPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { CheckHaveReward(); });
    GlobalEvent::UpdateClientSideQuestEvent.Add(shown, [this] { CheckHaveReward(); });
    CheckHaveReward();
}

void LobbyQuestPopup::OnChangeCategory(eQuestCategory category) {
    auto groups = QuestGroupsOf(category);
    // Groups whose quest has no row in the table sink to the end. The partition is stable, so both
    // parts keep their order.
    if (category == eQuestCategory::challenge)
        std::ranges::stable_partition(groups, [](int group) { return tc_quest::Of(*QuestOf(group)) != nullptr; });
    scrollView->SetItems(std::move(groups));
    scrollView->ScrollToItem(0);
}

void LobbyQuestPopup::CheckHaveReward() {
    using enum eQuestCategory;
    bool waits = HasQuestReward(daily) || HasQuestReward(repeat) || HasQuestReward(challenge);
    btn_rewardall->SetInteractable(waits);
    obj_rewardall_pipmark->SetActive(waits);
}
