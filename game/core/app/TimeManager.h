// The server's time as the client knows it. A login sets this clock, and the device's clock advances it. It updates the
// countdowns once a second, requests the daily reset when the date changes, and runs the periodic checks.
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/util/DateTime.h"
#include "game/util/Enums.h"

class TimeManager : public MonoSingleton<TimeManager> {
    COMPONENT(TimeManager)

public:
    // The server's time, about once a second.
    static inline Event<void(DateTime)> RefreshTimeEvent;

    // Sets the clock to the server's seconds since 1970.
    void SetTimeManager(int64_t curtime);
    // Like SetTimeManager, but if the new time is on a later day, the daily reset is still requested.
    void Correct(int64_t curtime);
    // Stops the clock and its requests until it is set again. Used while nobody is signed in.
    void Stop() { mIsSet = false; }
    DateTime GetServerTime() const { return mServerTime; }
    int64_t GetUnixServerTime() const;
    // Raises RefreshTimeEvent now.
    void Refresh() { RefreshTimeEvent(mServerTime); }

    // The time that the device's clock has moved on since `last`, which follows it; 0 while that is less than a second.
    // Negative if the clock was set back.
    static DateTime::Span TakePassed(std::chrono::system_clock::time_point& last);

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

    DateTime mDay;  // the day that the player's daily counters belong to
    bool mWaitsForNewDay = false;
    DateTime mNextRequest;  // earliest time for the next daily-reset request
};
