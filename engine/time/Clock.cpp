/*
 * Sums frame times into scaled and real time, and derives the date from the latter. I() returns
 * the clock that its constructor registered, until a destructor clears it.
 */
#include "engine/time/Clock.h"

#include <stdexcept>

namespace {
Clock* running = nullptr;
}

Clock::Clock() : mDateAtStart(std::chrono::system_clock::now()) {
    running = this;
}
Clock::~Clock() {
    running = nullptr;
}

Clock& Clock::I() {
    if (!running) throw std::logic_error("no clock runs: the world was not started");
    return *running;
}

void Clock::Advance(double seconds) {
    mRealDelta = float(seconds);
    mDelta = float(seconds * timeScale);
    mRealNow += seconds;
    mNow += seconds * timeScale;
    ++mFrame;
}

std::chrono::system_clock::time_point Clock::Date() const {
    return mDateAtStart +
           std::chrono::duration_cast<std::chrono::system_clock::duration>(std::chrono::duration<double>(mRealNow));
}

void Clock::SetDate(std::chrono::system_clock::time_point date) {
    // Moving the start by the difference makes Date() return the new date.
    mDateAtStart += date - Date();
}
