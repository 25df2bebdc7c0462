// The shop, the buffs and the hot time, by taps against the local server.
#include "engine/device/Services.h"
#include "engine/device/Settings.h"
#include "game/boot/ads/IGoogleAdsManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UILinks.h"
#include "game/net/ShopCalls.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ShopTables.h"
#include "game/ui/progress/PipmarkManager.h"
#include "game/ui/shop/HottimeBuffChecker.h"
#include "game/ui/shop/ShopCards.h"
#include "tests/shop/ShopFixture.h"

using namespace std::chrono_literals;
using enum eSubTypeResource;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

const std::string folder = "01_Contents/UI/Shop/RES/Bundle/";
// The value of a tab is its place in the shop, since OpenAt hands it to the screen as a number:
// daily is 2, purchaseDays 8. Keep the order, and put a new tab before tabCount, which ends the
// loop of EveryTabFitsFreshAndSoldOut.
enum Tab { special, recommended, daily, weekly, stages, diamonds, artifacts, goods, purchaseDays, tabCount };

// The helpers read the screen by the names of its objects and write purchases straight into the
// account, so a test can start from a half-sold shop without playing its way there.
class ShopScreens : public ShopFixture {
protected:
    Object& OpenAt(int tab) {
        Object& screen = Open(folder + "ShopPopup");
        screen.Call("Shortcut", std::to_string(tab));
        // The tab needs a few frames to build its list, and Settle then lets outstanding replies
        // arrive, so that a test never reads a half-filled page.
        Steps(3);
        Settle();
        return screen;
    }
    // Takes a free product and closes the note that it went to the mailbox.
    void Take(const std::string& card) {
        Press(card + "/btn_buy");
        AppManager::I().ClearGlobalMsgs();
        Wait(0.3);
    }
    // Writes the count into the account without a purchase, so nothing is paid or rewarded. Goods
    // are kept under their number with an empty product, as in (2, "", 2), and packages under 0
    // with their product id, as in (0, "stage_1", 1).
    void Bought(int tid, const std::string& product, int count) {
        Change([&](Caller& caller) { HeldOrNew<BuyLimitInfo>(caller.user, tid, product)->buy_count = count; });
    }
    // The names of the cards in sight of a list, in its order.
    std::vector<std::string> Cards(const std::string& listName = "listAdapter") {
        // An open list takes up a change of the account only when frames pass, so these two steps
        // let callers read right after Bought or Pass.
        Steps(2);
        std::vector<std::string> names;
        auto* list = Shown(listName)->Get<ListView>();
        for (int i = 0; i < list->Count(); ++i) {
            // A row without an object is passed over, so the result can be shorter than Count().
            if (Object* card = list->RowOf(i)) names.push_back(card->name);
        }
        return names;
    }
    // Only the part may be missing. The element itself must be on screen, because what Shown finds
    // is used unchecked.
    bool Shows(const std::string& element, const std::string& part) {
        auto parts = Shown(element)->GetAllBelow<RectTransform>();
        return std::ranges::any_of(parts, [&](auto* rect) { return rect->Host().name == part; });
    }
    static bool IsLit(ePipmarkType badge) { return PipmarkManager::I().GetPipmarkState(badge); }
    Object& ShowSigns() {
        Object& signs = Show(R"(<Object template="01_Contents/UI/MainUI/RES/Bundle/Prefab/LobbyBuffs"/>)");
        Steps(2);
        Settle();
        return signs;
    }
};

TEST_F(ShopScreens, AGiftGoesToTheMailboxAndIsBackTheNextDay) {
    OpenAt(daily);
    EXPECT_THAT(Cards(), ElementsAre("free_daily", "ad_daily", "daily_1", "daily_2"));
    EXPECT_THAT(TextOf("free_daily"), HasSubstr("일일 구매 제한 <color=yellow>0/1</color> 무료"));
    EXPECT_THAT(TextOf("ad_daily"), HasSubstr("광고보기"));
    // The badge follows the free package: lit while one can be taken, out once it is sold out.
    EXPECT_TRUE(IsLit(ePipmarkType::active_free_package));

    Take("free_daily");
    EXPECT_TRUE(User().haveMail);
    // The sold-out card moves behind those still for sale, which keep their order among
    // themselves.
    EXPECT_THAT(Cards(), ElementsAre("ad_daily", "daily_1", "daily_2", "free_daily"));
    EXPECT_THAT(TextOf("free_daily"), HasSubstr("매진"));
    EXPECT_FALSE(CanTouch("free_daily/btn_buy"));
    EXPECT_FALSE(IsLit(ePipmarkType::active_free_package));

    // A full 24 hours cross midnight whatever the hour at the start, so the daily limit has to
    // begin anew.
    Pass(24h);
    EXPECT_EQ(Cards().front(), "free_daily");
    EXPECT_THAT(TextOf("free_daily"), Not(HasSubstr("매진")));
}

TEST_F(ShopScreens, TheWayFromAGiftToTheMailboxEndsAtAMailThatCanBeClaimed) {
    OpenAt(daily);
    // Take would close the note, but the way to the mailbox leads through the note's own button.
    Press("free_daily/btn_buy");
    Press("mBtn1");
    auto& gift = UserDataManager::I().userMailInfos.back();
    Press(fmt::format("mail_{}", gift->uniqueID));
    Press("MailDetailPopup/btn_open");
    // The mail is looked up anew instead of through gift, so the check reads the list as it is
    // after the claim.
    EXPECT_TRUE(UserDataManager::I().userMailInfos.back()->reward_flag);
}

TEST_F(ShopScreens, APriceInMoneySaysThatNothingIsSold) {
    OpenAt(daily);
    EXPECT_THAT(TextOf("daily_1"), HasSubstr("₩3,300"));
    Press("daily_1/btn_buy");
    EXPECT_THAT(TextOf(), HasSubstr("유료 상품을 판매하지 않습니다"));
    // The refusal has to come from the client itself: not even the question about the limit may
    // reach the server.
    EXPECT_EQ(server.Count("api/v1/Shop/CheckBillingBuyLimit"), 0);
}

TEST_F(ShopScreens, NoProductStartsTheAdvertisementThatPaysAnother) {
    // A copy of the row, so that clearing IS_FREE sends this one purchase down the other path and
    // leaves the table as it was.
    tc_shop_billing other = Row<tc_shop_billing>("dia_free");
    other.IS_FREE = false;
    BuyProduct(other);
    Settle();
    BuyProduct(Row<tc_shop_billing>("ad_daily"));
    Settle();
    // One purchase each: if either had been booked under the other's id, one count would be 0 or
    // 2.
    EXPECT_EQ(other.Bought(User().buyLimitInfos), 1);
    EXPECT_EQ(Row<tc_shop_billing>("ad_daily").Bought(User().buyLimitInfos), 1);
}

TEST_F(ShopScreens, ANewWeekAndMonthRestockTheOpenShop) {
    OpenAt(weekly);
    Take("weekly_free");
    Take("monthly_free");
    Take("growth_1");
    // 35 days are five whole weeks and longer than any month, so both periods change whatever the
    // date at the start.
    Pass(35 * 24h);
    EXPECT_THAT(Cards(), testing::IsSupersetOf({"weekly_free", "monthly_free"}));
    EXPECT_THAT(TextOf("weekly_free") + TextOf("monthly_free"), Not(HasSubstr("매진")));
    EXPECT_EQ(Row<tc_shop_billing>("growth_1").Bought(User().buyLimitInfos), 1) << "its limit has no period";
    EXPECT_FALSE(IsLit(ePipmarkType::monthly_package)) << "the player is looking at the month's packages";
    // A second purchase shows that the limit itself was renewed and not just the text on the card.
    Take("weekly_free");
    EXPECT_TRUE(Row<tc_shop_billing>("weekly_free").IsSoldOut(User().buyLimitInfos));
}

TEST_F(ShopScreens, TheQuantityRunsFromOneToTheLimitOrToWhatCanBePaid) {
    Set(diamond, 250);
    // Two bought and three left, as checked below, make a limit of 5. The minus button must not go
    // below 1.
    Bought(2, "", 2);
    OpenAt(goods);
    Press("goods_2/btn_buy");
    Press("btn_minus");
    EXPECT_EQ(TextOf("txt_use_cnt"), "1 / 3") << "what is left of its limit";
    AppManager::I().CloseUILast();
    Wait(0.3);

    Press("goods_1/btn_buy");
    // Three taps would lead from 1 to 4, but 250 diamonds at 100 apiece pay for two, so the
    // quantity stops there. The purchase then takes 200 and leaves 50.
    for (int i = 0; i < 3; ++i) Press("btn_plus");
    EXPECT_EQ(TextOf("txt_use_cnt"), "2 / 2") << "it has no limit";
    EXPECT_EQ(TextOf("needResourceSlot"), "250 / 200");
    BigInteger before = Have(title_stone);
    Press("btn_confirm");
    EXPECT_EQ(Have(diamond), 50);
    // The reward is multiplied by the quantity, in a single confirmation.
    EXPECT_EQ(Have(title_stone), before + 2 * Row<tc_shop>(1).REWARD_VALUE[0]);
    EXPECT_THAT(TextOf("goods_1"), Not(HasSubstr("매진")));
}

TEST_F(ShopScreens, ALaterStepIsListedOnceTheStepBeforeIsBought) {
    OpenAt(goods);
    EXPECT_FALSE(Shown("goods_6"));
    // The purchase is written while the shop is open, so the list must notice it by itself. One
    // step opens only the next: goods_7 still waits for goods_6.
    Bought(5, "", 1);
    Steps(2);
    EXPECT_TRUE(Shown("goods_6"));
    EXPECT_FALSE(Shown("goods_7"));
}

TEST_F(ShopScreens, TheClansShopListsWhatIsSoldOutLast) {
    // Five purchases use up the limit of goods_302, which moves from second place to the end.
    Bought(302, "", 5);
    Show(R"(<Object template=")" + folder + R"(ClanShopPopup"/>)");
    EXPECT_THAT(Cards("gridAdapter"),
                ElementsAre("goods_301", "goods_303", "goods_304", "goods_305", "goods_306", "goods_302"));
}

TEST_F(ShopScreens, StagePackagesEndWithTheNextOneAndAreReportedWhenSeen) {
    ClearStage(45);
    Bought(0, "stage_1", 1);
    EXPECT_TRUE(IsLit(ePipmarkType::shop_stage_lock_package));
    OpenAt(stages);
    // First what can be bought, then the one package still locked, then the one already bought.
    // Packages beyond stage_3 aren't listed.
    EXPECT_THAT(Cards(), ElementsAre("stage_2", "stage_3", "stage_1"));
    EXPECT_THAT(TextOf("stage_3"), HasSubstr("도달시 해금"));
    EXPECT_FALSE(CanTouch("stage_3/btn_buy"));
    // A locked package carries no mark, as there is nothing yet that the player could do about it.
    EXPECT_FALSE(Shows("stage_3", "obj_pipmark"));
    EXPECT_TRUE(Shows("stage_2", "obj_pipmark")) << "it is new, however often the page redraws";
    // The mark goes out on leaving the tab and coming back, not on the first look, so the player
    // has time to see it.
    Press("tab_daily");
    Press("tab_stage");
    EXPECT_FALSE(Shows("stage_2", "obj_pipmark"));

    Start();
    // After Start the seen ids still have to be in the account, or the badge would light up again
    // for old packages.
    EXPECT_THAT(User().pipmarkProductIds, ElementsAre("stage_1", "stage_2"));
    EXPECT_FALSE(IsLit(ePipmarkType::shop_stage_lock_package));
}

TEST_F(ShopScreens, TheWeeklyTabsDotsCanBePutOut) {
    // A single ticket is enough for one purchase, which is what lights ad_shop. Opening the tab
    // puts out monthly_package alone; ad_shop stays until the ticket is spent.
    Set(ad_ticket, 1);
    EXPECT_TRUE(IsLit(ePipmarkType::monthly_package));
    OpenAt(weekly);
    EXPECT_FALSE(IsLit(ePipmarkType::monthly_package));
    EXPECT_TRUE(IsLit(ePipmarkType::ad_shop));
    Press("goods_101/btn_buy");
    Press("btn_confirm");
    EXPECT_EQ(Have(ad_ticket), 0);
    EXPECT_FALSE(IsLit(ePipmarkType::ad_shop)) << "goods are left, but no ticket";
    EXPECT_FALSE(Shows("goods_102", "obj_pipmark"));

    Start();
    EXPECT_FALSE(IsLit(ePipmarkType::monthly_package));
}

TEST_F(ShopScreens, ARedrawKeepsTheScrollPosition) {
    // Many cleared stages bring many packages, so the list is long enough to be scrolled by 200.
    ClearStage(299);
    OpenAt(stages);
    auto* list = Shown("listAdapter")->Get<ListView>();
    list->ScrollTo({0, 200});
    Steps(2);
    // Gold has nothing to do with these packages, but any change of the account makes the page
    // redraw, and the redraw must not jump back to the top.
    Give(eRewardMainType::resource, int(gold));
    Steps(2);
    EXPECT_EQ(list->Offset().y, 200);
}

TEST_F(ShopScreens, SoldOutDiamondsLeaveTheirList) {
    OpenAt(diamonds);
    EXPECT_THAT(TextOf("dia_3"), HasSubstr("1,100 ₩11,000"));
    Take("dia_free");
    // Here a sold-out card disappears, while on the daily tab it moves to the end.
    EXPECT_EQ(Cards().front(), "dia_1");
}

TEST_F(ShopScreens, BannersTurnInACircleAndOpenTheirProduct) {
    OpenAt(special);
    // Going back from the first page has to land on the last one, and going on from there on the
    // first again.
    Press("btn_previous");
    EXPECT_EQ(TextOf("panel_page"), "집사 소환 꾸러미 ₩22,000");
    Press("btn_next");
    EXPECT_EQ(TextOf("panel_page"), "환영 선물 무료");
    Press("panel_page");
    // Pressing the banner has opened its product, so the buy button of special_1 can be found now.
    Take("special_1");
    AppManager::I().CloseUILast();
    Wait(0.3);
    EXPECT_THAT(TextOf("panel_page"), HasSubstr("매진"));
}

TEST_F(ShopScreens, ASubscriptionShowsItsTimeUntilItEnds) {
    OpenAt(special);
    EXPECT_FALSE(Shows("subscription_1", "obj_active"));
    Take("subscription_1");
    EXPECT_THAT(TextOf("subscription_1"), HasSubstr("이용 중 6일"));
    // The subscription has 6 days and 12 hours to run, so 10:59:50 are left after this. The 10
    // seconds step off the full hour, and the seconds are left out of the check because the clock
    // may go on a little.
    Pass(6 * 24h + 1h + 10s);
    EXPECT_THAT(TextOf("subscription_1"), HasSubstr("이용 중 10:59:"));
    // 11 hours are more than the 10:59:50 that were left, so the end is passed.
    Pass(11h);
    EXPECT_FALSE(Shows("subscription_1", "obj_active"));
}

TEST_F(ShopScreens, PurchaseDaysAreClaimedInOrder) {
    Change([](Caller& caller) {
        // Nine payment days are shown as 7. With step 1 claimed, day 2 is next, and day 3 stays
        // closed until then although its day has been reached.
        caller.user.billingInfo.daily_payment_count = 9;
        caller.user.billingInfo.payment_event_reward_step = 1;
    });
    OpenAt(purchaseDays);
    EXPECT_EQ(TextOf("txt_payment_day"), "7");
    EXPECT_TRUE(Shows("day_1", "obj_complete"));
    EXPECT_FALSE(Shows("day_3", "obj_active"));
    BigInteger before = Have(ticket_summon_weapon);
    Press("day_2/obj_active");
    EXPECT_EQ(Have(ticket_summon_weapon), before + 10);
    EXPECT_TRUE(Shows("day_3", "obj_active"));
}

TEST_F(ShopScreens, AnItemsSourcesShowThePackagesThatStillHoldIt) {
    UILinks::ShowGetContents(int(eRewardMainType::resource), int(ad_ticket));
    Wait(0.4);
    EXPECT_THAT(Cards("packageSlotGridAdapter"), ElementsAre("free_daily", "monthly_free"));
    // The package is bought from within the sources window, which must drop it while it stays
    // open.
    Take("free_daily");
    EXPECT_THAT(Cards("packageSlotGridAdapter"), ElementsAre("monthly_free"));
    Take("monthly_free");
    EXPECT_FALSE(Shown("obj_package"));
    // Without packages their part disappears and the window shrinks to the width of the sources
    // alone.
    EXPECT_EQ(OnScreen(*Shown("Window")).w, 800);
}

TEST_F(ShopScreens, ABuffLightsItsSignUntilItRunsOut) {
    ShowSigns();
    EXPECT_FALSE(Shows("btn_ad_buff", "obj_active"));
    // 7530 seconds are 2 hours, 5 minutes and 30 seconds. The half minute keeps the text at 5
    // minutes while a few frames pass.
    Change([](Caller& caller) { HeldOrNew<AdBuffInfo>(caller.user, 2)->expire_date = caller.realm.Now() + 7530; });
    Press("btn_ad_buff");
    EXPECT_TRUE(Shows("btn_ad_buff", "obj_active"));
    EXPECT_THAT(TextOf("buff_2"), HasSubstr("2시간 5분 남음"));
    EXPECT_FALSE(Shows("buff_2", "obj_pipmark"));
    EXPECT_TRUE(Shows("buff_1", "obj_pipmark"));

    // The subscription brings a buff of its own, listed as running_100, which outlasts the other.
    // This shows that an ended buff leaves the list alone.
    Take("subscription_1");
    Press("btn_buff_infos");
    EXPECT_THAT(Cards("scrollView"), ElementsAre("running_2", "running_100"));
    Pass(7530s);
    EXPECT_THAT(Cards("scrollView"), ElementsAre("running_100"));
    // Once the buff has run out it can be started again, so its mark returns.
    EXPECT_TRUE(Shows("buff_2", "obj_pipmark"));
    EXPECT_FALSE(Shows("btn_ad_buff", "obj_active"));
}

// The sample's hot times end at 22:00 on every weekday, and none begins after 18:00.
TEST_F(ShopScreens, HotTimeEndsBeforeItsEndHourAndKeepsItsListWhileAsking) {
    ShowSigns();
    // The test's clock starts at noon, so this is 21:58, two minutes before the end.
    Pass(9h + 58min);
    EXPECT_TRUE(Shows("btn_hot_time", "obj_active"));
    // This makes the client ask for the hot times again. Until the reply comes in Settle, the old
    // list must stay in force, or the buff would drop out for a moment.
    GlobalEvent::RefreshBasicStageTotalReward(RewardResult{});
    EXPECT_EQ(HottimeBuffChecker::RunningBuffs().size(), 1u);
    Settle();
    EXPECT_EQ(server.Count("api/v1/User/GetTodayHottimeBuff"), 2);

    // At 22:00 sharp the hot time is over: the end hour doesn't belong to it.
    Pass(2min);
    EXPECT_FALSE(Shows("btn_hot_time", "obj_active"));
    int weekday = HottimeBuffChecker::GetBuffInfos().dow;
    // From 22:00 to 1:00 crosses midnight, so a new list has to be fetched. The remainder takes
    // weekday 6 back to 0.
    Pass(3h);
    EXPECT_EQ(HottimeBuffChecker::GetBuffInfos().dow, (weekday + 1) % 7);
}

TEST_F(ShopScreens, TheProfileCountsAHotTimeUntilItsEndHour) {
    // The reply is replaced by a single hot time from 12 to 13 o'clock, which is running since the
    // clock starts at noon. Its 25 on top of the basic 100 makes the 125% below.
    server.Spoil(GetTodayHottimeBuffReq::path, [](auto& reply) {
        auto buff = std::make_shared<HotTimeBuffInfo>(12, 13, eUserStatType::attack_speed, 25.f);
        reply.body = ToJson(GetTodayHottimeBuffRes{.buffInfos = {buff}});
    });
    ShowSigns();
    Open("01_Contents/UI/MainUI/RES/Bundle/Prefab/UserInfoPopup");
    // Rows out of sight have no text to read, so the one wanted is scrolled into view first.
    Shown("scrollView")->Get<ListView>()->ScrollToItem(9);
    Steps(2);
    EXPECT_THAT(TextOf("scrollView"), HasSubstr("공격 속도 125%"));
    EXPECT_EQ(server.Count(GetTodayHottimeBuffReq::path), 1) << "the profile reads the sign's list";
    Pass(1h);
    // The time alone doesn't redraw the profile; the mark set by Wave makes it count again.
    Wave();
    EXPECT_THAT(TextOf("scrollView"), HasSubstr("공격 속도 100%"));
}

// A network whose advertisements are watched to their end at once.
struct InstantAdMob : AdMobService {
    struct Ad : RewardedAd {
        bool CanShow() const override { return true; }
        // The reward is paid inside Show, so no test has to wait for an advertisement to play.
        void Show(Callback<> earned) override { earned(); }
    };
    void PassConsentOn() override {}
    Task<> Start() override { co_return; }
    void Load(const std::string&, Callback<Shared<RewardedAd>, const std::string&> done) override {
        // The advertisement is handed over before Load returns, so the next request finds one
        // ready.
        done(std::make_shared<Ad>(), "");
    }
    void OpenInspector() override {}
};

TEST_F(ShopScreens, TheRemovalOfAdvertisementsIsOfferedAtItsCount) {
    mEngine->services->adMob = std::make_unique<InstantAdMob>();
    // The counter is kept per account and starts two short of the limit. With a limit of 10 it
    // would be 8: the first advertisement makes 9 and offers nothing, the second makes 10 and
    // brings the offer.
    mEngine->settings->SetInt(fmt::format("ShowAdCount:{}", User().uid), tc_const::Value("ad_package_view_count") - 2);
    auto& ads = Object::New("Ads").Add<IGoogleAdsManager>();
    // The first request finds no advertisement and loads one.
    ads.RewardAd(eAdRewardType::ad_buff, 1);
    for (bool isOffered : {false, true}) {
        ads.RewardAd(eAdRewardType::ad_buff, 1);
        Wait(0.5);
        Settle();
        ASSERT_EQ(Shown("remove_ads") != nullptr, isOffered);
    }
    Press("remove_ads/btn_buy");
    EXPECT_THAT(TextOf(), HasSubstr("유료 상품을 판매하지 않습니다"));
}

TEST_F(ShopScreens, EveryTabFitsFreshAndSoldOut) {
    ClearStage(45);
    // LookAt gets a function that opens the screen, not a screen that is already open, so it can
    // build the page itself.
    for (int tab = 0; tab < tabCount; ++tab)
        LookAt(fmt::format("Shop{}", tab), [&]() -> Object& { return OpenAt(tab); });

    Change([](Caller& caller) {
        for (auto& row : TableMgr::GetAllList<tc_shop>())
            HeldOrNew<BuyLimitInfo>(caller.user, row->SHOP_TID, std::string())->buy_count = row->BUY_LIMIT;
        // With two days reached and one claimed, the page shows a claimed day, one to claim and
        // some that are still closed.
        caller.user.billingInfo.daily_payment_count = 2;
        caller.user.billingInfo.payment_event_reward_step = 1;
    });
    for (auto* product : {"special_1", "subscription_1", "stage_1", "weekly_free"}) {
        Network::GetFreeProduct(product, false);
        // Each purchase is answered before the next is sent.
        Settle();
    }
    for (int tab : {special, weekly, stages, goods, purchaseDays})
        LookAt(fmt::format("ShopSoldOut{}", tab), [&]() -> Object& { return OpenAt(tab); });
}

TEST_F(ShopScreens, EveryWindowFits) {
    // 99,000 seconds are 27 and a half hours, so the windows have to fit a time of more than a
    // day.
    Change([](Caller& caller) { HeldOrNew<AdBuffInfo>(caller.user, 2)->expire_date = caller.realm.Now() + 99'000; });
    for (auto* name : {"AdBuffPopup", "BuffInfosPopup", "HottimeBuffTooltipPopup", "RemoveAdPackagePopup"}) {
        LookAt(name, [&]() -> Object& {
            // The signs are put up inside the function, so the window has them beneath it whenever
            // it is opened.
            ShowSigns();
            return Open(folder + name);
        });
    }
    LookAt("QuantityPopup", [&]() -> Object& {
        OpenAt(goods);
        Press("goods_2/btn_buy");
        return *Shown("Window");
    });
    LookAt("SourcesWithPackages", [&]() -> Object& {
        UILinks::ShowGetContents(int(eRewardMainType::resource), int(diamond));
        Wait(0.4);
        return *Shown("Window");
    });
}

}  // namespace
