/*
 * Drives TimeManager through simulated frames and records what it announces: ticks, minutes, timer
 * checks and requests for a new day. The fixture subscribes to those events first, then a test
 * gives the server's time with SetTime and lets frames pass. The answers to a request are kept as
 * callbacks, so a test decides when the server succeeds or fails.
 */
#include "game/core/app/TimeManager.h"

#include <gmock/gmock.h>

#include "game/core/app/AppLinks.h"
#include "game/core/app/GlobalEvent.h"

using namespace std::chrono_literals;

class TimeManagerTest : public testing::Test {
protected:
    TimeManagerTest() {
        TimeManager::RefreshTimeEvent.Add(mLife, [this](DateTime time) { mTicks.push_back(ToText(time)); });
        AppLinks::CheckRoulette.Add(mLife, [this] { ++mMinutes; });
        AppLinks::SendEventCheckTimer.Add(mLife, [this](int type) { mChecks.push_back(type); });
        GlobalEvent::CheckReconnectChatEvent.Add(mLife, [this] { ++mChatChecks; });
        AppLinks::SendMidnightRefresh.Add(mLife, [this](int64_t time, Callback<> onSuccess, Callback<> onFailed) {
            mRequests.push_back(time);
            mOnSuccess = onSuccess;
            mOnFailed = onFailed;
        });
    }
    // Sets the server's clock.
    void SetTime(DateTime time) {
        // The server's time goes in as whole seconds since 1970.
        TimeManager::I().SetTimeManager(std::chrono::floor<std::chrono::seconds>(time.Since1970()).count());
    }

    World mWorld;
    Scope mLife;
    std::vector<std::string> mTicks;
    int mMinutes = 0, mChatChecks = 0;
    std::vector<int> mChecks;
    std::vector<int64_t> mRequests;
    Callback<> mOnSuccess, mOnFailed;
};

TEST_F(TimeManagerTest, TicksByWholeFramesWithoutLosingTime) {
    TimeManager::I();
    mWorld.Frame(5);
    EXPECT_THAT(mTicks, testing::IsEmpty()) << "nobody knows the time before a login";
    SetTime({2024, 1, 31, 9, 0, 0});
    // A stopped time scale must not stop the server's clock. With frames of 0.4 s the third is the
    // first to complete a second, so ticks come at 1.2 and 2.4 and carry the full time passed.
    mWorld.clock.timeScale = 0;
    for (int i = 0; i < 6; ++i) mWorld.Frame(0.4);
    EXPECT_THAT(mTicks, testing::ElementsAre("2024-01-31T09:00:01.2", "2024-01-31T09:00:02.4"));
    EXPECT_EQ(TimeManager::I().GetServerTime() - DateTime(2024, 1, 31, 9), 2400ms);
}

TEST_F(TimeManagerTest, GoesOnAfterTheDeviceWasSetBack) {
    SetTime({2024, 1, 31, 9, 0, 0});
    mWorld.Frame(1);
    // Four frames of a second leave three on the clock: the jump may cost one frame, but it must
    // not throw the time back a year or ask for a new day.
    mWorld.clock.SetDate(mWorld.clock.Date() - 24h * 365);
    for (int i = 0; i < 3; ++i) mWorld.Frame(1);
    EXPECT_EQ(mTicks.back(), "2024-01-31T09:00:03");
    EXPECT_THAT(mRequests, testing::IsEmpty());
}

TEST_F(TimeManagerTest, DoesWhatIsDueOnceAfterAPause) {
    SetTime({2024, 1, 31, 9, 0, 0});
    for (int i = 0; i < 59; ++i) mWorld.Frame(1);
    EXPECT_EQ(mMinutes, 0);
    mWorld.Frame(1);
    EXPECT_EQ(mMinutes, 1);
    EXPECT_EQ(mChatChecks, 0);
    // Seven minutes in one frame count as one minute event, not seven.
    mWorld.Frame(7 * 60);
    EXPECT_EQ(mMinutes, 2);
    EXPECT_EQ(mChatChecks, 1);
    EXPECT_THAT(mChecks, testing::ElementsAre(2));
}

TEST_F(TimeManagerTest, AsksForTheNewDayUntilItCame) {
    SetTime({2024, 1, 31, 23, 59, 58});
    mWorld.Frame(1);
    EXPECT_THAT(mRequests, testing::IsEmpty());
    for (int i = 0; i < 5; ++i) mWorld.Frame(1);
    ASSERT_EQ(mRequests.size(), 1u) << "one at a time";
    EXPECT_EQ(mRequests[0], 1706745600);  // 2024-02-01 00:00:00

    mOnFailed();
    // After a failure the next request waits ten seconds: nine frames are quiet, the tenth asks
    // again.
    for (int i = 0; i < 9; ++i) mWorld.Frame(1);
    EXPECT_EQ(mRequests.size(), 1u);
    mWorld.Frame(1);
    ASSERT_EQ(mRequests.size(), 2u);
    mOnSuccess();
    for (int i = 0; i < 60; ++i) mWorld.Frame(1);
    EXPECT_EQ(mRequests.size(), 2u);

    // From 1 February 2024 this leads to 1 March, so comparing the day number alone would miss the
    // change.
    mWorld.Frame(29 * 24 * 60 * 60);
    EXPECT_EQ(mRequests.size(), 3u) << "the same day of another month is another day";
}

TEST_F(TimeManagerTest, AClockThatWasAheadDelaysNoNewDay) {
    SetTime({2024, 3, 31, 23, 59, 59});
    mWorld.Frame(1);
    mOnFailed();
    // Midnight of 1 February lies before the April day already asked for, and it still gets its
    // request, without the wait after a failure.
    SetTime({2024, 1, 31, 23, 59, 59});
    mWorld.Frame(1);
    EXPECT_EQ(mRequests.size(), 2u);
}
