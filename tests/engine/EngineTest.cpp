/*
 * Covers the engine's last and first moments and the pacing of its frames. A Guest component acts
 * from inside the engine, by saving a setting as it is destroyed and by noting the date before it
 * quits. The pacing test uses no real clock but simulates one.
 */
#include "engine/Engine.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "engine/time/FramePace.h"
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
    // Runs while the engine is being torn down, so the settings must outlive the world and still
    // be saved afterwards.
    void OnDestroyed() override { Engine::I().settings->SetInt("guests", 1); }
};

struct EngineTest : testing::Test {
    TempFolder folder;
    // Each call uses the same folder, so a second engine reads what the first one saved. The first
    // must be gone by then.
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
    // Puts the world's clock 8 hours behind, as after a long sleep. The first frame of Run has to
    // catch up before the guest looks at the date.
    engine->world.clock.SetDate(system_clock::now() - 8h);
    engine->Run();
    EXPECT_LT(abs(system_clock::now() - guest.date), 1min);
}

TEST(FramePaceTest, ShowsAsManyFramesAsAreWantedAndTheScreenTakes) {
    using namespace std::chrono;
    struct Case {
        const char* what;
        int wanted, told, real, frames;
    };
    const Case cases[] = {
        {"the screen paces", 60, 60, 60, 60},        {"no vsync", 60, 0, 0, 60},
        {"a faster screen", 60, 144, 144, 60},       {"fewer to save the battery", 45, 60, 60, 45},
        {"vsync that doesn't wait", 60, 60, 0, 100},
    };
    for (const Case& c : cases) {
        // Ten seconds of frames that take 5 ms, on a machine whose sleeps end 1.7 ms late.
        FramePace pace;
        FramePace::Time start(1h), now = start;
        int frames = 0, sleeps = 0;
        for (; now < start + 10s; ++frames) {
            auto due = pace.Next(now, c.wanted, c.told);
            now += 5ms;
            // Waits for the next refresh of the simulated screen. At 60 Hz a frame that is done
            // after 5 ms gets 16.67 - 5 = 11.67 ms added.
            if (c.real) now += nanoseconds(1s) / c.real - (now - start) % (nanoseconds(1s) / c.real);
            if (due > now) now = due + 1700us, ++sleeps;
        }
        EXPECT_NEAR(frames, c.frames * 10, 4) << c.what;
        // Sleeping is expected in every case but the one where the screen's real rate equals the
        // wanted one.
        EXPECT_EQ(sleeps == 0, c.real == c.wanted) << c.what;
    }
}
