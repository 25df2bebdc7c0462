// The screen of the limited-time events: a tab for each kind that is running, and the page of the chosen one. It asks the
// server for the events and the player's progress whenever it opens.
#pragma once

#include "game/ui/widgets/TabbedScreen.h"

class FixedTimeEventPopup : public TabbedScreen {
    COMPONENT(FixedTimeEventPopup, eventToggles, mBlocker)

public:
    // Opens the tab of an eFixedTimeEventType, if such an event is running.
    void Shortcut(int type) override;
    // While a page plays a show, the screen takes no taps and ignores the back key.
    void SetBlocked(bool isBlocked);

private:
    void OnShow() override;
    Task<> Initialize();
    void ShowTabs();
    void Refresh();

    // By eFixedTimeEventType.
    std::vector<Ref<PageTab>> eventToggles;
    Ref<Object> mBlocker;

    int shortcut = -1;
};
