// Quests and the new day, through the client and the server.
#include "game/net/QuestCalls.h"
#include "game/net/ServerCall.h"

#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/net/CollectionCalls.h"
#include "game/net/GearCalls.h"
#include "game/net/HeroCalls.h"
#include "game/net/SummonCalls.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "server/Quests.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;

namespace {

// Groups of the sample content.
constexpr int mainQuest = 100, dailyAll = 1, dailyVisit = 2, dailyKills = 3, repeatedKills = 11, stages = 21;
constexpr int beginnerVisitOfDay2 = 1011, returnerVisit = 4001;

class QuestCallsTest : public SignedInFixture {
protected:
    // Gives a copy of the client's record. The group must be held, as the result of FindHeld is
    // used without a check.
    QuestInfo Quest(int group) { return *FindHeld<QuestInfo>(User(), group); }
    // Claims the step the client believes in. A client that has fallen behind therefore sends an
    // old step, which is what the test of the outdated client relies on.
    eResult Claim(int group) { return Do(SendQuestReward(group, Quest(group).step, false, false)).Result(); }
    // From now on the client reports these counts.
    void Report(std::vector<QuestInfo> counts) {
        // Ends the previous handler first, so that only the newest counts are reported. This also
        // ends any other handler tied to mCounter.
        mCounter.End();
        // The counts are captured by value, since the handler outlives this call. Each request
        // gets new records, so nobody can change the counts for the next one.
        UserInfoExtension::GetCurClientsideQuestInfosEvent.Add(mCounter, [counts] {
            Records<QuestInfo> records;
            for (auto& count : counts) records.push_back(std::make_shared<QuestInfo>(count));
            return records;
        });
    }
    QuestInfo With(int group, int64_t value) {
        auto quest = Quest(group);
        quest.currentValue = value;
        return quest;
    }

    Scope mCounter;
};

TEST_F(QuestCallsTest, AStepThatWasReachedBeforeItBeganIsDone) {
    Change([](Caller& caller) {
        // Stage 25 lies beyond what the following steps ask for, and no reward has been claimed
        // for it yet.
        caller.user.userStageInfo.clear_stage_id = 25;
        *FindHeld<QuestInfo>(caller.user, mainQuest) = {mainQuest, 3};
    });
    EXPECT_EQ(Claim(mainQuest), eResult::quest_condition_not_complete);
    // Step 3 waits for training and not for a stage. Once it is claimed, step 4 is done at once
    // thanks to the stages cleared earlier.
    Change([](Caller& caller) { FindHeld<PlayerEnchantInfo>(caller.user, ePlayerType::zoffle)->lv = 2; });
    EXPECT_EQ(Do(SendQuestRewardAll(eQuestCategory::main)).Result(), eResult::not_have_reward) << "only step by step";
    EXPECT_EQ(Claim(mainQuest), eResult::success);
    auto before = Have(diamond);
    EXPECT_EQ(Claim(mainQuest), eResult::success) << "the first stage";
    EXPECT_EQ(Have(diamond), before + 50);
    EXPECT_EQ(Quest(mainQuest).step, 5);

    ASSERT_TRUE(Do(SendQuestRewardAll(eQuestCategory::challenge)));
    // Both steps are claimed by a single call, from 1 to 3. The next one stays open, because 25
    // doesn't reach it.
    EXPECT_EQ(Quest(stages).step, 3) << "the stages 10 and 20 at once";
    EXPECT_EQ(Do(SendQuestRewardAll(eQuestCategory::challenge)).Result(), eResult::not_have_reward);
    EXPECT_EQ(Differences(), "");
}

TEST_F(QuestCallsTest, LevelsAndDrawsBeyondWhatEarlierStepsAskedForCountForTheNext) {
    // Puts the main quest at a step without playing up to it. The steps below are not visited in
    // order, so the value must follow from the totals and the table and not from the way there.
    auto standAt = [&](int step) {
        Change([=](Caller& caller) { *FindHeld<QuestInfo>(caller.user, mainQuest) = {mainQuest, step}; });
    };
    Give(eRewardMainType::equipment, 1001);
    Give(equipment_stone, 10000);
    ASSERT_TRUE(Do(SendEnchantEquipment(1001, 5)));
    standAt(22);
    EXPECT_EQ(Quest(mainQuest).currentValue, 3) << "step 17 asked for one level";
    standAt(28);
    // Of the five levels, one went to step 17 and three to step 22, so 5 - 1 - 3 = 1 is left for
    // this step.
    EXPECT_EQ(Quest(mainQuest).currentValue, 1);
    ASSERT_TRUE(Do(SendEnchantEquipment(1001, 1)));
    EXPECT_EQ(Quest(mainQuest).currentValue, 2);

    Give(diamond, 10000);
    ASSERT_TRUE(Do(SendBuySummon(eSummonType::player, 0, 100, false, false)));
    // The hundred draws were all of players. They fill this step and leave one for step 44, but
    // count for nothing at step 45.
    standAt(52);
    EXPECT_EQ(Quest(mainQuest).currentValue, 10);
    standAt(44);
    EXPECT_EQ(Quest(mainQuest).currentValue, 1);
    standAt(45);
    EXPECT_EQ(Quest(mainQuest).currentValue, 0) << "no weapons";
    EXPECT_EQ(Differences(), "");
}

TEST_F(QuestCallsTest, WhoPutAGiftOnAtOnceNeedNotTakeItOffForTheStepThatAsksForIt) {
    Change([](Caller& caller) {
        using enum eRewardMainType;
        // The first pair spells out the type and the braces after it take it over.
        for (auto [kind, tid] : {std::pair{player, 1001}, {ruzaz, 2}, {artifact, 101}, {ruzaz_equipment, 1001}})
            caller.Grant(RewardInfo{int(kind), tid, 1});
    });
    auto claimsOfTheSteps = [&] {
        // Each step is set anew and then claimed, so the condition has to be met by what is worn
        // already and not by an action taken during the step.
        int claims = 0;
        for (int step : {37, 109, 146, 173}) {
            Change([=](Caller& caller) { *FindHeld<QuestInfo>(caller.user, mainQuest) = {mainQuest, step}; });
            claims += Claim(mainQuest) == eResult::success;
        }
        return claims;
    };
    // Owning the four gifts isn't enough, they have to be worn.
    EXPECT_EQ(claimsOfTheSteps(), 0);
    ASSERT_TRUE(Do(SendEquipPlayer({1001, 2000, 3000, 4000, 2})));
    // The slot has to be opened before the artifact can go into it; && keeps that order.
    ASSERT_TRUE(Do(SendOpenArtifact(1)) && Do(SendEquipArtifact(1)));
    ASSERT_TRUE(Do(SendEquipRuzazEquipment(1001, 1)));
    EXPECT_EQ(claimsOfTheSteps(), 4);
}

TEST_F(QuestCallsTest, TheClientsCountPaysOnce) {
    Report({With(repeatedKills, 3500), With(stages, 1)});
    auto before = Have(diamond);
    EXPECT_EQ(Claim(repeatedKills), eResult::success);
    EXPECT_EQ(Have(diamond), before + 30);
    // The step takes 3000 and the rest is kept: 3500 - 3000 = 500.
    EXPECT_EQ(Quest(repeatedKills).currentValue, 500);
    // The handler still reports 3500. Taking that number over as it stands would pay a second
    // time.
    EXPECT_EQ(Claim(repeatedKills), eResult::quest_condition_not_complete) << "the same count again";
    EXPECT_EQ(Claim(stages), eResult::quest_condition_not_complete) << "not the client's to count";

    // Three outcomes: a count that is taken, one that is answered but not taken, and one for which
    // the call itself fails.
    EXPECT_TRUE(Do(SendClientSideQuestUpdate(eQuestActionType::채팅하기, 0, 1))->success);
    EXPECT_FALSE(Do(SendClientSideQuestUpdate(eQuestActionType::컨텐츠살펴보기, 0, 1))->success);
    EXPECT_FALSE(Do(SendClientSideQuestUpdate(eQuestActionType::아무거나소환하기, 0, 100)));
    EXPECT_EQ(Do(SendClearMainQuest()).Result(), eResult::invalid_request);
    EXPECT_EQ(Differences(), "");
}

TEST_F(QuestCallsTest, ADoubleTapClaimsOnceThoughAMonsterHasFallenBetween) {
    auto tapTwice = [this](auto claim) {
        // The claim is sent but not awaited, and the count is changed before the second tap. The
        // two requests then differ in content, so comparing their contents would not be enough to
        // catch the repeat.
        Report({With(repeatedKills, 3500)});
        auto first = claim();
        Report({With(repeatedKills, 3501)});
        // The outcome is read without waiting: the second claim is dropped while the first is
        // still under way.
        EXPECT_EQ(claim().GetOutcome(), Outcome::Dropped);
        Await(first);
        EXPECT_TRUE(first);
    };
    tapTwice([] { return SendQuestReward(repeatedKills, 1, false, false); });
    tapTwice([] { return SendQuestRewardAll(eQuestCategory::repeat); });
}

TEST_F(QuestCallsTest, NoMorePlayTimeIsPaidThanHasPassed) {
    constexpr int halfHours = 12;
    // Seventy minutes hold two full half hours, which pay 10 diamonds each, and 10 minutes remain.
    // The billion that is reported must not raise that.
    Pass(std::chrono::minutes(70));
    auto before = Have(diamond);
    Report({With(halfHours, 1'000'000'000)});
    EXPECT_EQ(Claim(halfHours), eResult::success);
    EXPECT_EQ(Have(diamond), before + 20);

    Do(SendClientSideQuestUpdate(eQuestActionType::플레이타임, 0, 1'000'000'000));
    Report({With(halfHours, 1'000'000'000)});
    EXPECT_EQ(Claim(halfHours), eResult::quest_condition_not_complete);
    // The 10 minutes left over and these 20 make the third half hour, so 30 diamonds have been
    // paid in all.
    Pass(std::chrono::minutes(20));
    EXPECT_EQ(Claim(halfHours), eResult::success);
    EXPECT_EQ(Have(diamond), before + 30);
}

TEST_F(QuestCallsTest, AClientWhoseQuestsAreOutOfDateFetchesThem) {
    // The server takes a claim that this client knows nothing of.
    QuestRewardReq claim{.clientVer = Network::ClientVersion(), .quest_groupid = dailyVisit, .step = 1};
    // Asks the server directly with the player's session, so the reply never reaches the client's
    // records. The client goes on believing in step 1.
    claim.session_id = User().session_id;
    ASSERT_EQ(server.Ask<QuestRewardRes>(claim).result, eResult::success);
    EXPECT_EQ(Claim(dailyVisit), eResult::quest_refresh);
    // The refusal makes the client fetch its quests by itself. Settle waits for that before the
    // records are compared.
    Settle();
    EXPECT_EQ(Quest(dailyVisit).step, 2);
    EXPECT_EQ(Quest(dailyAll).currentValue, 1);
}

TEST_F(QuestCallsTest, ADailyQuestPaysAgainForAnAdvertisement) {
    Give(ad_ticket, 1);
    // The step is fixed at 1 because Claim would send the next one once the reward has been taken.
    auto again = [&] { return Do(SendQuestReward(dailyVisit, 1, true, true)).Result(); };
    // Nothing can be paid again before it was paid once. This refusal must not use up the ticket,
    // as the only one is needed below.
    EXPECT_EQ(again(), eResult::quest_condition_not_complete);
    Claim(dailyVisit);
    auto before = Have(diamond);
    EXPECT_EQ(again(), eResult::success);
    EXPECT_EQ(Have(diamond), before + 100);
    EXPECT_EQ(Have(ad_ticket), 0);
    EXPECT_NE(again(), eResult::success);
    EXPECT_EQ(Differences(), "");
}

TEST_F(QuestCallsTest, TheNewDayStartsTheDailyOnesOverAndOpensTheTracks) {
    Claim(dailyVisit);
    Report({With(dailyKills, 500)});
    EXPECT_EQ(Claim(beginnerVisitOfDay2), eResult::quest_expired_event);
    int days = 0;
    // Must come after Report, which ends all handlers of mCounter, this one included.
    GlobalEvent::MidnightRefreshCallback.Add(mCounter, [&] { ++days; });
    Pass(24h);
    EXPECT_EQ(days, 1);
    EXPECT_EQ(Differences(), "");
    EXPECT_EQ(Claim(dailyVisit), eResult::success);
    // The handler still reports the 500 of the day before, and the new day must not count them.
    EXPECT_EQ(Claim(dailyKills), eResult::quest_condition_not_complete) << "yesterday's monsters";
    EXPECT_EQ(Claim(beginnerVisitOfDay2), eResult::success);

    EXPECT_EQ(Claim(returnerVisit), eResult::quest_expired_event);
    Pass(14 * 24h);
    EXPECT_EQ(Claim(returnerVisit), eResult::success);
}

TEST_F(QuestCallsTest, TheNewWeekBeginsAlsoForAClientThatSleptThroughMonday) {
    // At least one of the two wakes on another day.
    for (int level : {3, 4}) {
        Change([=](Caller& caller) {
            // The second round uses another level than the first, so a value left over from the
            // first week can't pass for the new one.
            HeldOrNew<ContentInfo>(caller.user, eContentType::GameCenterStage)->level = level;
            // Set to true so that the new week has something to clear.
            caller.user.userStageInfo.weekly_gamecenter_reward_flag = true;
        });
        // Eight days always contain a Monday and move the weekday on by one, so the two rounds
        // can't both end on a Monday.
        Pass(8 * 24h);
        EXPECT_EQ(User().userStageInfo.weekly_gamecenter_stage, level);
        EXPECT_FALSE(User().userStageInfo.weekly_gamecenter_reward_flag);
    }
}

TEST_F(QuestCallsTest, AMidnightWithinTheWeekKeepsTheArenaHoweverTheServerCountsWeeks) {
    // Changes only the client's record. The week number is made up, so comparing it with the
    // server's can't be what decides about the reset.
    User().pvpInfo.week = 1;
    User().pvpInfo.win = 3;
    Pass(24h);
    EXPECT_EQ(User().pvpInfo.win, 3);
    // Six days in all. The new week begins between the first and the sixth, so now the wins have
    // to go.
    Pass(5 * 24h);
    EXPECT_EQ(User().pvpInfo.win, 0);
}

TEST_F(QuestCallsTest, ARefusedNewDaySetsTheClockAndIsAskedForAgain) {
    // An hour further than the test moves the time, so the clock can only get there by taking the
    // time from the refused reply.
    int64_t later = TimeManager::I().GetUnixServerTime() + 25 * 3600;
    server.Spoil(MidnightRefreshReq::path,
                 [=](auto& reply) { reply.body = fmt::format(R"({{"result":-2,"serverUnixTime":{}}})", later); });
    Pass(24h);
    EXPECT_NEAR(double(TimeManager::I().GetUnixServerTime()), double(later), 3);
    // An empty function lifts the spoiling, and the next request gets a real answer.
    server.Spoil(MidnightRefreshReq::path, {});
    for (int second = 0; second < 30; ++second) {
        Steps(60);
        Settle();
    }
    // The refused request and one more. The client asks again by itself, but not over and over
    // while the thirty rounds go by.
    EXPECT_EQ(server.Count(MidnightRefreshReq::path), 2);
}

}  // namespace
