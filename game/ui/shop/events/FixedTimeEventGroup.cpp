#include "game/ui/shop/events/FixedTimeEventGroup.h"

#include "engine/time/Clock.h"
#include "game/ui/shop/events/FixedTimeEventPopup.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

Shared<FixedTimeEventInfo> FindFixedTimeEvent(eFixedTimeEventType type) {
    return Find(UserDataManager::I().fixedTimeEventInfos, [&](auto& event) { return event->eventType == type; });
}

void FixedTimeEventGroup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void FixedTimeEventGroup::OnHide() {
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
    return UserDataManager::I().userInfo->userFixedTimeEventInfo;
}

// ---- Shows ----

void FixedTimeEventGroup::Play(Task<> show) {
    if (IsActive() && !mIsPlaying) shown.Run(RunShow(std::move(show)));
}

Task<> FixedTimeEventGroup::RunShow(Task<> show) {
    SetPlaying(true);
    try {
        co_await show;
    } catch (...) {
        // The screen must not stay blocked.
        LogFailure(Path());
    }
    SetPlaying(false);
    Refresh();
}

void FixedTimeEventGroup::SetPlaying(bool isPlaying) {
    mIsPlaying = isPlaying;
    if (auto* popup = Host().GetAbove<FixedTimeEventPopup>()) popup->SetBlocked(isPlaying);
}

Task<> FixedTimeEventGroup::Animate(float seconds, std::function<void(float)> step) {
    for (float passed = 0; passed < seconds; passed += Clock::I().Delta()) {
        step(passed / seconds);
        co_await NextFrame();
    }
    step(1);
}

void FixedTimeEventGroup::PlaceInGrid(Object& element, Vec2 cell, int columns, int rows) {
    Anchor& anchor = element.Get<RectTransform>()->anchor;
    anchor.min = {cell.x / float(columns), 1 - (cell.y + 1) / float(rows)};
    anchor.max = {(cell.x + 1) / float(columns), 1 - cell.y / float(rows)};
}
