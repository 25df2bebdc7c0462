// The inner loops of drawing in software: rows of pixels that are blended over others, eight at a time. Everything that
// takes time in a frame happens here, and nothing else does.
#pragma once

#include "engine/draw/Placement.h"
#include "engine/draw/Reductions.h"
#include "engine/draw/Renderer.h"

// Short names that would get into the way elsewhere.
namespace raster {

// How many pixels are read and written at once. Memory that is drawn from or into has that many more at its end.
constexpr int kBlock = 8;

// What is drawn into: red, green, blue and alpha, colours multiplied by alpha.
struct Target {
    uint32_t* pixels;
    int width;
    PixelArea clip;

    uint32_t* At(int x, int y) const { return pixels + size_t(y) * width + x; }
};

// A colour as such a pixel.
uint32_t PixelOf(Color color);
// A row of ordinary pixels as such ones.
void MultiplyByAlpha(uint32_t* to, const uint8_t* rgba, int count);

// The part `source` of a picture, smoothly scaled, turned and mirrored.
void Draw(const Target& target, const Placement& placement, Reductions& picture, Rect source, Color tint,
          Effects effects);
// One colour.
void Fill(const Target& target, const Placement& placement, Color color, Effects effects);
// Colours that run from corner to corner, which are given with y down. Triangles that share an edge share no pixel.
void FillTriangle(const Target& target, std::array<Corner, 3> corners, Effects effects);

}  // namespace raster
