/*
 * Lays a text out in a box and answers where its characters stand. Place runs three steps that
 * build on each other: it measures the characters, breaks them into lines, then stacks and aligns
 * the lines and notes whether all fits. If it doesn't, the constructor has Shrink look for a
 * smaller scale, and a single line that is still too wide ends in dots. The results count from the
 * box's lower left corner with y up; carets, links and picture areas are read from them.
 */
#include "engine/draw/TextLayout.h"

#include "engine/draw/Emoji.h"

namespace {

// Of a picture in a text of size 1.
constexpr float pictureHeight = 1.2f;

// A box that was made as wide as its text must hold it, whatever rounding happened on the way.
constexpr float tolerance = 0.05f;

bool IsBlank(char32_t c) {
    return c == ' ' || c == '\t' || c == '\n' || c == 0x3000;
}

// Characters that show nothing and take no room: controls, joiners, variation selectors and direction marks.
bool IsInvisible(char32_t c) {
    // A line break is among these too and so gets no width.
    return (c < ' ' && c != '\t') || (c >= 0x7F && c < 0xA0) || (c >= 0x200B && c <= 0x200F) ||
           (c >= 0x202A && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) ||
           c == 0xFEFF || (c >= 0xE0020 && c <= 0xE007F);
}

// Chinese characters and what stands between them in the same width; Korean syllables are not among them, since Korean
// breaks between words.
bool IsIdeographic(char32_t c) {
    return (c >= 0x2E80 && c <= 0x312F) || (c >= 0x31A0 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF) ||
           (c >= 0xFF00 && c <= 0xFF60) || (c >= 0x20000 && c <= 0x3FFFF);
}

bool IsOneOf(char32_t c, std::u32string_view set) {
    return set.find(c) != set.npos;
}

// Whether a line may end between these two.
bool CanBreak(char32_t before, char32_t after) {
    if (IsBlank(after)) return false;  // blanks stay at the end of their line
    if (IsBlank(before)) return true;
    // Two characters of which neither is ideographic part only at a blank, so a hyphenated word
    // stays whole.
    if (!IsIdeographic(before) && !IsIdeographic(after)) return false;
    // Closing marks must not begin a line, and opening ones must not end it.
    return !IsOneOf(after, U"、。，．！？：；）」』】》〉〕］｝…~%,.!?:;)]}”’%") &&
           !IsOneOf(before, U"（「『【《〈〔［｛([{“‘<+-");
}

}  // namespace

TextLayout::TextLayout(Font& font, RichText text, const TextFlow& flow, Vec2 box) : mText(std::move(text)) {
    // Replaced one for one, so indexes into the text stay valid.
    if (flow.oneLine) std::replace(mText.characters.begin(), mText.characters.end(), U'\n', U' ');
    Place(font, flow, box, 1);
    if (!mFits && flow.minScale < 1) Shrink(font, flow, box);
    if (flow.oneLine && mSize.x > box.x + tolerance) {
        EndInDots(font, box.x, mScale);
        // The dots changed the text, so its lines have to be built again from the new measures.
        BreakLines(unbounded);
        StackLines(flow, box, mScale);
    }
}

void TextLayout::Place(Font& font, const TextFlow& flow, Vec2 box, float scale) {
    mScale = scale;
    MeasureCharacters(font, scale);
    BreakLines(flow.wrap && !flow.oneLine ? box.x : unbounded);
    StackLines(flow, box, scale);
}

// Tries whole steps of the size, so that a row of buttons with nearly equal texts doesn't end up in as many sizes.
void TextLayout::Shrink(Font& font, const TextFlow& flow, Vec2 box) {
    constexpr int steps = 32;
    // Step 32 is the full size, which has just failed. Step 0 is the smallest scale; it is taken
    // without a test and used even if the text doesn't fit there. With a minScale of 0.5 the first
    // try is step 16, a scale of 0.75, and five tries settle it.
    int fitting = 0, tooLarge = steps;
    while (tooLarge - fitting > 1) {
        int middle = (fitting + tooLarge) / 2;
        Place(font, flow, box, std::lerp(flow.minScale, 1.f, float(middle) / steps));
        (mFits ? fitting : tooLarge) = middle;
    }
    // The last try may have been one that was too large, so the best step is laid out once more.
    Place(font, flow, box, std::lerp(flow.minScale, 1.f, float(fitting) / steps));
}

void TextLayout::MeasureCharacters(Font& font, float scale) {
    mCharacters.resize(mText.characters.size());
    for (size_t begin = 0, end; begin < mCharacters.size(); begin = end) {
        end = SignEnd(mText.characters, begin);
        MeasureSign(font, scale, begin, end);
    }
}

// The first character of an emoji shows all of it. One that the font doesn't know shows as its parts.
void TextLayout::MeasureSign(Font& font, float scale, size_t begin, size_t end) {
    std::u32string_view text = mText.characters;
    auto whole = end - begin > 1 ? font.FindEmoji(text.substr(begin, end - begin)) : std::nullopt;
    for (size_t i = begin; i < end; ++i) {
        char32_t c = text[i];
        const TextFormat& format = mText.FormatOf(i);
        float size = format.size * scale;
        Character& out = mCharacters[i];
        // Every character after the first of a sign is marked as joined, even when the font lacks
        // the emoji, so neither a line break nor a click's caret falls inside.
        out = {font.Find(c == '\t' || IsInvisible(c) ? U' ' : c, format.bold), 0, 0, mText.formatOf[i], i > begin};
        if (IsInvisible(c) || (whole && out.joined)) continue;
        if (format.picture >= 0) {
            const Rect& shape = mText.pictures[format.picture]->source;
            // Keeps the picture's proportions: 60 by 40 pixels in a text of size 20 give 20 * 1.2
            // * 60 / 40 = 36.
            out.advance = shape.h > 0 ? size * pictureHeight * shape.w / shape.h : 0;
            continue;
        }
        // Plain ASCII isn't looked up as an emoji, which leaves digits and signs to the font's
        // letters.
        if (auto emoji = whole || c <= '~' ? whole : font.FindEmoji(text.substr(i, 1))) out.glyph = *emoji;
        out.advance = out.glyph.advance * size * (c == '\t' ? 4 : 1);
        // Kerning is added to the character before, which is already measured. It applies only
        // within one format, because sizes or weights could differ otherwise.
        if (i > 0 && mCharacters[i - 1].format == out.format && !out.glyph.emoji)
            mCharacters[i - 1].advance += font.Kerning(text[i - 1], c, format.bold) * size;
    }
}

void TextLayout::EndInDots(Font& font, float width, float scale) {
    if (mText.characters.empty()) return;
    constexpr std::u32string_view dots = U"...";
    size_t kept = mText.characters.size();
    // A text in one line has no breaks left, so the end of the last character is the end of the
    // only line.
    float used = mCharacters.back().x + mCharacters.back().advance - mLines.front().left;
    auto dotsWidth = [&](uint32_t format) {
        const TextFormat& look = mText.formats[format];
        return float(dots.size()) * font.Find('.', look.bold).advance * look.size * scale;
    };
    // With a width of 100, dots of 12 and letters of 10, a text of 120 loses four letters: 90 + 12
    // is too wide, 80 + 12 fits. If nothing fits, the dots stand alone.
    while (kept > 0 && used + dotsWidth(mText.formatOf[kept - 1]) > width + tolerance)
        used -= mCharacters[--kept].advance;
    while (kept > 0 && IsBlank(mText.characters[kept - 1])) --kept;
    uint32_t format = mText.formatOf[kept ? kept - 1 : 0];
    // Dots behind a picture are no copies of it.
    TextFormat plain = mText.formats[format];
    if (std::exchange(plain.picture, -1) >= 0) {
        format = uint32_t(mText.formats.size());
        mText.formats.push_back(plain);
    }
    mText.characters.replace(kept, mText.characters.npos, dots);
    // Cuts the formats to the kept characters, then fills up for the dots, so that both arrays
    // stay equally long: 5 kept give 8.
    mText.formatOf.resize(kept);
    mText.formatOf.resize(mText.characters.size(), format);
    MeasureCharacters(font, scale);
}

void TextLayout::BreakLines(float width) {
    mLines.clear();
    mCutWord = false;
    const auto& text = mText.characters;
    uint32_t begin = 0, lastBreak = 0;
    float used = 0, usedAtBreak = 0;
    for (uint32_t i = 0; i < text.size(); ++i) {
        bool mayBegin = i > begin && !mCharacters[i].joined;
        // A line may also begin with an emoji, whatever stands before it.
        if (mayBegin && (mCharacters[i].glyph.emoji || CanBreak(text[i - 1], text[i])))
            lastBreak = i, usedAtBreak = used;
        if (text[i] == '\n') {
            // The line break belongs to the line it ends. A text that ends in one gets an empty
            // last line.
            AddLine(begin, i + 1);
            begin = lastBreak = i + 1;
            used = usedAtBreak = 0;
            continue;
        }
        float advance = mCharacters[i].advance;
        // Blanks may hang over the edge and don't start a new line.
        if (mayBegin && !IsBlank(text[i]) && used + advance > width + tolerance) {
            // No break was possible since the line began, so the word is cut here. That counts as
            // not fitting and makes the constructor try a smaller size.
            if (lastBreak == begin) lastBreak = i, usedAtBreak = used, mCutWord = true;
            AddLine(begin, lastBreak);
            begin = lastBreak;
            // What stood behind the break moves along: with 90 used and the break at 60, the new
            // line starts with 30.
            used -= usedAtBreak;
            usedAtBreak = 0;
        }
        used += advance;
    }
    // Also gives an empty text its one line, which the caret needs.
    AddLine(begin, uint32_t(text.size()));
}

void TextLayout::AddLine(uint32_t begin, uint32_t end) {
    Line line{begin, end};
    float x = 0;
    for (uint32_t i = begin; i < end; ++i) {
        mCharacters[i].x = x;
        x += mCharacters[i].advance;
        // Blanks at the end don't count towards the width, so they don't shift a centred or
        // right-aligned line.
        if (!IsBlank(mText.characters[i])) line.width = x;
    }
    mLines.push_back(line);
}

void TextLayout::StackLines(const TextFlow& flow, Vec2 box, float scale) {
    mSize = {};
    for (Line& line : mLines) {
        // An empty line is as high as the character that ends it, or as the last one of the text.
        float size = 0;
        for (uint32_t i = line.begin; i < line.end; ++i) size = std::max(size, mText.FormatOf(i).size);
        if (line.begin == line.end) size = mText.formats.back().size;
        line.ascent = Font::ascent * size * scale;
        line.descent = Font::descent * size * scale;
        float height = line.ascent + line.descent;
        // Extra spacing goes above each line but the first: a height of 30 at a spacing of 1.5
        // adds 15.
        if (&line != &mLines.front()) mSize.y += height * (flow.lineSpacing - 1);
        line.baseline = mSize.y + line.ascent;
        mSize.y += height;
        mSize.x = std::max(mSize.x, line.width);
    }
    // An unbounded side takes the size of the text, so alignment there has a finite length to work
    // with.
    if (box.x == unbounded) box.x = mSize.x;
    if (box.y == unbounded) box.y = mSize.y;
    mFits = mSize.x <= box.x + tolerance && mSize.y <= box.y + tolerance && !mCutWord;

    // In the middle, a text 60 high in a box of 100 has its top at 80, with 20 free on both sides.
    float top = flow.alignY == TextAlignY::top      ? box.y
                : flow.alignY == TextAlignY::middle ? (box.y + mSize.y) / 2
                                                    : mSize.y;
    float share = flow.alignX == TextAlignX::left ? 0 : flow.alignX == TextAlignX::center ? 0.5f : 1;
    for (Line& line : mLines) {
        // Until here baselines were counted down from the text's top; now they count up from the
        // box's lower edge.
        line.baseline = top - line.baseline;
        line.left = (box.x - line.width) * share;
        // Adds to the places AddLine counted from the line's start, so it may run only once after
        // each BreakLines.
        for (uint32_t i = line.begin; i < line.end; ++i) mCharacters[i].x += line.left;
    }
}

size_t TextLayout::LineAt(float y) const {
    size_t line = 0;
    while (line + 1 < mLines.size() && y < mLines[line].baseline - mLines[line].descent) ++line;
    return line;
}

Rect TextLayout::Caret(size_t character) const {
    if (mLines.empty()) return {};
    size_t index = std::min(character, mCharacters.size());
    // The search leaves out the last line and so falls back to it, for an index at the end of the
    // text too. An index equal to a line's end belongs to the next line.
    auto line = std::find_if(mLines.begin(), mLines.end() - 1, [&](const Line& l) { return index < l.end; });
    float x = line->left;
    if (index < line->end) {
        x = mCharacters[index].x;
    } else if (index > line->begin) {
        x = mCharacters[index - 1].x + mCharacters[index - 1].advance;
    }
    return {x, line->baseline - line->descent, 0, line->ascent + line->descent};
}

size_t TextLayout::IndexAt(Vec2 point) const {
    if (mLines.empty()) return 0;
    size_t row = LineAt(point.y);
    const Line& line = mLines[row];
    // Behind the blank that ends a line the caret would jump to the next one.
    uint32_t end = line.end;
    if (row + 1 < mLines.size() && end > line.begin && IsBlank(mText.characters[end - 1])) --end;
    // The caret goes behind a character once the point passes its middle: one at 10 that is 8 wide
    // is passed beyond 14. Joined characters are then skipped, so the caret doesn't stop inside an
    // emoji.
    uint32_t index = line.begin;
    while (index < end && point.x > mCharacters[index].x + mCharacters[index].advance / 2) ++index;
    while (index < end && mCharacters[index].joined) ++index;
    return index;
}

Rect TextLayout::PictureArea(const Line& line, size_t character) const {
    float size = mText.FormatOf(character).size * mScale, height = size * pictureHeight;
    // Halfway between the top and the bottom of text of this size, so the picture sticks out
    // equally above and below.
    float middle = line.baseline + size * (Font::ascent - Font::descent) / 2;
    return {mCharacters[character].x, middle - height / 2, mCharacters[character].advance, height};
}

const std::string* TextLayout::LinkAt(Vec2 point) const {
    for (const Line& line : mLines) {
        // The lower edge counts and the upper one doesn't, so a point where two lines meet belongs
        // to one of them.
        if (point.y < line.baseline - line.descent || point.y >= line.baseline + line.ascent) continue;
        for (uint32_t i = line.begin; i < line.end; ++i) {
            const Character& c = mCharacters[i];
            int link = mText.formats[c.format].link;
            // The pointer leads into this layout's own list and is valid only as long as the
            // layout is kept unchanged.
            if (link >= 0 && point.x >= c.x && point.x < c.x + c.advance) return &mText.links[link];
        }
    }
    return nullptr;
}
