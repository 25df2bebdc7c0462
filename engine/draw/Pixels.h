// A picture in memory: rows from top to bottom, four bytes a pixel (red, green, blue, alpha), colours not multiplied
// by their alpha.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), rgba(size_t(width) * height * 4) {}

    uint8_t* At(int x, int y) { return &rgba[(size_t(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &rgba[(size_t(y) * width + x) * 4]; }
};

// Converts premultiplied alpha to straight alpha.
void DivideByAlpha(Pixels& pixels);

// Reads a PNG or another common picture format. Throws std::runtime_error when the bytes are no picture.
Pixels DecodePicture(std::span<const uint8_t> file);
// The bytes of a PNG file; equal pixels give equal bytes.
std::vector<uint8_t> EncodePng(const Pixels& pixels);
