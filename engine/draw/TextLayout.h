// Where each character of a text stands in its box. Lines break between words, between any two Chinese characters, and
// inside a word only where it is longer than the whole line. A text can shrink until it fits, or end in dots.
//
// Everything is measured in the units of the box, from its lower left corner, y up.
#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "engine/draw/Font.h"
#include "engine/draw/RichText.h"
#include "engine/math/Math.h"

enum class TextAlignX { left, center, right };
enum class TextAlignY { top, middle, bottom };

// How a text fills its box.
struct TextFlow {
    TextAlignX alignX = TextAlignX::left;
    TextAlignY alignY = TextAlignY::top;
    float lineSpacing = 1;  // distance of two lines, 1 being the font's own
    float minScale = 1;     // below 1, a text that doesn't fit shrinks down to this part of its size
    bool wrap = true;
    bool oneLine = false;  // line breaks become blanks, and what doesn't fit gives way to "..."

    bool operator==(const TextFlow&) const = default;
};

class TextLayout {
public:
    static constexpr float unbounded = std::numeric_limits<float>::infinity();

    struct Character {
        Font::Glyph glyph;
        float x = 0, advance = 0;
        uint32_t format = 0;  // index into the text's formats
        bool joined = false;  // part of the same emoji as the character before
    };
    struct Line {
        uint32_t begin = 0, end = 0;  // its characters, a blank or line break at the end included
        float left = 0, width = 0;    // without that blank
        float baseline = 0;           // height above the box's lower edge
        float ascent = 0, descent = 0;
    };

    TextLayout() = default;
    // An unbounded box is as large as its text.
    TextLayout(Font& font, RichText text, const TextFlow& flow, Vec2 box);

    // The room that the text takes, whatever the size of its box.
    Vec2 Size() const { return mSize; }
    // How far the text shrank to fit, 1 being its full size.
    float Scale() const { return mScale; }
    // Whether all of it stands inside the box.
    bool Fits() const { return mFits; }

    const std::vector<Line>& Lines() const { return mLines; }
    const std::vector<Character>& Characters() const { return mCharacters; }
    const RichText& Text() const { return mText; }

    // Where the caret stands before this character, or behind the last one: a rectangle without width.
    Rect Caret(size_t character) const;
    // The place between two characters that is nearest to the point, to put the caret there.
    size_t IndexAt(Vec2 point) const;
    // Where the picture stands that shows in place of this character.
    Rect PictureArea(const Line& line, size_t character) const;
    // The id of the link under the point, or null.
    const std::string* LinkAt(Vec2 point) const;

private:
    void Place(Font& font, const TextFlow& flow, Vec2 box, float scale);
    void Shrink(Font& font, const TextFlow& flow, Vec2 box);
    void MeasureCharacters(Font& font, float scale);
    void MeasureSign(Font& font, float scale, size_t begin, size_t end);
    void EndInDots(Font& font, float width, float scale);
    void BreakLines(float width);
    void AddLine(uint32_t begin, uint32_t end);
    void StackLines(const TextFlow& flow, Vec2 box, float scale);
    size_t LineAt(float y) const;

    RichText mText;
    std::vector<Character> mCharacters;
    std::vector<Line> mLines;
    Vec2 mSize;
    float mScale = 1;
    bool mFits = true;
    bool mCutWord = false;  // a word was longer than the line
};
