#include "engine/Engine.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "tests/support/TempFolder.h"

namespace {

// Remembers on its way out that it was there, and quits the game in its first frame.
class Guest : public Component {
    COMPONENT(Guest)
public:
    std::chrono::system_clock::time_point date;
    void OnUpdate() override {
        date = Clock::I().Date();
        Engine::I().Quit();
    }
    void OnDestroyed() override { Engine::I().settings->SetInt("guests", 1); }
};

struct EngineTest : testing::Test {
    TempFolder folder;
    std::unique_ptr<Engine> Open() {
        return std::make_unique<Engine>(Engine::Options{.title = "Test", .data = folder.Path(), .window = false});
    }
};

}  // namespace

TEST_F(EngineTest, LastHooksStillUseIt) {
    LogCapture log;
    auto engine = Open();
    Object::New("Guest").Add<Guest>();
    engine.reset();
    EXPECT_TRUE(log.Lines().empty());
    EXPECT_EQ(Open()->settings->GetInt("guests"), 1);
}

TEST_F(EngineTest, RunsOnTheDateOfTheDeviceAfterASleep) {
    using namespace std::chrono;
    auto engine = Open();
    auto& guest = Object::New("Guest").Add<Guest>();
    engine->world.clock.SetDate(system_clock::now() - 8h);
    engine->Run();
    EXPECT_LT(abs(system_clock::now() - guest.date), 1min);
}
