// The hidden way to the developer sign-in: loops drawn with one finger that was held for a while first. Nobody does that
// by chance, and whoever knows of it needs nothing but the screen.
#pragma once

#include <optional>
#include <vector>

#include "engine/math/Math.h"

class DeveloperGesture {
public:
    void Press(double now);
    void Release();
    // The finger moved to this pixel of the screen; true when that was the last loop it takes.
    bool Drag(Vec2 pos, Vec2 screen, double now);

    // Seconds for which a press must last before its way counts, and how many loops it takes.
    static constexpr double mGestureTargetTime = 1.5;
    static constexpr int mGestureShowCnt = 3;

private:
    bool IsSmooth();

    std::vector<Vec2> mGestureDetector;
    Vec2 mGestureSum;
    float mGestureLength = 0;
    int mGestureCount = 0;
    std::optional<double> mGestureStartTime;
};
