/*
 * Turns sprites, areas and triangles given in world or canvas units into screen transforms for the
 * Renderer. Draw leads to DrawOver and that to DrawPart, which drops what can't be seen before it
 * chooses a texture. Colours are multiplied by the tint here, while grey and additive go along as
 * effects.
 */
#include "engine/draw/Painter.h"

#include "engine/draw/LargeScreen.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace {
// The unit square over the area.
Affine Over(Rect area) {
    // An area {2, 3, 4, 5} takes (0,0) to (2,3) and (1,1) to (6,8).
    return {area.w, 0, 0, area.h, area.x, area.y};
}

// Whether the unit square, so placed, lies wholly beside the screen. Soft edges reach a pixel further.
bool IsOutside(Vec2 screen, const Affine& onScreen) {
    // Compares doubled distances between the centres, which spares halving. On a screen 800 wide,
    // an upright picture 100 wide is outside once its middle passes 851, so its left edge 801.
    Vec2 middle = onScreen * Vec2{0.5f, 0.5f};
    return std::abs(2 * middle.x - screen.x) > screen.x + std::abs(onScreen.a) + std::abs(onScreen.c) + 2 ||
           std::abs(2 * middle.y - screen.y) > screen.y + std::abs(onScreen.b) + std::abs(onScreen.d) + 2;
}

// Measures the sides along their own direction, so turning a picture doesn't change the answer. A
// source 100 pixels wide needs the fine one when drawn wider than 110.
bool NeedsFinePicture(Vec2 screen, Rect source, const Affine& onScreen) {
    if (!IsLargeScreen(screen)) return false;
    return Vec2{onScreen.a, onScreen.b}.Length() > source.w * 1.1f ||
           Vec2{onScreen.c, onScreen.d}.Length() > source.h * 1.1f;
}
}  // namespace

void Painter::Draw(const Sprite& sprite, const Affine& place, Color color, float flash) const {
    // A source of 200x100 at 100 pixels a unit, with its pivot at (0.5, 0), covers the area {-1,
    // 0, 2, 1}.
    Vec2 size = Vec2{sprite.source.w, sprite.source.h} / sprite.pixelsPerUnit;
    DrawOver(sprite, {-size.x * sprite.pivot.x, -size.y * sprite.pivot.y, size.x, size.y}, place, color, flash);
}

void Painter::DrawOver(const Sprite& sprite, Rect area, const Affine& place, Color color, float flash) const {
    DrawPart(sprite, sprite.source, area, place, color, flash);
}

void Painter::DrawPart(const Sprite& sprite, Rect source, Rect area, const Affine& place, Color color,
                       float flash) const {
    color = color * tint;
    if (color.a <= 0 || !sprite.texture) return;
    const Affine onScreen = view * place * Over(area);
    // Asking for a texture would unpack it.
    if (IsOutside(renderer.Size(), onScreen)) return;
    const Texture* fine =
        sprite.fineTexture && NeedsFinePicture(renderer.Size(), source, onScreen) ? sprite.fineTexture() : nullptr;
    if (fine) {
        // The fine picture has twice the pixels each way, so offsets within the sprite double as
        // well: a part that begins 10 pixels in begins 20 behind fineCorner.
        Vec2 corner = sprite.fineCorner + Vec2{source.x - sprite.source.x, source.y - sprite.source.y} * 2;
        source = {corner.x, corner.y, source.w * 2, source.h * 2};
    }
    if (const Texture* texture = fine ? fine : sprite.texture->ToDraw())
        renderer.Draw(*texture, source, onScreen, color, {flash, grey, additive});
}

void Painter::Fill(Rect area, const Affine& place, Color color) const {
    color = color * tint;
    if (color.a > 0) renderer.Fill(view * place * Over(area), color, {0, grey, additive});
}

void Painter::FillTriangles(std::vector<Corner> corners) const {
    // The corners were passed by value, so the caller's stay as they are.
    for (Corner& corner : corners) corner = {view * corner.point, corner.color * tint};
    if (!corners.empty()) renderer.FillTriangles(corners, {0, grey, additive});
}

void Painter::PushClip(Rect area, const Affine& place) const {
    Affine toScreen = view * place;
    // The clip is the upright box around all four corners. For a turned area it is larger than the
    // area itself: a square of 10 pixels turned by 45 degrees clips to about 14.
    Vec2 corners[] = {toScreen * Vec2{area.x, area.y}, toScreen * Vec2{area.x + area.w, area.y},
                      toScreen * Vec2{area.x, area.y + area.h}, toScreen * Vec2{area.x + area.w, area.y + area.h}};
    Vec2 low = corners[0], high = corners[0];
    for (Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    renderer.PushClip({low.x, low.y, high.x - low.x, high.y - low.y});
}

void Painter::PopClip() const {
    renderer.PopClip();
}
