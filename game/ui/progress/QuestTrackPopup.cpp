/*
 * Shows a track as one quest category per day. Choosing an open day sets curCategory, fills the
 * list and redraws the tabs; a later change of the player's state redraws only the tabs, since the
 * rows refresh themselves and the list keeps its scroll position.
 */
#include "game/ui/progress/QuestTrackPopup.h"

#include <numeric>

#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/userdata/QuestDays.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/util/Const.h"

// The tab for one day.
class QuestDayTab : public Button {
    COMPONENT(QuestDayTab, obj_lock, obj_pipmark)

public:
    Ref<Object> obj_lock, obj_pipmark;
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
    // A locked day leaves the current one selected and its list in place. Day 2 is announced as
    // day 3, since the texts count from 1.
    if (IsLocked(day))
        return AppManager::I().OpenGlobalFlowUI(LocalizeHelper::Format("{0}일차에 개방됩니다.", day + 1), 0.5f);
    curCategory = day;
    // The quests that count the others of a day or of the whole track are shown above the list.
    auto groups = QuestGroupsOf(CategoryOf(day));
    std::erase_if(groups, [](int group) { return group >= Const::RETURN_USER_QUEST_GROUP_ID; });
    scroller->SetItems(std::move(groups));
    scroller->ScrollToItem(0);
    ShowDay(day);
    RefreshTabs();
}

void QuestTrackPopup::RefreshTabs() {
    std::vector<int> all(size_t(days), 0);
    // With 10 days this gives 0 to 9.
    std::iota(all.begin(), all.end(), 0);
    categories->Show<QuestDayTab>(all, [this](QuestDayTab& tab, int day) {
        tab.Host().name = fmt::format("tab_day_{}", day + 1);
        tab.SetText(LocalizeHelper::Format("{0}일차", day + 1));
        tab.argument = std::to_string(day);
        tab.selected = day == curCategory;
        tab.obj_lock->SetActive(IsLocked(day));
        // A reward of a locked day isn't marked, as its tab can't be opened yet.
        tab.obj_pipmark->SetActive(!IsLocked(day) && HasQuestReward(CategoryOf(day)));
    });
}
