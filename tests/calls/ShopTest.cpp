// Goods, products and packages, through client and server with the game's own tables.
#include "game/net/MessageCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/QuestCalls.h"
#include "game/net/ShopCalls.h"
#include "game/net/StageCalls.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ShopTables.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;

namespace {

// Gives the shop's tests a player with an empty mailbox, and shortcuts for getting products and
// for measuring what came by mail.
class ShopTest : public SignedInFixture {
protected:
    void SetUp() override {
        SignedInFixture::SetUp();
        // Takes whatever mail the new player has, so that Collect later counts just what the test
        // itself brought in.
        Do(SendOpenMail(0, true));
    }
    // Runs after each test of this class, even one that stopped at a failed ASSERT, so the tests
    // don't compare the two sides themselves.
    void TearDown() override { EXPECT_EQ(Differences(), ""); }

    // Sets the main quest's step without playing up to it, creating the quest if the player
    // doesn't hold it yet.
    void ReachStep(int step) {
        Change([=](Caller& caller) { HeldOrNew<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID)->step = step; });
    }
    // Both steps of getting a product say the same.
    eResult Get(const std::string& product, bool use_ticket = false) {
        // The check has to come first: the second call really gets the product, after which the
        // limit may answer differently. Calling this is therefore a purchase whenever it returns
        // success. The ticket is known to the second call alone.
        eResult allowed = Do(SendCheckBillingBuyLimit(product)).Result();
        EXPECT_EQ(Do(SendFreeInappBilling(product, use_ticket)).Result(), allowed) << product;
        return allowed;
    }
    // How much of this the mailbox held.
    BigInteger Collect(eSubTypeResource type) {
        // Opening takes all the mail at once, so gains of other types are collected too but not
        // reported, and a later Collect won't find them.
        BigInteger before = Have(type);
        Do(SendOpenMail(0, true));
        return Have(type) - before;
    }
    // Makes one reward for each kind and keeps repeated kinds, which the refused choices below
    // need.
    static Records<RewardInfo> Tickets(std::vector<int> kinds, int amount = 5) {
        Records<RewardInfo> rewards;
        for (int kind : kinds) rewards.push_back(std::make_shared<RewardInfo>(RewardInfo{1, kind, amount}));
        return rewards;
    }

    Scope mScope;
};

TEST_F(ShopTest, GoodsCostTheirPriceWithinTheDaysLimit) {
    // The purchase of three at 100 each leaves 350, which the refusals below build on.
    Change([](Caller& caller) { caller.SetResource(diamond, 650); });
    Shared<RewardResult> shown;
    NetLinks::ShowRewardResultPopup.Add(mScope, [&](auto rewards, auto, int) { shown = rewards; });
    BigInteger stones = Have(equipment_stone);
    ASSERT_TRUE(Do(SendBuyItem(2, 3)));
    EXPECT_EQ(Have(diamond), 350);
    EXPECT_EQ(Have(equipment_stone), stones + 3 * Row<tc_shop>(2).REWARD_VALUE[0]);
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->addStackReward.resourceInfos.at(0)->sub_type, equipment_stone);

    // Closes the clan shop until stage 50, so that good 301 is refused for that reason.
    TableMgr::Put<tc_unlock>({{eLimitContentsType::clan_shop, "", eContentsUnlockType::last_stage_tid, 50}});
    // The first refusal is for the limit of five a day: three are bought, and three more would
    // make six. INT_MAX must be turned down as a request before its price is worked out against
    // the diamonds. Good 6 needs good 5 first, and 9999 has no row.
    const std::tuple<int, int, eResult> refusals[] = {
        {2, 3, eResult::buylimit_over},      {2, 0, eResult::invalid_request},
        {2, -1, eResult::invalid_request},   {1, INT_MAX, eResult::invalid_request},
        {1, 4, eResult::not_enough_diamond}, {6, 1, eResult::prev_step_package_not_buyed},
        {301, 1, eResult::closed_contents},  {9999, 1, eResult::invalid_data},
    };
    for (auto [tid, count, result] : refusals) EXPECT_EQ(Do(SendBuyItem(tid, count)).Result(), result) << tid;
    EXPECT_EQ(Have(diamond), 350);

    Give(diamond, 1000);
    EXPECT_TRUE(Do(SendBuyItem(5, 1)));
    EXPECT_TRUE(Do(SendBuyItem(6, 1)));
    Pass(24h);
    // A new day gives the whole limit of five back, while good 5 remains used up.
    EXPECT_TRUE(Do(SendBuyItem(2, 5)));
    EXPECT_EQ(Do(SendBuyItem(5, 1)).Result(), eResult::buylimit_over) << "its limit has no period";
}

TEST_F(ShopTest, ABuffThatIsBoughtAgainLastsLonger) {
    Give(diamond, 150);
    ASSERT_TRUE(Do(SendBuyItem(8, 1)));
    int64_t end = FindHeld<AdBuffInfo>(User(), 1)->expire_date;
    ASSERT_TRUE(Do(SendBuyItem(8, 2)));
    // The comparison is exact because the two further hours are added to the old end, not to the
    // current time.
    EXPECT_EQ(FindHeld<AdBuffInfo>(User(), 1)->expire_date, end + 7200);
}

TEST_F(ShopTest, FreeProductsComeByMailAndAgainInTheirNextPeriod) {
    // Cleared by hand so that the flag seen after the purchase must come from it.
    User().haveMail = false;
    // Goes through the client's own function instead of Do, so Settle has to let its calls finish
    // before the flag is read.
    GetFreeProduct("free_daily", false);
    Settle();
    EXPECT_TRUE(User().haveMail);
    EXPECT_EQ(Collect(diamond), 100 + 300) << "with the rewards of the first purchase";
    EXPECT_EQ(Get("free_daily"), eResult::buylimit_over);
    EXPECT_EQ(Get("dia_free"), eResult::success);
    // The 300 for the first purchase don't come a second time.
    EXPECT_EQ(Collect(diamond), 100);

    Pass(24h);
    EXPECT_EQ(Get("free_daily"), eResult::success);
    EXPECT_EQ(Get("dia_free"), eResult::buylimit_over);
    // With the day before, six days have gone by and the week has turned, which opens the weekly
    // product again.
    Pass(5 * 24h);
    EXPECT_EQ(Get("dia_free"), eResult::success) << "it is Monday";
}

TEST_F(ShopTest, TheFirstPurchaseBringsTheGoldOfSomeMinutesOfFighting) {
    ASSERT_EQ(Get("dia_free"), eResult::success);
    // Twenty minutes are 80 waves, and a wave of stage 10 pays about 45.
    EXPECT_NEAR(double(Collect(gold).ToInt64()), 80 * 45, 100);
}

TEST_F(ShopTest, ProductsThatArentDueAreRefused) {
    const std::pair<const char*, eResult> refusals[] = {
        {"dia_5", eResult::invalid_request},           {"nothing", eResult::invalid_data},
        {"stage_1", eResult::not_clear_need_stage_id}, {"growth_2", eResult::prev_step_package_not_buyed},
        {"offer_level_10", eResult::closed_contents},  {"choice_1", eResult::closed_contents},
        {"hidden_1", eResult::closed_contents},
    };
    // Get compares the check with the purchase as well, so both have to refuse for the same
    // reason. The empty mailbox afterwards shows that nothing was sent in spite of the refusal.
    for (auto [product, result] : refusals) EXPECT_EQ(Get(product), result) << product;
    EXPECT_EQ(Collect(diamond), 0);

    Change([](Caller& caller) { caller.user.userStageInfo.clear_stage_id = 9; });
    // The order matters: growth_2 was refused above for want of growth_1, which is got just before
    // it here.
    for (auto* product : {"stage_1", "growth_1", "growth_2"}) EXPECT_EQ(Get(product), eResult::success) << product;
}

TEST_F(ShopTest, TheAdvertisementsProductCountsItsViews) {
    Change([](Caller& caller) { caller.SetResource(ad_ticket, 1); });
    EXPECT_EQ(Get("ad_daily", true), eResult::success);
    // Sent directly and not through Get: the limit check isn't told about the ticket, so it can't
    // foresee that none is left.
    EXPECT_EQ(Do(SendFreeInappBilling("ad_daily", true)).Result(), eResult::not_enough_resource);
    EXPECT_EQ(Get("ad_daily"), eResult::success);
    // One view by ticket and one without make two; the refused attempt isn't counted.
    EXPECT_EQ(FindHeld<AdInfo>(User(), eAdRewardType::daily_package)->count, 2);
}

TEST_F(ShopTest, APassOpensWithoutAWordOfMail) {
    TableMgr::Put<tc_season_pass>({{.PASS_TID = 7, .PRODUCT_ID = "pass_1", .NEED_PASS_TID = 6}});
    EXPECT_EQ(Get("pass_1"), eResult::not_have_need_pass_tid);
    // Besides holding the needed pass 6, the player counts as having purchased before, since the
    // rewards of a first purchase would come by mail and spoil the check of haveMail.
    Change([](Caller& caller) {
        caller.user.billingInfo.active_season_pass_tids = {6};
        caller.user.billingInfo.first_billing = true;
    });
    User().haveMail = false;
    EXPECT_EQ(Get("pass_1"), eResult::success);
    EXPECT_THAT(User().billingInfo.active_season_pass_tids, testing::ElementsAre(6, 7));
    EXPECT_FALSE(User().haveMail);
    EXPECT_EQ(Get("pass_1"), eResult::already_active_season_pass);
}

TEST_F(ShopTest, ASubscriptionPaysForEachOfItsDays) {
    // Keeps the first purchase's rewards out of the amounts below.
    Change([](Caller& caller) { caller.user.billingInfo.first_billing = true; });
    ASSERT_EQ(Get("subscription_1"), eResult::success);
    // 200 come with the purchase itself, and 50 for the first day.
    EXPECT_EQ(Collect(diamond), 200 + 50);
    // The player is away on the fourth and the fifth of its seven days.
    for (auto [days, paid] : {std::pair(1, 50), {1, 50}, {3, 150}, {1, 50}, {1, 0}}) {
        Pass(days * 24h);
        EXPECT_EQ(Collect(diamond), paid);
    }
}

TEST_F(ShopTest, DaysWithAPurchaseAreClaimedInTheirOrder) {
    EXPECT_EQ(Do(SendPaymentEventReward(1)).Result(), eResult::not_have_reward);
    // Two purchases on one day count as one day, so with the next day's there are two days and
    // step 3 stays closed.
    Get("free_daily");
    Get("dia_free");
    Pass(24h);
    Get("free_daily");
    // What the purchases brought still lies in the mailbox, so it doesn't mix with the 200 of the
    // two steps.
    BigInteger before = Have(diamond);
    for (auto [step, isPaid] : {std::pair(2, false), {1, true}, {1, false}, {2, true}, {3, false}})
        EXPECT_EQ(bool(Do(SendPaymentEventReward(step))), isPaid) << step;
    EXPECT_EQ(Have(diamond), before + 200);
}

TEST_F(ShopTest, AQuestsRewardOpensOffersAndTheRetentionPackage) {
    EXPECT_EQ(Do(SendRetentionPackageReward("retention_1")).Result(), eResult::not_have_reward);
    // Puts the main quest on a step with its goal just met, then claims it. The claim is what
    // opens offers, not the step as such.
    auto claim = [&](int step) {
        Change([=](Caller& caller) {
            auto quest = HeldOrNew<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID);
            quest->step = step;
            quest->currentValue = Row<tc_quest>(quest->group_id, step).GOAL;
        });
        ASSERT_TRUE(Do(SendQuestReward(Const::MAIN_QUEST_GROUP_ID, step, false, false)));
    };
    claim(50);
    ASSERT_EQ(User().billingViews.size(), 1);
    EXPECT_EQ(User().billingViews[0]->product_id, "offer_quest");
    // Asks without getting the product, so that the refusal a day later can't be due to a used-up
    // limit.
    EXPECT_EQ(Do(SendCheckBillingBuyLimit("offer_quest")).Result(), eResult::success);
    EXPECT_EQ(Do(SendRetentionPackageReward("retention_1")).Result(), eResult::not_have_reward);

    Pass(25h);
    claim(51);
    EXPECT_EQ(Get("offer_quest"), eResult::closed_contents) << "it ran out, and doesn't open again";
    BigInteger before = Have(diamond);
    EXPECT_TRUE(Do(SendRetentionPackageReward("retention_1")));
    EXPECT_EQ(Have(diamond), before + 500);
    EXPECT_EQ(Do(SendRetentionPackageReward("retention_1")).Result(), eResult::billing_already_rewarded);
    EXPECT_EQ(Do(SendRetentionPackageReward("retention_2")).Result(), eResult::not_have_reward);
}

TEST_F(ShopTest, TheRelayGoesUpToItsFirstStepForMoney) {
    // Names the package that the player's own data holds for the step. XOR with 1 turns an even
    // number into the next odd one and back, so it differs from the right one; with 0 it changes
    // nothing.
    auto take = [&](int step, int wrongBy = 0) {
        return Do(SendBuyRelayPackage(step, User().relayPackageInfo.packages.at(size_t(step)) ^ wrongBy)).Result();
    };
    EXPECT_EQ(take(0), eResult::cant_buy_relay_package);
    ReachStep(20);
    // Step 0 hasn't been taken yet, so naming the right package for step 1 doesn't help.
    EXPECT_EQ(take(1), eResult::invalid_relay_package_info);
    EXPECT_EQ(take(0, 1), eResult::invalid_relay_package_info);

    int popups = 0;
    NetLinks::ShowRewardResultPopup.Add(mScope, [&](auto, auto, int) { ++popups; });
    EXPECT_EQ(take(0), eResult::success);
    EXPECT_EQ(popups, 1) << "the relay's screen is closed";
    for (int step : {1, 2}) EXPECT_EQ(take(step), eResult::success);
    EXPECT_EQ(popups, 3);
    // Prices both packages of step 3, so whichever the player holds costs money. Step 0 keeps a
    // free row because the relay starts over from it below.
    TableMgr::Put<tc_relay_package>({{.STEP = 0, .INDEX = 0, .FREE = 1},
                                     {.STEP = 3, .INDEX = 0, .PRODUCT_ID = "priced"},
                                     {.STEP = 3, .INDEX = 1, .PRODUCT_ID = "priced"}});
    EXPECT_EQ(take(3), eResult::cant_buy_relay_package);

    Pass(6 * 24h);
    // The new week's relay is looked at after signing in again, which brings the client its new
    // packages.
    SignIn("mina");
    EXPECT_EQ(take(0), eResult::success);
}

TEST_F(ShopTest, AChoicePackageBringsWhatWasChosenOnceAWeek) {
    ReachStep(40);
    EXPECT_EQ(Get("choice_1"), eResult::invalid_request) << "nothing is chosen";
    // In turn: too few, the same one twice, a kind that isn't offered, a wrong amount, and null
    // entries, which must be refused and not followed.
    for (auto& wrong : {Tickets({200}), Tickets({200, 200}), Tickets({200, 206}), Tickets({200, 201}, 60),
                        Records<RewardInfo>{nullptr, nullptr}}) {
        EXPECT_EQ(Do(SendChooseChoicePackageReward(wrong)).Result(), eResult::invalid_request);
    }
    Records<RewardInfo> stones;
    // Three rewards from the other package's list make a choice that is valid in itself, so it is
    // accepted but doesn't let choice_1 be got.
    for (auto& row : TableMgr::GetList<tc_choice_package_reward>(2)) {
        if (stones.size() < 3) stones.push_back(std::make_shared<RewardInfo>(row->Rewards().front()));
    }
    ASSERT_TRUE(Do(SendChooseChoicePackageReward(stones)));
    EXPECT_EQ(Get("choice_1"), eResult::invalid_request) << "that is a choice for the other package";

    ASSERT_TRUE(Do(SendChooseChoicePackageReward(Tickets({205, 201}))));
    EXPECT_EQ(Get("choice_1"), eResult::success);
    EXPECT_EQ(Collect(ticket_summon_cherish), 5);
    // Once the package is got, not even a choice can be made until the next week, and then it has
    // to be made afresh.
    EXPECT_FALSE(Do(SendChooseChoicePackageReward(Tickets({205, 201}))));
    Pass(6 * 24h);
    ASSERT_TRUE(Do(SendChooseChoicePackageReward(Tickets({205, 201}))));
    EXPECT_EQ(Get("choice_1"), eResult::success);
}

TEST_F(ShopTest, FightsFillThePiggyBank) {
    // The return type keeps this a reference; plain deduction would copy. Asking User() anew on
    // each call avoids holding on to data that a reply has replaced.
    auto bank = [&]() -> auto& { return User().billingInfo.hiddenBMInfo; };
    auto fight = [&](int times) {
        for (int i = 0; i < times; ++i) ASSERT_TRUE(Do(SendRewardBasicStage(1, true)));
    };
    fight(1);
    EXPECT_EQ(bank().product_id, "");
    Change([](Caller& caller) { caller.user.userStageInfo.clear_stage_id = 10; });
    // These five fights are lost when the bank runs out: 29 more give 29 and not 34.
    fight(5);
    Pass(72h);
    fight(29);
    EXPECT_EQ(bank().condition_count, 29) << "it started empty again";
    EXPECT_EQ(Get("hidden_1"), eResult::invalid_request);
    // The thirtieth fight fills the bank, and it opens its own product, not the other one.
    fight(1);
    EXPECT_EQ(Get("hidden_2"), eResult::closed_contents);
    EXPECT_EQ(Get("hidden_1"), eResult::success);

    // After the purchase there is a rest in which fights start no new bank; three days later a
    // fight starts the next one.
    fight(1);
    EXPECT_EQ(bank().product_id, "");
    Pass(72h);
    fight(1);
    // FieldsAre goes by the order and the number of the fields, so adding or moving one breaks
    // this line. The underscore accepts anything.
    EXPECT_THAT(bank(), testing::FieldsAre(3, 1, 2, "hidden_2", testing::_));
}

TEST_F(ShopTest, TheServerRemembersWhatWasSeen) {
    EXPECT_TRUE(Do(SendPackagePipmark({"stage_1", "stage_2", "stage_1"})));
    // One unknown name refuses the whole request: stage_3 is missing from the list below, and the
    // repeated stage_1 is there once.
    EXPECT_FALSE(Do(SendPackagePipmark({"stage_3", "nothing"})));
    EXPECT_TRUE(Do(SendUpdateMonthlyPackageOpenDate()));
    // Signing in again makes the client read these back from the server, not from its own memory.
    SignIn("mina");
    EXPECT_THAT(User().pipmarkProductIds, testing::ElementsAre("stage_1", "stage_2"));
    EXPECT_GT(User().monthlyPackageCategoryOpenDate, 0);
}

TEST_F(ShopTest, ACouponPaysOnce) {
    BigInteger before = Have(diamond);
    EXPECT_EQ(Do(SendUseCoupon("")).Result(), eResult::invalid_coupon);
    EXPECT_TRUE(Do(SendUseCoupon("Welcome")));
    // Upper and lower case make no difference, so another spelling is the same used coupon.
    EXPECT_EQ(Do(SendUseCoupon("WELCOME")).Result(), eResult::already_coupon);
    EXPECT_EQ(Have(diamond), before + 1000);
}

}  // namespace
