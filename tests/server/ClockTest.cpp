// What players find after the clock of the server's machine was wrong, or in another time zone.
#include "game/core/app/TimeManager.h"
#include "game/net/ArenaCalls.h"
#include "game/net/ClanCalls.h"
#include "game/net/EventCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/QuestCalls.h"
#include "game/net/RankCalls.h"
#include "game/net/RewardCalls.h"
#include "game/net/ShopCalls.h"
#include "game/net/StageCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/social/Neighbours.h"
#include "tests/support/SignedInFixture.h"
#include "tests/support/TempFolder.h"
#include "tests/support/TimeZone.h"

using namespace Network;
using namespace std::chrono_literals;

namespace {

// Shifts the clock under a running server and checks that days, weeks and seasons neither begin
// twice nor stay shut. Tests compare Calendar before and after MoveClock, or claim a day's gifts
// with TakeGifts and expect no refusals. Pass lets time go by as usual while MoveClock turns the
// clock, so their order decides whether records carry dates that lie ahead. The time zone tests
// use HomeServer instead: it opens a realm on a folder, plays in steps of five minutes and saves
// on destruction, so the next one on that folder goes on from there.
constexpr auto year = 365 * 24h;

// The player is a computer-made one to whom everything is open.
class ClockTest : public SignedInFixture {
protected:
    // Moves the clock of the machine on which the server and the game run. The player stays on, and then signs in again.
    void MoveClock(std::chrono::seconds by) {
        // clockAhead counts seconds and is added to, so a move by -year and then by year - 1h
        // leaves the server one hour behind. The device is moved by the same amount below, because
        // both stand for one machine.
        server.With([=](Realm& realm) { realm.operation.clockAhead += by / 1s; });
        auto& device = mEngine->world.clock;
        device.SetDate(device.Date() + by);
        Steps(130);
        Settle();
        // Compared before the new sign-in, so that a difference which arose while the player
        // stayed on isn't hidden by loading everything afresh.
        EXPECT_EQ(Differences(), "");
        SignIn(signedIn);
    }

    // Takes all that a day gives, and names what was refused.
    std::string TakeGifts() {
        // Stays empty when everything was granted. Refusals are collected instead of failing at
        // once, so one run names each gift that was withheld, with its result code.
        std::string refused;
        auto take = [&](const char* gift, const SentCall& call) {
            Await(call);
            if (!call) refused += fmt::format("{} ({}) ", gift, int(call.Result()));
        };
        // The loop goes over a vector of its own, so it stays valid even if a reply replaces the
        // user's list while the boards are being claimed.
        std::vector boards(User().userAttendanceInfos.begin(), User().userAttendanceInfos.end());
        EXPECT_FALSE(boards.empty());
        for (auto& board : boards) {
            // The step asked for is the one after the last one taken: a board at 6 asks for 7, and
            // a board at 7 is full and is left out, since asking again would count as a refusal.
            if (board->reward_step < 7)
                take("attendance", SendAttendanceReward(board->attendance_tid, board->reward_step + 1, false, false));
        }
        take("roulette", SendRoulette(false));
        take("buff", SendActiveAdBuff(1, false));
        take("mailbox", SendMailReward(false));
        take("quests", SendQuestRewardAll(eQuestCategory::daily));
        take("package", SendFreeInappBilling("free_daily", false));
        take("stage", SendBasicStageDailyRankReward(false, false));
        take("clan dungeon", SendRewardClanDungeon());
        auto fight = SendEnterPvp(false, 0);
        take("arena", fight);
        // Leaving needs the opponent's uid from the reply to entering. When entering was refused
        // there is none, and the refusal is already noted.
        if (fight) take("arena", SendLeavePvp(fight->targetUserInfo->uid, true));
        take("season", SendEnterSeasonRankStage(false, false));
        take("season", SendLeaveSeasonRankStage(1000, 0));
        take("event", SendUseMarbleDice(false, false));
        return refused;
    }

    void WinInTheArena() {
        auto fight = Do(SendEnterPvp(false, 0));
        // ASSERT_TRUE returns from this function on failure, so the opponent isn't read from a
        // missing reply. It needs a function that returns void, which is why the points are
        // fetched separately by ArenaPoints.
        ASSERT_TRUE(fight);
        EXPECT_TRUE(Do(SendLeavePvp(fight->targetUserInfo->uid, true)));
    }
    // This week's points in the arena, as everybody sees them.
    double ArenaPoints() { return Do(SendGetPvpRankInfo(true))->myRankInfo->point; }

    // What begins anew with a day, a week, a month or a season.
    std::string Calendar() {
        // The points come from a call to the server and the rest from the server's own account, so
        // the snapshot doesn't depend on what the client remembers. Two snapshots are compared as
        // text: a single changed field in these records makes them differ.
        std::string text = fmt::format("arena {}", ArenaPoints());
        server.WithAccount(signedIn, [&](Account& account) {
            auto& user = *account.user;
            text += ToJson(user.pvpInfo) + ToJson(user.userAttendanceInfos) + ToJson(user.userSeasonPassInfos) +
                    ToJson(user.userFixedTimeEventInfo) + ToJson(user.userQuestInfo) + ToJson(user.relayPackageInfo);
        });
        return text;
    }
};

TEST_F(ClockTest, SigningInWhileItIsBehindCostsNothing) {
    server.With(GrowNeighbours);
    SignIn(NeighbourId(1));
    // From Tuesday noon to two minutes after the next Monday began.
    Pass(5 * 24h + 12h + 2min);
    // At about 00:02 on Monday, five minutes back means 23:57 on Sunday, across the border of both
    // a day and a week. The second round goes back a whole month. The trace shows 0 and 720 hours.
    for (std::chrono::seconds behind : {std::chrono::seconds(5min), std::chrono::seconds(30 * 24h)}) {
        SCOPED_TRACE(behind / 1h);
        SignIn(signedIn);
        // The gifts are taken before the snapshot, so a day that wrongly began anew would show up
        // as claims that were reset.
        EXPECT_EQ(TakeGifts(), "");
        auto before = Calendar();
        MoveClock(-behind);
        EXPECT_EQ(Calendar(), before);
        MoveClock(behind);
        EXPECT_EQ(Calendar(), before);
        // A real day goes by, so that the next round finds gifts to take again.
        Pass(24h);
    }
}

TEST_F(ClockTest, WhileItIsAMonthAheadNobodyGetsInWhoHasNotConfirmedTheDate) {
    server.With([](Realm& realm) { realm.operation.asksForDate = true; });
    EXPECT_TRUE(Do(SendAttendanceReward(User().userAttendanceInfos.at(0)->attendance_tid, 1, false, false)));
    auto before = Calendar();
    // Turns the server's clock alone, without the device and without a new sign-in, unlike
    // MoveClock. That lets the test see how the old session and a login are answered before the
    // date is confirmed.
    auto turnClock = [&](int days) {
        server.With([=](Realm& realm) { realm.operation.clockAhead += days * 24 * 3600; });
    };
    // Asking isn't free of effects: the first question about a date is answered with a refusal,
    // and repeating it for the same date confirms it. The number and order of these calls below
    // therefore matter.
    auto asksForDate = [&] {
        return server.Ask<CheckServerMaintenanceRes>(CheckServerMaintenanceReq{signedIn}).result != eResult::success;
    };
    // Sent straight to the server, past the client, so that a refused login can be looked at as a
    // result.
    auto logIn = [&] {
        return server.Ask<LoginRes<UserInfo>>(LoginReq{{eAppBuildType::DEV_AOS, "1.0", "0"}, signedIn}).result;
    };

    turnClock(30);
    EXPECT_EQ(Do(SendGetMailInfo()).Result(), eResult::expired_session_id) << "who was in while the clock was turned";
    EXPECT_EQ(logIn(), eResult::server_maintenance);
    EXPECT_TRUE(asksForDate());
    turnClock(-30);
    // With the clock right again there is nothing to confirm, although the wrong date was asked
    // about just before.
    EXPECT_FALSE(asksForDate());
    SignIn(signedIn);
    EXPECT_EQ(Calendar(), before);

    turnClock(30);
    EXPECT_TRUE(asksForDate());
    // The date that was shown was 30 days ahead; now it is 395 days ahead. The earlier question
    // doesn't count for the new date, so two more are needed: one that shows it and one that
    // confirms it.
    turnClock(365);
    EXPECT_TRUE(asksForDate()) << "he hasn't read this date";
    EXPECT_FALSE(asksForDate()) << "coming again confirms it";
    EXPECT_EQ(logIn(), eResult::success);
    SignIn(signedIn);
    EXPECT_NE(Calendar(), before) << "a new month has begun";
}

// Works on a realm of its own in a temporary folder. The neighbours make sure that the realm isn't
// empty, so in the first round it is the missing account "mina" alone that keeps the question
// away. She is created at its end, and the next month's jump must then ask her.
TEST_F(ClockTest, OnlyWhoHasBeenHereBeforeIsAskedForTheDate) {
    TempFolder folder;
    Realm realm(folder.Path());
    realm.operation.asksForDate = true;
    GrowNeighbours(realm);
    for (bool wasHere : {false, true}) {
        realm.operation.clockAhead += 30 * 24 * 3600;
        // Comes after the change of clockAhead and before the question, which is to be judged by
        // the new date.
        realm.SetClock();
        EXPECT_EQ(realm.AsksForDate("mina"), wasHere);
        if (!wasHere) realm.StartSession(realm.CreateAccount("mina"));
    }
}

TEST_F(ClockTest, PuttingItAlmostRightEndsNothing) {
    auto before = Calendar();
    // The last hour, or the last ten days, are missing.
    for (auto missing : {1h, 10 * 24h}) {
        SCOPED_TRACE(missing / 1h);
        MoveClock(-year);
        // Brings the clock back but for the missing part: after -8760 and +8759 hours it is one
        // hour behind. Neither this nor the last correction may begin a day.
        MoveClock(year - missing);
        EXPECT_EQ(Calendar(), before);
        MoveClock(missing);
        EXPECT_EQ(Calendar(), before);
    }
    // After some days without play it is still as far behind as before.
    MoveClock(-30 * 24h);
    Pass(3 * 24h);
    // Thirty days back and three days on leave the clock 27 days short of where it stood, and
    // still new days must have begun. Waiting for the old date to return would lock the player out
    // for a month.
    EXPECT_NE(Calendar(), before);
}

// Half a day is what a wrong time zone makes.
TEST_F(ClockTest, ADayGivesEverythingAfterHalfADayAMonthOrAYearAhead) {
    server.With(GrowNeighbours);
    for (auto ahead : {13h, 30 * 24h, year}) {
        SCOPED_TRACE(ahead / 1h);
        SignIn(NeighbourId(1));
        Pass(ahead);
        SignIn(NeighbourId(1));
        EXPECT_EQ(TakeGifts(), "");
        EXPECT_TRUE(Do(SendAutoStartExpeditionAll()));

        MoveClock(-ahead);
        // The restart makes the server go on from what it stored, so records dated up to a year
        // ahead have to be coped with after loading too.
        server.Stop();
        server.Start();
        Pass(24h);
        EXPECT_EQ(Differences(), "");
        EXPECT_EQ(TakeGifts(), "");
        // Read after the gifts were taken, so the gain measured below comes from the expeditions
        // that were sent out under the wrong date.
        auto stones = Have(eSubTypeResource::ruzaz_stone);
        EXPECT_TRUE(Do(SendRewardExpeditionAll(false, false)));
        EXPECT_GT(Have(eSubTypeResource::ruzaz_stone), stones);
        EXPECT_EQ(Differences(), "");
        Pass(24h);
    }
}

TEST_F(ClockTest, ContestsGoOnAfterAWeekOrAYearAhead) {
    server.With(GrowNeighbours);
    SignIn(NeighbourId(1));
    for (auto ahead : {7 * 24h, year}) {
        SCOPED_TRACE(ahead / 24h);
        Pass(ahead);
        SignIn(NeighbourId(1));
        WinInTheArena();
        while (Do(SendEnterClanRaid())) continue;

        MoveClock(-ahead);
        double points = ArenaPoints();
        WinInTheArena();
        EXPECT_GT(ArenaPoints(), points);
        // Seven days cross the end of one week, whatever weekday the round began on, so the raid
        // entries used up under the wrong date and the arena's reward are due.
        for (int day = 0; day < 7; ++day) Pass(24h);
        EXPECT_TRUE(Do(SendEnterClanRaid()));
        EXPECT_TRUE(Do(SendRewardPvpRank()));
        auto season = Do(SendGetMySeasonRankInfo());
        // A group still dated by the clock that was a year ahead would end about 365 days from now
        // instead of within the week.
        EXPECT_LT(season->groupEndDate - TimeManager::I().GetServerTime(), 7 * 24h);
        EXPECT_EQ(Differences(), "");
    }
}

TEST_F(ClockTest, NeighboursFillTheRankingsThoughTheyWereMadeAYearAhead) {
    Pass(year);
    // Made after the year has passed and before the clock goes back, so the neighbours' records
    // bear dates that then lie a year in the future.
    server.With(GrowNeighbours);
    SignIn("jun");
    MoveClock(-year);
    EXPECT_EQ(Do(SendGetPvpRankInfo(true))->rankInfos.size(), 30u);
    auto clans = Do(SendClanRankList(eClanRankType::week_clan_exp, 0, 100, false));
    for (auto& clan : clans->rankInfos) EXPECT_GT(clan->point, 0);
}

// ---- Time zones ----

constexpr const char* seoul = "KST-9";
// In this notation the sign is reversed: -1 is one hour ahead of UTC. Summer time runs from the
// last Sunday of March to the last Sunday of October, which in 2025 are the 30th and the 26th.
constexpr const char* berlin = "CET-1CEST,M3.5.0,M10.5.0/3";
// Eight hours behind UTC, seven in summer. The changes fall on the second Sunday of March and the
// first of November, in 2025 the 9th and the 2nd.
constexpr const char* losAngeles = "PST8PDT,M3.2.0,M11.1.0";

// The server of somebody who plays alone, on a machine whose wall clock shows this date when it starts.
struct HomeServer {
    // The shown date is turned into a moment by the time zone in force, so a TimeZone has to be
    // set up before a HomeServer is made.
    explicit HomeServer(const std::filesystem::path& folder, DateTime shown)
        : realm(folder, {.playedTime = shown.Moment().time_since_epoch() / 1s}) {
        realm.SetClock();
    }
    // Saving here lets a server that is made, played and dropped in one statement hand its state
    // to the next one on the same folder.
    ~HomeServer() { realm.database.Save(); }

    // Plays for so long, and tells on how many days the player has got the day's gifts.
    int Play(std::chrono::minutes time) {
        if (!realm.FindAccount("mina")) realm.StartSession(realm.CreateAccount("mina"));
        int days = 0;
        // The pass at 0 minutes counts too, so the clock ends five minutes beyond the time asked
        // for: 3h makes 37 passes, or 3h 5min, and 25min makes exactly half an hour.
        for (auto left = time; left >= 0min; left -= 5min) {
            auto& account = *realm.FindAccount("mina");
            int64_t before = account.dayBegan;
            realm.BeginDay(account);
            // A day counts when BeginDay has changed dayBegan, so repeated passes within one day
            // add nothing.
            days += account.dayBegan != before;
            account.user->last_login_date = realm.Now();
            *realm.operation.playedTime += 300;
            realm.SetClock();
        }
        return days;
    }
    DateTime WallClock() const {
        return DateTime::Local(std::chrono::system_clock::from_time_t(*realm.operation.playedTime));
    }

    Realm realm;
};

TEST_F(ClockTest, TheServersDayIsThePlayersAndNoHourIsSkippedWhileItRuns) {
    const struct {
        const char* zone;
        DateTime start;  // an hour or two before summer time begins or ends
        int hours;       // that the wall clock is put forward
    } cases[] = {{seoul, {2025, 3, 30, 1}, 0},
                 {berlin, {2025, 3, 30, 1}, 1},
                 {berlin, {2025, 10, 26, 1}, -1},
                 {losAngeles, {2025, 3, 9, 1}, 1},
                 {losAngeles, {2025, 11, 2}, -1}};
    for (auto& [zone, start, hours] : cases) {
        SCOPED_TRACE(fmt::format("{} {}", zone, ToText(start)));
        TimeZone there(zone);
        TempFolder folder;
        {
            HomeServer server(folder.Path(), start);
            EXPECT_EQ(server.realm.Today(), start);
            server.Play(3h);
            // The realm's day runs on evenly while the wall clock jumps. In Berlin on 30 March it
            // goes from 01:00 to 04:05, while the wall shows 05:05; on 26 October the wall shows
            // 03:05.
            EXPECT_EQ(server.realm.Today(), start + 3h + 5min);
            EXPECT_EQ(server.WallClock(), start + 3h + 5min + hours * 1h);
        }
        // The first server has been saved and closed by the block above. A new start is where the
        // hour gained or lost is taken up, so the realm and the wall agree again.
        HomeServer next(folder.Path(), start + 24h);
        EXPECT_EQ(next.realm.Today(), start + 24h);
    }
}

// The last version's server lived in UTC, so it is hours ahead of a player in America who goes on at once.
TEST_F(ClockTest, AServerFromTheLastVersionComesToThePlayersTimeWithoutTakingADaysGifts) {
    struct {
        int hour;
        std::chrono::hours session;
    } habits[] = {{12, 1h}, {18, 1h}, {22, 1h}, {8, 15h}};
    for (auto& [hour, session] : habits) {
        SCOPED_TRACE(hour);
        TempFolder folder;
        DateTime update(2025, 3, 11, hour);
        {
            TimeZone utc("UTC0");
            // Six passes from half an hour before end exactly at the update. For hour 12 that is
            // 18:30 to 19:00 in UTC, and 19:00 there is 12:00 in Los Angeles, so the next server
            // goes on at the same moment.
            HomeServer(folder.Path(), update + 7h - 30min).Play(25min);
        }
        TimeZone there(losAngeles);
        HomeServer(folder.Path(), update).Play(session);
        int days = 0;
        for (int day = 1; day <= 6; ++day) {
            // A little earlier or later each day.
            HomeServer server(folder.Path(), update + day * 24h + (day % 3 - 1) * 10min);
            days += server.Play(session);
            // The seven hours between the two zones have to be made up by the fourth day.
            if (day > 3) EXPECT_EQ(server.realm.Today(), server.WallClock());
        }
        // One of the six days may be lost to the change, but no more.
        EXPECT_GE(days, 5);
    }
}

}  // namespace
