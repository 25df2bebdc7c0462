/*
 * Draws small scenes, reads the pixels back and compares them with colours worked out by hand, or
 * with a second rendering of the same scene. An Affine places the unit square: its first two
 * numbers are where the x axis goes, the next two the y axis, the last two the origin. Drawing
 * counts y from the lower edge, while At() and captured pixels count rows from the top. Tests call
 * Begin, draw, and then capture, with or without End before it.
 */
#include "engine/draw/Renderer.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <random>

namespace {

using Rgba = std::array<int, 4>;

constexpr Color kWhite{1, 1, 1, 1};
constexpr Rgba kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kGrey{128, 128, 128, 255},
    kBlack{0, 0, 0, 255};

// Fills the picture row by row from the top. The number of colours must be a multiple of the
// width, as the height is rounded down but all colours are written.
Pixels Picture(int width, const std::vector<Rgba>& colors) {
    Pixels pixels(width, int(colors.size()) / width);
    for (size_t i = 0; i < colors.size() * 4; ++i) pixels.rgba[i] = uint8_t(colors[i / 4][i % 4]);
    return pixels;
}

// Eight pixels wide and six high.
class RendererTest : public testing::Test {
protected:
    void Draw(const Pixels& picture, const Affine& place, Color tint = kWhite, Effects effects = {}) {
        // The test's hold on the texture ends with this call, often before End or Capture, so a
        // drawing can't count on its caller to keep the texture.
        auto texture = renderer->CreateTexture(picture);
        renderer->Draw(*texture, {0, 0, float(picture.width), float(picture.height)}, place, tint, effects);
    }
    // Counted from the upper left corner.
    Rgba At(int x, int y) {
        // Captures the whole picture for a single pixel, which is fine at this size; the tests of
        // larger pictures capture once and read from that.
        Pixels shown = renderer->Capture();
        const uint8_t* pixel = shown.At(x, y);
        return {pixel[0], pixel[1], pixel[2], pixel[3]};
    }
    // Rounding may differ by one.
    void ExpectNear(Rgba found, Rgba expected) {
        for (int i = 0; i < 4; ++i) EXPECT_NEAR(found[i], expected[i], 1) << "channel " << i;
    }

    std::unique_ptr<Renderer> renderer = Renderer::OpenHidden(8, 6);
    Pixels corners = Picture(2, {kRed, kGreen, kBlue, kGrey});
};

}  // namespace

// The unit square of each case lands on the same four pixels, so only the order of the colours
// tells them apart. Mirrored, for instance, it starts at x = 5 and runs 2 to the left. An upright
// picture moved by a fraction goes to the nearest whole pixel: 3.3 to 3 and 1.8 to 2.
TEST_F(RendererTest, PlacesMirrorsAndTurns) {
    struct Case {
        const char* what;
        Affine place;
        Rgba upperLeft, upperRight, lowerLeft, lowerRight;
    };
    // All fill the pixels from (3,2) to (4,3), which is 2 to 4 from below.
    const Case cases[] = {
        {"upright", {2, 0, 0, 2, 3, 2}, kRed, kGreen, kBlue, kGrey},
        {"moved by less than half a pixel", {2, 0, 0, 2, 3.3f, 1.8f}, kRed, kGreen, kBlue, kGrey},
        {"mirrored sideways", {-2, 0, 0, 2, 5, 2}, kGreen, kRed, kGrey, kBlue},
        {"upside down", {2, 0, 0, -2, 3, 4}, kBlue, kGrey, kRed, kGreen},
        {"a quarter turn to the left", {0, 2, -2, 0, 5, 2}, kGreen, kGrey, kRed, kBlue},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        renderer->Begin({0, 0, 0, 1});
        Draw(corners, c.place);
        renderer->End();
        EXPECT_EQ(At(3, 2), c.upperLeft);
        EXPECT_EQ(At(4, 2), c.upperRight);
        EXPECT_EQ(At(3, 3), c.lowerLeft);
        EXPECT_EQ(At(4, 3), c.lowerRight);
        // One neighbour on each side, to show that nothing spills over.
        for (auto [x, y] : {std::pair{2, 2}, {5, 2}, {3, 1}, {4, 4}}) EXPECT_EQ(At(x, y), kBlack) << x << ", " << y;
    }
}

// The expected values follow from tint first, then grey or flash, then blending by alpha. Half a
// flash goes halfway to white: 100 + 155 / 2 is about 178. Grey weighs the channels: 0.299 * 100 +
// 0.587 * 200 + 0.114 * 50 = 153. Faint light adds half of 100 to the 200 behind it: 250.
TEST_F(RendererTest, MixesTintEffectsAndAlpha) {
    struct Case {
        const char* what;
        Rgba picture;
        Color tint;
        Effects effects;
        Rgba expected;
    };
    // Over a background of (0, 0, 200).
    const Case cases[] = {
        {"as it is", {100, 200, 50, 255}, kWhite, {}, {100, 200, 50, 255}},
        {"tint multiplies", {100, 200, 50, 255}, {0.5f, 1, 0, 1}, {}, {50, 200, 0, 255}},
        {"half a flash", {100, 200, 50, 255}, kWhite, {0.5f}, {178, 228, 153, 255}},
        {"a full flash hides the tint", {100, 200, 50, 255}, {0, 0, 0, 1}, {1}, {255, 255, 255, 255}},
        {"half transparent picture", {255, 0, 0, 128}, kWhite, {}, {128, 0, 100, 255}},
        {"half transparent tint", {255, 0, 0, 255}, {1, 1, 1, 0.5f}, {}, {128, 0, 100, 255}},
        {"a flash keeps the alpha", {255, 0, 0, 128}, kWhite, {1}, {128, 128, 228, 255}},
        {"nothing where nothing is", {255, 255, 255, 0}, kWhite, {1}, {0, 0, 200, 255}},
        {"grey keeps the brightness", {100, 200, 50, 255}, kWhite, {.grey = true}, {153, 153, 153, 255}},
        {"grey takes the colour of the tint too",
         {255, 255, 255, 255},
         {1, 0, 0, 1},
         {.grey = true},
         {76, 76, 76, 255}},
        {"grey keeps the alpha", {0, 255, 0, 128}, kWhite, {.grey = true}, {75, 75, 175, 255}},
        {"light adds, up to white", {100, 0, 100, 255}, kWhite, {.additive = true}, {100, 0, 255, 255}},
        {"faint light", {100, 0, 100, 255}, {1, 1, 1, 0.5f}, {.additive = true}, {50, 0, 250, 255}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        renderer->Begin({0, 0, 200 / 255.f, 1});
        // Two pixels drawn at their own size into the upper left corner, where At(0, 0) looks.
        // Both have the same colour, so stretching the second drawing can't change what is
        // expected.
        Draw(Picture(2, {c.picture, c.picture}), {2, 0, 0, 1, 0, 5}, c.tint, c.effects);
        // Larger, and so by another way.
        Draw(Picture(2, {c.picture, c.picture}), {4, 0, 0, 3, 4, 0}, c.tint, c.effects);
        ExpectNear(At(0, 0), c.expected);
        ExpectNear(At(5, 4), c.expected);
    }
}

TEST_F(RendererTest, ClipsToAllRectangles) {
    renderer->Begin({0, 0, 0, 1});
    renderer->PushClip({1, 1, 4, 4});
    // Clips narrow each other: x from 3 to 5 and y from 1 to 3 are left, which are the rows 3 and
    // 4 from the top.
    renderer->PushClip({3, 0, 5, 3});
    renderer->Fill({8, 0, 0, 6, 0, 0}, {1, 0, 0, 1});
    renderer->PopClip();
    // Only the first clip holds now. Of the picture's four pixels it lets through the lower right
    // one, the grey that shows as "#".
    Draw(corners, {2, 0, 0, 2, 0, 4});
    renderer->PopClip();
    // With both clips gone, the upper right corner can be reached.
    renderer->Fill({1, 0, 0, 1, 7, 5}, {0, 1, 0, 1});
    renderer->End();

    std::string shown;
    // Turns the pixels into letters, so that a failure prints the whole picture.
    for (int y = 0; y < 6; ++y) {
        for (int x = 0; x < 8; ++x)
            shown += At(x, y) == kBlack ? '.' : At(x, y) == kRed ? 'r' : At(x, y) == kGreen ? 'g' : '#';
        shown += '\n';
    }
    EXPECT_EQ(shown,
              ".......g\n"
              ".#......\n"
              "........\n"
              "...rr...\n"
              "...rr...\n"
              "........\n");
}

TEST_F(RendererTest, AveragesReducedPicturesWithoutDarkFringes) {
    // White and transparent black columns take turns: from afar that is half transparent white.
    Pixels stripes(32, 32);
    // Sets all four channels of every second pixel. The width is even, so these line up as
    // columns.
    for (int i = 0; i < 32 * 32; i += 2) std::fill_n(&stripes.rgba[i * 4], 4, 255);
    renderer->Begin({1, 0, 0, 1});
    // Shrinks eight times. Colours must be weighted by their alpha: a plain average would turn
    // white into grey 128 and leave about 191 in the red channel instead of 255.
    Draw(stripes, {4, 0, 0, 4, 0, 0});
    // Slightly turned, so that reducing is checked for pictures that aren't upright too.
    Draw(stripes, {3, 1, -1, 3, 5, 0});
    renderer->End();
    ExpectNear(At(1, 3), {255, 128, 128, 255});
    ExpectNear(At(5, 3), {255, 128, 128, 255});
}

TEST_F(RendererTest, SoftensTurnedEdges) {
    // A square on its corner, as wide as the screen is high.
    renderer->Begin({0, 0, 0, 1});
    // The corners are (3, 0), (6, 3), (3, 6) and (0, 3). The edge from (0, 3) to (3, 6) cuts the
    // pixel At(0, 2) in half, hence about 128 there.
    renderer->Fill({3, 3, -3, 3, 3, 0}, {1, 1, 1, 1});
    renderer->End();
    EXPECT_EQ(At(2, 3), (Rgba{255, 255, 255, 255}));
    EXPECT_NEAR(At(0, 2)[0], 128, 16);
    EXPECT_EQ(At(0, 0), kBlack);
}

TEST_F(RendererTest, TrianglesBlendTheirCornersAndJoinWithoutASeam) {
    // Half transparent, so that a pixel on the shared diagonal would stand out if both triangles
    // painted it, or neither.
    Color left{1, 0, 0, 0.5f}, right{0, 0, 1, 0.5f};
    const Corner corners[] = {{{0, 0}, left}, {{8, 0}, right}, {{8, 6}, right},
                              {{0, 0}, left}, {{8, 6}, right}, {{0, 6}, left}};
    renderer->Begin({0, 0, 0, 1});
    renderer->FillTriangles(corners);
    // At a pixel's centre, red is 127.5 * (1 - (x + 0.5) / 8), which is about 120 - 16 * x. Blue
    // is its mirror image.
    for (int y = 0; y < 6; ++y)
        for (int x = 0; x < 8; ++x) ExpectNear(At(x, y), {120 - 16 * x, 0, 8 + 16 * x, 255});
}

TEST(WideRendererTest, StretchesEvenlyOverAnyWidthAndTouchesNothingBeside) {
    auto renderer = Renderer::OpenHidden(2600, 2);
    auto ramp = renderer->CreateTexture(Picture(2, {kBlack, kRed}));
    renderer->Begin({0, 0, 1, 1});
    // The two pixels have their centres at 640.5 and 1915.5 on the screen. Over those 1275 pixels
    // red rises from 0 to 255, one step every 5 pixels, and stays level outside them.
    renderer->Draw(*ramp, {0, 0, 2, 1}, {2550, 0, 0, 2, 3, 0}, kWhite);
    Pixels shown = renderer->Capture();
    for (int x = 0; x < 2600; ++x) {
        bool inside = x >= 3 && x < 2553;
        ASSERT_NEAR(shown.At(x, 1)[0], inside ? std::clamp((x - 640) / 5, 0, 255) : 0, 2) << x;
        // The background is the only source of blue, so this channel shows exactly where the
        // picture starts and ends.
        ASSERT_EQ(shown.At(x, 1)[2], inside ? 0 : 255) << x;
    }
}

TEST_F(RendererTest, ShowsUpdatedPartsInReducedCopiesToo) {
    auto texture = renderer->CreateTexture(Pixels(16, 16));
    // Draws the texture at a quarter of its size and looks at the lower right pixel, which shows
    // only texels from the quarter updated below.
    auto shown = [&] {
        renderer->Begin({0, 0, 0, 1});
        renderer->Draw(*texture, {0, 0, 16, 16}, {4, 0, 0, 4, 0, 0}, kWhite);
        return At(3, 5);
    };
    // Drawing before the update matters: a reduced copy made now would be out of date afterwards.
    EXPECT_EQ(shown(), kBlack);
    texture->Update(8, 8, Picture(8, std::vector<Rgba>(64, kRed)));
    EXPECT_EQ(shown(), kRed);
    // 9 + 8 goes one beyond the width of 16.
    EXPECT_THROW(texture->Update(9, 8, Pixels(8, 8)), std::out_of_range);
}

// Drawings that hide each other are skipped where they can't be seen. Capturing after each one paints it at once, and so
// shows what must come out.
TEST(HiddenPartsTest, MakeNoDifference) {
    // An opaque disc with a pinhole, in an empty square.
    Pixels disc(150, 150);
    for (int y = 0; y < 150; ++y)
        for (int x = 0; x < 150; ++x) {
            // The single clear pixel at (90, 60) must let through what lies behind, although
            // everything around it is opaque.
            bool isOpaque = std::hypot(x - 75, y - 75) < 70 && (x != 90 || y != 60);
            std::ranges::copy(std::array{x, y, 90, isOpaque ? 255 : 0}, disc.At(x, y));
        }
    Pixels plain = Picture(2, {kRed, kGreen, kBlue, kGrey});

    std::vector<Pixels> shown;
    for (bool atOnce : {true, false}) {
        // The same seed in both rounds gives the same drawings, as long as nothing between the
        // rolls depends on atOnce. The Capture below is the only difference.
        std::mt19937 dice(1);
        auto roll = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(dice); };
        // The last tiles of a row and of a column are narrower than the others.
        auto renderer = Renderer::OpenHidden(333, 250);
        std::shared_ptr<Texture> textures[] = {renderer->CreateTexture(disc), renderer->CreateTexture(plain)};
        renderer->Begin({0.2f, 0.4f, 0.6f, 1});
        for (int i = 0; i < 400; ++i) {
            // The different divisors mix turned, mirrored, tinted, clipped and additive drawings
            // in many combinations, while most stay upright and opaque and so can hide others.
            float size = roll(20, 300), angle = i % 3 ? 0 : roll(-3, 3), side = i % 2 ? 1 : -1;
            float a = size * std::cos(angle), b = size * std::sin(angle);
            Affine place{a * side, b * side, -b, a, roll(-50, 300), roll(-50, 200)};
            Color tint{roll(0, 1), roll(0, 1), roll(0, 1), i % 5 ? 1 : roll(0, 1)};
            Effects effects{.flash = i % 7 ? 0 : 0.5f, .grey = i % 11 == 0, .additive = i % 13 == 0};
            if (i % 4 == 0) renderer->PushClip({roll(0, 100), roll(0, 100), roll(50, 200), roll(50, 200)});
            if (i % 17 == 0) {
                renderer->Fill(place, tint, effects);
            } else if (i % 19 == 0) {
                const Corner corners[] = {{place * Vec2{0, 0}, tint}, {place * Vec2{1, 0}}, {place * Vec2{0, 1}, tint}};
                renderer->FillTriangles(corners, effects);
            } else {
                // The condition serves as the index: every sixth drawing takes the small opaque
                // picture, the others the disc.
                const Texture& texture = *textures[i % 6 == 0];
                Rect whole{0, 0, float(texture.Width()), float(texture.Height())};
                renderer->Draw(texture, i % 8 ? whole : Rect{20, 30, 80, 90}, place, tint, effects);
            }
            if (i % 4 == 0) renderer->PopClip();
            // Clears a part of the disc while earlier drawings of it may still wait to be painted.
            // Those must come out with the old pixels, as they do in the round that captures at
            // once.
            if (i % 100 == 50) textures[0]->Update(60, 60, Pixels(20, 20));
            if (atOnce) renderer->Capture();
        }
        renderer->End();
        shown.push_back(renderer->Capture());
    }
    // Divides the index by 4 for the pixel, then by the width of 333 for its column and row. A
    // difference of 3 is let pass as rounding.
    for (size_t i = 0; i < shown[0].rgba.size(); ++i)
        ASSERT_NEAR(shown[0].rgba[i], shown[1].rgba[i], 3) << "pixel " << i / 4 % 333 << ", " << i / 4 / 333;
}

TEST_F(RendererTest, ATransparentBackgroundStaysTransparent) {
    renderer->Begin({0, 0, 0, 0});
    renderer->Fill({1, 0, 0, 1, 0, 0}, {1, 0.5f, 0, 0.5f});
    renderer->End();
    // The colour comes back undimmed next to its alpha: 255 and not 128 for red, although the fill
    // was half transparent.
    ExpectNear(At(0, 5), {255, 127, 0, 128});
    EXPECT_EQ(At(1, 5), (Rgba{0, 0, 0, 0}));
}

// Expects no particular picture; it passes if nothing crashes, throws or runs forever. The places
// include sizes beyond any whole number type, NaN, no area at all, and axes that fall onto one
// line.
TEST_F(RendererTest, SurvivesExtremePlaces) {
    float huge = 1e30f, nan = std::nanf("");
    renderer->Begin({0, 0, 0, 1});
    for (Affine place : {Affine{huge, 0, 0, huge, -huge, -huge},
                         {huge, huge, -huge, huge, 0, 0},
                         {0, 0, 0, 0, 3, 3},
                         {nan, 0, 0, 1, 0, 0},
                         {1, 0, 0, 1, nan, 0},
                         {1e-3f, 0, 0, 1e5f, 3, -10},
                         {1, 1, 1, 1, 0, 0},
                         {2, 0, 0, 2, -1e30f, 1e30f},
                         {1e-1f, 9, 9, 1e-2f, 0, 0},
                         {0.1f, 0.1f, -0.1f, 0.05f, 2, 2},
                         {9e4f, 1, 1, 9e4f, -4e4f, -4e4f}}) {
        Draw(corners, place);
        renderer->Fill(place, {1, 0, 0, 1});
        // Uses the same numbers as corners and, below, as a clip, so that triangles and clips meet
        // huge, zero and NaN values too.
        const Corner corners[] = {{{place.a, place.b}}, {{place.c, place.d}}, {{place.x, place.y}}};
        renderer->FillTriangles(corners);
        renderer->PushClip({place.x, place.y, place.a, place.d});
        renderer->PopClip();
    }
    renderer->End();
}

// Graphics drivers never free some of their memory; the address sanitizer, where it is on, would blame the test.
extern "C" [[gnu::weak]] void __lsan_disable();
// Weak, so the program links without the sanitizer; the address is then null, which DriverMayLeak
// checks before each call.
extern "C" [[gnu::weak]] void __lsan_enable();

// Turns leak tracking off for as long as it lives. Tests declare it first, so that it is destroyed
// last, after the window.
struct DriverMayLeak {
    DriverMayLeak() {
        if (__lsan_disable) __lsan_disable();
    }
    ~DriverMayLeak() {
        if (__lsan_enable) __lsan_enable();
    }
};

// SDL's "offscreen" screen lets a graphics driver draw without a display, where there is one.
static std::unique_ptr<Renderer> OpenWindow(int width = 64, int height = 48) {
    for (const char* screen : {"offscreen", "dummy"}) {
        // Must be set before the window opens, and the last argument lets "dummy" replace
        // "offscreen" on the second try. If neither works the result is null, which callers have
        // to check.
        SDL_setenv("SDL_VIDEODRIVER", screen, 1);
        try {
            return Renderer::OpenWindow("test", width, height);
        } catch (const std::runtime_error&) {
        }
    }
    return nullptr;
}

TEST(WindowRendererTest, TakesOurRasterizerWhereTheProcessorWouldComputeOpenGl) {
    DriverMayLeak driverMayLeak;
    // Makes Mesa draw with the processor. The window still opens, but reports that it isn't
    // accelerated.
    SDL_setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    auto window = OpenWindow();
    ASSERT_TRUE(window);
    EXPECT_FALSE(window->IsAccelerated());
}

TEST(WindowRendererTest, FitsItsWindowOntoTheScreen) {
    DriverMayLeak driverMayLeak;
    auto window = OpenWindow(5000, 100);
    ASSERT_TRUE(window);
    // Only the width is too large, so the height stays 100.
    EXPECT_EQ(window->Size(), (Vec2{1024, 100})) << "SDL's screens without a display are 1024 pixels wide";
}

TEST(WindowRendererTest, ShowsTheSameAsTheHiddenForm) {
    DriverMayLeak driverMayLeak;
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
    auto window = OpenWindow();
    // Reset before the assertion, which may leave the test early, so that the hint doesn't reach
    // windows opened later.
    SDL_ResetHint(SDL_HINT_RENDER_DRIVER);
    ASSERT_TRUE(window);
    if (!window->IsAccelerated()) GTEST_SKIP() << "no graphics driver is installed";
    auto hidden = Renderer::OpenHidden(64, 48);
    ASSERT_EQ(window->Size(), hidden->Size());

    Pixels glow(32, 32);
    // Red follows x, green and alpha follow y, so that a mirrored, turned or shifted picture can't
    // look like the right one.
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) std::ranges::copy(std::array{x * 8, 255 - y * 8, 90, y * 8}, glow.At(x, y));
    std::vector<Pixels> shown;
    for (Renderer* renderer : {window.get(), hidden.get()}) {
        auto texture = renderer->CreateTexture(glow);
        auto draw = [&](const Affine& place, Color tint = kWhite, Effects effects = {}) {
            renderer->Draw(*texture, {0, 0, 32, 32}, place, tint, effects);
        };
        renderer->Begin({0.2f, 0.4f, 0.6f, 1});
        draw({32, 0, 0, 32, 0.3f, 0});
        draw({-12, 0, 0, 12, 50, 2}, {1, 0.5f, 0, 0.8f});
        draw({12, 5, -5, 12, 45, 20}, kWhite, {0.6f});
        // Comes between drawings on purpose: the two forms must agree on which of them still show
        // the old pixels.
        texture->Update(4, 4, Pixels(9, 9));
        draw({14, 0, 0, 14, 2, 32}, kWhite, {1});
        draw({14, 0, 0, 14, 48, 33}, {1, 0.5f, 0, 1}, {.grey = true});
        draw({20, 0, 0, 20, 20, 5}, {1, 1, 1, 0.7f}, {.additive = true});
        const Corner corners[] = {{{33.2f, 31}, {1, 0, 0, 1}}, {{46.1f, 33}, {0, 1, 0, 0}}, {{36, 46.3f}, kWhite}};
        renderer->FillTriangles(corners, {.additive = true});
        renderer->PushClip({20, 30, 10, 10});
        renderer->Fill({20, 4, -4, 20, 18, 25}, {1, 1, 0, 0.5f});
        // Doesn't touch the clip around it, so nothing of the white fill over the whole screen may
        // appear.
        renderer->PushClip({0, 0, 5, 5});
        renderer->Fill({64, 0, 0, 48, 0, 0}, kWhite);
        renderer->PopClip();
        renderer->PopClip();
        renderer->End();
        shown.push_back(renderer->Capture());
    }
    // Counts channels rather than pixels. Fewer than 40 of the 12288 may be off by more than 6, as
    // two rasterizers needn't agree on each edge.
    int different = 0;
    for (size_t i = 0; i < shown[0].rgba.size(); ++i) different += std::abs(shown[0].rgba[i] - shown[1].rgba[i]) > 6;
    EXPECT_LT(different, 40);
}

TEST(PixelsTest, PngsKeepEveryPixelAndAreAlwaysTheSame) {
    // The second pixel is fully transparent but has a colour, which has to survive as well.
    Pixels pixels = Picture(3, {{1, 2, 3, 4}, {255, 254, 253, 0}, kRed, kGreen, kBlue, {9, 8, 7, 255}});
    auto file = EncodePng(pixels);
    EXPECT_EQ(file, EncodePng(Pixels(pixels)));
    Pixels read = DecodePicture(file);
    EXPECT_EQ(read.width, 3);
    EXPECT_EQ(read.height, 2);
    EXPECT_EQ(read.rgba, pixels.rgba);
}

TEST(PixelsTest, RefusesBrokenPictures) {
    auto file = EncodePng(Pixels(40, 40));
    EXPECT_THROW(DecodePicture({}), std::runtime_error);
    EXPECT_THROW(DecodePicture(std::vector<uint8_t>(100, 'x')), std::runtime_error);
    // Stops before the last 12 bytes, the closing chunk of a PNG, which holds no picture data. Any
    // shorter file lacks some of what comes before.
    for (size_t length = 1; length < file.size() - 12; length += 9)
        EXPECT_THROW(DecodePicture(std::span(file).first(length)), std::runtime_error) << length;
    // A width of two billion.
    auto huge = file;
    // The width starts at byte 16, after the signature of 8 bytes and the length and type of the
    // first chunk. This sets its highest byte.
    huge[16] = 0x7f;
    EXPECT_THROW(DecodePicture(huge), std::runtime_error);
    for (size_t i = 8; i < file.size() - 12; i += 9) {
        auto changed = file;
        // Spoils one byte at a time after the signature. Whether the decoder refuses or returns a
        // picture is left open; it just must not crash or throw anything else.
        changed[i] ^= 0x55;
        try {
            DecodePicture(changed);
        } catch (const std::runtime_error&) {
        }
    }
}
