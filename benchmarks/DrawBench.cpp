// Drawing a busy moment in software, on one core.
#include <random>

#include "benchmarks/Budget.h"
#include "engine/draw/Renderer.h"

namespace {

constexpr int kWidth = 1280, kHeight = 720;

// A round sign with a soft rim and transparent corners, as most pictures of the game are.
Pixels Sign(int size, Color color) {
    Pixels pixels(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            float radius = std::hypot(x - size / 2.f, y - size / 2.f);
            uint8_t* pixel = pixels.At(x, y);
            pixel[0] = uint8_t(color.r * (155 + x * 100 / size));
            pixel[1] = uint8_t(color.g * (155 + y * 100 / size));
            pixel[2] = uint8_t(color.b * 255);
            pixel[3] = uint8_t(std::clamp((size / 2.f - radius) * 128, 0.f, 255.f));
        }
    return pixels;
}

Pixels Landscape(int width, int height, bool opaque) {
    Pixels pixels(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            uint8_t color[] = {uint8_t(x), uint8_t(y), 90, uint8_t(opaque || y > height / 2 ? 255 : 0)};
            std::copy_n(color, 4, pixels.At(x, y));
        }
    return pixels;
}

// The picture as a rectangle, or turned around its middle.
Affine Upright(float x, float y, float width, float height) {
    return {width, 0, 0, height, x, y};
}
Affine Turned(Vec2 middle, float width, float height, float angle) {
    float cos = std::cos(angle), sin = std::sin(angle);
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
    std::mt19937 random(1);
    auto between = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };
    std::vector<Piece> pieces;
    pieces.push_back({renderer.CreateTexture(Landscape(kWidth, kHeight, true)),
                      {0, 0, kWidth, kHeight},
                      Upright(0, 0, kWidth, kHeight)});
    pieces.push_back(
        {renderer.CreateTexture(Landscape(1024, 256, false)), {0, 0, 1024, 256}, Upright(0, 0, kWidth, 320)});

    std::vector<std::shared_ptr<Texture>> signs;
    for (int i = 0; i < 40; ++i)
        signs.push_back(renderer.CreateTexture(Sign(136, {between(0, 1), between(0, 1), between(0, 1)})));
    for (int unit = 0; unit < 70; ++unit) {
        Vec2 feet{between(50, kWidth - 50.f), between(60, 400)};
        float side = unit % 2 ? 1 : -1;
        for (int part = 0; part < 9; ++part) {
            float size = part == 0 ? 80 : between(28, 60);
            Vec2 middle = feet + Vec2{between(-30, 30), between(0, 90)};
            Piece piece{signs[random() % signs.size()],
                        {0, 0, 136, 136},
                        Turned(middle, side * size, size, part % 3 ? between(-1, 1) : 0)};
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
        const float xs[] = {0, 16, width - 16, width}, ys[] = {0, 16, height - 16, height}, cuts[] = {0, 16, 48, 64};
        for (int part = 0; part < 9; ++part) {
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
            Rect source{float(random() % 30 * 16), float(random() % 20 * 24), 14, 22};
            pieces.push_back({letters, source, Upright(x + letter * 14, y, 14, 22), {1, 0.9f, 0.8f, 1}});
        }
    }
    return pieces;
}

void DrawBattleOf70UnitsUnderLobby(benchmark::State& state) {
    auto renderer = Renderer::OpenHidden(kWidth, kHeight);
    std::vector<Piece> pieces = Battle(*renderer);
    std::ranges::move(Lobby(*renderer), std::back_inserter(pieces));
    for (auto _ : state) {
        renderer->Begin({0, 0, 0, 1});
        for (const Piece& piece : pieces)
            renderer->Draw(*piece.texture, piece.source, piece.place, piece.tint, piece.flash);
        renderer->End();
    }
    SetBudget(state, 10e6);
}
BENCHMARK(DrawBattleOf70UnitsUnderLobby)->Unit(benchmark::kMillisecond);

}  // namespace
