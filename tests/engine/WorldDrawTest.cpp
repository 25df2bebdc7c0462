/*
 * Draws sprites, particles, trails and canvas elements without a window and checks the colours of
 * single pixels. At draws the camera's view afresh and names the colour at a world point, so a
 * changed property can be checked at once. Anything that depends on time needs engine.Step first,
 * and what stands on a screen canvas is read from engine.Picture instead. The expected letters
 * follow from a view of 8 x 4 units around the origin and from squares one unit wide.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/asset/TemplateReader.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Trail.h"
#include "engine/math/Random.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/WorldCanvas.h"
#include "tests/support/TempFolder.h"

// A screen of 80 x 40 pixels, ten to a unit.
struct WorldDrawTest : testing::Test {
    TempFolder folder;
    Engine engine{{.data = folder.Path(), .window = false, .width = 80, .height = 40}};
    Camera& camera = Object::New("Camera").Add<Camera>();

    // The size is half the height in sight: 4 units on 40 pixels make ten pixels a unit, and the
    // width then shows 8.
    WorldDrawTest() { camera.size = 2; }

    // A square of one unit that stands on its lower edge.
    SpriteRenderer& AddSquare(Object& object, Color color) {
        // Two white pixels at two a unit make the square one unit wide, and white lets the
        // renderer's colour through unchanged. With the pivot at the middle of the lower edge, a
        // square at {1, 0} covers x 0.5 to 1.5 and y 0 to 1.
        Pixels white(2, 2);
        std::fill(white.rgba.begin(), white.rgba.end(), uint8_t(255));
        auto sprite = std::make_shared<Sprite>();
        sprite->texture = engine.renderer->CreateTexture(white);
        sprite->source = {0, 0, 2, 2};
        sprite->pivot = {0.5f, 0};
        sprite->pixelsPerUnit = 2;
        auto& renderer = object.Add<SpriteRenderer>();
        renderer.sprite = sprite;
        renderer.color = color;
        return renderer;
    }
    SpriteRenderer& AddSquare(Object* parent, Vec2 position, Color color) {
        Object& object = Object::New("Square", parent);
        // The position is relative to the parent, so the parts of a unit move with it.
        object.SetPosition(position);
        return AddSquare(object, color);
    }
    // "r", "g", "b", "w" or "." for black at a point of the world.
    char At(Vec2 point) {
        engine.renderer->Begin({0, 0, 0, 1});
        camera.Draw(*engine.renderer);
        engine.renderer->End();
        Pixels shown = engine.renderer->Capture();
        Vec2 pixel = camera.WorldToScreen(point);
        // World and screen count y from below and the picture's rows from above, hence the turned
        // row: y 0 is row 39 of 40.
        const uint8_t* color = shown.At(int(pixel.x), shown.height - 1 - int(pixel.y));
        bool r = color[0] > 200, g = color[1] > 200, b = color[2] > 200;
        // White is asked first, as it passes the other tests too. A mix such as yellow would read
        // as 'r', so the tests keep to pure colours.
        return r && g && b ? 'w' : r ? 'r' : g ? 'g' : b ? 'b' : '.';
    }
    // Reads the markup as a template, clones it below the parent, or into the world when that is
    // null, and hands back the component asked for.
    template <class T>
    T& Place(std::string text, Object* parent = nullptr) {
        return *TemplateReader::Read("test", "Effect", std::move(text))->Clone(parent).Get<T>();
    }
    static constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
};

TEST_F(WorldDrawTest, SortsByLayerThenFeetThenOrder) {
    // The lower one's parts stand before the higher one's, whatever their orders and the sequence of their making.
    Object& near = Object::New("Near");
    // Body now covers y -0.5 to 0.5, weapon -0.2 to 0.8 and other 0 to 1. At 0.2 all three
    // overlap, at 0.6 the body has ended and at 0.9 only other is left.
    near.SetPosition({0, -0.5f});
    near.Add<SortingGroup>();
    auto& body = AddSquare(&near, {0, 0}, red);
    auto& weapon = AddSquare(&near, {0, 0.3f}, green);
    weapon.order = -1;
    Object& far = Object::New("Far");
    far.Add<SortingGroup>();
    auto& other = AddSquare(&far, {0, 0}, blue);
    other.order = 7;
    EXPECT_EQ(At({0, 0.2f}), 'r');
    EXPECT_EQ(At({0, 0.6f}), 'g');
    EXPECT_EQ(At({0, 0.9f}), 'b');
    // Orders compare within the group: below the weapon's -1 the body goes behind it, while both
    // stay before the far one.
    body.order = -2;
    EXPECT_EQ(At({0, 0.2f}), 'g');
    // The feet of Near are now at 0.1, above those of Far at 0, so the whole group goes behind.
    near.SetPosition({0, 0.1f});
    EXPECT_EQ(At({0, 0.6f}), 'b');
    // The layer outweighs the feet, even when a single part of a group has it.
    body.layer.number = 1;
    EXPECT_EQ(At({0, 0.6f}), 'r');

    // Ground lies below all, though its feet are lower.
    auto& ground = AddSquare(nullptr, {0, -1}, green);
    ground.Host().SetScale({4, 4, 1});
    EXPECT_EQ(At({0, 0.6f}), 'r');
    // At 0.05 the body, which begins at 0.1, is out of the way. Ground and other meet there, and
    // ground wins with its feet at -1.
    EXPECT_EQ(At({0, 0.05f}), 'g');
    // Ground has no group, and its low order puts it behind the far one in spite of its feet.
    ground.order = -10;
    EXPECT_EQ(At({0, 0.05f}), 'b');
    EXPECT_EQ(At({1, 0.2f}), 'g');
    ground.SetEnabled(false);
    EXPECT_EQ(At({1, 0.2f}), '.');
}

TEST_F(WorldDrawTest, MirrorsAndFlashes) {
    Object& unit = Object::New("Unit");
    auto& square = AddSquare(&unit, {1, 0}, red);
    EXPECT_EQ(At({1, 0.5f}), 'r');
    // Half a turn about the y axis carries the square from x 1 to -1, and it has to be drawn from
    // behind as well.
    unit.SetAngles({0, 180, 0});
    EXPECT_EQ(At({1, 0.5f}), '.');
    EXPECT_EQ(At({-1, 0.5f}), 'r');
    square.flash = 1;
    EXPECT_EQ(At({-1, 0.5f}), 'w');
    // Flips about the pivot at the feet, so the square now hangs from y 0 down to -1.
    square.flipY = true;
    EXPECT_EQ(At({-1, -0.5f}), 'w');
}

TEST_F(WorldDrawTest, UnitsStandOnScreensToo) {
    auto& canvas = Object::New("Canvas").Add<Canvas>();
    canvas.referenceSize = {80, 40};
    Object& unit = Object::New("Unit", &canvas.Host());
    unit.SetScale({10, 10, 1});
    unit.Add<SortingGroup>();
    AddSquare(&unit, {1, 0}, red).order = 1;
    AddSquare(&unit, {1, 0}, blue);
    // The camera leaves out what stands below a screen canvas; that comes with the whole picture.
    EXPECT_EQ(At({1, 0.5f}), '.');
    engine.Step(0.1);
    const Pixels shown = engine.Picture();
    // The canvas is as large as the screen, so the unit stands at its middle, pixel 40, and ten
    // times the size puts the square at x 45 to 55. Row 15 lies within the ten rows above the
    // middle. Red wins there by its order.
    EXPECT_EQ(shown.At(50, 15)[0], 255);
    EXPECT_EQ(shown.At(50, 15)[2], 0);
}

TEST_F(WorldDrawTest, ElementsStandAboveUnits) {
    Object& unit = Object::New("Unit");
    unit.SetPosition({1, -1});
    AddSquare(&unit, {0, 0}, blue);
    auto& sign = Object::New("Sign", &unit).Add<WorldCanvas>();
    sign.Host().SetPosition({0, 1.5f});
    sign.Host().SetScale({0.01f, 0.01f, 1});
    // At a hundredth of its size the bar is 1 x 0.4 units around {1, 0.5}. Half filled from the
    // left it ends at x 1, so 0.75 is green and 1.25 is empty.
    auto& bar = NewElement<Image>("Bar", sign.Host());
    bar.Element().SetSize({100, 40});
    bar.color = green;
    bar.fill = FillFrom::left;
    bar.amount = 0.5f;
    EXPECT_EQ(At({0.75f, 0.5f}), 'g');
    EXPECT_EQ(At({1.25f, 0.5f}), '.');
    EXPECT_EQ(At({1, -0.5f}), 'b');
}

TEST_F(WorldDrawTest, AGreyGroupTakesTheColourOfAllBelowItAndOfNothingElse) {
    auto& canvas = Object::New("Canvas").Add<Canvas>();
    canvas.referenceSize = {80, 40};
    auto& group = NewElement<CanvasGroup>("Group", canvas.Host());
    NewElement<Image>("Plate", group.Host()).color = blue;
    // The tag's red and the emoji bring colours of their own, which the group must turn grey as
    // well.
    NewElement<Text>("Name", group.Host()).text = "<color=red>가</color>😀";
    AddSquare(&group.Host(), {-30, 0}, green).Host().SetScale({10, 10, 1});
    auto& beside = NewElement<Image>("Beside", canvas.Host());
    beside.color = red;
    beside.Element().SetSize({4, 4});
    // Counts the pixels whose red, green and blue are not all equal. The screen has 80 x 40 =
    // 3200.
    auto coloured = [&] {
        Pixels shown = engine.Picture();
        int count = 0;
        for (size_t i = 0; i < shown.rgba.size(); i += 4)
            count += shown.rgba[i] != shown.rgba[i + 1] || shown.rgba[i] != shown.rgba[i + 2];
        return count;
    };
    EXPECT_GT(coloured(), 3000);
    group.grey = true;
    // Just the 4 x 4 pixels of Beside, which is outside the group, keep their colour.
    EXPECT_EQ(coloured(), 16);
}

TEST_F(WorldDrawTest, ParticlesFlyFromWhereTheyBeganAndLeaveTheGamesDiceAlone) {
    Random::Seed(5);
    // A copy of the game's generator. The sizes between 0.4 and 0.5 must be drawn from elsewhere,
    // or the comparison at the end fails.
    const auto dice = Random::Generator();
    auto& sparks =
        Place<Particles>(R"(<Particles burst="3" direction="0" spread="0" speed="2" gravity="2" size="0.4 0.5"
                                                  lifetime="1.5" color="#FF0000" endColor="white"/>)");
    sparks.Host().SetPosition({-1, 0});
    engine.Step(0.1);
    sparks.Host().SetPosition({0, 1});
    for (int i = 0; i < 10; ++i) engine.Step(0.1);
    // After about one second a spark has flown 2 to the right and fallen 2 * 1 / 2 = 1, from {-1,
    // 0} to {1, -1}. Moving the emitter has not taken it along.
    EXPECT_EQ(At({1, -1}), 'r');
    EXPECT_EQ(At({2, 0}), '.');
    // Now the same flight counts from where the emitter is: {0, 1} + {2, -1} = {2, 0}.
    sparks.follow = true;
    EXPECT_EQ(At({2, 0}), 'r');
    for (int i = 0; i < 6; ++i) engine.Step(0.1);
    EXPECT_FALSE(sparks.IsAlive());
    EXPECT_TRUE(Random::Generator() == dice);
}

TEST_F(WorldDrawTest, ParticlesComeAtTheirRateWhileTheyPlay) {
    auto& smoke = Place<Particles>(R"(<Particles rate="10" duration="1.05" lifetime="5"/>)");
    // A step earns 10 * 0.03 = 0.3 of a particle, so the fractions must add up across steps. The
    // 1.05 seconds of playing yield 10.5, thus 10, and none dies within its 5 seconds.
    for (int i = 0; i < 50; ++i) engine.Step(0.03);
    EXPECT_EQ(smoke.Count(), 10);
    smoke.Play();
    engine.Step(0.25);
    smoke.Stop();
    engine.Step(0.25);
    // A quarter of a second at ten a second adds two, and the time after Stop adds none.
    EXPECT_EQ(smoke.Count(), 12);
    smoke.SetActive(false);
    EXPECT_FALSE(smoke.IsAlive());
    smoke.rate = 1e9f;
    smoke.SetActive(true);
    engine.Step(0.1);
    // A tenth of a second at this rate would ask for a hundred million; the count is held at 1000.
    EXPECT_EQ(smoke.Count(), 1000);
}

TEST_F(WorldDrawTest, ATrailShowsTheWayOfItsLastMoments) {
    auto& trail =
        Place<Trail>(R"(<Trail time="0.45" thickness="1" endThickness="1" color="#00FF00" endColor="white"/>)");
    // Goes one place a step and then samples the line y = 0 at -3.25, -2.25 and so on to 3.75, one
    // letter each.
    auto go = [&](std::initializer_list<float> places) {
        for (float x : places) trail.Host().SetPosition({x, 0}), engine.Step(0.1);
        std::string shown;
        for (float x = -3.25f; x < 4; ++x) shown += At({x, 0});
        return shown;
    };
    EXPECT_EQ(go({-4, -3, -2}), "gg......");
    EXPECT_EQ(At({-3, 0.6f}), '.');
    // At one unit a step, 0.45 seconds reach back 4.5 units. From 2 that ends at -2.5, between two
    // points, so the tail is cut within a piece and -2.25 is still green.
    EXPECT_EQ(go({-1, 0, 1, 2}), ".ggggg..");
    trail.emitting = false;
    // The old way goes on fading, now back to -1.5, but the step from 2 to 3 leaves nothing.
    EXPECT_EQ(go({3}), "..gggg..");
    trail.emitting = true;
    // Emitting starts anew at 3, so the gap from 2 to 3 stays open.
    EXPECT_EQ(go({3, 4}), "....gg.g");
    trail.SetActive(false);
    trail.SetActive(true);
    // Switching off drops the points. One new point has no length and draws nothing, nor is there
    // a line across from 4.
    EXPECT_EQ(go({-4}), "........");
}

TEST_F(WorldDrawTest, ParticlesAndTrailsAddTheirLightOnScreens) {
    auto& canvas = Object::New("Canvas").Add<Canvas>();
    canvas.referenceSize = {80, 40};
    NewElement<Image>("Plate", canvas.Host()).color = blue;
    auto& star =
        Place<RectTransform>(R"(<RectTransform with="Particles Trail" burst="1" speed="0" size="6" thickness="8"
        endThickness="1" Particles.color="#FF0000" Particles.endColor="white" Particles.additive="true"
        Trail.color="#00FF00" Trail.endColor="white" Trail.additive="true"/>)",
                             &canvas.Host());
    // The particle is born at the canvas's middle, pixel 40, and stays there while the star goes
    // on to 60 and draws the trail between.
    for (float x : {0, 20, 20}) star.position.x = x, engine.Step(0.1);
    const Pixels shown = engine.Picture();
    auto at = [&](int x) { return std::array<int, 3>{shown.At(x, 20)[0], shown.At(x, 20)[1], shown.At(x, 20)[2]}; };
    // Light is added to the blue plate, so the blue stays: red makes it magenta left of the trail,
    // green makes it cyan on the trail.
    EXPECT_EQ(at(38), (std::array{255, 0, 255}));
    EXPECT_EQ(at(50), (std::array{0, 255, 255}));
}

TEST_F(WorldDrawTest, CameraKnowsWhereThingsAre) {
    camera.Host().SetPosition({10, 5});
    EXPECT_EQ(camera.WorldToScreen({10, 5}), Vec2(40, 20));
    EXPECT_EQ(camera.WorldToScreen({14, 7}), Vec2(80, 40));
    EXPECT_EQ(camera.ScreenToWorld({0, 0}), Vec2(6, 3));
    EXPECT_EQ(camera.Sight(), (Rect{6, 3, 8, 4}));
    // The sight begins at x 6. This one reaches 6.1 and is seen, the next ends at 5.9 and is not.
    EXPECT_TRUE(camera.Sees({5, 4, 1.1f, 1}));
    EXPECT_FALSE(camera.Sees({4, 4, 1.9f, 1}));
    // With bars left and right.
    camera.viewport = {0.25f, 0, 0.5f, 1};
    camera.background = blue;
    // Half the screen's width shows half the units, 4 around x 10, at the same scale. The view
    // begins at pixel 20.
    EXPECT_EQ(camera.Sight(), (Rect{8, 3, 4, 4}));
    EXPECT_EQ(camera.WorldToScreen({8, 3}), Vec2(20, 0));
    EXPECT_EQ(At({8.1f, 5}), 'b');
    // The background fills the viewport and not the bars, which keep the black the frame began
    // with.
    EXPECT_EQ(At({7.9f, 5}), '.');
    EXPECT_EQ(Camera::Main(), &camera);
    camera.SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}
