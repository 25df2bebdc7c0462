/*
 * Checks that a MonoSingleton has one instance, whether it is made on demand, found in a scene or
 * asked for before its own creation hook ran. The world builds its scenes from the names given to
 * Load: "Lit" holds an asker and a lamp, "Room" a lamp below a table, and other names give empty
 * scenes. The instance has to survive Single loads, and Init must run once for it.
 */
#include "game/core/app/MonoSingleton.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"

class LampManager : public MonoSingleton<LampManager> {
    COMPONENT(LampManager)
public:
    int inits = 0;
    void Init() override { ++inits; }
};

// Asks for the lamp before the lamp's own hook could run.
class EagerAsker : public Component {
    COMPONENT(EagerAsker)
public:
    void OnCreate() override { LampManager::I(); }
};

struct MonoSingletonTest : testing::Test {
    World world;
    MonoSingletonTest() {
        world.sceneSource = [](const std::string& name) {
            auto scene = Object::NewTemplate(name);
            if (name == "Lit") {
                // The asker stands before the lamp, so that its hook comes first.
                Object::New("First", scene.get()).Add<EagerAsker>();
                Object::New("Lamp", scene.get()).Add<LampManager>();
            }
            if (name == "Room") Object::New("Lamp", &Object::New("Table", scene.get())).Add<LampManager>();
            return scene;
        };
    }
    void Load(const char* name) {
        world.LoadScene(name, LoadMode::Single);
        world.Frame(0.1);
        world.Frame(0.1);
    }
};

TEST_F(MonoSingletonTest, MakesOneThatSurvivesLoads) {
    EXPECT_FALSE(LampManager::Exists());
    LampManager* lamp = &LampManager::I();
    EXPECT_EQ(lamp->Host().name, "LampManager");
    Load("Lit");
    EXPECT_EQ(&LampManager::I(), lamp);
    EXPECT_EQ(lamp->inits, 1);
    // What remains is "First"; the lamp that came with the scene gave way to the one that existed.
    EXPECT_EQ(world.ActiveScene().Roots().size(), 1u) << "the scene's own copy is gone";
    lamp->Host().Destroy();
    world.Frame(0.1);
    EXPECT_FALSE(LampManager::Exists());
    EXPECT_EQ(LampManager::I().inits, 1);
}

TEST_F(MonoSingletonTest, KeepsOneThatWasFoundBeforeItsOwnHookRan) {
    Load("Lit");
    LampManager* lamp = &LampManager::I();
    EXPECT_EQ(lamp->Host().name, "Lamp");
    // Being found by the asker and its own hook afterwards make one Init together, not two.
    EXPECT_EQ(lamp->inits, 1);
    Load("Dark");
    EXPECT_EQ(&LampManager::I(), lamp);
}

TEST_F(MonoSingletonTest, DragsNoParentThroughLoads) {
    LogCapture log;
    Load("Room");
    Ref<Object> table = LampManager::I().Host().Parent();
    Load("Dark");
    // The table went with its scene, so the lamp didn't hold on to it; the log names the path
    // where the lamp had stood.
    EXPECT_FALSE(table);
    EXPECT_TRUE(log.Has(LogLevel::Error, "Room/Table/Lamp"));
}
