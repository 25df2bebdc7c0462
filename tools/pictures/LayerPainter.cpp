/*
 * Paints layers over each other onto a canvas whose colours are multiplied by their alpha. For
 * each pixel in a layer's reach, Draw takes the signed distance to the edge of a form or sign,
 * negative inside, and makes from it the shadow, glow, outline, body, inner glow, bevel, gloss and
 * border, in that order. Layers build on what earlier calls left, so the order of calls counts.
 * Finish turns the canvas into plain 8-bit pixels.
 */
#include "tools/pictures/LayerPainter.h"

#include <numbers>

#include "engine/Common.h"
#include "engine/draw/Effects.h"

static constexpr float Pi = std::numbers::pi_v<float>;

// Rounds down, so negative values wrap too: Repeat(-1, 4) is 3, where fmod would give -1.
static float Repeat(float value, float period) {
    return value - std::floor(value / period) * period;
}

static float Box(const Form& form, Vec2 p) {
    // A corner can't be rounder than half the shorter side: 100 by 40 with corner 30 uses 20 and
    // gets half circles as ends.
    float corner = std::min({form.corner, form.size.x / 2, form.size.y / 2});
    Vec2 q{std::abs(p.x) - form.size.x / 2 + corner, std::abs(p.y) - form.size.y / 2 + corner};
    return Vec2{std::max(q.x, 0.f), std::max(q.y, 0.f)}.Length() + std::min(std::max(q.x, q.y), 0.f) - corner;
}

// Near the edge this is the true distance of an ellipse too, so that its outline is equally wide all around.
static float Circle(const Form& form, Vec2 p) {
    Vec2 radius = form.size / 2, within{p.x / radius.x, p.y / radius.y};
    // Divides by the steepness of the ellipse's equation to get pixels: with radii 10 and 5, the
    // point (12, 0) gives 1.2 * 0.2 / 0.12 = 2. In the centre the steepness is 0, hence the case
    // of its own.
    float slope = Vec2{within.x / radius.x, within.y / radius.y}.Length(), length = within.Length();
    return slope > 0 ? length * (length - 1) / slope : -std::min(radius.x, radius.y);
}

// A star whose points grow sharper with `sharpness`, from 2 (a polygon) to its number of points (needles).
static float StarWith(const Form& form, Vec2 p, float sharpness) {
    // The star is built smaller by the corner, which the last line adds again all around; that
    // rounds the points.
    float radius = std::min(form.size.x, form.size.y) / 2 - form.corner;
    float half = Pi / form.count, slope = Pi / sharpness;
    Vec2 corner{std::cos(half), std::sin(half)}, edge{std::cos(slope), std::sin(slope)};
    // Folds all points into one half of a sector, so that a single edge has to be measured. The
    // angle counts from straight up, where one tip lies.
    float angle = Repeat(std::atan2(p.x, p.y), 2 * half) - half;
    p = Vec2{std::cos(angle), std::abs(std::sin(angle))} * p.Length() - corner * radius;
    // The nearest place on the edge, kept between the tip and the inner corner.
    float along = std::clamp(-(p.x * edge.x + p.y * edge.y), 0.f, radius * corner.y / edge.y);
    p += edge * along;
    return p.Length() * (p.x < 0 ? -1.f : 1.f) - form.corner;
}

static float Star(const Form& form, Vec2 p) {
    return StarWith(form, p, 2 + (form.count - 2) * 0.36f);
}
static float Polygon(const Form& form, Vec2 p) {
    return StarWith(form, p, 2);
}

static float Rays(const Form& form, Vec2 p) {
    float step = 2 * Pi / form.count;
    // Half of each step is ray and half is gap: 12 rays are 15 degrees wide, 15 apart. Multiplying
    // by the length turns the angle into a distance along the arc.
    float angle = std::abs(Repeat(std::atan2(p.x, p.y) + step / 4, step) - step / 2);
    return (step / 4 - angle) * p.Length();
}

static float Stripes(const Form& form, Vec2 p) {
    // Stripes are as wide as their gaps: with size.x 10 one runs from x = 5 to 15, and its middle
    // gives -5.
    return std::abs(Repeat(p.x, 2 * form.size.x) - form.size.x) - form.size.x / 2;
}

static float Dots(const Form& form, Vec2 p) {
    float step = form.size.x, row = std::floor(p.y / step);
    // Every other row is shifted by half a step.
    float shift = Repeat(row, 2) * step / 2;
    return (Vec2{Repeat(p.x + shift, step), Repeat(p.y, step)} - Vec2{step / 2, step / 2}).Length() - step / 4;
}

// An unknown name gives nullptr. Draw calls a form's distance without a check, so that has to be
// caught earlier.
float (*FindForm(std::string_view name))(const Form&, Vec2) {
    static const std::map<std::string_view, float (*)(const Form&, Vec2)> forms{
        {"box", Box},   {"circle", Circle},   {"star", Star}, {"polygon", Polygon},
        {"rays", Rays}, {"stripes", Stripes}, {"dots", Dots},
    };
    auto found = forms.find(name);
    return found == forms.end() ? nullptr : found->second;
}

// `t` runs from 0 at the first colour to 1 at the last.
static Color Gradient(const std::vector<Color>& colors, float t) {
    // Needs at least one colour. With three, t = 0.75 gives 1.5: halfway from the second to the
    // third.
    float at = std::clamp(t, 0.f, 1.f) * (colors.size() - 1);
    size_t first = std::min(size_t(at), colors.size() - 1);
    return Blended(colors[first], colors[std::min(first + 1, colors.size() - 1)], at - first);
}

// Reads a grid between its points; beyond the edge the last row or column goes on.
template <class Read>
static auto Between(Vec2 p, int width, int height, Read read) {
    // A pixel's value belongs to its centre, hence the half pixel.
    float x = std::clamp(p.x - 0.5f, 0.f, width - 1.f), y = std::clamp(p.y - 0.5f, 0.f, height - 1.f);
    int x0 = int(x), y0 = int(y), x1 = std::min(x0 + 1, width - 1), y1 = std::min(y0 + 1, height - 1);
    auto mix = [](auto a, auto b, float t) {
        if constexpr (std::is_same_v<decltype(a), Color>)
            return Blended(a, b, t);
        else
            return a + (b - a) * t;
    };
    return mix(mix(read(x0, y0), read(x1, y0), x - x0), mix(read(x0, y1), read(x1, y1), x - x0), y - y0);
}

static float SignDistance(const Sign& sign, Vec2 p) {
    int width = sign.pixels.width + 2 * Sign::Margin, height = sign.pixels.height + 2 * Sign::Margin;
    // Points count from the centre with y upwards, the grid from its upper left corner. Beyond the
    // margin the last value goes on, so distances stop growing there.
    return Between({p.x + width / 2.f, height / 2.f - p.y}, width, height,
                   [&](int x, int y) { return sign.distance[size_t(y) * width + x]; });
}

// The sign's colour at a point, multiplied by its alpha.
static Color SignColor(const Sign& sign, Vec2 p) {
    const Pixels& pixels = sign.pixels;
    Vec2 at{p.x + pixels.width / 2.f, pixels.height / 2.f - p.y};
    // Without this, Between would carry the outermost pixels on without end.
    if (at.x <= -1 || at.y <= -1 || at.x >= pixels.width + 1 || at.y >= pixels.height + 1) return {0, 0, 0, 0};
    return Between(at, pixels.width, pixels.height, [&](int x, int y) {
        const uint8_t* c = pixels.At(x, y);
        float alpha = c[3] / 255.f;
        // Multiplied, so that the hidden colour of clear pixels doesn't bleed into the edge when
        // pixels are mixed.
        return Color{c[0] / 255.f * alpha, c[1] / 255.f * alpha, c[2] / 255.f * alpha, alpha};
    });
}

// Gives a sign another colour and keeps its lights and shades, whatever its own colour was.
static Color Tinted(Color color, Color tint, float brightness) {
    float light = color.r * 0.3f + color.g * 0.59f + color.b * 0.11f;
    brightness = std::clamp(brightness, 0.1f, 0.9f);
    // The sign's average brightness becomes the tint itself: at brightness 0.5, a light of 0.25
    // lies halfway from black to the tint, 0.75 halfway from the tint to white. The clamp above
    // keeps both divisors from 0.
    Color shade = light < brightness ? Blended({0, 0, 0}, tint, light / brightness)
                                     : Blended(tint, {1, 1, 1}, (light - brightness) / (1 - brightness));
    Color result = Blended(color, shade, tint.a);
    return {result.r, result.g, result.b, color.a};
}

void LayerPainter::Draw(const Layer& layer) {
    const Affine inverse = layer.place.Inverse();
    const float scale = std::sqrt(std::abs(layer.place.a * layer.place.d - layer.place.b * layer.place.c));
    const Vec2 size =
        layer.sign ? Vec2{float(layer.sign->pixels.width), float(layer.sign->pixels.height)} : layer.form.size;
    // Readings per axis: a scale of 0.25 takes 4, so 16 for a pixel; from full size on one is
    // enough.
    const int samples = std::clamp(int(std::ceil(1 / std::max(scale, 0.01f))), 1, 6);

    auto distance = [&](Vec2 point) {
        Vec2 p = inverse * point;
        float d = layer.sign ? SignDistance(*layer.sign, p) : layer.form.distance(layer.form, p);
        // Leaves a ring that reaches inwards from the edge: with hollow 4, d = -2 stays -2, while
        // -4 becomes 0 and -10 becomes 6, outside again.
        if (layer.form.hollow > 0) d = std::abs(d + layer.form.hollow / 2) - layer.form.hollow / 2;
        return d * scale;
    };
    auto covered = [](float d, float soft) {
        // The fade is centred on the edge and `soft` pixels wide in all: with 4 it runs from d =
        // -2 to 2. Otherwise it takes one pixel.
        return soft > 0 ? std::clamp(0.5f - d / soft, 0.f, 1.f) : std::clamp(0.5f - d, 0.f, 1.f);
    };
    auto smooth = [](float t) { return t * t * (3 - 2 * t); };
    // A sign that is drawn smaller takes the average of the pixels that fall together.
    auto signColor = [&](Vec2 point) {
        Color sum{0, 0, 0, 0};
        for (int y = 0; y < samples; y++)
            for (int x = 0; x < samples; x++) {
                Vec2 shift{(x + 0.5f) / samples - 0.5f, (y + 0.5f) / samples - 0.5f};
                Color c = SignColor(*layer.sign, inverse * (point + shift));
                sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b, sum.a + c.a};
            }
        float all = float(samples * samples);
        if (sum.a <= 0) return Color{0, 0, 0, 0};
        return Color{sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / all};
    };
    // A plain sign is covered by its own alpha and skips the costly distance, d being 0 then. An
    // effect that uses d must be listed here to work on signs.
    const bool needsDistance = !layer.sign || layer.soft > 0 || layer.border.width > 0 || layer.outline.width > 0 ||
                               layer.glow.width > 0 || layer.inner.width > 0 || layer.bevel > 0 || layer.gloss > 0 ||
                               layer.form.hollow > 0;

    // Only where the layer can reach; rays and patterns have no end.
    int left = 0, right = mWidth, top = 0, bottom = mHeight;
    if (layer.sign || (layer.form.distance != Rays && layer.form.distance != Stripes && layer.form.distance != Dots)) {
        const Affine& place = layer.place;
        const Vec2 shadow{std::abs(layer.shadow.offset.x), std::abs(layer.shadow.offset.y)};
        // What reaches farthest beyond the edge, with room for its fade. A new effect that goes
        // outwards must be counted here, or it is cut off in a straight line.
        const float around = 2 + std::max({layer.outline.width, layer.glow.width, layer.soft, layer.shadow.soft + 1});
        const Vec2 reach{(std::abs(place.a) * size.x + std::abs(place.c) * size.y) / 2 + around + shadow.x,
                         (std::abs(place.b) * size.x + std::abs(place.d) * size.y) / 2 + around + shadow.y};
        left = std::clamp(int(std::floor(mWidth / 2.f + place.x - reach.x)), 0, mWidth);
        right = std::clamp(int(std::ceil(mWidth / 2.f + place.x + reach.x)), left, mWidth);
        top = std::clamp(int(std::floor(mHeight / 2.f - place.y - reach.y)), 0, mHeight);
        bottom = std::clamp(int(std::ceil(mHeight / 2.f - place.y + reach.y)), top, mHeight);
    }

    for (int row = top; row < bottom; row++)
        for (int column = left; column < right; column++) {
            Color& below = mPixels[size_t(row) * mWidth + column];
            // Read before this layer paints, so that an inside layer shows only on what earlier
            // layers covered, not on its own shadow or glow.
            const float ground = layer.inside ? below.a : 1;
            const Vec2 point{column + 0.5f - mWidth / 2.f, mHeight / 2.f - row - 0.5f};
            auto put = [&](Color color, float amount) {
                float a = color.a * amount * layer.alpha * ground;
                if (a <= 0) return;
                if (layer.cut)
                    below = Blended(below, {0, 0, 0, 0}, a);
                else
                    below = {color.r * a + below.r * (1 - a), color.g * a + below.g * (1 - a),
                             color.b * a + below.b * (1 - a), a + below.a * (1 - a)};
            };

            if (layer.shadow.color.a > 0) {
                float soft = std::max(1.f, layer.shadow.soft);
                put(layer.shadow.color, smooth(covered(distance(point - layer.shadow.offset), 2 * soft)));
            }
            const float d = needsDistance ? distance(point) : 0;
            // From 0 at the layer's top to 1 at its bottom, in its own coordinates, so gradients
            // turn along with it.
            const float down = 0.5f - (inverse * point).y / size.y;
            // Starts a pixel inside the edge, so that no gap shows between glow and body.
            if (layer.glow.width > 0 && d > -1) {
                float near = std::clamp(1 - d / layer.glow.width, 0.f, 1.f);
                put(layer.glow.colors[0], near * near);
            }
            // This is the whole form grown by the width, not a ring; it shows through a body that
            // is partly clear.
            if (layer.outline.width > 0) put(Gradient(layer.outline.colors, down), covered(d - layer.outline.width, 0));

            float cover = covered(d, layer.soft);
            if (layer.soft > 0) cover = smooth(cover);
            if (layer.sign && layer.soft == 0) {
                Color color = signColor(point);
                cover = layer.form.hollow > 0 ? std::min(cover, color.a) : color.a;
                if (cover <= 0) continue;
                if (layer.tint.a > 0) color = Tinted(color, layer.tint, layer.sign->brightness);
                if (!layer.fill.empty())
                    color = Gradient(layer.fill, down);
                else
                    color.a = 1;
                float gray = color.r * 0.3f + color.g * 0.59f + color.b * 0.11f;
                put(Blended(color, {gray, gray, gray, color.a}, layer.gray), cover);
            } else if (cover > 0 && !layer.fill.empty()) {
                put(Gradient(layer.fill, down), cover);
            }
            // What follows lies within the body. A form without a fill gets here too, so it can be
            // a mere border.
            if (cover <= 0) continue;

            if (layer.inner.width > 0) {
                float near = std::clamp(1 + d / layer.inner.width, 0.f, 1.f);
                put(layer.inner.colors[0], near * near * cover);
            }
            if (layer.bevel > 0) {
                float near = std::clamp(1 + (d + layer.border.width) / layer.bevel, 0.f, 1.f);
                // Positive where the distance grows upwards, which is along upper edges: those are
                // lit, lower ones darkened.
                float slope = (distance(point + Vec2{0, 1}) - distance(point - Vec2{0, 1})) / 2;
                Color light = slope > 0 ? Color{1, 1, 1} : Color{0, 0, 0};
                put(light, std::min(1.f, std::abs(slope)) * near * layer.bevelStrength * cover);
            }
            if (layer.gloss > 0) {
                float within = covered(d + layer.border.width + 3 * mFineness, 2 * mFineness);
                // Fades downwards and ends at half height: at down = 0.25 it has 0.65 of its
                // strength.
                put({1, 1, 1}, (down < 0.5f ? layer.gloss * (1 - down * 1.4f) : 0) * within);
            }
            if (layer.border.width > 0)
                put(Gradient(layer.border.colors, down), cover * (1 - covered(d + layer.border.width, 0)));
        }
}

Pixels LayerPainter::Finish() const {
    Pixels pixels(mWidth, mHeight);
    for (size_t i = 0; i < mPixels.size(); i++) {
        const Color& c = mPixels[i];
        // Would round to alpha 0 anyway, and skipping it keeps the division below from 0.
        if (c.a < 0.5f / 255) continue;
        uint8_t* to = &pixels.rgba[i * 4];
        const float parts[] = {c.r / c.a, c.g / c.a, c.b / c.a, c.a};
        for (int k = 0; k < 4; k++) to[k] = uint8_t(std::lround(std::clamp(parts[k], 0.f, 1.f) * 255));
    }
    return pixels;
}
