/*
 * Writes the time left until a server time and reports its end once. SetEnd stores the time and
 * arms `mRuns` if it lies ahead. While the text is shown, each refresh event of the TimeManager
 * leads to Tick, which rewrites it and calls the action at zero.
 */
#include "game/ui/widgets/Countdown.h"

#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/util/UtiltyHelper.h"

void Countdown::SetEnd(DateTime end) {
    mEnd = end;
    mRuns = SecondsLeft() > 0;
    text = Written(SecondsLeft());
}

void Countdown::SetEnd(int64_t unixTime) {
    SetEnd(UtiltyHelper::ConvertFromUnixTimestamp(double(unixTime)));
}

void Countdown::Clear() {
    // `mRuns` can stay as it is: Tick does nothing without an end, and SetEnd sets it anew.
    mEnd.reset();
    text.clear();
}

// `finish` is only called from Tick: the list may be about to give this recycled cell another time.
void Countdown::OnShow() {
    TimeManager::RefreshTimeEvent.Add(shown, [this](DateTime) { Tick(); });
    if (mEnd) text = Written(SecondsLeft());
}

void Countdown::Tick() {
    if (!mEnd) return;
    int64_t left = SecondsLeft();
    text = Written(left);
    // Disarmed before the call, so that the action can set a new end without having it disarmed
    // afterwards.
    if (left == 0 && std::exchange(mRuns, false) && !finish.empty()) Host().CallAbove(finish);
}

// Rounded up, so that 0 is shown only when the time is over.
int64_t Countdown::SecondsLeft() const {
    // With 0.2 seconds left this gives 1; a time that has passed gives 0 instead of a negative
    // number. `mEnd` has to be set.
    auto left = std::chrono::ceil<std::chrono::seconds>(*mEnd - TimeManager::I().GetServerTime());
    return std::max<int64_t>(left.count(), 0);
}

std::string Countdown::Written(int64_t seconds) const {
    if (seconds == 0 && !overText.empty()) return LocalizeHelper::GetText(overText);
    // 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds. Without a daysForm the hours
    // aren't cut at 24, and the default hoursForm gives 26:03:04.
    int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    if (days > 0 && !daysForm.empty())
        return LocalizeHelper::Format(daysForm, days, hours % 24, minutes % 60, seconds % 60);
    if (hours == 0 && !minutesForm.empty()) return LocalizeHelper::Format(minutesForm, minutes, seconds % 60);
    return LocalizeHelper::Format(hoursForm, hours, minutes % 60, seconds % 60);
}
