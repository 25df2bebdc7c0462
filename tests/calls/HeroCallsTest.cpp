// The growth of heroes and of the account, through the client and the server.
#include "game/net/HeroCalls.h"

#include "game/net/CollectionCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StatTables.h"
#include "tests/calls/GrowthFixture.h"

using namespace Network;
using enum eSubTypeResource;
using ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora, ePlayerType::quillo;

using HeroCallsTest = GrowthFixture;

// Costs takes the resource, the expected price and the call that should charge it. The reset is
// checked against the full price of the three levels.
TEST_F(HeroCallsTest, ACardRisesToItsTopAndAResetGivesEverythingBack) {
    auto price = Row<tc_player>(1000).Price(0);
    Costs(player_stone, price.Cost(0, 3), [] { return SendLevelUpPlayer(1000, 3); });
    EXPECT_EQ(Mine<PlayerInfo>(1000).lv, 3);
    Ok(SendResetLevelPlayer(1000));
    EXPECT_EQ(Mine<PlayerInfo>(1000).lv, 0);
    // This equality holds only if no stone was left before the reset, so it shows both that the
    // three levels took exactly their price and that all of it came back.
    EXPECT_EQ(Have(player_stone), price.Cost(0, 3));
    EXPECT_EQ(rewardsShown, 1);

    // The card is at level 0 again, so there is nothing to give back. A count of zero or below is
    // refused too, since a negative one would run the level and its price backwards.
    Refused(SendResetLevelPlayer(1000), eResult::invalid_request);
    Refused(SendLevelUpPlayer(1000, 0), eResult::invalid_request);
    Refused(SendLevelUpPlayer(1000, -5), eResult::invalid_request);
    Refused(SendLevelUpPlayer(1001, 1), eResult::not_have_player);

    // The request goes far past the top. The count has to be cut to the levels that are left, so
    // the charge is the price from 0 to Top and not a refusal or an overflow.
    Costs(player_stone, price.Cost(0, price.Top()), [] { return SendLevelUpPlayer(1000, INT_MAX); });
    EXPECT_EQ(Mine<PlayerInfo>(1000).lv, price.Top());
    Refused(SendLevelUpPlayer(1000, 1), eResult::max_level_player);
    // A card at its top can't be reset any more, and the answer is the same code as for one level
    // too many.
    Refused(SendResetLevelPlayer(1000), eResult::max_level_player);
}

TEST_F(HeroCallsTest, BreakLimitsTakeCopiesAndTheLastOfARareCardIsAnnounced) {
    for (int tid : {1000, 1005}) {
        // The table ends the loop: BreakLimitCopies gives an empty value once there is no further
        // step.
        for (int step = 0; auto copies = Row<tc_player>(tid).BreakLimitCopies(step); ++step) {
            // Checked before each step of both cards, so neither the steps of 1000, its last one
            // included, nor the earlier ones of 1005 may raise an alarm.
            EXPECT_TRUE(alarms.empty());
            // Exactly the needed copies are given, so the count has to be back at 0 afterwards.
            Give(eRewardMainType::player, tid, *copies);
            Ok(SendBreakLimitPlayer(tid));
            EXPECT_EQ(Mine<PlayerInfo>(tid).count, 0);
            // Only the first step tries again with no copies left. After the last step the refusal
            // would be max_breaklimit_player instead.
            if (step == 0) Refused(SendBreakLimitPlayer(tid), eResult::not_enough_player);
        }
        Refused(SendBreakLimitPlayer(tid), eResult::max_breaklimit_player);
    }
    EXPECT_THAT(alarms, testing::ElementsAre(std::pair(eAlarmType::breaklimit_player, 1005)));
}

TEST_F(HeroCallsTest, ThePartyGoesIntoThePresetThatWasChosenAndHoldsOnlyOwnCardsInTheirPlaces) {
    Give(eRewardMainType::player, 2001);
    // Three different reasons to refuse: 1001 isn't owned, 2001 is owned but stands in the first
    // place though it belongs in the second, and the last number names a ruzaz the player doesn't
    // have.
    Refused(SendEquipPlayer({1001, 2000, 3000, 4000, 1}), eResult::not_have_player);
    Refused(SendEquipPlayer({2001, 2000, 3000, 4000, 1}), eResult::invalid_request);
    Refused(SendEquipPlayer({1000, 2001, 3000, 4000, 2}), eResult::not_have_ruzaz);

    // SendEquipPlayer carries no preset number and writes into the active one, so the choice has
    // to come first. Preset 0 must keep its 2000.
    Ok(SendSetPlayerEquipPreset(2));
    EXPECT_EQ(User().userPlayerEquipInfo.activePresetID.Value(), 2);
    Ok(SendEquipPlayer({1000, 2001, 3000, 4000, 1}));
    EXPECT_EQ(Mine<PlayerEquipPreset>(2).equipInfo.dorvik, 2001);
    EXPECT_EQ(Mine<PlayerEquipPreset>(0).equipInfo.dorvik, 2000);
}

TEST_F(HeroCallsTest, TrainingIsPaidBandByBand) {
    auto bands = TableMgr::GetList<tc_stat_enchant>(pelmora);
    int levels = bands[0]->MAX_LV + 2;
    // Within a band each level costs the same INIT_COST. With a MAX_LV of 10 and costs of 5 and 8,
    // say, 12 levels would cost 10 * 5 + 2 * 8 = 66.
    Costs(gold, bands[0]->INIT_COST * bands[0]->MAX_LV + bands[1]->INIT_COST * 2,
          [=] { return SendEnchantPlayerStat(pelmora, levels); });
    EXPECT_EQ(Mine<PlayerEnchantInfo>(pelmora).lv, levels);
    EXPECT_EQ(Mine<PlayerEnchantInfo>(zoffle).lv, 0);
    Refused(SendEnchantPlayerStat(ePlayerType::ruzaz, 1), eResult::invalid_request);

    // The two settings get different values, so that one stored in the place of the other would
    // show.
    Ok(SendPlayerEnchantCountType(3));
    Ok(SendUserStatCountType(2));
    EXPECT_EQ(User().player_enchant_count_type, 3);
    EXPECT_EQ(User().user_stat_count_type, 2);
    Refused(SendPlayerEnchantCountType(4), eResult::invalid_request);
    Refused(SendUserStatCountType(-1), eResult::invalid_request);
}

TEST_F(HeroCallsTest, TheAccountRisesALevelAtATimeAsFarAsItsExperienceGoes) {
    // One point short of row 4: enough for the levels 2 and 3, after which the third call has to
    // fail. Each level brings one stat point, hence the 2 below.
    Set(user_exp, Row<tc_account_exp>(4).ACCUMULATED_EXP - 1);
    EXPECT_EQ(Ok(SendLevelUpUser()).user_lv, 2);
    EXPECT_EQ(Ok(SendLevelUpUser()).user_lv, 3);
    Refused(SendLevelUpUser(), eResult::not_enough_exp);
    EXPECT_EQ(Have(stat_point), 2);

    // The last row of the table is the top level. It is written straight into the account, without
    // the experience for it, so the refusal must name the level and not the missing experience.
    Change([](Caller& caller) { caller.user.user_lv = TableMgr::GetAllList<tc_account_exp>().back()->LEVEL; });
    Refused(SendLevelUpUser(), eResult::max_user_level);
}

TEST_F(HeroCallsTest, StatsOpenOneAnotherAndAResetReturnsThePoints) {
    auto& locked = Row<tc_stat_levelup>(7);
    Refused(SendResetUserStatLevel(), eResult::invalid_request);
    Refused(SendLevelUpUserStat(999, 1), eResult::invalid_data);
    // Raises the stat that row 7 depends on to one level below what it asks for.
    Costs(stat_point, locked.UNLOCK_LV - 1,
          [&] { return SendLevelUpUserStat(locked.UNLOCK_TID, locked.UNLOCK_LV - 1); });
    // Points are at hand, so the refusal that follows can only come from the lock. The same two
    // points then pay for the missing level and for stat 7 itself.
    Set(stat_point, 2);
    Refused(SendLevelUpUserStat(7, 1), eResult::need_unlock_lv);
    Ok(SendLevelUpUserStat(locked.UNLOCK_TID, 1));
    Ok(SendLevelUpUserStat(7, 1));

    Costs(diamond, tc_const::Value("user_stat_level_reset_cost"), SendResetUserStatLevel);
    EXPECT_TRUE(User().userStatInfos.empty());
    // All points come back: UNLOCK_LV - 1 from the first raise, one for the missing level and one
    // for stat 7, which makes UNLOCK_LV + 1.
    EXPECT_EQ(Have(stat_point), locked.UNLOCK_LV + 1);
}

TEST_F(HeroCallsTest, FitnessChargesFailedTriesAndTranscendsForTheNextStepsPrice) {
    Set(breaklimit_stone, 1'000'000);
    int failures = 0;
    for (auto hero : {zoffle, dorvik, pelmora, quillo}) {
        // Asked before each hero, with none, one, two and three of them finished: the next step
        // opens only when all four are at their top.
        Refused(SendUserBreakLimit(), eResult::need_unlock_lv);
        auto price = Row<tc_user_break_limit>(0, hero).Price();
        // A try can fail, so the loop counts tries apart from levels. The bound of 100 keeps bad
        // luck from running on for ever; the refusal after the loop then fails if the top wasn't
        // reached.
        for (int level = 0, tries = 0; level < price.Top() && tries < 100; ++tries) {
            BigInteger left = Have(breaklimit_stone) - price.Cost(level);
            // The conditional picks which counter goes up. The price was worked out before the
            // call from the level at that time, and it is due whether the try succeeds or not.
            ++(Ok(SendUserBreakLimitLevelUp(hero)).success ? level : failures);
            EXPECT_EQ(Have(breaklimit_stone), left);
        }
        Refused(SendUserBreakLimitLevelUp(hero), eResult::max_user_breaklimit_player_level);
    }
    // Without at least one failure the loop would not have shown that failed tries are charged.
    EXPECT_GT(failures, 0);
    Refused(SendUserBreakLimitLevelUp(ePlayerType::none), eResult::invalid_request);

    // The price stands in the row of the step that is entered, 1, and not in that of the step that
    // is left, 0. Entering it sets all four heroes back to level 0.
    Costs(breaklimit_stone, Row<tc_user_break_limit>(1, ePlayerType::none).INIT_COST, SendUserBreakLimit);
    auto& fitness = *User().userBreakLimitInfo.Value();
    EXPECT_EQ(fitness.user_break_limit, 1);
    EXPECT_EQ(fitness.player_infos.size(), 4);
    for (auto& hero : fitness.player_infos) EXPECT_EQ(hero->lv, 0);
}

TEST_F(HeroCallsTest, ALimitStatRisesOnALineThatIsNotFullYet) {
    Change([](Caller& caller) {
        for (int line : {0, 1, 2, 3}) HeldOrNew<LimitStatInfo>(caller.user, dorvik, line)->level = line == 2 ? 24 : 25;
    });
    auto reply =
        Costs(limit_stat_dorvik, Row<tc_limit_stat_levelup>(99).COST, [] { return SendLimitStatLevelUp(dorvik); });
    EXPECT_EQ(reply.limitStatInfo->index, 2);
    EXPECT_EQ(Mine<LimitStatInfo>(dorvik, 2).level, 25);
    Refused(SendLimitStatLevelUp(dorvik), eResult::max_user_stat_level);
    // A hero without any raised line pays by row 0, and from a resource of his own.
    Costs(limit_stat_quillo, Row<tc_limit_stat_levelup>(0).COST, [] { return SendLimitStatLevelUp(quillo); });
}

TEST_F(HeroCallsTest, IconAndFrameAreWornSideBySide) {
    Ok(SendEquipPlayerIcon(3));
    // One call serves both: the tid decides whether the icon or the frame changes, and the other
    // one stays on.
    Ok(SendEquipPlayerIcon(1001));
    Refused(SendEquipPlayerIcon(1003), eResult::invalid_request);
    EXPECT_EQ(User().viewInfo.viewPlayerIconTid, 3);
    EXPECT_EQ(User().viewInfo.viewPlayerIconFrameTid, 1001);
}

TEST_F(HeroCallsTest, ReportsAndWhatWasSeenAreKept) {
    // Sent but not awaited, so the second report starts while this one is under way. Both have to
    // succeed; neither may be dropped as a repeat.
    auto first = SendUserTotalPower("5");
    EXPECT_TRUE(Do(SendUserTotalPower("6")));
    EXPECT_TRUE(Do(first));
    // Thirty digits are more than a 64-bit number holds, which is why the power travels as text.
    EXPECT_TRUE(Do(SendUserTotalPower("123456789012345678901234567890")));
    for (auto wrong : {"-1", "many", ""}) EXPECT_EQ(Do(SendUserTotalPower(wrong)).Result(), eResult::invalid_request);
    server.WithAccount("mina", [](Account& account) {
        EXPECT_EQ(account.user->total_power.ToString(), "123456789012345678901234567890");
    });

    Edit<QuestInfo>(Const::MAIN_QUEST_GROUP_ID, [](auto& quest) { quest = {quest.group_id, 1}; });
    Ok(SendSysnopsis());
    Ok(SendReview());
    Ok(SendEndScenario(1));
    EXPECT_EQ(Mine<QuestInfo>(Const::MAIN_QUEST_GROUP_ID).currentValue, 1);
    // An earlier scenario is accepted but doesn't take the progress back: the value stays 1 at the
    // end.
    Ok(SendEndScenario(0));
    Refused(SendEndScenario(50), eResult::invalid_request);
    EXPECT_TRUE(User().synopsis && User().review);
    EXPECT_EQ(User().scenario, 1);
}
