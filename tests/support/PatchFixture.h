// A game that gets its content over HTTP as players do: the test writes the sources, publishes them and lets the game
// patch itself.
#pragma once

#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/net/Http.h"
#include "game/core/assets/ResourceMgr.h"
#include "tests/support/FileServer.h"
#include "tests/support/TempFolder.h"
#include "tools/ContentBuilder.h"

class PatchFixture : public testing::Test {
protected:
    void Write(const std::string& path, std::string_view text) {
        std::filesystem::create_directories((mRoot / "content" / path).parent_path());
        TempFolder::Write(mRoot / "content" / path, text);
    }
    void Publish() {
        ContentBuilder builder(mRoot / "content", mRoot / "out");
        builder.Build();
        EXPECT_THAT(builder.Errors(), testing::IsEmpty());
    }
    // Starts the game, or starts it again with what is on its disk.
    void Start() {
        mEngine.reset();
        mEngine = std::make_unique<Engine>(
            Engine::Options{.title = "Test", .content = mRoot / "out", .data = mRoot / "data", .window = false});
        ResourceMgr::I().cdnRootUrl = mServer.Url("");
        ResourceMgr::I().askDownload = Agree;
    }
    static Task<bool> Agree(int64_t) { co_return true; }
    // Patches the game and tells how that ended; `Max` when the game ended first.
    PatchResult Patch(Ref<PatchProgress> display = {}) {
        mSteps.clear();
        PatchResult result = PatchResult::Max;
        Scope scene;
        scene.Run(RunPatch(this, display, &result));
        while (result == PatchResult::Max && !mEngine->HasQuit()) mEngine->RunStepped(1 / 60.);
        return result;
    }
    static Task<> RunPatch(PatchFixture* self, Ref<PatchProgress> display, PatchResult* result) {
        *result =
            co_await ResourceMgr::I().RunPatch([self](PatchResult step) { self->mSteps.push_back(step); }, display);
    }

    TempFolder mRoot;
    LogCapture mLog;
    FileServer mServer{mRoot / "out"};
    std::unique_ptr<Engine> mEngine;
    std::vector<PatchResult> mSteps;
};
