/*
 * Tests fights, dungeons, sweeps, promotions and the calls around them with a signed-in player,
 * including replies that are lost, broken or overtaken. SetUp replaces the tables with small round
 * ones and records the screens the client asks for in mShown, in their order. A test sets progress
 * with Reach or Change, sends with Do or Report, and compares results, resources and records.
 * Answer spoils what the client receives while the server's work stands, so those tests show how
 * the client finds its way back to the server's state.
 */
#include "game/net/StageCalls.h"

#include "game/core/app/GlobalEvent.h"
#include "game/net/NetLinks.h"
#include "game/tables/AdTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/StageTables.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using enum eContentType;
using enum eSubTypeResource;
using testing::ElementsAre;

// Its tables hold round numbers, so that tuning the game doesn't touch what is expected here.
class StageCallsTest : public SignedInFixture {
protected:
    void SetUp() override {
        // The base comes first, as the tables and handlers are put on top of what it sets up.
        SignedInFixture::SetUp();
        TableMgr::Put<tc_stage>({Stage(1), Stage(2), Stage(3)});
        TableMgr::Put<tc_player_icon>({});
        // Stage 1 pays 100, stages 2 and 3 pay 200.
        TableMgr::Put<tc_stage_daily_rank_reward>({{1, 1, 100}, {2, 3, 200}});
        // One advertisement a day for either purpose, so a second one meets the limit.
        TableMgr::Put<tc_ad_reward>({{eAdRewardType::daily_stage, 1}, {eAdRewardType::sweep_raziz, 1}});
        PutLevels(&tc_raziz_bank_stage::LEVEL);
        PutLevels(&tc_puzzle_stage::LEVEL);
        PutLevels(&tc_game_center_stage::TID);
        // The row type is named here because deduction from a pointer to a member yields the class
        // that declares the member, which needn't be the table's own row.
        PutLevels<tc_zazoda_express_stage>(&tc_zazoda_express_stage::LEVEL);
        NetLinks::ShowContentResult.Add(mScope, [this](auto& result) { Shown("result", int(result.type)); });
        NetLinks::ShowPromotion.Add(mScope, [this](int tier) { Shown("promotion", tier); });
        GlobalEvent::ChangeContent.Add(mScope, [this](eContentType, int tid, bool, bool) { Shown("stage", tid); });
    }

    // A won fight has two waves and pays 2 * 50 gold and 2 * 10 experience. The diamond comes once
    // a fight, and the first clear adds 30.
    static tc_stage Stage(int tid) {
        return {.TID = tid,
                .WAVE = {5, 5},
                .REWARD_GOLD = 50,
                .REWARD_EXP = 10,
                .REWARD_STONE = 1,
                .REWARD_DIA = 1,
                .FIRST_CLEAR = 30};
    }

    // Three levels, of which each pays a thousand of mileage more than the one before; a race takes as much damage.
    template <class Row>
    static void PutLevels(int Row::*key) {
        // The key is a pointer to the field that numbers the rows, LEVEL or TID, so one function
        // serves tables that name it differently. Level 2 pays 2000, for example.
        std::vector<Row> rows(3);
        for (int level = 0; auto& row : rows) {
            row.*key = ++level;
            row.REWARD_MAIN_TYPE = {int(eRewardMainType::resource)};
            row.REWARD_SUB_TYPE = {int(mileage)};
            row.REWARD_VALUE = {level * 1000};
            // The check is made at compile time, so tables without a VALUE field skip the line and
            // still build.
            if constexpr (requires { row.VALUE; }) row.VALUE = level * 1000;
        }
        TableMgr::Put(rows);
    }

    // Reports a won run. The value is the level or floor reached, but for the race it is the
    // score.
    Sent<RewardContentRes> Report(eContentType type, const BigInteger& value) {
        return Do(SendRewardContent(type, true, 0, value, 0, 0));
    }
    // Returns a copy of the client's record, and a fresh one at level 0 if there has been none.
    ContentInfo Record(eContentType type) { return *HeldOrNew<ContentInfo>(User(), type); }
    void Reach(int stage) {
        Change([=](Caller& caller) { caller.user.userStageInfo.clear_stage_id = stage; });
    }
    void Shown(std::string_view what, int number) { mShown.push_back(fmt::format("{} {}", what, number)); }

    // The server does the call, but the client gets this.
    void Answer(const std::string& path, const std::string& body, int times = 1) {
        // The counter is shared through a pointer because the handler may be copied and its
        // captures are constant; all copies count down together. Once it is used up, replies pass
        // unchanged.
        server.Spoil(path, [body, left = std::make_shared<int>(times)](auto& reply) {
            if ((*left)-- > 0) reply.body = body;
        });
    }

    std::vector<std::string> mShown;
    Scope mScope;
};

TEST_F(StageCallsTest, ClearsStagesOneAfterTheOther) {
    BigInteger diamonds = Have(diamond), coins = Have(gold);
    // Stage 2 is closed until stage 1 is cleared.
    EXPECT_EQ(Do(SendRewardBasicStage(2, true)).Result(), eResult::cant_clear_stage);
    EXPECT_EQ(Do(SendRewardBasicStage(1, true))->clear_stage, 1);
    // One diamond for the fight and 30 for the first clear; the repeat below adds just the one.
    EXPECT_EQ(Have(diamond), diamonds + 31);
    EXPECT_EQ(Do(SendRewardBasicStage(1, true))->clear_stage, 0) << "it is no first clear";
    EXPECT_EQ(Have(diamond), diamonds + 32);
    EXPECT_EQ(Have(gold), coins + 200);

    EXPECT_EQ(Do(SendEnterBasicStage(2))->stage, 2);
    EXPECT_EQ(User().userStageInfo.cur_stage_id, 2);
    // Entering moves the current stage and leaves the progress alone.
    EXPECT_EQ(User().userStageInfo.clear_stage_id, 1);
    EXPECT_EQ(Differences(), "");
}

TEST_F(StageCallsTest, WhereThePlayerHasChosenToGoCountsMoreThanWhereTheFightLeads) {
    Reach(3);
    for (bool isChosenFirst : {true, false}) {
        // Both requests are under way together. A chosen stage 3 holds against the fight's later
        // request for 2, while a chosen 2 replaces the fight's earlier request for 3; in either
        // case the second call reports where the player ended up.
        auto first = SendEnterBasicStage(3, isChosenFirst), second = SendEnterBasicStage(2, !isChosenFirst);
        Await(second);
        EXPECT_EQ(second->stage, isChosenFirst ? 3 : 2);
        EXPECT_EQ(User().userStageInfo.cur_stage_id, second->stage);
        // Back to stage 1, so the next round can't pass with what this one left behind.
        Do(SendEnterBasicStage(1));
    }
}

TEST_F(StageCallsTest, StatsSubscriptionsAndRunningBuffsRaiseTheGold) {
    // The second buff is large so that counting it in spite of its past end would be plain to see.
    TableMgr::Put<tc_ad_buff>(
        {{1, eUserStatType::add_gold_percent_1, 50}, {2, eUserStatType::add_gold_percent_1, 1000}});
    Change([](Caller& caller) {
        HeldOrNew<UserStatInfo>(caller.user, 5)->lv = 7;  // a per cent of gold each
        HeldOrNew<AdBuffInfo>(caller.user, 1)->expire_date = caller.realm.Now() + 600;
        HeldOrNew<AdBuffInfo>(caller.user, 2)->expire_date = caller.realm.Now() - 1;
        // Ten per cent each.
        caller.user.billingInfo.subscriptionInfos = {
            std::make_shared<SubscriptionInfo>("subscription_1", caller.realm.Now() + 600),
            std::make_shared<SubscriptionInfo>("subscription_2", caller.realm.Now() - 1)};
    });
    BigInteger coins = Have(gold), experience = Have(user_exp);
    ASSERT_TRUE(Do(SendRewardBasicStage(1, true)));
    // The per cents are added up before they apply: 7 + 50 + 10 on 100 gold give 167. Multiplied
    // one after another they would give about 176. Experience stays at its plain 20.
    EXPECT_EQ(Have(gold), coins + 167);
    EXPECT_EQ(Have(user_exp), experience + 20);
}

TEST_F(StageCallsTest, EnteringAStageNeverGivesUp) {
    Reach(1);
    EXPECT_EQ(Do(SendEnterBasicStage(3))->stage, 1) << "one that isn't open leads to the current one";

    // The next two replies are failures, and the call must still succeed by asking again. These
    // two and the one that gets through are three of the five requests counted.
    Answer(BasicStageEnterReq::path, R"({"result":-3})", 2);
    EXPECT_TRUE(Do(SendEnterBasicStage(1)));
    EXPECT_EQ(server.Count(BasicStageEnterReq::path), 5);

    // One reply can't be parsed; the other claims success but names a stage without a row. Neither
    // may be followed.
    for (auto* unusable : {"{broken", R"({"result":0,"stage":2147483647})"}) {
        Answer(BasicStageEnterReq::path, unusable);
        EXPECT_EQ(Do(SendEnterBasicStage(2))->stage, 2) << "a lost reply doesn't change the wish";
    }
    EXPECT_EQ(Differences(), "");
}

TEST_F(StageCallsTest, TheDailyRewardIsFreeOnceAndThenCostsAnAdvertisement) {
    EXPECT_EQ(Do(SendBasicStageDailyRankReward(false, false)).Result(), eResult::not_clear_stage);
    Reach(2);
    BigInteger diamonds = Have(diamond);
    EXPECT_TRUE(Do(SendBasicStageDailyRankReward(false, false)));
    EXPECT_FALSE(Do(SendBasicStageDailyRankReward(false, false)));
    EXPECT_TRUE(Do(SendBasicStageDailyRankReward(true, false)));
    EXPECT_EQ(Do(SendBasicStageDailyRankReward(true, false)).Result(), eResult::max_daily_ad_reward);
    // Stage 2 pays 200, once free and once for the advertisement.
    EXPECT_EQ(Have(diamond), diamonds + 400);

    Pass(24h);
    // The client's flag has to fall with the new day, before any claim is sent.
    EXPECT_FALSE(User().userStageInfo.daily_stage_reward_flag);
    EXPECT_TRUE(Do(SendBasicStageDailyRankReward(false, false)));
    EXPECT_EQ(Differences(), "");
}

TEST_F(StageCallsTest, ARunCostsATicketAndRaisesTheRecord) {
    EXPECT_EQ(Do(SendEnterContent(RazizBankStage))->contentInfo->level, 0);
    // This content opens one level at a time, so level 2 is refused while level 1 isn't cleared.
    EXPECT_EQ(Report(RazizBankStage, 2).Result(), eResult::not_clear_content);
    // Uses up the three tickets and pays 1000 + 2000 + 1000. Repeating level 1 pays again but
    // doesn't lower the record.
    for (int level : {1, 2, 1}) EXPECT_TRUE(Report(RazizBankStage, level));
    EXPECT_EQ(Report(RazizBankStage, 3).Result(), eResult::not_enough_ticket);
    EXPECT_EQ(Record(RazizBankStage).level, 2);
    EXPECT_EQ(Have(mileage), 4000);
    // The number is that of the content's type, not the level. The refused reports show no screen.
    EXPECT_THAT(mShown, ElementsAre("result 1", "result 1", "result 1"));

    EXPECT_TRUE(Report(PuzzleStage, 3)) << "one run climbs several levels";
    // Just the level reached pays, 3000, and not the ones skipped on the way.
    EXPECT_EQ(Have(mileage), 7000);
    // Zero, a negative, one past the last level, and a number far too large for an int; the last
    // must be refused and not cut down to a valid level.
    for (BigInteger value : {BigInteger(0), BigInteger(-1), BigInteger(4), BigInteger(1e30)}) {
        EXPECT_FALSE(Report(PuzzleStage, value)) << value;
    }
    EXPECT_EQ(Report(PvpStage, 1).Result(), eResult::invalid_current_stage_type);
    EXPECT_EQ(Differences(), "");

    Give(ticket_content_type2, 10);
    Pass(24h);
    EXPECT_EQ(Have(ticket_content_type1), 3);
    EXPECT_EQ(Have(ticket_content_type2), 13) << "a new day takes none away";
}

TEST_F(StageCallsTest, EachHeroHasALimitDungeonOfHisOwn) {
    ASSERT_TRUE(Report(LimitDungeonPelmora, 1));
    EXPECT_GT(Have(limit_stat_pelmora), 0);
    // Level 1 of the other hero doesn't open level 2 here, so the records are kept apart.
    EXPECT_EQ(Report(LimitDungeonQuillo, 2).Result(), eResult::not_clear_content);
}

TEST_F(StageCallsTest, ARacePaysForItsLevelWhileThereAreTickets) {
    // One point short of level 1: the report is accepted, but there is nothing to pay.
    EXPECT_TRUE(Report(ZazodaExpressStage, 999));
    EXPECT_EQ(Have(ticket_content_type3), 3) << "a run that wins nothing costs nothing";
    // The scores reach levels 2, 1 and 1, which pays 2000 + 1000 + 1000 and uses the three
    // tickets. 1999 is rounded down to level 1.
    for (int score : {2000, 1999, 1000}) EXPECT_TRUE(Report(ZazodaExpressStage, score));
    EXPECT_EQ(Record(ZazodaExpressStage).GetValue(), 2000);
    // Without a ticket the run pays nothing but still raises the record, and a score beyond the
    // table ends at the last level.
    EXPECT_TRUE(Report(ZazodaExpressStage, BigInteger(1e30)));
    EXPECT_EQ(Have(mileage), 4000);
    EXPECT_EQ(Record(ZazodaExpressStage).level, 3);
    EXPECT_EQ(Differences(), "");
}

TEST_F(StageCallsTest, SweepsTheBestLevel) {
    EXPECT_EQ(Do(SendSweepContent(RazizBankStage, 1, false, false)).Result(), eResult::not_clear_content);
    Change([](Caller& caller) { HeldOrNew<ContentInfo>(caller.user, RazizBankStage)->level = 2; });
    // There are three tickets, so four sweeps are one too many.
    for (int count : {0, -1, 4}) EXPECT_FALSE(Do(SendSweepContent(RazizBankStage, count, false, false))) << count;
    EXPECT_TRUE(Do(SendSweepContent(RazizBankStage, 3, false, false)));
    // An advertisement sweeps once at a time and needs no ticket, as none is left by now. It
    // brings the total to 4 * 2000.
    EXPECT_FALSE(Do(SendSweepContent(RazizBankStage, 2, true, false)));
    EXPECT_TRUE(Do(SendSweepContent(RazizBankStage, 1, true, false)));
    EXPECT_EQ(Do(SendSweepContent(RazizBankStage, 1, true, false)).Result(), eResult::max_daily_ad_reward);
    EXPECT_EQ(Have(mileage), 8000);
    EXPECT_EQ(Differences(), "");
}

TEST_F(StageCallsTest, TheGameCenterPaysAFloorOnceAndTheBestOneWeekly) {
    EXPECT_TRUE(Report(GameCenterStage, 1));
    // A cleared floor can't be taken again, neither by a run nor by a sweep.
    EXPECT_EQ(Report(GameCenterStage, 1).Result(), eResult::invalid_demolition_stage_tid);
    EXPECT_TRUE(Report(GameCenterStage, 2));
    EXPECT_FALSE(Do(SendSweepContent(GameCenterStage, 1, false, false)));
    EXPECT_EQ(Do(SendWeeklyRewardGameCenter()).Result(), eResult::not_have_gamecenter_reward);

    // Moves into the next week, when the best floor of the last one becomes claimable. It pays
    // 2000 on top of the 1000 and 2000 from the runs.
    Pass(6 * 24h);
    EXPECT_EQ(User().userStageInfo.weekly_gamecenter_stage, 2);
    EXPECT_TRUE(Do(SendWeeklyRewardGameCenter()));
    Pass(24h);
    EXPECT_EQ(Do(SendWeeklyRewardGameCenter()).Result(), eResult::already_receive_gamecenter_reward);
    EXPECT_EQ(Have(mileage), 5000);
    EXPECT_EQ(Differences(), "");
}

TEST_F(StageCallsTest, ALostResultBringsTheRecordAndTheWayBack) {
    Answer(RewardContentReq::path, "{broken");
    // The refresh fails once as well, so the client loses both its result and its first chance to
    // learn of it.
    Answer(RefreshContentInfosReq::path, R"({"result":-3})");
    EXPECT_EQ(Report(RazizBankStage, 1).GetOutcome(), Outcome::NoReply);
    // Gives the client time to ask again before the record is read. The server had counted the
    // run, so level 1 must arrive, and the player is led back to the stage without a result
    // screen.
    Steps(60);
    Settle();
    EXPECT_EQ(Record(RazizBankStage).level, 1);
    EXPECT_THAT(mShown, ElementsAre("stage 1"));
}

TEST_F(StageCallsTest, PromotesTierByTier) {
    TableMgr::Put<tc_promotion>({{.TIER = 1, .UNLOCK = 2, .TITLE = 1}, {.TIER = 2, .UNLOCK = 2, .TITLE = 2}});
    EXPECT_EQ(Do(SendClearPromotion(1)).Result(), eResult::not_clear_stage);
    Reach(2);
    // Tier 2 has its stage cleared too, so it is refused for the missing tier 1.
    EXPECT_FALSE(Do(SendClearPromotion(2)));
    EXPECT_TRUE(Do(SendClearPromotion(1)));
    EXPECT_TRUE(FindHeld<TitleInfo>(User(), 1));

    // The replies are lost: of one that the server refused, and of one that it took.
    Answer(ClearPromotionReq::path, "{broken", 2);
    // Tier 1 is already held, so the server refuses it, while tier 2 is granted. The client sees
    // two failures and has to find out which is which, and Settle lets it do so before the next
    // call.
    for (int tier : {1, 2}) {
        EXPECT_FALSE(Do(SendClearPromotion(tier)));
        Settle();
    }
    // The first entry is from the undisturbed promotion. The lost refusal leads back to the stage,
    // and the lost success still shows its promotion.
    EXPECT_THAT(mShown, ElementsAre("promotion 1", "stage 1", "promotion 2"));
    EXPECT_EQ(Differences(), "");
}

TEST_F(StageCallsTest, RemembersThatAContentHasPresentedItself) {
    // There is no content with this number, so nothing is remembered for it.
    EXPECT_FALSE(Do(SendOpenContent(9999)));
    EXPECT_TRUE(Do(SendOpenContent(int(eLimitContentsType::puzzle))));
    EXPECT_TRUE(FindHeld<OpenContentInfo>(User(), int(eLimitContentsType::puzzle))->play);
    EXPECT_EQ(Differences(), "");
}
