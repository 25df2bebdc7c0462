#include "game/ui/shop/events/FixedTimeEventPopup.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/net/EventCalls.h"
#include "game/ui/shop/events/FixedTimeEventGroup.h"
#include "game/ui/widgets/LoadingCover.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

void FixedTimeEventPopup::OnShow() {
    shortcut = -1;
    // An event that ended while the screen was open has kept its tab until now.
    CloseTabs();
    ShowTabs();
    TabbedScreen::OnShow();
    shown.Run(Initialize());
}

Task<> FixedTimeEventPopup::Initialize() {
    LoadingCover cover(LoadingUIChecker::ActiveLoadingGlobalUIEvent);
    auto call = co_await Network::SendGetFixedTimeEvent();
    cover.Remove();
    if (!call) co_return CloseUI();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    ShowTabs();
    OpenTab(shortcut);
    Refresh();
}

void FixedTimeEventPopup::Shortcut(int type) {
    shortcut = type;
    OpenTab(type);
}

void FixedTimeEventPopup::SetBlocked(bool isBlocked) {
    mBlocker->SetActive(isBlocked);
    isPossibleBackBtnEvent = !isBlocked;
}

// If an event ends while its page is open, the tab stays and the page says that the event is over.
void FixedTimeEventPopup::ShowTabs() {
    for (int type = 0; auto& tab : eventToggles) {
        auto event = FindFixedTimeEvent(eFixedTimeEventType(type++));
        tab->SetActive(event && (tab->on || IsRunning(*event)));
    }
}

void FixedTimeEventPopup::Refresh() {
    ShowTabs();
    if (Exists(eventToggles, [](auto& tab) { return tab->on && tab->IsActive(); })) return;
    for (int type = 0; type < std::ssize(eventToggles); ++type) {
        if (OpenTab(type)) return;
    }
    CloseUI();
    AppManager::I().OpenMsgBox("진행중인 이벤트가 없습니다.");
}

// Shows the lobby's buttons for events and for returned players, and a mark if a rate-up summon ends soon.
class FixedTimeEventChecker : public Component {
    COMPONENT(FixedTimeEventChecker, btn_event, btn_return_user, obj_rateup_summon)

private:
    void OnCreate() override { UserState::Changed.Add(this, &FixedTimeEventChecker::CheckFixedTimeEvent); }
    void OnShow() override { CheckFixedTimeEvent(); }
    void CheckFixedTimeEvent();

    Ref<LobbyButton> btn_event, btn_return_user;
    Ref<Object> obj_rateup_summon;
};

void FixedTimeEventChecker::CheckFixedTimeEvent() {
    auto& data = UserDataManager::I();
    if (!data.userInfo) return;
    btn_event->SetOffered(!data.fixedTimeEventInfos.empty());

    auto& user = *data.userInfo;
    int64_t unixNow = TimeManager::I().GetUnixServerTime();
    btn_return_user->SetOffered(user.user_type == eUserType::return_user_lv2 && user.return_user_start <= unixNow &&
                                unixNow < user.return_user_end);

    DateTime now = TimeManager::I().GetServerTime();
    obj_rateup_summon->SetActive(Exists(data.rateupSummonEventInfos, [&](auto& event) {
        return now < event->end_date && event->end_date - now < std::chrono::hours(2);
    }));
}
