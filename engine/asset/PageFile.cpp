/*
 * Packs the pixels of a page into bytes and back. The header is written byte by byte, so it is the
 * same on every machine, and DecodePage checks the size it claims before it makes room for the
 * pixels.
 */
#include "engine/asset/PageFile.h"

#include <zstd.h>

namespace {

constexpr size_t headerBytes = 8;
// Higher levels take several times as long to pack and save next to nothing.
constexpr int compressionLevel = 9;
// Larger pages fit on no graphics card, and few of that size into memory.
constexpr uint32_t largestSide = 16384, mostPixels = 8192 * 8192;

[[noreturn]] void Fail(std::string_view reason) {
    throw std::runtime_error(fmt::format("not a readable page: {}", reason));
}

void WriteNumber(char* to, uint32_t number) {
    for (int i = 0; i < 4; ++i) to[i] = char(number >> 8 * i);
}

uint32_t ReadNumber(const char* from) {
    uint32_t number = 0;
    // The step through uint8_t matters where char is signed: a byte of 0xFF would otherwise become
    // 0xFFFFFFFF and set all the higher bits. The bytes 2, 1, 0, 0 give 258.
    for (int i = 0; i < 4; ++i) number |= uint32_t(uint8_t(from[i])) << 8 * i;
    return number;
}

}  // namespace

std::string EncodePage(const Pixels& pixels) {
    std::string file(headerBytes + ZSTD_compressBound(pixels.rgba.size()), '\0');
    WriteNumber(&file[0], uint32_t(pixels.width));
    WriteNumber(&file[4], uint32_t(pixels.height));
    size_t size = ZSTD_compress(&file[headerBytes], file.size() - headerBytes, pixels.rgba.data(), pixels.rgba.size(),
                                compressionLevel);
    if (ZSTD_isError(size)) throw std::runtime_error(fmt::format("can't pack a page: {}", ZSTD_getErrorName(size)));
    return file.substr(0, headerBytes + size);
}

Pixels DecodePage(std::string_view file) {
    if (file.size() < headerBytes) Fail("it ends too early");
    uint32_t width = ReadNumber(&file[0]), height = ReadNumber(&file[4]);
    // The sides are checked before their product, which therefore can't overflow: at most 16384 *
    // 16384, or 2 to the power of 28. A page of 16384x4096 just passes, one of 16384x8192 doesn't.
    if (std::min(width, height) == 0 || std::max(width, height) > largestSide || width * height > mostPixels)
        Fail(fmt::format("it claims a size of {}x{}", width, height));
    file.remove_prefix(headerBytes);

    // Setting one up takes as long as unpacking a small page.
    thread_local const std::unique_ptr<ZSTD_DCtx, decltype(&ZSTD_freeDCtx)> unpacker(ZSTD_createDCtx(), ZSTD_freeDCtx);
    if (!unpacker) throw std::bad_alloc();
    Pixels pixels{int(width), int(height)};
    // The capacity is exactly that of the claimed size, so data with more pixels ends in an error
    // from Zstandard; data with fewer succeeds and is caught by comparing the sizes.
    size_t size = ZSTD_decompressDCtx(unpacker.get(), pixels.rgba.data(), pixels.rgba.size(), file.data(), file.size());
    if (ZSTD_isError(size)) Fail(ZSTD_getErrorName(size));
    if (size != pixels.rgba.size()) Fail("it has too few pixels");
    return pixels;
}
