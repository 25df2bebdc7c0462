// What the rows of the growth tables make of their numbers, against values worked out by hand.
#include <gmock/gmock.h>

#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"

using enum eUserStatType;

namespace {

// The tables belong to the whole process, so they are emptied after each test, lest its rows show
// up in the next.
struct GrowthRows : testing::Test {
    void TearDown() override { TableMgr::Clear(); }

    template <class Row>
    static void Put(std::string_view csv) {
        TableMgr::Put(FromCsv<Row>(csv));
    }
};

}  // namespace

TEST(LevelPrice, SumsItsStepsAcrossBandsAndEndsAtTheTop) {
    // The steps cost 10, 12, 14, then 100, 100.
    LevelPrice price(eSubTypeResource::gold, {{3, 10, 2}, {5, 100, 0}});
    // Level, number of steps, cost. Two steps from level 2 cross the bands: 14 + 100 = 114. Past
    // the top only the steps that are left cost anything, so ten steps from level 4 cost 100, and
    // a negative number costs nothing.
    const std::tuple<int, int, int> costs[] = {{0, 1, 10},   {1, 2, 26}, {2, 2, 114}, {0, 5, 236},
                                               {4, 10, 100}, {5, 1, 0},  {1, -3, 0},  {0, INT_MAX, 236}};
    for (auto [level, count, cost] : costs) EXPECT_EQ(price.Cost(level, count), cost) << level << " + " << count;

    // Level, amount owned, steps it pays for. The first four steps cost 10 + 12 + 14 + 100 = 136,
    // so 135 pays for three. From level 1 only four steps are left, however much is owned.
    const std::tuple<int, int, int> means[] = {{0, 9, 0},   {0, 10, 1},   {0, 135, 3},
                                               {0, 136, 4}, {1, 9999, 4}, {5, 9999, 0}};
    for (auto [level, owned, steps] : means) EXPECT_EQ(price.Affordable(level, owned), steps) << level << ", " << owned;
}

TEST_F(GrowthRows, GearAndPiecesArePricedByTheLevelReachedCardsAndButlersByTheLevelLeft) {
    Put<tc_equipment_enchant>(
        "SLOT_TYPE,TIER,GRADE,MAX_ENCHANT,NEED_COST_TYPE,NEED_BASE_COST,NEED_INCREMENT_COST\nnone,0,0,9,10,100,10");
    Put<tc_puzzle_piece_enchant>("TIER,NEED_COST_TYPE,NEED_BASE_COST,NEED_INCREMENT_COST\n0,0,100,10");
    Put<tc_ruzaz_enchant>("TIER,MAX_ENCHANT,NEED_COST_TYPE,NEED_BASE_COST,NEED_INCREMENT_COST\n0,9,11,100,10");
    tc_player card{.MAX_LEVEL = 10, .MAX_LEVEL_ADD = 5, .LEVELUP_COST_BASE = 100, .LEVELUP_COST_ADD = 10};
    tc_puzzle_piece piece{.MAX_ENCHANT = 10};

    // The step from level 2 to 3 is priced by the level reached for gear and pieces, 100 + 3 * 10
    // = 130, and by the level left for butlers and cards, 100 + 2 * 10 = 120.
    EXPECT_EQ(tc_equipment().Price().Cost(2), 130);
    EXPECT_EQ(piece.Price(0).Cost(2), 130);
    EXPECT_EQ(tc_ruzaz().Price().Cost(2), 120);
    EXPECT_EQ(card.Price(0).Cost(2), 120);
    // The card's top grows by MAX_LEVEL_ADD, 10 + 2 * 5 = 20; the piece's grows by its whole
    // MAX_ENCHANT, 10 + 2 * 10 = 30.
    EXPECT_EQ(card.Price(2).Top(), 20);
    EXPECT_EQ(piece.Price(2).Top(), 30);
}

TEST_F(GrowthRows, TheLastRowOfPiecesAndLimitStatsIsTheTopAndNoPrice) {
    // The last rows hold a 7 and an 8 which must not come out as prices, because no further step
    // follows them.
    Put<tc_puzzle_piece_breaklimit>("TIER,BREAKLIMIT,NEED_COST\n0,0,3\n0,1,7");
    Put<tc_limit_stat_levelup>("LEVEL,COST\n0,5\n1,8");
    EXPECT_EQ(tc_puzzle_piece().BreakLimitCopies(0), 3);
    EXPECT_FALSE(tc_puzzle_piece().BreakLimitCopies(1));
    EXPECT_EQ(tc_limit_stat_levelup::Cost(0), 5);
    EXPECT_FALSE(tc_limit_stat_levelup::Cost(1));
}

TEST_F(GrowthRows, StatsCountFromTheLevelThatUnlocksThem) {
    // Three slots: attack, an unused one of type 0 that must not show up, and hp, which opens at
    // the second break limit.
    tc_player card{.HAVE_STAT_TYPE = {1, 0, 6},
                   .HAVE_STAT_VALUE = {10, 1, 20},
                   .HAVE_STAT_ADD_LEVELUP = {1, 1, 2},
                   .HAVE_STAT_ADD_BREAKLIMIT = {100, 1, 200},
                   .UNLOCK_HAVE_STAT = {0, 0, 2}};
    // Value, levels and break limits add up: 10 + 3 * 1 + 1 * 100 = 113 for attack. With two break
    // limits it has 213, and hp joins with 20 + 3 * 2 + 2 * 200 = 426.
    EXPECT_EQ(card.OwnedStats(3, 1), (StatGains{{attack, 113}}));
    EXPECT_EQ(card.OwnedStats(3, 2), (StatGains{{attack, 213}, {hp, 426}}));

    // Level 10 is enough for the stat that unlocks at 10, but not for the one at 11.
    GearStats gear{.LEVEL_STAT_TYPE = {7, 8}, .LEVEL_STAT_VALUE = {1, 2}, .UNLOCK_LEVEL_STAT = {10, 11}};
    EXPECT_EQ(gear.OwnedStats(10), (StatGains{{defence, 1}}));

    tc_ruzaz butler{
        .STAT_TYPE = hp, .STAT_ADD_VALUE = 2, .BREAKLIMIT_STAT_TYPE = {7, 8}, .BREAKLIMIT_STAT_VALUE = {1, 2}};
    // The level gives 4 * 2 hp, and one break limit gives the first entry of the second list but
    // not yet the other.
    EXPECT_EQ(butler.OwnedStats(4, 1), (StatGains{{hp, 8}, {defence, 1}}));
}

TEST_F(GrowthRows, TrainingDropsFractionsAndFitnessCountsFinishedStepsInFull) {
    // The increment loses its fraction before it is multiplied: three levels past 10 give 3 * 2 =
    // 6, where 3 * 2.9 would give 8. Levels past MAX_LV add nothing, so 99 counts as 20 and gives
    // 10 * 2.
    tc_stat_enchant band{.STAT_TYPE = {1}, .INCREMENT = {2.9f}, .UNLOCK_LV = 10, .MAX_LV = 20};
    EXPECT_EQ(band.Stats(9), StatGains());
    EXPECT_EQ(band.Stats(13), (StatGains{{attack, 6}}));
    EXPECT_EQ(band.Stats(99), (StatGains{{attack, 20}}));

    tc_user_break_limit row{.BREAK_LIMIT = 2,
                            .PLAYER_TYPE = ePlayerType::quillo,
                            .STAT_TYPE = {0, 6},
                            .INCREMENT_VALUE = {9, 2},
                            .MAX_LV = 10};
    // Below the row's break limit it gives nothing; at it, the level counts, 3 * 2 = 6; beyond it,
    // the step is finished and all ten levels count, 10 * 2 = 20. The slot of type 0 is passed
    // over.
    EXPECT_EQ(row.Stats(1, 3), StatGains());
    EXPECT_EQ(row.Stats(2, 3), (StatGains{{hp, 6}}));
    EXPECT_EQ(row.Stats(3, 3), (StatGains{{hp, 20}}));
    // Without a player type the finished row gives its increment once, not once a level.
    row.PLAYER_TYPE = ePlayerType::none;
    EXPECT_EQ(row.Stats(3, 3), (StatGains{{hp, 2}}));
}
