/*
 * The constructor boils the texels down to one signed run length per cell, and Of() judges an area
 * from those runs without touching the texels again. A run at the area's leftmost column already
 * tells how far it reaches to the right, so a query reads one number per row of cells, however
 * wide the area is.
 */
#include "engine/draw/AlphaMap.h"

AlphaMap::AlphaMap(const uint32_t* texels, int width, int height, int stride)
    : mWidth(width),
      mHeight(height),
      mColumns((width + kCell - 1) / kCell),
      mRuns(size_t(mColumns) * ((height + kCell - 1) / kCell)) {
    // The bits that all texels of a column in a row of cells share, and those that any has.
    std::vector<uint32_t> all(width), any(width);
    for (int top = 0; top < height; top += kCell) {
        std::ranges::fill(all, ~0u);
        std::ranges::fill(any, 0u);
        for (int y = top; y < std::min(top + kCell, height); ++y) {
            const uint32_t* row = texels + size_t(y) * stride;
            for (int x = 0; x < width; ++x) all[x] &= row[x], any[x] |= row[x];
        }
        int8_t* runs = &mRuns[size_t(top / kCell) * mColumns];
        for (int column = mColumns - 1, run = 0; column >= 0; --column) {
            uint32_t shared = ~0u, some = 0;
            for (int x = column * kCell; x < std::min((column + 1) * kCell, width); ++x)
                shared &= all[x], some |= any[x];
            // Alpha is the top byte. Empty asks for whole texels of 0, colours included.
            bool isOpaque = shared >> 24 == 255, isEmpty = some == 0;
            // A change of kind starts a new run: an opaque cell left of a run of -3 gives
            // clamp(-2, 1, 127) = 1.
            run = isOpaque ? std::clamp(run + 1, 1, INT8_MAX) : isEmpty ? std::clamp(run - 1, -INT8_MAX, -1) : 0;
            runs[column] = int8_t(run);
        }
    }
}

AlphaMap::Kind AlphaMap::Of(int left, int top, int right, int bottom) const {
    const int column = left / kCell, columns = (right - 1) / kCell - column + 1;
    int least = INT8_MAX, most = -INT8_MAX;
    for (int row = top / kCell; row <= (bottom - 1) / kCell; ++row) {
        int run = mRuns[size_t(row) * mColumns + column];
        least = std::min(least, run), most = std::max(most, run);
    }
    // An area from x = 3 to 9 touches columns 0 to 2, so each row needs a run of at least 3, or at
    // most -3, at column 0.
    return least >= columns ? Kind::opaque : most <= -columns ? Kind::empty : Kind::mixed;
}
