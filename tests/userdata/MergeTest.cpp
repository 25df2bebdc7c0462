/*
 * Checks how records from the server are merged into the player's state. The fixture hands its
 * user to UserDataManager; each test then gives Merge single records, lists or a whole reward and
 * looks at the same user for the outcome. Followers of Merged hear each record together with the
 * one it replaced, or null, while UserState::Changed tells of all changes together, later, when
 * frames pass.
 */
#include "game/userdata/Merge.h"

#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "tests/support/AppFixture.h"

namespace {

using enum eSubTypeResource;
using ResourceInfoExtension::GetAmount;
using testing::ElementsAre;

template <class Record>
Shared<Record> New(Record record) {
    return std::make_shared<Record>(std::move(record));
}

class MergeTest : public AppFixture {
protected:
    // The user exists before this body runs, since members are made first. The uid must be 7,
    // because the names of the settings in the reward test end with it.
    MergeTest() {
        Open();
        user->uid = 7;
        UserDataManager::I().SetUserInfo(user);
    }
    Shared<UserInfoClient> user = std::make_shared<UserInfoClient>();
    Scope scope;
};

TEST_F(MergeTest, ARecordTakesThePlaceOfTheOneWithItsWholeKey) {
    std::vector<int> levelsBefore;
    Merged<LimitStatInfo>.Add(scope, [&](auto&, auto& before) { levelsBefore.push_back(before ? before->level : -1); });
    // The key is player type and index together: (1, 1) comes twice, so level 8 replaces 6 in its
    // place, while (1, 0) and (2, 0) stay apart. Null records, in a list or alone, are skipped and
    // not announced.
    Merge(
        Records<LimitStatInfo>{New<LimitStatInfo>({ePlayerType(1), 0, 5}), nullptr,
                               New<LimitStatInfo>({ePlayerType(1), 1, 6}), New<LimitStatInfo>({ePlayerType(2), 0, 7})},
        New<LimitStatInfo>({ePlayerType(1), 1, 8}), Shared<LimitStatInfo>());

    EXPECT_THAT(levelsBefore, ElementsAre(-1, -1, -1, 6));
    ASSERT_EQ(user->limitStatInfos.size(), 3u);
    EXPECT_EQ(user->limitStatInfos[1]->level, 8);
    RemoveHeld<LimitStatInfo>(*user, ePlayerType(1), 0);
    EXPECT_EQ(FindHeld<LimitStatInfo>(*user, ePlayerType(1), 0), nullptr);
    EXPECT_EQ(FindHeld<LimitStatInfo>(*user, ePlayerType(2), 0)->level, 7);
}

TEST_F(MergeTest, AnAmountIsFollowedFromBeforeItIsOwnedAndNeverFallsBelowZero) {
    std::vector<int64_t> seen;
    ResourceInfoExtension::FollowAmount(scope, gold, [&](auto& amount) { seen.push_back(amount.ToInt64()); });
    Merge(New<Spent>({gold, 5}));
    EXPECT_TRUE(user->resourceInfos.empty()) << "neither asking nor spending makes an entry";

    Merge(New<ResourceInfo>({diamond, 9}), New<ResourceInfo>({gold, 50}), New<ResourceInfo>({gold, 50}));
    Merge(New<Spent>({gold, 30}), New<Spent>({gold, 70}));
    // Following starts with 0. The second 50 changes nothing and isn't told; then 50 - 30 = 20,
    // and spending 70 of those 20 stops at 0.
    EXPECT_THAT(seen, ElementsAre(0, 50, 20, 0));
    EXPECT_EQ(GetAmount(diamond), 9);

    scope.End();
    Merge(New<ResourceInfo>({gold, 1}));
    EXPECT_EQ(seen.size(), 4u);
}

TEST_F(MergeTest, ARewardBringsWhatThePlayerNowHasAndAnnouncesOnlyWhatIsNew) {
    std::vector<int> alarms;
    GlobalEvent::SendAlarm.Add(scope, [&](eAlarmType, int tid) { alarms.push_back(tid); });
    auto& settings = *mEngine->settings;
    // Marks 2 as already seen by player 7; the merge must not set it back to 1.
    settings.SetInt("pipmark_player_get_2_7", 0);
    user->user_lv = 12;
    Hold(*user, New<EquipmentInfo>({.tid = 1001}));

    RewardResult reward;
    reward.addStackReward.resourceInfos = {New<ResourceInfo>({gold, 10})};
    // The reward names both what was added, 10, and what the player has now, 110. The second one
    // counts: adding the 10 again would give a wrong amount.
    reward.curStackReward.resourceInfos = {New<ResourceInfo>({gold, 110})};
    reward.curStackReward.equipmentInfos = {New<EquipmentInfo>({1001, 0, 3}), New<EquipmentInfo>({.tid = 1002})};
    reward.curStackReward.ruzazInfos = {New<RuzazInfo>({.tid = 2})};
    reward.curStackReward.playerInfos = {New<PlayerInfo>({.tid = 2001})};
    reward.questUpdateInfo.updateQuestInfos = {New<QuestInfo>({100, 4})};
    Merge(New(reward));

    EXPECT_EQ(user->user_lv, 12) << "the reward named no level";
    EXPECT_EQ(GetAmount(gold), 110);
    EXPECT_EQ(FindHeld<EquipmentInfo>(*user, 1001)->count, 3);
    EXPECT_EQ(FindHeld<QuestInfo>(*user, 100)->step, 4);
    // 1001 was held before, so only its count changes. 1002 and 2 are new and raise an alarm; the
    // new player 2001 gets a mark in the settings but no alarm.
    EXPECT_THAT(alarms, ElementsAre(1002, 2));
    EXPECT_EQ(settings.GetInt("pipmark_player_get_2001_7"), 1);
    EXPECT_EQ(settings.GetInt("pipmark_player_get_2_7", -1), 0) << "it was seen before";

    Merge(New<RewardResult>({.user_lv = 13}));
    EXPECT_EQ(user->user_lv, 13);
}

TEST_F(MergeTest, AnOptionalListReplacesThePlayersOwnOnlyIfItCame) {
    Merge(New<QuestInfo>({1, 3}), New<QuestInfo>({2, 3}));
    std::vector<int> stepsBefore;
    Merged<QuestInfo>.Add(scope, [&](auto&, auto& before) { stepsBefore.push_back(before ? before->step : 0); });
    Merge(std::optional<Records<QuestInfo>>());
    EXPECT_EQ(user->userQuestInfo.questInfos.size(), 2u);

    // A list that came is the whole truth: quest 1 is dropped, quest 2 goes back from step 3 to 1,
    // and quest 5 is new, heard as 0.
    Merge(std::optional(Records<QuestInfo>{New<QuestInfo>({2, 1}), New<QuestInfo>({5, 1})}));
    EXPECT_EQ(FindHeld<QuestInfo>(*user, 1), nullptr);
    EXPECT_THAT(stepsBefore, ElementsAre(3, 0));
}

TEST_F(MergeTest, WhoFollowsTheSpacePoliceGoesOnFollowingIt) {
    int changes = 0;
    user->spacePoliceInfo.statInfos.changed.Add(scope, [&](auto&&...) { ++changes; });
    // The follower hangs on the list inside the user, so the merge must change that list and not
    // swap it for another. Filling it and emptying it are the two changes.
    Merge(New<SpacePoliceInfo>({.statInfos = {New<SpacePoliceStatInfo>({1, 0, 2})}}), New<SpacePoliceInfo>({}));
    EXPECT_EQ(changes, 2);
    EXPECT_TRUE(user->spacePoliceInfo.statInfos.empty());
}

TEST_F(MergeTest, AnOfferOpensAgainOnlyWhenItHasRunOut) {
    std::vector<int64_t> opened;
    Merged<BillingView>.Add(scope, [&](auto& offer, auto&) { opened.push_back(offer->view_end_date); });
    TimeManager::I().SetTimeManager(1000);
    Merge(New<BillingView>({"starter", 2000}), New<BillingView>({"starter", 2500}));
    TimeManager::I().SetTimeManager(3000);
    // At 1000 the end moved from 2000 to 2500 while the offer ran, so it didn't open again. At
    // 3000 an end of 2000 is already past; only 4000 opens it anew.
    Merge(New<BillingView>({"starter", 2000}), New<BillingView>({"starter", 4000}));
    EXPECT_THAT(opened, ElementsAre(2000, 4000));
    EXPECT_EQ(user->billingViews.size(), 1u);
}

TEST_F(MergeTest, TheChangeIsToldOnceAFrameAndWithEachNewMinute) {
    TimeManager::I().SetTimeManager(6000);
    mEngine->Step(1.5);
    int told = 0;
    UserState::Changed.Add(scope, [&] { ++told; });

    Merge(New<PvpInfo>({.win = 3}), New<PlayerEquipInfo>({.ruzaz = 4}));
    EXPECT_EQ(told, 0);
    Steps(3);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(user->pvpInfo.win, 3);
    EXPECT_EQ(user->playerEquipInfo.Value()->ruzaz, 4);

    // 6000 is a full minute, and 1.5 seconds have passed since. The next 70 cross only 6060, so
    // exactly one more call comes.
    for (int second = 0; second < 70; ++second) mEngine->Step(1);
    EXPECT_EQ(told, 2);
}

}  // namespace
