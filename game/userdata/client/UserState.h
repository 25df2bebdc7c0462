// The one word that the player's state has changed. Badges and open screens follow it and read the player anew, so no
// reply has to know who shows what it brought, and nobody sees a player who is half merged.
//
//     UserState::Changed.Add(shown, [this] { Refresh(); });
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/core/util/DateTime.h"

class UserState : public MonoSingleton<UserState> {
    COMPONENT(UserState)

public:
    // Late in a frame in which something was marked, once. Since much depends on the time, also with each new minute of
    // the server's clock, and so with each new day.
    static inline Event<void()> Changed;
    // Says that something has changed. Merges and replies do so by themselves.
    static void MarkChanged() { I().mMarked = true; }

private:
    void Init() override;
    void OnLateUpdate() override;

    bool mMarked = false;
    std::chrono::minutes mMinute{};
};
