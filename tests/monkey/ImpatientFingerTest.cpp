// Players tap on and on while replies are still under way. They must get on about as fast as a patient one, and neither
// miss nor pay for anything that they don't mean.
#include "game/core/app/AppManager.h"
#include "game/net/NetLinks.h"
#include "game/net/ReplyLine.h"
#include "game/net/SummonCalls.h"
#include "game/records/calls/SummonCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "tests/support/ImpatientFinger.h"
#include "tests/support/ModeFixture.h"

namespace {

// Taps through real screens at a fixed rate while replies are held back, once for each pairing of
// speed and delay. TapUntil plays frames and taps together until a condition holds, and the tests
// judge the seconds it returns or what the server has counted. The game starts in Begin and not in
// SetUp, so that a test can still change the fixture's settings first.
struct Haste {
    double tapsPerSecond;
    ReplyLine::Delay delay;
};
void PrintTo(const Haste& haste, std::ostream* out) {
    *out << haste.tapsPerSecond << " taps a second, replies after " << haste.delay.least << " ms";
}

struct ImpatientFingerTest : ModeFixture, testing::WithParamInterface<Haste> {
    void SetUp() override {}
    void TearDown() override {
        // The delay is shared by the whole program and would slow the tests that follow.
        ReplyLine::delay = {};
        ModeFixture::TearDown();
    }
    void Begin() {
        ModeFixture::SetUp();
        ReplyLine::delay = GetParam().delay;
    }
    // Taps until it holds, and returns how many seconds that took.
    double TapUntil(const std::function<bool()>& holds, ImpatientFinger::Eye eye, double limit) {
        ImpatientFinger finger(GetParam().tapsPerSecond, std::move(eye));
        // A condition that never holds ends the loop at the limit without a failure, so the limit
        // must lie above what the caller expects, as 1000 does above 600.
        double start = Clock::I().RealNow();
        while (!holds() && Clock::I().RealNow() < start + limit) Frame(), finger.Play();
        return Clock::I().RealNow() - start;
    }
};

TEST_P(ImpatientFingerTest, GetsThroughTheGuide) {
    skippedOpening.reset();
    Begin();
    // The lobby's own switches count.
    listener.End();
    auto step = [] { return UserInfoExtension::GetMainQuestStep(MyTeam().User()); };
    // A patient finger needs 400 to 460 s.
    double seconds = TapUntil([&] { return step() >= 60; }, ImpatientFinger::Arrow, 1000);
    EXPECT_LT(seconds, 600) << "step " << step();
}

TEST_P(ImpatientFingerTest, SeesEachRewardAndClosesItSoon) {
    Begin();
    for (int i = 0; i < 5; ++i) NetLinks::ShowRewardResult(std::make_shared<RewardResult>());
    int seen = 0;
    // The moment when the popup on screen opened, or -1 while there is none.
    double opened = -1, shortest = 100;
    auto isOpen = [] { return IsShown("RewardResultPopup"); };
    auto areClosed = [&] {
        double now = Clock::I().RealNow();
        // Nothing has changed since the last look. Two popups that follow each other without a
        // frame between them would count as one, and seen would never reach 5.
        if (isOpen() == (opened >= 0)) return seen == 5 && !isOpen();
        if (isOpen()) ++seen;
        if (!isOpen()) shortest = std::min(shortest, now - opened);
        opened = isOpen() ? now : -1;
        return false;
    };
    double seconds = TapUntil(
        areClosed, [] { return ImpatientFinger::Tap(Hand::Find("RewardResultPopup/obj_close")); }, 60);
    EXPECT_LT(seconds, 8);
    EXPECT_GT(shortest, 0.24);
}

TEST_P(ImpatientFingerTest, EndsAnAutomaticSummonByOnePressOfTheBackKey) {
    Begin();
    OpenField();
    Give(eSubTypeResource::diamond, 1'000'000);
    auto paid = [this] { return server.Count(BuySummonReq::path); };
    // Fourteen moments from 2 to 4.99 s, so that the key meets the running summon at different
    // points.
    for (double moment = 2; moment < 5; moment += 0.23) {
        Network::SendBuySummon(eSummonType::weapon, 0, 10, false, false);
        ASSERT_TRUE(Tap("toggle_auto"));
        Wait(moment);
        Hand::Back();
        Frame();
        // Summons counted up to the frame after the key are accepted; one more within the next 4 s
        // fails the test.
        int before = paid();
        Wait(4);
        EXPECT_EQ(paid(), before) << "after " << moment << " s";
        AppManager::I().LeaveAllUI();
        Wait(1);
    }
}

INSTANTIATE_TEST_SUITE_P(, ImpatientFingerTest,
                         testing::Values(Haste{3, {80, 400}}, Haste{5, {0, 0}}, Haste{8, {80, 400}}));

}  // namespace
