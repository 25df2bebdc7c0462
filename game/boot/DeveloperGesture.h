// The hidden gesture that opens the developer sign-in: hold one finger down for a while, then draw loops. Nobody does
// that by chance, and it needs no keyboard.
#pragma once

#include <optional>
#include <vector>

#include "engine/math/Math.h"

class DeveloperGesture {
public:
    void Press(double now);
    void Release();
    // Call when the finger moves to the pixel `pos`. Returns true when the last required loop is complete.
    bool Drag(Vec2 pos, Vec2 screen, double now);

    // How many seconds a press must last before its path counts, and how many loops are required.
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
