/*
 * Runs a world of objects whose hooks, event handlers and tasks change that same world at random
 * while it is being updated. Every hook of an Imp leads through Touch to Mischief, which picks
 * objects from a shared list and plays one trick on them, and a trick may set off further hooks.
 * The test keeps the list filled, steps the engine with uneven frame times and finally reads the
 * log, where just the deliberate exceptions may appear.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/animate/Animator.h"
#include "engine/device/Log.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Input.h"
#include "tests/support/TempFolder.h"

namespace {

// The pool that tricks choose from. An entry tests false once its object is gone, and the test
// sweeps such entries out before each frame.
std::vector<Ref<Object>> objects;
Event<void()> bang;
// Counts the Mischief calls that are running inside each other, since a trick can trigger hooks
// that come back to Mischief.
int depth = 0;

void Mischief();

// Does mischief in every hook, handler and task that it has.
class Imp : public Component {
    COMPONENT(Imp, friends)
    ACTIONS(Imp, Touch)

public:
    std::vector<Ref<Object>> friends;
    // Read at every touch, so that the sanitizer sees an imp that is gone.
    std::unique_ptr<int> heart = std::make_unique<int>(1);

    void Touch() {
        if (*heart == 1) Mischief();
    }
    // Touches the imp once in each of four phases and once more from the Until condition, whose
    // comma expression returns true and so ends the wait. The task then always fails, if nothing
    // has stopped it before.
    static Task<> Wander(Imp* self) {
        for (Phase phase : {Phase::Input, Phase::Physics, Phase::LateUpdate, Phase::Destruction}) {
            co_await NextFrame(phase);
            self->Touch();
        }
        co_await Until([self] { return self->Touch(), true; });
        throw std::runtime_error("mischief");
    }
    // Handler and task are tied to the given scope, life or shown, and must not run after it ends.
    // The last touch may end that very scope while Listen is still on the stack.
    void Listen(Scope& scope) {
        bang.Add(scope, [this] { Touch(); });
        scope.Run(Wander(this));
        Touch();
    }
    void OnCreate() override { Listen(life); }
    void OnShow() override { Listen(shown); }
    void OnHide() override { Touch(); }
    void OnStart() override { Touch(); }
    void OnUpdate() override { Touch(); }
    void OnFixedUpdate() override { Touch(); }
    void OnDestroyed() override { Touch(); }
    void OnTriggerEnter(Collider&) override { Touch(); }
    void OnTriggerExit(Collider&) override { Touch(); }
};

Object* Any() {
    return objects.empty() ? nullptr : objects[size_t(Random::Range(0, int(objects.size())))].Get();
}

void Make(Object* parent) {
    static constexpr const char* others[] = {"CircleCollider", "RigidBody",    "Animator",   "Canvas", "Button",
                                             "InputField",     "SortingGroup", "ScrollView", "Image",  "WorldCanvas"};
    Object& object = Object::New("Imp", parent);
    // The object joins the pool before it has components, so mischief during the following Add
    // calls can already pick it.
    objects.push_back(&object);
    object.Add<Imp>().friends = {parent};
    object.Add(*Component::FindClass(others[Random::Range(0, int(std::size(others)))]));
}

void Mischief() {
    // Four calls in five do nothing, and at most six can nest. Without both limits the tricks
    // could recurse until the stack is full.
    if (depth > 5 || Random::Range(0, 5) > 0) return;
    struct Deeper {
        Deeper() { ++depth; }
        // Runs also when a trick throws, so depth returns to its old value either way.
        ~Deeper() { --depth; }
    } deeper;
    Object *one = Any(), *other = Any();
    if (!one) return;
    bool room = objects.size() < 60;
    const std::function<void()> tricks[] = {
        [&] { one->SetActive(!one->IsActiveSelf()); },
        [&] { one->SetActive(true); },
        [&] { one->Destroy(); },
        [&] { one->SetParent(other && other->IsWithin(*one) ? nullptr : other); },
        [&] { one->SetSiblingIndex(Random::Range(-1, 4)); },
        [&] { one->Components().back()->SetEnabled(!one->Components().back()->IsEnabled()); },
        [&] { one->Get<Imp>()->shown.End(); },
        [&] { one->Get<Imp>()->life.End(); },
        [&] {
            if (room) objects.push_back(&one->Clone(other));
        },
        [&] {
            if (room) Make(one);
        },
        [&] {
            if (room) Make(other);
        },
        [&] {
            // The event reaches the handlers of many imps at once, so it has a tighter limit on
            // depth than the other tricks.
            if (depth < 3) bang();
        },
        [&] {
            if (Random::Range(0, 10) == 0) World::I().LoadScene("Pit", LoadMode(Random::Range(0, 2)));
        },
        [&] {
            if (Random::Range(0, 10) == 0) one->KeepThroughLoads();
        },
        [&] {
            Input::I().Press(0, {32, 18});
        },
        [&] {
            Input::I().Release(0, {32, 18});
        },
        [] { throw std::runtime_error("mischief"); },
    };
    tricks[Random::Range(0, int(std::size(tricks)))]();
}

}  // namespace

// Hooks, handlers and tasks may do anything to any object at any time. Nothing is touched after its end, and nothing
// fails but what was made to fail.
TEST(ChaosTest, ObjectsSurviveWhateverTheirHooksDo) {
    for (uint64_t seed = 1; seed <= 8; ++seed) {
        LogCapture log;
        TempFolder folder;
        Engine engine({.title = "Test", .data = folder.Path(), .window = false, .width = 64, .height = 36});
        // Any scene name yields a fresh template with one imp in it, so a scene load brings in new
        // mischief as well.
        engine.world.sceneSource = [](const std::string& name) {
            auto scene = Object::NewTemplate(name);
            Object::New("Root", scene.get()).Add<Imp>();
            return scene;
        };
        Random::Seed(seed);
        for (int frame = 0; frame < 80; ++frame) {
            std::erase_if(objects, [](auto& object) { return !object; });
            while (objects.size() < 30) Make(nullptr);
            // Mixes frames of no time, of 3 seconds and of a sixtieth. Frame 0 and frame 7 take 0,
            // frame 31 takes 3, and frame 1 takes 1/60.
            engine.Step(frame % 7 == 0 ? 0 : frame % 31 == 0 ? 3 : 1 / 60.);
            if (frame % 20 == 0) engine.Picture();
        }
        // Any other line, such as an error that the engine reports by itself, fails the test.
        for (auto& line : log.Lines()) EXPECT_TRUE(line.text.ends_with("mischief")) << line.text;
    }
}
