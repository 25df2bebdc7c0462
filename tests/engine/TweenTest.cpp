/*
 * Steps a world by hand and checks which values tweens hand out and where they leave objects. The
 * fixture's coroutine writes each value into a list and sets a flag once its tween has ended, so
 * the tests can tell a finished tween from a stopped one. Their time passes only in World::Frame.
 * The easing curves are checked on their own, without a world.
 */
#include <gtest/gtest.h>

#include "engine/animate/Tweens.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/World.h"

struct TweenTest : testing::Test {
    World world;
    Scope scope;
    Object& object = Object::New("Thing");
    std::vector<float> values;
    bool done = false;

    Task<> Fill(float seconds, TweenOptions options) {
        co_await Tweens::Value(
            10, 20, seconds, [this](float value) { values.push_back(value); }, options);
        done = true;
    }
};

TEST_F(TweenTest, CallsWithEveryValueAndThenGoesOn) {
    scope.Run(Fill(1, {.easing = Easing::InQuad}));
    EXPECT_EQ(values, std::vector<float>{10});
    world.Frame(0.5);
    EXPECT_FALSE(done);
    // A paused frame still reports a value: 10 + 10 * 0.5 * 0.5 = 12.5 a second time.
    world.clock.timeScale = 0;
    world.Frame(5);
    world.clock.timeScale = 1;
    world.Frame(5);
    EXPECT_EQ(values, (std::vector<float>{10, 12.5f, 12.5f, 20}));
    EXPECT_TRUE(done);
}

TEST_F(TweenTest, StopsWhereItIsWithItsOwnerAndWithAllOthers) {
    std::stop_source source;
    scope.Run(Fill(1, {.realTime = true, .token = source.get_token()}));
    // Real time ignores the time scale. Half a second brings 17.5, three quarters of the way by
    // the default easing.
    world.clock.timeScale = 0;
    world.Frame(0.5);
    EXPECT_EQ(values.size(), 2u);
    source.request_stop();
    world.Frame(0.1);
    // This one follows the halted clock, so if StopAll missed it, the next frame would write a
    // second 10.
    scope.Run(Fill(1, {}));
    Tweens::StopAll();
    world.Frame(0.1);
    scope.Run(Fill(1, {}));
    scope.End();
    world.Frame(0.1);
    EXPECT_EQ(values, (std::vector<float>{10, 17.5f, 10, 10}));
    EXPECT_FALSE(done);
    scope.Run(Fill(0, {}));
    world.Frame(0.1);
    EXPECT_TRUE(done);
}

TEST_F(TweenTest, MovesObjectsAsLongAsTheyLive) {
    auto& sprite = object.Add<SpriteRenderer>();
    // Move is given only x and y, so z has to stay 5.
    object.SetPosition({1, 1, 5});
    object.SetScale({2, 2, 1});
    TweenOptions evenly{.easing = Easing::Linear};
    scope.Run(Tweens::Move(&object, {3, 0}, 1, evenly));
    scope.Run(Tweens::Fade(&object, 0, 1, evenly));
    scope.Run(Tweens::Punch(&object, 0.5f, 1));
    world.Frame(0.5);
    EXPECT_EQ(object.Position(), Vec3(2, 0.5f, 5));
    EXPECT_EQ(sprite.color.a, 0.5f);
    world.Frame(0.25);
    EXPECT_GT(object.Scale().x, 2.1f);
    world.Frame(0.5);
    EXPECT_EQ(object.Position(), Vec3(3, 0, 5));
    EXPECT_EQ(object.Scale(), Vec3(2, 2, 1));
    scope.Run(Tweens::Scale(&object, 0, 1));
    // The Scale tween is still under way, and the frames below must not reach the dead object
    // through it.
    object.Destroy();
    world.Frame(0.1);
    world.Frame(2);
}

TEST(EasingTest, EveryWayBeginsAndEndsInPlace) {
    for (auto& member : DescribeEnum(Easing()).members) {
        SCOPED_TRACE(member.name);
        Easing easing = Easing(member.value);
        EXPECT_EQ(Ease(easing, -1), 0);
        EXPECT_EQ(Ease(easing, 2), 1);
        EXPECT_NEAR(Ease(easing, 1e-5f), 0, 2e-3);
        // Jump need not be near 1 just before its end.
        if (easing != Easing::Jump) EXPECT_NEAR(Ease(easing, 1 - 1e-5f), 1, 2e-3);
    }
    EXPECT_GT(Ease(Easing::OutBack, 0.7f), 1);
    EXPECT_FLOAT_EQ(Ease(Easing::InOutCubic, 0.5f), 0.5f);
}
