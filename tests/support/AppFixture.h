// A game that starts as players start it, without a window: its first scene holds the application root, and the test
// says what else ships with the program.
#pragma once

#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/asset/Archive.h"
#include "engine/device/Log.h"
#include "engine/device/Services.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/tables/TableMgr.h"
#include "tests/support/TempFolder.h"

class AppFixture : public testing::Test {
protected:
    AppFixture() { AppVersion::mVenderType = VenderType::Max; }
    ~AppFixture() override {
        mEngine.reset();
        TableMgr::Clear();
        AppVersion::mVenderType = VenderType::Max;
    }

    // Opens the engine; the test may still give it other services. `Start` does that by itself.
    Engine& Open() {
        if (mEngine) return *mEngine;
        ArchiveWriter archive;
        for (auto& [file, text] : builtin) archive.Add(file, text);
        TempFolder::Write(mRoot / "builtin.bundle", archive.Finish());
        mEngine = std::make_unique<Engine>(
            Engine::Options{.title = "Test", .content = mRoot.Path(), .data = mRoot / "data", .window = false});
        return *mEngine;
    }
    void Start() {
        Open().world.LoadScene("First", LoadMode::Single);
        Steps(2);
    }
    void Steps(int frames) {
        for (int i = 0; i < frames; ++i) mEngine->Step(1 / 60.);
    }
    std::string ActiveScene() { return mEngine->world.ActiveScene().name; }

    // What ships with the program, by the names in its archive.
    std::map<std::string, std::string> builtin{
        {"First.scene", "<Scene><AppManager/></Scene>"},
        {"Clear.scene", "<Scene><ClearSceneManager/></Scene>"},
        {"Patch.scene", "<Scene/>"},
        {"Wait.scene", "<Scene/>"},
        {"BuildSettingInfo.json", R"( {"AOSSubName": "B", "LastBuildVersionCode": 45}
)"},
        {"CDNURL.txt", "http://content.example\n"},
        {"TableKey.txt", "0123456789abcdef0123456789abcdef"},
        {"03_Datas/Datas/RES/Bundle/tc_sound.csv", "SOUND_TID,FILE_PATH,IS_BUILTIN\n"},
        {"03_Datas/Datas/RES/Bundle/tc_const_string.csv",
         "KEY,INDEX,VALUE\nmarket_url,0,https://google.example/game\n"},
        {"03_Datas/Datas/RES/Bundle/tc_localization.csv",
         "KEY,KOREAN,ENGLISH,CHINESESIMPLIFIED,CHINESETRADITIONAL\n확인,확인,OK,确认,確認\n"},
    };

    TempFolder mRoot;
    LogCapture mLog;
    std::unique_ptr<Engine> mEngine;
};
