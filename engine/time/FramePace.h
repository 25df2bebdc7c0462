// Decides when frames begin in real time. If the display refreshes no faster than the wanted rate, vsync alone paces
// the frames: an extra sleep would sometimes end too late and miss a refresh.
#pragma once

#include <chrono>

class FramePace {
public:
    using Time = std::chrono::steady_clock::time_point;

    // The earliest start of the next frame, given when the last one `began`. `vsyncRate` is 0 without vsync.
    Time Next(Time began, int wantedRate, int vsyncRate);

private:
    Time mDue;
};
