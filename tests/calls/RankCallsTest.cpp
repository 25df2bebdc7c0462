/*
 * Plays through the rankings with several players on one server: the weekly arena, the season's
 * boss, the two events that open at a step of the main quest, and the generated neighbours. A test
 * brings an account into the needed state, sends the player's calls and moves the time over the
 * end of a round or event, where rewards and resets fall due. Much depends on order, since a rank
 * is paid only after its week has ended, and then once. The amounts add up within a test, so a new
 * call in the middle shifts the totals checked after it.
 */
#include "game/net/RankCalls.h"

#include "game/core/app/TimeManager.h"
#include "game/net/ArenaCalls.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/QuestCalls.h"
#include "game/net/StageCalls.h"
#include "game/tables/ArenaTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/social/Neighbours.h"
#include "server/social/Standings.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;
using testing::Contains;

class RankCallsTest : public SignedInFixture {
protected:
    // Another player, with a score in this week's arena.
    int64_t AddRival(const std::string& id, double score = 0) {
        int64_t uid = 0;
        server.With([&](Realm& realm) {
            auto& account = realm.CreateAccount(id);
            realm.StartSession(account);
            uid = account.Uid();
            // Enter gives the rival his entry for the current week, without which he could not be
            // found as an opponent.
            realm.Owned<ArenaResults>().Get(uid).Enter(ThisWeek(realm)).points = score;
        });
        return uid;
    }
    // Changes only the step. What opens at it, such as the events, has to follow from that.
    void ReachMainStep(int step) {
        Change([&](Caller& caller) { FindHeld<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID)->step = step; });
    }
    // An ASSERT in a helper ends the helper and not the test, so after a failed fight the later
    // checks still run and may fail as well.
    void FightSeasonBoss(int score) {
        ASSERT_TRUE(Do(SendEnterSeasonRankStage(false, false)));
        ASSERT_TRUE(Do(SendLeaveSeasonRankStage(score, 0)));
    }

    Scope mScope;
};

// ---- The arena ----

TEST_F(RankCallsTest, AnArenaFightCostsItsEntryAndCountsOnce) {
    // Nobody else has an entry in the arena yet.
    EXPECT_EQ(Do(SendEnterPvp(false, 0)).Result(), eResult::not_find_pvp_user);
    int64_t rival = AddRival("jun");
    Shared<UserInfoClient> opponent;
    NetLinks::OpponentFound.Add(mScope, [&](auto found) { opponent = found; });
    EXPECT_EQ(Do(SendEnterPvp(false, 99)).Result(), eResult::invalid_request);
    ASSERT_TRUE(Do(SendEnterPvp(false, 2)));
    // A fight costs one ticket. The two refused tries before it cost nothing, as the same 4 are
    // left after the single fight of a later test.
    EXPECT_EQ(Have(ticket_pvp), 4);
    EXPECT_EQ(opponent->uid, rival);
    EXPECT_EQ(opponent->session_id, "");

    // A report about someone else than the given opponent is refused and leaves the fight open for
    // the right one.
    EXPECT_FALSE(Do(SendLeavePvp(rival + 1, true)));
    auto report = Do(SendLeavePvp(rival, true));
    ASSERT_TRUE(report);
    // The parentheses around the second pair keep the macro from splitting it at the comma of its
    // template arguments.
    EXPECT_EQ(std::pair(report->rank, report->score), (std::pair<int64_t, int64_t>(1, 30)));
    EXPECT_FALSE(Do(SendLeavePvp(rival, true)));
    EXPECT_EQ(Have(pvp_point), 30);
    EXPECT_EQ(Have(pvp_stone), 30);
    EXPECT_EQ(Differences(), "");

    BigInteger before = Have(diamond);
    // With true the fight is paid with 50 diamonds instead of a ticket.
    ASSERT_TRUE(Do(SendEnterPvp(true, 0)));
    EXPECT_EQ(Have(diamond), before - 50);
}

TEST_F(RankCallsTest, AnOpponentWhoAsksForHisDeletionKeepsHisPointsInTheFight) {
    int64_t rival = AddRival("jun", 400);
    ASSERT_TRUE(Do(SendEnterPvp(false, 0)));
    server.WithAccount("jun", [](Account& account) {
        account.deletion = std::make_shared<DeleteAccountInfo>();
        // The end lies far ahead, so the account is marked but still there during the fight.
        account.deletion->endDate = DateTime(9999, 1, 1);
    });
    // The first fight is still open, so this call takes it up again with the same opponent and
    // doesn't look for a new one.
    auto resumed = Do(SendEnterPvp(false, 0));
    EXPECT_EQ(resumed->targetUserInfo->resourceInfos[0]->GetValue(), 400);
    // Twice the usual 30 points for one who had one chance in eleven.
    EXPECT_EQ(Do(SendLeavePvp(rival, true))->score, 55);
}

TEST_F(RankCallsTest, AFightThatWasBrokenOffIsTakenUpOrLost) {
    AddRival("jun");
    ASSERT_TRUE(Do(SendEnterPvp(false, 0)));
    ASSERT_TRUE(Do(SendRefreshPvpInfo()));
    EXPECT_TRUE(User().pvpInfo.is_playing);
    EXPECT_TRUE(Do(SendEnterPvp(false, 0)));
    Pass(10min);
    // The refusal also settles the old fight as lost, so the record has changed although the call
    // failed.
    EXPECT_EQ(Do(SendEnterPvp(false, 0)).Result(), eResult::already_pvp_playing);
    EXPECT_FALSE(User().pvpInfo.is_playing);
    EXPECT_EQ(User().pvpInfo.lose, 1);
    // One ticket for the whole story: taking the fight up again was free, and so was the refused
    // call.
    EXPECT_EQ(Have(ticket_pvp), 4);
    // A lost fight still pays 10 stones, where a win pays 30.
    EXPECT_EQ(Have(pvp_stone), 10);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RankCallsTest, TheArenaPaysForTiersOnceAndForLastWeeksRank) {
    int64_t rival = AddRival("jun", 490);
    // Both stand at 490, so the win brings 30 and lifts the player to 520, over the border between
    // 499 and the next tier.
    Change([](Caller& caller) { caller.Own<ArenaResults>().Enter(ThisWeek(caller.realm)).points = 490; });
    ASSERT_TRUE(Do(SendEnterPvp(false, 0)));
    ASSERT_TRUE(Do(SendLeavePvp(rival, true)));
    EXPECT_EQ(Do(SendRewardPvpTier(4)).Result(), eResult::not_find_pvp_reward);
    ASSERT_TRUE(Do(SendRewardPvpTier(User().pvpInfo.higher_tier)));
    // 30 are for the win. A single claim for the highest tier brings both 200 and 300, so the tier
    // below must not be claimed apart.
    EXPECT_EQ(Have(pvp_stone), 30 + 200 + 300);
    EXPECT_EQ(Do(SendRewardPvpTier(3)).Result(), eResult::already_pvp_same_tier_reward);
    EXPECT_EQ(Do(SendRewardPvpRank()).Result(), eResult::not_find_pvp_reward);
    ASSERT_TRUE(Do(SendWarCryLevelUp()));
    EXPECT_EQ(Have(pvp_stone), 530 - 60);

    Pass(7 * 24h);
    EXPECT_EQ(Differences(), "");
    EXPECT_EQ(Do(SendGetPvpInfo())->lastWeekRankInfo->point, 520);
    // The new week doesn't go on from the 520 points but starts lower, at 200. Last week's entry
    // keeps its points for the reward.
    EXPECT_EQ(Do(SendGetPvpRankInfo(false))->myRankInfo->point, 200);
    ASSERT_TRUE(Do(SendRewardPvpRank()));
    // 530 - 60 = 470 were left after the war cry, and the rank of the finished week adds 600.
    EXPECT_EQ(Have(pvp_stone), 470 + 600);
    EXPECT_EQ(Do(SendRewardPvpRank()).Result(), eResult::already_pvp_rank_reward);
    Pass(7 * 24h);
    EXPECT_EQ(Do(SendRewardPvpRank()).Result(), eResult::not_find_pvp_reward) << "a week without a fight";
    EXPECT_EQ(Differences(), "");
}

TEST_F(RankCallsTest, TheArenaIsAnnouncedAtItsStepAndTheTopTierIsForThree) {
    Change([](Caller& caller) {
        *FindHeld<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID) = {Const::MAIN_QUEST_GROUP_ID, 150, 1000000};
    });
    ASSERT_TRUE(Do(SendQuestReward(Const::MAIN_QUEST_GROUP_ID, 150, false, false)));
    // The opening is reported by a call that follows the claim by itself, so it needs time to
    // arrive.
    Settle();
    EXPECT_EQ(User().pvpInfo.open_step, 1);
    EXPECT_TRUE(Do(SendOpenPvp(2)));
    // An earlier step is accepted but doesn't take the progress back: the answer stays 2.
    EXPECT_EQ(Do(SendOpenPvp(1))->open_step, 2);

    // With the same 2000 points the third gets tier 6 and the fourth only tier 5, so the top tier
    // depends on the rank as well.
    EXPECT_EQ(tc_pvp_tier::Of(2000, 3).TIER, 6);
    EXPECT_EQ(tc_pvp_tier::Of(2000, 4).TIER, 5);
    EXPECT_EQ(tc_pvp_tier::Of(499, 4).TIER, 2);
    EXPECT_FLOAT_EQ(tc_pvp_correct::Factor(1, 500), 5.5f);
}

// ---- The season ----

TEST_F(RankCallsTest, TheSeasonsBossIsFoughtForTickets) {
    EXPECT_GT(UserDataManager::I().seasonRankEndDate, DateTime(2024, 1, 1));
    FightSeasonBoss(9000);
    // The tickets are enough for two fights, and the worse result of the second must not replace
    // the first.
    FightSeasonBoss(400);
    EXPECT_EQ(Do(SendEnterSeasonRankStage(false, false)).Result(), eResult::not_enough_ticket);
    int results = 0;
    NetLinks::ShowContentResult.Add(mScope, [&](auto&) { ++results; });
    EXPECT_TRUE(Do(SendLeaveSeasonRankStage(1000000, 0))) << "a second report shows the result and counts for nothing";
    EXPECT_EQ(results, 1);
    EXPECT_EQ(Do(SendGetMySeasonRankScoreInGroup())->myScoreInfos.size(), 2u);
    // The best score counts: not the last one of 400, not the sum of 9400, and not the million of
    // the second report.
    EXPECT_EQ(Do(SendGetMySeasonRankInfo())->myRankInfo->point, 9000);

    EXPECT_TRUE(Do(SendSeasonRankPlayReward()));
    EXPECT_EQ(Do(SendSeasonRankPlayReward()).Result(), eResult::not_have_reward);
    // The advertisement brings one ticket and only once a day. That ticket pays for the last
    // fight.
    EXPECT_TRUE(Do(SendAdSeasonRankStage()));
    EXPECT_EQ(Have(season_rank_ticket), 1);
    EXPECT_EQ(Do(SendAdSeasonRankStage()).Result(), eResult::max_daily_ad_reward);
    ASSERT_TRUE(Do(SendEnterSeasonRankStage(false, false)));
    EXPECT_EQ(Do(SendLeaveSeasonRankStage(-1, 0)).Result(), eResult::invalid_request);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RankCallsTest, TheBestOfARoundMoveUpAndANewSeasonTakesATier) {
    // To the Tuesday of a season's first round.
    auto season = Do(SendGetMySeasonRankInfo());
    // Lands on today's weekday in the first week of the next season. If the round ended in 5 days
    // and the season in 19, say, it would pass 14 + 7 = 21 days and arrive 2 days after the
    // season's end.
    Pass(std::chrono::duration_cast<std::chrono::seconds>(season->seasonEndDate - season->groupEndDate) + 7 * 24h);
    FightSeasonBoss(100);
    SignIn("jun");
    FightSeasonBoss(200);
    // Kept to compare the schedule with that of the following season.
    int step = Do(SendGetMySeasonRankInfo())->curScheduleStep;

    Pass(7 * 24h);
    EXPECT_EQ(Do(SendGetMySeasonRankInfo())->currentTier, 1);
    EXPECT_THAT(MailTitles(), Contains("보스 습격 순위 보상").Times(1));
    EXPECT_THAT(MailTitles(), Contains("보스 습격 티어 보상").Times(1));
    SignIn("mina");
    auto second = Do(SendGetMySeasonRankInfo());
    EXPECT_EQ(second->prevRank, 2) << "the winner counts for that round, though he has moved on";
    EXPECT_EQ(second->currentTier, 0);
    // Only the winner has moved up, so he is alone in the higher tier.
    EXPECT_EQ(Do(SendGetSeasonRankInfoByTier(eSeasonRankTier::silver))->rankInfos.size(), 1u);

    SignIn("jun");
    // With the week that has passed already this makes four, which leads into the next season.
    Pass(21 * 24h);
    auto next = Do(SendGetMySeasonRankInfo());
    EXPECT_EQ(next->currentTier, 0);
    // The schedule runs in a circle from 1 to 4: after 2 comes 2 % 4 + 1 = 3, and after 4 comes 4
    // % 4 + 1 = 1.
    EXPECT_EQ(next->curScheduleStep, step % 4 + 1);
    EXPECT_EQ(User().userSeasonRankInfo.playCount, 0);

    SignIn("ada");
    Pass(28 * 24h);
    EXPECT_GT(UserDataManager::I().seasonRankEndDate, TimeManager::I().GetServerTime())
        << "the season after it begins at midnight also for who hasn't fought";
}

// ---- The events ----

TEST_F(RankCallsTest, NewcomersRaceForAWeek) {
    constexpr int quest = 2001;
    EXPECT_EQ(Do(SendQuestReward(quest, 1, false, false)).Result(), eResult::quest_expired_event);
    // Before the race has opened the answer is closed_contents. While it runs, the same call says
    // not_have_reward.
    EXPECT_EQ(Do(SendNewbieRankReward()).Result(), eResult::closed_contents);
    ReachMainStep(20);
    ASSERT_TRUE(UserDataManager::I().MyNewbieChannelInfo);
    // This claim brings the 100 points that the ranking shows after the week.
    ASSERT_TRUE(Do(SendQuestReward(quest, 1, false, false)));
    EXPECT_EQ(Do(SendNewbieRankReward()).Result(), eResult::not_have_reward);

    Pass(7 * 24h);
    // The quests close with the week, but the ranking can still be read and its reward claimed,
    // once.
    EXPECT_EQ(Do(SendQuestReward(quest, 1, false, false)).Result(), eResult::quest_expired_event);
    EXPECT_EQ(Do(SendGetMyNewbieRankInfo())->myRankInfo->point, 100);
    ASSERT_TRUE(Do(SendNewbieRankReward()));
    EXPECT_EQ(Have(ticket_summon_player), 50);
    EXPECT_EQ(Do(SendNewbieRankReward()).Result(), eResult::not_have_reward);
    EXPECT_EQ(Differences(), "");
}

TEST_F(RankCallsTest, TheSpecialRankingComesRound) {
    // Every Tuesday is one of its days of points.
    ReachMainStep(100);
    // Holds on to the first round's record, because its end is compared with that of the next
    // round further down.
    auto channel = UserDataManager::I().MySPRankChannelInfo;
    ASSERT_TRUE(channel);
    ASSERT_TRUE(Do(SendQuestReward(3001, 1, false, false)));
    EXPECT_EQ(Do(SendSpecialRankReward()).Result(), eResult::cant_sprank_reward);

    int64_t now = 0;
    server.With([&](Realm& realm) { now = realm.Now(); });
    // Goes by the server's clock to an hour after the event's end. The points are still shown then
    // and the reward can be claimed.
    Pass(std::chrono::seconds(channel->event_expire_date - now) + 1h);
    EXPECT_EQ(Do(SendGetMySpecialRankInfo())->myRankInfo->point, 100);
    EXPECT_TRUE(Do(SendSpecialRankReward()));
    EXPECT_EQ(Do(SendSpecialRankReward()).Result(), eResult::cant_sprank_reward);

    Pass(3 * 24h);
    ASSERT_TRUE(Do(SendRewardBasicStage(1, true)));
    // A round ends 14 days after the one before it. No call of the ranking was sent since the days
    // passed, so the new channel must have come without one.
    EXPECT_EQ(UserDataManager::I().MySPRankChannelInfo->event_expire_date, channel->event_expire_date + 14 * 86400);
    EXPECT_FALSE(User().specialRankReward);
    EXPECT_EQ(Do(SendGetMySpecialRankInfo())->myRankInfo->point, 0);
    EXPECT_EQ(Differences(), "");
}

// ---- The neighbours ----

TEST_F(RankCallsTest, NeighboursFillEveryRankingAlsoMonthsLater) {
    server.With(GrowNeighbours);
    // Growing them a second time must not add anyone: the lists below hold 30 and not 60.
    server.With(GrowNeighbours);
    Pass(70 * 24h);
    ReachMainStep(100);

    // Both calls are sent before either is awaited, so two lists of different kinds may be under
    // way together.
    auto stages = SendRankListInfo(eRankType::stage, 0, 100), page = SendRankListInfo(eRankType::user_lv, 29, 100);
    Await(stages);
    Await(page);
    ASSERT_EQ(stages->rankInfos.size(), 30u);
    EXPECT_EQ(stages->myRankInfo->rank, 0);
    // The page starts at index 29, the thirtieth place and the last of the neighbours. The player
    // comes right behind them, at index 1.
    EXPECT_EQ(page->rankInfos.at(1)->uid, User().uid);
    int64_t best = stages->rankInfos[0]->uid;
    // Whoever leads by stage also leads by power, so the neighbours' values fit together over
    // several rankings.
    EXPECT_EQ(Do(SendGetTargetUserRankInfo(eRankType::power, best))->myRankInfo->rank, 1);
    EXPECT_EQ(Do(SendUserRankRankInfo(best))->seasonRankTier, int(eSeasonRankTier::champion));
    EXPECT_EQ(Do(SendUserRankRankInfo(1)).Result(), eResult::invalid_uid);

    EXPECT_EQ(Do(SendGetPvpRankInfo(true))->rankInfos.size(), 30u);
    EXPECT_GT(Do(SendGetMySeasonRankInfo())->rankInfos.size(), 3u);
    EXPECT_GT(Do(SendGetMyNewbieRankInfo())->rankInfos.size(), 20u);
    EXPECT_GT(Do(SendGetMySpecialRankInfo())->rankInfos.size(), 20u);
    EXPECT_EQ(Do(SendClanRankList(eClanRankType::week_clan_exp, 0, 100, false))->rankInfos.size(), 4u);
    // The opponent has to be a neighbour from the lower stages and not one of the leaders.
    EXPECT_LT(Do(SendEnterPvp(false, 0))->targetUserInfo->userStageInfo.clear_stage_id, 100);
    EXPECT_TRUE(Do(SendRecommendClanJoin()));
    Settle();

    // A neighbour is a full account: he can be signed in, leads a clan, wears a weapon and can
    // make the same calls as a player.
    SignIn(NeighbourId(1));
    EXPECT_EQ(UserDataManager::I().myClanMemberInfo->member_grade, eClanMemberGrade::master);
    EXPECT_NE(FindHeld<PlayerEquipmentInfo>(User(), ePlayerType::quillo)->weapon, 0);
    EXPECT_TRUE(Do(SendRewardBasicStage(290, true)));
    EXPECT_TRUE(Do(SendEnterClanRaid()));
    EXPECT_EQ(Differences(), "");
}
