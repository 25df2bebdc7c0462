#include "game/core/app/AppManager.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/IAdsManager.h"
#include "game/core/ui/GlobalMsgPopup.h"
#include "game/tables/TextTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/core/UiFixture.h"

using testing::ElementsAre;

class AppManagerTest : public AppFixture {};

TEST_F(AppManagerTest, KnowsItsBuildAndSpeaksBeforeAnythingIsDownloaded) {
    Start();
    EXPECT_EQ(AppManager::I().CdnRootUrl(), "http://content.example/AssetBundles_Shipping_B/Android");
    EXPECT_EQ(AppVersion::RunOS(), eAppBuildType::LIVE_KOR_AOS_B);
    // Only Start() has run, not StartProcess(), so this text must come from the tables inside the
    // build.
    EXPECT_TRUE(TableMgr::Get<tc_localization>("확인"));
    EXPECT_EQ(mEngine->targetFrameRate, 60);
    EXPECT_TRUE(World::I().Find<IAdsManager>());
}

TEST_F(AppManagerTest, StartsWithoutWhatIsBroken) {
    // One file cannot be parsed and the other is absent, so both ways of failing are met in one
    // start. Each is logged, and the remaining tables still load.
    builtin["BuildSettingInfo.json"] = "{broken";
    builtin.erase("03_Datas/Datas/RES/Bundle/tc_sound.csv");
    Start();
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "what the build knows of itself"));
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "tc_sound"));
    EXPECT_EQ(AppManager::I().CdnRootUrl(), "") << "a wrong line of the build has other content";
    EXPECT_TRUE(TableMgr::Get<tc_localization>("확인"));
}

TEST_F(AppManagerTest, RemembersTheLanguageOfTheFirstRun) {
    Open().settings->SetString("scFirstRunLanguage", "Greek");
    // The setting holds a choice and not a rate: 1 gives 45 frames, while without a saved choice
    // the game runs at 60. Open() must come first, since it makes the engine used here.
    mEngine->settings->SetInt("targetFrame", 1);
    Start();
    EXPECT_EQ(AppManager::I().FirstRunLanguage(), "Greek");
    EXPECT_EQ(mEngine->targetFrameRate, 45);
}

TEST_F(AppManagerTest, APausedGameThatIsPausedAgainGoesOnAsBefore) {
    Start();
    mEngine->world.clock.timeScale = 2;
    AppManager::I().GamePause();
    // The second pause finds a time scale of 0. If it kept that as the value to return to,
    // resuming would leave the game standing still instead of going back to 2.
    AppManager::I().GamePause();
    EXPECT_EQ(mEngine->world.clock.timeScale, 0);
    AppManager::I().GameResume();
    AppManager::I().GameResume();
    EXPECT_EQ(mEngine->world.clock.timeScale, 2);
}

TEST_F(AppManagerTest, AsksForConsentAndGoesOnToThePatchScene) {
    struct TestConsent : ConsentService {
        std::string error;
        int forms = 0;
        Task<std::string> Update(bool) override { co_return error; }
        void ShowFormIfRequired() override { ++forms; }
        bool CanRequestAds() const override { return true; }
    };
    // Without an error the form is asked for once; with one it is skipped. The Patch scene follows
    // in both cases, so a failed consent update does not hold the player up.
    for (std::string error : {"", "no connection"}) {
        // The second round needs a fresh engine and empty tables, or it would go on from the Patch
        // scene of the first.
        mEngine.reset();
        TableMgr::Clear();
        auto service = std::make_unique<TestConsent>();
        // Taken before the pointer is moved. The object itself stays where it is, so the reference
        // holds for as long as the engine keeps the service.
        auto& consent = *service;
        consent.error = error;
        Open().services->consent = std::move(service);
        Start();
        AppManager::I().life.Run(AppManager::I().StartProcess());
        Steps(1);
        EXPECT_EQ(ActiveScene(), "Patch");
        EXPECT_EQ(consent.forms, error.empty() ? 1 : 0);
    }
}

class StartSignInTest : public UiFixture {
protected:
    // AuthInit is global, so it would otherwise still hold this test's function when other tests
    // start the app.
    ~StartSignInTest() override { AppLinks::AuthInit = nullptr; }
};

TEST_F(StartSignInTest, IsTriedAgainWheneverThePlayerHasReadWhyItFailed) {
    // Static, so that the coroutine can use it without a capture. It is set to 0 apart from its
    // declaration because a static keeps its value if the test is repeated in one process.
    static int attempts;
    attempts = 0;
    AppLinks::AuthInit = []() -> Task<std::pair<bool, std::string>> {
        co_return std::pair(++attempts == 3, fmt::format("reason {}", attempts));
    };
    AppFixture::Start();
    App().life.Run(App().StartProcess());
    // Two attempts fail. After each wait the count must be exactly the current attempt, which
    // shows that nothing is retried until the button of the message is tapped. The second tap
    // starts the third attempt, which succeeds.
    for (int attempt = 1; attempt < 3; ++attempt) {
        Wait(1);
        EXPECT_EQ(attempts, attempt);
        EXPECT_EQ(ActiveScene(), "First");
        auto* message = World::I().Find<GlobalMsgPopup>();
        ASSERT_TRUE(message);
        EXPECT_THAT(message->Host().Find("Window")->GetBelow<Text>()->text,
                    testing::HasSubstr(fmt::format("reason {}", attempt)));
        EXPECT_TRUE(Tap("mBtn1"));
    }
    Steps(3);
    EXPECT_EQ(ActiveScene(), "Patch");
}

TEST_F(AppManagerTest, TellsTheShapeOfTheScreen) {
    // Both sides are divided by their greatest common divisor: 120 here gives 9 and 16, and 240
    // below gives 6 and 13. The width comes first.
    EXPECT_EQ(AppManager::GetResolutionRatio(1080, 1920), "9 : 16");
    EXPECT_EQ(AppManager::GetResolutionRatio(1440, 3120), "6 : 13");
    EXPECT_EQ(AppManager::GetResolutionRatio(700, 700), "1 : 1");
}

// ---- What players reach ----

class AppAttributionTest : public AppFixture {
protected:
    struct TestAttribution : AttributionService {
        std::vector<std::string> events;
        void Start() override {}
        void SetCustomerUserId(const std::string&) override {}
        void SetConsent(bool, bool) override {}
        void EnableTcfDataCollection() override {}
        // Keeps an event as one line, the name and then each key=value. The map is sorted, so the
        // order of the keys is fixed.
        void SendEvent(const std::string& name, const std::map<std::string, std::string>& values) override {
            std::string text = name;
            for (auto& [key, value] : values) text += " " + key + "=" + value;
            events.push_back(text);
        }
    };

    AppAttributionTest() {
        auto service = std::make_unique<TestAttribution>();
        mService = service.get();
        Open().services->attribution = std::move(service);
        Start();
        // The user starts with level 4 of this content already reached and three advertisements
        // watched for the hero summon; the tests below count from these.
        mUser->contentInfos = {std::make_shared<ContentInfo>(ContentInfo{eContentType::RazizBankStage, 4})};
        mUser->adInfos = {std::make_shared<AdInfo>(AdInfo{eAdRewardType::limit_summon_player, 3})};
        UserDataManager::I().userInfo = mUser;
    }
    // Hands over the events and empties the list, so each call tells only what was sent since the
    // last.
    std::vector<std::string> Sent() { return std::exchange(mService->events, {}); }

    TestAttribution* mService;
    Shared<UserInfoClient> mUser = std::make_shared<UserInfoClient>();
};

TEST_F(AppAttributionTest, TellsOfEachLevelOfAContentOnce) {
    auto& app = AppManager::I();
    // Level 4 is what the user already has, so nothing is sent, while level 5 is new. A content
    // the user has no entry for is told from level 1, and BasicStage not at all. The names carry
    // the content's number and the level, as in 1_5.
    app.SendAppsFlyerContentEvent({eContentType::RazizBankStage, 4});
    app.SendAppsFlyerContentEvent({eContentType::RazizBankStage, 5});
    app.SendAppsFlyerContentEvent({eContentType::LimitDungeonQuillo, 1});
    app.SendAppsFlyerContentEvent({eContentType::BasicStage, 9});
    EXPECT_THAT(Sent(), ElementsAre("af_complete_contents_1_5 complete_contents_1_5=5",
                                    "af_complete_contents_14_1 complete_contents_14_1=1"));
}

TEST_F(AppAttributionTest, TellsOfAdvertisementsUnlessThePlayerPaidForTheirRemoval) {
    auto& app = AppManager::I();
    auto watch = [&] {
        app.SendAppsFlyerSweepContentEvent(eContentType::SpacePoliceStage, {eAdRewardType::sweep_spacepolice, 2});
        // A sweep that no advertisement paid for sends nothing, even with a count of 1.
        app.SendAppsFlyerSweepContentEvent(eContentType::GameCenterStage, {eAdRewardType::none, 1});
        app.SendAppsFlyerSummonAdsEvent(eSummonType::limit_player);
        app.SendAppsFlyerAdsEvent("af_nickname", {{"nickname", "1"}});
        app.SendAppsFlyerEvent("af_level_2", {{"level_2", "2"}});
        return Sent();
    };
    EXPECT_THAT(watch(), ElementsAre("af_showad_contents_8 showad_contents_8=2", "af_showad_draw_7 showad_draw_1=3",
                                     "af_nickname nickname=1", "af_level_2 level_2=2"));
    // The same five calls are made again, so the difference comes from this flag alone. It
    // silences whatever goes through the advertisement methods, while the plain event is still
    // sent.
    mUser->billingInfo.skip_adv = true;
    EXPECT_THAT(watch(), ElementsAre("af_level_2 level_2=2"));
}

TEST_F(AppAttributionTest, NamesTheStoreWhereThereIsOne) {
    // No store is set yet, so this call sends nothing: three calls leave two events, each with the
    // store's number as its value.
    AppManager::I().SendAppsFlyerLoginEvent();
    AppVersion::mVenderType = VenderType::OneStore;
    AppManager::I().SendAppsFlyerLoginEvent();
    AppManager::I().SendAppsFlyerMarketEvent();
    EXPECT_THAT(Sent(), ElementsAre("af_login login=3", "af_market market=3"));
}
