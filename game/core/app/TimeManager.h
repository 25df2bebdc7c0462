// The server owns the time. A login sets this clock; from then on it goes by the device's own, tells every countdown on
// the screen once a second, asks for the new day when the date changes, and looks after what has to be done every few
// minutes.
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/core/util/DateTime.h"
#include "game/core/util/Enums.h"

class TimeManager : public MonoSingleton<TimeManager> {
    COMPONENT(TimeManager)

public:
    // The server's time, about once a second.
    static inline Event<void(DateTime)> RefreshTimeEvent;

    // Sets the clock to the server's seconds since 1970.
    void SetTimeManager(int64_t curtime);
    // The same, but a day that has begun by that time is still asked for.
    void Correct(int64_t curtime);
    // Nobody is signed in: the clock stands and asks the server for nothing, until it is set again.
    void Stop() { mIsSet = false; }
    DateTime GetServerTime() const { return mServerTime; }
    int64_t GetUnixServerTime() const;
    // Tells the time at once.
    void Refresh() { RefreshTimeEvent(mServerTime); }

private:
    void OnUpdate() override;
    void CheckNewDay();
    void RunTimers();
    void Schedule(eTimerType type);

    DateTime mServerTime;
    // The device's date when the clock last moved on. Not its wall clock, which jumps with the time zone.
    std::chrono::system_clock::time_point mDeviceTime;
    bool mIsSet = false;
    std::map<eTimerType, DateTime> mNextTimes;

    DateTime mDay;  // the one that the player's daily counters belong to
    bool mWaitsForNewDay = false;
    DateTime mNextRequest;  // for the new day: none is sent before
};
