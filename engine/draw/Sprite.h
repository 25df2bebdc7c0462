// A picture: a region of a texture, with its pivot and borders. Components hold sprites by shared pointer, so a sprite
// stays valid after its bundle is closed.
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
    // Some sprites have a double-resolution version for large screens. These are its texture (loaded on first use, null
    // if that fails) and its upper left corner in that texture.
    std::function<const Texture*()> fineTexture;
    Vec2 fineCorner;
};

using SpritePtr = std::shared_ptr<const Sprite>;

// Sprites in templates are written as their paths; see engine/asset.
std::string ToText(const SpritePtr& sprite);
bool FromText(std::string_view path, SpritePtr& sprite);
