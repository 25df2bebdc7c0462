// The way of a shown value from where it was to where it now belongs, in real time. What a screen sets while it opens,
// or while a list gives the cell another item, stands there at once: only changes before the player's eyes glide.
#pragma once

#include "engine/animate/Easing.h"
#include "engine/time/Clock.h"

class Glide {
public:
    // The value was changed.
    void Begin(float seconds) {
        mBegan = Clock::I().RealNow();
        mSeconds = mWasSeen ? seconds : 0;
    }
    // How much of the way is done, from 0 to 1.
    float Done() const {
        float passed = float(Clock::I().RealNow() - mBegan);
        return passed >= mSeconds ? 1 : Ease(Easing::OutCubic, passed / mSeconds);
    }
    // Its element is in a frame, or was hidden.
    void Seen() { mWasSeen = true; }
    void Reset() { *this = {}; }

private:
    double mBegan = 0;
    float mSeconds = 0;
    bool mWasSeen = false;
};
