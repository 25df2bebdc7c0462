// The events of a season, through client and server with the game's own tables.
#include "game/core/app/TimeManager.h"
#include "game/net/EventCalls.h"
#include "game/net/RewardCalls.h"
#include "game/net/ShopCalls.h"
#include "game/tables/EventTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/UtiltyHelper.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;

namespace {

// Drives the events as a player would and reads the outcome from the client's copy. Many steps
// here are meant to be refused, so results are checked call by call, and the two sides are
// compared once when a test ends.
class EventTest : public SignedInFixture {
protected:
    void TearDown() override { EXPECT_EQ(Differences(), ""); }

    // Writes the amount on the server's side of the game and replaces what was there, so tests can
    // count from a known number.
    void Set(eSubTypeResource type, int amount) {
        Change([=](Caller& caller) { caller.SetResource(type, amount); });
    }
    UserFixedTimeEventInfo& Progress() { return User().userFixedTimeEventInfo; }

    static constexpr auto dice = fixed_time_event_resource_travel_1;
};

TEST_F(EventTest, EventsAlwaysRunGiveCoinsDailyAndStartOverWithEachSeason) {
    // An ASSERT in a lambda leaves only the lambda, so the test goes on after a failure in here.
    // The time is the server's as the client knows it, which follows the days that the test lets
    // pass.
    auto expectRunning = [&] {
        ASSERT_TRUE(Do(SendGetFixedTimeEvent()));
        auto now = UtiltyHelper::ConvertFromUnixTimestamp(double(TimeManager::I().GetUnixServerTime()));
        auto runs = [&](auto& event) { return event->start_date <= now && now <= event->end_date; };
        EXPECT_EQ(std::ranges::count_if(UserDataManager::I().fixedTimeEventInfos, runs), 5);
    };
    expectRunning();
    EXPECT_EQ(Have(dice), 5);
    ASSERT_TRUE(Do(SendUseMarbleDice(false, false)));
    ASSERT_TRUE(Do(SendFreeInappBilling("marble_event_1", false)));

    Pass(24h);
    EXPECT_EQ(Have(dice), 9) << "the daily refresh brings the day's coins";
    expectRunning();
    // Asking for the events again on the same day must not hand out the day's coins a second time.
    EXPECT_EQ(Have(dice), 9);
    // A new day is not a new season: the throw is still counted and the offer stays used up.
    EXPECT_EQ(Progress().marbleInfo.useDiceCnt, 1);
    EXPECT_EQ(Do(SendFreeInappBilling("marble_event_1", false)).Result(), eResult::buylimit_over);

    // Fifteen days have passed in all, and the season is over. The client still holds the old
    // board, and calls for it are refused until the timer has fetched the new one.
    for (int week = 0; week < 2; ++week) Pass(7 * 24h);
    EXPECT_EQ(Do(SendUseMarbleDice(false, false)).Result(), eResult::fixed_time_event_not_open) << "on the old board";
    EXPECT_EQ(Do(SendBuyItem(504, 1)).Result(), eResult::fixed_time_event_not_open);
    ASSERT_TRUE(Do(SendEventCheckTimer(eTimerType::minute_5)));
    Settle();
    EXPECT_EQ(Progress().marbleInfo.useDiceCnt, 0) << "the timer brings the new season";
    expectRunning();
    // The offer was used up in the old season and can be taken again, as its limit starts over
    // too.
    EXPECT_TRUE(Do(SendFreeInappBilling("marble_event_1", false)));
}

TEST_F(EventTest, ThePawnGoesRoundTheBoardAndEarnsMilestones) {
    EXPECT_EQ(Do(SendReceiveMarbleFinishReward(10001)).Result(), eResult::not_have_reward);
    // Twenty dice for 21 throws: the last one sets the first argument and goes through without any
    // dice left.
    Set(dice, 20);
    int way = 0;
    for (int i = 0; i < 21; ++i) {
        auto roll = Do(SendUseMarbleDice(i == 20, false));
        ASSERT_TRUE(roll);
        ASSERT_THAT(roll->diceResult, testing::AllOf(testing::Ge(1), testing::Le(6)));
        way += roll->diceResult;
        // The board has 20 squares and its rows count from 1. After 23 steps the pawn stands on
        // square 3, which is row 4. Squares may be without a prize, and then the reply must list
        // no gain.
        auto prize = Row<tc_marble_event_reward>(way % 20 + 1).Rewards();
        auto& gained = roll->rewardResult->addStackReward.resourceInfos;
        ASSERT_EQ(gained.size(), prize.size());
        if (!prize.empty()) EXPECT_EQ(int(gained[0]->sub_type), prize[0].sub_type);
    }
    EXPECT_EQ(Do(SendUseMarbleDice(false, false)).Result(), eResult::not_enough_resource);
    // The fields are matched by position: square, rounds, throws. With 73 steps they would be 13,
    // 3 and 21. As a throw is at least 1, the 21 throws surely complete a round, which makes the
    // milestone below certain in spite of the random dice.
    EXPECT_THAT(Progress().marbleInfo, testing::FieldsAre(way % 20, way / 20, 21, testing::_, testing::_));

    // Neither is a milestone for rounds; the 20000s belong to the call for throws.
    for (int tid : {2, 20001}) EXPECT_EQ(Do(SendReceiveMarbleFinishReward(tid)).Result(), eResult::invalid_request);
    // Read only now, because the squares passed on the way may have given diamonds as well.
    BigInteger before = Have(diamond);
    // The first pass claims both milestones and the second finds them taken, so the 100 diamonds
    // are what the two give together, once.
    for (bool isFirst : {true, false}) {
        EXPECT_EQ(bool(Do(SendReceiveMarbleFinishReward(10001))), isFirst);
        EXPECT_EQ(bool(Do(SendReceiveUseMarbleDiceReward(20002))), isFirst);
    }
    EXPECT_EQ(Have(diamond), before + 100);
    EXPECT_EQ(Do(SendReceiveUseMarbleDiceReward(20003)).Result(), eResult::not_have_reward);
}

// The pool holds 100 prizes. The test draws it empty, so the totals are certain although the order
// is random.
TEST_F(EventTest, TheLotteryGivesEachPrizeAsOftenAsThereAre) {
    Set(fixed_time_event_resource_summon_1, 120);
    EXPECT_EQ(Do(SendSummonRandomShop(0)).Result(), eResult::invalid_request);
    EXPECT_EQ(Do(SendSummonRandomShop(121)).Result(), eResult::not_enough_resource);
    BigInteger before = Have(diamond);
    ASSERT_TRUE(Do(SendSummonRandomShop(99)));
    // There are 21 coins but only one prize left, so the refusal is about the pool. Nothing is
    // drawn in part, and a draw of one still works afterwards.
    EXPECT_EQ(Do(SendSummonRandomShop(2)).Result(), eResult::fixed_time_event_sold_out);
    ASSERT_TRUE(Do(SendSummonRandomShop(1)));
    EXPECT_EQ(Have(fixed_time_event_resource_summon_1), 20);
    EXPECT_EQ(FindHeld<PlayerInfo>(User(), 2004)->count, 1);
    // Fifteen prizes of 50 diamonds make 750.
    EXPECT_EQ(Have(diamond), before + 15 * 50);
}

TEST_F(EventTest, WordsTakeEachOfTheirLettersAndSpareOnesBecomeCoins) {
    // HEROES REST
    Change([](Caller& caller) {
        // The letters have consecutive numbers from 701 for A, so E is 701 + 4 = 705 and Z is 726.
        for (char letter = 'A'; letter <= 'Z'; ++letter) caller.SetResource(eSubTypeResource(701 + letter - 'A'), 2);
    });
    EXPECT_EQ(Do(SendAlphabetReward(5)).Result(), eResult::not_enough_resource) << "it has three Es";
    Set(fixed_time_event_alphabet_e, 3);
    ASSERT_TRUE(Do(SendAlphabetReward(5)));
    // The word takes two of S and one of H from the two that were given of each.
    EXPECT_EQ(Have(fixed_time_event_alphabet_s), 0);
    EXPECT_EQ(Have(fixed_time_event_alphabet_h), 1);
    // The letters no longer suffice either, so this answer shows that the limit is tested before
    // them.
    EXPECT_EQ(Do(SendAlphabetReward(5)).Result(), eResult::fixed_time_max_alphabet_reward);

    EXPECT_EQ(Do(SendDecomposeAlphabet(diamond, 1)).Result(), eResult::invalid_request);
    EXPECT_EQ(Do(SendDecomposeAlphabet(fixed_time_event_alphabet_z, -1)).Result(), eResult::invalid_request);
    EXPECT_EQ(Do(SendDecomposeAlphabet(fixed_time_event_alphabet_z, 3)).Result(), eResult::not_enough_resource);
    for (auto letter : {fixed_time_event_alphabet_y, fixed_time_event_alphabet_z})
        EXPECT_TRUE(Do(SendDecomposeAlphabet(letter, 2)));
    EXPECT_TRUE(Do(SendBuyItem(504, 1)));
    EXPECT_EQ(Have(fixed_time_event_alphabet_coin), 10);
}

TEST_F(EventTest, TheTreasureOfALevelOpensTheNext) {
    // Four keys go to level 1 and one to level 2. That the fifth still works below proves that the
    // refused tries took none.
    Set(fixed_time_event_treasure_key, 5);
    BigInteger before = Have(diamond);
    EXPECT_EQ(Do(SendNextTreasureLevel(1)).Result(), eResult::cant_move_next_level);
    EXPECT_EQ(Do(SendOpenTreasureBox(1, 0)).Result(), eResult::invalid_request) << "no box stands there";
    EXPECT_EQ(Do(SendOpenTreasureBox(2, 1)).Result(), eResult::invalid_request);
    for (int place : {1, 3, 5, 7}) {
        EXPECT_TRUE(Do(SendOpenTreasureBox(1, place)));
        EXPECT_FALSE(Do(SendOpenTreasureBox(1, place)));
    }
    // The list holds the numbers of the rewards and not the places of the boxes, and their order
    // is left open.
    EXPECT_THAT(Progress().treasureInfo.reward_list, testing::UnorderedElementsAre(0, 1, 2, 3));
    EXPECT_EQ(Have(diamond), before + 20 + 50) << "a box's and the level's";

    EXPECT_TRUE(Do(SendNextTreasureLevel(1)));
    // Moving on needs the treasure of the level the player is on, and no box of level 2 has been
    // opened yet.
    EXPECT_FALSE(Do(SendNextTreasureLevel(2)));
    EXPECT_EQ(Progress().treasureInfo.reward_level, 1);
    EXPECT_TRUE(Do(SendOpenTreasureBox(2, 0)));
    EXPECT_EQ(Do(SendOpenTreasureBox(2, 2)).Result(), eResult::not_enough_resource);

    // Puts the player straight on the last level, instead of opening the boxes of all those before
    // it.
    Change([](Caller& caller) { caller.user.userFixedTimeEventInfo.treasureInfo = {12, 12, true}; });
    EXPECT_EQ(Do(SendNextTreasureLevel(12)).Result(), eResult::cant_move_next_level) << "it is the last";
}

TEST_F(EventTest, EachPaidRunOfTheCardStageIsReportedOnce) {
    bool isTold = false;
    // Uses Await because the test hangs its own handler on the refusal. No run was entered, so
    // there is nothing to report.
    Await(SendUseZedadaCoin(1, 1).Else([&] { isTold = true; }));
    EXPECT_TRUE(isTold) << "of a refused report, so that the player gets back";

    ASSERT_TRUE(Do(SendEnterEventZedada(false)));
    EXPECT_EQ(Have(fixed_time_event_zedada_coin), 1);
    // A minute has room for 60 / 5 = 12 precious cards. A refused report doesn't use up the run,
    // as the good one below is still accepted.
    EXPECT_FALSE(Do(SendUseZedadaCoin(0, 13))) << "a precious card appears every five seconds of a minute";
    EXPECT_FALSE(Do(SendUseZedadaCoin(0, -1)));
    EXPECT_TRUE(Do(SendUseZedadaCoin(12, 7)));
    // The same report again finds the run already settled, so the cards are not paid twice.
    EXPECT_FALSE(Do(SendUseZedadaCoin(12, 7)));
    EXPECT_EQ(Have(fixed_time_event_zedada_card_normal), 12);
    EXPECT_EQ(Have(fixed_time_event_zedada_card_flex), 7);

    // Changes the account behind the client's back, so the client still believes it has a coin and
    // sends the call.
    server.WithAccount("mina", [](Account& account) {
        FindHeld<ResourceInfo>(*account.user, fixed_time_event_zedada_coin)->SetValue(0);
    });
    EXPECT_EQ(Do(SendEnterEventZedada(false)).Result(), eResult::not_enough_zedada_coin);
    EXPECT_EQ(Have(fixed_time_event_zedada_coin), 0) << "the refusal tells the true amount";
    // With true the stage opens although there is no coin left.
    EXPECT_TRUE(Do(SendEnterEventZedada(true)));
}

}  // namespace
