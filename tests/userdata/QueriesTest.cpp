/*
 * Asks the userdata queries about one made-up player and the few table rows that each test puts in
 * place itself. The fixture makes that player the manager's userInfo before a test body runs, so
 * queries that take no user see the same record that a test changes through `user`. HeldOrNew adds
 * a missing record to him, which lets a test go from "has none" to "has some" step by step.
 * Handlers and subscriptions are added with `scope`.
 */
#include "engine/ui/Text.h"
#include "game/core/ui/UILinks.h"
#include "game/records/ActionLogs.h"
#include "game/tables/ClanTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/ui/progress/QuestViewer.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ArtifactInfoExtension.h"
#include "game/userdata/queries/ClanExtension.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/userdata/queries/QuestExtension.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "game/userdata/queries/ReactiveTextExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/StringExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "tests/support/AppFixture.h"

namespace {

// There are no translations here, so texts come as they are written.
class QueriesTest : public AppFixture {
protected:
    // Runs as the initializer of `user`. The reference stays good only while the manager holds
    // this record, so a test must not replace userInfo and go on using `user`.
    UserInfoClient& SignIn() {
        Open();
        auto user = UserDataManager::I().userInfo = std::make_shared<UserInfoClient>();
        user->uid = 7;
        return *user;
    }
    UserInfoClient& user = SignIn();
    Scope scope;
};

TEST_F(QueriesTest, ExperienceReachesALevelWhenItEqualsItsSum) {
    // A row is level, experience for this level, and the sum so far: level 3 takes 200 more than
    // level 2, which makes 300.
    TableMgr::Put<tc_account_exp>({{1, 0, 0}, {2, 100, 100}, {3, 200, 300}});
    user.user_lv = 1;
    // He has no experience record yet. The question must answer no without adding one, which the
    // next check proves.
    EXPECT_FALSE(UserInfoExtension::CanLevelUp(user));
    EXPECT_TRUE(user.resourceInfos.empty()) << "asking changes nothing";

    struct Case {
        int level, exp;
        bool canRise;
        // The level after the one that his experience reaches, but no higher than the last row: 99
        // gives 2, 100 gives 3, and 300 stays at 3.
        int onTheWayTo;
    };
    // Level 3 has no next row, so even 999 can't raise him.
    for (auto c :
         {Case{1, 99, false, 2}, {1, 100, true, 3}, {2, 299, false, 3}, {2, 300, true, 3}, {3, 999, false, 3}}) {
        user.user_lv = c.level;
        HeldOrNew<ResourceInfo>(user, eSubTypeResource::user_exp)->SetValue(c.exp);
        EXPECT_EQ(UserInfoExtension::CanLevelUp(user), c.canRise) << c.exp;
        EXPECT_EQ(UserInfoExtension::GetCalcUserLevel(user), c.onTheWayTo) << c.exp;
    }

    // Here the sum is what leads out of a level: 100 leaves level 1 and 300 leaves level 2. The
    // last row adds nothing and is not given as a level of its own, so 599 and 600 both read as 3.
    TableMgr::Put<tc_clan_exp>({{1, 100, 100}, {2, 200, 300}, {3, 300, 600}, {4, 0, 600}});
    for (auto [exp, level] : {std::pair(0, 1), {100, 2}, {599, 3}, {600, 3}})
        EXPECT_EQ(ClanExtension::GetCalcClanLevel(exp), level) << exp;
}

TEST_F(QueriesTest, AStepOfTheSpacePoliceOpensByTheOneBefore) {
    // Only step 1 has a row. Step 2 is judged by the level of step 1 against that row's
    // NEED_LEVEL.
    TableMgr::Put<tc_space_police_stat>({{.STEP = 1, .NEED_LEVEL = 5}});
    // The first step has none before it and needs no record.
    EXPECT_TRUE(UserInfoExtension::IsOpenSpacePoliceStat(1));
    EXPECT_FALSE(UserInfoExtension::IsOpenSpacePoliceStat(2));
    HeldOrNew<SpacePoliceStepInfo>(user, 1)->level = 4;
    EXPECT_FALSE(UserInfoExtension::IsOpenSpacePoliceStat(2));
    // The needed level itself is enough: 4 is too low, 5 opens.
    HeldOrNew<SpacePoliceStepInfo>(user, 1)->level = 5;
    EXPECT_TRUE(UserInfoExtension::IsOpenSpacePoliceStat(2));
}

TEST_F(QueriesTest, StatsRanksAndQuestsReadAsThePlayerExpects) {
    auto attack = eUserStatType(300);
    TableMgr::Put<tc_stat>({{.STAT_TYPE = attack, .NAME = "공격력", .IS_PERCENT = true, .DESC = "{0} 증가"}});
    TableMgr::Put<tc_stage>({{.TID = 27, .CHAPTER_ID = 3, .STAGE_ID = 7}});
    // Fills {0} with what the target means for this action and {1} with the goal, so 1500 comes
    // out as "1,500" in each text.
    auto quest = [](int action, int64_t target) {
        return QuestExtension::GetQuestDesc(
            {.ACTION_TYPE = eQuestActionType(action), .TARGET = target, .GOAL = 1500, .DESC = "{0}: {1}"});
    };
    // The value 1234.5 gets its thousands comma, and its percent sign from IS_PERCENT, before it
    // goes into the {0} of DESC. Rank 10000 is the last that is shown; 10001 and 0 both count as
    // outside. A stage score is a stage id, so 27 reads "3-7" through its row, while 1e30 fits no
    // id and reads as no record. In the quests, target 27 is a stage, 2000 is a plain number, and
    // 9 names nothing and leaves its place empty.
    const std::pair<std::string, std::string> texts[] = {
        {UserInfoExtension::GetStatNameValue(attack, 1234.5), "공격력 1,234.5% 증가"},
        {RankInfoExtension::GetRankText(3000, true), "<color=#64FA64>[3000위]</color>"},
        {RankInfoExtension::GetRankText(10000), "<color=#afafaf>10000위</color>"},
        {RankInfoExtension::GetRankText(10001), "<color=#afafaf>순위 밖</color>"},
        {RankInfoExtension::GetRankText(0), "<color=#afafaf>순위 밖</color>"},
        {RankInfoExtension::GetScoreName(eRankType::stage, 27), "3-7"},
        {RankInfoExtension::GetScoreName(eRankType::stage, 1e30), "기록 없음"},
        {RankInfoExtension::GetScoreName(eRankType::power, 1234567), "1.23a"},
        {RankInfoExtension::GetScoreName(eClanRankType::clan_exp, 1234567), "1,234,567"},
        {RewardInfoExtension::GetTierName(8, true), ""},
        {ClanExtension::GetClanGrade(eClanMemberGrade::member), "길드원"},
        {QuestExtension::GetQuestCategoryName(eQuestCategory::clanQuest), ""},
        {quest(3, 2), "도르빅: 1,500"},
        {quest(35, 27), "3-7 STAGE: 1,500"},
        {quest(36, 9), ": 1,500"},
        {quest(14, 2000), "2,000: 1,500"},
        {StringExtension::ReplaceNewLineToHTMLTagIf("a\\nb\r\nc"), "a<br>b<br>c"},
        {StringExtension::EncloseQuotesIf(StringExtension::ReplaceQuotesIf(R"(a,"b")")), R"("a,""b""")"},
    };
    for (auto& [text, expected] : texts) EXPECT_EQ(text, expected);
}

TEST_F(QueriesTest, AnEmptyTranslationOfAMailGivesItsPlainText) {
    Records<LocaleStringInfo> texts = {std::make_shared<LocaleStringInfo>(eLocale::English, "")};
    EXPECT_EQ(StringExtension::InOwnLanguage(texts, "plain"), "plain");
    // The list holds pointers, so this changes the record that the next question reads.
    texts[0]->message = "hello";
    EXPECT_EQ(StringExtension::InOwnLanguage(texts, "plain"), "hello");
}

TEST_F(QueriesTest, RecordsRowsAndRewardsAreTheSameThing) {
    tc_equipment sword{.TID = 1003, .NAME = "검", .TIER = 2, .GRADE = 1};
    TableMgr::Put<tc_equipment>({sword});
    auto held = HeldOrNew<EquipmentInfo>(user, 1003);
    held->count = 4;

    // A held record turns into a reward with its own count: main type 2, id 1003, 4 pieces.
    EXPECT_EQ(Reward::Of(*held), Reward::Of(RewardInfo{2, 1003, 4}));
    EXPECT_EQ(EquipmentInfoExtension::GetNameWithTier(sword), "<color=#52D43B>[커먼]</color> 검");
    // The row has no count. The number comes from the signed-in player's record of the same id.
    EXPECT_EQ(Reward::Of(sword).OwnedCount(), BigInteger(4));
    // No number at all, which differs from owning 0.
    EXPECT_EQ(Reward::Of(ArtifactInfo{}).OwnedCount(), std::nullopt);
    EXPECT_EQ(EquipmentInfoExtension::GetEnchantCost(*held), 0);

    // Things that no table knows.
    EXPECT_EQ(RewardInfoExtension::GetTier(eRewardMainType::equipment, 5), 1);
    EXPECT_EQ(RewardInfoExtension::GetTier(eRewardMainType::item, 5), 1);
    // Asked about a record itself, the answer for an unknown id differs by kind: 0 here and -1 for
    // an artifact. Callers can't test them all against one value.
    EXPECT_EQ(EquipmentInfoExtension::GetTier(ZirevInfo{5}), 0);
    EXPECT_EQ(ArtifactInfoExtension::GetTier({.tid = 5}), -1);
}

TEST_F(QueriesTest, WhatIsInUseStandsInForAMissingPreset) {
    // What he wears now, marked with 9. The presets below carry their own number instead, so each
    // result tells where it came from.
    user.playerEquipInfo = std::make_shared<PlayerEquipInfo>(PlayerEquipInfo{.ruzaz = 9});
    EXPECT_EQ(PresetInfoExtension::GetPlayerEquipInfo(user, 0).ruzaz, 9);
    // Artifacts have no such fallback; callers must expect null.
    EXPECT_EQ(PresetInfoExtension::GetArtifactPresetInfo(user, 0), nullptr);

    for (int i : {1, 2}) HeldOrNew<PlayerEquipPreset>(user, i)->equipInfo.ruzaz = i;
    user.userPlayerEquipInfo.activePresetID = 1;
    // A main preset points to one preset of each type. The title entry comes first, so a lookup
    // that ignored the type would give 1 and not 2.
    HeldOrNew<MainPreset>(user, 3)->infos = {std::make_shared<PresetInfo>(ePresetType::title, 1),
                                             std::make_shared<PresetInfo>(ePresetType::player, 2)};
    // Main preset 3 leads to player preset 2.
    EXPECT_EQ(PresetInfoExtension::GetPlayerEquipInfo(user, 3).ruzaz, 2);
    // There is no main preset 4, so the active player preset 1 answers.
    EXPECT_EQ(PresetInfoExtension::GetPlayerEquipInfo(user, 4).ruzaz, 1);
    // This one takes the number of a player preset directly, but falls back to the active one in
    // the same way.
    EXPECT_EQ(PresetInfoExtension::GetPlayerEquipInfoFromPreset(user, 4).ruzaz, 1);
    HeldOrNew<PlayerEquipPreset>(user, 5);
    EXPECT_EQ(PresetInfoExtension::GetPlayerEquipInfoFromPreset(user, 5).ruzaz, 9) << "a preset without heroes";
}

TEST_F(QueriesTest, EachPlayerHasHisOwnChoicesAndTheLimitDungeonsShareTheirs) {
    ContentInfoExtension::SetPreset(eContentType::LimitDungeonDorvik, 3);
    // The key carries the player's uid and one name for all limit dungeons. That is why the next
    // line reads Dorvik's 3 for Quillo.
    EXPECT_EQ(mEngine->settings->GetInt("presetContentLimitDungeon_7"), 3);
    EXPECT_EQ(ContentInfoExtension::GetPreset(eContentType::LimitDungeonQuillo), 3);
    // A content without such a choice gives an empty key.
    EXPECT_EQ(ContentInfoExtension::GetAutoTryKey(eContentType::PuzzleStage), "");
    user.uid = 8;
    // Under uid 8 nothing is stored yet, and a missing choice reads as 0.
    EXPECT_EQ(ContentInfoExtension::GetPreset(eContentType::LimitDungeonDorvik), 0);
}

TEST_F(QueriesTest, AQuestLeadsToWhereItIsDoneUnlessThatIsLocked) {
    Start();
    std::vector<std::pair<int, int>> moves;
    UILinks::MoveContents.Add(scope, [&](auto place, int shortcut) { moves.emplace_back(int(place), shortcut); });
    // Only the expedition is locked, so a refusal for any other quest has a different cause.
    UILinks::IsContentsLocked.Add(scope, [](auto place) { return place == eLimitContentsType::expedition; });
    for (auto [action, target] : {std::pair(1, 3), {2, 7}, {33, 0}, {36, 5}, {55, 9}, {44, 0}})
        EXPECT_TRUE(QuestExtension::Move(eQuestActionType(action), target, false));
    EXPECT_FALSE(QuestExtension::Move(eQuestActionType::출석하기, 0, false));
    EXPECT_FALSE(QuestExtension::Move(eQuestActionType::탐험보내기, 0, false));
    // One move for each of the six quests in the loop, in their order: action 1 with target 3
    // gives {28, 1002}, action 44 gives {204, 4}. The two refused quests must leave no move
    // behind.
    EXPECT_EQ(moves, (decltype(moves){{28, 1002}, {28, -1}, {29, 0}, {100, 0}, {100, -1}, {204, 4}}));
}

TEST_F(QueriesTest, ALabelFollowsAValueUntilItsScopeEnds) {
    auto& label = Object::New("label").Add<Text>();
    ReactiveTextExtension::SubscribeToText(scope, user.user_lv, &label);
    user.user_lv = 5;
    // Ends the subscription, so the 6 that follows doesn't reach the label.
    scope.End();
    user.user_lv = 6;
    EXPECT_EQ(label.text, "5");
}

TEST_F(QueriesTest, ALogRecordIsStampedWhenItIsMade) {
    // No date is passed in, yet the JSON has one. The pattern checks its form, such as 2000/01/31
    // 09:05:00, and not its value, which depends on the clock.
    EXPECT_THAT(ToJson(StickerLog{{{7, "drawn"}, 3, 0, 1}}),
                testing::MatchesRegex(R"(.*"date":"[0-9]{4}/[0-9]{2}/[0-9]{2} [0-9:]{8}","tid":3,.*)"));
}

}  // namespace
