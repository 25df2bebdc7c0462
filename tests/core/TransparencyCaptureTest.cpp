/*
 * Renders a small scene without a window, sends key events to the capture tool and looks at the
 * PNG files it leaves. C takes one picture, whose pixels are decoded and compared; R starts a
 * series, whose files are counted.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Input.h"
#include "game/core/assets/TransparencyCaptureToFile.h"
#include "tests/support/TempFolder.h"

namespace {

void PressKey(int key) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = key;
    Input::I().Take(event, {8, 8});
}

}  // namespace

TEST(TransparencyCaptureTest, SavesNumberedPicturesOfWhatTheCameraSees) {
    TempFolder folder;
    Engine engine({.data = folder / "data", .window = false, .width = 8, .height = 8});
    // A half transparent red square in the left half of the picture.
    Pixels white(1, 1);
    white.rgba.assign(4, 255);
    auto square = std::make_shared<Sprite>();
    square->texture = engine.renderer->CreateTexture(white);
    square->source = {0, 0, 1, 1};
    square->pivot = {1, 0.5f};
    // One pixel at 0.1 pixels per unit is 10 units wide, and the pivot on its right edge puts all
    // of it left of the origin.
    square->pixelsPerUnit = 0.1f;
    auto& shown = Object::New("Square").Add<SpriteRenderer>();
    shown.sprite = square;
    shown.color = {1, 0, 0, 0.5f};

    auto& tool = Object::New("Tool").Add<TransparencyCaptureToFile>();
    tool.CaptureCam = &Object::New("Camera").Add<Camera>();
    tool.PathCaptureDir = (folder / "shots/{0}").string();
    tool.RapidCaptureSec = 0.95f;
    tool.RapidCaptureIntervalTime = 0.25f;
    auto count = [&] { return std::distance(std::filesystem::directory_iterator(folder / "shots"), {}); };

    PressKey(SDLK_c);
    engine.Step(0.1);
    ASSERT_EQ(count(), 1);
    std::string png = TempFolder::Read(folder / "shots/capture_001.png");
    Pixels picture = DecodePicture({reinterpret_cast<const uint8_t*>(png.data()), png.size()});
    // Red stays 255 at half alpha, so the colour is not darkened by its transparency.
    const uint8_t* left = picture.At(1, 4);
    EXPECT_EQ(left[0], 255);
    EXPECT_NEAR(left[3], 128, 1);
    EXPECT_EQ(picture.At(6, 4)[3], 0);

    PressKey(SDLK_r);
    engine.Step(0.1);
    // This press falls into the running series and must add no pictures. At 0.9 s the limit of
    // 0.95 is not reached, so a fourth picture still follows at 1.2.
    PressKey(SDLK_r);
    for (int i = 0; i < 30; ++i) engine.Step(0.1);
    EXPECT_EQ(count(), 5) << "after 0.3, 0.6, 0.9 and 1.2 seconds";
}
