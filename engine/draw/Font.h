// The shapes and widths of characters. A font is a main face and fallback faces, each in a regular and a bold weight;
// every character comes from the first face that has it, so that Korean, Latin and Chinese stand in one line.
//
// Shapes are drawn once and kept: a text that changes in every frame is only put together anew.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class EmojiFace;

// Korean, Chinese and Japanese share characters but write some of them differently. Korean readers expect the first
// form, readers of simplified Chinese the second.
enum class HanStyle { korean, simplifiedChinese };

// The files that make up a font: the main face first, then the fallback faces.
struct FontFiles {
    std::vector<std::string> regular = {"NotoSansCJK-Regular.ttc"};
    std::vector<std::string> bold = {"NotoSansCJK-Bold.ttc"};
    std::string emoji = "NotoColorEmoji.ttf";
    // Where they are looked for, in this order, after the folders that the environment variable FONT_FOLDERS names
    // (separated by ":").
    std::vector<std::string> folders = {"fonts", "/usr/share/fonts/opentype/noto", "/usr/share/fonts/truetype/noto"};
};

// How much of each pixel a shape covers, from 0 to 255.
struct GlyphShape {
    int left = 0, top = 0;  // from the pen to the upper left corner, in pixels, down being positive
    int width = 0, height = 0;
    std::vector<uint8_t> coverage;
    // For emoji only: red, green and blue of each pixel.
    std::vector<uint8_t> colors;
};

class Font {
public:
    // Lengths are for size 1: multiply by the size of the text.
    struct Glyph {
        uint16_t face = 0;
        uint16_t index = 0;
        bool bold = false;
        bool emoji = false;
        float advance = 0;
    };

    // The look of one glyph, in pixels.
    struct ShapeStyle {
        float size = 0;
        float penFraction = 0;  // where between two pixels the pen stands, from 0 to 1
        float outline = 0;      // how far the shape grows on every side
        float blur = 0;         // blur radius
    };

    // Throws std::runtime_error when a file is missing or no font.
    explicit Font(HanStyle han = HanStyle::korean, const FontFiles& files = {});
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // Whether the main face, or optionally a fallback face, has the character.
    bool HasGlyph(char32_t character, bool withFallbacks = true) const;

    // The glyph that stands for the character: an empty box where no face has it.
    const Glyph& Find(char32_t character, bool bold);
    // The coloured glyph for a sign of one or more characters; nothing where it is a letter, or unknown.
    std::optional<Glyph> FindEmoji(std::u32string_view sign);
    // How much closer (negative) or wider two neighbours stand than their advances say, for size 1.
    float Kerning(char32_t left, char32_t right, bool bold);

    // Valid until the next call of ForgetOldShapes.
    const GlyphShape& Shape(const Glyph& glyph, const ShapeStyle& style);
    // Trims the cache of glyph shapes to its memory limit. Call before drawing a text.
    void ForgetOldShapes();

    // The line box for size 1: the same for all faces, so that a foreign character doesn't move the line. The letters
    // stand in its middle.
    static constexpr float ascent = 1.0f, descent = 0.25f;

private:
    class Library;
    class Face;
    struct ShapeKey {
        uint16_t face, index;
        uint16_t size;  // in 1/16 pixel, like outline and blur
        uint8_t bold, fraction;
        uint16_t outline, blur;
        bool operator==(const ShapeKey&) const = default;
    };
    struct ShapeKeyHash {
        size_t operator()(const ShapeKey& key) const;
    };
    using Faces = std::vector<std::unique_ptr<Face>>;

    std::unique_ptr<Library> mLibrary;
    Faces mFaces[2];  // regular, bold
    std::unique_ptr<EmojiFace> mEmoji;
    std::unordered_map<char32_t, Glyph> mGlyphs[2];
    std::unordered_map<uint64_t, float> mKerning;
    std::unordered_map<ShapeKey, GlyphShape, ShapeKeyHash> mShapes;
    size_t mShapeBytes = 0;
};
