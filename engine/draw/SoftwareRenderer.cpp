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

Pair Load(const uint32_t* pixels) {
    uint64_t both;
    std::memcpy(&both, pixels, 8);
    using Halves = uint64_t __attribute__((vector_size(16)));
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

// Lays pixels over those of a row. The source gives them in pairs; it may be asked for one too many.
template <bool mixed, bool covered, class Steps>
void Blend(uint32_t* row, int count, Steps steps, const Mix& mix, const uint16_t* coverage) {
    for (int i = 0; i < count; i += 2) {
        Pair color = steps.Next();
        if constexpr (mixed) color = mix(color);
        if constexpr (covered) color = (color * Both(coverage[i], coverage[i + 1])) >> 8;
        Pair behind = Load(row + i) * (255 - Alphas(color)) + 128;
        Store(row + i, color + ((behind + (behind >> 8)) >> 8), count - i);
    }
}

// One colour everywhere.
struct Plain {
    Pair color;
    Mix mix{{}, 0};

    struct Steps {
        Pair color;
        Pair Next() { return color; }
    };
    Steps From(float, float) const { return {color}; }
    void Turn(const Affine&) {}
};

// Smoothly scaled, turned and mirrored pixels of a picture.
class Sampled {
public:
    Mix mix;

    Sampled(const Reductions::Level& level, Rect source, float scale, const Mix& mix)
        : mix(mix), mLevel(&level), mSource{source.x * scale, source.y * scale, source.w * scale, source.h * scale} {
        mLeft = Fixed(mSource.x), mRight = std::max(mLeft, Fixed(mSource.x + mSource.w - 1));
        mTop = Fixed(mSource.y), mBottom = std::max(mTop, Fixed(mSource.y + mSource.h - 1));
    }

    // 16 bits behind the point.
    struct Steps {
        const uint32_t* texels;
        int stride, x, y, stepX, stepY, left, right, top, bottom;

        SignedPair Column(int& part) {
            int column = std::clamp(x, left, right), row = std::clamp(y, top, bottom);
            x += stepX, y += stepY;
            const uint32_t* texel = texels + (row >> 16) * stride + (column >> 16);
            part = column >> 9 & 127;
            SignedPair upper = SignedPair(Load(texel)), lower = SignedPair(Load(texel + stride));
            return upper + ((lower - upper) * short(row >> 9 & 127) >> 7);
        }
        Pair Next() {
            int partA, partB;
            SignedPair a = Column(partA), b = Column(partB);
            SignedPair left = __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
            SignedPair right = __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
            return Pair(left + ((right - left) * SignedPair(Both(partA, partB)) >> 7));
        }
    };
    // Starts at a point of the unit square.
    Steps From(float u, float v) const {
        // Texels lie around their centres. The small rest rounds to the nearest of the 128 steps between two.
        constexpr float kShift = -0.5f + 1 / 256.f;
        return {mLevel->texels.data(),
                mLevel->stride,
                Fixed(mSource.x + u * mSource.w + kShift),
                Fixed(mSource.y + v * mSource.h + kShift),
                mStepX,
                mStepY,
                mLeft,
                mRight,
                mTop,
                mBottom};
    }
    // Learns how the unit square lies under the pixels.
    void Turn(const Affine& toSquare) {
        mStepX = Fixed(toSquare.a * mSource.w);
        mStepY = Fixed(toSquare.b * mSource.h);
    }

private:
    static int Fixed(float texels) { return int(std::clamp(texels, -8192.f, 16384.f) * 65536); }

    const Reductions::Level* mLevel;
    Rect mSource;
    int mLeft, mRight, mTop, mBottom;
    int mStepX = 0, mStepY = 0;
};

struct Copied {
    const uint32_t* texels;
    Pair Next() {
        Pair pair = Load(texels);
        texels += 2;
        return pair;
    }
};

template <class Steps>
void BlendRow(uint32_t* row, int count, const Steps& steps, const Mix& mix) {
    if (mix.isPlain)
        Blend<false, false>(row, count, steps, mix, nullptr);
    else
        Blend<true, false>(row, count, steps, mix, nullptr);
}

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

// The part of a row where a value that grows by `step` a pixel stays between two limits.
struct Stretch {
    float from, to;

    void Limit(float value, float step, float low, float high) {
        if (std::abs(step) < 1e-9f) {
            if (value < low || value > high) to = from;
            return;
        }
        float a = (low - value) / step, b = (high - value) / step;
        from = std::max(from, std::min(a, b));
        to = std::min(to, std::max(a, b));
    }
};

// How much of a pixel lies between the edges 0 and 1, when a pixel is `size` wide.
float Covered(float value, float size) {
    float low = std::min(value / size + 0.5f, 1.f), high = std::min((1 - value) / size + 0.5f, 1.f);
    return std::max(low + high - 1, 0.f);
}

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
    mCoverage.assign(width + 1, 0);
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
    Placement placement(source, place, mHeight);
    Mix mix(tint, flash);
    if (placement.IsEmpty() || mix.scale[3] == 0) return;

    bool inside = source == source.Overlap({0, 0, float(picture.Width()), float(picture.Height())});
    if (!inside) throw std::out_of_range("drawing from outside of a texture");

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
                BlendRow(to, area.right - area.left, Copied{from}, mix);
        }
        return;
    }
    int level = picture.LevelFor(placement.shrink);
    Paint(placement, Sampled(picture.At(level), source, 1.f / (1 << level), mix));
}

void SoftwareRenderer::Fill(const Affine& place, Color color) {
    Placement placement({0, 0, 1, 1}, place, mHeight);
    if (placement.IsEmpty()) return;
    Paint(placement, Plain{Mix(color, 0)(Both(255, 255))});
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

    // A pixel's width across the unit square, from edge to edge.
    float sizeU = std::hypot(toSquare.a, toSquare.c), sizeV = std::hypot(toSquare.b, toSquare.d);
    for (int y = area.top; y < area.bottom; ++y) {
        uint32_t* row = &mPixels[size_t(y) * mWidth];
        Vec2 start = toSquare * Vec2{area.left + 0.5f, y + 0.5f};
        auto at = [&](int x) { return start + Vec2{toSquare.a, toSquare.b} * float(x - area.left); };
        if (placement.upright) {
            BlendRow(row + area.left, area.right - area.left, source.From(start.x, start.y), source.mix);
            continue;
        }
        auto stretch = [&](float margin) {
            Stretch found{0, float(area.right - area.left)};
            found.Limit(start.x, toSquare.a, -margin * sizeU, 1 + margin * sizeU);
            found.Limit(start.y, toSquare.b, -margin * sizeV, 1 + margin * sizeV);
            return found;
        };
        Stretch outer = stretch(0.5f), inner = stretch(-0.5f);
        if (outer.from >= outer.to) continue;
        int from = area.left + int(outer.from), to = std::min(area.left + int(outer.to) + 1, area.right);
        int fullFrom = to, fullTo = to;
        if (inner.from < inner.to) {
            fullFrom = std::min(area.left + int(std::ceil(inner.from)), to);
            fullTo = std::max(std::min(area.left + int(inner.to) + 1, to), fullFrom);
        }
        auto edge = [&](int edgeFrom, int edgeTo) {
            if (edgeFrom >= edgeTo) return;
            for (int x = edgeFrom; x < edgeTo; ++x) {
                Vec2 point = at(x);
                mCoverage[x - edgeFrom] = uint16_t(Covered(point.x, sizeU) * Covered(point.y, sizeV) * 256);
            }
            Vec2 first = at(edgeFrom);
            Blend<true, true>(row + edgeFrom, edgeTo - edgeFrom, source.From(first.x, first.y), source.mix,
                              mCoverage.data());
        };
        edge(from, fullFrom);
        Vec2 first = at(fullFrom);
        BlendRow(row + fullFrom, fullTo - fullFrom, source.From(first.x, first.y), source.mix);
        edge(fullTo, to);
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
