#include "game/boot/DeveloperGesture.h"

#include <cmath>
#include <numbers>

// Points are recorded at least `sampling` pixels apart, and a gesture has at least `minPoints` of them. A loop never
// turns by more than `turnLimit` between two points. It is longer than a fifth of the screen's width plus height, and
// its end is closer to its start than a twentieth.
static constexpr float sampling = 12, turnLimit = std::numbers::pi_v<float> / 3;
static constexpr size_t minPoints = 10;
static constexpr int longer = 5, closer = 20;

void DeveloperGesture::Press(double now) {
    mGestureStartTime = now;
}

void DeveloperGesture::Release() {
    *this = {};
}

bool DeveloperGesture::Drag(Vec2 pos, Vec2 screen, double now) {
    if (!mGestureStartTime || now - *mGestureStartTime < mGestureTargetTime) return false;
    if (mGestureDetector.empty() || (pos - mGestureDetector.back()).Length() > sampling)
        mGestureDetector.push_back(pos);
    if (mGestureDetector.size() < minPoints) return false;
    if (!IsSmooth()) {
        mGestureDetector.clear();
        mGestureCount = 0;
        return false;
    }
    int size = int(screen.x) + int(screen.y);
    if (mGestureLength <= float(size / longer) || mGestureSum.Length() >= float(size / closer)) return false;
    mGestureDetector.clear();
    return ++mGestureCount >= mGestureShowCnt;
}

// Measures the gesture up to the first sharp turn. Returns whether there is none.
bool DeveloperGesture::IsSmooth() {
    mGestureSum = {};
    mGestureLength = 0;
    Vec2 previous;
    // The last segment is left out until the next point follows.
    for (size_t i = 0; i + 2 < mGestureDetector.size(); ++i) {
        Vec2 segment = mGestureDetector[i + 1] - mGestureDetector[i];
        mGestureSum += segment;
        mGestureLength += segment.Length();
        float cross = previous.x * segment.y - previous.y * segment.x;
        float dot = previous.x * segment.x + previous.y * segment.y;
        if (i > 0 && std::abs(std::atan2(cross, dot)) > turnLimit) return false;
        previous = segment;
    }
    return true;
}
