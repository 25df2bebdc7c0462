/*
 * Checks in which order a ReplyLine hands over replies that come in out of turn. Ask joins the
 * line and gives back the function that delivers the reply, whose name lands in `taken` once it is
 * handed over, with a "!" if later ones overtook it.
 */
#include "game/net/ReplyLine.h"

#include <gmock/gmock.h>

#include "engine/time/Clock.h"

namespace {

using testing::ElementsAre;

// Requests that note in which order their replies were handed over.
class ReplyLineTest : public testing::Test {
protected:
    auto Ask(std::string name) {
        return line.Join([this, name](auto&, bool isOvertaken) { taken.push_back(name + (isOvertaken ? "!" : "")); });
    }
    void Wait(double seconds) {
        clock.Advance(seconds);
        line.HandOver();
    }

    Clock clock;
    ReplyLine line;
    std::vector<std::string> taken;
};

TEST_F(ReplyLineTest, RepliesCountInTheOrderOfTheirRequests) {
    auto claimOne = Ask("claim one"), claimAll = Ask("claim all");
    claimAll({});
    // Too short a wait to give up on "claim one", so "claim all" is held back until it comes.
    Wait(0.4);
    EXPECT_THAT(taken, ElementsAre());
    claimOne({});
    EXPECT_THAT(taken, ElementsAre("claim one", "claim all"));
}

TEST_F(ReplyLineTest, ALostReplyHoldsUpTheOthersOnlyOnce) {
    auto lost = Ask("lost"), next = Ask("next"), last = Ask("last");
    next({});
    Wait(1);
    EXPECT_THAT(taken, ElementsAre("next"));
    last({});
    EXPECT_THAT(taken, ElementsAre("next", "last"));
    // Whoever asked learns that later replies have been taken already.
    lost({});
    EXPECT_THAT(taken, ElementsAre("next", "last", "lost!"));
}

}  // namespace
