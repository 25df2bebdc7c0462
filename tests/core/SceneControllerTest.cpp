/*
 * Follows the order in which scenes load when the game changes between them, logs out or returns
 * to the patch scene. The fixture writes a bundle for every entry of BUNDLE_NAME, starts the app
 * and notes the name of each loaded scene in mLoaded. Loads are spread over several frames, so a
 * test asks for a scene, steps the engine and then compares the list.
 */
#include "game/core/app/SceneController.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/SceneManagerBase.h"
#include "game/core/app/TimeManager.h"
#include "tests/support/AppFixture.h"

using testing::ElementsAre;

// The manager of a scene that is downloaded.
class TestSceneManager : public SceneManagerBase {
    COMPONENT(TestSceneManager)
public:
    int runs = 0;
    void RunScene() override {
        // The base has its turn first; the counter shows that a scene is run once per load.
        SceneManagerBase::RunScene();
        ++runs;
    }
};

class SceneControllerTest : public AppFixture {
protected:
    SceneControllerTest() {
        // Each bundle holds one scene of the entry's name, with a manager whose camera is bound by
        // its id.
        for (auto [name, bundle] : SceneDefine::BUNDLE_NAME()) {
            ArchiveWriter archive;
            archive.Add(name + ".scene",
                        "<Scene><TestSceneManager><Camera id=\"mMainCam\"/></TestSceneManager></Scene>");
            std::filesystem::create_directories(mRoot / "data/AssetBundles");
            TempFolder::Write(mRoot / "data/AssetBundles" / bundle, archive.Finish());
        }
        // The bundles have to lie in the data folder before the app starts.
        Start();
        mEngine->world.sceneLoaded.Add(mLife, [this](Scene& scene, LoadMode) { mLoaded.push_back(scene.name); });
    }

    Scope mLife;
    std::vector<std::string> mLoaded;
};

TEST_F(SceneControllerTest, MainScenesComeThroughTheEmptyOne) {
    GlobalFunces::LoadSceneForBundleSingle("Login");
    Steps(3);
    EXPECT_THAT(mLoaded, ElementsAre("Clear", "Login"));
    auto* login = AppManager::I().GetSceneMgr<TestSceneManager>();
    ASSERT_TRUE(login);
    EXPECT_EQ(login->runs, 1);
    EXPECT_TRUE(login->MainCamTF());

    mLoaded.clear();
    GlobalFunces::LoadSceneForBundleSingle("Game");
    // No step has been made yet: the old manager is let go by the request itself, not by the load.
    EXPECT_FALSE(AppManager::I().GetSceneMgr<TestSceneManager>()) << "nobody talks to a scene that goes";
    Steps(4);
    EXPECT_THAT(mLoaded, ElementsAre("Clear", "Game", "UIScene"));
    EXPECT_EQ(mEngine->world.Scenes().size(), 3u) << "the interface stands beside the battle";

    mLoaded.clear();
    // The last argument decides about the detour, and with false "Clear" isn't loaded.
    SceneController::I().LoadSceneForBuiltin("Patch", LoadMode::Single, false);
    Steps(3);
    EXPECT_THAT(mLoaded, ElementsAre("Patch"));
    // BUNDLE_NAME has no entry for "Patch", since that scene is built in.
    EXPECT_THROW(SceneController::I().LoadSceneForBundle("Patch", LoadMode::Single, true), std::out_of_range);
}

TEST_F(SceneControllerTest, LoggingOutLeadsBackToThePatchScene) {
    int forgotten = 0, disconnected = 0;
    AppLinks::ForgetPipmarks.Add(mLife, [&] { ++forgotten; });
    AppLinks::Disconnect.Add(mLife, [&] { ++disconnected; });
    mEngine->settings->SetInt("LAST_CONNECT_SERVER_UID", 7);
    // A scale other than 1 shows that the old value is put back at the end and not just reset. In
    // between it is 0.
    mEngine->world.clock.timeScale = 1.5f;
    GlobalFunces::I().LogOut();
    Steps(1);
    EXPECT_EQ(mEngine->world.clock.timeScale, 0);
    EXPECT_FALSE(mEngine->settings->Has("LAST_CONNECT_SERVER_UID"));
    EXPECT_GT(disconnected, 0);
    Steps(8);
    EXPECT_THAT(mLoaded, ElementsAre("Clear", "Wait", "Clear", "Patch"));
    EXPECT_EQ(mEngine->world.clock.timeScale, 1.5f);

    mLoaded.clear();
    // These first two loads, "Clear" and "Wait", come from this call. GoPatchScene adds only the
    // last two of the list.
    SceneController::I().LoadSceneForBuiltin("Wait", LoadMode::Single, true);
    Steps(3);
    GlobalFunces::I().GoPatchScene();
    // A second request while the first is under way adds no loads, though it does raise
    // ForgetPipmarks again: one from LogOut and two from here make 3.
    GlobalFunces::I().GoPatchScene();
    Steps(8);
    EXPECT_THAT(mLoaded, ElementsAre("Clear", "Wait", "Clear", "Patch")) << "who waits already needn't go there";
    EXPECT_EQ(forgotten, 3);
}

TEST_F(SceneControllerTest, ASceneIsLoadedByItsNameWhateverElseItsBundleHolds) {
    ArchiveWriter archive;
    // Game.scene comes first in the bundle of UIScene. If the first scene of a bundle were taken,
    // Game would load itself again and again.
    for (const char* file : {"Game.scene", "UIScene.scene"}) archive.Add(file, "<Scene/>");
    TempFolder::Write(mRoot / "data/AssetBundles" / SceneDefine::BUNDLE_NAME().at("UIScene"), archive.Finish());
    // Ends what would otherwise fill the memory.
    mEngine->world.sceneLoaded.Add(mLife, [this](Scene&, LoadMode) {
        // More than 10 loads mean that this circle has begun; without a source it ends, and the
        // test fails instead of hanging.
        if (mLoaded.size() > 10) mEngine->world.sceneSource = nullptr;
    });
    GlobalFunces::LoadSceneForBundleSingle("Game");
    Steps(4);
    EXPECT_THAT(mLoaded, ElementsAre("Clear", "Game", "UIScene"));
}

TEST_F(SceneControllerTest, TheServersClockStopsWithTheSignOut) {
    int asked = 0;
    AppLinks::SendEventCheckTimer.Add(mLife, [&](int) { ++asked; });
    TimeManager::I().SetTimeManager(1'700'000'000);
    GlobalFunces::I().LogOut();
    Steps(10);
    // Ten minutes in one step would bring a running clock to 1,700,000,600 and give the event
    // check time to ask.
    mEngine->Step(600);
    EXPECT_EQ(TimeManager::I().GetUnixServerTime(), 1'700'000'000);
    EXPECT_EQ(asked, 0);
}
