#include "engine/draw/Placement.h"

namespace {

// Less than this part of a pixel can't be seen.
constexpr float kTiny = 1 / 64.f;

bool IsSame(float a, float b) {
    return std::abs(a - b) < kTiny;
}

}  // namespace

Placement::Placement(Rect source, const Affine& place, int screenHeight)
    : quad{place.a, -place.b, -place.c, place.d, place.x + place.c, screenHeight - place.y - place.d} {
    bool straight = IsSame(quad.b, 0) && IsSame(quad.c, 0);
    bool quarterTurned = IsSame(quad.a, 0) && IsSame(quad.d, 0);
    upright = straight || quarterTurned;
    shrink = std::min(source.w / std::hypot(quad.a, quad.b), source.h / std::hypot(quad.c, quad.d));
    if (!straight || !IsSame(std::abs(quad.a), source.w) || !IsSame(std::abs(quad.d), source.h)) return;

    quad.a = std::copysign(source.w, quad.a), quad.b = 0;
    quad.d = std::copysign(source.h, quad.d), quad.c = 0;
    float left = std::min(quad.x, quad.x + quad.a), top = std::min(quad.y, quad.y + quad.d);
    quad.x += FirstPixel(left) - left;
    quad.y += FirstPixel(top) - top;
}

bool Placement::IsEmpty() const {
    float area = std::abs(quad.a * quad.d - quad.b * quad.c);
    bool visible = area > kTiny * kTiny && std::hypot(quad.a, quad.b) > kTiny && std::hypot(quad.c, quad.d) > kTiny;
    return !visible || !std::isfinite(area + quad.x + quad.y);
}

Vec2 Placement::PixelInSquare() const {
    Affine toSquare = quad.Inverse();
    return {std::hypot(toSquare.a, toSquare.c), std::hypot(toSquare.b, toSquare.d)};
}

PixelArea PixelArea::Inside(Rect rect, const PixelArea& screen) {
    return {FirstPixel(rect.x, screen.left, screen.right), FirstPixel(rect.y, screen.top, screen.bottom),
            FirstPixel(rect.x + rect.w, screen.left, screen.right),
            FirstPixel(rect.y + rect.h, screen.top, screen.bottom)};
}
