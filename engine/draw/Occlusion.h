// Occlusion culling: finds what is hidden behind opaque pictures, so that the software renderer doesn't paint it. In a
// crowded fight that is more than half of all pixels.
#pragma once

#include "engine/draw/AlphaMap.h"
#include "engine/draw/Placement.h"

// Tells where something on the screen is opaque and where it is empty.
class PlacedAlpha {
public:
    // Something without a picture: opaque everywhere, or nowhere.
    explicit PlacedAlpha(bool isOpaque) : mCanBeOpaque(isOpaque) {}
    // The part `source` of a picture. Each pixel is blended from neighbouring texels of a reduced copy, which are as wide
    // as `texel` texels of the picture. Where the picture is opaque, this is opaque too if `canBeOpaque` is set.
    PlacedAlpha(const AlphaMap& picture, Rect source, const Placement& placement, int texel, bool canBeOpaque);

    AlphaMap::Kind In(const PixelArea& area) const;

private:
    bool mCanBeOpaque, mIsUpright = true;
    const AlphaMap* mPicture = nullptr;
    Affine mToTexels;
    // How far from its own place in the picture a pixel may take its colour.
    float mReach = 0;
    // The texels that may be visible at all.
    float mLeft = 0, mTop = 0, mRight = 0, mBottom = 0;
};

class Occlusion {
public:
    Occlusion(int width, int height);

    // Adds what is drawn in an area of the screen. Call it from front to back. Returns the rectangles in which the
    // drawing is visible; they are valid until the next call.
    const std::vector<PixelArea>& Add(const PixelArea& area, const PlacedAlpha& alpha);

private:
    // The screen is divided into square tiles. Each is hidden as a whole or not at all.
    static constexpr int kTile = 16;

    int mWidth, mHeight, mColumns;
    std::vector<char> mIsHidden;
    std::vector<PixelArea> mVisible, mRow;
};
