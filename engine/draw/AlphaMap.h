// Says which parts of a picture are opaque and which are empty, without looking at every texel.
#pragma once

#include <cstdint>
#include <vector>

class AlphaMap {
public:
    enum class Kind { mixed, opaque, empty };

    // Rows of `stride` texels, their colours multiplied by their alpha.
    AlphaMap(const uint32_t* texels, int width, int height, int stride);

    int Width() const { return mWidth; }
    int Height() const { return mHeight; }

    // What all texels of an area are. It must lie in the picture; `right` and `bottom` are exclusive. The answer is rough:
    // an area may be called mixed because of the next three texels around it, or because it is wider than 500 texels.
    Kind Of(int left, int top, int right, int bottom) const;

private:
    // The picture is divided into cells of 4 x 4 texels.
    static constexpr int kCell = 4;

    int mWidth, mHeight, mColumns;
    // For each cell, how many cells from it on to the right are opaque, or minus the number of those that are empty.
    std::vector<int8_t> mRuns;
};
