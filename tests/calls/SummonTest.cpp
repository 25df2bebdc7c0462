// Summons, through client and server with the game's own tables.
#include "game/net/NetLinks.h"
#include "game/net/RewardCalls.h"
#include "game/net/SummonCalls.h"
#include "game/tables/BoxTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/SummonTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;

namespace {

// Tests act through Summon() and read what the client was told from shown, which the listener
// below fills. The reply to the call gives only a result code, so draws, effects and repeat counts
// can be checked in shown alone.
class SummonTest : public SignedInFixture {
protected:
    void SetUp() override {
        SignedInFixture::SetUp();
        TableMgr::Put<tc_unlock>({});
        // The listener writes into this fixture, so it must not outlive it. It is added under
        // mScope, which is declared after shown and is therefore destroyed before it.
        NetLinks::ShowSummonResult.Add(mScope, [this](const SummonResult& result) { shown = result; });
    }
    // Runs after each test, so a test whose own expectations all held still fails if it leaves any
    // difference behind.
    void TearDown() override { EXPECT_EQ(Differences(), ""); }

    void Set(eSubTypeResource type, int amount) {
        Change([=](Caller& caller) { caller.SetResource(type, amount); });
    }
    // The rate-up id comes last here but second in the message; 0 stands for no rate-up. A refused
    // summon shows up only in the returned code, so tests that read shown must look at this first.
    eResult Summon(eSummonType type, int count, bool ticket = false, bool ads = false, int rateUp = 0) {
        return Do(SendBuySummon(type, rateUp, count, ticket, ads)).Result();
    }
    // The tier of each draw; 0 if it is in none of the kind's boxes.
    std::vector<int> TiersDrawn(eSummonType type) {
        // Looks each draw up by main and sub type in the boxes of the level 15 row, whatever level
        // the summon was made at. A thing that lay in several boxes would count for the first tier
        // that holds it.
        std::vector<int> drawn;
        for (auto& draw : shown.draws) {
            auto isIt = [&](auto& row) {
                return row->REWARD_TYPE == draw->main_type && row->REWARD_SUB_TYPE == draw->sub_type;
            };
            auto tiers = Row<tc_summon>(type, 15).Tiers();
            auto tier = std::ranges::find_if(
                tiers, [&](auto& odds) { return Exists(TableMgr::GetList<tc_randombox>(odds.box), isIt); });
            drawn.push_back(tier == tiers.end() ? 0 : tier->tier);
        }
        return drawn;
    }
    // Reads the client's list, not the server's, so it lags until the client is told of a new
    // season. An event of this kind must be in the list, since the result is used unchecked.
    static int Running(eRateUpSummonEventType kind) {
        auto isIt = [&](auto& event) { return event->eventType == kind; };
        return Find(UserDataManager::I().rateupSummonEventInfos, isIt)->tid;
    }

    SummonResult shown;
    Scope mScope;
};

TEST_F(SummonTest, EachKindDrawsItsOwnThingsAtEveryLevel) {
    using enum eRewardMainType;
    const std::pair<eSummonType, eRewardMainType> kinds[] = {
        {eSummonType::weapon, equipment},
        {eSummonType::cherish, equipment},
        {eSummonType::zirev, zirev},
        {eSummonType::ruzaz, ruzaz},
        {eSummonType::ruzaz_equipment, ruzaz_equipment},
        {eSummonType::player, player},
    };
    Set(diamond, 1'000'000);
    for (int level : {1, 15}) {
        // All kinds are set before any is drawn, because a summon can raise a level by itself: 100
        // draws are enough to leave level 1.
        Change([&](Caller& caller) {
            for (auto [type, thing] : kinds) HeldOrNew<SummonInfo>(caller.user, type)->level = level;
        });
        for (auto [type, thing] : kinds) {
            ASSERT_EQ(Summon(type, 100), eResult::success);
            ASSERT_EQ(shown.draws.size(), 100);
            for (auto& draw : shown.draws) {
                EXPECT_EQ(draw->main_type, int(thing));
                // Weapons and cherish items share one main type, so only the last three digits of
                // the id tell them apart: above 100 it is a cherish item.
                if (thing == equipment) EXPECT_EQ(draw->sub_type % 1000 > 100, type == eSummonType::cherish);
            }
            auto tiers = TiersDrawn(type);
            // A 0 would mean that something was drawn which none of this kind's boxes holds.
            EXPECT_GT(std::ranges::min(tiers), 0);
            int highest = std::ranges::max(tiers);
            EXPECT_EQ(shown.fx, highest >= 5);
            if (level == 1) EXPECT_LT(highest, 5) << "rare things need a higher level";
            // Level 15 is the last: another 100 draws leave it where it is.
            if (level == 15) EXPECT_EQ(FindHeld<SummonInfo>(User(), type)->level, 15);
        }
    }
    // Three kinds cost 30 a draw and three cost 50. A hundred of each is 24,000, and both rounds
    // take 48,000, which leaves 952,000.
    EXPECT_EQ(Have(diamond), 1'000'000 - 2 * 100 * (3 * 30 + 3 * 50));
}

TEST_F(SummonTest, ButlersBringStonesByTheirTier) {
    Set(diamond, 10'000);
    auto stones = Have(ruzaz_stone);
    ASSERT_EQ(Summon(eSummonType::ruzaz, 100), eResult::success);
    // Tiers 1 to 6 bring 1, 2, 5, 10, 30 and 100 stones, so draws of tiers 1, 1 and 3 add 7. A
    // draw without a tier makes the index wrap to a huge number, and at() then throws instead of
    // reading past the array.
    for (int tier : TiersDrawn(eSummonType::ruzaz)) stones += std::array{1, 2, 5, 10, 30, 100}.at(size_t(tier - 1));
    EXPECT_EQ(Have(ruzaz_stone), stones);
}

TEST_F(SummonTest, DiamondsTicketsOrAnAdvertisementPay) {
    Set(diamond, 899);
    Set(ticket_summon_weapon, 20);
    // The rows build on each other, so their order matters. Ten draws cost 300 diamonds: 899 falls
    // to 599, then to 299, which no longer pays. Tickets go from 20 to 10 to 0. Two advertisements
    // are let through in a day and the third is refused. The last number is the count offered for
    // a repeat, which is 10 only while the same means could pay once more.
    const std::tuple<bool, bool, eResult, int> summons[] = {
        {false, false, eResult::success, 10},
        {false, false, eResult::success, 0},
        {false, false, eResult::not_enough_diamond, 0},
        {true, false, eResult::success, 10},
        {false, true, eResult::success, 0},
        {true, false, eResult::success, 0},
        {true, false, eResult::not_enough_resource, 0},
        {false, true, eResult::success, 0},
        {false, true, eResult::max_daily_ad_reward, 0},
    };
    for (auto [ticket, ads, result, repeatCount] : summons) {
        // Cleared each time, or a refused summon would seem to offer the repeat of the one before.
        shown = {};
        EXPECT_EQ(Summon(eSummonType::weapon, 10, ticket, ads), result);
        EXPECT_EQ(shown.repeatCount, repeatCount);
    }
    EXPECT_EQ(Have(diamond), 299);
    for (int count : {0, -10, 7, 1000}) EXPECT_EQ(Summon(eSummonType::weapon, count), eResult::invalid_request);
    EXPECT_EQ(Summon(eSummonType::player, 100, false, true), eResult::invalid_request);
    EXPECT_EQ(Summon(eSummonType(8), 1), eResult::invalid_data);
}

TEST_F(SummonTest, NewHeroesAreToldAsOftenAsTheyWereDrawn) {
    Set(diamond, 10'000);
    ASSERT_EQ(Summon(eSummonType::player, 100), eResult::success);
    std::vector<int> expected;
    for (auto& draw : shown.draws) {
        // Ids that end in 000, such as 1000 and 2000, belong to heroes held from the start and are
        // never new. An id such as 1001 is listed at each draw, in drawing order.
        if (draw->sub_type % 1000) expected.push_back(draw->sub_type);
    }
    // Makes sure that at least one new hero came twice; without that, a list free of duplicates
    // would pass as well.
    EXPECT_GT(expected.size(), std::set(expected.begin(), expected.end()).size());
    EXPECT_EQ(shown.firstPlayer, expected);
}

TEST_F(SummonTest, LevelsRiseWithinASummonPayOneByOneAndOpenAnOffer) {
    auto claim = [&] { return Do(SendRewardSummon(eSummonType::weapon)).Result(); };
    EXPECT_EQ(claim(), eResult::not_have_reward);
    Set(ticket_summon_weapon, 300);
    for (int i = 0; i < 3; ++i) Summon(eSummonType::weapon, 100, true);
    auto summons = FindHeld<SummonInfo>(User(), eSummonType::weapon);
    EXPECT_EQ(summons->level, 3);
    // Level 1 asks for 50 summons and level 2 for the COUNT of its row. What is left over counts
    // towards level 3, even when the level rose in the middle of a summon.
    EXPECT_EQ(summons->count, 300 - 50 - Row<tc_summon>(eSummonType::weapon, 2).COUNT);
    EXPECT_TRUE(FindHeld<BillingView>(User(), std::string("offer_weapon_summons")));

    // The 300 tickets are spent by now. The first claim pays 10 and the second 15, which makes 25:
    // one reward for each of the two levels gained, then nothing.
    for (int tickets : {10, 25}) {
        EXPECT_EQ(claim(), eResult::success);
        EXPECT_EQ(Have(ticket_summon_weapon), tickets);
    }
    EXPECT_EQ(claim(), eResult::not_have_reward);
}

TEST_F(SummonTest, TheTutorialGivesAHeroAndAButlerOnce) {
    BigInteger before = Have(diamond);
    // Asking for a weapon still brings a hero: the tutorial chooses by its own progress, and shown
    // tells the kind that was really drawn.
    ASSERT_TRUE(Do(SendTutorialBuySummon(eSummonType::weapon)));
    EXPECT_EQ(shown.type, eSummonType::player);
    EXPECT_THAT(shown.firstPlayer, testing::ElementsAre(1001));
    ASSERT_TRUE(Do(SendTutorialBuySummon(eSummonType::ruzaz)));
    EXPECT_TRUE(FindHeld<RuzazInfo>(User(), 2));
    EXPECT_FALSE(Do(SendTutorialBuySummon(eSummonType::ruzaz)));
    EXPECT_EQ(Have(diamond), before);
}

TEST_F(SummonTest, RateUpsEarnPointsForTheirSeason) {
    int hero = Running(eRateUpSummonEventType::player);
    auto summon = [&](int tid) { return Summon(eSummonType::limit_player, 100, false, false, tid); };
    Set(diamond, 20'000);
    EXPECT_EQ(summon(0), eResult::invalid_limit_summon_tid);
    EXPECT_EQ(Summon(eSummonType::limit_ruzaz, 100, false, false, hero), eResult::invalid_limit_summon_tid);
    // Four heroes' seasons follow each other, and this is the next id: 1 gives 2, and 4 goes round
    // to 1. That one exists but has not begun, hence another error than for an id of the wrong
    // kind.
    EXPECT_EQ(summon(hero % 4 + 1), eResult::not_open_limit_summon);
    EXPECT_EQ(Do(SendRewardRateUpSummon(hero)).Result(), eResult::not_have_reward);

    ASSERT_EQ(summon(hero), eResult::success);
    EXPECT_EQ(FindHeld<SummonInfo>(User(), eSummonType::player)->level, 2) << "it shares the heroes' level";
    ASSERT_TRUE(Do(SendRewardRateUpSummon(hero)));
    // One claim takes everything that 100 points have reached, so a second one right after it
    // finds nothing.
    EXPECT_EQ(FindHeld<RateUpSummonEventRewardInfo>(User(), hero)->reward_step, 3);
    EXPECT_EQ(Have(diamond), 20'000 - 10'000 + 1000);
    EXPECT_EQ(Do(SendRewardRateUpSummon(hero)).Result(), eResult::not_have_reward);

    // Enough for two summons of 100 at 100 diamonds a draw: one now, whose points stay unclaimed,
    // and one when the season comes round again.
    Set(diamond, 20'000);
    ASSERT_EQ(summon(hero), eResult::success);
    Pass(14 * 24h);
    EXPECT_EQ(summon(hero), eResult::not_open_limit_summon);
    ASSERT_TRUE(Do(SendEventCheckTimer(eTimerType::minute_5)));
    EXPECT_EQ(Running(eRateUpSummonEventType::player), hero % 4 + 1) << "the timer has brought the next heroes";
    SignIn("mina");
    EXPECT_TRUE(User().haveMail);
    EXPECT_THAT(MailTitles(), testing::Contains("포인트 보상")) << "for what was earned, but not claimed";
    // With the 14 days above this makes 56, a full round of four seasons, so the same hero is
    // running again.
    Pass(3 * 14 * 24h);
    EXPECT_EQ(FindHeld<RateUpSummonEventRewardInfo>(User(), hero)->reward_point, 0);
    ASSERT_EQ(summon(hero), eResult::success);
    EXPECT_EQ(FindHeld<RateUpSummonEventRewardInfo>(User(), hero)->reward_point, 100) << "its next turn starts anew";
    SignIn("mina");
}

TEST_F(SummonTest, ARateUpReplacesTheHighestBox) {
    // Boxes 66 and 77 differ from the level's own 6 and 7, so the result shows which of them was
    // replaced.
    tc_rate_up_summon event{.SUMMON_RANDOM_BOX_TIER_6 = 66, .SUMMON_RANDOM_BOX_TIER_7 = 77};
    tc_summon level{.TYPE = eSummonType::limit_ruzaz,
                    .TIER_1 = 900,
                    .TIER_6 = 99,
                    .TIER_7 = 1,
                    .TIER_1_BOX = 1,
                    .TIER_6_BOX = 6,
                    .TIER_7_BOX = 7};
    using testing::FieldsAre, testing::FloatEq;
    // Each entry holds tier, weight, percentage and box. The weights add up to 1000, so 99 becomes
    // 9.9 percent, and tiers without weight are left out. For this kind tier 6 takes the event's
    // box and tier 7 keeps its own; for heroes, below, it is tier 7 that changes.
    EXPECT_THAT(level.Tiers(&event),
                testing::ElementsAre(FieldsAre(1, 900, FloatEq(90), 1), FieldsAre(6, 99, FloatEq(9.9f), 66),
                                     FieldsAre(7, 1, FloatEq(0.1f), 7)));
    level.TYPE = eSummonType::limit_player;
    EXPECT_EQ(level.Tiers(&event).back().box, 77);
}

TEST_F(SummonTest, OnlyHeroesAtTheirLastLimitGiveCardsAway) {
    Change([](Caller& caller) { FindHeld<PlayerInfo>(caller.user, 2000)->count = 100; });
    EXPECT_EQ(Do(SendChangePlayerCard()).Result(), eResult::not_enough_player);
    // Raises the hero until the table has no row for a further limit. Of the 25 copies, 20 then
    // become two cards at ten each, and 5 remain.
    Change([](Caller& caller) {
        auto hero = FindHeld<PlayerInfo>(caller.user, 1000);
        while (TableMgr::Get<tc_player_breaklimit>(1, hero->breaklimit + 1)) ++hero->breaklimit;
        hero->count = 25;
    });
    ASSERT_TRUE(Do(SendChangePlayerCard()));
    EXPECT_EQ(Have(ticket_summon_limit_player), 2);
    EXPECT_EQ(FindHeld<PlayerInfo>(User(), 1000)->count, 5);
    // The 100 copies of the hero below its last limit stay untouched, although another hero's were
    // exchanged in the same call.
    EXPECT_EQ(FindHeld<PlayerInfo>(User(), 2000)->count, 100);
}

}  // namespace
