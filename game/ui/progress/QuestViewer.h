// Quests as rows: one row, a list of them, and the view of one category that other screens hold.
//
//     <QuestViewer category="clanQuest">
//       <LobbyQuestSlotListAdapter id="scrollView"><LobbyQuestSlot template=".../LobbyQuestSlot"/></...>
//       <Button id="btn_rewardall" text="모두 받기" click="OnClickRewardAll"/>
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/ListAdapter.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/RewardSlot.h"

struct tc_quest;

// The step at which a group of quests stands, or its last one when it is finished. It keeps itself up to date.
class LobbyQuestSlot : public Component {
    COMPONENT(LobbyQuestSlot, showsSecondReward, rewardSlot, secondRewardSlot, txt_desc, txt_count, slider,
              obj_complete, btn_move, btn_reward, btn_ad_reward)
    ACTIONS(LobbyQuestSlot, SendQuestReward, OnClickMove)

public:
    void SetInfo(int group_id);
    void SendQuestReward();
    void OnClickMove();

private:
    void OnShow() override;
    void RefreshQuestInfo();
    void UpdateState(int64_t currentValue, bool finished);

    bool showsSecondReward = false;
    Ref<RewardSlot> rewardSlot, secondRewardSlot;
    Ref<Text> txt_desc, txt_count;
    Ref<ProgressBar> slider;
    Ref<Object> obj_complete, btn_move, btn_reward;
    Ref<AdButton> btn_ad_reward;

    int quest_group_id = 0;
    Shared<const tc_quest> tcquest;
};

LIST_ADAPTER(LobbyQuestSlotListAdapter, int, LobbyQuestSlot);

// The player's progress in a quest group; null if there is none.
Shared<QuestInfo> QuestOf(int group);
// The player's groups of a category, each once, in the order of the table.
std::vector<int> QuestGroupsOf(eQuestCategory category);
// Whether a reward of that category can be claimed.
bool HasQuestReward(eQuestCategory category);

namespace QuestExtension {

// Opens the screen where such a quest is done. Returns false if there is none, or if it is still locked; the player is
// then told about the lock.
bool Move(eQuestActionType actionType, int64_t target, bool closeAllUI);

}  // namespace QuestExtension

class QuestViewer : public Component {
    COMPONENT(QuestViewer, category, scrollView, btn_rewardall, obj_active_rewardall)
    ACTIONS(QuestViewer, OnClickRewardAll)

public:
    void OnClickRewardAll();

protected:
    void OnShow() override;
    void CheckHaveReward();

    eQuestCategory category{};
    Ref<LobbyQuestSlotListAdapter> scrollView;
    // Buttons that are enabled, and objects that are shown, while something can be claimed. Both lists may be empty.
    std::vector<Ref<Button>> btn_rewardall;
    std::vector<Ref<Object>> obj_active_rewardall;
};
