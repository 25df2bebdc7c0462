// What stands between asking for an advertisement and claiming its reward, without a network and with each of the two.
#include "game/core/app/IAdsManager.h"
#include "game/core/ui/GlobalFlowPopup.h"
#include "game/tables/AdTables.h"
#include "game/tables/ConstTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/core/UiFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Follows a request for a rewarded advertisement up to the claim of its reward, with services that
// the test controls. A test first puts its services in place with Give, because Start runs
// InitAds, which already uses them. Ask then makes a request, and the test fires the callbacks
// that a network would fire. Claims are caught as short texts, so their order and kind can be
// compared at the end.
struct TestConsent : ConsentService {
    bool isGiven = true;
    Task<std::string> Update(bool) override { co_return ""; }
    void ShowFormIfRequired() override {}
    bool CanRequestAds() const override { return isGiven; }
};

struct TestAdMob : AdMobService {
    // Good for one show: Show keeps the callback, and from then on CanShow is false. The tests use
    // this to tell whether an advertisement was really shown.
    struct Ad : RewardedAd {
        Callback<> earned;
        bool CanShow() const override { return !earned; }
        void Show(Callback<> onEarned) override { earned = onEarned; }
    };
    bool isStarted = false, hasAds = true;
    std::vector<std::string> loads;
    Shared<Ad> last;

    void PassConsentOn() override {}
    Task<> Start() override {
        isStarted = true;
        co_return;
    }
    // Answers before it returns. Without an advertisement, last becomes null and the caller gets
    // null with an error text.
    void Load(const std::string& unitId, Callback<Shared<RewardedAd>, const std::string&> done) override {
        loads.push_back(unitId);
        last = hasAds ? std::make_shared<Ad>() : nullptr;
        done(last, hasAds ? "" : "no fill");
    }
    void OpenInspector() override {}
};

// Load only counts. The test sets isLoaded itself and so decides how long the wait lasts.
struct TestVideo : RewardVideoService {
    std::string user;
    bool isLoaded = false;
    int loads = 0, shows = 0;
    void SetUserId(const std::string& id) override { user = id; }
    void Load(const std::string&) override { ++loads; }
    bool IsLoaded() const override { return isLoaded; }
    void Show() override { ++shows; }
};

class AdsTest : public UiFixture {
protected:
    // The place owns the new service, so the returned reference holds only until something else is
    // put there.
    template <class StandIn, class Service>
    static StandIn& Give(std::unique_ptr<Service>& place) {
        place = std::make_unique<StandIn>();
        return static_cast<StandIn&>(*place);
    }

    // The test takes the claims, so that no server is needed.
    void Start(VenderType store) {
        AppVersion::mVenderType = store;
        UiFixture::Start();
        // Only this purpose gets a row, with three rewards a day.
        TableMgr::Put<tc_ad_reward>({{.TYPE = purpose, .DAILY_COUNT = 3}});
        // The removal is offered at the second rewarded view.
        TableMgr::Put<tc_const>({{"ad_package_view_count", 0, 2}});
        TableMgr::Put<tc_const_string>({{"googld_ads_unit_id", 0, "trial"}, {"googld_ads_unit_id", 1, "live"}});
        // The id comes back in the key ShowAdCount:7 and as the user of the video service.
        user->uid = 7;
        UserDataManager::I().userInfo = user;
        // Only writes the claim down. Neither the day's count nor the tickets change by it, so a
        // test sets them itself.
        IAdsManager::Claim.Add(mScope, [this](eAdRewardType, int tid, bool use_ticket) {
            claims.push_back(fmt::format("{} {}", tid, use_ticket ? "skipped" : "watched"));
        });
        mScope.Run(App().InitAds());
        Steps(3);
    }
    void Ask(int tid) {
        App().RewardAd(purpose, tid);
        Steps(1);
    }
    // False also when no popup exists or it is hidden.
    static bool Says(const std::string& words) {
        auto* note = World::I().Find<GlobalFlowPopup>();
        return note && note->IsActive() && note->Host().GetBelow<Text>()->text.find(words) != std::string::npos;
    }

    static constexpr auto purpose = eAdRewardType::reward_jj;
    // Shared with UserDataManager, so changes a test makes after Start take effect at once.
    Shared<UserInfoClient> user = std::make_shared<UserInfoClient>();
    std::vector<std::string> claims;
    // Declared last and therefore destroyed first, before the claims that its listener writes to.
    Scope mScope;
};

TEST_F(AdsTest, WithoutANetworkRewardsComeAtOnceUpToTheDaysLimit) {
    Start(VenderType::Google);
    // Two of three are used, so the next request passes. With the count at 3 it is refused.
    user->adInfos = {std::make_shared<AdInfo>(AdInfo{purpose, 2})};
    Ask(1);
    App().RewardAd(eAdRewardType::reward_zirev, 2);
    EXPECT_FALSE(Says("더 이상")) << "a purpose without a row is passed over in silence";
    user->adInfos[0]->count = 3;
    Ask(3);
    EXPECT_TRUE(Says("더 이상"));
    EXPECT_THAT(claims, ElementsAre("1 watched"));
}

TEST_F(AdsTest, TicketsAreOfferedUnlessAdvertisementsAreRemoved) {
    Start(VenderType::Editor);
    Callback<bool> choose;
    // Keeps the answer back instead of giving it, so the test can look at the claims while the
    // question is open.
    IAdsManager::AskForTicket.Add(mScope, [&](eAdRewardType, Callback<bool> asked) { choose = asked; });
    auto tickets = std::make_shared<ResourceInfoClient>();
    tickets->sub_type = eSubTypeResource::ad_ticket;
    user->resourceInfos.push_back(tickets);
    Ask(1);
    EXPECT_FALSE(choose) << "the tickets are used up";

    tickets->SetValue(1);
    Ask(2);
    EXPECT_EQ(claims.size(), 1) << "the player still chooses";
    // Empties choose before answering, so the next request has to ask anew. True spends a ticket
    // and skips, false watches.
    std::exchange(choose, nullptr)(true);
    Ask(3);
    std::exchange(choose, nullptr)(false);

    user->billingInfo.skip_adv = true;
    Ask(4);
    EXPECT_FALSE(choose);
    EXPECT_THAT(claims, ElementsAre("1 watched", "2 skipped", "3 watched", "4 skipped"));
}

TEST_F(AdsTest, AdMobPaysWhatWasWatchedAndOffersTheRemovalOnce) {
    Give<TestConsent>(AppFixture::Open().services->consent);
    auto& network = Give<TestAdMob>(AppFixture::Open().services->adMob);
    Start(VenderType::Google);
    EXPECT_THAT(network.loads, ElementsAre("live"));

    Ask(1);
    // Runs a copy, because a Load during the call replaces last and could destroy the
    // advertisement that owns the callback.
    Callback<>(network.last->closed)();
    Steps(3);
    EXPECT_THAT(claims, IsEmpty()) << "it was closed before its end";

    // The test has no screens, so asking for the offer shows in the log as the missing bundle of the shop.
    for (bool isOffered : {false, true}) {
        Ask(2);
        // Holds on to this advertisement, as last may already be the next one by the time it
        // closes.
        auto shown = network.last;
        shown->paid(1500);
        shown->earned();
        shown->closed();
        Steps(3);
        EXPECT_EQ(mLog.Has(LogLevel::Error, "01_contents_ui_shop"), isOffered);
    }
    // The view that was closed early isn't counted, only the two that earned.
    EXPECT_EQ(mEngine->settings->GetInt("ShowAdCount:7"), 2);

    user->billingInfo.skip_adv = true;
    Ask(3);
    EXPECT_TRUE(network.last->CanShow()) << "the network is left alone";
    EXPECT_THAT(claims, ElementsAre("2 watched", "2 watched", "3 skipped"));
}

TEST_F(AdsTest, AdMobWithoutAnAdvertisementAsksForPatienceAndLoadsAgain) {
    // Without consent the network is neither started nor asked for an advertisement at launch.
    Give<TestConsent>(AppFixture::Open().services->consent).isGiven = false;
    auto& network = Give<TestAdMob>(AppFixture::Open().services->adMob);
    Start(VenderType::Apple);
    EXPECT_FALSE(network.isStarted);
    EXPECT_THAT(network.loads, IsEmpty());

    network.hasAds = false;
    Ask(1);
    EXPECT_TRUE(Says("광고가 소진"));
    network.hasAds = true;
    // The first request fetches an advertisement, the second shows it.
    Ask(1);
    Ask(1);
    auto shown = network.last;
    EXPECT_FALSE(shown->CanShow());
    shown->failed(3);
    // One load without result, one that brought this advertisement, and one after it failed to
    // show.
    EXPECT_EQ(network.loads.size(), 3);
    EXPECT_THAT(claims, IsEmpty());
}

TEST_F(AdsTest, TheOneStoreWaitsForItsVideoAndPaysWhenItCloses) {
    auto& video = Give<TestVideo>(AppFixture::Open().services->rewardVideo);
    Start(VenderType::OneStore);
    Ask(1);
    video.loadFailed("no network");
    Steps(2);
    Ask(1);
    Ask(1);
    EXPECT_EQ(video.loads, 2) << "a failed load ends the wait, a second request joins it";
    EXPECT_EQ(video.user, "7");

    // No callback announces the video. The waiting request notices the changed IsLoaded within the
    // next steps.
    video.isLoaded = true;
    Steps(2);
    EXPECT_EQ(video.shows, 1);
    video.opened();
    EXPECT_EQ(video.loads, 3) << "the next one is loaded ahead";
    EXPECT_THAT(claims, IsEmpty());
    // Closing pays at once, without another step, while opening alone paid nothing.
    video.closed();
    EXPECT_THAT(claims, ElementsAre("1 watched"));
}

}  // namespace
