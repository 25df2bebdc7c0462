// Where a picture lands on the screen, worked out once for both renderers, in the screen's own pixels: y points down
// from the upper left corner.
#pragma once

#include "engine/math/Math.h"

struct PixelArea;

struct Placement {
    // From the picture as a unit square, its upper left corner at (0,0), to screen pixels.
    Affine quad;
    // Its edges run along the pixel grid: they stay hard, so that neighbouring pieces join without a seam. All others
    // are softened.
    bool upright;
    // How many pixels of the picture fall on one of the screen, along the side that is reduced less.
    float shrink;

    // A picture shown upright in its own size moves to whole pixels, so that texts stay sharp.
    Placement(Rect source, const Affine& place, int screenHeight);

    // Whether the picture is too thin to be seen, or its coordinates aren't finite.
    bool IsEmpty() const;
    // The pixels that it may touch, soft edges included.
    PixelArea AreaIn(const PixelArea& clip) const;
    // The width of a screen pixel across the unit square, measured from its left to its right and from its upper to its
    // lower edge.
    Vec2 PixelInSquare() const;
};

// The first pixel whose centre lies at or behind an edge.
inline float FirstPixel(float edge) {
    return std::ceil(edge - 0.5f);
}
// The same, clamped before the conversion to int so that it can't overflow. NaN gives `from`.
inline int FirstPixel(float edge, int from, int to) {
    return edge > from ? int(std::min(FirstPixel(edge), float(to))) : from;
}

// A rectangle of pixels. `right` and `bottom` are exclusive.
struct PixelArea {
    int left = 0, top = 0, right = 0, bottom = 0;

    bool operator==(const PixelArea&) const = default;

    // The pixels of a screen whose centres lie in the rectangle, which is given in screen pixels with y down.
    static PixelArea Inside(Rect rect, const PixelArea& screen);
};
