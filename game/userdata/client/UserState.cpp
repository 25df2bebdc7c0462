/*
 * Gathers marks during a frame and raises Changed at most once in the late update. A time refresh
 * sets the same mark when the minute differs from the last one seen.
 */
#include "game/userdata/client/UserState.h"

#include "game/core/app/TimeManager.h"

void UserState::Init() {
    TimeManager::RefreshTimeEvent.Add(this, [this](DateTime now) {
        auto minute = std::chrono::floor<std::chrono::minutes>(now.Since1970());
        if (std::exchange(mMinute, minute) != minute) mMarked = true;
    });
}

void UserState::OnLateUpdate() {
    // The mark is cleared before the listeners run, so a change that a listener marks isn't lost
    // but raises Changed again at the next late update.
    if (std::exchange(mMarked, false)) Changed();
}
