// A map as the camera and the units know it; a row of tc_map_info.
#pragma once

#include "engine/math/Math.h"

struct MapInfo {
    // The map of this type. Throws when the table has none.
    static MapInfo Of(int type);

    int type = 0;
    float height = 0;   // half the height that the camera shows
    Vec2 size, center;  // how far the camera may look to each side, and from where
    Vec2 min, max;      // where units may walk
    Vec3 camPos;        // the camera's offset from the hero that it follows
};
