#include "engine/draw/SoftwareRenderer.h"

#include <cassert>
#include <cstring>

#include "engine/draw/Reductions.h"

namespace {

// Two pixels side by side, 16 bits for each of their channels: the compiler turns each line below into one or two
// instructions of any processor.
using Pair = uint16_t __attribute__((vector_size(16)));
using SignedPair = int16_t __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(16)));
using Halves = uint64_t __attribute__((vector_size(16)));

Pair Load(const uint32_t* pixels) {
    uint64_t both;
    std::memcpy(&both, pixels, 8);
    return Pair(__builtin_shufflevector(Bytes(Halves{both, 0}), Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6,
                                        22, 7, 23));
}

void Store(uint32_t* pixels, Pair pair, int count) {
    auto bytes = __builtin_convertvector(pair, uint8_t __attribute__((vector_size(8))));
    std::memcpy(pixels, &bytes, count > 1 ? 8 : 4);
}

Pair Alphas(Pair pair) {
    return __builtin_shufflevector(pair, pair, 3, 3, 3, 3, 7, 7, 7, 7);
}

Pair Both(uint16_t first, uint16_t second) {
    return Pair{first, first, first, first, second, second, second, second};
}

// What tint and flash make of a colour: a multiple of itself and a share of white as strong as its alpha. 256 is one.
struct Mix {
    Pair scale, white;
    bool isPlain;

    Mix(Color tint, float flash) {
        // Written so that a broken number becomes 0.
        auto unit = [](float value) { return value > 0 ? std::min(value, 1.f) : 0.f; };
        int alpha = int(std::lround(unit(tint.a) * 256));
        int light = int(std::lround(unit(flash) * alpha));
        // Rounded so that no colour can exceed its alpha: blending would overflow.
        auto channel = [&](float value) { return uint16_t(std::lround(unit(value) * (alpha - light))); };
        uint16_t r = channel(tint.r), g = channel(tint.g), b = channel(tint.b), a = uint16_t(alpha),
                 w = uint16_t(light);
        scale = Pair{r, g, b, a, r, g, b, a};
        white = Pair{w, w, w, 0, w, w, w, 0};
        isPlain = alpha == 256 && light == 0 && r == 256 && g == 256 && b == 256;
    }
    Pair operator()(Pair color) const { return (color * scale + Alphas(color) * white) >> 8; }
};

// The whole pixel is covered.
struct Whole {
    Pair operator()(Pair color) { return color; }
};

// Fades the pixels that a softened edge of the unit square cuts.
struct Edge {
    using Floats = float __attribute__((vector_size(16)));
    // Places in the square of two pixels side by side, and the square's size in pixels.
    Floats places, steps, sizes;

    Edge(Vec2 start, Vec2 step, Vec2 size)
        : places{start.x, start.y, start.x + step.x, start.y + step.y},
          steps{2 * step.x, 2 * step.y, 2 * step.x, 2 * step.y},
          sizes{size.x, size.y, size.x, size.y} {}

    Pair operator()(Pair color) {
        Floats low = places * sizes + 0.5f, high = sizes + 1 - low;
        low = low < 1 ? low : Floats{} + 1, high = high < 1 ? high : Floats{} + 1;
        Floats covered = low + high - 1;
        covered = covered > 0 ? covered : Floats{};
        places += steps;
        return color * Both(uint16_t(covered[0] * covered[1] * 256), uint16_t(covered[2] * covered[3] * 256)) >> 8;
    }
};

// Lays pixels over those of a row. `steps` gives them in pairs, and maybe one too many. Always part of its caller:
// handing the steps over through memory would take longer than the few pixels of most rows.
template <bool mixed, class Steps, class Cover>
[[gnu::always_inline]] inline void Blend(uint32_t* row, int count, Steps steps, const Mix& mix, Cover cover) {
    for (int i = 0; i < count; i += 2) {
        Pair color = steps.Next();
        if constexpr (mixed) color = mix(color);
        color = cover(color);
        Pair behind = Load(row + i) * (255 - Alphas(color)) + 128;
        Store(row + i, color + ((behind + (behind >> 8)) >> 8), count - i);
    }
}
template <class Steps>
[[gnu::always_inline]] inline void Blend(uint32_t* row, int count, Steps steps, const Mix& mix) {
    if (mix.isPlain)
        Blend<false>(row, count, steps, mix, Whole{});
    else
        Blend<true>(row, count, steps, mix, Whole{});
}

// One colour everywhere.
class Plain {
public:
    explicit Plain(Color color) : mSteps{Mix(color, 0)(Both(255, 255))} {}

    void Turn(const Affine&) {}
    void Row(uint32_t* row, int count, Vec2) const { Blend<false>(row, count, mSteps, kNoMix, Whole{}); }
    void Border(uint32_t* row, int count, Vec2, Edge edge) const { Blend<false>(row, count, mSteps, kNoMix, edge); }

private:
    struct Steps {
        Pair color;
        Pair Next() { return color; }
    };
    static inline const Mix kNoMix{{}, 0};

    Steps mSteps;
};

// The texels around two pixels, mixed by how near they are. The weights go up to 128.
Pair Mixed(const uint32_t* first, const uint32_t* second, int stride, SignedPair across, SignedPair down) {
    auto column = [&](const uint32_t* texel, SignedPair part) {
        SignedPair upper = SignedPair(Load(texel)), lower = SignedPair(Load(texel + stride));
        return upper + ((lower - upper) * part >> 7);
    };
    SignedPair a = column(first, __builtin_shufflevector(down, down, 0, 0, 0, 0, 0, 0, 0, 0));
    SignedPair b = column(second, __builtin_shufflevector(down, down, 4, 4, 4, 4, 4, 4, 4, 4));
    SignedPair left = __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
    SignedPair right = __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
    return Pair(left + ((right - left) * across >> 7));
}

// Smoothly scaled, turned and mirrored pixels of a picture. Places in it are numbers with 16 bits behind the point.
class Sampled {
public:
    Sampled(const Reductions::Level& level, Rect source, float scale, const Mix& mix)
        : mMix(mix), mSource{source.x * scale, source.y * scale, source.w * scale, source.h * scale} {
        mRoom.texels = level.texels.data(), mRoom.stride = level.stride;
        mRoom.left = Fixed(mSource.x), mRoom.right = std::max(mRoom.left, Fixed(mSource.x + mSource.w - 1));
        mRoom.top = Fixed(mSource.y), mRoom.bottom = std::max(mRoom.top, Fixed(mSource.y + mSource.h - 1));
    }

    // Learns how the unit square lies under the pixels.
    void Turn(const Affine& toSquare) {
        mStepX = Fixed(toSquare.a * mSource.w);
        mStepY = Fixed(toSquare.b * mSource.h);
    }
    // Draws pixels from a point of the unit square on.
    void Row(uint32_t* row, int count, Vec2 start) const {
        int x = X(start.x), y = Y(start.y);
        auto isInside = [&](int i) { return mRoom.Contains(x + i * mStepX, y + i * mStepY); };
        int from = 0, to = count & ~1;
        while (from < to && !isInside(from)) from += 2;
        while (to > from && !isInside(to - 1)) to -= 2;
        if (from > 0) Blend(row, from, Careful{mRoom, x, y, mStepX, mStepY}, mMix);
        if (to > from)
            Blend(row + from, to - from, Fast(mRoom, x + from * mStepX, y + from * mStepY, mStepX, mStepY), mMix);
        if (count > to)
            Blend(row + to, count - to, Careful{mRoom, x + to * mStepX, y + to * mStepY, mStepX, mStepY}, mMix);
    }
    // The same along a softened edge.
    void Border(uint32_t* row, int count, Vec2 start, Edge edge) const {
        Blend<true>(row, count, Careful{mRoom, X(start.x), Y(start.y), mStepX, mStepY}, mMix, edge);
    }

private:
    // The part of the picture that is drawn; nothing around it may shine in.
    struct Room {
        const uint32_t* texels;
        int stride, left, right, top, bottom;

        bool Contains(int x, int y) const { return x >= left && x <= right && y >= top && y <= bottom; }
    };
    // Near the border of the room.
    struct Careful {
        const Room& room;
        int x, y, stepX, stepY;

        Pair Next() {
            int x1 = std::clamp(x, room.left, room.right), y1 = std::clamp(y, room.top, room.bottom);
            int x2 = std::clamp(x + stepX, room.left, room.right), y2 = std::clamp(y + stepY, room.top, room.bottom);
            x += 2 * stepX, y += 2 * stepY;
            return Mixed(room.texels + (y1 >> 16) * room.stride + (x1 >> 16),
                         room.texels + (y2 >> 16) * room.stride + (x2 >> 16), room.stride, Parts(Spread(x1, x2)),
                         Parts(Spread(y1, y2)));
        }
    };
    // Inside of it, where most pixels are.
    struct Fast {
        const uint32_t* texels;
        int stride, x, y, stepX, stepY;
        // The same places once more, for both pixels, where the weights are needed.
        Halves xs, ys, stepXs, stepYs;

        Fast(const Room& room, int x, int y, int stepX, int stepY)
            : texels(room.texels),
              stride(room.stride),
              x(x),
              y(y),
              stepX(stepX),
              stepY(stepY),
              xs(Spread(x, x + stepX)),
              ys(Spread(y, y + stepY)),
              stepXs(Spread(2 * stepX, 2 * stepX)),
              stepYs(Spread(2 * stepY, 2 * stepY)) {}

        Pair Next() {
            const uint32_t* first = texels + (y >> 16) * stride + (x >> 16);
            const uint32_t* second = texels + ((y + stepY) >> 16) * stride + ((x + stepX) >> 16);
            Pair pair = Mixed(first, second, stride, Parts(xs), Parts(ys));
            x += 2 * stepX, y += 2 * stepY;
            xs += stepXs, ys += stepYs;
            return pair;
        }
    };

    static Halves Spread(int first, int second) { return Halves{uint64_t(first), uint64_t(second)}; }
    // How far the places lie behind their texels, in steps of 1/128.
    static SignedPair Parts(Halves places) {
        SignedPair parts = SignedPair(places >> 9 & 127);
        return __builtin_shufflevector(parts, parts, 0, 0, 0, 0, 4, 4, 4, 4);
    }

    static int Fixed(float texels) { return int(std::clamp(texels, -8192.f, 16384.f) * 65536); }
    // Texels lie around their centres. The small rest rounds to the nearest of the 128 steps between two.
    static constexpr float kShift = -0.5f + 1 / 256.f;
    int X(float u) const { return Fixed(mSource.x + u * mSource.w + kShift); }
    int Y(float v) const { return Fixed(mSource.y + v * mSource.h + kShift); }

    Mix mMix;
    Room mRoom;
    Rect mSource;
    int mStepX = 0, mStepY = 0;
};

// A picture as it is.
struct Copied {
    const uint32_t* texels;
    Pair Next() {
        Pair pair = Load(texels);
        texels += 2;
        return pair;
    }
};

class SoftwareTexture : public Texture {
public:
    explicit SoftwareTexture(const Pixels& pixels) : mPicture(pixels) {}
    int Width() const override { return mPicture.Width(); }
    int Height() const override { return mPicture.Height(); }
    void Update(int x, int y, const Pixels& part) override { mPicture.Update(x, y, part); }
    // Its halved copies are made while drawing.
    Reductions& Picture() const { return mPicture; }

private:
    mutable Reductions mPicture;
};

// The pixels of a row that lie in the unit square, or in one that is larger by a margin.
struct Stretch {
    int from, to;

    Stretch(Vec2 start, Vec2 step, Vec2 margin, int count) {
        float first = 0, last = float(count - 1);
        auto limit = [&](float value, float step, float margin) {
            if (std::abs(step) < 1e-9f) {
                if (value < -margin || value > 1 + margin) last = -1;
                return;
            }
            float a = (-margin - value) / step, b = (1 + margin - value) / step;
            first = std::max(first, std::min(a, b));
            last = std::min(last, std::max(a, b));
        };
        limit(start.x, step.x, margin.x);
        limit(start.y, step.y, margin.y);
        bool isEmpty = !(first <= last);
        from = isEmpty ? 0 : int(std::ceil(first));
        to = isEmpty ? 0 : int(last) + 1;
    }
};

bool IsWhole(Rect rect) {
    auto whole = [](float value) { return value == std::floor(value); };
    return whole(rect.x) && whole(rect.y) && whole(rect.w) && whole(rect.h);
}

}  // namespace

SoftwareRenderer::SoftwareRenderer(int width, int height) {
    Resize(width, height);
}

void SoftwareRenderer::Resize(int width, int height) {
    mWidth = width, mHeight = height;
    // Pixels are read in pairs, so one more follows the last.
    mPixels.assign(size_t(width) * height + 1, 0);
    mClips.assign(1, {0, 0, width, height});
}

std::shared_ptr<Texture> SoftwareRenderer::CreateTexture(const Pixels& pixels) {
    return std::make_shared<SoftwareTexture>(pixels);
}

void SoftwareRenderer::Begin(Color background) {
    mClips.resize(1);
    Pair color = Mix(background, 0)(Both(255, 255));
    uint32_t pixels[2];
    Store(pixels, color, 2);
    std::fill(mPixels.begin(), mPixels.end(), pixels[0]);
}

void SoftwareRenderer::Draw(const Texture& texture, Rect source, const Affine& place, Color tint, float flash) {
    Reductions& picture = static_cast<const SoftwareTexture&>(texture).Picture();
    source = source.Overlap({0, 0, float(picture.Width()), float(picture.Height())});
    if (source.w == 0 || source.h == 0) return;
    Placement placement(source, place, mHeight);
    Mix mix(tint, flash);
    if (placement.IsEmpty() || mix.scale[3] == 0) return;

    const Affine& quad = placement.quad;
    if (quad.a == source.w && quad.d == source.h && IsWhole(source)) {
        PixelArea area = PixelArea::Inside({quad.x, quad.y, quad.a, quad.d}, mClips.back());
        int moveX = int(source.x) - int(quad.x), moveY = int(source.y) - int(quad.y);
        for (int y = area.top; y < area.bottom; ++y) {
            const uint32_t* from = picture.At(0).Row(y + moveY) + area.left + moveX;
            uint32_t* to = &mPixels[size_t(y) * mWidth + area.left];
            if (picture.IsOpaque() && mix.isPlain)
                std::copy_n(from, std::max(0, area.right - area.left), to);
            else
                Blend(to, area.right - area.left, Copied{from}, mix);
        }
        return;
    }
    int level = picture.LevelFor(placement.shrink);
    Paint(placement, Sampled(picture.At(level), source, 1.f / (1 << level), mix));
}

void SoftwareRenderer::Fill(const Affine& place, Color color) {
    Placement placement({0, 0, 1, 1}, place, mHeight);
    if (placement.IsEmpty()) return;
    Paint(placement, Plain(color));
}

template <class Source>
void SoftwareRenderer::Paint(const Placement& placement, const Source& asked) {
    const Affine& quad = placement.quad;
    const PixelArea& clip = mClips.back();
    Affine toSquare = quad.Inverse();
    Source source = asked;
    source.Turn(toSquare);

    // Softened edges reach half a pixel further.
    float soft = placement.upright ? 0 : 0.5f;
    float width = std::abs(quad.a) + std::abs(quad.c), height = std::abs(quad.b) + std::abs(quad.d);
    float left = quad.x + std::min(quad.a, 0.f) + std::min(quad.c, 0.f);
    float top = quad.y + std::min(quad.b, 0.f) + std::min(quad.d, 0.f);
    PixelArea area = PixelArea::Inside({left - soft * 2, top - soft * 2, width + soft * 4, height + soft * 4}, clip);
    if (area.left >= area.right) return;

    Vec2 step{toSquare.a, toSquare.b};
    Vec2 pixel = placement.PixelInSquare();
    int count = area.right - area.left;
    for (int y = area.top; y < area.bottom; ++y) {
        uint32_t* row = &mPixels[size_t(y) * mWidth + area.left];
        Vec2 start = toSquare * Vec2{area.left + 0.5f, y + 0.5f};
        if (placement.upright) {
            source.Row(row, count, start);
            continue;
        }
        Stretch touched(start, step, pixel * 0.5f, count), full(start, step, pixel * -0.5f, count);
        auto border = [&](int from, int to) {
            Vec2 first = start + step * float(from);
            if (from < to) source.Border(row + from, to - from, first, {first, step, {1 / pixel.x, 1 / pixel.y}});
        };
        if (full.from >= full.to) {
            border(touched.from, touched.to);
            continue;
        }
        border(touched.from, full.from);
        source.Row(row + full.from, full.to - full.from, start + step * float(full.from));
        border(full.to, touched.to);
    }
}

void SoftwareRenderer::PushClip(Rect area) {
    area.y = mHeight - area.y - area.h;
    mClips.push_back(PixelArea::Inside(area, mClips.back()));
}

void SoftwareRenderer::PopClip() {
    assert(mClips.size() > 1);
    mClips.pop_back();
}

Pixels SoftwareRenderer::Capture() {
    Pixels pixels(mWidth, mHeight);
    for (size_t i = 0; i < size_t(mWidth) * mHeight; ++i) {
        uint8_t* to = &pixels.rgba[i * 4];
        std::memcpy(to, &mPixels[i], 4);
        int alpha = to[3];
        if (alpha == 0 || alpha == 255) continue;
        for (int channel = 0; channel < 3; ++channel) to[channel] = uint8_t((to[channel] * 255 + alpha / 2) / alpha);
    }
    return pixels;
}
