// Draws layers over each other: signs of the emoji font and simple forms. A form is known by the distance to its edge,
// so that borders, glows, shadows and bevels cost one line each and fit every form, signs included.
// Positions are pixels from the middle of the picture, y up.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/Pixels.h"
#include "engine/math/Math.h"
#include "tools/pictures/EmojiFont.h"

struct Form {
    // How far a point is from the edge, negative inside.
    float (*distance)(const Form&, Vec2) = nullptr;
    Vec2 size;
    float corner = 0;  // radius of rounded corners
    float count = 5;   // points of a star, rays, corners
    float hollow = 0;  // only a ring of this width stays
};

struct Layer {
    // A form, or else a sign.
    Form form;
    std::shared_ptr<const Sign> sign;
    Affine place;

    // From top to bottom. A sign without a fill shows its own colours.
    std::vector<Color> fill;
    Color tint{1, 1, 1, 0};  // its alpha says how strongly it replaces the sign's own colours
    float gray = 0;
    float alpha = 1;
    float soft = 0;  // width of a blurred edge
    float gloss = 0;

    struct Edge {
        float width = 0;
        std::vector<Color> colors;
    };
    Edge border, outline, glow, inner;
    float bevel = 0, bevelStrength = 0;
    struct {
        Vec2 offset;
        float soft = 0;
        Color color{0, 0, 0, 0};
    } shadow;

    bool inside = false;  // shows only where earlier layers have drawn
    bool cut = false;     // takes away from earlier layers
};

class LayerPainter {
public:
    // `fineness` is the resolution factor: 2 for a double-resolution picture.
    LayerPainter(int width, int height, float fineness)
        : mWidth(width), mHeight(height), mFineness(fineness), mPixels(size_t(width) * height, Color{0, 0, 0, 0}) {}

    void Draw(const Layer& layer);
    Pixels Finish() const;

private:
    int mWidth, mHeight;
    float mFineness;
    std::vector<Color> mPixels;  // multiplied by their alpha
};

// The forms that a text may name; nullptr for an unknown name.
float (*FindForm(std::string_view name))(const Form&, Vec2);
