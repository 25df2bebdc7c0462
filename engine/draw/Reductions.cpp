/*
 * Keeps a picture premultiplied as level 0 and derives each smaller copy from the one before it.
 * The constructor fills only level 0; At appends missing levels on demand, while Update rewrites a
 * part of level 0 and then refreshes the affected texels of the levels that exist. Both use Halve,
 * which averages squares of two by two texels.
 */
#include "engine/draw/Reductions.h"

#include "engine/draw/Raster.h"

namespace {

Reductions::Level MakeLevel(int width, int height) {
    return {width, height, width + 1, std::vector<uint32_t>(size_t(width + 1) * (height + 1) + raster::kBlock)};
}

uint32_t Average(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    constexpr uint32_t kEven = 0x00ff00ff;
    // Two channels are summed at once, each in 16 bits: four bytes and the rounding 2 make at most
    // 1022, so nothing carries into the neighbour. 255, 255, 0 and 0 give 514 >> 2 = 128.
    uint32_t even = (a & kEven) + (b & kEven) + (c & kEven) + (d & kEven) + 0x00020002;
    uint32_t odd = (a >> 8 & kEven) + (b >> 8 & kEven) + (c >> 8 & kEven) + (d >> 8 & kEven) + 0x00020002;
    return (even >> 2 & kEven) | (odd >> 2 & kEven) << 8;
}

}  // namespace

Reductions::Reductions(const Pixels& pixels) {
    mLevels.push_back(MakeLevel(pixels.width, pixels.height));
    Store(0, 0, pixels);
}

void Reductions::Update(int x, int y, const Pixels& part) {
    if (x < 0 || y < 0 || part.width > Width() - x || part.height > Height() - y)
        throw std::out_of_range(fmt::format("a part of {}x{} at ({}, {}) doesn't fit into a picture of {}x{}",
                                            part.width, part.height, x, y, Width(), Height()));
    Store(x, y, part);
    mAlpha.reset();
    Area area{x, y, x + part.width, y + part.height};
    for (size_t level = 1; level < mLevels.size(); ++level)
        Halve(mLevels[level - 1], mLevels[level], AreaAt(int(level), area));
}

const AlphaMap& Reductions::Alpha() {
    const Level& full = mLevels[0];
    if (!mAlpha) mAlpha.emplace(full.texels.data(), full.width, full.height, full.stride);
    return *mAlpha;
}

int Reductions::LevelFor(float shrink) const {
    int level = 0;
    // With shrink 5 and 100x100 pixels, 5 and 2.5 each add a level and 1.25 ends the loop: level
    // 2.
    for (int size = std::min(Width(), Height()); shrink >= 2 && size >= 2; shrink /= 2, size /= 2) ++level;
    return level;
}

const Reductions::Level& Reductions::At(int level) {
    while (int(mLevels.size()) <= level) {
        const Level& last = mLevels.back();
        // Halves round up, so 5 texels become 3 and a side of 1 stays 1. The push comes last
        // because it may move the levels, and `last` refers to one of them.
        Level next = MakeLevel((last.width + 1) / 2, (last.height + 1) / 2);
        Halve(last, next, {0, 0, next.width, next.height});
        mLevels.push_back(std::move(next));
    }
    return mLevels[level];
}

Reductions::Area Reductions::AreaAt(int level, Area area) const {
    // Right and bottom edges round up: at level 2, columns 5 to 6 (exclusive) become 1 to 2.
    int up = (1 << level) - 1;
    return {area.left >> level, area.top >> level, (area.right + up) >> level, (area.bottom + up) >> level};
}

void Reductions::Store(int x, int y, const Pixels& part) {
    Level& level = mLevels[0];
    for (int row = 0; row < part.height; ++row) {
        const uint8_t* from = part.rgba.data() + size_t(row) * part.width * 4;
        uint32_t* to = &level.texels[size_t(y + row) * level.stride + x];
        raster::MultiplyByAlpha(to, from, part.width);
        // Once false it stays false, even if opaque pixels replace the others later.
        mOpaque = mOpaque && std::all_of(to, to + part.width, [](uint32_t texel) { return texel >> 24 == 0xff; });
    }
}

void Reductions::Halve(const Level& from, Level& to, Area area) {
    for (int y = area.top; y < area.bottom; ++y) {
        const uint32_t* upper = from.Row(2 * y);
        const uint32_t* lower = from.Row(std::min(2 * y + 1, from.height - 1));
        uint32_t* row = &to.texels[size_t(y) * to.stride];
        for (int x = area.left; x < area.right; ++x) {
            // In a row of 5 texels, x = 2 reads texel 4 twice.
            int left = 2 * x, right = std::min(2 * x + 1, from.width - 1);
            row[x] = Average(upper[left], upper[right], lower[left], lower[right]);
        }
    }
}
