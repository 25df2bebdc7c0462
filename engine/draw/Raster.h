// The inner loops of drawing in software: rows of pixels that are blended over others, two at a time. Everything that
// takes time in a frame happens here, and nothing else does.
#pragma once

#include <cstring>

#include "engine/draw/Reductions.h"
#include "engine/math/Math.h"

// Short names that would get into the way elsewhere.
namespace raster {

// Two pixels side by side, 16 bits for each of their channels: the compiler turns each line below into one or two
// instructions of any processor.
using Pair = uint16_t __attribute__((vector_size(16)));
using SignedPair = int16_t __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(16)));
using Halves = uint64_t __attribute__((vector_size(16)));

inline Pair Load(const uint32_t* pixels) {
    uint64_t both;
    std::memcpy(&both, pixels, 8);
    return Pair(__builtin_shufflevector(Bytes(Halves{both, 0}), Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6,
                                        22, 7, 23));
}

inline void Store(uint32_t* pixels, Pair pair, int count) {
    auto bytes = __builtin_convertvector(pair, uint8_t __attribute__((vector_size(8))));
    // With fixed sizes both are single instructions.
    if (count > 1)
        std::memcpy(pixels, &bytes, 8);
    else
        std::memcpy(pixels, &bytes, 4);
}

inline Pair Alphas(Pair pair) {
    return __builtin_shufflevector(pair, pair, 3, 3, 3, 3, 7, 7, 7, 7);
}

inline Pair Both(uint16_t first, uint16_t second) {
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

// Blends the texels around two pixels by how near they are: first each with those below, then with those at the right.
// The weights go up to 128.
inline SignedPair LerpDown(const uint32_t* texel, int64_t stride, SignedPair part) {
    SignedPair upper = SignedPair(Load(texel)), lower = SignedPair(Load(texel + stride));
    return upper + ((lower - upper) * part >> 7);
}
inline Pair LerpAcross(SignedPair a, SignedPair b, SignedPair parts) {
    SignedPair left = __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
    SignedPair right = __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
    return Pair(left + ((right - left) * parts >> 7));
}
inline Pair LerpBoth(const uint32_t* first, const uint32_t* second, int64_t stride, SignedPair across,
                     SignedPair down) {
    return LerpAcross(LerpDown(first, stride, __builtin_shufflevector(down, down, 0, 0, 0, 0, 0, 0, 0, 0)),
                      LerpDown(second, stride, __builtin_shufflevector(down, down, 4, 4, 4, 4, 4, 4, 4, 4)), across);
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
        int64_t x = X(start.x), y = Y(start.y);
        auto isInside = [&](int i) { return mRoom.Contains(x + i * mStepX, y + i * mStepY); };
        int from = 0, to = count & ~1;
        while (from < to && !isInside(from)) from += 2;
        while (to > from && !isInside(to - 1)) to -= 2;
        auto careful = [&](int first, int last) {
            Careful steps{mRoom, x + first * mStepX, y + first * mStepY, mStepX, mStepY};
            if (first < last) Blend(row + first, last - first, steps, mMix);
        };
        careful(0, from);
        if (from < to && mStepY == 0)
            Blend(row + from, to - from, Straight(mRoom, x + from * mStepX, y, mStepX), mMix);
        else if (from < to)
            Blend(row + from, to - from, Fast(mRoom, x + from * mStepX, y + from * mStepY, mStepX, mStepY), mMix);
        careful(to, count);
    }
    // The same along a softened edge.
    void Border(uint32_t* row, int count, Vec2 start, Edge edge) const {
        Blend<true>(row, count, Careful{mRoom, X(start.x), Y(start.y), mStepX, mStepY}, mMix, edge);
    }

private:
    // The part of the picture that is drawn; nothing around it may shine in.
    struct Room {
        const uint32_t* texels;
        int64_t stride, left, right, top, bottom;

        bool Contains(int64_t x, int64_t y) const { return x >= left && x <= right && y >= top && y <= bottom; }
    };
    // Near the border of the room.
    struct Careful {
        const Room& room;
        int64_t x, y, stepX, stepY;

        Pair Next() {
            int64_t x1 = std::clamp(x, room.left, room.right), y1 = std::clamp(y, room.top, room.bottom);
            int64_t x2 = std::clamp(x + stepX, room.left, room.right),
                    y2 = std::clamp(y + stepY, room.top, room.bottom);
            x += 2 * stepX, y += 2 * stepY;
            return LerpBoth(room.texels + (y1 >> 16) * room.stride + (x1 >> 16),
                            room.texels + (y2 >> 16) * room.stride + (x2 >> 16), room.stride, Parts(Spread(x1, x2)),
                            Parts(Spread(y1, y2)));
        }
    };
    // Inside of it, where most pixels are.
    struct Fast {
        const uint32_t* texels;
        int64_t stride, x, y, stepX, stepY;
        // The same places once more, for both pixels, where the weights are needed.
        Halves xs, ys, stepXs, stepYs;

        Fast(const Room& room, int64_t x, int64_t y, int64_t stepX, int64_t stepY)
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
            Pair pair = LerpBoth(first, second, stride, Parts(xs), Parts(ys));
            x += 2 * stepX, y += 2 * stepY;
            xs += stepXs, ys += stepYs;
            return pair;
        }
    };
    // Inside, and along a row of texels, as upright pictures are drawn.
    struct Straight {
        const uint32_t* texels;
        int64_t stride, x, stepX;
        SignedPair down;
        Halves xs, stepXs;

        Straight(const Room& room, int64_t x, int64_t y, int64_t stepX)
            : texels(room.texels + (y >> 16) * room.stride),
              stride(room.stride),
              x(x),
              stepX(stepX),
              down(SignedPair{} + short(y >> 9 & 127)),
              xs(Spread(x, x + stepX)),
              stepXs(Spread(2 * stepX, 2 * stepX)) {}

        Pair Next() {
            Pair pair = LerpAcross(LerpDown(texels + (x >> 16), stride, down),
                                   LerpDown(texels + ((x + stepX) >> 16), stride, down), Parts(xs));
            x += 2 * stepX;
            xs += stepXs;
            return pair;
        }
    };

    static Halves Spread(int64_t first, int64_t second) { return Halves{uint64_t(first), uint64_t(second)}; }
    // How far the places lie behind their texels, in steps of 1/128.
    static SignedPair Parts(Halves places) {
        SignedPair parts = SignedPair(places >> 9 & 127);
        return __builtin_shufflevector(parts, parts, 0, 0, 0, 0, 4, 4, 4, 4);
    }

    static int64_t Fixed(float texels) { return int64_t(std::clamp(texels, -1e9f, 1e9f) * 65536); }
    // Texels lie around their centres. The small rest rounds to the nearest of the 128 steps between two.
    static constexpr float kShift = -0.5f + 1 / 256.f;
    int64_t X(float u) const { return Fixed(mSource.x + u * mSource.w + kShift); }
    int64_t Y(float v) const { return Fixed(mSource.y + v * mSource.h + kShift); }

    Mix mMix;
    Room mRoom;
    Rect mSource;
    int64_t mStepX = 0, mStepY = 0;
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

}  // namespace raster
