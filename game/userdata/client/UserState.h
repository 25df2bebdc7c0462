// The single event for changes of the player's state. Badges and open screens listen to it and read the state again, so
// a reply needn't know which screens it affects, and no screen sees a half-merged state.
//
//     UserState::Changed.Add(shown, [this] { Refresh(); });
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/util/DateTime.h"

class UserState : public MonoSingleton<UserState> {
    COMPONENT(UserState)

public:
    // Raised once, late in any frame in which MarkChanged was called. Since much depends on the time, it is also raised
    // with each new minute of the server's clock, and so with each new day.
    static inline Event<void()> Changed;
    // Schedules Changed for this frame. Merges and replies call it automatically.
    static void MarkChanged() { I().mMarked = true; }

private:
    void Init() override;
    void OnLateUpdate() override;

    bool mMarked = false;
    std::chrono::minutes mMinute{};
};
