/*
 * Turns a definition's words into pixels, or fits a ready-made file to a definition. ReadOptions
 * has to come first: it sets the picture's size, from which ReadLayer takes the default size of a
 * form or sign. ReadLayer reads one layer up to the next +, with the Changes table handling each
 * word. The View then moves the layer from the drawing to the picture's pixels, and Paint draws
 * the layers in their written order, so later ones lie on top.
 */
#include "tools/pictures/Picture.h"

#include <numbers>

#include "engine/Common.h"
#include "engine/draw/Painter.h"

static constexpr int LargestPicture = 2040;

// The part of the drawing that the picture shows, so that parts drawn once serve a unit, its portrait and its icon.
struct View {
    // In units of the drawing, before the zoom.
    Vec2 center;
    float zoom = 1;

    // A point p goes to (p - center) * zoom: with center 0,40 and zoom 2, a layer at 10,50 lands
    // at 20,10 * 2, which is 20,20. A drawn layer passes through here twice, first with the
    // definition's view and then in Paint with the fineness as zoom.
    void Apply(Layer& layer) const {
        Affine& place = layer.place;
        place = {place.a * zoom,
                 place.b * zoom,
                 place.c * zoom,
                 place.d * zoom,
                 (place.x - center.x) * zoom,
                 (place.y - center.y) * zoom};
        // These are lengths in pixels that `place` doesn't carry, so a new one in Layer has to be
        // added here, or it would look thinner in the fine picture. Strengths such as
        // bevelStrength and gloss are ratios and stay.
        for (float* width : {&layer.soft, &layer.border.width, &layer.outline.width, &layer.glow.width,
                             &layer.inner.width, &layer.bevel, &layer.shadow.soft})
            *width *= zoom;
        // An offset is a difference between two points, so the center doesn't matter to it.
        layer.shadow.offset = layer.shadow.offset * zoom;
    }
};

static View ReadOptions(Words& options, Picture& picture) {
    Vec2 size{128, 128};
    View view;
    while (!options.AtEnd()) {
        if (options.Skip("slice")) {
            auto edges = options.Numbers("slice", 4);
            if (edges.size() == 3) options.Fail("slice takes one number, two or four");
            // The numbers repeat in the order left, bottom, right, top: `8,4` gives 8 to left and
            // right, 4 to bottom and top. Three would hand the left number to the top.
            for (size_t i = 0; i < 4; i++) picture.slice[i] = int(edges[i % edges.size()]);
        } else if (options.Skip("pivot")) {
            picture.pivot = options.Pair("pivot");
        } else if (options.Skip("ppu")) {
            picture.pixelsPerUnit = options.Number("ppu");
            if (picture.pixelsPerUnit <= 0) options.Fail("ppu must be above 0");
        } else if (options.Skip("center")) {
            view.center = options.Pair("center");
        } else if (options.Skip("zoom")) {
            view.zoom = options.Number("zoom");
            if (view.zoom <= 0) options.Fail("zoom must be above 0");
        } else if (options.HasSize()) {
            size = options.Size("the size");
        } else {
            options.Fail(fmt::format("\"{}\" is no option of a picture", options.Peek()));
        }
    }
    // Checked before the pixels are allocated.
    if (size.x > LargestPicture || size.y > LargestPicture)
        options.Fail(fmt::format("a picture can't be larger than {0}x{0}", LargestPicture));
    picture.pixels = Pixels(int(size.x), int(size.y));
    auto [left, bottom, right, top] = picture.slice;
    // At least one pixel has to remain between the edges: slice 32 leaves 32 of 96 pixels, but
    // slice 64 on 128 pixels fails.
    if (std::min({left, bottom, right, top}) < 0 || left + right >= picture.pixels.width ||
        bottom + top >= picture.pixels.height)
        options.Fail("slice leaves no middle that could stretch");
    return view;
}

// Where a layer goes, until all its words are known.
struct Placing {
    Vec2 at, scale{1, 1};
    float turn = 0;
};

static Layer::Edge TakeEdge(Words& words, std::string_view name) {
    Layer::Edge edge;
    edge.width = words.Number(fmt::format("the width of {}", name));
    edge.colors = words.TakeColors();
    return edge;
}

using Change = void (*)(Words&, Layer&, Placing&);

// ReadLayer has already taken the name; each entry takes just its own arguments, in the order of
// the text. A repeated word replaces what it set before, except scale and mirror, which multiply.
static const std::map<std::string_view, Change> Changes{
    {"at", [](Words& w, Layer&, Placing& p) { p.at = w.Pair("at"); }},
    {"turn", [](Words& w, Layer&, Placing& p) { p.turn = w.Number("turn"); }},
    {"scale", [](Words& w, Layer&, Placing& p) { p.scale = p.scale * w.Pair("scale"); }},
    {"mirror", [](Words&, Layer&, Placing& p) { p.scale.x *= -1; }},
    {"fill", [](Words& w, Layer& l, Placing&) { l.fill = w.TakeColors(); }},
    {"tint",
     [](Words& w, Layer& l, Placing&) {
         l.tint = w.TakeColor();
         // The number is optional and weakens the colour's own alpha: an opaque red with 0.5 ends
         // at alpha 0.5.
         if (w.HasNumber()) l.tint.a *= std::clamp(w.Number("tint"), 0.f, 1.f);
     }},
    {"gray", [](Words& w, Layer& l, Placing&) { l.gray = w.HasNumber() ? w.Number("gray") : 1; }},
    {"alpha", [](Words& w, Layer& l, Placing&) { l.alpha = w.Number("alpha"); }},
    {"corner", [](Words& w, Layer& l, Placing&) { l.form.corner = w.Number("corner"); }},
    {"hollow", [](Words& w, Layer& l, Placing&) { l.form.hollow = w.Number("hollow"); }},
    {"soft", [](Words& w, Layer& l, Placing&) { l.soft = w.Number("soft"); }},
    {"gloss", [](Words& w, Layer& l, Placing&) { l.gloss = w.Number("gloss"); }},
    {"border", [](Words& w, Layer& l, Placing&) { l.border = TakeEdge(w, "border"); }},
    {"outline", [](Words& w, Layer& l, Placing&) { l.outline = TakeEdge(w, "outline"); }},
    {"glow", [](Words& w, Layer& l, Placing&) { l.glow = TakeEdge(w, "glow"); }},
    {"inner", [](Words& w, Layer& l, Placing&) { l.inner = TakeEdge(w, "inner"); }},
    {"bevel",
     [](Words& w, Layer& l, Placing&) {
         l.bevel = w.Number("bevel");
         l.bevelStrength = w.Number("the strength of bevel");
     }},
    {"shadow",
     [](Words& w, Layer& l, Placing&) {
         l.shadow.offset = w.Pair("shadow");
         l.shadow.soft = w.Number("the softness of shadow");
         l.shadow.color = w.TakeColor();
     }},
    {"inside", [](Words&, Layer& l, Placing&) { l.inside = true; }},
    {"cut", [](Words&, Layer& l, Placing&) { l.cut = true; }},
};

// `canvas` is the visible part of the drawing in its own units. Stops in front of a +, which
// DrawPicture takes.
static Layer ReadLayer(Words& words, Vec2 canvas) {
    Layer layer;
    Placing placing;
    std::string what = words.Take("a sign or a form");
    // Forms are looked up first, so a form's name wins over a sign.
    if (auto* distance = FindForm(what)) {
        layer.form.distance = distance;
        layer.form.size = canvas;
        if (what == "star" || what == "polygon" || what == "rays") {
            layer.form.count = words.Number(fmt::format("the number of {} corners", what));
            if (layer.form.count < 3) words.Fail(fmt::format("a {} needs at least 3 corners", what));
        }
        if (words.HasSize()) layer.form.size = words.Size(fmt::format("the size of {}", what));
        // A form has no colours of its own to show, unlike a sign, so it starts out white.
        layer.fill = {{1, 1, 1}};
    } else {
        layer.sign = EmojiFont::OfThisThread().Find(what);
        if (!layer.sign) words.Fail(fmt::format("\"{}\" is neither a form nor a sign of the emoji font", what));
        // A sign fills the picture unless it is told otherwise.
        float fit = std::min(canvas.x / layer.sign->pixels.width, canvas.y / layer.sign->pixels.height);
        // A later scale multiplies this: a fit of 0.5 with `scale 0.8` gives 0.4.
        placing.scale = {fit, fit};
    }
    while (!words.AtEnd() && words.Peek() != "+") {
        auto change = Changes.find(words.Peek());
        if (change == Changes.end())
            words.Fail(fmt::format("\"{}\" can't be done to a layer; is a + missing before it?", words.Peek()));
        // Takes the name itself, so that the change finds its first argument next.
        words.Take("");
        change->second(words, layer, placing);
    }
    // A layer squeezed to a line has no way back from pixels to its own coordinates.
    if (placing.scale.x == 0 || placing.scale.y == 0) words.Fail("scale can't be 0");
    float angle = placing.turn * std::numbers::pi_v<float> / 180, cosine = std::cos(angle), sine = std::sin(angle);
    // Scales and mirrors first, then turns, then moves. With scale 2,1 and turn 90 the first four
    // numbers are 0, 2, -1, 0.
    layer.place = {cosine * placing.scale.x, sine * placing.scale.x, -sine * placing.scale.y,
                   cosine * placing.scale.y, placing.at.x,           placing.at.y};
    return layer;
}

Picture TakePicture(const ContentFile& file, const Definition* definition) try {
    Pixels pixels = DecodePicture({reinterpret_cast<const uint8_t*>(file.bytes.data()), file.bytes.size()});
    if (pixels.width > LargestPicture || pixels.height > LargestPicture)
        throw std::runtime_error(fmt::format("a picture can't be larger than {0}x{0}", LargestPicture));
    Picture picture;
    if (definition) {
        // A copy, since reading uses up the words and the definition belongs to the caller.
        Words options = definition->options;
        // Only slice, pivot, ppu and the defined size matter here; the returned view is dropped,
        // as a finished file can't be moved or zoomed.
        ReadOptions(options, picture);
        // Must be worked out before the defined pixels are replaced below. A file 256 wide for a
        // defined 128 gives 2: slice 32 becomes 64 and ppu 100 becomes 200, so it measures 1.28
        // units as before.
        float finer = float(pixels.width) / picture.pixels.width;
        for (int& edge : picture.slice) edge = int(std::lround(edge * finer));
        picture.pixelsPerUnit *= finer;
    }
    picture.pixels = std::move(pixels);
    return picture;
} catch (const ContentError&) {
    throw;
} catch (const std::exception& error) {
    // Decoding errors don't know the file, so its path is added here.
    throw ContentError(file.path, 0, error.what());
}

// Blurred forms gain nothing by more pixels. Nor does a picture with a sign that shows nearly all that the font has: a
// sharper trifle beside that isn't worth four times the memory.
static bool HasFinerDetail(const std::vector<Layer>& layers) {
    // Both tests expect layers in pixels of the normal picture, after the view but before any
    // fineness.
    auto isSharp = [](const Layer& layer) { return layer.soft < 3; };
    // Twice the resolution would show such a sign at more than 1.4 times its own pixels.
    auto isLargeSign = [](const Layer& layer) { return layer.sign && Painter::ScaleOf(layer.place) > 0.7f; };
    return std::ranges::any_of(layers, isSharp) && std::ranges::none_of(layers, isLargeSign);
}

// Takes the layers by value because Apply changes them; DrawPicture needs them unscaled for the
// second call.
static Pixels Paint(std::vector<Layer> layers, int width, int height, int fineness) {
    LayerPainter painter(width * fineness, height * fineness, float(fineness));
    for (Layer& layer : layers) {
        View{.zoom = float(fineness)}.Apply(layer);
        painter.Draw(layer);
    }
    return painter.Finish();
}

Picture DrawPicture(Definition definition) {
    Picture picture;
    const View view = ReadOptions(definition.options, picture);
    // Divided by the zoom, so that a form without a size still fills the picture exactly: 128
    // pixels at zoom 2 show 64 units.
    const Vec2 canvas = Vec2{float(picture.pixels.width), float(picture.pixels.height)} / view.zoom;
    std::vector<Layer> layers;
    Words& words = definition.body;
    do {
        view.Apply(layers.emplace_back(ReadLayer(words, canvas)));
    } while (words.Skip("+"));
    const int width = picture.pixels.width, height = picture.pixels.height;
    picture.pixels = Paint(layers, width, height, 1);
    if (HasFinerDetail(layers)) picture.fine = Paint(layers, width, height, 2);
    return picture;
}
