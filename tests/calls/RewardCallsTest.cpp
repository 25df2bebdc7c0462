/*
 * Drives the calls for attendance boards, season passes, resource ladders, expeditions, idle pay,
 * the roulette and buffs, and checks both the result codes and what the player owns afterwards. A
 * test arranges its precondition in the user record through Change or in the tables through Put,
 * moves time on with Pass, and sends a call with Do, which hands back the finished call. Amounts
 * are read with Have before the claims and compared as differences, so the starting stock rarely
 * matters. Many tests end by expecting Differences() to be empty, which catches a claim that the
 * two sides booked differently.
 */
#include "game/net/RewardCalls.h"

#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/net/NetLinks.h"
#include "game/net/ReplyLine.h"
#include "game/net/StageCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/StageTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/HotTime.h"
#include "tests/support/SignedInFixture.h"

namespace {

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;
using testing::ElementsAre;

class RewardCallsTest : public SignedInFixture {
protected:
    // Writes the progress straight into the user record, so no stage has to be fought or its
    // rewards counted.
    void ClearStage(int stage) {
        Change([=](Caller& caller) { caller.user.userStageInfo.clear_stage_id = stage; });
    }
    // Two areas: one for a butler, where butler 2 earns half as much again, and a later one for two.
    void PutAreas() {
        // The expected amounts below follow from these numbers with a period of ten minutes: 39
        // minutes are 3 periods of 10 stones and one full interval of 30. A stay of 200 minutes is
        // cut to 60, so it pays 6 * 10 stones, half as much again with butler 2, and two interval
        // rewards.
        tc_expedition area{.TID = 1,
                           .MEMBER = 1,
                           .RUZAZ_BONUS = {2},
                           .BONUS_RATE = 50,
                           .REWARD_TYPE = {1, 0},
                           .REWARD_SUB_TYPE = {int(ruzaz_stone), 0},
                           .REWARD_VALUE = {10, 0},
                           .INTERVAL_REWARD_TYPE = {1},
                           .INTERVAL_REWARD_SUB_TYPE = {int(title_stone)},
                           .INTERVAL_REWARD_VALUE = {1},
                           .INTERVAL_REWARD = 30,
                           .MAX_REWARD_TIME = 60};
        auto later = area;
        later.TID = later.MEMBER = 2;
        later.UNLOCK = 5;
        TableMgr::Put<tc_expedition>({area, later});
        // Butler 1 isn't given, though the tests send him out, so they rely on the signed-in
        // player having him from the start.
        for (int butler : {2, 3}) Give(eRewardMainType::ruzaz, butler);
    }
    Scope scope;
};

TEST_F(RewardCallsTest, ABoardAllowsOneStepADayAndAnAdvertisementRepeatsAClaimedOne) {
    auto diamonds = Have(diamond);
    ASSERT_TRUE(Do(SendGetAttendanceInfo()));
    // The advertisement repeats a claim, so before the claim of the same step there is nothing to
    // repeat.
    EXPECT_EQ(Do(SendAttendanceReward(0, 1, true, false)).Result(), eResult::not_have_reward);
    ASSERT_TRUE(Do(SendAttendanceReward(0, 1, false, false)));
    // Step 1 is refused because it is taken, step 2 because the day's step is used up; both give
    // the same result.
    for (int step : {1, 2})
        EXPECT_EQ(Do(SendAttendanceReward(0, step, false, false)).Result(), eResult::not_have_reward);
    ASSERT_TRUE(Do(SendAttendanceReward(0, 1, true, false)));
    EXPECT_EQ(Do(SendAttendanceReward(0, 1, true, false)).Result(), eResult::max_daily_ad_reward);
    // The claim and its advertisement make up the 400 together; the refused calls in between must
    // add nothing.
    EXPECT_EQ(Have(diamond), diamonds + 400);

    ASSERT_TRUE(Do(SendAttendanceReward(1, 1, false, false)));
    EXPECT_FALSE(Do(SendAttendanceReward(1, 1, true, false))) << "only the daily board has advertisements";
    EXPECT_EQ(Do(SendAttendanceReward(3, 1, false, false)).Result(), eResult::expired_attendance);

    // Three days later the board has moved on by one step and not by three: step 2 is open, step 3
    // isn't.
    Pass(72h);
    ASSERT_TRUE(Do(SendAttendanceReward(0, 2, false, false)));
    EXPECT_FALSE(Do(SendAttendanceReward(0, 3, false, false))) << "missed days are not made up for";
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, BoardsEndOrStartOverAsTheirKindSays) {
    Change([](Caller& caller) {
        // Marks three boards as claimed to their last step. The first pair is spelled out because
        // the type of the list is deduced from it; the bare braces after it then convert.
        for (auto [board, last] : {std::pair(0, 14), {1, 7}, {2, 7}})
            FindHeld<UserAttendanceInfo>(caller.user, board)->reward_step = last;
    });
    Pass(24h * 31);
    // Time alone isn't enough here: the timer call is sent before the client's list of boards is
    // looked at.
    ASSERT_TRUE(Do(SendEventCheckTimer(eTimerType::minute_5)));
    EXPECT_EQ(UserDataManager::I().attendanceInfos.size(), 2u) << "the month's, and one for coming back";
    for (auto& board : UserDataManager::I().attendanceInfos)
        EXPECT_GT(board->end_date, TimeManager::I().GetServerTime());
    // Boards 0 and 2 had been claimed to the end and take a first step again, so they have started
    // over. Board 3, which was refused as expired for a new player in the test above, is open now.
    // Board 1 is left out, and its attendance_step is expected to be 0.
    for (int board : {0, 2, 3}) EXPECT_TRUE(Do(SendAttendanceReward(board, 1, false, false))) << board;
    EXPECT_EQ(FindHeld<UserAttendanceInfo>(User(), 0)->group, 2);
    EXPECT_EQ(FindHeld<UserAttendanceInfo>(User(), 1)->attendance_step, 0);
}

TEST_F(RewardCallsTest, APassPaysWhatIsReachedAndItsPaidSideOnlyOnceBought) {
    ClearStage(12);
    ASSERT_TRUE(Do(SendGetSeasonPassInfo()));
    auto diamonds = Have(diamond);
    // Step 2 is taken before step 1 on purpose: the steps of a pass may be claimed in any order,
    // unlike those of a ladder.
    ASSERT_TRUE(Do(SendSeasonPassReward(1, 2, true)));
    // Three different reasons share one result: free step 2 is already taken, step 3 isn't reached
    // at stage 12, and the paid side isn't bought.
    for (auto [step, isFree] : {std::pair(2, true), {3, true}, {1, false}})
        EXPECT_EQ(Do(SendSeasonPassReward(1, step, isFree)).Result(), eResult::not_have_season_pass_reward);

    Change([](Caller& caller) { caller.user.billingInfo.active_season_pass_tids = {1}; });
    // Collects what is left, which is free step 1 and the paid steps 1 and 2. The lists keep the
    // order of claiming, hence 2 before 1 on the free side. A second call finds nothing and fails.
    ASSERT_TRUE(Do(SendSeasonPassRewardAll(1)));
    EXPECT_FALSE(Do(SendSeasonPassRewardAll(1)));
    auto pass = FindHeld<UserSeasonPassInfo>(User(), 1);
    EXPECT_THAT(pass->rewarded_free_reward_step, ElementsAre(2, 1));
    EXPECT_THAT(pass->rewarded_paid_reward_step, ElementsAre(1, 2));
    EXPECT_EQ(Have(diamond), diamonds + 300);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, AReplyThatComesLateDoesNotBringClaimedRewardsBack) {
    ClearStage(12);
    ASSERT_TRUE(Do(SendGetSeasonPassInfo()));
    // The delay is changed between the two sends so that the second reply overtakes the first. The
    // older reply, which knows only of step 2, must not overwrite the newer state in which
    // everything reached is claimed.
    ReplyLine::delay = {400, 400};
    auto one = SendSeasonPassReward(1, 2, true);
    ReplyLine::delay = {80, 80};
    auto rest = SendSeasonPassRewardAll(1);
    ReplyLine::delay = {};
    Await(one);
    Await(rest);
    // Both can succeed only if the server takes the single claim first; after the claim of all,
    // step 2 would be gone.
    EXPECT_TRUE(one && rest);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, AMonthsPassStartsOverUnboughtWhileTheOthersGoOn) {
    Change([](Caller& caller) {
        caller.user.billingInfo.active_season_pass_tids = {1, 5};
        // At 99 points no step is reached yet; the single fight won below brings the pass over the
        // edge.
        FindHeld<UserSeasonPassInfo>(caller.user, 5)->pass_point = 99;
    });
    EXPECT_FALSE(Do(SendSeasonPassRewardAll(5)));
    ASSERT_TRUE(Do(SendRewardBasicStage(1, true)));
    ASSERT_TRUE(Do(SendSeasonPassRewardAll(5)));
    // A month's end clears the points and the claimed steps of pass 5 and takes it off the active
    // list, so it has to be bought again. Pass 1 stays active.
    Pass(24h * 31);
    ASSERT_TRUE(Do(SendGetSeasonPassInfo()));
    auto pass = FindHeld<UserSeasonPassInfo>(User(), 5);
    EXPECT_EQ(pass->pass_point, 0);
    EXPECT_TRUE(pass->rewarded_free_reward_step.empty());
    EXPECT_THAT(User().billingInfo.active_season_pass_tids, ElementsAre(1));

    // From a Wednesday, the weekly reset lies two days back on Monday. The Thursday one lies six
    // days back, since the next Thursday is still to come. Both cross into the old year.
    DateTime wednesdayNoon(2025, 1, 1, 12);
    EXPECT_EQ(tc_season_pass{.RESET_TYPE = eResetType::week}.LastReset(wednesdayNoon), DateTime(2024, 12, 30));
    EXPECT_EQ(tc_season_pass{.RESET_TYPE = eResetType::thursday}.LastReset(wednesdayNoon), DateTime(2024, 12, 26));
}

TEST_F(RewardCallsTest, ALadderIsClimbedInOrderAndCostsNothing) {
    auto steps = TableMgr::GetList<tc_have_resource_event>(1);
    // Gives exactly what step 1 needs, so steps 0 and 1 are reached and step 2 is short. The final
    // comparison is with the full amount: the resource is a threshold and isn't spent, and the
    // player must have started with none.
    Give(have_resource_event_1, steps[1]->NEED_VALUE);
    EXPECT_EQ(Do(SendRewardHaveResourceEvent(1, 1)).Result(), eResult::not_have_reward);
    for (int step : {0, 1}) ASSERT_TRUE(Do(SendRewardHaveResourceEvent(1, step)));
    EXPECT_EQ(Do(SendRewardHaveResourceEvent(1, 1)).Result(), eResult::not_have_reward);
    EXPECT_EQ(Do(SendRewardHaveResourceEvent(1, 2)).Result(), eResult::not_enough_resource);
    EXPECT_EQ(Have(have_resource_event_1), steps[1]->NEED_VALUE);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, AnExpeditionPaysByWholePeriodsUpToItsLimitAndOnceMoreForAnAdvertisement) {
    PutAreas();
    std::vector<eAdRewardType> offers;
    // Records which advertisement each reward popup offers, in the order of the popups.
    NetLinks::ShowRewardResultPopup.Add(scope, [&](auto, eAdRewardType purpose, int) { offers.push_back(purpose); });
    struct Stay {
        int butler;
        std::chrono::minutes time;
        int stones, draws;
    };
    // Each stay starts anew after the claim of the one before. The first is a minute short of a
    // period: its claim succeeds but pays nothing.
    for (auto stay : {Stay{1, 9min, 0, 0}, {1, 39min, 30, 1}, {2, 200min, 90, 2}}) {
        auto stones = Have(ruzaz_stone), draws = Have(title_stone);
        ASSERT_TRUE(Do(SendStartExpedition(1, {stay.butler})));
        Pass(stay.time);
        ASSERT_TRUE(Do(SendRewardExpedition(1, false, false)));
        EXPECT_EQ(Have(ruzaz_stone), stones + stay.stones);
        EXPECT_EQ(Have(title_stone), draws + stay.draws);
    }
    auto stones = Have(ruzaz_stone);
    EXPECT_EQ(Do(SendRewardExpedition(1, false, false)).Result(), eResult::invalid_expedition);
    ASSERT_TRUE(Do(SendRewardExpedition(1, true, false)));
    EXPECT_EQ(Do(SendRewardExpedition(1, true, false)).Result(), eResult::not_have_reward);
    EXPECT_EQ(Have(ruzaz_stone), stones + 90);
    // Four claims succeeded but three popups came: the empty first stay shows none, the two paying
    // stays offer an advertisement, and the claim made with the advertisement offers no further
    // one.
    EXPECT_THAT(offers,
                ElementsAre(eAdRewardType::expedition_reward, eAdRewardType::expedition_reward, eAdRewardType::none));
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, AnAdvertisementPaysTheSameAsTheClaimUnderWhichItIsOffered) {
    for (int butler = 2; butler <= 12; ++butler) Give(eRewardMainType::ruzaz, butler);
    ClearStage(200);
    ASSERT_TRUE(Do(SendAutoStartExpeditionAll()));
    Pass(12h);
    // The variables of one declaration are initialised from left to right, so the plain claim is
    // sent before the advertisement's.
    auto claim = Do(SendRewardExpeditionAll(false, false)), again = Do(SendRewardExpeditionAll(true, false));
    ASSERT_TRUE(claim && again);
    // Guards the comparison below: without something from a box among the rewards, equal results
    // would say little about whether the draws are repeated or made afresh.
    EXPECT_FALSE(claim->rewardResult->addStackReward.stickerInfos.empty()) << "no box was among the draws";
    EXPECT_EQ(ToJson(again->rewardResult->addStackReward), ToJson(claim->rewardResult->addStackReward));
}

TEST_F(RewardCallsTest, AButlerIsInOnePlaceAtATime) {
    PutAreas();
    EXPECT_EQ(Do(SendStartExpedition(2, {1, 2})).Result(), eResult::not_clear_stage);
    ClearStage(5);
    ASSERT_TRUE(Do(SendStartExpedition(1, {1})));
    // In turn: the area is taken, butler 1 is away, one butler is named twice, the area for two
    // gets one, and butler 9 isn't owned.
    const std::tuple<int, std::vector<int>, eResult> refused[] = {
        {1, {2}, eResult::already_expedition_area},     {2, {1, 2}, eResult::already_expedition_ruzaz},
        {2, {2, 2}, eResult::already_expedition_ruzaz}, {2, {2}, eResult::invalid_expedition},
        {2, {2, 9}, eResult::not_have_ruzaz},
    };
    for (auto& [area, butlers, why] : refused) EXPECT_EQ(Do(SendStartExpedition(area, butlers)).Result(), why);

    ASSERT_TRUE(Do(SendAutoStartExpeditionAll()));
    EXPECT_THAT(FindHeld<ExpeditionInfo>(User(), 2)->ruzazInfos, ElementsAre(2, 3));
    // With both areas taken nothing can be started; the call then brings no list at all.
    EXPECT_FALSE(Do(SendAutoStartExpeditionAll())->expeditionInfos);

    auto stones = Have(ruzaz_stone);
    Pass(20min);
    ASSERT_TRUE(Do(SendRewardExpeditionAll(false, false)));
    ASSERT_TRUE(Do(SendRewardExpeditionAll(true, false)));
    EXPECT_FALSE(Do(SendRewardExpeditionAll(true, false)));
    // Twenty minutes are two periods: 20 stones from area 1, and 30 from area 2, where butler 2's
    // bonus of 50 per cent counts for the whole party. The advertisement doubles the sum.
    EXPECT_EQ(Have(ruzaz_stone), stones + 2 * (20 + 30));
    EXPECT_EQ(Do(SendReStartExpeditionAll())->expeditionInfos->size(), 2u);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, TheHoursAwayPayAtTheLoginForADayAtMostAndOnceMoreForAnAdvertisement) {
    TableMgr::Put<tc_stage>({{.TID = 3, .REWARD_GOLD = 7}});
    ClearStage(3);
    auto golds = Have(gold);
    EXPECT_EQ(Do(SendIdleReward(false)).Result(), eResult::not_have_reward);

    Pass(30h);
    SignIn("mina");
    auto& data = UserDataManager::I();
    // Of the 30 hours away, 24 count. Stage 3 pays its 7 gold for each minute, which makes 7 *
    // 1440 = 10080, booked by the login itself without a claim.
    EXPECT_EQ(data.idle_acc_second, 24 * 3600);
    EXPECT_EQ(data.idleRewardResult->addStackReward.resourceInfos.at(0)->GetValue(), 7 * 24 * 60);
    EXPECT_EQ(Have(gold), golds + 7 * 24 * 60);

    SignIn("mina");
    // A second login right away has no time to pay for, yet must not drop the advertisement's
    // repeat of the earlier reward.
    EXPECT_EQ(data.idle_acc_second, 0);
    ASSERT_TRUE(Do(SendIdleReward(false)));
    EXPECT_EQ(Do(SendIdleReward(false)).Result(), eResult::not_have_reward);
    EXPECT_EQ(Have(gold), golds + 2 * 7 * 24 * 60);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, TheWheelStopsAtWhatWasWonAndRestsBetweenSpins) {
    // The middle row alone has a last number above zero, and the test counts on that row being
    // drawn both times: index 1 counting from zero, and 2 * 8 stones.
    TableMgr::Put<tc_roulette>({{10, 1, int(gold), 5, 0}, {20, 1, int(title_stone), 8, 3}, {30, 1, int(gold), 5, 0}});
    int stopsAt = -1;
    // The handler reads the index from the user data, so the index has to be stored before the
    // event goes out. The starting -1 would show an event that never came.
    GlobalEvent::PlayRoulette.Add(scope, [&](auto&) { stopsAt = User().roulette_index; });
    ASSERT_TRUE(Do(SendRoulette(false)));
    EXPECT_EQ(stopsAt, 1);
    EXPECT_EQ(Do(SendRoulette(false)).Result(), eResult::wait_roulette_time);
    Pass(301s);
    ASSERT_TRUE(Do(SendRoulette(false)));
    EXPECT_EQ(Have(title_stone), 16);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, ABuffRunsAnHourLongerForEachAdvertisementButThatOfASubscriptionIsNotHad) {
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Do(SendActiveAdBuff(1, false)));
    // The second hour is added to the end of the first: 2 * 3600 seconds, with a minute's leeway
    // for the time the test itself takes.
    EXPECT_NEAR(FindHeld<AdBuffInfo>(User(), 1)->expire_date - TimeManager::I().GetUnixServerTime(), 7200, 60);
    EXPECT_EQ(Do(SendActiveAdBuff(100, false)).Result(), eResult::invalid_request);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RewardCallsTest, AHotTimeHoldsFromItsFirstHourUpToItsLast) {
    EXPECT_EQ(Do(SendGetTodayHottimeBuff())->buffInfos.size(), 1u);
    // The hour is handed in, so the clock stays put. Half past 12 and half past 21 lie inside,
    // half past 11 and half past 22 outside.
    for (auto [hour, bonus] : {std::pair(11, 0), {12, 50}, {21, 50}, {22, 0}})
        EXPECT_EQ(HotTimeBonus(DateTime(2025, 1, 5, hour, 30), eUserStatType::add_gold_percent_1), bonus) << hour;
    // Noon is within the hours, so the zero shows that the bonus goes to gold and not to
    // experience.
    EXPECT_EQ(HotTimeBonus(DateTime(2025, 1, 5, 12), eUserStatType::add_exp_percent_1), 0);
}

}  // namespace
