/*
 * Converts between picture files in memory and plain RGBA pixels, by means of SDL. DecodePicture
 * recognises the format by content, checks a PNG's claimed size, decodes, and brings the result
 * into one layout. EncodePng goes the other way and lets SDL write into a Sink instead of a file.
 * Failures leave as exceptions, and the unique_ptr owners free surfaces and streams on the way.
 */
#include "engine/draw/Pixels.h"

#include <SDL_image.h>

#include <cstring>

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// `Is` looks at the content of a stream, `Load` decodes it.
struct Format {
    int (*Is)(SDL_RWops*);
    SDL_Surface* (*Load)(SDL_RWops*);
};
// Only the formats that pictures on the net have: the decoders of old ones trust their input too much.
constexpr Format kFormats[] = {{IMG_isPNG, IMG_LoadPNG_RW},
                               {IMG_isJPG, IMG_LoadJPG_RW},
                               {IMG_isWEBP, IMG_LoadWEBP_RW},
                               {IMG_isBMP, IMG_LoadBMP_RW}};

// Larger pictures fit on no graphics card, and few of that size into memory.
constexpr uint32_t kLargestSide = 16384, kMostPixels = 8192 * 8192;

[[noreturn]] void Fail(const std::string& reason) {
    throw std::runtime_error("not a readable picture: " + reason);
}

// The decoder would reserve whatever memory a broken header asks for.
void CheckPngSize(std::span<const uint8_t> file) {
    // Width and height end at byte 24, behind the signature and the length and type of the first
    // chunk.
    if (file.size() < 24) Fail("it ends too early");
    auto number = [&](size_t at) {
        // PNG stores the highest byte first: 0, 0, 1, 0 is 256.
        return uint32_t(file[at]) << 24 | uint32_t(file[at + 1]) << 16 | uint32_t(file[at + 2]) << 8 | file[at + 3];
    };
    uint32_t width = number(16), height = number(20);
    // The sides are checked before the product, which then is at most 2 to the 28th and fits into
    // 32 bits. Without that, 65536 x 65536 would wrap to 0 and pass.
    if (width > kLargestSide || height > kLargestSide || width * height > kMostPixels)
        Fail(fmt::format("it claims a size of {}x{}", width, height));
}

// Takes what SDL writes.
struct Sink {
    std::vector<uint8_t> bytes;
    size_t at = 0;
    SDL_RWops ops{};

    Sink() {
        ops.type = SDL_RWOPS_UNKNOWN;
        // The callbacks find the Sink by this address, so it must stay in its place while `ops` is
        // in use.
        ops.hidden.unknown.data1 = this;
        ops.size = [](SDL_RWops* ops) { return Sint64(Of(ops).bytes.size()); };
        ops.seek = [](SDL_RWops* ops, Sint64 offset, int whence) {
            Sink& sink = Of(ops);
            Sint64 base = whence == RW_SEEK_SET ? 0 : Sint64(whence == RW_SEEK_CUR ? sink.at : sink.bytes.size());
            if (base + offset < 0) return Sint64(-1);
            // May lie behind the end; the next write fills the gap with zeros.
            sink.at = size_t(base + offset);
            return Sint64(sink.at);
        };
        ops.read = [](SDL_RWops*, void*, size_t, size_t) { return size_t(0); };
        ops.write = [](SDL_RWops* ops, const void* data, size_t size, size_t count) {
            Sink& sink = Of(ops);
            // Grows only when needed: after a seek back, a write replaces bytes and keeps those
            // behind them.
            sink.bytes.resize(std::max(sink.bytes.size(), sink.at + size * count));
            // With nothing to write, `at` may equal the size, where there is no element to point
            // to.
            if (size * count > 0) std::memcpy(&sink.bytes[sink.at], data, size * count);
            sink.at += size * count;
            return count;
        };
        ops.close = [](SDL_RWops*) { return 0; };
    }
    static Sink& Of(SDL_RWops* ops) { return *static_cast<Sink*>(ops->hidden.unknown.data1); }
};

}  // namespace

void DivideByAlpha(Pixels& pixels) {
    for (size_t i = 0; i < pixels.rgba.size(); i += 4) {
        uint8_t* pixel = &pixels.rgba[i];
        int alpha = pixel[3];
        // Alpha 0 would divide by zero, and 255 changes nothing.
        if (alpha == 0 || alpha == 255) continue;
        // Adding half the alpha rounds to the nearest: 64 at alpha 128 gives (16320 + 64) / 128 =
        // 128. The limit catches colours brighter than their alpha allows.
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = uint8_t(std::min(255, (pixel[channel] * 255 + alpha / 2) / alpha));
    }
}

Pixels DecodePicture(std::span<const uint8_t> file) {
    // SDL takes the size as an int.
    if (file.empty() || file.size() > size_t(INT32_MAX)) Fail("it is empty or far too large");
    std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> ops(SDL_RWFromConstMem(file.data(), int(file.size())),
                                                           SDL_RWclose);
    if (!ops) Fail(SDL_GetError());
    // SDL_image's checks put the stream back where it was, so they can be asked in turn and the
    // decoder still starts at the beginning.
    auto format = std::find_if(std::begin(kFormats), std::end(kFormats), [&](auto& f) { return f.Is(ops.get()); });
    if (format == std::end(kFormats)) Fail("its format is unknown");
    if (format->Is == IMG_isPNG) CheckPngSize(file);

    Surface loaded(format->Load(ops.get()), SDL_FreeSurface);
    if (!loaded) Fail(SDL_GetError());
    // RGBA32 means this order of bytes in memory on any processor.
    Surface surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!surface) Fail(SDL_GetError());

    Pixels pixels(surface->w, surface->h);
    // Row by row, because SDL may pad the rows of a surface: its pitch can exceed four bytes a
    // pixel.
    for (int y = 0; y < pixels.height; ++y)
        std::memcpy(pixels.At(0, y), static_cast<uint8_t*>(surface->pixels) + size_t(y) * surface->pitch,
                    size_t(pixels.width) * 4);
    return pixels;
}

std::vector<uint8_t> EncodePng(const Pixels& pixels) {
    // SDL only reads them.
    Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(pixels.rgba.data()), pixels.width,
                                                       pixels.height, 32, pixels.width * 4, SDL_PIXELFORMAT_RGBA32),
                    SDL_FreeSurface);
    Sink sink;
    if (!surface || IMG_SavePNG_RW(surface.get(), &sink.ops, 0) != 0)
        throw std::runtime_error(
            fmt::format("can't write a picture of {}x{}: {}", pixels.width, pixels.height, SDL_GetError()));
    // A member isn't moved by a plain return, so without std::move the whole file would be copied.
    return std::move(sink.bytes);
}
