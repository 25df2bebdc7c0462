// Drawing a busy moment in software, on one core.
#include <ctime>
#include <random>

#include "benchmarks/Budget.h"
#include "engine/Engine.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"

namespace {

constexpr int kWidth = 1280, kHeight = 720;

// A round sign with a soft rim and transparent corners, as most pictures of the game are.
Pixels Sign(int size, Color color) {
    Pixels pixels(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            float radius = std::hypot(x - size / 2.f, y - size / 2.f);
            uint8_t* pixel = pixels.At(x, y);
            // For a colour of at most 1 the brightness runs from 155 at the left edge to 254 at
            // the right, so it fits a byte.
            pixel[0] = uint8_t(color.r * (155 + x * 100 / size));
            pixel[1] = uint8_t(color.g * (155 + y * 100 / size));
            pixel[2] = uint8_t(color.b * 255);
            // Opacity is 0 on the rim and beyond, 128 one pixel inside and full from two pixels
            // on. The clamp must come before the cast, as a float outside the range of a byte has
            // no defined conversion.
            pixel[3] = uint8_t(std::clamp((size / 2.f - radius) * 128, 0.f, 255.f));
        }
    return pixels;
}

Pixels Landscape(int width, int height, bool opaque) {
    Pixels pixels(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Red and green wrap around every 256 pixels. Unless opaque, the first rows are
            // see-through: with a height of 256 these are rows 0 to 128.
            uint8_t color[] = {uint8_t(x), uint8_t(y), 90, uint8_t(opaque || y > height / 2 ? 255 : 0)};
            std::copy_n(color, 4, pixels.At(x, y));
        }
    return pixels;
}

// The picture as a rectangle, or turned around its middle.
Affine Upright(float x, float y, float width, float height) {
    // The first two pairs say where the x and y axes of a unit square go, the last pair where its
    // origin goes.
    return {width, 0, 0, height, x, y};
}
Affine Turned(Vec2 middle, float width, float height, float angle) {
    float cos = std::cos(angle), sin = std::sin(angle);
    // The right factor applies first: the rectangle is laid around the origin, then turned and
    // moved to its middle. A negative width mirrors it in place, since the offset changes sign as
    // well: -80 runs from 40 to -40.
    return Affine{cos, sin, -sin, cos, middle.x, middle.y} * Upright(-width / 2, -std::abs(height) / 2, width, height);
}

struct Piece {
    std::shared_ptr<Texture> texture;
    Rect source;
    Affine place;
    Color tint{1, 1, 1, 1};
    float flash = 0;
};

// 70 units of nine parts each: signs of 136 pixels, drawn 28 to 80 pixels large, most of them turned, half of the units
// mirrored, some tinted or flashing.
std::vector<Piece> Battle(Renderer& renderer) {
    // The fixed seed lays out the same battle in every run, so that times can be compared.
    std::mt19937 random(1);
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    std::vector<Piece> pieces;
    // Pieces are drawn in the order of this list, so the opaque background has to come first and
    // the half transparent band next.
    pieces.push_back({renderer.CreateTexture(Landscape(kWidth, kHeight, true)),
                      {0, 0, kWidth, kHeight},
                      Upright(0, 0, kWidth, kHeight)});
    pieces.push_back(
        {renderer.CreateTexture(Landscape(1024, 256, false)), {0, 0, 1024, 256}, Upright(0, 0, kWidth, 320)});

    // The 630 parts share these 40 textures and keep them alive after this list is gone.
    std::vector<std::shared_ptr<Texture>> signs;
    for (int i = 0; i < 40; ++i)
        signs.push_back(renderer.CreateTexture(Sign(136, {between(0, 1), between(0, 1), between(0, 1)})));
    for (int unit = 0; unit < 70; ++unit) {
        Vec2 feet{between(50, kWidth - 50.f), between(60, 400)};
        // Multiplied into the width below, -1 mirrors each even unit.
        float side = unit % 2 ? 1 : -1;
        for (int part = 0; part < 9; ++part) {
            float size = part == 0 ? 80 : between(28, 60);
            Vec2 middle = feet + Vec2{between(-30, 30), between(0, 90)};
            // Parts 0, 3 and 6 stay upright; the other six turn by up to one radian either way.
            Piece piece{signs[random() % signs.size()],
                        {0, 0, 136, 136},
                        Turned(middle, side * size, size, part % 3 ? between(-1, 1) : 0)};
            // Units 0 and 35 are both tinted and flashing, as they divide by 5 and by 7.
            if (unit % 5 == 0) piece.tint = {1, 0.6f, 0.6f, 1};
            if (unit % 7 == 0) piece.flash = 0.7f;
            pieces.push_back(piece);
        }
    }
    return pieces;
}

// 200 pieces, from windows to icons, and 60 texts of 16 letters.
std::vector<Piece> Lobby(Renderer& renderer) {
    std::mt19937 random(2);
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    std::vector<Piece> pieces;
    auto frame = renderer.CreateTexture(Sign(64, {0.3f, 0.4f, 0.6f}));
    auto icon = renderer.CreateTexture(Sign(136, {0.9f, 0.7f, 0.2f}));
    auto letters = renderer.CreateTexture(Sign(512, {1, 1, 1}));
    for (int i = 0; i < 20; ++i) {
        // A frame in nine parts and an icon on it.
        float x = between(0, 1000), y = between(0, 600), width = between(100, 250), height = between(50, 110);
        // The corners keep their 16 pixels and the middle stretches: a width of 200 is split at 16
        // and 184, while the picture is always cut at 16 and 48.
        const float xs[] = {0, 16, width - 16, width}, ys[] = {0, 16, height - 16, height}, cuts[] = {0, 16, 48, 64};
        for (int part = 0; part < 9; ++part) {
            // Rows of the picture count against those of the place, so row 0 takes the picture's
            // 48 to 64.
            int column = part % 3, row = part / 3;
            pieces.push_back(
                {frame,
                 {cuts[column], cuts[2 - row], cuts[column + 1] - cuts[column], cuts[3 - row] - cuts[2 - row]},
                 Upright(x + xs[column], y + ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row])});
        }
        pieces.push_back({icon, {0, 0, 136, 136}, Upright(x + 10, y + 5, 44, 44)});
    }
    for (int text = 0; text < 60; ++text) {
        float x = between(0, 1000), y = between(0, 690);
        for (int letter = 0; letter < 16; ++letter) {
            // The farthest cell ends at 29 * 16 + 14 = 478 across and 19 * 24 + 22 = 478 down,
            // within the 512 of the texture.
            Rect source{float(random() % 30 * 16), float(random() % 20 * 24), 14, 22};
            pieces.push_back({letters, source, Upright(x + letter * 14, y, 14, 22), {1, 0.9f, 0.8f, 1}});
        }
    }
    return pieces;
}

void DrawBattleOf70UnitsUnderLobby(benchmark::State& state) {
    auto renderer = Renderer::OpenHidden(kWidth, kHeight);
    // Declared after the renderer, so the pieces let go of their textures before it is destroyed.
    std::vector<Piece> pieces = Battle(*renderer);
    // Appended behind the battle's 632 pieces, the lobby's 1160 are drawn over them.
    std::ranges::move(Lobby(*renderer), std::back_inserter(pieces));
    for (auto _ : state) {
        renderer->Begin({0, 0, 0, 1});
        for (const Piece& piece : pieces)
            renderer->Draw(*piece.texture, piece.source, piece.place, piece.tint, {piece.flash});
        renderer->End();
    }
    SetBudget(state, 10e6);
}
BENCHMARK(DrawBattleOf70UnitsUnderLobby)->Unit(benchmark::kMillisecond);

// A running game: before a stretched landscape 300 signs of 64 to 128 pixels circle, every third one turning, under 60
// outlined texts that each show another number in every frame.
class Crowd {
public:
    explicit Crowd(bool window)
        : mEngine({.title = "Benchmark",
                   .data = std::filesystem::temp_directory_path() / "draw-benchmark",
                   .window = window,
                   .width = kWidth,
                   .height = kHeight}) {
        // That is 3.6, half of 720 pixels at 100 pixels to a unit.
        Object::New("Camera").Add<Camera>().size = kHeight / 200.f;
        // The scale takes 1024 by 576 to 1280 by 720, the size of the frame, and the order puts it
        // behind the signs.
        Show(SpriteOf(Landscape(1024, 576, true)), 1.25f).order = -1;
        std::vector<SpritePtr> signs;
        for (int i = 0; i < 40; ++i) signs.push_back(SpriteOf(Sign(128, {Between(0, 1), Between(0, 1), 1})));
        for (int i = 0; i < 300; ++i)
            mSigns.push_back(
                {&Show(signs[i % 40], Between(0.5f, 1)).Host(), {Between(-5.5f, 5.5f), Between(-2.7f, 2.7f)}});

        auto& canvas = Object::New("Canvas").Add<Canvas>();
        for (int i = 0; i < 60; ++i) {
            auto& text = NewElement<Text>("Text", canvas.Host());
            text.Element().position = {Between(-550, 550), Between(-330, 330)};
            text.outline = 2;
            mTexts.push_back(&text);
        }
    }

    // Moves everything first, then steps the engine, then draws, so that the picture shows this
    // frame's places and numbers.
    void Frame() {
        float time = float(mEngine.world.clock.Now());
        for (int i = 0; auto& [sign, middle] : mSigns) {
            // Reckoned from the fixed middle and not from the last position, so rounding errors
            // don't add up. The index shifts each sign by one radian against the one before.
            sign->SetPosition(middle + Vec2{std::cos(time + float(i)), std::sin(time + float(i))} * 0.4f);
            // The index goes up here for every sign, whether it turns or not. Those that turn make
            // 90 degrees a second.
            if (i++ % 3 == 0) sign->SetAngles({0, 0, time * 90 + float(i)});
        }
        // The remainder keeps the number to seven digits at most, and its length may vary from
        // frame to frame.
        for (Text* text : mTexts) text->text = fmt::format("피해 {}", mRandom() % 10'000'000);
        // A fixed step makes the motion the same however long a frame really takes.
        mEngine.Step(1 / 60.);
        // Only without a window is the frame drawn by hand below.
        if (mEngine.options.window) return;
        mEngine.renderer->Begin({0, 0, 0, 1});
        Camera::Main()->Draw(*mEngine.renderer);
        Canvas::PaintAll(*mEngine.renderer);
        mEngine.renderer->End();
    }

private:
    float Between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(mRandom); }
    SpritePtr SpriteOf(const Pixels& pixels) {
        return std::make_shared<Sprite>(Sprite{.texture = mEngine.renderer->CreateTexture(pixels),
                                               .source = {0, 0, float(pixels.width), float(pixels.height)}});
    }
    static SpriteRenderer& Show(SpritePtr sprite, float scale) {
        auto& shown = Object::New("Sprite").Add<SpriteRenderer>();
        shown.sprite = std::move(sprite);
        shown.Host().SetScale({scale, scale, 1});
        return shown;
    }

    // Stands first, so it is built before the other members and destroyed after them; the
    // constructor needs its renderer and the lists point to objects made after it.
    Engine mEngine;
    std::mt19937 mRandom{3};
    std::vector<std::pair<Object*, Vec2>> mSigns;
    std::vector<Text*> mTexts;
};

// Counts the processor time of all threads: a graphics driver has its own, and waiting for the screen costs nothing.
void Draw300Sprites60Texts(benchmark::State& state, bool window) try {
    Crowd crowd(window);
    // One frame outside the timing bears what only the first one costs.
    crowd.Frame();
    for (auto _ : state) {
        std::clock_t start = std::clock();
        crowd.Frame();
        // The processor time of several threads adds up, so this can exceed the time on the wall.
        state.SetIterationTime(double(std::clock() - start) / CLOCKS_PER_SEC);
    }
    SetBudget(state, 7e6);
} catch (const std::runtime_error& error) {
    // Reached also when the engine can't be set up; the benchmark is then reported with the error
    // and the others still run.
    state.SkipWithError(error.what());
}
// Without UseManualTime the report would ignore the times set in the loop.
BENCHMARK_CAPTURE(Draw300Sprites60Texts, memory, false)->UseManualTime();
BENCHMARK_CAPTURE(Draw300Sprites60Texts, window, true)->UseManualTime();

}  // namespace
