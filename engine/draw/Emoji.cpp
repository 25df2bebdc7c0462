/*
 * Splits text into signs by ranges of characters alone, and separately finds and loads the
 * pictures of emoji. For a picture, HarfBuzz first joins the characters of a sign into one glyph,
 * whose index then goes to Picture(), where FreeType loads the bitmap.
 */
#include "engine/draw/Emoji.h"

#include <ft2build.h>
#include <hb-ft.h>
#include FT_FREETYPE_H

namespace {

constexpr char32_t joiner = 0x200D;
// The longest emoji have ten characters. What is longer was made up, and ends somewhere.
constexpr size_t longestSign = 16;

// Two of these are the flag of a country.
bool IsFlagLetter(char32_t c) {
    return c >= 0x1F1E6 && c <= 0x1F1FF;
}

// What changes the character before it: as text or in colour, on a key, a tone of skin, the name of a region.
bool IsModifier(char32_t c) {
    return c == 0xFE0E || c == 0xFE0F || c == 0x20E3 || (c >= 0x1F3FB && c <= 0x1F3FF) ||
           (c >= 0xE0020 && c <= 0xE007F);
}

bool IsPictograph(char32_t c) {
    return (c >= 0x2190 && c <= 0x2BFF) || (c >= 0x1F000 && c <= 0x1FAFF);
}

}  // namespace

size_t SignEnd(std::u32string_view text, size_t begin) {
    if (begin >= text.size()) return text.size();
    std::u32string_view rest = text.substr(begin, longestSign);
    // Flag letters pair up from the left, so four in a row make two flags.
    size_t length = rest.size() > 1 && IsFlagLetter(rest[0]) && IsFlagLetter(rest[1]) ? 2 : 1;
    bool isPictograph = IsPictograph(rest[0]);
    for (; length < rest.size(); ++length) {
        char32_t c = rest[length];
        // A pictograph takes modifiers, joiners and any pictograph right after a joiner. Other
        // characters above the space take modifiers too, as in the digit of a key, but not tones
        // of skin, which are pictographs themselves and then stand alone.
        bool belongs = isPictograph ? IsModifier(c) || c == joiner || (rest[length - 1] == joiner && IsPictograph(c))
                                    : IsModifier(c) && !IsPictograph(c) && rest[0] > ' ';
        if (!belongs) break;
    }
    return begin + length;
}

// Walks from the start of the text, since where a sign begins can depend on what precedes it, as
// with a row of flag letters. Each step moves on by at least one character, so the walk ends.
size_t SignBegin(std::u32string_view text, size_t character) {
    size_t begin = 0;
    while (begin < text.size() && SignEnd(text, begin) <= character) begin = SignEnd(text, begin);
    return begin;
}

struct EmojiFace::Handles {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;

    // The shaper refers to the face and the face belongs to the library, so they go in this order.
    ~Handles() {
        if (shaper) hb_font_destroy(shaper);
        if (face) FT_Done_Face(face);
        if (library) FT_Done_FreeType(library);
    }
};

EmojiFace::EmojiFace(const std::string& path) : mHandles(std::make_unique<Handles>()) {
    auto& h = *mHandles;
    // Selecting the first fixed size fails for a font without bitmaps, which turns away ordinary
    // outline fonts.
    if (FT_Init_FreeType(&h.library) || FT_New_Face(h.library, path.c_str(), 0, &h.face) || FT_Select_Size(h.face, 0))
        throw std::runtime_error(
            fmt::format("can't open the font {}; it is in the package fonts-noto-color-emoji", path));
    hb_face_t* tables = hb_ft_face_create_referenced(h.face);
    h.shaper = hb_font_create(tables);
    hb_face_destroy(tables);
}

EmojiFace::~EmojiFace() = default;

uint16_t EmojiFace::IndexOf(std::u32string_view sign) const {
    std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> buffer(hb_buffer_create(), hb_buffer_destroy);
    std::vector<uint32_t> characters(sign.begin(), sign.end());
    hb_buffer_add_utf32(buffer.get(), characters.data(), int(characters.size()), 0, int(characters.size()));
    hb_buffer_guess_segment_properties(buffer.get());
    // Without this, an invisible character such as U+FE0F could remain as a glyph of its own, and
    // the count below would not be 1.
    hb_buffer_set_flags(buffer.get(), HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    hb_shape(mHandles->shaper, buffer.get(), nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer.get(), &count);
    // Several glyphs mean that the font can't show the sign as one.
    return count == 1 ? uint16_t(glyphs[0].codepoint) : 0;
}

Pixels EmojiFace::Picture(uint16_t index) const {
    if (FT_Load_Glyph(mHandles->face, index, FT_LOAD_COLOR)) return {};
    const FT_Bitmap& bitmap = mHandles->face->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    Pixels pixels(int(bitmap.width), int(bitmap.rows));
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            const uint8_t* from = bitmap.buffer + y * bitmap.pitch + x * 4;
            std::ranges::copy(std::array{from[2], from[1], from[0], from[3]}, pixels.At(x, y));
        }
    }
    // FreeType delivers these colours multiplied by their alpha.
    DivideByAlpha(pixels);
    return pixels;
}
