// Screens that open by themselves, at moments when the player is busy.
#include "game/core/app/AppLinks.h"
#include "tests/core/UiFixture.h"

namespace {

struct ScreenLineTest : UiFixture {
    ScreenLineTest() {
        for (auto* name : {"Story", "Notices", "Bag", "Rewards"}) builtin[std::string(name) + ".xml"] = "<UIBase/>";
        Start();
        AppLinks::IsBattlefieldBusy.Add(scope, [this] { return isFighting; });
    }
    void Later(const std::string& path) {
        App().OpenLater(path, [this, path] { Open(path); });
    }
    // A result that was asked for at this moment.
    void Result(const std::string& what, int askedAt = 0) {
        App().line.askedAt = askedAt;
        App().OpenResult("Rewards", [this, what] { Open("Rewards"), shown = what; });
        App().line.askedAt = 0;
    }
    // The open screens, from the lowest up.
    std::string Screens() {
        // The next one opens a moment after the back key, and takes that key only a moment later.
        Wait(0.8);
        std::string names;
        for (auto* name : {"Story", "Notices", "Bag", "Rewards"}) {
            auto* screen = App().GetOpenUI(name);
            if (screen && screen->IsActive()) names += std::string(name) + " ";
        }
        return names;
    }

    Scope scope;
    bool isFighting = false;
    std::string shown;
};

}  // namespace

TEST_F(ScreenLineTest, WhatNoTapAsksForWaitsForTheLobbyWithNothingOpen) {
    isFighting = true;
    Later("Story");
    Later("Notices");
    Later("Story");
    EXPECT_EQ(Screens(), "");
    Open("Bag");
    isFighting = false;
    EXPECT_EQ(Screens(), "Bag ");
    Back();
    EXPECT_EQ(Screens(), "Story ");
    Back();
    EXPECT_EQ(Screens(), "Notices ");
    Back();
    EXPECT_EQ(Screens(), "") << "the story was asked for twice, but is the same";
}

TEST_F(ScreenLineTest, EachResultIsSeenBeforeTheNext) {
    Open("Bag");
    Result("the first mail");
    Result("the second mail");
    EXPECT_EQ(Screens(), "Bag Rewards ");
    EXPECT_EQ(shown, "the first mail");
    Back();
    EXPECT_EQ(Screens(), "Bag Rewards ");
    EXPECT_EQ(shown, "the second mail");
    // Who asks for more while he looks at a result has seen that.
    Result("once more, for an advertisement", App().line.Opened());
    Screens();
    EXPECT_EQ(shown, "once more, for an advertisement");
    Back();
    EXPECT_EQ(Screens(), "Bag ");
}

TEST_F(ScreenLineTest, AFightInterruptsTheScreensAndLosesNone) {
    Later("Story");
    EXPECT_EQ(Screens(), "Story ");
    Result("a reward");
    Open("Bag");
    isFighting = true;
    App().InterruptAllUI();
    Result("another");
    EXPECT_EQ(Screens(), "");
    isFighting = false;
    EXPECT_EQ(Screens(), "Rewards ");
    EXPECT_EQ(shown, "a reward");
    Back();
    EXPECT_EQ(Screens(), "Rewards ");
    EXPECT_EQ(shown, "another");
    Back();
    EXPECT_EQ(Screens(), "Story ") << "what the player had opened himself stays closed";
}
