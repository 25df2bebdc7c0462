/*
 * Turns a laid-out text into pictures and draws them. Set makes a new layout when something
 * differs and drops the old parts; Draw splits the lines into parts, skips those out of sight and
 * has MakePicture render a part that has no usable picture. MakePicture collects the font's shapes
 * in three layers and merges them, letters in front, then outlines, then shadows. The layout
 * counts y up from the box's lower left corner, the pictures count whole pixels with y down. All
 * text pictures share one list and one count of pixels, which decide whose pixels are given up.
 */
#include "engine/draw/TextBlock.h"

#include <list>

#include <climits>
#include <cstring>

#include "engine/draw/Painter.h"
#include "engine/draw/Renderer.h"

namespace {

constexpr float partHeight = 512;      // pixels
constexpr int longestPicture = 16384;  // no graphics card takes more

// The whole pixel below. Places far off the screen stay numbers that can be added.
int Pixel(float place) {
    // A plain cast would round towards zero and take -0.5 to 0; floor takes it to -1, so letters
    // left of the origin aren't shifted.
    return int(std::floor(std::clamp(place, -1e8f, 1e8f)));
}

uint8_t Byte(float part) {
    // Rounds to the nearest step: 0.5 gives 127.5 + 0.5 = 128, and 1 gives 255.
    return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f);
}

// Points to the shape without owning it, so the shape must last until the layers are merged.
struct PlacedShape {
    const GlyphShape* shape;
    int x, y;  // upper left corner, y down
    Color color;
};

// The pixels from the upper left to the lower right corner, y down.
struct Area {
    // Starts inside out, so the first shape sets all four edges and an area without shapes counts
    // as empty.
    int left = INT_MAX, top = INT_MAX, right = INT_MIN, bottom = INT_MIN;

    void Include(const PlacedShape& placed) {
        // A shape without pixels, such as a blank, must not widen the picture.
        if (placed.shape->coverage.empty()) return;
        left = std::min(left, placed.x), right = std::max(right, placed.x + placed.shape->width);
        top = std::min(top, placed.y), bottom = std::max(bottom, placed.y + placed.shape->height);
    }
    bool IsEmpty() const { return left >= right || top >= bottom; }
};

// Calls with the index of each pixel of the picture that the shape covers, and how much.
template <class Do>
void ForEachPixel(const PlacedShape& placed, const Area& area, Do&& visit) {
    const int width = placed.shape->width, height = placed.shape->height, stride = area.right - area.left;
    const uint8_t* coverage = placed.shape->coverage.data();
    for (int y = 0; y < height; ++y) {
        // In an area 50 wide that begins at (10, 20), a shape at (13, 22) starts at index 2 * 50 +
        // 3 = 103. There is no check of the bounds, so the area must have included the shape.
        size_t row = size_t(placed.y - area.top + y) * stride + (placed.x - area.left);
        for (int x = 0; x < width; ++x, ++coverage) {
            if (*coverage) visit(row + x, *coverage, y * width + x);
        }
    }
}

// All letters of one layer as how much they cover together. `join` says what happens where two of them meet.
std::vector<uint8_t> MaskOf(const std::vector<PlacedShape>& shapes, const Area& area, auto&& join) {
    std::vector<uint8_t> mask(size_t(area.right - area.left) * (area.bottom - area.top));
    for (auto& placed : shapes) {
        // The letter's own alpha weakens its outline and shadow as well; the alpha of the layer's
        // colour comes in later, in PutBehind.
        int alpha = Byte(placed.color.a);
        ForEachPixel(placed, area, [&](size_t i, int covered, int) { mask[i] = join(mask[i], covered * alpha / 255); });
    }
    return mask;
}

// Puts one colour under what the picture shows already. Without a branch, so that the compiler takes many pixels at once.
void PutBehind(Pixels& picture, const std::vector<uint8_t>& mask, Color color) {
    const float under[] = {float(Byte(color.r)), float(Byte(color.g)), float(Byte(color.b))};
    // Coverage and alpha both run to 255, so dividing by 255 twice makes their product a part from
    // 0 to 1.
    const float opacity = float(Byte(color.a)) / (255 * 255);
    uint8_t* at = picture.rgba.data();
    for (uint8_t covered : mask) {
        int32_t pixel;
        std::memcpy(&pixel, at, sizeof pixel);
        // The lower colour gets only the opacity that the front leaves free: with front 55 and
        // full coverage behind is 200, its share of the colour 200 / 255, and the new alpha 255.
        // The mask covers the same area as the picture, one byte for each pixel. The & 255 removes
        // the sign bits that the shift brings in when alpha is 128 or more.
        float front = float(pixel >> 24 & 255), behind = float(covered) * opacity * (255 - front);
        // The tiny term avoids 0 / 0 where neither layer shows anything.
        float share = behind / (front + behind + 1e-6f);
        auto channel = [&](int c) {
            float own = float(pixel >> 8 * c & 255);
            return int32_t(own + (under[c] - own) * share + 0.5f) << 8 * c;
        };
        pixel = channel(0) | channel(1) | channel(2) | int32_t(front + behind + 0.5f) << 24;
        std::memcpy(at, &pixel, sizeof pixel);
        at += sizeof pixel;
    }
}

void PutLetters(Pixels& picture, const std::vector<PlacedShape>& letters, const Area& area) {
    for (auto& placed : letters) {
        const Color& color = placed.color;
        uint8_t rgb[] = {Byte(color.r), Byte(color.g), Byte(color.b)};
        int alpha = Byte(color.a);
        const auto& own = placed.shape->colors;
        ForEachPixel(placed, area, [&](size_t i, int covered, int inShape) {
            uint8_t* pixel = &picture.rgba[i * 4];
            int front = covered * alpha / 255;
            // Where letters overlap, the more opaque one wins the pixel and nothing is mixed: 120
            // over 200 leaves 200. This counts on a picture that starts out transparent.
            if (front <= pixel[3]) return;
            // A shape with colours of its own, three bytes a pixel, ignores the text colour but
            // still fades with its alpha.
            std::copy_n(own.empty() ? rgb : &own[inShape * 3], 3, pixel);
            pixel[3] = uint8_t(front);
        });
    }
}

// All that a picture is made of, from front to back.
struct Layers {
    std::vector<PlacedShape> letters, outlines, shadows;
    Area area;

    void Add(std::vector<PlacedShape>& layer, const GlyphShape& shape, int x, int y, Color color) {
        // The shape's own offset leads from the pen on the baseline to its upper left corner.
        layer.push_back({&shape, x + shape.left, y + shape.top, color});
        area.Include(layer.back());
    }

    Pixels Merge(const TextStyle& style) const {
        Pixels picture(area.right - area.left, area.bottom - area.top);
        // Letters come first because PutLetters compares with the alpha already in the picture; an
        // outline put there earlier would push them out.
        PutLetters(picture, letters, area);
        // Touching outlines don't add up: 100 and 100 stay 100.
        auto larger = [](int a, int b) { return uint8_t(std::max(a, b)); };
        // Shadows that overlap grow denser, as two veils would: 128 and 128 give 256 - 64 = 192.
        auto together = [](int a, int b) { return uint8_t(a + b - a * b / 255); };
        if (!outlines.empty()) PutBehind(picture, MaskOf(outlines, area, larger), style.outlineColor);
        if (!shadows.empty()) PutBehind(picture, MaskOf(shadows, area, together), style.shadowColor);
        return picture;
    }
};

// The picture of a text. Closed screens keep their texts, so the pictures of all texts share a limit: when a new one
// exceeds it, those that were drawn longest ago lose their pixels. ToDraw then gives null, and the text is painted anew.
class TextPicture : public Texture {
public:
    // Makes room before it enters the list. A screen of 1920 by 1080 allows 4147200 pixels, and a
    // small one at least 2097152. A picture larger than the whole limit empties the list and is
    // kept all the same.
    TextPicture(Renderer& renderer, const Pixels& pixels)
        : mTexture(renderer.CreateTexture(pixels)), mWidth(pixels.width), mHeight(pixels.height) {
        // Texts cover only a part of the screen, so this is several times what it shows at once.
        const size_t limit = std::max(size_t(renderer.Size().x * renderer.Size().y) * 2, size_t(1) << 21);
        while (mAllPixels + PixelCount() > limit && !Held().empty()) Held().back()->Forget();
        mAllPixels += PixelCount();
        // The place in the list stays valid while others come and go, so moving or removing this
        // picture needs no search.
        mPlace = Held().insert(Held().begin(), this);
    }
    ~TextPicture() override { Forget(); }

    int Width() const override { return mWidth; }
    int Height() const override { return mHeight; }
    void Update(int, int, const Pixels&) override { throw std::logic_error("a text's picture can't be changed"); }
    const Texture* ToDraw() const override {
        // Moves the picture to the front, which makes asking for it count as drawing it. Splicing
        // keeps mPlace valid.
        if (mTexture) Held().splice(Held().begin(), Held(), mPlace);
        return mTexture.get();
    }

private:
    // Those that have their pixels, the one drawn last first. Never destroyed: texts may outlive every static object.
    static std::list<TextPicture*>& Held() {
        static auto* held = new std::list<TextPicture*>;
        return *held;
    }
    size_t PixelCount() const { return size_t(mWidth) * size_t(mHeight); }
    void Forget() {
        // Without a texture the picture is no longer in the list. The destructor of one that was
        // already forgotten must not erase its place a second time.
        if (!mTexture) return;
        mTexture = nullptr;
        mAllPixels -= PixelCount();
        Held().erase(mPlace);
    }

    // The sum of PixelCount over the pictures in Held, so both must change together.
    static inline size_t mAllPixels = 0;
    std::shared_ptr<Texture> mTexture;
    int mWidth, mHeight;
    std::list<TextPicture*>::iterator mPlace;
};

}  // namespace

TextBlock::TextBlock(std::shared_ptr<Font> font) : mFont(std::move(font)) {}
TextBlock::~TextBlock() = default;
TextBlock::TextBlock(TextBlock&&) noexcept = default;
TextBlock& TextBlock::operator=(TextBlock&&) noexcept = default;

void TextBlock::Set(std::string_view text, const TextStyle& style, const TextFlow& flow, Vec2 box, bool asWritten) {
    if (text == mWritten && style == mStyle && flow == mFlow && box == mBox && asWritten == mAsWritten) return;
    mWritten = text;
    mStyle = style;
    mFlow = flow;
    mBox = box;
    mAsWritten = asWritten;
    RichText read = asWritten ? RichText::AsWritten(text, style.letters) : RichText::WithTags(text, style.letters);
    mLayout = TextLayout(*mFont, std::move(read), flow, box);
    // Releases the old pictures; the next Draw splits the new lines.
    mParts.clear();
}

void TextBlock::Draw(Renderer& renderer, const Affine& place, Color tint, float pixelsPerUnit, Effects effects) {
    if (mLayout.Characters().empty() || tint.a <= 0) return;
    // A new scale needs new pictures, as letters are rendered for their exact size in pixels. A
    // change of `place` alone doesn't lead here.
    if (mParts.empty() || pixelsPerUnit != mPixelsPerUnit) {
        mPixelsPerUnit = pixelsPerUnit;
        SplitIntoParts();
    }
    Painter painter(renderer, place);
    painter.tint = tint, painter.grey = effects.grey, painter.additive = effects.additive;
    for (Part& part : mParts) {
        if (!IsInSight(part, place, renderer.Size())) continue;
        // Renders a part that was never drawn or whose pixels were forgotten. One that was drawn
        // and has no texture holds nothing but blanks or sprites and isn't tried again.
        if (!part.drawn || (part.texture && !part.texture->ToDraw())) MakePicture(renderer, part);
        // Sprites come before the letters' picture and so lie behind it.
        if (!mLayout.Text().pictures.empty()) DrawSprites(painter, part);
        if (!part.texture) continue;
        float width = float(part.texture->Width()), height = float(part.texture->Height());
        // Back from pixels to the units of the box: a picture 300 pixels wide at 2 pixels per unit
        // is 150 units wide.
        Vec2 size = Vec2{width, height} / pixelsPerUnit, corner = part.corner / pixelsPerUnit;
        Affine quad = place * Affine{size.x, 0, 0, size.y, corner.x, corner.y};
        // Passes the renderer's own texture, not the wrapper, because a renderer may cast it to
        // its own type.
        renderer.Draw(*part.texture->ToDraw(), {0, 0, width, height}, quad, tint, effects);
    }
}

void TextBlock::DrawSprites(const Painter& painter, const Part& part) const {
    const RichText& text = mLayout.Text();
    for (auto& line : std::span(mLayout.Lines()).subspan(part.firstLine, part.endLine - part.firstLine)) {
        for (uint32_t i = line.begin; i < line.end; ++i) {
            const TextFormat& format = text.FormatOf(i);
            if (format.picture < 0) continue;
            // Only the alpha of the text colour is passed on, so a sprite in red text keeps its
            // own colours.
            painter.DrawOver(*text.pictures[format.picture], mLayout.PictureArea(line, i), {},
                             {1, 1, 1, format.color.a});
        }
    }
}

void TextBlock::SplitIntoParts() {
    mParts.clear();
    const auto& lines = mLayout.Lines();
    float top = 0;
    for (uint32_t i = 0; i < lines.size(); ++i) {
        if (mParts.empty() || (top - lines[i].baseline) * mPixelsPerUnit > partHeight) {
            mParts.push_back({i, i});
            top = lines[i].baseline + lines[i].ascent;
        }
        mParts.back().endLine = i + 1;
    }
}

bool TextBlock::IsInSight(const Part& part, const Affine& place, Vec2 screen) const {
    const auto& lines = mLayout.Lines();
    // Letters may reach beyond their line, and outline and shadow reach further, so the part is
    // taken as larger than its lines.
    float margin = lines[part.firstLine].ascent + mStyle.outline + mStyle.shadowBlur + mStyle.shadowOffset.Length();
    float left = TextLayout::unbounded, right = -left;
    for (uint32_t i = part.firstLine; i < part.endLine; ++i) {
        left = std::min(left, lines[i].left - margin);
        right = std::max(right, lines[i].left + lines[i].width + margin);
    }
    float top = lines[part.firstLine].baseline + lines[part.firstLine].ascent + margin;
    float bottom = lines[part.endLine - 1].baseline - lines[part.endLine - 1].descent - margin;
    // `place` may turn the text, so all four corners are moved and the upright rectangle around
    // them is tested. A turned part close to a corner of the screen can pass without being
    // visible.
    Vec2 corners[] = {place * Vec2{left, top}, place * Vec2{right, top}, place * Vec2{left, bottom},
                      place * Vec2{right, bottom}};
    auto [minX, maxX] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    auto [minY, maxY] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return maxX >= 0 && maxY >= 0 && minX <= screen.x && minY <= screen.y;
}

void TextBlock::MakePicture(Renderer& renderer, Part& part) {
    // Set before anything can end the method early, so a part that yields no picture isn't
    // rendered again in each frame.
    part.drawn = true;
    part.texture = nullptr;
    // Has to come before the first shape is fetched, as the layers hold pointers to shapes until
    // the merge.
    mFont->ForgetOldShapes();
    Layers layers;
    const auto& lines = mLayout.Lines();
    const float scale = mLayout.Scale() * mPixelsPerUnit;
    for (uint32_t l = part.firstLine; l < part.endLine; ++l) {
        // Rounds the baseline to a whole pixel and turns it to y down: 20.3 becomes -20. All
        // letters of a line thus share one row.
        int y = -Pixel(lines[l].baseline * mPixelsPerUnit + 0.5f);
        for (uint32_t i = lines[l].begin; i < lines[l].end; ++i) {
            const TextLayout::Character& c = mLayout.Characters()[i];
            const TextFormat& format = mLayout.Text().formats[c.format];
            // Characters without width have nothing to show, and pictures are left to DrawSprites.
            if (c.advance <= 0 || format.color.a <= 0 || format.picture >= 0) continue;

            float pen = c.x * mPixelsPerUnit;
            int x = Pixel(pen);
            // The rest of the pen's place goes into the shape: at 12.25 the letter stands at 12
            // and is rendered 0.25 further right, which keeps the spacing even.
            Font::ShapeStyle look{format.size * scale, pen - float(x)};
            layers.Add(layers.letters, mFont->Shape(c.glyph, look), x, y, format.color);

            // Pixels of this letter for each unit of the style: a letter of 48 pixels in a style
            // of size 24 gives 2, and an outline of 3 becomes 6 pixels wide.
            float grown = look.size / mStyle.letters.size;
            if (mStyle.outline > 0) {
                look.outline = mStyle.outline * grown;
                layers.Add(layers.outlines, mFont->Shape(c.glyph, look), x, y, format.color);
            }
            if (mStyle.shadowColor.a > 0) {
                // `look` still carries the outline set above, so the shadow is that of the
                // outlined letter.
                look.blur = mStyle.shadowBlur * grown;
                int moveX = Pixel(mStyle.shadowOffset.x * grown + 0.5f);
                int moveY = Pixel(mStyle.shadowOffset.y * grown + 0.5f);
                // The offset counts y up and the picture y down, hence the minus: an offset of -2
                // moves the shadow 2 rows down.
                layers.Add(layers.shadows, mFont->Shape(c.glyph, look), x + moveX, y - moveY, format.color);
            }
        }
    }
    Area& area = layers.area;
    if (area.IsEmpty()) return;
    // A clear border keeps the edges soft while an animation stretches the picture.
    --area.left, --area.top, ++area.right, ++area.bottom;
    // Checked before the merge, which would reserve memory for the whole picture.
    if (area.right - area.left > longestPicture || area.bottom - area.top > longestPicture)
        throw std::length_error("a text is too large to be drawn");
    part.texture = std::make_shared<TextPicture>(renderer, layers.Merge(mStyle));
    // The lower left corner with y up again: a bottom edge 5 rows below the origin becomes -5.
    part.corner = {float(area.left), -float(area.bottom)};
}
