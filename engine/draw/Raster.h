// The inner loops of drawing in software: rows of pixels that are blended over others, eight at a time. Everything that
// takes time in a frame happens here, and nothing else does.
#pragma once

#include "engine/draw/Placement.h"
#include "engine/draw/Reductions.h"
#include "engine/draw/Renderer.h"

// A namespace of its own, because these short names would clash elsewhere.
namespace raster {

// How many pixels are read and written at once. Source and target buffers need that much padding at their end.
constexpr int kBlock = 8;

// The buffer that is drawn into: RGBA with premultiplied alpha.
struct Target {
    uint32_t* pixels;
    int width;
    // Only these pixels are painted. They must all lie in the area that the drawing may touch.
    PixelArea area;

    uint32_t* At(int x, int y) const { return pixels + size_t(y) * width + x; }
};

// Converts a row of straight-alpha pixels to premultiplied alpha.
void MultiplyByAlpha(uint32_t* to, const uint8_t* rgba, int count);

// The part `source` of a picture, smoothly scaled, turned and mirrored.
void Draw(const Target& target, const Placement& placement, Reductions& picture, Rect source, Color tint,
          Effects effects);
// Fills the placement with one colour.
void Fill(const Target& target, const Placement& placement, Color color, Effects effects);
// Fills a triangle, interpolating the colours of its corners (given with y down). Triangles that share an edge share no
// pixel.
void FillTriangle(const Target& target, std::array<Corner, 3> corners, Effects effects);

}  // namespace raster
