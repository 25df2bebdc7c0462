// The quests of a player's first week and of the ten days after his return, and the beginner's ladder of rewards.
#include <numeric>

#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/core/util/Const.h"
#include "game/net/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/ConstTables.h"
#include "game/ui/hud/LobbyButton.h"
#include "game/ui/progress/QuestViewer.h"
#include "game/ui/widgets/Countdown.h"
#include "game/userdata/QuestDays.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

static const UserInfoClient& User() {
    return *UserDataManager::I().userInfo;
}

// ---- The ladder ----

static int Ladder() {
    return int(tc_const::Value("new_user_quest_id"));
}

static Shared<const tc_have_resource_event> NextOfLadder() {
    return tc_have_resource_event::Next(Ladder(), User().haveResourceEventInfos);
}

// A step that pays once the player owns so much, and has claimed those before it.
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

void HaveResourceEventSlot::SetHaveResourceEventSlot(const Shared<const tc_have_resource_event>& row,
                                                     int64_t before_need_value) {
    tc = row;
    Host().name = fmt::format("ladder_{}", tc->STEP);
    auto next = NextOfLadder();
    bool isClaimed = !next || next->STEP > tc->STEP;
    BigInteger need(tc->NEED_VALUE), before(before_need_value);
    BigInteger owned = isClaimed ? need : ResourceInfoExtension::GetAmount(tc->NEED_RESOURCE_TYPE);

    OwnedItem reward{RewardsToShow(tc->Rewards()).at(0)};
    ItemLook look = reward.Look();
    look.isOwned = !isClaimed;
    rewardSlot->SetInfo(reward, look);
    txt_need_value->text = UICommonMethod::GetResourceUnit(need);
    gauge->SetValue(std::max(owned, before) - before, need - before);
    obj_rewarded->SetActive(isClaimed);
    obj_pipmark->SetActive(next == tc && owned >= need);
}

void HaveResourceEventSlot::OnClickReward() {
    if (!obj_pipmark->IsActive()) return rewardSlot->OnClickSlot();
    Network::SendRewardHaveResourceEvent(tc->GROUP_ID, tc->STEP);
}

// All steps, beside what the player has of the resource that they ask for.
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
    auto resource = rows.front()->NEED_RESOURCE_TYPE;
    img_resource->sprite = ResourceInfoExtension::GetResourceSprite(resource);
    txt_have_value->text = UICommonMethod::GetResourceUnit(ResourceInfoExtension::GetAmount(resource));
    int64_t before = 0;
    slots->Show<HaveResourceEventSlot>(rows, [&](HaveResourceEventSlot& slot, auto& row) {
        slot.SetHaveResourceEventSlot(row, std::exchange(before, row->NEED_VALUE));
    });
}

// ---- The days ----

// The tab of one day of a track.
class QuestDayTab : public Button {
    COMPONENT(QuestDayTab, obj_lock, obj_pipmark)

public:
    Ref<Object> obj_lock, obj_pipmark;
};

// A list of quests for each day of a track. Days open at midnight, counted from the date on which the track began.
class QuestTrackPopup : public UIBase {
    COMPONENT(QuestTrackPopup, firstCategory, days, categories, scroller)
    ACTIONS(QuestTrackPopup, OnChangeCategory)

public:
    // Days count from 0.
    void OnChangeCategory(int day);

protected:
    void OnShow() override;
    virtual void ShowDay(int /*day*/) {}

private:
    eQuestCategory CategoryOf(int day) const { return eQuestCategory(int(firstCategory) + day); }
    bool IsLocked(int day) const;
    void RefreshTabs();

    eQuestCategory firstCategory{};
    int days = 0;
    Ref<Repeater> categories;
    Ref<LobbyQuestSlotListAdapter> scroller;
    int curCategory = 0;
};

void QuestTrackPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { RefreshTabs(); });
    OnChangeCategory(0);
}

bool QuestTrackPopup::IsLocked(int day) const {
    return !IsQuestDayOpen(User(), CategoryOf(day), TimeManager::I().GetServerTime());
}

void QuestTrackPopup::OnChangeCategory(int day) {
    if (IsLocked(day))
        return AppManager::I().OpenGlobalFlowUI(LocalizeHelper::Format("{0}일차에 개방됩니다.", day + 1), 0.5f);
    curCategory = day;
    // The quests that sum up a day or the whole track stand above the list.
    auto groups = QuestGroupsOf(CategoryOf(day));
    std::erase_if(groups, [](int group) { return group >= Const::RETURN_USER_QUEST_GROUP_ID; });
    scroller->SetItems(std::move(groups));
    scroller->ScrollToItem(0);
    ShowDay(day);
    RefreshTabs();
}

void QuestTrackPopup::RefreshTabs() {
    std::vector<int> all(size_t(days), 0);
    std::iota(all.begin(), all.end(), 0);
    categories->Show<QuestDayTab>(all, [this](QuestDayTab& tab, int day) {
        tab.Host().name = fmt::format("tab_day_{}", day + 1);
        tab.SetText(LocalizeHelper::Format("{0}일차", day + 1));
        tab.argument = std::to_string(day);
        tab.selected = day == curCategory;
        tab.obj_lock->SetActive(IsLocked(day));
        tab.obj_pipmark->SetActive(!IsLocked(day) && HasQuestReward(CategoryOf(day)));
    });
}

class NewUserQuestPopup : public QuestTrackPopup {
    COMPONENT(NewUserQuestPopup)
};

// It closes when the time of the track is over.
class ReturnUserQuestPopup : public QuestTrackPopup {
    COMPONENT(ReturnUserQuestPopup, allQuestSlot, dailyQuestSlot, txt_date)

private:
    void OnShow() override {
        QuestTrackPopup::OnShow();
        txt_date->SetEnd(User().return_user_end);
    }
    void ShowDay(int day) override {
        allQuestSlot->SetInfo(Const::RETURN_USER_QUEST_GROUP_ID);
        dailyQuestSlot->SetInfo(Const::RETURN_USER_QUEST_GROUP_ID + day + 1);
    }

    Ref<LobbyQuestSlot> allQuestSlot, dailyQuestSlot;
    Ref<Countdown> txt_date;
};

// ---- In the lobby ----

// Offers the beginner's track until its ladder is climbed, and that of one who came back for as long as it runs.
class NewUserQuestChecker : public Component {
    COMPONENT(NewUserQuestChecker, btn_new_user_quest, btn_return_user_quest)

private:
    void OnCreate() override { UserState::Changed.Add(this, &NewUserQuestChecker::CheckOpen); }
    void OnShow() override { CheckOpen(); }
    void CheckOpen();

    Ref<LobbyButton> btn_new_user_quest, btn_return_user_quest;
};

void NewUserQuestChecker::CheckOpen() {
    if (!UserDataManager::I().userInfo) return;
    btn_new_user_quest->SetOffered(User().userQuestInfo.new_user_quest_start_date > 0 && NextOfLadder());
    btn_return_user_quest->SetOffered(TimeManager::I().GetUnixServerTime() < User().return_user_end);
}
