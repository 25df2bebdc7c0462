/*
 * Collects everything drawn in a frame as pieces and paints them into one pixel buffer when the
 * frame ends or a capture is asked for. Each drawing call works out the pixels its piece may
 * touch, cut to the clip on top of the stack, and keeps a closure that paints it. PaintPieces then
 * looks from front to back for what stays visible and paints that from back to front. Corners and
 * clips arrive with y up and are turned to rows counted from the top.
 */
#include "engine/draw/SoftwareRenderer.h"

#include <cassert>
#include <cstring>

namespace {

class SoftwareTexture : public Texture {
public:
    explicit SoftwareTexture(const Pixels& pixels) : mPicture(std::make_shared<Reductions>(pixels)) {}
    int Width() const override { return mPicture->Width(); }
    int Height() const override { return mPicture->Height(); }
    void Update(int x, int y, const Pixels& part) override {
        // What has already been drawn in this frame keeps the old picture.
        if (mPicture.use_count() > 1) mPicture = std::make_shared<Reductions>(*mPicture);
        // With a count of one no waiting piece holds the picture, so it changes in place without a
        // copy.
        mPicture->Update(x, y, part);
    }
    // Shared with what is yet to be painted.
    const std::shared_ptr<Reductions>& Picture() const { return mPicture; }

private:
    std::shared_ptr<Reductions> mPicture;
};

}  // namespace

std::unique_ptr<Renderer> Renderer::OpenHidden(int width, int height) {
    return std::make_unique<SoftwareRenderer>(width, height);
}

SoftwareRenderer::SoftwareRenderer(int width, int height) {
    Resize(width, height);
}

void SoftwareRenderer::Resize(int width, int height) {
    mWidth = width, mHeight = height;
    // The extra raster::kBlock pixels lie behind the last row; Capture leaves them out.
    mPixels.assign(size_t(width) * height + raster::kBlock, 0);
    mClips.assign(1, {0, 0, width, height});
}

std::shared_ptr<Texture> SoftwareRenderer::CreateTexture(const Pixels& pixels) {
    return std::make_shared<SoftwareTexture>(pixels);
}

void SoftwareRenderer::Begin(Color background) {
    mClips.resize(1);
    mPieces.clear();
    // A transparent background would let the last frame shine through.
    if (background.a < 1) std::ranges::fill(mPixels, 0);
    Fill({float(mWidth), 0, 0, float(mHeight), 0, 0}, background, {});
}

void SoftwareRenderer::Draw(const Texture& texture, Rect source, const Affine& place, Color tint, Effects effects) {
    auto& picture = static_cast<const SoftwareTexture&>(texture).Picture();
    source = source.Overlap({0, 0, float(picture->Width()), float(picture->Height())});
    // Written as a negation so that an alpha that is NaN is turned away too.
    if (source.w == 0 || source.h == 0 || !(tint.a > 0)) return;
    Placement placement(source, place, mHeight);
    if (placement.IsEmpty()) return;
    // The reduction level becomes a factor, so level 2 gives 1 << 2 = 4. A tint below full alpha
    // or additive blending lets what lies behind show through, whatever the picture's own alpha.
    PlacedAlpha alpha(picture->Alpha(), source, placement, 1 << picture->LevelFor(placement.shrink),
                      tint.a >= 1 && !effects.additive);
    // The closure copies the shared pointer, which raises the count that Update looks at.
    Add(placement.AreaIn(mClips.back()), alpha,
        [=](const raster::Target& target) { raster::Draw(target, placement, *picture, source, tint, effects); });
}

void SoftwareRenderer::Fill(const Affine& place, Color color, Effects effects) {
    Placement placement({0, 0, 1, 1}, place, mHeight);
    if (placement.IsEmpty()) return;
    Add(placement.AreaIn(mClips.back()), PlacedAlpha(placement.upright && color.a >= 1 && !effects.additive),
        [=](const raster::Target& target) { raster::Fill(target, placement, color, effects); });
}

void SoftwareRenderer::FillTriangles(std::span<const Corner> corners, Effects effects) {
    // Corners left over after the last full three are ignored: 7 corners make two triangles.
    for (size_t i = 0; i + 3 <= corners.size(); i += 3) {
        std::array triangle{corners[i], corners[i + 1], corners[i + 2]};
        for (Corner& corner : triangle) corner.point.y = mHeight - corner.point.y;
        auto [left, right] = std::minmax({triangle[0].point.x, triangle[1].point.x, triangle[2].point.x});
        auto [top, bottom] = std::minmax({triangle[0].point.y, triangle[1].point.y, triangle[2].point.y});
        // An infinite corner makes this sum infinite or NaN, and such a triangle has no usable
        // area.
        if (!std::isfinite(right - left + bottom - top)) continue;
        Add(PixelArea::Inside({left, top, right - left, bottom - top}, mClips.back()), PlacedAlpha(false),
            [=](const raster::Target& target) { raster::FillTriangle(target, triangle, effects); });
    }
}

void SoftwareRenderer::Add(const PixelArea& area, const PlacedAlpha& alpha, Painting paint) {
    if (area.left < area.right && area.top < area.bottom) mPieces.push_back({area, alpha, std::move(paint)});
}

void SoftwareRenderer::PaintPieces() {
    Occlusion occlusion(mWidth, mHeight);
    std::vector<std::pair<PixelArea, const Piece*>> visible;  // from front to back
    // The list keeps pointers into mPieces, so no piece may be added before painting is done.
    for (const Piece& piece : mPieces | std::views::reverse)
        for (const PixelArea& area : occlusion.Add(piece.area, piece.alpha)) visible.emplace_back(area, &piece);
    for (auto& [area, piece] : visible | std::views::reverse) piece->paint({mPixels.data(), mWidth, area});
    mPieces.clear();
}

void SoftwareRenderer::PushClip(Rect area) {
    // From the lower edge to the upper one: y 100 and height 50 on a screen of 600 become 450.
    area.y = mHeight - area.y - area.h;
    // Cut to the enclosing clip, because drawing looks only at the top of the stack.
    mClips.push_back(PixelArea::Inside(area, mClips.back()));
}

void SoftwareRenderer::PopClip() {
    // The first clip is the whole screen and has to stay, since each drawing call reads the last
    // one.
    assert(mClips.size() > 1);
    mClips.pop_back();
}

Pixels SoftwareRenderer::Capture() {
    // Lets a capture before End show what was drawn so far.
    PaintPieces();
    Pixels pixels(mWidth, mHeight);
    std::memcpy(pixels.rgba.data(), mPixels.data(), pixels.rgba.size());
    DivideByAlpha(pixels);
    return pixels;
}
