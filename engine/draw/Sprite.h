// A picture as the game knows it: a part of a texture, with what a drawer must know of it. Whoever shows one holds it,
// so it stays on the screen although the bundle that it came from was closed.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/math/Math.h"

class Texture;

struct Sprite {
    std::string path;  // the asset path by which it was loaded
    std::shared_ptr<Texture> texture;
    Rect source;             // in the texture, pixels from its upper left corner
    Vec2 pivot{0.5f, 0.5f};  // the point that stands at the object's place, as a part of the size from the lower left
    float pixelsPerUnit = 100;  // in the world
    // Widths of the edges that keep their size when the picture is stretched as a frame: left, bottom, right, top.
    float border[4] = {0, 0, 0, 0};
    // Some have a twin with twice as many pixels on each side, for large screens: its texture, which is read when it is
    // first asked for and null if that fails, and its upper left corner there.
    std::function<const Texture*()> fineTexture;
    Vec2 fineCorner;
};

using SpritePtr = std::shared_ptr<const Sprite>;

// Sprites in templates are written as their paths; see engine/asset.
std::string ToText(const SpritePtr& sprite);
bool FromText(std::string_view path, SpritePtr& sprite);
