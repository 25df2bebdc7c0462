// How something is drawn besides its tint.
#pragma once

#include "engine/math/Math.h"

struct Effects {
    // How far the colours are mixed towards white, from 0 to 1.
    float flash = 0;
    // Drawn in greyscale.
    bool grey = false;
    // Additive blending: it brightens what lies behind and hides nothing.
    bool additive = false;
};

// A vertex of a triangle. Colours are interpolated between the vertices.
struct Corner {
    Vec2 point;
    Color color;
};

// The grey of the same brightness.
inline Color Greyed(Color color) {
    float light = (color.r * 77 + color.g * 150 + color.b * 29) / 256;
    return {light, light, light, color.a};
}

// Interpolates from `a` (t = 0) to `b` (t = 1).
inline Color Blended(Color a, Color b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
