// A picture with its halved copies (mipmaps). A picture drawn much smaller than it is would look jagged if every screen
// pixel took its colour from the full picture, so both forms of the renderer draw from the copy that comes closest. The
// copies are made when first needed. Colours are multiplied by their alpha here: only then can they be averaged and
// blended without dark fringes.
//
// Copies of an atlas mix neighbours at their borders; four transparent pixels between its pictures keep them apart.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/draw/AlphaMap.h"
#include "engine/draw/Pixels.h"

class Reductions {
public:
    struct Level {
        int width = 0, height = 0;
        // One more texel than the width, and one more row than the height: reading a texel together with its right and
        // lower neighbours never leaves the memory.
        int stride = 0;
        std::vector<uint32_t> texels;

        const uint32_t* Row(int y) const { return &texels[size_t(y) * stride]; }
    };
    struct Area {
        int left, top, right, bottom;
    };

    explicit Reductions(const Pixels& pixels);

    int Width() const { return mLevels[0].width; }
    int Height() const { return mLevels[0].height; }
    bool IsOpaque() const { return mOpaque; }

    // Where the full picture is opaque or empty. Computed on first use.
    const AlphaMap& Alpha();

    // Replaces a part of the picture in all copies. Throws std::out_of_range when it doesn't fit in.
    void Update(int x, int y, const Pixels& part);

    // Which copy to draw from when `shrink` pixels of the picture fall on one of the screen.
    int LevelFor(float shrink) const;
    // The picture halved `level` times.
    const Level& At(int level);
    // The texels of a copy that an area of the picture reaches.
    Area AreaAt(int level, Area area) const;

private:
    void Store(int x, int y, const Pixels& part);
    void Halve(const Level& from, Level& to, Area area);

    std::vector<Level> mLevels;
    std::optional<AlphaMap> mAlpha;
    bool mOpaque = true;
};
