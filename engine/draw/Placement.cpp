/*
 * Converts a transform with y pointing up into one for screen pixels with y down, and answers what
 * the renderers ask about it. The constructor also snaps unscaled, unturned pictures to the pixel
 * grid.
 */
#include "engine/draw/Placement.h"

namespace {

// Less than this part of a pixel can't be seen.
constexpr float kTiny = 1 / 64.f;

bool IsSame(float a, float b) {
    return std::abs(a - b) < kTiny;
}

}  // namespace

// On a screen 600 high, a place {100, 0, 0, 50, 20, 30} gives a quad whose upper left corner is at
// (20, 520).
Placement::Placement(Rect source, const Affine& place, int screenHeight)
    : quad{place.a, -place.b, -place.c, place.d, place.x + place.c, screenHeight - place.y - place.d} {
    bool straight = IsSame(quad.b, 0) && IsSame(quad.c, 0);
    bool quarterTurned = IsSame(quad.a, 0) && IsSame(quad.d, 0);
    upright = straight || quarterTurned;
    // A source of 200x100 drawn as 100x100 gives min(2, 1) = 1.
    shrink = std::min(source.w / std::hypot(quad.a, quad.b), source.h / std::hypot(quad.c, quad.d));
    if (!straight || !IsSame(std::abs(quad.a), source.w) || !IsSame(std::abs(quad.d), source.h)) return;

    // Exactly the source's size, since raster::Draw compares for equality before it copies pixels.
    // The sign keeps mirroring.
    quad.a = std::copysign(source.w, quad.a), quad.b = 0;
    quad.d = std::copysign(source.h, quad.d), quad.c = 0;
    float left = std::min(quad.x, quad.x + quad.a), top = std::min(quad.y, quad.y + quad.d);
    quad.x += FirstPixel(left) - left;
    quad.y += FirstPixel(top) - top;
}

bool Placement::IsEmpty() const {
    float area = std::abs(quad.a * quad.d - quad.b * quad.c);
    // Comparisons with NaN fail, so it counts as not visible.
    bool visible = area > kTiny * kTiny && std::hypot(quad.a, quad.b) > kTiny && std::hypot(quad.c, quad.d) > kTiny;
    return !visible || !std::isfinite(area + quad.x + quad.y);
}

PixelArea Placement::AreaIn(const PixelArea& clip) const {
    float rim = upright ? 0 : 1;
    float width = std::abs(quad.a) + std::abs(quad.c), height = std::abs(quad.b) + std::abs(quad.d);
    // Negative components reach left of the corner, as in mirrored pictures.
    float left = quad.x + std::min(quad.a, 0.f) + std::min(quad.c, 0.f);
    float top = quad.y + std::min(quad.b, 0.f) + std::min(quad.d, 0.f);
    return PixelArea::Inside({left - rim, top - rim, width + 2 * rim, height + 2 * rim}, clip);
}

Vec2 Placement::PixelInSquare() const {
    Affine toSquare = quad.Inverse();
    return {std::hypot(toSquare.a, toSquare.c), std::hypot(toSquare.b, toSquare.d)};
}

// Neighbours that share an edge round it alike, so no pixel belongs to both. From 2.6 to 5.6 these
// are pixels 3 to 5.
PixelArea PixelArea::Inside(Rect rect, const PixelArea& screen) {
    return {FirstPixel(rect.x, screen.left, screen.right), FirstPixel(rect.y, screen.top, screen.bottom),
            FirstPixel(rect.x + rect.w, screen.left, screen.right),
            FirstPixel(rect.y + rect.h, screen.top, screen.bottom)};
}
