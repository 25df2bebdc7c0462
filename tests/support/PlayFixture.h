// The whole game from its first frame, with the built content and a server of its own, played by simulated touches.
#pragma once

#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "engine/net/Http.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "game/core/app/AppVersion.h"
#include "game/net/NetworkMgr.h"
#include "game/tables/TableMgr.h"
#include "tests/support/GameServer.h"
#include "tests/support/SkippedOpening.h"
#include "tests/support/TempFolder.h"

class PlayFixture : public testing::Test {
protected:
    ~PlayFixture() override {
        End();
        AppVersion::server.clear();
    }

    // Starts the game, or starts it again with what is on its disk.
    void Start() {
        End();
        AppVersion::server = server.Address();
        NetworkMgr::firstConnectMasterServerURL.clear();
        NetworkMgr::Instance().SetMasterURL("");
        mEngine = std::make_unique<Engine>(Engine::Options{.title = "Test",
                                                           .content = "build/content",
                                                           .data = mRoot / "data",
                                                           .window = false,
                                                           .width = width,
                                                           .height = height});
        server.SetDateOf(mEngine->world.clock);
        mEngine->world.LoadScene("Splash", LoadMode::Single);
        Frame();
    }
    void End() {
        mPlayer.End();
        mEngine.reset();
        TableMgr::Clear();
        Text::translate = nullptr;
    }

    // One frame, once the answers that are under way have come.
    void Frame() { mEngine->HasQuit() ? mEngine->Step(1 / 60.) : mEngine->RunStepped(1 / 60.); }
    void Wait(double seconds) {
        for (double end = Clock::I().RealNow() + seconds; Clock::I().RealNow() < end;) Frame();
    }
    static bool Sees(const std::string& name) { return Hand::Find(name).has_value(); }
    // Plays until an element can be touched; false when it doesn't come.
    bool Until(const std::string& name, double seconds = 20) {
        for (double end = Clock::I().RealNow() + seconds; !Sees(name); Frame()) {
            if (Clock::I().RealNow() > end || mEngine->HasQuit()) return false;
        }
        return true;
    }
    // Touches an element as soon as it can be touched.
    bool Tap(const std::string& name) {
        if (!Until(name)) return false;
        // An element that has just appeared is laid out in the next frame.
        Frame();
        return Play(Hand::Tap(name));
    }
    bool Play(Task<bool> step) {
        std::optional<bool> done;
        mPlayer.Run(Store(std::move(step), &done));
        while (!done) Frame();
        return *done;
    }

    // Skips the opening story. Tests of the story reset this before they start the game.
    std::optional<SkippedOpening> skippedOpening{std::in_place};
    // The display, from the next start on.
    int width = 1280, height = 720;
    TempFolder mRoot;
    LogCapture mLog;
    GameServer server{"build/content"};
    std::unique_ptr<Engine> mEngine;

private:
    static Task<> Store(Task<bool> task, std::optional<bool>* result) { *result = co_await task; }
    Scope mPlayer;
};
