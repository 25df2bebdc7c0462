// A text on the screen. It keeps its layout and its finished picture, outline and shadow included, so that a text that
// didn't change costs one drawn rectangle a frame, and one that changed is put together from shapes that the font keeps.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Effects.h"
#include "engine/draw/TextLayout.h"
#include "engine/math/Math.h"

class Painter;
class Renderer;
class Texture;

// How a text looks. Lengths are in the units of its box; outline and shadow shrink and grow with the letters.
struct TextStyle {
    TextFormat letters;
    float outline = 0;
    Color outlineColor{0, 0, 0, 1};
    Vec2 shadowOffset{0, -2};
    float shadowBlur = 2;
    Color shadowColor{0, 0, 0, 0};  // transparent: no shadow

    bool operator==(const TextStyle&) const = default;
};

class TextBlock {
public:
    explicit TextBlock(std::shared_ptr<Font> font);
    ~TextBlock();
    TextBlock(TextBlock&&) noexcept;
    TextBlock& operator=(TextBlock&&) noexcept;

    // Lays the text out in a box of this size. Does nothing when all is as before. Tags are obeyed unless the text is
    // to be shown as written.
    void Set(std::string_view text, const TextStyle& style, const TextFlow& flow = {},
             Vec2 box = {TextLayout::unbounded, TextLayout::unbounded}, bool asWritten = false);

    // Its lines, size, carets and links.
    const TextLayout& Layout() const { return mLayout; }

    // `place` moves the box, with its lower left corner at (0,0), to screen pixels. `pixelsPerUnit` is the scale at which
    // the text normally stands there; a `place` that differs for a while, in an animation, stretches the same picture.
    void Draw(Renderer& renderer, const Affine& place, Color tint = {}, float pixelsPerUnit = 1, Effects effects = {});

private:
    // A group of lines and their picture. A long text has many parts, each rendered when it first becomes visible.
    struct Part {
        uint32_t firstLine = 0, endLine = 0;
        std::shared_ptr<Texture> texture;
        Vec2 corner;  // of the picture, in pixels from the box's lower left corner
        bool drawn = false;
    };

    void SplitIntoParts();
    bool IsInSight(const Part& part, const Affine& place, Vec2 screen) const;
    void DrawSprites(const Painter& painter, const Part& part) const;
    void MakePicture(Renderer& renderer, Part& part);

    std::shared_ptr<Font> mFont;
    std::string mWritten;
    TextStyle mStyle;
    TextFlow mFlow;
    Vec2 mBox;
    bool mAsWritten = false;

    TextLayout mLayout;
    float mPixelsPerUnit = 0;
    std::vector<Part> mParts;
};
