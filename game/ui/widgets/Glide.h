// Times the animation of a displayed value from its old to its new state, in real time. A value that is set while a
// screen opens, or while a list reuses the cell, appears at once; only changes that the player can see are animated.
#pragma once

#include "engine/animate/Easing.h"
#include "engine/time/Clock.h"

class Glide {
public:
    // Starts the animation after the value has changed.
    void Begin(float seconds) {
        mBegan = Clock::I().RealNow();
        mSeconds = mWasSeen ? seconds : 0;
    }
    // The animation's progress, from 0 to 1.
    float Done() const {
        float passed = float(Clock::I().RealNow() - mBegan);
        return passed >= mSeconds ? 1 : Ease(Easing::OutCubic, passed / mSeconds);
    }
    // Call Seen in every frame in which the element is shown, and Reset when it is hidden.
    void Seen() { mWasSeen = true; }
    void Reset() { *this = {}; }

private:
    double mBegan = 0;
    float mSeconds = 0;
    bool mWasSeen = false;
};
