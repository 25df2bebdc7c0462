// Draws into memory, on machines without a graphics card and in tests. SDL's own software renderer takes more than twice
// as long for a battle of turned and reduced pictures and shows them jagged, so this one fills its pixels itself.
#pragma once

#include "engine/draw/Occlusion.h"
#include "engine/draw/Raster.h"
#include "engine/draw/Renderer.h"

class SoftwareRenderer : public Renderer {
public:
    SoftwareRenderer(int width, int height);

    std::shared_ptr<Texture> CreateTexture(const Pixels& pixels) override;
    Vec2 Size() const override { return {float(mWidth), float(mHeight)}; }

    void Begin(Color background) override;
    void Draw(const Texture& texture, Rect source, const Affine& place, Color tint, Effects effects) override;
    void Fill(const Affine& place, Color color, Effects effects) override;
    void FillTriangles(std::span<const Corner> corners, Effects effects) override;
    void PushClip(Rect area) override;
    void PopClip() override;
    void End() override { PaintPieces(); }

    Pixels Capture() override;
    // Resizes the buffer and discards its content.
    void Resize(int width, int height);

protected:
    // The pixels of a row: red, green, blue and alpha, colours multiplied by alpha.
    const uint32_t* Row(int y) const { return &mPixels[size_t(y) * mWidth]; }

private:
    using Painting = std::function<void(const raster::Target&)>;
    // Something drawn in this frame. It is painted when the frame ends, because only then is it known what hides it.
    struct Piece {
        PixelArea area;
        PlacedAlpha alpha;
        Painting paint;
    };

    void Add(const PixelArea& area, const PlacedAlpha& alpha, Painting paint);
    void PaintPieces();

    int mWidth = 0, mHeight = 0;
    std::vector<uint32_t> mPixels;
    std::vector<PixelArea> mClips;
    std::vector<Piece> mPieces;  // from back to front
};
