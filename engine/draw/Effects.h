// How something is drawn besides its tint.
#pragma once

#include "engine/math/Math.h"

struct Effects {
    // How far the colours are mixed towards white, from 0 to 1.
    float flash = 0;
    // Only its brightness shows.
    bool grey = false;
    // It is light: it adds to what lies behind and hides nothing.
    bool additive = false;
};

// A corner of a triangle whose colours run from one to the others.
struct Corner {
    Vec2 point;
    Color color;
};

// The grey that is as bright.
inline Color Greyed(Color color) {
    float light = (color.r * 77 + color.g * 150 + color.b * 29) / 256;
    return {light, light, light, color.a};
}

// A part of the way from one colour to another.
inline Color Blended(Color a, Color b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
