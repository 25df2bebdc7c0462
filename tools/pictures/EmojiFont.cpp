#include "tools/pictures/EmojiFont.h"

#include <ft2build.h>
#include <hb-ft.h>
#include FT_FREETYPE_H

#include "engine/Common.h"

static constexpr const char* FontFile = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf";

struct EmojiFont::Handles {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;

    ~Handles() {
        if (shaper) hb_font_destroy(shaper);
        if (face) FT_Done_Face(face);
        if (library) FT_Done_FreeType(library);
    }
};

EmojiFont::EmojiFont() : mHandles(std::make_unique<Handles>()) {
    auto& h = *mHandles;
    if (FT_Init_FreeType(&h.library) || FT_New_Face(h.library, FontFile, 0, &h.face) || FT_Select_Size(h.face, 0))
        throw std::runtime_error(
            fmt::format("can't open the font {}; it is in the package fonts-noto-color-emoji", FontFile));
    h.shaper = hb_ft_font_create(h.face, nullptr);
}

EmojiFont::~EmojiFont() = default;

EmojiFont& EmojiFont::OfThisThread() {
    static thread_local EmojiFont font;
    return font;
}

std::shared_ptr<const Sign> EmojiFont::Find(const std::string& text) {
    auto [found, isNew] = mSigns.try_emplace(text);
    if (isNew) found->second = Load(text);
    return found->second;
}

// Squared distances along one line to the lower envelope of parabolas rooted at `in` (Felzenszwalb and Huttenlocher).
static void TransformLine(float* values, int count, int stride, std::vector<float>& in, std::vector<int>& roots,
                          std::vector<float>& bounds) {
    in.resize(count), roots.resize(count), bounds.resize(count + 1);
    for (int i = 0; i < count; i++) in[i] = values[i * stride];
    int last = 0;
    roots[0] = 0, bounds[0] = -1e20f, bounds[1] = 1e20f;
    for (int i = 1; i < count; i++) {
        auto meet = [&](int root) { return (in[i] - in[root] + float(i * i - root * root)) / (2 * (i - root)); };
        float at = meet(roots[last]);
        while (last > 0 && at <= bounds[last]) at = meet(roots[--last]);
        roots[++last] = i, bounds[last] = at, bounds[last + 1] = 1e20f;
    }
    for (int i = 0, k = 0; i < count; i++) {
        while (bounds[k + 1] < i) k++;
        values[i * stride] = in[roots[k]] + float((i - roots[k]) * (i - roots[k]));
    }
}

static void MeasureDistances(Sign& sign) {
    int width = sign.pixels.width + 2 * Sign::Margin, height = sign.pixels.height + 2 * Sign::Margin;
    std::vector<float> outside(size_t(width) * height, 1e9f), inside(outside.size(), 0);
    for (int y = 0; y < sign.pixels.height; y++)
        for (int x = 0; x < sign.pixels.width; x++) {
            size_t i = size_t(y + Sign::Margin) * width + x + Sign::Margin;
            float alpha = sign.pixels.At(x, y)[3] / 255.f;
            // A half covered pixel has the edge in its middle.
            float toEdge = 0.5f - alpha;
            outside[i] = alpha == 0 ? 1e9f : std::max(0.f, toEdge) * std::max(0.f, toEdge);
            inside[i] = alpha == 1 ? 1e9f : std::max(0.f, -toEdge) * std::max(0.f, -toEdge);
        }
    std::vector<float> in, bounds;
    std::vector<int> roots;
    for (auto* grid : {&outside, &inside}) {
        for (int x = 0; x < width; x++) TransformLine(&(*grid)[x], height, width, in, roots, bounds);
        for (int y = 0; y < height; y++) TransformLine(&(*grid)[size_t(y) * width], width, 1, in, roots, bounds);
    }
    sign.distance.resize(outside.size());
    for (size_t i = 0; i < outside.size(); i++) sign.distance[i] = std::sqrt(outside[i]) - std::sqrt(inside[i]);
}

std::shared_ptr<const Sign> EmojiFont::Load(const std::string& text) {
    auto& h = *mHandles;
    std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> buffer(hb_buffer_create(), hb_buffer_destroy);
    hb_buffer_add_utf8(buffer.get(), text.data(), int(text.size()), 0, int(text.size()));
    hb_buffer_guess_segment_properties(buffer.get());
    hb_shape(h.shaper, buffer.get(), nullptr, 0);
    unsigned count = 0;
    auto* glyphs = hb_buffer_get_glyph_infos(buffer.get(), &count);
    // Besides the sign there may be blanks: the font leaves a mark of the text style without a picture.
    std::shared_ptr<Sign> sign;
    for (unsigned i = 0; i < count; i++) {
        if (glyphs[i].codepoint == 0) return nullptr;
        if (FT_Load_Glyph(h.face, glyphs[i].codepoint, FT_LOAD_COLOR)) continue;
        const FT_Bitmap& bitmap = h.face->glyph->bitmap;
        if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0) continue;
        if (sign) return nullptr;
        sign = std::make_shared<Sign>();
        sign->pixels = Pixels(int(bitmap.width), int(bitmap.rows));
        double light = 0, weight = 0;
        for (int y = 0; y < sign->pixels.height; y++)
            for (int x = 0; x < sign->pixels.width; x++) {
                const uint8_t* from = bitmap.buffer + y * bitmap.pitch + x * 4;
                uint8_t* to = sign->pixels.At(x, y);
                // The font's colours are multiplied by their alpha.
                for (int k = 0; k < 3; k++) to[k] = from[3] ? uint8_t(std::min(255, from[2 - k] * 255 / from[3])) : 0;
                to[3] = from[3];
                light += from[2] * 0.3 + from[1] * 0.59 + from[0] * 0.11;
                weight += from[3];
            }
        sign->brightness = weight > 0 ? float(light / weight) : 0;
    }
    if (sign) MeasureDistances(*sign);
    return sign;
}
