/*
 * Finds the face for a character, measures it and draws its shape, keeping the results in maps.
 * Find and FindEmoji choose a Glyph, Kerning corrects the distance between two letters, and Shape
 * turns a Glyph into pixels. A blurred shape is made from the outlined one and that from the plain
 * one, each kept under its own key. Glyphs and kerning stay for the life of the font, while
 * ForgetOldShapes drops the shapes, so no reference from Shape may be held across it.
 */
#include "engine/draw/Font.h"

#include <ft2build.h>
#include <hb-ft.h>
#include <hb.h>

#include <cstdlib>
#include <filesystem>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

#include "engine/draw/Emoji.h"

namespace {

constexpr size_t shapeBytesLimit = 16 << 20;
constexpr int penSteps = 4;      // places between two pixels for which a glyph is drawn
constexpr float sixteenth = 16;  // sizes are told apart in sixteenths of a pixel

// Stands in for a face number, so that the key of an emoji's shape differs from that of a letter
// with the same index. It is no index into mFaces.
constexpr uint16_t emojiFace = 0xFFFF;
// For size 1. An emoji is a little lower than the line, and stands in its middle.
constexpr float emojiWidth = 1.2f, emojiMiddle = (Font::ascent - Font::descent) / 2;

std::vector<std::string> FoldersToSearch(const FontFiles& files) {
    std::vector<std::string> folders;
    const char* named = std::getenv("FONT_FOLDERS");
    // Empty entries are skipped: "a::b" gives "a" and "b".
    for (std::string_view rest = named ? named : ""; !rest.empty();) {
        size_t end = std::min(rest.find(':'), rest.size());
        if (end > 0) folders.emplace_back(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    folders.insert(folders.end(), files.folders.begin(), files.folders.end());
    return folders;
}

std::string FindFile(const std::string& name, const std::vector<std::string>& folders) {
    for (auto& folder : folders) {
        auto path = std::filesystem::path(folder) / name;
        std::error_code ignored;
        // With the error code, a folder that can't be read counts as one without the file instead
        // of throwing.
        if (std::filesystem::is_regular_file(path, ignored)) return path.string();
    }
    throw std::runtime_error(
        fmt::format("Font file {} is in none of these folders: {}", name, fmt::join(folders, ", ")));
}

GlyphShape FromBitmap(const FT_Bitmap& bitmap, int left, int top) {
    // FreeType counts the top upwards from the line, GlyphShape downwards.
    GlyphShape shape{left, -top, int(bitmap.width), int(bitmap.rows), {}};
    shape.coverage.resize(size_t(shape.width) * shape.height);
    for (int y = 0; y < shape.height; ++y) {
        // Rows of the bitmap lie `pitch` bytes apart, which may be more than its width, while
        // those of the coverage are packed.
        std::copy_n(bitmap.buffer + y * bitmap.pitch, shape.width, shape.coverage.data() + size_t(y) * shape.width);
    }
    return shape;
}

// Each pixel is the average of those of the picture that it covers.
GlyphShape FromEmoji(const Pixels& picture, float size) {
    int width = int(std::lround(size * emojiWidth));
    if (width <= 0 || picture.rgba.empty()) return {};
    int height = std::max(1, width * picture.height / picture.width);
    // At size 20 the width is 24, and a picture of 136 x 128 gets the height 22. Its top is then
    // -lround(7.5 + 11) = -19.
    GlyphShape shape{0, -int(std::lround(size * emojiMiddle + float(height) / 2)), width, height};
    for (int y = 0; y < height; ++y) {
        // Takes at least one row of the picture, even where it is enlarged and several rows of the
        // shape fall on the same one.
        int top = y * picture.height / height, bottom = std::max(top + 1, (y + 1) * picture.height / height);
        for (int x = 0; x < width; ++x) {
            int left = x * picture.width / width, right = std::max(left + 1, (x + 1) * picture.width / width);
            int count = (right - left) * (bottom - top), alpha = 0, sums[3] = {};
            for (int i = 0; i < count; ++i) {
                const uint8_t* pixel = picture.At(left + i % (right - left), top + i / (right - left));
                // Weighted by alpha, so that transparent pixels don't tint the edge: an opaque red
                // pixel beside a transparent one stays pure red, with a coverage of 127.
                for (int c = 0; c < 3; ++c) sums[c] += pixel[c] * pixel[3];
                alpha += pixel[3];
            }
            for (int sum : sums) shape.colors.push_back(uint8_t(alpha ? sum / alpha : 0));
            shape.coverage.push_back(uint8_t(alpha / count));
        }
    }
    return shape;
}

// Copies the coverage into the middle of a larger, empty shape and moves the corner so that the
// glyph stays in place. Colours are left behind: an outlined or blurred emoji is a silhouette.
GlyphShape WithMargin(const GlyphShape& shape, int margin) {
    if (shape.coverage.empty()) return shape;
    GlyphShape wider{shape.left - margin, shape.top - margin, shape.width + 2 * margin, shape.height + 2 * margin, {}};
    wider.coverage.resize(size_t(wider.width) * wider.height);
    for (int y = 0; y < shape.height; ++y) {
        std::copy_n(&shape.coverage[size_t(y) * shape.width], shape.width,
                    &wider.coverage[size_t(y + margin) * wider.width + margin]);
    }
    return wider;
}

// Every covered pixel reaches `outline` pixels further than its own cover says. This follows the true outline to a small
// part of a pixel and takes a fraction of the time of drawing that.
GlyphShape Grown(const GlyphShape& shape, float outline) {
    // Lays copies of the shape over each other, one for each offset within the margin, and keeps
    // the strongest cover per pixel. Copies nearer than the outline are strengthened, those beyond
    // it weakened.
    int margin = int(std::ceil(outline));
    GlyphShape grown = WithMargin(shape, margin);
    const int width = shape.width, height = shape.height;  // apart from the bytes that are written below
    for (int dy = -margin; dy <= margin; ++dy) {
        for (int dx = -margin; dx <= margin; ++dx) {
            // With an outline of 1.5, a copy shifted by 1 pixel gets +128 and one shifted by 2
            // gets -128, so a full pixel still covers its second neighbour with 127.
            int reach = int(std::lround(255 * (outline - std::hypot(float(dx), float(dy)))));
            if (reach <= -255) continue;
            // In bytes throughout, which the compiler turns into steps of many pixels.
            auto more = uint8_t(std::clamp(reach, 0, 255)), less = uint8_t(std::max(-reach, 0));
            for (int y = 0; y < height; ++y) {
                const uint8_t* from = &shape.coverage[size_t(y) * width];
                uint8_t* to = &grown.coverage[size_t(y + margin + dy) * grown.width + margin + dx];
                for (int x = 0; x < width; ++x) {
                    // The sum may wrap, which shows in its being smaller than what was added: 200
                    // + 100 becomes 44, and is taken as 255.
                    auto sum = uint8_t(from[x] + more);
                    auto cover = uint8_t((sum < more ? 255 : sum) - less);
                    // The test keeps the subtraction from wrapping below 0, and keeps uncovered
                    // pixels from spreading.
                    to[x] = std::max(to[x], from[x] > less ? cover : uint8_t(0));
                }
            }
        }
    }
    return grown;
}

// Smears a row or column of `count` values that lie `step` apart with the weights.
void Smear(uint8_t* values, int count, int step, std::span<const float> weights, std::vector<float>& line) {
    int radius = int(weights.size()) - 1;
    // The zeros at both ends spare the sums a test for the edge. The copy is needed because
    // results overwrite the values that later sums still read.
    line.assign(count + 2 * radius, 0);
    for (int i = 0; i < count; ++i) line[i + radius] = values[i * step];
    for (int i = 0; i < count; ++i) {
        float sum = line[i + radius] * weights[0];
        for (int k = 1; k <= radius; ++k) sum += (line[i + radius - k] + line[i + radius + k]) * weights[k];
        values[i * step] = uint8_t(sum + 0.5f);
    }
}

GlyphShape Blurred(const GlyphShape& sharp, float blur) {
    // The blur must be above 0, as it divides below. Shape ensures that by coming here only when
    // the rounded blur isn't 0.
    int radius = int(std::ceil(blur));
    std::vector<float> weights(radius + 1);
    float total = 0;
    for (int k = 0; k <= radius; ++k) {
        float distance = float(k) / blur;
        // A bell curve that has fallen to about 0.135 of its peak at the distance `blur`.
        weights[k] = std::exp(-2 * distance * distance);
        // All weights but the middle one are used on both sides. Divided by this total they add up
        // to 1, so the inside of a large solid area keeps its full cover.
        total += weights[k] * (k ? 2 : 1);
    }
    for (float& weight : weights) weight /= total;

    GlyphShape soft = WithMargin(sharp, radius);
    std::vector<float> line;
    // Rows first, then columns of the result: for a bell curve this equals a blur in both
    // directions at once, at far less cost.
    for (int y = 0; y < soft.height; ++y) Smear(&soft.coverage[size_t(y) * soft.width], soft.width, 1, weights, line);
    for (int x = 0; x < soft.width; ++x) Smear(&soft.coverage[x], soft.height, soft.width, weights, line);
    return soft;
}

}  // namespace

class Font::Library {
public:
    Library() {
        if (FT_Init_FreeType(&library)) throw std::runtime_error("The font library doesn't start");
    }
    ~Library() { FT_Done_FreeType(library); }

    FT_Library library = nullptr;
};

class Font::Face {
public:
    Face(Library& library, const std::string& path, HanStyle han) : mLibrary(library) {
        // The first face must be open to learn how many the file holds.
        Open(path, 0);
        // A collection holds one face for each way of writing the shared characters, told apart by the family's name.
        std::string_view suffix = han == HanStyle::korean ? " KR" : " SC";
        auto fits = [&] { return std::string_view(mFace->family_name ? mFace->family_name : "").ends_with(suffix); };
        for (FT_Long i = 1, count = mFace->num_faces; i < count && !fits(); ++i) Open(path, i);
        // A file without a fitting name, such as one with a single face, is used by its first
        // face.
        if (!fits()) Open(path, 0);
        hb_face_t* tables = hb_ft_face_create_referenced(mFace);
        // Made from the font's tables, not from the sized face, so its advances are in font units
        // whatever size Draw sets.
        mShaper = hb_font_create(tables);
        hb_face_destroy(tables);
    }
    ~Face() {
        hb_font_destroy(mShaper);
        FT_Done_Face(mFace);
    }
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    uint32_t IndexOf(char32_t character) const { return FT_Get_Char_Index(mFace, character); }

    float Advance(uint32_t index) const {
        FT_Fixed advance = 0;
        // Unscaled advances are in font units: 500 in a font of 1000 units per em gives 0.5.
        FT_Get_Advance(mFace, index, FT_LOAD_NO_SCALE, &advance);
        return float(advance) / float(mFace->units_per_EM);
    }

    // The width of two characters side by side, as the font's own rules place them.
    float PairAdvance(char32_t left, char32_t right) const {
        hb_buffer_t* buffer = hb_buffer_create();
        uint32_t pair[] = {left, right};
        hb_buffer_add_utf32(buffer, pair, 2, 0, 2);
        hb_buffer_guess_segment_properties(buffer);
        // A ligature would give the width of a joined glyph, while Kerning compares the result
        // with the advances of two separate ones.
        hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END};
        hb_shape(mShaper, buffer, &noLigatures, 1);
        unsigned count = 0;
        hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
        float advance = 0;
        for (unsigned i = 0; i < count; ++i) advance += float(positions[i].x_advance);
        hb_buffer_destroy(buffer);
        return advance / float(mFace->units_per_EM);
    }

    GlyphShape Draw(uint32_t index, float size, float penFraction) {
        // FreeType takes sizes in 1/64 point, and at 72 dots per inch a point is a pixel: 12.5
        // becomes 800.
        auto scaled = FT_F26Dot6(std::lround(size * 64));
        if (scaled <= 0) return {};
        if (scaled != mSize) FT_Set_Char_Size(mFace, mSize = scaled, scaled, 72, 72);
        // Light hinting sharpens horizontal strokes and leaves widths alone, so that lines break alike at every scale.
        if (FT_Load_Glyph(mFace, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT)) return {};
        FT_GlyphSlot slot = mFace->glyph;
        // A space has no outline and gives an empty shape.
        if (slot->format != FT_GLYPH_FORMAT_OUTLINE || slot->outline.n_points == 0) return {};
        // Moved after hinting and before rendering, so the shift shows in the cover of the edges:
        // 0.25 moves the outline by 16/64 of a pixel.
        FT_Outline_Translate(&slot->outline, FT_Pos(std::lround(penFraction * 64)), 0);
        if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return {};
        return FromBitmap(slot->bitmap, slot->bitmap_left, slot->bitmap_top);
    }

private:
    void Open(const std::string& path, FT_Long index) {
        // Closes the previous face first, since FT_New_Face overwrites the pointer.
        if (mFace) FT_Done_Face(std::exchange(mFace, nullptr));
        if (FT_New_Face(mLibrary.library, path.c_str(), index, &mFace)) {
            throw std::runtime_error(fmt::format("{} is no font", path));
        }
    }

    Library& mLibrary;
    FT_Face mFace = nullptr;
    FT_F26Dot6 mSize = 0;
    hb_font_t* mShaper = nullptr;
};

Font::Font(HanStyle han, const FontFiles& files) : mLibrary(std::make_unique<Library>()) {
    auto folders = FoldersToSearch(files);
    for (bool bold : {false, true}) {
        for (auto& name : bold ? files.bold : files.regular) {
            mFaces[bold].push_back(std::make_unique<Face>(*mLibrary, FindFile(name, folders), han));
        }
        // Find falls back on the first face and HasGlyph starts with it, so neither list may be
        // empty.
        if (mFaces[bold].empty()) throw std::runtime_error("A font needs a regular and a bold face");
    }
    mEmoji = std::make_unique<EmojiFace>(FindFile(files.emoji, folders));
}

Font::~Font() = default;

bool Font::HasGlyph(char32_t character, bool withFallbacks) const {
    // Asks the regular faces alone; the bold ones may hold other characters.
    auto& faces = mFaces[false];
    auto end = withFallbacks ? faces.end() : faces.begin() + 1;
    return std::any_of(faces.begin(), end, [&](auto& face) { return face->IndexOf(character) != 0; });
}

// Searches the faces once per character and weight. If none has it, face 0 and index 0 remain, the
// font's sign for a missing glyph. The reference outlasts later calls, because growing the map
// doesn't move its elements and none are erased.
const Font::Glyph& Font::Find(char32_t character, bool bold) {
    auto [found, isNew] = mGlyphs[bold].try_emplace(character);
    Glyph& glyph = found->second;
    if (!isNew) return glyph;
    glyph.bold = bold;
    auto& faces = mFaces[bold];
    for (size_t i = 0; i < faces.size() && glyph.index == 0; ++i) {
        glyph.index = uint16_t(faces[i]->IndexOf(character));
        if (glyph.index) glyph.face = uint16_t(i);
    }
    glyph.advance = faces[glyph.face]->Advance(glyph.index);
    return glyph;
}

std::optional<Font::Glyph> Font::FindEmoji(std::u32string_view sign) {
    // What the faces of letters have too is coloured only when its writer asks for that.
    constexpr char32_t asText = 0xFE0E, firstPictograph = 0x1F300;
    // The sign must not be empty. U+2764 alone stays a letter if a regular face has it; followed
    // by U+FE0F it is looked up as an emoji.
    bool prefersLetter = sign.size() == 1 ? sign[0] < firstPictograph : sign[1] == asText;
    if (prefersLetter && Find(sign[0], false).index != 0) return {};
    uint16_t index = mEmoji->IndexOf(sign);
    if (index == 0) return {};
    // `bold` stays false, so regular and bold text share one picture.
    return Glyph{.face = emojiFace, .index = index, .emoji = true, .advance = emojiWidth};
}

float Font::Kerning(char32_t left, char32_t right, bool bold) {
    // Characters of one width each, as Korean and Chinese have, stand on a grid.
    constexpr char32_t firstWithoutKerning = 0x1100;
    if (left >= firstWithoutKerning || right >= firstWithoutKerning) return 0;
    // Both characters and the weight fit side by side into one key. The new entry starts at 0,
    // which is therefore also what is remembered for pairs without kerning.
    auto [found, isNew] = mKerning.try_emplace(uint64_t(left) << 32 | right << 1 | uint64_t(bold));
    if (!isNew) return found->second;
    Glyph first = Find(left, bold), second = Find(right, bold);
    // Glyphs of different faces have no common rules to ask.
    if (first.face != second.face || !first.index || !second.index) return 0;
    // Advances of 0.6 and 0.5 and a pair width of 1.05 give -0.05.
    return found->second = mFaces[bold][first.face]->PairAdvance(left, right) - first.advance - second.advance;
}

const GlyphShape& Font::Shape(const Glyph& glyph, const ShapeStyle& style) {
    // Rounded to the steps of the key, and drawn below from the key's values, so that a kept shape
    // doesn't depend on which request came first: 12.03 and 12 share one.
    auto steps = [](float pixels) { return uint16_t(std::clamp(std::lround(pixels * sixteenth), 0l, 65535l)); };
    // Rounds down to a quarter of a pixel: 0.6 is drawn at 0.5.
    auto fraction = uint8_t(glyph.emoji ? 0 : std::clamp(int(style.penFraction * penSteps), 0, penSteps - 1));
    ShapeKey key{glyph.face, glyph.index,          steps(style.size), uint8_t(glyph.bold),
                 fraction,   steps(style.outline), steps(style.blur)};
    auto found = mShapes.find(key);
    if (found != mShapes.end()) return found->second;

    GlyphShape shape;
    // Peels off one effect per call, blur before outline, so texts that differ in blur alone share
    // the outlined shape. The inner call may add to the map, so the result is put in after it
    // returns.
    if (key.blur > 0) {
        ShapeStyle sharp = style;
        sharp.blur = 0;
        shape = Blurred(Shape(glyph, sharp), key.blur / sixteenth);
    } else if (key.outline > 0) {
        ShapeStyle thin = style;
        thin.outline = 0;
        shape = Grown(Shape(glyph, thin), key.outline / sixteenth);
    } else if (glyph.emoji) {
        shape = FromEmoji(mEmoji->Picture(glyph.index), key.size / sixteenth);
    } else {
        shape = mFaces[glyph.bold][glyph.face]->Draw(glyph.index, key.size / sixteenth, float(fraction) / penSteps);
    }
    // Counts this stage alone, as inner calls have added their own.
    mShapeBytes += sizeof(GlyphShape) + shape.coverage.size() + shape.colors.size();
    return mShapes.emplace(key, std::move(shape)).first->second;
}

void Font::ForgetOldShapes() {
    // Between calls the cache may grow past the limit. Once there, all shapes go, not just the
    // oldest.
    if (mShapeBytes < shapeBytesLimit) return;
    mShapes.clear();
    mShapeBytes = 0;
}

size_t Font::ShapeKeyHash::operator()(const ShapeKey& key) const {
    // The hash reads the key's raw bytes. Padding between fields could differ in equal keys and
    // make them miss each other, so a new field must leave no gaps.
    static_assert(std::has_unique_object_representations_v<ShapeKey>);
    return std::hash<std::string_view>{}({reinterpret_cast<const char*>(&key), sizeof key});
}
