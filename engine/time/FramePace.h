// When frames begin in real time. A screen that shows no more pictures than are wanted paces them alone, by making each
// frame wait for it: a sleep on top of that would now and then end too late, and a picture would be missed.
#pragma once

#include <chrono>

class FramePace {
public:
    using Time = std::chrono::steady_clock::time_point;

    // The earliest time for the frame after the one that began then. `vsyncRate` is 0 where frames wait for no screen.
    Time Next(Time began, int wantedRate, int vsyncRate);

private:
    Time mDue;
};
