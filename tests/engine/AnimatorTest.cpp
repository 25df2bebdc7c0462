/*
 * Plays animations written as text on a unit with one arm, and checks poses, events and state
 * changes after frames of chosen length. The fixture hooks Animator::StepAll into the world's
 * animation phase, so world.Frame is what moves time on. Handlers of the listener append to the
 * shared string heard, which HeardIn returns and empties. Animate sets up the animator, so it
 * comes first in a test that doesn't add its own.
 */
#include "engine/animate/Animator.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/World.h"
#include "engine/ui/RectTransform.h"

static std::string heard;

// Notes which events reach it, and does what they ask.
class Listener : public Component {
    COMPONENT(Listener)
    ACTIONS(Listener, Say, Hide, Doom, Next, Where)

public:
    void Say(std::string text) { heard += text; }
    void Hide() { heard += "-", SetActive(false); }
    void Doom() { heard += "x", Host().Destroy(); }
    void Next(std::string state) { Host().Get<Animator>()->Play(state); }
    // Writes the arm's angle at the moment of the event, which shows whether the pose was already
    // brought to the event's time.
    void Where() { heard += fmt::format("{:.0f}", Host().Find("Arm")->Angles().z); }
};

struct AnimatorTest : testing::Test {
    World world;
    Object& unit = Object::New("Unit");
    Object& arm = Object::New("Arm", &unit);
    Animator* animator = nullptr;

    AnimatorTest() {
        world.OnPhase(Phase::Animation, Animator::StepAll);
        heard.clear();
    }
    void Animate(std::string_view file) {
        // The unit is inactive while it is put together, so the first state starts at
        // SetActive(true), when the animations are already there.
        unit.SetActive(false);
        unit.Add<Listener>();
        animator = &unit.Add<Animator>();
        animator->animations = ParseAnimation(file, "unit.anim");
        unit.SetActive(true);
    }
    std::string HeardIn(double seconds) {
        world.Frame(seconds);
        return std::exchange(heard, {});
    }
};

TEST_F(AnimatorTest, MovesPartsFromWhereTheyRest) {
    arm.SetPosition({1, 2, 3});
    arm.SetScale({2, 2, 1});
    arm.SetAngles({0, 180, 10});
    arm.Add<SpriteRenderer>().color = {1, 1, 1, 0.5f};
    auto* sprite = arm.Get<SpriteRenderer>();
    Animate(R"(
# All at once.
state Strike length 1
    Arm position  0 0 0, 1 10 0
    Arm angle     0 0, end 90 InQuad
    Arm scale     0 1, 1 2 0.5
    Arm alpha     0 1, 1 0
    Arm color     0 #FFFFFF, 0.5 #FF0000 Jump
    Arm flash     0 1, 1 0
    Tail angle    0 5
state Rest length 1
    Arm angle     0 5
)");
    EXPECT_EQ(sprite->flash, 1);
    // Half of the state has passed. Position adds to the rest, 1 + 5 = 6; InQuad turns 0.5 into
    // 0.25, so the angle gains 22.5; scale and alpha multiply, 2 * 1.5 = 3 and 0.5 * 0.5 = 0.25.
    // Tail, which the unit lacks, disturbs none of this.
    world.Frame(0.5);
    EXPECT_EQ(arm.Position(), Vec3(6, 2, 3));
    EXPECT_EQ(arm.Angles(), Vec3(0, 180, 10 + 22.5f));
    EXPECT_EQ(arm.Scale(), Vec3(3, 1.5f, 1));
    EXPECT_EQ(sprite->color, (Color{1, 0, 0, 0.25f}));
    EXPECT_EQ(sprite->flash, 0.5f);

    // Whoever moves the part meanwhile says where it rests.
    arm.SetPosition({100, 0});
    world.Frame(0.1);
    EXPECT_NEAR(arm.Position().x, 106, 1e-4);

    // What the next state doesn't move goes back at once.
    animator->Play("Rest");
    // No frame lies between Play and these checks, so Play itself sets the pose: the angle is 10 +
    // 5, and the position is the newer rest of 100.
    EXPECT_EQ(arm.Position(), Vec3(100, 0));
    EXPECT_EQ(arm.Angles().z, 15);
    EXPECT_EQ(arm.Scale(), Vec3(2, 2, 1));
    EXPECT_EQ(sprite->color, (Color{1, 1, 1, 0.5f}));
    unit.SetActive(false);
    EXPECT_EQ(arm.Angles().z, 10);
}

TEST_F(AnimatorTest, ShowsPicturesAndMovesElementsOfScreens) {
    auto first = std::make_shared<Sprite>(), second = std::make_shared<Sprite>();
    AnimationTrack pictures{"Arm", "sprite", {{0, {{}, first}, {}}, {0.5f, {{}, second}, {}}}};
    AnimationTrack place{"Arm", "position", {{0, {{0, -40}, {}}, {}}, {1, {}, {}}}};
    AnimationState state{"Walk", StateHash("Walk"), 1, true, "", 0, {pictures, place}, {}};
    auto& sprite = arm.Add<SpriteRenderer>();
    auto& rect = arm.Add<RectTransform>();
    rect.position = {5, 5};
    animator = &unit.Add<Animator>();
    animator->animations = std::make_shared<AnimationSet>("", std::vector{state});
    animator->Play("Walk");
    EXPECT_EQ(sprite.sprite, first);
    // The key's -40 is added to the rest of 5; half way back to 0 that makes 5 - 20 = -15. The
    // RectTransform takes the movement, and the object's own position stays 0.
    EXPECT_EQ(rect.position, Vec2(5, -35));
    EXPECT_EQ(arm.Position(), Vec3());
    world.Frame(0.5);
    EXPECT_EQ(sprite.sprite, second);
    EXPECT_EQ(rect.position, Vec2(5, -15));
}

TEST_F(AnimatorTest, RaisesEveryEventOnceHoweverLongTheFrame) {
    Animate(R"(
state Attack length 0.5 loop
    Arm angle 0 0, end 100
    at end  Say e
    at 0    Say s
    at 0.2  Say hit!
    at 0.2  Where
)");
    // Activation alone doesn't raise the event at 0; the first frame does.
    EXPECT_EQ(heard, "");
    EXPECT_EQ(HeardIn(0.1), "s");
    EXPECT_EQ(HeardIn(0.05), "");
    // The frame runs from 0.15 to 0.25, yet Where sees 40, the angle at 0.2, and not the 50 of the
    // frame's end.
    EXPECT_EQ(HeardIn(0.1), "hit!40");
    EXPECT_EQ(HeardIn(0), "");
    // Between 0.25 and 1.55 the state ends at 0.5, 1.0 and 1.5, and each end is followed by the
    // start of the next round. Progress counts rounds: 1.55 / 0.5 = 3.1.
    EXPECT_EQ(HeardIn(1.3), "eshit!40eshit!40es");
    EXPECT_NEAR(animator->Progress(), 3.1, 1e-4);
    // The second argument is a share of the length: 0.4 begins at 0.2 seconds, right on the
    // events, which still count, while 0.5 begins after them.
    animator->Play("Attack", 0.4f);
    EXPECT_EQ(HeardIn(0.1), "hit!40");
    animator->Play("Attack", 0.5f);
    EXPECT_EQ(HeardIn(0.1), "");
}

TEST_F(AnimatorTest, LetsHandlersHideDestroyAndChangeStates) {
    Animate(R"(
state Idle length 1 loop
    at 0   Say i
state Gone length 1
    at 0.5 Hide
    at 0.5 Say never
state Dead length 1
    at 0.5 Doom
    at 0.6 Say more
state Combo length 0.5
    at 0.2 Next Idle
    at 0.3 Say never
)");
    EXPECT_EQ(HeardIn(0.1), "i");
    animator->Play("Gone");
    world.Frame(0);
    EXPECT_EQ(HeardIn(0.9), "-");
    EXPECT_EQ(animator->StateName(), "");
    EXPECT_EQ(HeardIn(0.9), "");
    // Hidden objects play nothing, and shown ones begin with the first state.
    animator->Play("Dead");
    unit.SetActive(true);
    EXPECT_EQ(animator->StateName(), "Idle");
    animator->Play("Combo");
    world.Frame(0);
    // Next changes the state at 0.2, which drops the event at 0.3. Idle's own event at 0 waits for
    // the next frame.
    EXPECT_EQ(HeardIn(0.4), "");
    EXPECT_EQ(HeardIn(0.1), "i");
    animator->Play("Dead");
    Ref<Object> ref = &unit;
    world.Frame(0);
    // Destroy doesn't cut the frame short: the event at 0.6 is still raised, and the object is
    // gone once the frame is over.
    EXPECT_EQ(HeardIn(2), "xmore");
    EXPECT_FALSE(ref);
}

TEST_F(AnimatorTest, TellsItsStateAndFollowsSpeeds) {
    Animate(R"(
state Hit length 2 tag HIT speed Fury
    at end Say e
state Run length 1 loop
)");
    EXPECT_EQ(animator->State(), StateHash("Hit"));
    EXPECT_EQ(animator->StateTag(), "HIT");
    world.Frame(0.5);
    EXPECT_FLOAT_EQ(animator->Progress(), 0.25f);
    animator->SetFloat("Fury", 2);
    // Half a second at Fury 2 counts as a whole one, so 1.5 of 2 seconds have passed.
    world.Frame(0.5);
    EXPECT_FLOAT_EQ(animator->Progress(), 0.75f);
    animator->speed = 0;
    EXPECT_EQ(HeardIn(5), "");
    EXPECT_FLOAT_EQ(animator->Progress(), 0.75f);
    for (float broken : {std::numeric_limits<float>::infinity(), std::nanf("")}) {
        animator->speed = broken;
        EXPECT_EQ(HeardIn(5), "");
    }
    animator->speed = 1;
    world.clock.timeScale = 0;
    EXPECT_EQ(HeardIn(5), "");
    world.clock.timeScale = 1;
    EXPECT_EQ(HeardIn(5), "e");
    EXPECT_EQ(animator->Progress(), 1);
    LogCapture log;
    animator->Play("Jump");
    EXPECT_TRUE(log.Has(LogLevel::Warning, "no state"));
    EXPECT_EQ(animator->StateName(), "Hit");
    // Worked out by hand: tables hold these numbers.
    EXPECT_EQ(StateHash("Run"), -1923619222);
}

TEST(AnimationSetTest, NamesTheLineOfAMistake) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "a.anim: there is no state"},
        {"\nat 1 Say", "a.anim:2: a state comes first"},
        {"state A", "a.anim:1: a state needs its length in seconds"},
        {"state A length 1 fast", "a.anim:1: a state has no 'fast'"},
        {"state A length 1\nstate A length 2", "a.anim:2: A is already there"},
        {"state A length 1\nat 1.5 Say", "a.anim:2: '1.5' lies outside the state"},
        {"state A length 1\nat 1", "a.anim:2: an event needs the method that it calls"},
        {"state A length 1\nArm angle", "a.anim:2: a track needs an object, a property and keys"},
        {"state A length 1\nArm angle 0 x", "a.anim:2: 'x' is no number"},
        {"state A length 1\nArm angle 0 1 2", "a.anim:2: there is no easing '2'"},
        {"state A length 1\nArm angle 0.5 1, 0.5 2", "a.anim:2: '0.5 2' comes too early"},
        {"state A length 1\nArm color 0 reddish", "a.anim:2: a colour is written as #RRGGBB"},
    };
    for (auto& [text, message] : cases) {
        try {
            ParseAnimation(text, "a.anim");
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}
