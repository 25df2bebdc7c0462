/*
 * Checks when the badges light, mostly by comparing them with the server's own answer. A table of
 * edges puts the player one unit short of an action and then exactly at it; in both rounds the
 * badge has to agree with whether the server accepts. Further tests cover what no action decides:
 * new things, locks, mail, notices, events, packages and the passing of time. They change the
 * player through Change, Give, Merge or sent calls, then read the manager through IsLit, or ask
 * PipmarkRules directly for events. The last test presses tabs in the inventory popup and looks
 * for the badges there.
 */
#include "game/ui/progress/PipmarkRules.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/TimeManager.h"
#include "game/net/ClanCalls.h"
#include "game/net/CollectionCalls.h"
#include "game/net/EventCalls.h"
#include "game/net/GearCalls.h"
#include "game/net/HeroCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/QuestCalls.h"
#include "game/net/RankCalls.h"
#include "game/net/RewardCalls.h"
#include "game/net/ShopCalls.h"
#include "game/net/StageCalls.h"
#include "game/net/SummonCalls.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/NewMarks.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Calls.h"
#include "tests/support/GrowthScreenFixture.h"
#include "tests/support/SignedInFixture.h"

namespace {

using namespace Network;
using namespace std::chrono_literals;
using enum ePipmarkType;
using Resource = eSubTypeResource;

constexpr auto dorvik = ePlayerType::dorvik;
// In seconds, like the realm's clock and the Unix times it is added to.
constexpr int64_t day = 24 * 3600;

class PipmarkRulesTest : public SignedInFixture {
protected:
    // The base goes first, as ReachMainQuest needs the signed-in player's records. The manager is
    // asked for here so that it is there before a test changes anything. Step 1000 lies beyond the
    // locks, which WhatIsStillLockedHasNoBadge brings back with step 3.
    void SetUp() override {
        SignedInFixture::SetUp();
        PipmarkManager::I();
        ReachMainQuest(1000);
    }

    // Sets the step outright, so it can also take the player back. The main quest's record must
    // already be held, since the result of FindHeld is used unchecked.
    void ReachMainQuest(int step) {
        Change([=](Caller& c) { FindHeld<QuestInfo>(c.user, Const::MAIN_QUEST_GROUP_ID)->step = step; });
    }

    // As the manager has it, which nobody tells when to look.
    bool IsLit(ePipmarkType badge) {
        // Without settling first, the state read could be the one from before the last change.
        Settle();
        return PipmarkManager::I().GetPipmarkState(badge);
    }

    // The diamonds pay for the clan. A failed ASSERT leaves only this helper, not the test that
    // called it, though the test still counts as failed.
    void FoundClan() {
        Give(Resource::diamond, 100'000);
        ASSERT_TRUE(Do(SendClanCreate("Larks", "", eClanState::open, 1, 0)));
    }
};

// ---- A badge lights exactly when the server would accept the action ----

struct Edge {
    // Becomes part of the test's name, so it must be unique in the table and hold only letters,
    // digits and underscores.
    const char* name;
    ePipmarkType badge;
    // Brings the player to where it is just possible, or with `lack` 1 to just before.
    void (*prepare)(Caller& c, int lack);
    // Sends the action that the badge promises and returns the call without waiting, so the test
    // can look at a refusal as well as a success.
    SentCall (*act)();
    // Left out in most rows; where true, a clan is founded before prepare runs.
    bool needsClan = false;
};

// GoogleTest finds this by the argument's type, so it has to stay in the namespace of Edge.
// PrintToStringParamName takes its text as the test's name.
void PrintTo(const Edge& edge, std::ostream* out) {
    *out << edge.name;
}

// The first line creates the record if there is none, so the lookup in the second is sure to find
// it.
void SetQuest(Caller& c, int group, int64_t value) {
    HeldOrNew<QuestInfo>(c.user, group)->step = 1;
    FindHeld<QuestInfo>(c.user, group)->currentValue = value;
}

// Puts all heroes on one level, so that none of them is left behind to light the badge or hold
// back a step for another reason.
void SetFitness(Caller& c, int level) {
    for (auto& hero : c.user.userBreakLimitInfo.player_infos) hero->lv = level;
}

// Each prepare runs twice on the same player, first with lack 1 and then with 0, so it must set
// whatever it depends on and not count on the first round's leftovers. Only the one thing under
// test should differ between the rounds; otherwise a badge could be right for the wrong reason.
const Edge edges[] = {
    {"CardCopies", player_dorvik,
     [](Caller& c, int lack) {
         // The price in copies of the first step, from level 0; with lack 1 the player has one
         // copy too few.
         FindHeld<PlayerInfo>(c.user, 2000)->count = *Row<tc_player>(2000).BreakLimitCopies(0) - lack;
     },
     []() -> SentCall { return SendBreakLimitPlayer(2000); }},
    {"CardAtItsTop", player_dorvik,
     [](Caller& c, int lack) {
         *FindHeld<PlayerInfo>(c.user, 2000) = {dorvik, 2000, 0, 4 + lack, 9999};
     },
     []() -> SentCall { return SendBreakLimitPlayer(2000); }},
    {"ButlerCopies", ruzaz_breaklimit,
     [](Caller& c, int lack) { FindHeld<RuzazInfo>(c.user, 1)->count = *Row<tc_ruzaz>(1).BreakLimitCopies(0) - lack; },
     []() -> SentCall { return SendBreakLimitRuzaz(1); }},
    {"CopiesOfOneTierAddUp", ruzaz_combine,
     [](Caller& c, int lack) {
         // Combining takes four copies. With lack 0, butlers 1 and 2 have 3 + 1 = 4 between them;
         // with lack 1 they have 3.
         FindHeld<RuzazInfo>(c.user, 1)->count = 3;
         HeldOrNew<RuzazInfo>(c.user, 2)->count = 1 - lack;
         // These three must not count towards the others: if they did, the round with lack 1 would
         // have 3 + 0 + 3 = 6 copies and light the badge too early.
         HeldOrNew<RuzazInfo>(c.user, 3)->count = 3;
     },
     []() -> SentCall {
         return SendCombineOnceRuzaz({1, 2});
     }},
    {"LockedButlers", ruzaz_combine,
     [](Caller& c, int lack) { *FindHeld<RuzazInfo>(c.user, 1) = {.tid = 1, .count = 4, .Lock = lack > 0}; },
     []() -> SentCall { return SendCombineOnceRuzaz({1}); }},

    {"TrainingForItsPrice", growth_playerlevelup,
     [](Caller& c, int lack) { c.SetResource(Resource::gold, tc_stat_enchant::Price(dorvik).Cost(0) - lack); },
     []() -> SentCall { return SendEnchantPlayerStat(dorvik, 1); }},
    {"TrainingInFifties", growth_playerlevelup,
     [](Caller& c, int lack) {
         // Count type 2 stands for fifty levels at a time, so the badge has to wait for the price
         // of all fifty, not of the first one.
         c.user.player_enchant_count_type = 2;
         c.SetResource(Resource::gold, tc_stat_enchant::Price(dorvik).Cost(0, 50) - lack);
     },
     []() -> SentCall { return SendEnchantPlayerStat(dorvik, 50); }},
    {"TrainingAtItsTop", growth_playerlevelup,
     [](Caller& c, int lack) {
         auto price = tc_stat_enchant::Price(dorvik);
         // The other heroes are at the top in both rounds, so only dorvik can light the badge. He
         // is one level below it with lack 0 and at the top with lack 1.
         for (auto& hero : c.user.playerEnchantInfos) hero->lv = price.Top() - (hero->type == dorvik ? 1 - lack : 0);
         c.user.player_enchant_count_type = 1;
         // Enough for the last level alone. The action asks for ten, yet is accepted, because only
         // one level is left to train and pay for.
         c.SetResource(Resource::gold, price.Cost(price.Top() - 1));
     },
     []() -> SentCall { return SendEnchantPlayerStat(dorvik, 10); }},
    {"AccountLevel", growth_userlevelup, [](Caller& c, int lack) { c.SetResource(Resource::user_exp, 100 - lack); },
     []() -> SentCall { return SendLevelUpUser(); }},
    {"StatPointsInTens", growth_userlevelup,
     [](Caller& c, int lack) {
         // Count type 1 stands for tens: nine points are then too few, although they would pay for
         // single levels.
         c.user.user_stat_count_type = 1;
         c.SetResource(Resource::stat_point, 10 - lack);
     },
     []() -> SentCall { return SendLevelUpUserStat(1, 10); }},
    {"StatsAtTheirTop", growth_userlevelup,
     [](Caller& c, int lack) {
         // Stats 1 to 9 stand at their top of 50. Stat 10 is at 49 with lack 0, which leaves one
         // level, and at 50 with lack 1, which leaves none.
         for (int tid = 1; tid <= 10; ++tid) HeldOrNew<UserStatInfo>(c.user, tid)->lv = tid == 10 ? 49 + lack : 50;
         // More than one level needs, so that the top and not the price decides.
         c.SetResource(Resource::stat_point, 5);
     },
     []() -> SentCall { return SendLevelUpUserStat(10, 1); }},
    {"FirstTitle", growth_title,
     [](Caller& c, int lack) {
         // Called for its effect of creating the record. The stones below are there in both
         // rounds, so the missing title alone keeps the badge dark.
         if (!lack) HeldOrNew<TitleInfo>(c.user, 1);
         c.SetResource(Resource::title_stone, 1000);
     },
     []() -> SentCall { return SendRandomTitleStat(0); }},
    {"FitnessLevel", growth_fitness,
     [](Caller& c, int lack) {
         SetFitness(c, 3);
         // The price depends on the hero's present level, here 3, which is why SetFitness comes
         // with it.
         c.SetResource(Resource::breaklimit_stone, Row<tc_user_break_limit>(0, dorvik).Price().Cost(3) - lack);
     },
     []() -> SentCall { return SendUserBreakLimitLevelUp(dorvik); }},
    {"FitnessStep", growth_fitness,
     [](Caller& c, int lack) {
         SetFitness(c, 10);
         // With the heroes all at level 10 it is the step as a whole that goes up, and its price
         // is in the next step's row, not in a hero's.
         c.SetResource(Resource::breaklimit_stone, Row<tc_user_break_limit>(1, ePlayerType::none).INIT_COST - lack);
     },
     []() -> SentCall { return SendUserBreakLimit(); }},
    {"Promotion", growth_promotion,
     [](Caller& c, int lack) { c.user.userStageInfo.clear_stage_id = Row<tc_promotion>(1).UNLOCK - lack; },
     []() -> SentCall { return SendClearPromotion(1); }},
    {"SpacePolicePoints", growth_space_police,
     [](Caller& c, int lack) {
         // The step and its stat get the same level, and the price below is the one for going on
         // from level 10.
         HeldOrNew<SpacePoliceStepInfo>(c.user, 1)->level = HeldOrNew<SpacePoliceStatInfo>(c.user, 1, 0)->level = 10;
         c.SetResource(Resource::space_police_point, *Row<tc_space_police_stat>(1).Cost(10) - lack);
     },
     []() -> SentCall { return SendSpacePoliceLevelUp(1, 1); }},
    {"LimitStat", growth_limit,
     [](Caller& c, int lack) {
         HeldOrNew<LimitStatInfo>(c.user, dorvik, 0)->level = HeldOrNew<LimitStatInfo>(c.user, dorvik, 1)->level = 2;
         // The price follows the sum of the hero's limit stats: two stats at level 2 make 4, hence
         // Cost(4).
         c.SetResource(Resource::limit_stat_dorvik, *tc_limit_stat_levelup::Cost(4) - lack);
     },
     []() -> SentCall { return SendLimitStatLevelUp(dorvik); }},

    {"Ornament", inventory_zirev, [](Caller& c, int lack) { HeldOrNew<ZirevInfo>(c.user, 1)->count = 1 - lack; },
     []() -> SentCall { return SendEnchantZirev(1, 1); }},
    {"Accessory", inventory_ruzaz_equipment,
     [](Caller& c, int lack) {
         HeldOrNew<RuzazEquipmentInfo>(c.user, 1001)->count = *Row<tc_ruzaz_equipment>(1001).EnchantCopies(0) - lack;
     },
     []() -> SentCall { return SendEnchantRuzazEquipment(1001); }},
    {"Artifact", inventory_artifact,
     [](Caller& c, int lack) {
         *HeldOrNew<ArtifactInfo>(c.user, int64_t(1)) = {.artifact_uid = 1, .tid = 101, .open = true};
         // A second artifact of the same kind, not yet opened. The first one is already open and
         // must not light the badge by itself.
         if (!lack) HeldOrNew<ArtifactInfo>(c.user, int64_t(2))->tid = 101;
     },
     []() -> SentCall { return SendOpenArtifact(2); }},
    {"PuzzlePiece", puzzle,
     [](Caller& c, int lack) {
         // The piece exists only in the second round; before that there is nothing to put in
         // place.
         if (!lack) HeldOrNew<PuzzlePieceInfo>(c.user, 111);
     },
     []() -> SentCall { return SendEquipPuzzlePiece(1, 1, 111); }},
    {"StickerNotYetStuck", sticker,
     [](Caller& c, int lack) {
         HeldOrNew<StickerInfo>(c.user, 2)->count = 2;
         // With lack 1 the collection already has sticker 2, so the copies held are of no use.
         // With lack 0 it has only sticker 1, and 2 can still be stuck in.
         HeldOrNew<StickerCollectInfo>(c.user, 1)->stickers = {1 + lack};
     },
     []() -> SentCall { return SendEnableStickerCollect(1, 2); }},

    {"RepeatedQuest", lobby_quest_repeat, [](Caller& c, int lack) { SetQuest(c, 13, 100 - lack); },
     []() -> SentCall { return SendQuestRewardAll(eQuestCategory::repeat); }},
    {"ThirdDayOfABeginner", new_user_quest_3,
     [](Caller& c, int lack) {
         // The quest is complete in both rounds, so only the day decides. With lack 0 the start is
         // 48 - 11 = 37 hours ago: less than two full days, but two dates back, which makes today
         // the third day. With lack 1 it is 13 hours ago, one date back.
         SetQuest(c, 1023, 90);
         // Late in the evening: days are those of the calendar.
         c.user.userQuestInfo.new_user_quest_start_date = c.realm.Now() + 11 * 3600 - (2 - lack) * day;
     },
     []() -> SentCall { return SendQuestReward(1023, 1, false, false); }},
    {"EndOfTheReturnersTrack", return_user_quest_2,
     [](Caller& c, int lack) {
         SetQuest(c, 4013, 40);
         c.user.return_user_start = c.realm.Now() - 9 * day;
         // One minute either side of the end; the quest's progress and the start stay the same.
         c.user.return_user_end = c.realm.Now() + (lack ? -60 : 60);
     },
     []() -> SentCall { return SendQuestReward(4013, 1, false, false); }},
    {"BeginnersLadder", new_user_quest_all,
     [](Caller& c, int lack) {
         HeldOrNew<QuestInfo>(c.user, 1001)->step = 2;  // the first day's, for coming
         // Nothing of the ladder has been claimed, so its first step is the next one, due at 100.
         HeldOrNew<HaveResourceEventInfo>(c.user, 1)->rewarded_step = 0;
         c.SetResource(Resource::have_resource_event_1, 100 - lack);
     },
     []() -> SentCall { return SendRewardHaveResourceEvent(1, 1); }},

    {"SummonLevel", summon_cherish,
     [](Caller& c, int lack) { HeldOrNew<SummonInfo>(c.user, eSummonType::cherish)->level = 2 - lack; },
     []() -> SentCall { return SendRewardSummon(eSummonType::cherish); }},
    {"Ticket", content_jj,
     [](Caller& c, int lack) {
         // The stage must have been cleared once before it can be swept; the ticket below is what
         // differs.
         HeldOrNew<ContentInfo>(c.user, eContentType::JJMedicineStage)->level = 1;
         c.SetResource(Resource::ticket_content_type2, 1 - lack);
     },
     []() -> SentCall { return SendSweepContent(eContentType::JJMedicineStage, 1, false, false); }},
    {"GameCenter", content_demolition,
     [](Caller& c, int lack) { c.user.userStageInfo.weekly_gamecenter_stage = 1 - lack; },
     []() -> SentCall { return SendWeeklyRewardGameCenter(); }},
    {"SeasonPlays", season_rank_reward,
     [](Caller& c, int lack) {
         // The first reward is taken, and the second is due at three plays, so two are not enough.
         c.user.userSeasonRankInfo.rewardedPlayCountStep = 1;
         c.user.userSeasonRankInfo.playCount = 3 - lack;
     },
     []() -> SentCall { return SendSeasonRankPlayReward(); }},
    {"ClanDungeon", clan_dungeon,
     [](Caller& c, int lack) { HeldOrNew<ContentInfo>(c.user, eContentType::ClanDungeonStage)->level = 1 - lack; },
     []() -> SentCall { return SendRewardClanDungeon(); }, true},
    {"RaidPlays", clan_raid,
     [](Caller& c, int lack) {
         // As many rewards are claimed as raids played, so the badge can only stand for another
         // raid. After 2 one is left, after 3 none.
         c.user.userClanRaidInfo.rewardedPlayCountStep = c.user.userClanRaidInfo.playCount = 2 + lack;
     },
     []() -> SentCall { return SendEnterClanRaid(); }, true},
    {"RaidReward", clan_raid,
     [](Caller& c, int lack) {
         // The other side of the same badge: all three raids are played, so only an unclaimed
         // reward can light it. With lack 0 two of three are claimed, with lack 1 all are.
         c.user.userClanRaidInfo.playCount = 3;
         c.user.userClanRaidInfo.rewardedPlayCountStep = 2 + lack;
     },
     []() -> SentCall { return SendClanRaidPlayReward(); }, true},

    {"Attendance", attendance,
     [](Caller& c, int lack) {
         // The comparison serves as the number: board 2 gets step 1 with lack 0, and in all other
         // cases the step is 0, with nothing to claim.
         for (auto& board : c.user.userAttendanceInfos) board->attendance_step = board->attendance_tid == 2 && !lack;
         // The board for those who came back doesn't run.
         *HeldOrNew<UserAttendanceInfo>(c.user, 3) = {.attendance_tid = 3, .group = 1, .attendance_step = 1};
     },
     []() -> SentCall { return SendAttendanceReward(2, 1, false, false); }},
    {"DailyStageReward", daily_stage_reward,
     [](Caller& c, int lack) { c.user.userStageInfo.clear_stage_id = 1 - lack; },
     []() -> SentCall { return SendBasicStageDailyRankReward(false, false); }},
    {"RouletteByTheServersClock", roulette,
     [](Caller& c, int lack) { c.user.roulette_time = c.realm.Now() + (lack ? 60 : -60); },
     []() -> SentCall { return SendRoulette(false); }},
    {"PassPoints", season_pass,
     [](Caller& c, int lack) {
         // One point short of the pass's first reward, or exactly at it.
         FindHeld<UserSeasonPassInfo>(c.user, 5)->pass_point = Row<tc_season_pass_reward>(5, 1).NEED_POINT - lack;
     },
     []() -> SentCall { return SendSeasonPassRewardAll(5); }},
    {"PaidSideOfAPass", season_pass,
     [](Caller& c, int lack) {
         auto pass = FindHeld<UserSeasonPassInfo>(c.user, 5);
         pass->pass_point = Row<tc_season_pass_reward>(5, 1).NEED_POINT;
         // The free reward is already taken, so what remains to claim is the paid one, and that
         // depends on the pass being active.
         pass->rewarded_free_reward_step = {1};
         if (!lack) c.user.billingInfo.active_season_pass_tids = {5};
     },
     []() -> SentCall { return SendSeasonPassRewardAll(5); }},
    {"FreePackage", active_free_package,
     [](Caller& c, int lack) { HeldOrNew<BuyLimitInfo>(c.user, 0, std::string("free_daily"))->buy_count = lack; },
     []() -> SentCall { return SendFreeInappBilling("free_daily", false); }},
    {"AdShop", ad_shop,
     [](Caller& c, int lack) {
         c.SetResource(Resource::ad_ticket, 1);
         // Each of these can be bought twice. 101 and 102 are used up in both rounds, as either of
         // them would light the badge by itself; 103 has one purchase left only with lack 0.
         for (int tid : {101, 102, 103})
             HeldOrNew<BuyLimitInfo>(c.user, tid, std::string())->buy_count = tid == 103 ? 1 + lack : 2;
     },
     []() -> SentCall { return SendBuyItem(103, 1); }},
};

// WithParamInterface adds just the parameter, because the fixture already brings the test base
// class with it.
class PipmarkEdgeTest : public PipmarkRulesTest, public testing::WithParamInterface<Edge> {};

TEST_P(PipmarkEdgeTest, ABadgeLightsExactlyWhenTheServerAccepts) {
    auto& edge = GetParam();
    if (edge.needsClan) FoundClan();
    // Has to come before prepare, which for some rows writes to the season's record.
    ASSERT_TRUE(Do(SendGetMySeasonRankInfo())) << "which joins the season";
    // The refused round goes first: a refusal leaves the player as he was, while an accepted
    // action would use up what the second round needs.
    for (int lack : {1, 0}) {
        SCOPED_TRACE(lack ? "just before" : "just possible");
        Change([&](Caller& c) { edge.prepare(c, lack); });
        // Read before the action is sent, since a successful one may put the badge out again.
        EXPECT_EQ(IsLit(edge.badge), !lack);
        auto call = edge.act();
        Await(call);
        // A refusal is an expected answer here, so the result is compared with lack; on a mismatch
        // the message names the server's reason.
        EXPECT_EQ(call.Result() == eResult::success, !lack) << NameOf(call.Result());
    }
}

// With no prefix given, a test is called by its suite, its name and the row's name, such as
// CardCopies.
INSTANTIATE_TEST_SUITE_P(, PipmarkEdgeTest, testing::ValuesIn(edges), testing::PrintToStringParamName());

// ---- What no action of the server decides ----

TEST_F(PipmarkRulesTest, ANewThingIsNewUntilItIsSeenOrUsed) {
    // Merges a record as if it had just come from the server; decltype makes the shared pointer
    // match the type passed in.
    auto gain = [](auto record) { Merge(std::make_shared<decltype(record)>(record)); };
    Give(eRewardMainType::equipment, 2101);
    EXPECT_FALSE(IsLit(inventory)) << "what a login brings isn't new";
    // Marked by hand, because this one came with Give and so without a mark.
    NewMarks::Add(eRewardMainType::equipment, 2101);
    gain(EquipmentInfo{.tid = 2001});
    // 2001 is a weapon and 2101 a cherish, both for dorvik. Each lights its own badge, and those
    // light the ones above them.
    for (auto badge : {inventory_weapon_dorvik, inventory_cherish_dorvik, inventory_weapon, inventory})
        EXPECT_TRUE(IsLit(badge)) << NameOf(badge);
    EXPECT_FALSE(IsLit(inventory_weapon_zoffle));

    NewMarks::Clear(eRewardMainType::equipment, 2001);
    EXPECT_FALSE(IsLit(inventory_weapon));
    // Using a thing takes its mark away just as looking at it does; with both marks gone the whole
    // inventory goes dark.
    ASSERT_TRUE(Do(SendEquipEquipment(2101, eEquipSlotType::cherish, dorvik)));
    EXPECT_FALSE(IsLit(inventory));
    EXPECT_FALSE(NewMarks::IsNew(eRewardMainType::equipment, 2101)) << "nor is it new when it is taken off again";

    gain(PlayerInfo{.type = dorvik, .tid = 2003});
    gain(RuzazInfo{.tid = 5});
    gain(PlayerIconInfo{.tid = 1002});
    for (auto badge : {player_dorvik, player_ruzaz, player, userinfo_player_icon_frame, userinfo})
        EXPECT_TRUE(IsLit(badge)) << NameOf(badge);
    // 1002 is a frame, so the badge for icons stays dark although both belong to the same player
    // info.
    EXPECT_FALSE(IsLit(userinfo_player_icon));
    // The same records come again, now levelled, enchanted or worn. Such use is enough to end
    // their being new.
    gain(PlayerInfo{.type = dorvik, .tid = 2003, .lv = 1});
    gain(RuzazInfo{.tid = 5, .enchant = 1});
    gain(UserViewInfo{.viewPlayerIconFrameTid = 1002});
    EXPECT_FALSE(IsLit(player) || IsLit(userinfo));
}

TEST_F(PipmarkRulesTest, WhatIsStillLockedHasNoBadge) {
    // Gives the badges below a reason to light, so that only the lock can keep them dark later.
    Give(Resource::breaklimit_stone, 1000);
    Give(Resource::season_rank_ticket, 1);
    Give(eRewardMainType::zirev, 1);
    Give(eRewardMainType::ruzaz_equipment, 1001, 100);
    Give(eRewardMainType::ruzaz, 1, 100);
    constexpr ePipmarkType badges[] = {
        growth_fitness,   content,     season_rank, expedition, roulette, inventory_zirev, inventory_ruzaz_equipment,
        ruzaz_breaklimit, player_ruzaz};
    // Seen lit first; otherwise their being dark after the step back would prove nothing.
    for (auto badge : badges) EXPECT_TRUE(IsLit(badge)) << NameOf(badge);
    ReachMainQuest(3);
    for (auto badge : badges) EXPECT_FALSE(IsLit(badge)) << NameOf(badge);
}

TEST_F(PipmarkRulesTest, ABeginnerWhoHasClaimedAllPutsOutTheMenusDot) {
    ReachMainQuest(3);
    auto notices = Do(SendInGameNoticeInfo())->infos;
    // The results here and below are not asserted, as a beginner may have nothing to claim in some
    // of these places, and a refusal does no harm.
    for (auto& notice : notices) Do(SendInGameNoticeReward(notice->uid));
    Do(SendGetMailInfo());
    Do(SendOpenMail(0, true));
    Do(SendQuestRewardAll(eQuestCategory::none));
    for (auto& board : Records<UserAttendanceInfo>(User().userAttendanceInfos))
        Do(SendAttendanceReward(board->attendance_tid, 1, false, false));
    // The menu sums up its parts, so a single one still lit would show here.
    EXPECT_FALSE(IsLit(ui_menu));
}

TEST_F(PipmarkRulesTest, TheMenuAndTheGrowthScreenSumUpTheirParts) {
    // The notices are fetched but not claimed, so they stay lit, while mail and quests are cleared
    // out of the way.
    ASSERT_TRUE(Do(SendInGameNoticeInfo()));
    ASSERT_TRUE(Do(SendGetMailInfo()));
    ASSERT_TRUE(Do(SendOpenMail(0, true)));
    ASSERT_TRUE(Do(SendQuestRewardAll(eQuestCategory::none)));
    Change([](Caller& c) {
        // Takes away the means for training, account levels and stat points, so that the growth
        // badge has to get its light from the space police points given next.
        for (auto spent : {Resource::gold, Resource::user_exp, Resource::stat_point}) c.SetResource(spent, 0);
        c.SetResource(Resource::space_police_point, 1000);
        c.user.userStageInfo.clear_stage_id = 1;
    });
    for (auto badge : {ingame_notice_all, attendance, roulette, daily_stage_reward, expedition, growth_space_police})
        EXPECT_TRUE(IsLit(badge)) << NameOf(badge);
    EXPECT_TRUE(IsLit(ui_menu) && IsLit(growth));
}

TEST_F(PipmarkRulesTest, MailWaitsFromTheLoginUntilItIsOpenedAndForItsOwnerAlone) {
    // Lit before the list of mail has been asked for, so the login alone must tell of it.
    EXPECT_TRUE(IsLit(mail));
    ASSERT_TRUE(Do(SendGetMailInfo()));
    ASSERT_TRUE(Do(SendOpenMail(0, true)));
    EXPECT_FALSE(IsLit(mail));
    ASSERT_TRUE(Do(SendFreeInappBilling("free_daily", false)));
    EXPECT_TRUE(IsLit(mail)) << "the package came by mail";
    // Empties mina's mailbox before the switch. Otherwise a lit badge on her return could be her
    // own mail and not jun's left behind.
    ASSERT_TRUE(Do(SendOpenMail(0, true)));

    SignIn("jun");
    ASSERT_TRUE(Do(SendGetMailInfo()));
    EXPECT_TRUE(IsLit(mail));
    SignIn("mina");
    EXPECT_FALSE(IsLit(mail));
}

TEST_F(PipmarkRulesTest, WhatTheBagHasNoRoomForWaitsInTheMailbox) {
    // Fills the bag to its capacity at level 0, so that not one more artifact fits.
    Give(eRewardMainType::artifact, 101, Row<tc_limit_count>(eLimitType::artifact_inventory).Capacity(0));
    Give(Resource::ruzaz_relic_stone, 1000);
    ASSERT_TRUE(Do(SendGetMailInfo()));
    ASSERT_TRUE(Do(SendOpenMail(0, true)));
    EXPECT_FALSE(IsLit(mail));
    constexpr int boxOfArtifacts = 201;
    ASSERT_TRUE(Do(SendBuyItem(boxOfArtifacts, 1)));
    EXPECT_TRUE(IsLit(mail));

    ASSERT_TRUE(Do(SendGetMailInfo()));
    // The call succeeds even though the artifacts can't be taken out, so success alone doesn't
    // mean the mailbox is empty.
    ASSERT_TRUE(Do(SendOpenMail(0, true)));
    EXPECT_TRUE(IsLit(mail)) << "there still is no room";
    EXPECT_FALSE(UserDataManager::I().userMailInfos.back()->reward_flag) << "the open mailbox lists the new mail";
}

TEST_F(PipmarkRulesTest, NoticesWaitUntilTheyAreRewardedAndGoWithThePlayer) {
    auto notices = Do(SendInGameNoticeInfo())->infos;
    EXPECT_TRUE(IsLit(ingame_notice) && IsLit(ingame_event));
    for (auto& notice : notices) {
        // Only the normal notices are claimed; those of events stay, and with them the badge that
        // covers both.
        if (notice->notice_type == eNoticeType::normal) ASSERT_TRUE(Do(SendInGameNoticeReward(notice->uid)));
    }
    EXPECT_FALSE(IsLit(ingame_notice));
    EXPECT_TRUE(IsLit(ingame_event) && IsLit(ingame_notice_all));

    AppLinks::ForgetPipmarks();
    EXPECT_FALSE(IsLit(ingame_notice_all));
}

TEST_F(PipmarkRulesTest, AnExpeditionLightsByItselfWhenItCanEarnNoMore) {
    // Clearing a stage opens the expeditions; with nobody sent out yet the badge asks for someone
    // to go.
    Change([](Caller& c) { c.user.userStageInfo.clear_stage_id = 1; });
    EXPECT_TRUE(IsLit(expedition)) << "nobody is away";
    ASSERT_TRUE(Do(SendStartExpedition(1, {1})));
    // Earnings stop after eight hours. At 7 h 58 min there is still more to earn, and the two
    // minutes that follow reach the limit with no change to the player's data, so the clock alone
    // must light the badge.
    Pass(std::chrono::minutes(8 * 60 - 2));
    EXPECT_FALSE(IsLit(expedition));
    Pass(std::chrono::minutes(2));
    EXPECT_TRUE(IsLit(expedition));
}

TEST_F(PipmarkRulesTest, EachReasonToVisitAnEventEndsWithIt) {
    using enum eFixedTimeEventType;
    // Pairs an event with one thing that makes it worth a visit. The marble event has two such
    // reasons, its coin and its finished rounds, and each is tried without the other.
    const std::pair<eFixedTimeEventType, void (*)(Caller&)> reasons[] = {
        {randomSummon, [](Caller& c) { c.SetResource(Resource(350), 1); }},
        {zedadaCard, [](Caller& c) { c.SetResource(Resource(800), 1); }},
        {marble, [](Caller& c) { c.SetResource(Resource(355), 1); }},
        {marble, [](Caller& c) { c.user.userFixedTimeEventInfo.marbleInfo.finishCnt = 100; }},
        {treasure, [](Caller& c) { SetQuest(c, 3103, 20); }},
    };
    // Makes this the only event, begun an hour ago and ending after the given time, which is
    // negative for one already over. It asks the rules directly, so there is no manager to wait
    // for.
    auto runs = [&](eFixedTimeEventType type, std::chrono::minutes left) {
        DateTime now = TimeManager::I().GetServerTime();
        UserDataManager::I().fixedTimeEventInfos = {std::make_shared<FixedTimeEventInfo>(
            FixedTimeEventInfo{.eventType = type, .shop_category = 1, .start_date = now - 1h, .end_date = now + left})};
        return std::ranges::count(PipmarkRules::AskAll({}), fixedtimeevent) > 0;
    };
    for (auto [type, give] : reasons) {
        SCOPED_TRACE(NameOf(type));
        // Takes the earlier reasons away again, so each event first runs with nothing to do and
        // must stay dark.
        Change([](Caller& c) {
            for (int coin : {350, 355, 800}) c.SetResource(Resource(coin), 0);
            c.user.userFixedTimeEventInfo.marbleInfo.InfoReset();
            FindHeld<QuestInfo>(c.user, 3101)->step = 2;
        });
        EXPECT_FALSE(runs(type, 1min));
        Change(give);
        EXPECT_TRUE(runs(type, 1min));
        EXPECT_FALSE(runs(type, -1min));
    }
}

TEST_F(PipmarkRulesTest, ARankingEventLightsItsQuestsWhileItRunsAndThenItsReward) {
    Change([](Caller& c) { SetQuest(c, 2003, 20), SetQuest(c, 3003, 20); });
    // Puts the end of both rankings the given number of seconds ago; a negative number means they
    // still run. The special one also gets a closing time for its reward, a day after its end.
    auto litAt = [](int64_t afterTheEnd) {
        int64_t end = TimeManager::I().GetUnixServerTime() - afterTheEnd;
        UserDataManager::I().MyNewbieChannelInfo = std::make_shared<NewbieChannelInfo>(1, end);
        UserDataManager::I().MySPRankChannelInfo = std::make_shared<SPRankChannelInfo>(1, 1, end, end + day);
        auto lit = PipmarkRules::AskAll({});
        // Keeps only the ranking badges, which relies on their standing next to each other in the
        // enum, from newbie_ranking_quest to special_ranking_reward.
        std::erase_if(lit, [](auto badge) { return badge < newbie_ranking_quest || badge > special_ranking_reward; });
        return std::set(lit.begin(), lit.end());
    };
    EXPECT_EQ(litAt(-1), std::set({newbie_ranking_quest, special_ranking_quest}));
    UserDataManager::I().MySPRankChannelInfo = nullptr;
    EXPECT_THAT(PipmarkRules::AskAll({}), testing::Contains(newbie_ranking_quest));
    // At the very second of the end the newbie reward is already there, while the special one
    // follows a second later. At a full day it has closed again, and the newbie one stays.
    EXPECT_EQ(litAt(0), std::set({newbie_ranking_reward}));
    EXPECT_EQ(litAt(1), std::set({newbie_ranking_reward, special_ranking_reward}));
    EXPECT_EQ(litAt(day), std::set({newbie_ranking_reward}));
    User().newbieRankReward = User().specialRankReward = true;
    EXPECT_TRUE(litAt(1).empty());
}

TEST_F(PipmarkRulesTest, TheRewardForFightingLightsUpAfterTheFight) {
    FoundClan();
    EXPECT_FALSE(IsLit(season_rank_reward));
    ASSERT_TRUE(Do(SendEnterSeasonRankStage(false, false)));
    ASSERT_TRUE(Do(SendLeaveSeasonRankStage(100, 0)));
    EXPECT_TRUE(IsLit(season_rank_reward));
    // Three raids use up the day's entries, so what lights the badge afterwards is the reward.
    for (int raid = 0; raid < 3; ++raid) {
        ASSERT_TRUE(Do(SendEnterClanRaid()));
        ASSERT_TRUE(Do(SendLeaveClanRaid(UserDataManager::I().MyClanUid, 100, 0)));
    }
    EXPECT_TRUE(IsLit(clan_raid)) << "though no raid is left";

    User().userSeasonRankInfo.targetSeasonUnixEndDate = 0;
    // The line above writes to the record directly, so the change has to be announced for the
    // badges to be looked at again.
    UserState::MarkChanged();
    EXPECT_TRUE(IsLit(season_rank_reward)) << "it can be claimed for as long as the server says so";
    Pass(28 * 24h);
    EXPECT_FALSE(IsLit(season_rank_reward)) << "it came by mail";
}

TEST_F(PipmarkRulesTest, LeavingTheClanTakesItsBadgesAway) {
    FoundClan();
    EXPECT_TRUE(IsLit(clan_quest) && IsLit(clan_raid) && IsLit(clan));
    ASSERT_TRUE(Do(SendClanDissolution()));
    EXPECT_FALSE(IsLit(clan));
}

TEST_F(PipmarkRulesTest, PackagesWaitUntilTheyAreSeen) {
    auto& package = Row<tc_shop_billing>("stage_1");
    // The package shows once its needed stage is the next one to clear. If that were stage 50,
    // having cleared 48 would leave it dark and 49 would light it.
    Change([&](Caller& c) { c.user.userStageInfo.clear_stage_id = package.NEED_STAGE_ID - 2; });
    EXPECT_FALSE(IsLit(shop_stage_lock_package));
    Change([&](Caller& c) { c.user.userStageInfo.clear_stage_id = package.NEED_STAGE_ID - 1; });
    EXPECT_TRUE(IsLit(shop_stage_lock_package));
    // Listing the product here counts as having seen it; the stage reached stays the same.
    Change([&](Caller& c) { c.user.pipmarkProductIds = {package.PRODUCT_ID}; });
    EXPECT_FALSE(IsLit(shop_stage_lock_package));

    EXPECT_TRUE(IsLit(monthly_package));
    Change([](Caller& c) { c.user.monthlyPackageCategoryOpenDate = c.realm.Now(); });
    EXPECT_FALSE(IsLit(monthly_package));
    // Going back 31 days reaches an earlier month whatever today's date is.
    Change([](Caller& c) { c.user.monthlyPackageCategoryOpenDate = c.realm.Now() - 31 * day; });
    EXPECT_TRUE(IsLit(monthly_package));
}

// ---- On the screens ----

class PipmarkScreenTest : public GrowthScreenFixture {
protected:
    // Looks through everything below the named object, so a badge on a nested child counts too.
    bool HasBadge(const std::string& name) { return !Shown(name)->GetAllBelow<PipmarkAttacher>(false).empty(); }
};

TEST_F(PipmarkScreenTest, BadgesLeadToANewThingAndGoWhenItWasSeen) {
    Merge(std::make_shared<EquipmentInfo>(EquipmentInfo{.tid = 3101}));
    // Lets the manager take in the new thing before the popup opens and shows its tabs.
    Settle();
    Open("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup");
    EXPECT_TRUE(HasBadge("tab_cherish"));
    EXPECT_FALSE(HasBadge("tab_weapon") || HasBadge("tab_pelmora"));
    Press("tab_cherish");
    EXPECT_TRUE(HasBadge("tab_pelmora"));
    EXPECT_FALSE(HasBadge("tab_zoffle"));
    Photograph("badges_inventory");

    // The thing is seen on pelmora's tab, and moving on to the weapons follows before the check
    // that its badge is gone.
    Press("tab_pelmora");
    Press("tab_weapon");
    EXPECT_FALSE(HasBadge("tab_cherish"));
    // Both arrive while the popup is open, so the tabs have to gain their badges without being
    // opened anew.
    Merge(std::make_shared<EquipmentInfo>(EquipmentInfo{.tid = 3102}), std::make_shared<ZirevInfo>(1, 0, 1));
    Press("tab_zoffle");
    EXPECT_TRUE(HasBadge("tab_cherish") && HasBadge("tab_zirev"));
}

}  // namespace
