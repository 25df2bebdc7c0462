#include "engine/draw/SoftwareRenderer.h"

#include <cassert>
#include <cstring>

#include "engine/draw/Raster.h"

using namespace raster;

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

// The pixels of a row that lie in the unit square, or in one that is larger by a margin.
struct Stretch {
    int from, to;

    Stretch(Vec2 start, Vec2 step, Vec2 margin, int count) {
        float first = 0, last = float(count - 1);
        auto limit = [&](float value, float step, float margin) {
            if (std::abs(step) < 1e-9f) {
                if (value < -margin || value > 1 + margin) last = -1;
                return;
            }
            float a = (-margin - value) / step, b = (1 + margin - value) / step;
            first = std::max(first, std::min(a, b));
            last = std::min(last, std::max(a, b));
        };
        limit(start.x, step.x, margin.x);
        limit(start.y, step.y, margin.y);
        bool isEmpty = !(first <= last);
        from = isEmpty ? 0 : int(std::ceil(first));
        to = isEmpty ? 0 : int(last) + 1;
    }
};

bool IsWhole(Rect rect) {
    auto whole = [](float value) { return value == std::floor(value); };
    return whole(rect.x) && whole(rect.y) && whole(rect.w) && whole(rect.h);
}

}  // namespace

std::unique_ptr<Renderer> Renderer::OpenHidden(int width, int height) {
    return std::make_unique<SoftwareRenderer>(width, height);
}

SoftwareRenderer::SoftwareRenderer(int width, int height) {
    Resize(width, height);
}

void SoftwareRenderer::Resize(int width, int height) {
    mWidth = width, mHeight = height;
    // Pixels are read in pairs, so one more follows the last.
    mPixels.assign(size_t(width) * height + 1, 0);
    mClips.assign(1, {0, 0, width, height});
}

std::shared_ptr<Texture> SoftwareRenderer::CreateTexture(const Pixels& pixels) {
    return std::make_shared<SoftwareTexture>(pixels);
}

void SoftwareRenderer::Begin(Color background) {
    mClips.resize(1);
    Pair color = Mix(background, 0)(Both(255, 255));
    uint32_t pixels[2];
    Store(pixels, color, 2);
    std::fill(mPixels.begin(), mPixels.end(), pixels[0]);
}

void SoftwareRenderer::Draw(const Texture& texture, Rect source, const Affine& place, Color tint, float flash) {
    Reductions& picture = static_cast<const SoftwareTexture&>(texture).Picture();
    source = source.Overlap({0, 0, float(picture.Width()), float(picture.Height())});
    if (source.w == 0 || source.h == 0) return;
    Placement placement(source, place, mHeight);
    Mix mix(tint, flash);
    if (placement.IsEmpty() || mix.scale[3] == 0) return;

    const Affine& quad = placement.quad;
    if (quad.a == source.w && quad.d == source.h && IsWhole(source)) {
        PixelArea area = PixelArea::Inside({quad.x, quad.y, quad.a, quad.d}, mClips.back());
        if (area.left >= area.right) return;
        int moveX = int(source.x) - int(quad.x), moveY = int(source.y) - int(quad.y);
        for (int y = area.top; y < area.bottom; ++y) {
            const uint32_t* from = picture.At(0).Row(y + moveY) + area.left + moveX;
            uint32_t* to = &mPixels[size_t(y) * mWidth + area.left];
            if (picture.IsOpaque() && mix.isPlain)
                std::copy_n(from, area.right - area.left, to);
            else
                Blend(to, area.right - area.left, Copied{from}, mix);
        }
        return;
    }
    int level = picture.LevelFor(placement.shrink);
    Paint(placement, Sampled(picture.At(level), source, 1.f / (1 << level), mix));
}

void SoftwareRenderer::Fill(const Affine& place, Color color) {
    Placement placement({0, 0, 1, 1}, place, mHeight);
    if (placement.IsEmpty()) return;
    Paint(placement, Plain(color));
}

template <class Source>
void SoftwareRenderer::Paint(const Placement& placement, const Source& asked) {
    const Affine& quad = placement.quad;
    const PixelArea& clip = mClips.back();
    Affine toSquare = quad.Inverse();
    Source source = asked;
    source.Turn(toSquare);

    // Softened edges reach half a pixel further.
    float soft = placement.upright ? 0 : 0.5f;
    float width = std::abs(quad.a) + std::abs(quad.c), height = std::abs(quad.b) + std::abs(quad.d);
    float left = quad.x + std::min(quad.a, 0.f) + std::min(quad.c, 0.f);
    float top = quad.y + std::min(quad.b, 0.f) + std::min(quad.d, 0.f);
    PixelArea area = PixelArea::Inside({left - soft * 2, top - soft * 2, width + soft * 4, height + soft * 4}, clip);
    if (area.left >= area.right) return;

    Vec2 step{toSquare.a, toSquare.b};
    Vec2 pixel = placement.PixelInSquare();
    int count = area.right - area.left;
    for (int y = area.top; y < area.bottom; ++y) {
        uint32_t* row = &mPixels[size_t(y) * mWidth + area.left];
        Vec2 start = toSquare * Vec2{area.left + 0.5f, y + 0.5f};
        if (placement.upright) {
            source.Row(row, count, start);
            continue;
        }
        Stretch touched(start, step, pixel * 0.5f, count), full(start, step, pixel * -0.5f, count);
        auto border = [&](int from, int to) {
            Vec2 first = start + step * float(from);
            if (from < to) source.Border(row + from, to - from, first, {first, step, {1 / pixel.x, 1 / pixel.y}});
        };
        if (full.from >= full.to) {
            border(touched.from, touched.to);
            continue;
        }
        border(touched.from, full.from);
        source.Row(row + full.from, full.to - full.from, start + step * float(full.from));
        border(full.to, touched.to);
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
