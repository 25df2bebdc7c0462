#include "engine/draw/Raster.h"

#include <cstring>

// All that handles vectors becomes part of one of the two functions behind Run, and is compiled for its processor. So no
// vector is ever handed over in a call, of which the compiler would warn.
#define INLINE [[gnu::always_inline]] inline
#pragma GCC diagnostic ignored "-Wpsabi"

namespace raster {
namespace {

// ---- Blocks of pixels ----

// The compiler turns each line that works on these into one or two instructions of any processor.
using Words = uint32_t __attribute__((vector_size(32)));
using Ints = int32_t __attribute__((vector_size(32)));
using Floats = float __attribute__((vector_size(32)));
using Longs = uint64_t __attribute__((vector_size(32)));
using Bytes = uint8_t __attribute__((vector_size(32)));
// Two channels for each pixel.
using Channels = uint16_t __attribute__((vector_size(32)));
using SignedChannels = int16_t __attribute__((vector_size(32)));

constexpr Ints kLanes{0, 1, 2, 3, 4, 5, 6, 7};
// Places in a picture count in steps of 1/128 texel.
constexpr int kPartBits = 7, kParts = 1 << kPartBits;

// Broken numbers give way to the limit.
INLINE Floats AtMost(Floats values, float limit) {
    Floats limits = limit - Floats{};
    return values < limits ? values : limits;
}
INLINE Floats AtLeast(Floats values, float limit) {
    Floats limits = limit - Floats{};
    return values > limits ? values : limits;
}
INLINE Ints Whole(Floats values) {
    return __builtin_convertvector(values, Ints);
}
// A value that grows by `step` from pixel to pixel, in the block that begins at this one.
INLINE Floats Ramp(float start, float step, int pixel) {
    return start + __builtin_convertvector(kLanes + pixel, Floats) * step;
}
INLINE Channels Pairs(uint32_t first, uint32_t second) {
    return Channels(Words{} + (first | second << 16));
}
INLINE Channels Twice(Ints values) {
    return Channels(values | values << 16);
}

struct Block {
    Channels redBlue, greenAlpha;

    INLINE static Block Of(Words pixels) { return {Channels(pixels) & 255, Channels(pixels) >> 8}; }
    INLINE static Block Load(const uint32_t* pixels) {
        Words words;
        std::memcpy(&words, pixels, sizeof words);
        return Of(words);
    }
    INLINE Words Joined() const { return Words(redBlue | greenAlpha << 8); }
    INLINE Channels Alphas() const {
        return __builtin_shufflevector(greenAlpha, greenAlpha, 1, 1, 3, 3, 5, 5, 7, 7, 9, 9, 11, 11, 13, 13, 15, 15);
    }
    // 256 is one.
    INLINE Block Times(Channels share) const { return {redBlue * share >> 8, greenAlpha * share >> 8}; }
    INLINE Block Grey() const {
        Words shares = Words(redBlue * Pairs(77, 29) + greenAlpha * Pairs(150, 0));
        Channels light = Twice(Ints(((shares & 0xffff) + (shares >> 16)) >> 8));
        return {light, (light & Pairs(255, 0)) | (greenAlpha & Pairs(0, 255))};
    }
};

INLINE Channels Lerp(Channels from, Channels to, Channels parts) {
    return from + Channels(SignedChannels((to - from) * parts) >> kPartBits);
}
INLINE Block Lerp(Block from, Block to, Channels parts) {
    return {Lerp(from.redBlue, to.redBlue, parts), Lerp(from.greenAlpha, to.greenAlpha, parts)};
}

INLINE uint64_t TwoAt(const uint32_t* texel) {
    uint64_t both;
    std::memcpy(&both, texel, sizeof both);
    return both;
}
// The texels at these indexes, each blended with its right neighbour.
INLINE Block Gather(const uint32_t* texels, const Ints& indexes, Channels parts) {
    // One by one from memory: to take a vector apart lasts longer.
    auto* at = reinterpret_cast<const volatile uint32_t*>(&indexes);
    auto a = Words(Longs{TwoAt(texels + at[0]), TwoAt(texels + at[1]), TwoAt(texels + at[4]), TwoAt(texels + at[5])});
    auto b = Words(Longs{TwoAt(texels + at[2]), TwoAt(texels + at[3]), TwoAt(texels + at[6]), TwoAt(texels + at[7])});
    return Lerp(Block::Of(__builtin_shufflevector(a, b, 0, 2, 8, 10, 4, 6, 12, 14)),
                Block::Of(__builtin_shufflevector(a, b, 1, 3, 9, 11, 5, 7, 13, 15)), parts);
}

// Lays a block over pixels. Light is a colour without alpha: it hides nothing, and the sum may be more than white.
INLINE void Blend(uint32_t* pixels, Block color) {
    Block behind = Block::Load(pixels);
    Channels clear = 255 - color.Alphas();
    clear += clear >> 7;
    auto left = Bytes((behind.redBlue * clear + 128) >> 8 | ((behind.greenAlpha * clear + 128) & 0xff00));
    Bytes sum = left + Bytes(color.Joined());
    sum = sum < left ? Bytes{} + 255 : sum;
    std::memcpy(pixels, &sum, sizeof sum);
}
// Only its first `count` pixels, when that is less.
INLINE void Blend(uint32_t* pixels, Block color, int count) {
    if (count >= kBlock) return Blend(pixels, color);
    auto wanted = Channels(kLanes < count);
    Blend(pixels, {color.redBlue & wanted, color.greenAlpha & wanted});
}

// ---- Colours ----

// Written so that a broken number becomes 0.
float Unit(float value) {
    return value > 0 ? std::min(value, 1.f) : 0.f;
}

// What tint and effects make of a colour: a multiple of itself and a share of white as strong as its alpha. 256 is one.
struct Mix {
    uint32_t red, green, blue, alpha, white;
    bool grey, isPlain;

    Mix(Color tint, Effects effects) : grey(effects.grey) {
        if (grey) tint = Greyed(tint);
        alpha = uint32_t(Unit(tint.a) * 256 + 0.5f);
        white = uint32_t(Unit(effects.flash) * float(alpha) + 0.5f);
        auto channel = [&](float value) { return uint32_t(Unit(value) * float(alpha - white) + 0.5f); };
        red = channel(tint.r), green = channel(tint.g), blue = channel(tint.b);
        if (effects.additive) alpha = 0;
        isPlain = !grey && (red & green & blue & alpha) == 256;
    }
    uint32_t OfWhite() const {
        auto channel = [](uint32_t share) { return 255 * share >> 8; };
        return channel(red + white) | channel(green + white) << 8 | channel(blue + white) << 16 | channel(alpha) << 24;
    }
    INLINE Block operator()(Block color) const {
        if (isPlain) return color;
        if (grey) color = color.Grey();
        Channels light = color.Alphas() * uint16_t(white);
        return {(color.redBlue * Pairs(red, blue) + light) >> 8,
                (color.greenAlpha * Pairs(green, alpha) + (light & Pairs(0xffff, 0))) >> 8};
    }
};

// One side of the part of a picture that is drawn. Nothing around that part may shine in.
struct Side {
    float start, length, first, last;

    // Texels lie around their centres. Half a step more rounds to the nearest one.
    Side(float from, float size)
        : start((from - 0.5f) * kParts + 0.5f),
          length(size * kParts),
          first(from * kParts),
          last((from + std::max(size - 1, 0.f)) * kParts) {}
    // From places in the unit square to those in the picture.
    INLINE Ints At(Floats inSquare) const { return Whole(AtMost(AtLeast(start + inSquare * length, first), last)); }
};

// What the unit square shows: a part of a picture, ...
struct Sampled {
    const uint32_t* texels;
    int stride;
    Side across, down;
    Mix mix;

    // The upper left of the four texels that each pixel of a block lies between, and how far from it.
    struct Spot {
        Ints indexes;
        Channels right, below;
    };

    INLINE Spot Find(Floats u, Floats v) const {
        Ints x = across.At(u), y = down.At(v);
        return {(y >> kPartBits) * stride + (x >> kPartBits), Twice(x & (kParts - 1)), Twice(y & (kParts - 1))};
    }
    INLINE Block At(const Spot& spot) const {
        return mix(Lerp(Gather(texels, spot.indexes, spot.right), Gather(texels + stride, spot.indexes, spot.right),
                        spot.below));
    }
};

// ... or one colour.
struct Plain {
    uint32_t pixel;

    struct Spot {};
    INLINE Spot Find(Floats, Floats) const { return {}; }
    INLINE Block At(Spot) const { return Block::Of(Words{} + pixel); }
};

// ---- Shapes ----

// A picture in its own size.
struct Copied {
    Target target;
    PixelArea area;
    const uint32_t* texels;
    int stride;
    Mix mix;

    INLINE void Paint() const {
        for (int y = area.top, width = area.right - area.left; y < area.bottom; ++y) {
            const uint32_t* from = texels + size_t(y - area.top) * stride;
            uint32_t* to = target.At(area.left, y);
            for (int x = 0; x < width; x += kBlock) Blend(to + x, mix(Block::Load(from + x)), width - x);
        }
    }
};

// A picture that is scaled or mirrored, but not turned. All its rows are stretched alike, and each only once, though it
// has a share in several rows of the screen.
struct Stretched {
    static constexpr int kStripBlocks = 128;

    Target target;
    PixelArea area;
    Affine toSquare;
    Sampled picture;

    INLINE void Paint() const {
        for (int left = area.left; left < area.right; left += kStripBlocks * kBlock)
            PaintStrip(left, std::min(area.right - left, kStripBlocks * kBlock));
    }
    INLINE void PaintStrip(int left, int width) const {
        const int blocks = (width + kBlock - 1) / kBlock;
        const Vec2 start = toSquare * Vec2{left + 0.5f, area.top + 0.5f};
        Ints columns[kStripBlocks];
        Channels parts[kStripBlocks];
        for (int i = 0; i < blocks; ++i) {
            Ints x = picture.across.At(Ramp(start.x, toSquare.a, i * kBlock));
            columns[i] = x >> kPartBits, parts[i] = Twice(x & (kParts - 1));
        }
        // The last even and the last odd row of the picture.
        Block rows[2][kStripBlocks];
        int known[2] = {-1, -1};
        Ints places{};
        for (int y = area.top; y < area.bottom; ++y) {
            int lane = (y - area.top) % kBlock;
            if (lane == 0) places = picture.down.At(Ramp(start.y, toSquare.d, y - area.top));
            int place = places[lane], upper = place >> kPartBits;
            for (int row = upper; row <= upper + 1; ++row) {
                if (std::exchange(known[row & 1], row) == row) continue;
                const uint32_t* texels = picture.texels + size_t(row) * picture.stride;
                for (int i = 0; i < blocks; ++i) rows[row & 1][i] = Gather(texels, columns[i], parts[i]);
            }
            Channels down = Channels{} + uint16_t(place & (kParts - 1));
            uint32_t* to = target.At(left, y);
            for (int i = 0; i < blocks; ++i) {
                Block color = picture.mix(Lerp(rows[upper & 1][i], rows[~upper & 1][i], down));
                Blend(to + i * kBlock, color, width - i * kBlock);
            }
        }
    }
};

// The pixels of a row that lie in the unit square, or in one that is larger by a margin.
struct Stretch {
    int from, to;

    INLINE Stretch(Vec2 start, Vec2 step, Vec2 margin, int count) {
        float first = 0, last = float(count - 1);
        Limit(first, last, start.x, step.x, margin.x);
        Limit(first, last, start.y, step.y, margin.y);
        bool isEmpty = !(first <= last);
        from = isEmpty ? 0 : int(std::ceil(first));
        to = isEmpty ? 0 : int(last) + 1;
    }
    INLINE static void Limit(float& first, float& last, float value, float step, float margin) {
        if (std::abs(step) < 1e-9f) {
            if (value < -margin || value > 1 + margin) last = -1;
            return;
        }
        float a = (-margin - value) / step, b = (1 + margin - value) / step;
        first = std::max(first, std::min(a, b));
        last = std::min(last, std::max(a, b));
    }
};

// The unit square in any position. Unless it stands upright, the pixels that its edges cut fade.
template <class Source>
struct Turned {
    Target target;
    PixelArea area;
    Placement placement;
    Source source;

    // Blocks take each step together: a processor works on several at once only if their steps are short.
    struct Batch {
        static constexpr int kSize = 64;
        uint32_t* pixels[kSize];
        typename Source::Spot spots[kSize];
        Channels covers[kSize];
    };

    INLINE void Paint() const {
        Batch batch;
        int count = 0;
        const Affine toSquare = placement.quad.Inverse();
        const Vec2 step{toSquare.a, toSquare.b}, pixel = placement.PixelInSquare(), size{1 / pixel.x, 1 / pixel.y};
        for (int y = area.top; y < area.bottom; ++y) {
            uint32_t* row = target.At(area.left, y);
            Vec2 start = toSquare * Vec2{area.left + 0.5f, y + 0.5f};
            Stretch touched(start, step, pixel * 0.5f, area.right - area.left);
            for (int x = touched.from; x < touched.to; x += kBlock) {
                Floats u = Ramp(start.x, step.x, x), v = Ramp(start.y, step.y, x);
                Ints cover = placement.upright ? Ints{} + 256 : Whole(Cover(u, size.x) * Cover(v, size.y) * 256);
                batch.pixels[count] = row + x;
                batch.spots[count] = source.Find(u, v);
                batch.covers[count] = Twice(cover & (kLanes < touched.to - x));
                if (++count == Batch::kSize) Finish(batch, std::exchange(count, 0));
            }
        }
        Finish(batch, count);
    }
    INLINE void Finish(const Batch& batch, int count) const {
        Block colors[Batch::kSize];
        for (int i = 0; i < count; ++i) colors[i] = source.At(batch.spots[i]);
        for (int i = 0; i < count; ++i) Blend(batch.pixels[i], colors[i].Times(batch.covers[i]));
    }
    // How much of each pixel lies between two edges that are `size` pixels apart.
    INLINE static Floats Cover(Floats places, float size) {
        Floats low = places * size + 0.5f;
        return AtLeast(AtMost(low, 1.f) + AtMost(size + 1 - low, 1.f) - 1, 0);
    }
};

// Its corners come from top to bottom, their colours multiplied by their alpha.
struct Triangle {
    Target target;
    std::array<Corner, 3> corners;

    INLINE void Paint() const {
        auto& [a, b, c] = corners;
        Vec2 toB = b.point - a.point, toC = c.point - a.point;
        // How much of the second and of the third corner's colour a point has.
        const Affine toShares = Affine{toB.x, toB.y, toC.x, toC.y, a.point.x, a.point.y}.Inverse();
        const PixelArea& clip = target.area;
        for (int y = FirstPixel(a.point.y, clip.top, clip.bottom), end = FirstPixel(c.point.y, clip.top, clip.bottom);
             y < end; ++y) {
            float middle = y + 0.5f;
            float one = Crossing(a, c, middle),
                  other = middle < b.point.y ? Crossing(a, b, middle) : Crossing(b, c, middle);
            int left = FirstPixel(std::min(one, other), clip.left, clip.right);
            int width = FirstPixel(std::max(one, other), clip.left, clip.right) - left;
            Vec2 start = toShares * Vec2{left + 0.5f, middle};
            for (int x = 0; x < width; x += kBlock) {
                Floats u = Ramp(start.x, toShares.a, x), v = Ramp(start.y, toShares.b, x);
                Block color{Channels(Channel(&Color::r, u, v) | Channel(&Color::b, u, v) << 16),
                            Channels(Channel(&Color::g, u, v) | Channel(&Color::a, u, v) << 16)};
                Blend(target.At(left + x, y), color, width - x);
            }
        }
    }
    INLINE Ints Channel(float Color::*channel, Floats u, Floats v) const {
        float a = corners[0].color.*channel, b = corners[1].color.*channel, c = corners[2].color.*channel;
        return Whole(AtMost(AtLeast(a + u * (b - a) + v * (c - a), 0), 1.f) * 255 + 0.5f);
    }
    static float Crossing(const Corner& upper, const Corner& lower, float y) {
        Vec2 edge = lower.point - upper.point;
        return upper.point.x + edge.x * (y - upper.point.y) / edge.y;
    }
};

// Ordinary pixels become those whose colours are multiplied by their alpha.
struct Multiplied {
    uint32_t* to;
    const uint8_t* from;
    int count;

    INLINE void Paint() const {
        int x = 0;
        for (; x + kBlock <= count; x += kBlock) Convert(x, kBlock);
        if (x < count) Convert(x, count - x);
    }
    INLINE void Convert(int x, size_t pixels) const {
        Words words{};
        std::memcpy(&words, from + x * 4, pixels * 4);
        Block color = Block::Of(words);
        Channels redBlue = color.redBlue * color.Alphas() + 128;
        Channels greenAlpha = color.greenAlpha * (color.Alphas() | Pairs(0, 255)) + 128;
        words = Block{(redBlue + (redBlue >> 8)) >> 8, (greenAlpha + (greenAlpha >> 8)) >> 8}.Joined();
        std::memcpy(to + x, &words, pixels * 4);
    }
};

// A copy of the shape paints: nothing that is written to the pixels can change that, so it stays in registers.
#if defined(__x86_64__)
template <class Shape>
[[gnu::target("avx2")]] void RunWide(const Shape& shape) {
    Shape(shape).Paint();
}
#endif

// Most processors of desktops work on a whole block at once, but not all: the program asks. Both give the same pixels.
template <class Shape>
void Run(const Shape& shape) {
#if defined(__x86_64__)
    if (__builtin_cpu_supports("avx2")) return RunWide(shape);
#endif
    Shape(shape).Paint();
}

bool IsWhole(Rect rect) {
    auto whole = [](float value) { return value == std::floor(value); };
    return whole(rect.x) && whole(rect.y) && whole(rect.w) && whole(rect.h);
}

}  // namespace

void MultiplyByAlpha(uint32_t* to, const uint8_t* rgba, int count) {
    Run(Multiplied{to, rgba, count});
}

void Draw(const Target& target, const Placement& placement, Reductions& picture, Rect source, Color tint,
          Effects effects) {
    const PixelArea& area = target.area;
    const Mix mix(tint, effects);
    const Affine& quad = placement.quad;
    if (quad.a == source.w && quad.d == source.h && quad.b == 0 && quad.c == 0 && IsWhole(source)) {
        const Reductions::Level& full = picture.At(0);
        const uint32_t* from = full.Row(area.top + int(source.y - quad.y)) + area.left + int(source.x - quad.x);
        if (!picture.IsOpaque() || !mix.isPlain) return Run(Copied{target, area, from, full.stride, mix});
        for (int y = area.top; y < area.bottom; ++y)
            std::copy_n(from + size_t(y - area.top) * full.stride, area.right - area.left, target.At(area.left, y));
        return;
    }
    int level = picture.LevelFor(placement.shrink);
    const Reductions::Level& copy = picture.At(level);
    float scale = 1.f / float(1 << level);
    Sampled sampled{copy.texels.data(),
                    copy.stride,
                    {source.x * scale, source.w * scale},
                    {source.y * scale, source.h * scale},
                    mix};
    if (placement.upright && std::abs(quad.a) > std::abs(quad.b))
        return Run(Stretched{target, area, quad.Inverse(), sampled});
    Run(Turned<Sampled>{target, area, placement, sampled});
}

void Fill(const Target& target, const Placement& placement, Color color, Effects effects) {
    const PixelArea& area = target.area;
    uint32_t pixel = Mix(color, effects).OfWhite();
    if (!placement.upright || pixel >> 24 != 255) return Run(Turned<Plain>{target, area, placement, {pixel}});
    for (int y = area.top; y < area.bottom; ++y) std::fill_n(target.At(area.left, y), area.right - area.left, pixel);
}

void FillTriangle(const Target& target, std::array<Corner, 3> corners, Effects effects) {
    for (auto& [point, color] : corners) {
        if (effects.grey) color = Greyed(color);
        float alpha = Unit(color.a);
        color = {color.r * alpha, color.g * alpha, color.b * alpha, effects.additive ? 0 : alpha};
    }
    std::ranges::sort(corners, {}, [](const Corner& corner) { return corner.point.y; });
    Run(Triangle{target, corners});
}

}  // namespace raster
