#include "engine/draw/Painter.h"

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace {
// The unit square over the area.
Affine Over(Rect area) {
    return {area.w, 0, 0, area.h, area.x, area.y};
}
}  // namespace

float Painter::PixelsPerUnit() const {
    return std::sqrt(std::abs(view.a * view.d - view.b * view.c));
}

void Painter::Draw(const Sprite& sprite, const Affine& place, Color tint, float flash) const {
    Vec2 size = Vec2{sprite.source.w, sprite.source.h} / sprite.pixelsPerUnit;
    DrawOver(sprite, {-size.x * sprite.pivot.x, -size.y * sprite.pivot.y, size.x, size.y}, place, tint, flash);
}

void Painter::DrawOver(const Sprite& sprite, Rect area, const Affine& place, Color tint, float flash) const {
    tint.a *= alpha;
    if (tint.a <= 0 || !sprite.texture) return;
    renderer.Draw(*sprite.texture, sprite.source, view * place * Over(area), tint, flash);
}

void Painter::Fill(Rect area, const Affine& place, Color color) const {
    color.a *= alpha;
    if (color.a > 0) renderer.Fill(view * place * Over(area), color);
}
