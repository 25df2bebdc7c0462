#pragma once

#include <algorithm>

#include "engine/math/Math.h"

// Whether a screen of this size uses the double-resolution versions of pictures. On smaller screens they would gain too
// little for the memory they take.
inline bool IsLargeScreen(Vec2 screen) {
    return std::min(screen.x, screen.y) >= 860;
}
