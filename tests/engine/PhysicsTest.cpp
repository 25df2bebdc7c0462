/*
 * Checks which overlaps are reported, which points lie in an outline, and how solid outlines stop
 * moving bodies. Watchers note each beginning as "A+B" and each end as "A-B" in a shared string,
 * the hearer's name first. Heard() runs one physics step and returns the sorted notes, while
 * Said() returns them without a step. Moves by MovePosition and the queries of Physics work at
 * once, with no frame between.
 */
#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

static std::string heard;

// Notes who comes and goes, and does what a test asks of it then.
class Watcher : public Component {
    COMPONENT(Watcher)

public:
    std::function<void(Collider&)> onEnter;

    void OnTriggerEnter(Collider& other) override {
        // Noted before the handler runs, since that may hide or destroy either side. Said() splits
        // at the spaces, so object names must not contain any.
        heard += Host().name + "+" + other.Host().name + " ";
        if (onEnter) onEnter(other);
    }
    void OnTriggerExit(Collider& other) override { heard += Host().name + "-" + other.Host().name + " "; }
};

struct PhysicsTest : testing::Test {
    World world;

    PhysicsTest() {
        // Lets the world's frames run the physics step; Heard() relies on it.
        world.OnPhase(Phase::Physics, Physics::Step);
        heard.clear();
    }
    template <class Shape = CircleCollider>
    Shape& Add(std::string name, Vec2 position, Object* parent = nullptr) {
        Object& object = Object::New(std::move(name), parent);
        object.SetPosition(position);
        return object.Add<Shape>();
    }
    // What was heard since the last call, sorted, after a physics step.
    std::string Heard() {
        world.Frame(World::physicsStep);
        return Said();
    }
    static std::string Said() {
        std::vector<std::string> words;
        // Each note ends in a space, so this takes them one by one and leaves the string empty.
        // Sorting then makes the result independent of the order in which the watchers are told.
        for (size_t end; (end = heard.find(' ')) != heard.npos; heard.erase(0, end + 1)) {
            words.push_back(heard.substr(0, end));
        }
        std::sort(words.begin(), words.end());
        return fmt::format("{}", fmt::join(words, " "));
    }
};

TEST_F(PhysicsTest, TellsBothSidesAndTheirBodiesWhenTheyMeetAndPart) {
    // A body with its outline below it, and one on the body itself.
    Object& hero = Object::New("Hero");
    auto& body = hero.Add<RigidBody>();
    hero.Add<Watcher>();
    Add("Foot", {0, 0}, &hero).Host().Add<Watcher>();
    Add("Hand", {0.2f, 0}, &hero);
    Object& shot = Object::New("Shot");
    shot.Add<Watcher>();
    auto& flight = shot.Add<RigidBody>();
    shot.Add<CircleCollider>();
    shot.SetPosition({2, 0});
    // Foot and Hand overlap from the start, but outlines of the same body don't report each other.
    EXPECT_EQ(Heard(), "");
    // Foot is now at 1.1 and Hand at 1.3, both less than 1 from the shot at 2, and circles have a
    // radius of 0.5. The hero's watcher hears once for each outline, hence twice.
    body.MovePosition({1.1f, 0});
    EXPECT_EQ(hero.Position(), Vec3(1.1f, 0));
    EXPECT_EQ(Heard(), "Foot+Shot Hero+Shot Hero+Shot Shot+Foot Shot+Hand");
    EXPECT_EQ(Heard(), "");
    // One step of 0.02 seconds takes the shot to 2.2, which is 1.1 from Foot but only 0.9 from
    // Hand. The second step, to 2.4, parts it from Hand as well.
    flight.velocity = {10, 0};
    EXPECT_EQ(Heard(), "Foot-Shot Hero-Shot Shot-Foot");
    EXPECT_NEAR(shot.Position().x, 2.2f, 1e-5);
    EXPECT_EQ(Heard(), "Hero-Shot Shot-Hand");
}

TEST_F(PhysicsTest, HidingEndsOverlapsAndShowingBeginsThem) {
    auto& area = Add("Area", {});
    area.Host().Add<Watcher>();
    auto& monster = Add("Monster", {0.1f, 0});
    auto& other = Add("Other", {-0.1f, 0});
    EXPECT_EQ(Heard(), "Area+Monster Area+Other");
    monster.SetActive(false);
    other.SetEnabled(false);
    // Ends are told inside the call that hides or disables, so no step is needed here. Beginnings
    // wait for the next step.
    EXPECT_EQ(Said(), "Area-Monster Area-Other");
    monster.SetActive(true);
    EXPECT_EQ(Heard(), "Area+Monster");
    // Whoever was hidden and shown again between two steps starts afresh.
    area.SetActive(false);
    area.SetActive(true);
    // The end came first, but "+" sorts before "-".
    EXPECT_EQ(Heard(), "Area+Monster Area-Monster");
    monster.Host().Destroy();
    EXPECT_EQ(Heard(), "Area-Monster");
}

TEST_F(PhysicsTest, HandlersMayHideAndDestroyWhatTheyHearOf) {
    Ref<Object> first = &Add("A", {}).Host();
    Ref<Object> second = &Add("B", {}).Host();
    Ref<Object> third = &Add("C", {}).Host();
    for (auto& object : {first, second, third}) {
        // The handler copies the Ref, as the list that the loop runs over is gone by the time it
        // is called.
        object->Add<Watcher>().onEnter = [=](Collider& other) {
            other.SetActive(false);
            object->Destroy();
        };
    }
    // All three overlap each other, so the handlers hide and destroy objects while the step still
    // has overlaps to report.
    world.Frame(World::physicsStep);
    // Nobody hears of an overlap's end without its beginning.
    EXPECT_EQ(std::count(heard.begin(), heard.end(), '+'), std::count(heard.begin(), heard.end(), '-'));
    EXPECT_FALSE(first);
    world.Frame(1);
}

TEST_F(PhysicsTest, OutlinesFollowTheirObjects) {
    struct Case {
        const char* what;
        Vec3 angles, scale;
        Vec2 inside, outside;
    };
    // An arm's length to the right, one unit long and half a unit high.
    const Case cases[] = {
        {"plain", {}, {1, 1, 1}, {1.4f, 0.2f}, {1.6f, 0}},
        {"mirrored", {0, 180, 0}, {1, 1, 1}, {-1.4f, 0.2f}, {1.4f, 0.2f}},
        {"turned", {0, 0, 90}, {1, 1, 1}, {-0.2f, 1.4f}, {0.3f, 1}},
        {"grown", {}, {2, 2, 1}, {2.9f, 0.4f}, {0.9f, 0}},
        {"gone", {}, {0, 1, 1}, {}, {0, 0}},
    };
    // The offset and size give an outline from 0.5 to 1.5 sideways and 0.25 up and down, measured
    // from the object. Doubled in scale it reaches from 1 to 3, so 2.9 is inside and 0.9 is not.
    auto& box = Add<BoxCollider>("Box", {3, 3});
    box.offset = {1, 0};
    box.size = {1, 0.5f};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        box.Host().SetAngles(c.angles);
        box.Host().SetScale(c.scale);
        // The "gone" case has no point inside: with a width of zero, even the object's own
        // position finds nothing.
        if (!(c.inside == Vec2())) EXPECT_EQ(Physics::At(Vec2{3, 3} + c.inside), std::vector<Collider*>{&box});
        EXPECT_TRUE(Physics::At(Vec2{3, 3} + c.outside).empty());
    }
    auto& circle = Add("Circle", {10, 0});
    // The larger scale counts, whatever the signs: 0.5 * 3 reaches to x = 11.5. From 12, a radius
    // of 0.6 touches that and 0.4 doesn't.
    circle.Host().SetScale({3, -2, 1});
    EXPECT_EQ(Physics::Within({12, 0}, 0.6f), std::vector<Collider*>{&circle});
    EXPECT_TRUE(Physics::Within({12, 0}, 0.4f).empty());
}

TEST_F(PhysicsTest, TurnedBoxesMeetAtTheirEdges) {
    Add<BoxCollider>("Upright", {}).Host().Add<Watcher>();
    auto& turned = Add<BoxCollider>("Turned", {1, 1});
    turned.Host().SetAngles({0, 0, 45});
    // Their bounds overlap by far; the edge of one is 0.2 from the corner of the other.
    EXPECT_EQ(Heard(), "");
    // Along the diagonal the turned box now begins at 1.13 - 0.5 = 0.63, short of the upright
    // one's corner at 0.71. From (1, 1) it began at 0.91.
    turned.Host().SetPosition({0.8f, 0.8f});
    EXPECT_EQ(Heard(), "Upright+Turned");
}

TEST_F(PhysicsTest, FencesStopBodiesThatSlideAlongThem) {
    auto& fence = Add<BoxCollider>("Fence", {5, 0});
    fence.size = {0.4f, 4};
    fence.solid = true;
    Object& hero = Object::New("Hero");
    auto& body = hero.Add<RigidBody>();
    auto& foot = hero.Add<CircleCollider>();
    foot.solid = true;
    Object& friendly = Object::New("Friend");
    friendly.Add<RigidBody>();
    friendly.Add<CircleCollider>().solid = true;
    friendly.SetPosition({2, 0});

    // Past a friend, but not past the fence, however far the way.
    body.MovePosition({100, 0});
    // The fence begins at 5 - 0.2 = 4.8, and the circle's radius of 0.5 keeps the hero's centre at
    // 4.3.
    EXPECT_NEAR(hero.Position().x, 4.3f, 0.01f);
    EXPECT_NEAR(hero.Position().y, 0, 0.01f);
    // In one step this asks for 0.2 to the right and 0.1 up. The fence takes the first and leaves
    // the second.
    body.velocity = {10, 5};
    world.Frame(World::physicsStep);
    EXPECT_NEAR(hero.Position().x, 4.3f, 0.01f);
    EXPECT_NEAR(hero.Position().y, 0.1f, 0.01f);
    body.velocity = {};
    body.MovePosition({1, 0});
    EXPECT_EQ(hero.Position(), Vec3(1, 0));
    // An open fence and an outline that isn't solid stop nobody.
    fence.SetActive(false);
    body.MovePosition({9, 0});
    EXPECT_EQ(hero.Position(), Vec3(9, 0));
    fence.SetActive(true);
    foot.solid = false;
    body.MovePosition({1, 0});
    EXPECT_EQ(hero.Position(), Vec3(1, 0));
}
