// What the engine takes of a full fight's frame: 60 monsters and 40 effects press on five heroes. Of the millisecond
// that the whole logic may take, overlaps and animation get a quarter each.
#include "benchmarks/Budget.h"
#include "engine/animate/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

namespace {

// Builds 105 units: 60 with two circles, five with a circle and a box, and 40 with a box alone.
// The objects are made with Object::New, and the units list keeps plain pointers for the loops
// below.
struct Battlefield {
    World world;
    std::vector<Object*> units;

    Battlefield() {
        for (int i = 0; i < 60; ++i) AddUnit(2, 0);
        for (int i = 0; i < 5; ++i) AddUnit(1, 1);
        for (int i = 0; i < 40; ++i) AddUnit(0, 1);
    }
    // The body sits on the unit and the colliders on its child View. Two circles share a centre,
    // with radii of 0.4 and 0.5.
    void AddUnit(int circles, int boxes) {
        Object& unit = Object::New("Unit");
        unit.SetPosition({Somewhere(8), Somewhere(4)});
        unit.Add<RigidBody>();
        Object& view = Object::New("View", &unit);
        for (int i = 0; i < circles; ++i) view.Add<CircleCollider>().radius = 0.4f + 0.1f * float(i);
        for (int i = 0; i < boxes; ++i) view.Add<BoxCollider>().size = {2, 1.2f};
        // The animation in Animate addresses these parts by name, so the names must match there.
        for (const char* part : {"Head", "Body", "Arm", "Leg"}) Object::New(part, &view);
        units.push_back(&unit);
    }
    static float Somewhere(float reach) { return Random::Range(-reach, reach); }
};

void FindOverlaps(benchmark::State& state) {
    Battlefield field;
    float step = 0.05f;
    for (auto _ : state) {
        step = -step;
        for (Object* unit : field.units) {
            step = -step;
            unit->Get<RigidBody>()->MovePosition(unit->WorldPosition() + Vec2{step, -step});
        }
        Physics::Step();
    }
    SetBudget(state, 250'000);
}
BENCHMARK(FindOverlaps);

void Animate(benchmark::State& state) {
    Battlefield field;
    // The last key of each line repeats its first, for instance -30 and -30 for the arm, so the
    // loop closes without a jump.
    auto walk = ParseAnimation(R"(
state Walk length 0.7 loop
    Head position 0 0 0, 0.3 0 0.1 OutQuad, end 0 0
    Body angle    0 -5, 0.3 5, end -5
    Arm  angle    0 -30, 0.3 30 InOutQuad, end -30 InOutQuad
    Leg  angle    0 30, 0.3 -30, end 30
    Leg  scale    0 1, 0.3 1 0.9, end 1
)",
                               "walk.anim");
    for (Object* unit : field.units) {
        // AddUnit gives a unit one child, the View, and the animated parts are directly below
        // that.
        auto& animator = unit->Children()[0]->Add<Animator>();
        animator.animations = walk;
        animator.Play("Walk", Random::Range(0.f, 1.f));
    }
    for (auto _ : state) {
        // StepAll is handed no time step, so the clock has to move before it.
        field.world.clock.Advance(1.0 / 60);
        Animator::StepAll();
    }
    SetBudget(state, 250'000);
}
BENCHMARK(Animate);

}  // namespace
