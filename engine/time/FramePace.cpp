#include "engine/time/FramePace.h"

FramePace::Time FramePace::Next(Time began, int wantedRate, int vsyncRate) {
    const std::chrono::nanoseconds period(1'000'000'000 / std::max(wantedRate, 1));
    // Screens tell their rate roughly. Half a frame is long over, unless the driver doesn't wait although it says so.
    if (vsyncRate > 0 && vsyncRate <= wantedRate + 1) return mDue = began + period / 2;
    // Counted from when this one was due, since every sleep ends a little late. Frames that were lost aren't made up for.
    return mDue = (began - mDue < period / 2 ? mDue : began) + period;
}
