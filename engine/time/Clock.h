// Game time. The frame loop advances it: by the time that really passed, or in fixed steps when a test or a run without
// a window goes faster than that.
#pragma once

#include <chrono>
#include <cstdint>

#include "engine/time/Task.h"

class Clock {
public:
    Clock();
    ~Clock();
    // The clock of the running game.
    static Clock& I();

    // Begins a frame that takes this long.
    void Advance(double seconds);

    // Seconds of game time since the last frame, and since the start. They stand still at time scale 0.
    float Delta() const { return mDelta; }
    double Now() const { return mNow; }
    // Like Delta and Now, but unaffected by the time scale.
    float RealDelta() const { return mRealDelta; }
    double RealNow() const { return mRealNow; }
    int64_t Frame() const { return mFrame; }

    // The device's date. In a stepped run it starts at the real date and advances with the frames, not with real time.
    std::chrono::system_clock::time_point Date() const;
    // Lets the device's date jump, as when a player sets it.
    void SetDate(std::chrono::system_clock::time_point date);

    float timeScale = 1;
    Waiting waiting;

private:
    float mDelta = 0, mRealDelta = 0;
    double mNow = 0, mRealNow = 0;
    int64_t mFrame = 0;
    std::chrono::system_clock::time_point mDateAtStart;
};
