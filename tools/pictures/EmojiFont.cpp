/*
 * Turns a text into its emoji picture, together with the picture's average brightness and a field
 * of distances to its edge. Find answers from a cache and calls Load for a new text; Load draws
 * the glyph and has MeasureDistances run TransformLine over the columns and rows of two grids.
 */
#include "tools/pictures/EmojiFont.h"

#include "engine/Common.h"
#include "engine/draw/Utf8.h"

EmojiFont::EmojiFont() : mFace("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf") {}

EmojiFont& EmojiFont::OfThisThread() {
    static thread_local EmojiFont font;
    return font;
}

std::shared_ptr<const Sign> EmojiFont::Find(const std::string& text) {
    // A text without a picture is kept as nullptr, so it too is looked up only once.
    auto [found, isNew] = mSigns.try_emplace(text);
    if (isNew) found->second = Load(text);
    return found->second;
}

// Squared distances along one line to the lower envelope of parabolas rooted at `in` (Felzenszwalb and Huttenlocher).
static void TransformLine(float* values, int count, int stride, std::vector<float>& in, std::vector<int>& roots,
                          std::vector<float>& bounds) {
    in.resize(count), roots.resize(count), bounds.resize(count + 1);
    for (int i = 0; i < count; i++) in[i] = values[i * stride];
    int last = 0;
    roots[0] = 0, bounds[0] = -1e20f, bounds[1] = 1e20f;
    for (int i = 1; i < count; i++) {
        // Where the parabolas of i and root cross; from there on i is the lower one.
        auto meet = [&](int root) { return (in[i] - in[root] + float(i * i - root * root)) / (2 * (i - root)); };
        float at = meet(roots[last]);
        while (last > 0 && at <= bounds[last]) at = meet(roots[--last]);
        // Root k is the lowest from bounds[k] to bounds[k + 1]. Roots whose stretch the new
        // parabola swallows were dropped just before.
        roots[++last] = i, bounds[last] = at, bounds[last + 1] = 1e20f;
    }
    for (int i = 0, k = 0; i < count; i++) {
        while (bounds[k + 1] < i) k++;
        values[i * stride] = in[roots[k]] + float((i - roots[k]) * (i - roots[k]));
    }
}

static void MeasureDistances(Sign& sign) {
    int width = sign.pixels.width + 2 * Sign::Margin, height = sign.pixels.height + 2 * Sign::Margin;
    std::vector<float> outside(size_t(width) * height, 1e9f), inside(outside.size(), 0);
    for (int y = 0; y < sign.pixels.height; y++)
        for (int x = 0; x < sign.pixels.width; x++) {
            size_t i = size_t(y + Sign::Margin) * width + x + Sign::Margin;
            float alpha = sign.pixels.At(x, y)[3] / 255.f;
            // A half covered pixel has the edge in its middle.
            float toEdge = 0.5f - alpha;
            // Alpha 0.25 puts the edge 0.25 away: outside gets 0.0625 and inside 0. 1e9 stands for
            // "no edge here", which the passes below replace by a nearer one.
            outside[i] = alpha == 0 ? 1e9f : std::max(0.f, toEdge) * std::max(0.f, toEdge);
            inside[i] = alpha == 1 ? 1e9f : std::max(0.f, -toEdge) * std::max(0.f, -toEdge);
        }
    std::vector<float> in, bounds;
    std::vector<int> roots;
    for (auto* grid : {&outside, &inside}) {
        // Squared distances add up by axis, so the rows, run on the columns' results, give the
        // true distance in the plane.
        for (int x = 0; x < width; x++) TransformLine(&(*grid)[x], height, width, in, roots, bounds);
        for (int y = 0; y < height; y++) TransformLine(&(*grid)[size_t(y) * width], width, 1, in, roots, bounds);
    }
    sign.distance.resize(outside.size());
    for (size_t i = 0; i < outside.size(); i++) sign.distance[i] = std::sqrt(outside[i]) - std::sqrt(inside[i]);
}

std::shared_ptr<const Sign> EmojiFont::Load(const std::string& text) {
    uint16_t index = mFace.IndexOf(FromUtf8(text));
    if (index == 0) return nullptr;
    auto sign = std::make_shared<Sign>(Sign{mFace.Picture(index)});
    const std::vector<uint8_t>& rgba = sign->pixels.rgba;
    if (rgba.empty()) return nullptr;
    double light = 0, weight = 0;
    for (size_t i = 0; i < rgba.size(); i += 4) {
        // Weighted by alpha, so that clear pixels don't darken the average.
        light += (rgba[i] * 0.3 + rgba[i + 1] * 0.59 + rgba[i + 2] * 0.11) / 255 * rgba[i + 3];
        weight += rgba[i + 3];
    }
    sign->brightness = weight > 0 ? float(light / weight) : 0;
    MeasureDistances(*sign);
    return sign;
}
