#include "game/boot/DeveloperGesture.h"

#include <cmath>
#include <numbers>

// Points lie at least so many pixels apart, and so many of them make a way. A loop turns less than this angle from point
// to point, is longer than the first part of the screen's width and height, and ends closer to its start than the second.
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

// Measures the way, up to its first sharp turn if it has one.
bool DeveloperGesture::IsSmooth() {
    mGestureSum = {};
    mGestureLength = 0;
    Vec2 previous;
    // The newest point may still be on its way to a better place.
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
