#pragma once

#include <algorithm>

#include "engine/math/Math.h"

// Whether a screen of this many pixels shows the fine twins of pictures. Small screens enlarge pictures too, the middle
// of a frame for one, but gain too little for the memory of finer ones.
inline bool IsLargeScreen(Vec2 screen) {
    return std::min(screen.x, screen.y) >= 860;
}
