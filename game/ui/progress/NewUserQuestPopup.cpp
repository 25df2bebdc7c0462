// The quests of the first week, the rewards for owning much of a resource, and the lobby's buttons for these quests.
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/QuestTrackPopup.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// ---- Rewards for owning resources ----

static int Ladder() {
    return int(tc_const::Value("new_user_quest_id"));
}

// Null when no step is left to claim.
static Shared<const tc_have_resource_event> NextOfLadder() {
    return tc_have_resource_event::Next(Ladder(), User().haveResourceEventInfos);
}

// A reward for owning a certain amount. The steps are claimed in order.
class HaveResourceEventSlot : public Component {
    COMPONENT(HaveResourceEventSlot, rewardSlot, gauge, txt_need_value, obj_rewarded, obj_pipmark)
    ACTIONS(HaveResourceEventSlot, OnClickReward)

public:
    void SetHaveResourceEventSlot(const Shared<const tc_have_resource_event>& row, int64_t before_need_value);
    void OnClickReward();

private:
    Ref<RewardSlot> rewardSlot;
    Ref<ProgressBar> gauge;
    Ref<Text> txt_need_value;
    Ref<Object> obj_rewarded, obj_pipmark;
    Shared<const tc_have_resource_event> tc;
};

// `before_need_value` is the amount of the previous step, or 0 for the first. The gauge only
// covers the stretch between the two: with steps at 100 and 300 and 180 owned, the second slot
// shows 80 of 200.
void HaveResourceEventSlot::SetHaveResourceEventSlot(const Shared<const tc_have_resource_event>& row,
                                                     int64_t before_need_value) {
    tc = row;
    Host().name = fmt::format("ladder_{}", tc->STEP);
    auto next = NextOfLadder();
    // Claiming goes in order, so if step 4 is next, steps 1 to 3 are claimed.
    bool isClaimed = !next || next->STEP > tc->STEP;
    BigInteger need(tc->NEED_VALUE), before(before_need_value);
    // A claimed step counts as fully reached, so its gauge stays full after the player spends the
    // resource.
    BigInteger owned = isClaimed ? need : ResourceInfoExtension::GetAmount(tc->NEED_RESOURCE_TYPE);

    OwnedItem reward{RewardsToShow(tc->Rewards()).at(0)};
    ItemLook look = reward.Look();
    look.isOwned = !isClaimed;
    rewardSlot->SetInfo(reward, look);
    txt_need_value->text = UICommonMethod::GetResourceUnit(need);
    // With less than the previous step's amount, the gauge stands at 0 instead of below it.
    gauge->SetValue(std::max(owned, before) - before, need - before);
    obj_rewarded->SetActive(isClaimed);
    // Only the next step can be claimed, even if the player already owns enough for later ones.
    // OnClickReward relies on this mark to decide what a click does.
    obj_pipmark->SetActive(next == tc && owned >= need);
}

void HaveResourceEventSlot::OnClickReward() {
    // Without the mark, a click is passed on to the reward's slot and nothing is claimed.
    if (!obj_pipmark->IsActive()) return rewardSlot->OnClickSlot();
    Network::SendRewardHaveResourceEvent(tc->GROUP_ID, tc->STEP);
}

// Lists all steps and the amount that the player owns.
class HaveResourceEventManager : public Component {
    COMPONENT(HaveResourceEventManager, img_resource, txt_have_value, slots)

private:
    void OnShow() override {
        UserState::Changed.Add(shown, [this] { Refresh(); });
        Refresh();
    }
    void Refresh();

    Ref<Image> img_resource;
    Ref<Text> txt_have_value;
    Ref<Repeater> slots;
};

void HaveResourceEventManager::Refresh() {
    auto rows = TableMgr::GetList<tc_have_resource_event>(Ladder());
    if (rows.empty()) return;
    // The picture and the owned amount come from the first row, so all steps of the group should
    // ask for the same resource.
    auto resource = rows.front()->NEED_RESOURCE_TYPE;
    img_resource->sprite = ResourceInfoExtension::GetResourceSprite(resource);
    txt_have_value->text = UICommonMethod::GetResourceUnit(ResourceInfoExtension::GetAmount(resource));
    int64_t before = 0;
    slots->Show<HaveResourceEventSlot>(rows, [&](HaveResourceEventSlot& slot, auto& row) {
        // Hands over the previous amount and stores this one for the next slot. Needs of 100, 300
        // and 900 give 0, 100 and 300, so the rows must come in rising order.
        slot.SetHaveResourceEventSlot(row, std::exchange(before, row->NEED_VALUE));
    });
}

// ---- The screen ----

class NewUserQuestPopup : public QuestTrackPopup {
    COMPONENT(NewUserQuestPopup)
};

// ---- In the lobby ----

// Shows the button for the first week until all its rewards are claimed, and the button for returned players during
// their ten days.
class NewUserQuestChecker : public Component {
    COMPONENT(NewUserQuestChecker, btn_new_user_quest, btn_return_user_quest)

private:
    void OnCreate() override { UserState::Changed.Add(this, &NewUserQuestChecker::CheckOpen); }
    void OnShow() override { CheckOpen(); }
    void CheckOpen();

    Ref<LobbyButton> btn_new_user_quest, btn_return_user_quest;
};

void NewUserQuestChecker::CheckOpen() {
    // User() is only read once the user's data is there. Until then the buttons stay as they are.
    if (!UserDataManager::I().userInfo) return;
    // Needs a start date, and a step of the ladder that is still to be claimed.
    btn_new_user_quest->SetOffered(User().userQuestInfo.new_user_quest_start_date > 0 && NextOfLadder());
    // Measured by the server's time, so the clock of the device doesn't matter.
    btn_return_user_quest->SetOffered(TimeManager::I().GetUnixServerTime() < User().return_user_end);
}
