/*
 * Finds the event of a page and decides when the page is redrawn. Showing the page subscribes
 * Refresh to state changes, and Refresh passes the event on to RefreshGroup. While Play runs a
 * show, mIsPlaying limits Refresh to the head. RunShow therefore clears the flag before its own
 * Refresh, which catches up on the changes held back.
 */
#include "game/ui/shop/events/FixedTimeEventGroup.h"

#include "game/core/app/TimeManager.h"
#include "game/ui/shop/events/FixedTimeEventPopup.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

bool IsRunning(const FixedTimeEventInfo& event) {
    DateTime now = TimeManager::I().GetServerTime();
    return event.start_date <= now && now <= event.end_date;
}

Shared<FixedTimeEventInfo> FindFixedTimeEvent(eFixedTimeEventType type) {
    auto& events = UserDataManager::I().fixedTimeEventInfos;
    // A past and a current event of one type can both be listed, so the dates decide before the
    // order of the list does.
    auto running = Find(events, [&](auto& event) { return event->eventType == type && IsRunning(*event); });
    return running ? running : Find(events, [&](auto& event) { return event->eventType == type; });
}

void FixedTimeEventGroup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void FixedTimeEventGroup::OnHide() {
    // A show that is cut off by hiding doesn't reach the end of RunShow, so the flag and the
    // popup's block are released here.
    if (mIsPlaying) SetPlaying(false);
}

void FixedTimeEventGroup::Refresh() {
    auto event = FindFixedTimeEvent(eventType);
    head->SetInfo(event);
    if (!event || mIsPlaying) return;
    if (goods) (*goods)->SetCategory(int(goodsCategory) + event->shop_category);
    if (packages) (*packages)->SetCategory(int(packageCategory) + event->shop_category);
    RefreshGroup(*event);
}

void FixedTimeEventGroup::ShowCurrencies(std::vector<eSubTypeResource> currencies) {
    haveResourceSlots->SetInfo(std::move(currencies));
}

const UserFixedTimeEventInfo& FixedTimeEventGroup::Progress() {
    return User().userFixedTimeEventInfo;
}

// ---- Animations ----

void FixedTimeEventGroup::Play(Task<> show) {
    if (IsActive() && !mIsPlaying) shown.Run(RunShow(std::move(show)));
}

Task<> FixedTimeEventGroup::RunShow(Task<> show) {
    SetPlaying(true);
    try {
        co_await show;
    } catch (...) {
        // The screen must be unblocked in spite of the error.
        LogFailure(Path());
    }
    SetPlaying(false);
    Refresh();
}

void FixedTimeEventGroup::SetPlaying(bool isPlaying) {
    mIsPlaying = isPlaying;
    if (auto* popup = Host().GetAbove<FixedTimeEventPopup>()) popup->SetBlocked(isPlaying);
}

void FixedTimeEventGroup::PlaceInGrid(Object& element, Vec2 cell, int columns, int rows) {
    Anchor& anchor = element.Get<RectTransform>()->anchor;
    // Anchors count from the bottom and cells from the top, hence the subtraction from 1. Cell {1,
    // 0} of 4 columns and 2 rows spans 0.25 to 0.5 across and 0.5 to 1 upwards.
    anchor.min = {cell.x / float(columns), 1 - (cell.y + 1) / float(rows)};
    anchor.max = {(cell.x + 1) / float(columns), 1 - cell.y / float(rows)};
}
