// What a player has earned, but not claimed when its time ended, comes by mail.
#include "game/net/ClanCalls.h"
#include "game/net/EventCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/RankCalls.h"
#include "game/net/RewardCalls.h"
#include "game/net/SummonCalls.h"
#include "game/tables/QuestTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/social/Neighbours.h"
#include "tests/support/SignedInFixture.h"

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;

namespace {

// Declared ahead because the two types need each other: the fixture takes Earning as its
// parameter, and Earning points to functions that take the fixture.
struct Earning;

// Each earning method is public, since the lambdas of the table below call it from outside. It
// plays up to a point where something is earned but not yet claimed.
class UnclaimedRewardsTest : public SignedInFixture, public testing::WithParamInterface<Earning> {
public:
    void SetUp() override {
        SignedInFixture::SetUp();
        TableMgr::Put<tc_unlock>({});
        server.With(GrowNeighbours);
    }

    // The monthly pass of adventures, of which the first two steps are reached, with the first claimed.
    void EarnPass(bool isBought) {
        Change([=](Caller& caller) {
            FindHeld<UserSeasonPassInfo>(caller.user, 5)->pass_point = 250;
            if (isBought) caller.user.billingInfo.active_season_pass_tids = {5};
        });
        ASSERT_TRUE(Do(SendSeasonPassReward(5, 1, true)));
    }
    void RollDice() {
        // Five rolls of which only the last moves the pawn, since a full lap would earn more.
        Change([](Caller& caller) { caller.user.userFixedTimeEventInfo.marbleInfo.useDiceCnt = 4; });
        ASSERT_TRUE(Do(SendUseMarbleDice(false, false)));
    }
    void SummonAtRateUp() {
        // Exactly enough for the 10 and the 100 draws below. The claim between them takes what the
        // first ten earned, so only the steps reached afterwards are left for the mail.
        Change([](Caller& caller) { caller.SetResource(ticket_summon_limit_player, 110); });
        // The first event in the client's list has to be the heroes' one, as its id is used for a
        // limit_player summon. An empty list makes at() throw.
        int tid = UserDataManager::I().rateupSummonEventInfos.at(0)->tid;
        ASSERT_TRUE(Do(SendBuySummon(eSummonType::limit_player, tid, 10, true, false)));
        ASSERT_TRUE(Do(SendRewardRateUpSummon(tid)));
        ASSERT_TRUE(Do(SendBuySummon(eSummonType::limit_player, tid, 100, true, false)));
    }
    void FightSeasonBoss() {
        ASSERT_TRUE(Do(SendEnterSeasonRankStage(false, false)));
        ASSERT_TRUE(Do(SendLeaveSeasonRankStage(100, 0)));
    }
    void Raid() {
        // A clan comes first, because leaving a raid needs MyClanUid.
        ASSERT_TRUE(Do(SendRecommendClanJoin()));
        for (int i = 0; i < 2; ++i) {
            ASSERT_TRUE(Do(SendEnterClanRaid()));
            ASSERT_TRUE(Do(SendLeaveClanRaid(UserDataManager::I().MyClanUid, 10, 0)));
        }
        // Claimed once after two raids, and still a part remains for the mail. The same raids also
        // earn the clan's rank reward, which comes under a title of its own.
        ASSERT_TRUE(Do(SendClanRaidPlayReward()));
    }

protected:
    // Opens the mailbox, and tells what the new mails of this title hold.
    std::string TakeMails(const std::string& title) {
        std::string text;
        auto mailbox = Do(SendGetMailInfo());
        for (auto& mail : mailbox->mailInfos) {
            // Mails whose reward was taken are passed over, so that each call tells only what is
            // new. mDot must be set before the call, but matters only if a mail of this title is
            // found.
            if (mail->title != title || mail->reward_flag) continue;
            EXPECT_TRUE(mDot) << "no red dot";
            for (auto& reward : mail->rewardInfos)
                text +=
                    fmt::format("{} {}, ", NameOf(eSubTypeResource(reward->sub_type)), reward->GetValue().ToString());
        }
        // Comes after the reading, since opened mails would no longer count as new.
        Do(SendOpenMail(0, true));
        return text;
    }
    std::string PassAndTakeMails(std::chrono::seconds time, const std::string& title) {
        // Lowered first, so that a dot seen afterwards can only come from the time that passes
        // here. It is read before the mailbox is opened.
        User().haveMail = false;
        Pass(time);
        mDot = User().haveMail;
        return TakeMails(title);
    }

    bool mDot = false;
};

// The title picks the mails, and mailed is the exact text TakeMails() builds, with a comma and a
// space after each reward. As earn is a plain function pointer, its lambdas cannot capture
// anything.
struct Earning {
    const char* name;
    const char* title;
    std::string mailed;
    void (*earn)(UnclaimedRewardsTest&);
};

// Test names are made from this output, so each name must be unique and consist of letters, digits
// or underscores.
void PrintTo(const Earning& earning, std::ostream* out) {
    *out << earning.name;
}

const Earning earnings[] = {
    {"Pass", "모험 패스", "diamond 60, ", [](auto& test) { test.EarnPass(false); }},
    {"BoughtPass", "모험 패스", "diamond 1060, ", [](auto& test) { test.EarnPass(true); }},
    {"Dice", "집사의 세계 여행", "ad_ticket 2, ", [](auto& test) { test.RollDice(); }},
    {"RateUp", "포인트 보상", "ticket_summon_limit_player 10, diamond 1000, ",
     [](auto& test) { test.SummonAtRateUp(); }},
    {"SeasonBoss", "보스 습격 참여 보상", "diamond 100, ", [](auto& test) { test.FightSeasonBoss(); }},
    {"ClanRaid", "길드 레이드 참여 보상", "clan_raid_point 150, ", [](auto& test) { test.Raid(); }},
    {"ClanRank", "길드 레이드 보상", "diamond 560, clan_raid_point 700, clan_coin 135, ",
     [](auto& test) { test.Raid(); }},
};
INSTANTIATE_TEST_SUITE_P(, UnclaimedRewardsTest, testing::ValuesIn(earnings), testing::PrintToStringParamName());

TEST_P(UnclaimedRewardsTest, ComeByMailOnceWhileThePlayerStaysOn) {
    GetParam().earn(*this);
    std::string mailed;
    // The texts of all ten weeks are joined, so a reward mailed twice would appear twice, in
    // whichever week it came.
    for (int week = 0; week < 10; ++week) mailed += PassAndTakeMails(7 * 24h, GetParam().title);
    EXPECT_EQ(mailed, GetParam().mailed);
}

TEST_P(UnclaimedRewardsTest, ComeByMailOnceToWhoHasBeenAwayForMonths) {
    GetParam().earn(*this);
    // Others play on meanwhile.
    std::string player = signedIn;
    for (int week = 0; week < 10; ++week) {
        SignIn("jun");
        Pass(7 * 24h);
    }
    SignIn(player);
    // Here the dot has to come from the sign-in itself, as no time passes while this player is on.
    mDot = User().haveMail;
    EXPECT_EQ(TakeMails(GetParam().title), GetParam().mailed);
    // The machine's clock is set back to the first day, and then right again.
    for (int days : {0, -70, 70, 70}) {
        // The steps add up: the clock stands at day 70, then 0, 70 and 140. None of these sign-ins
        // may bring the reward again.
        server.With([=](Realm& realm) { realm.operation.clockAhead += days * 24 * 3600; });
        SignIn(player);
        EXPECT_EQ(TakeMails(GetParam().title), "") << days;
    }
}

// An earlier version mailed the points of a past season only at the next sign-in.
TEST_F(UnclaimedRewardsTest, PointsComeByMailAlsoWhenTheDayHasBegunWithoutThem) {
    SummonAtRateUp();
    // Moved ahead before the time passes, so that after 14 days the server takes the day as
    // already begun. The mail then cannot depend on the start of a day.
    server.WithAccount(signedIn, [](Account& account) { account.dayBegan += 14 * 24 * 3600; });
    Pass(14 * 24h);
    SignIn(signedIn);
    EXPECT_THAT(MailTitles(), testing::Contains("포인트 보상"));
}

}  // namespace
