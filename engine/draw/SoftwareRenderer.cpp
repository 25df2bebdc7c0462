#include "engine/draw/SoftwareRenderer.h"

#include <cassert>
#include <cstring>

namespace {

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

}  // namespace

std::unique_ptr<Renderer> Renderer::OpenHidden(int width, int height) {
    return std::make_unique<SoftwareRenderer>(width, height);
}

SoftwareRenderer::SoftwareRenderer(int width, int height) {
    Resize(width, height);
}

void SoftwareRenderer::Resize(int width, int height) {
    mWidth = width, mHeight = height;
    mPixels.assign(size_t(width) * height + raster::kBlock, 0);
    mClips.assign(1, {0, 0, width, height});
}

std::shared_ptr<Texture> SoftwareRenderer::CreateTexture(const Pixels& pixels) {
    return std::make_shared<SoftwareTexture>(pixels);
}

void SoftwareRenderer::Begin(Color background) {
    mClips.resize(1);
    std::fill(mPixels.begin(), mPixels.end(), raster::PixelOf(background));
}

void SoftwareRenderer::Draw(const Texture& texture, Rect source, const Affine& place, Color tint, Effects effects) {
    Reductions& picture = static_cast<const SoftwareTexture&>(texture).Picture();
    source = source.Overlap({0, 0, float(picture.Width()), float(picture.Height())});
    if (source.w == 0 || source.h == 0) return;
    Placement placement(source, place, mHeight);
    if (!placement.IsEmpty()) raster::Draw(Target(), placement, picture, source, tint, effects);
}

void SoftwareRenderer::Fill(const Affine& place, Color color, Effects effects) {
    Placement placement({0, 0, 1, 1}, place, mHeight);
    if (!placement.IsEmpty()) raster::Fill(Target(), placement, color, effects);
}

void SoftwareRenderer::FillTriangles(std::span<const Corner> corners, Effects effects) {
    for (size_t i = 0; i + 3 <= corners.size(); i += 3) {
        std::array triangle{corners[i], corners[i + 1], corners[i + 2]};
        for (Corner& corner : triangle) corner.point.y = mHeight - corner.point.y;
        raster::FillTriangle(Target(), triangle, effects);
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
    std::memcpy(pixels.rgba.data(), mPixels.data(), pixels.rgba.size());
    DivideByAlpha(pixels);
    return pixels;
}
