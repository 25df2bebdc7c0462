#include "engine/ui/Image.h"

#include <numbers>

#include "engine/Common.h"

// The nearest area whose edges lie between pixels, unless it is turned.
static Rect OnWholePixels(Rect area, const Affine& toScreen) {
    if (toScreen.b != 0 || toScreen.c != 0) return area;
    auto snapped = [&, back = toScreen.Inverse()](Vec2 point) {
        Vec2 pixel = toScreen * point;
        return back * Vec2{std::floor(pixel.x + 0.5f), std::floor(pixel.y + 0.5f)};
    };
    Vec2 low = snapped({area.x, area.y}), high = snapped({area.x + area.w, area.y + area.h});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vec2 Image::OwnSize() const {
    return Vec2{sprite->source.w, sprite->source.h} * (100 / sprite->pixelsPerUnit);
}

bool Image::IsFrame() const {
    return Shown() &&
           std::any_of(std::begin(Shown()->border), std::end(Shown()->border), [](float b) { return b > 0; });
}

float Image::ContentWidth() {
    if (!sprite || tiled || IsFrame()) return -1;
    Vec2 own = OwnSize();
    float height = Element().height;
    return height >= 0 ? height * own.x / own.y : own.x;
}

float Image::ContentHeight(float width) {
    if (!sprite || tiled || IsFrame()) return -1;
    Vec2 own = OwnSize();
    return width * own.y / own.x;
}

Rect Image::PaintedArea() const {
    Rect area = Element().Area();
    if (!keepShape || !sprite) return area;
    Vec2 own = OwnSize();
    Vec2 size = own * std::min(area.w / own.x, area.h / own.y);
    return {area.x + (area.w - size.x) / 2, area.y + (area.h - size.y) / 2, size.x, size.y};
}

void Image::Paint(Painter& painter) {
    if (color.a <= 0) return;
    Rect area = PaintedArea();
    float shown = std::clamp(amount, 0.f, 1.f);
    if (fill == FillFrom::none || shown == 1) return PaintWhole(painter, area);
    if (shown == 0) return;
    if (fill == FillFrom::clockwise || fill == FillFrom::counterclockwise) return PaintRound(painter, area);
    Rect part = area;
    if (fill == FillFrom::left || fill == FillFrom::right) part.w *= shown;
    if (fill == FillFrom::bottom || fill == FillFrom::top) part.h *= shown;
    if (fill == FillFrom::right) part.x += area.w - part.w;
    if (fill == FillFrom::top) part.y += area.h - part.h;
    if (IsFrame() && part.h == area.h && area.w > area.h) return PaintBar(painter, area, part);
    painter.PushClip(part, Host().WorldPlace());
    PaintWhole(painter, area);
    painter.PopClip();
}

// Too short for both of its ends, it is a drop that grows in the end of its track.
void Image::PaintBar(const Painter& painter, Rect area, Rect part) const {
    part.w = std::max(part.w, area.h / 3);
    part.h = std::min(part.h, part.w);
    part.x = std::min(part.x, area.x + area.w - part.w);
    part.y += (area.h - part.h) / 2;
    PaintFrame(painter, part);
}

void Image::PaintWhole(const Painter& painter, Rect area) const {
    if (!Shown()) return painter.Fill(area, Host().WorldPlace(), color);
    if (tiled) return PaintTiles(painter, area);
    if (IsFrame()) return PaintFrame(painter, area);
    painter.DrawOver(*Shown(), area, Host().WorldPlace(), color, flash);
}

void Image::PaintFrame(const Painter& painter, Rect area) const {
    // The renderer moves corners, which have their own size, to whole pixels: the sides must not stay behind.
    Affine toScreen = painter.view * Host().WorldPlace();
    area = OnWholePixels(area, toScreen);
    const Rect& source = Shown()->source;
    const auto& [left, bottom, right, top] = Shown()->border;
    // Pictures shade from top to bottom: to lose their middle rows would leave a seam. The middle columns are all alike.
    float unit = std::min(100 / Shown()->pixelsPerUnit, area.h / source.h);
    if (left + right > 0) unit = std::min(unit, area.w / (left + right));
    // A seam in the middle of a pixel could leave that pixel to neither side.
    Rect inner = OnWholePixels(
        {area.x + left * unit, area.y + bottom * unit, area.w - (left + right) * unit, area.h - (bottom + top) * unit},
        toScreen);
    inner.w = std::max(inner.w, 0.f), inner.h = std::max(inner.h, 0.f);
    // Of the picture from its upper left corner, of the area from its lower left one.
    const float u[] = {source.x, source.x + left, source.x + source.w - right, source.x + source.w};
    const float v[] = {source.y + source.h, source.y + source.h - bottom, source.y + top, source.y};
    const float x[] = {area.x, inner.x, inner.x + inner.w, area.x + area.w};
    const float y[] = {area.y, inner.y, inner.y + inner.h, area.y + area.h};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            Rect from{u[column], v[row + 1], u[column + 1] - u[column], v[row] - v[row + 1]};
            Rect to{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            if (from.w <= 0 || from.h <= 0 || to.w <= 0 || to.h <= 0) continue;
            painter.DrawPart(*Shown(), from, to, Host().WorldPlace(), color, flash);
        }
    }
}

void Image::PaintTiles(const Painter& painter, Rect area) const {
    Vec2 tile = OwnSize();
    // Tiles too small to tell apart would only cost time.
    tile = {std::max(tile.x, 1.f), std::max(tile.y, 1.f)};
    for (float y = 0; y < area.h; y += tile.y) {
        for (float x = 0; x < area.w; x += tile.x) {
            Vec2 part{std::min(1.f, (area.w - x) / tile.x), std::min(1.f, (area.h - y) / tile.y)};
            Rect from = Shown()->source;
            from.y += from.h * (1 - part.y);
            from.w *= part.x, from.h *= part.y;
            Rect to{area.x + x, area.y + y, tile.x * part.x, tile.y * part.y};
            painter.DrawPart(*Shown(), from, to, Host().WorldPlace(), color, flash);
        }
    }
}

// A pie, put together from thin stripes: the renderer knows only rectangles.
void Image::PaintRound(const Painter& painter, Rect area) const {
    constexpr float pi = std::numbers::pi_v<float>;
    float angle = std::clamp(amount, 0.f, 1.f) * 2 * pi, slope = std::tan(angle);
    float stripe = std::max(1.f / painter.pixelsPerUnit, area.h / 200);
    Vec2 half{area.w / 2, area.h / 2};
    auto paint = [&](float fromX, float toX, float y, float height) {
        fromX = std::clamp(fromX, -half.x, half.x), toX = std::clamp(toX, -half.x, half.x);
        if (fill == FillFrom::counterclockwise) {
            float mirrored = -toX;
            toX = -fromX;
            fromX = mirrored;
        }
        if (toX <= fromX) return;
        Rect to{area.x + half.x + fromX, area.y + half.y + y, toX - fromX, height};
        if (!Shown()) return painter.Fill(to, Host().WorldPlace(), color);
        Vec2 scale{Shown()->source.w / area.w, Shown()->source.h / area.h};
        Rect from{Shown()->source.x + (half.x + fromX) * scale.x, Shown()->source.y + (half.y - y - height) * scale.y,
                  to.w * scale.x, to.h * scale.y};
        painter.DrawPart(*Shown(), from, to, Host().WorldPlace(), color, flash);
    };
    for (float y = -half.y; y < half.y; y += stripe) {
        float height = std::min(stripe, half.y - y), middle = y + height / 2;
        float edge = middle * slope;  // where the ray of the angle crosses the stripe
        if (middle > 0) {
            paint(0, angle < pi / 2 ? edge : half.x, y, height);
            if (angle > pi * 3 / 2) paint(-half.x, edge, y, height);
        } else if (angle > pi / 2) {
            paint(angle < pi * 3 / 2 ? edge : -half.x, half.x, y, height);
        }
    }
}
