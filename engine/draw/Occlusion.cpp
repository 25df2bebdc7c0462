/*
 * Finds out which parts of each drawing still show when drawings are added from front to back.
 * PlacedAlpha maps an area of the screen back to the texels that may colour it and asks the
 * AlphaMap what they hold. Occlusion keeps a flag for each tile, sets it once a single drawing
 * fills the tile with opaque pixels, and skips flagged tiles from then on. The tiles that remain
 * are joined into rectangles, first along a row and then downwards.
 */
#include "engine/draw/Occlusion.h"

using Kind = AlphaMap::Kind;

PlacedAlpha::PlacedAlpha(const AlphaMap& picture, Rect source, const Placement& placement, int texel, bool canBeOpaque)
    : mCanBeOpaque(canBeOpaque),
      mIsUpright(placement.upright),
      mPicture(&picture),
      mToTexels(Affine{source.w, 0, 0, source.h, source.x, source.y} * placement.quad.Inverse()),
      mReach(1.5f * float(texel)) {
    // A texel of a reduced copy also holds what lies beside the source.
    const float rim = float(texel - 1);
    // With `texel` 4, a reduced texel may mix in up to 3 texels from beside the source, but none
    // from beyond the picture.
    mLeft = std::max(source.x - rim, 0.f), mRight = std::min(source.x + source.w + rim, float(picture.Width()));
    mTop = std::max(source.y - rim, 0.f), mBottom = std::min(source.y + source.h + rim, float(picture.Height()));
}

Kind PlacedAlpha::In(const PixelArea& area) const {
    if (!mPicture) return mCanBeOpaque ? Kind::opaque : Kind::mixed;
    const Vec2 half = Vec2{float(area.right - area.left), float(area.bottom - area.top)} / 2;
    const Vec2 middle = mToTexels * (Vec2{float(area.left), float(area.top)} + half);
    // Half the size of the upright box around the turned area. For an upright 16-pixel tile in its
    // own size, with `texel` 1, that is 8 + 1.5 texels to each side.
    const float reachX = std::abs(mToTexels.a) * half.x + std::abs(mToTexels.c) * half.y + mReach;
    const float reachY = std::abs(mToTexels.b) * half.x + std::abs(mToTexels.d) * half.y + mReach;
    const float left = std::max(middle.x - reachX, mLeft), right = std::min(middle.x + reachX, mRight);
    const float top = std::max(middle.y - reachY, mTop), bottom = std::min(middle.y + reachY, mBottom);
    // Negated so that NaN counts as empty too.
    if (!(left < right && top < bottom)) return Kind::empty;
    const Kind kind = mPicture->Of(int(left), int(top), int(std::ceil(right)), int(std::ceil(bottom)));
    if (kind != Kind::opaque) return kind;
    // The edges of a turned picture are soft.
    const bool isInside = left > mLeft && right < mRight && top > mTop && bottom < mBottom;
    return mCanBeOpaque && (mIsUpright || isInside) ? Kind::opaque : Kind::mixed;
}

// Rounds up: 100 pixels need 7 columns, the last of them 4 pixels wide.
Occlusion::Occlusion(int width, int height)
    : mWidth(width),
      mHeight(height),
      mColumns((width + kTile - 1) / kTile),
      mIsHidden(size_t(mColumns) * ((height + kTile - 1) / kTile)) {}

// The area must lie on the screen, since its tile numbers index mIsHidden directly.
const std::vector<PixelArea>& Occlusion::Add(const PixelArea& area, const PlacedAlpha& alpha) {
    mVisible.clear();
    for (int row = area.top / kTile; row * kTile < area.bottom; ++row) {
        mRow.clear();
        for (int column = area.left / kTile; column * kTile < area.right; ++column) {
            char& isHidden = mIsHidden[size_t(row) * mColumns + column];
            if (isHidden) continue;
            // Cut to the screen, or a tile at its right or lower edge could never equal `part` and
            // be hidden.
            const PixelArea tile{column * kTile, row * kTile, std::min((column + 1) * kTile, mWidth),
                                 std::min((row + 1) * kTile, mHeight)};
            const Kind kind = alpha.In(tile);
            if (kind == Kind::empty) continue;
            const PixelArea part{std::max(tile.left, area.left), std::max(tile.top, area.top),
                                 std::min(tile.right, area.right), std::min(tile.bottom, area.bottom)};
            // Two drawings that each cover half of a tile don't hide it together.
            isHidden = kind == Kind::opaque && part == tile;
            if (!mRow.empty() && mRow.back().right == part.left) {
                mRow.back().right = part.right;
            } else {
                mRow.push_back(part);
            }
        }
        for (const PixelArea& part : mRow) {
            // Only parts of equal width join, so the result stays a set of rectangles: an open
            // area of 40x40 pixels comes back as one, not as three rows.
            auto above = std::ranges::find_if(mVisible, [&](const PixelArea& other) {
                return other.bottom == part.top && other.left == part.left && other.right == part.right;
            });
            if (above == mVisible.end()) {
                mVisible.push_back(part);
            } else {
                above->bottom = part.bottom;
            }
        }
    }
    return mVisible;
}
