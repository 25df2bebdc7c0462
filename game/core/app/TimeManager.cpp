/*
 * Estimates the server's time by adding what the device's clock has moved on. OnUpdate rests until
 * SetTimeManager has run; Correct alone doesn't start it. On each step it advances the time first
 * and then raises the event, checks for a new day and runs the timers, so all of them see the new
 * time.
 */
#include "game/core/app/TimeManager.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/GlobalEvent.h"
#include "game/util/UtiltyHelper.h"

using namespace std::chrono_literals;

void TimeManager::SetTimeManager(int64_t curtime) {
    Correct(curtime);
    mDay = mServerTime.Date();
    // A request sent before this login may never be answered.
    mWaitsForNewDay = false;
    mIsSet = true;
}

void TimeManager::Correct(int64_t curtime) {
    mServerTime = UtiltyHelper::ConvertFromUnixTimestamp(double(curtime));
    mDeviceTime = Clock::I().Date();
    // Drops the wait after an unsuccessful request, which was counted in the old time.
    mNextRequest = {};
    // The timers were due by the old time too. After a correction one hour back they would
    // otherwise rest for that hour.
    Schedule(eTimerType::minute_1);
    Schedule(eTimerType::minute_5);
}

int64_t TimeManager::GetUnixServerTime() const {
    return UtiltyHelper::ConvertToUnixTimestamp(mServerTime);
}

DateTime::Span TimeManager::TakePassed(std::chrono::system_clock::time_point& last) {
    auto passed = std::chrono::round<DateTime::Span>(Clock::I().Date() - last);
    if (std::chrono::abs(passed) < 1s) return {};
    // Moves by the rounded amount that is returned, not to the current date, so what the rounding
    // cut off or added is made up for in the next call.
    last += passed;
    return passed;
}

void TimeManager::OnUpdate() {
    if (!mIsSet) return;
    // If the device's clock is set back an hour, this gives minus one hour and mDeviceTime
    // follows. The server time skips that step and then goes on from the new date.
    auto passed = TakePassed(mDeviceTime);
    // The server's clock never goes back.
    if (passed <= 0s) return;
    mServerTime = mServerTime + passed;
    Refresh();
    CheckNewDay();
    RunTimers();
}

void TimeManager::CheckNewDay() {
    if (mWaitsForNewDay || mServerTime < mNextRequest || mServerTime.Date() == mDay || !AppLinks::SendMidnightRefresh)
        return;
    mWaitsForNewDay = true;
    AppLinks::SendMidnightRefresh(GetUnixServerTime(),
                                  {this,
                                   [this] {
                                       mWaitsForNewDay = false;
                                       mDay = mServerTime.Date();
                                   }},
                                  {this, [this] {
                                       mWaitsForNewDay = false;
                                       // mDay stays the old day here, so CheckNewDay asks again
                                       // once 10 seconds have passed.
                                       mNextRequest = mServerTime + 10s;
                                   }});
}

void TimeManager::Schedule(eTimerType type) {
    // Counts from now, not from the missed time: after a pause of 12 minutes the minute_5 timer
    // runs once and is next due in 5 minutes.
    mNextTimes[type] = mServerTime + (type == eTimerType::minute_1 ? 1min : 5min);
}

// A timer that has been due several times, as after a pause, runs once.
void TimeManager::RunTimers() {
    for (auto& [type, time] : std::map(mNextTimes)) {
        if (time > mServerTime) continue;
        Schedule(type);
        if (type == eTimerType::minute_1) {
            AppLinks::CheckExpedition();
            AppLinks::CheckRoulette();
        }
        if (type == eTimerType::minute_5) {
            GlobalEvent::CheckReconnectChatEvent();
            AppLinks::SendEventCheckTimer(int(type));
        }
    }
}
