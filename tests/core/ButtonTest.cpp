/*
 * Plays simulated fingers on a button and on a touch area and checks which callbacks come, in what
 * order and how often. A small screen built from XML notes each press and release as a word and
 * counts the calls while held.
 */
#include "game/core/ui/PMUI_Button.h"
#include "game/core/ui/TouchInputer.h"
#include "tests/core/UiFixture.h"

namespace {

// Counts what its button calls.
class TestForge : public UIBase {
    COMPONENT(TestForge, button, area)
    ACTIONS(TestForge, Down, Up, Held)
public:
    void Down() { heard += "down "; }
    void Up() { heard += "up "; }
    void Held() { ++held; }
    Ref<PMUI_Button> button;
    Ref<TouchInputer> area;
    std::string heard;
    int held = 0;
};

struct ButtonTest : UiFixture {
    ButtonTest() {
        // The ids match the names in COMPONENT and the callbacks those in ACTIONS, so they have to
        // be changed together.
        builtin["Forge.xml"] = R"(<TestForge>
            <TouchInputer id="area"/>
            <PMUI_Button id="button" width="200" height="80" mClickDownCallback="Down" mClickUpCallback="Up" mClickPress="Held"/>
        </TestForge>)";
        Start();
        forge = UiFixture::Open<TestForge>("Forge");
    }
    // Empties the record as well, so the next check sees only what came since this one.
    std::string Heard() { return std::exchange(forge->heard, {}); }
    // Holds the button for so many seconds and tells how often it acted meanwhile.
    int Hold(RapidPressEvent mode, float seconds) {
        forge->button->mRapidPressEvent = mode;
        forge->held = 0;
        EXPECT_TRUE(Play(Hand::Hold("button", seconds)));
        return forge->held;
    }
    TestForge* forge;
};

}  // namespace

TEST_F(ButtonTest, ATapPressesAndReleasesAndAHeldButtonActsAsItsModeSays) {
    Steps(1);
    EXPECT_TRUE(Tap("button"));
    EXPECT_EQ(Heard(), "down up ");
    // OneShot acts once however long the finger stays, Interval twice in 2.5 seconds, Rapid about
    // 30 times in 1.5.
    EXPECT_EQ(Hold(RapidPressEvent::OneShot, 2.5f), 1);
    EXPECT_EQ(Heard(), "down ") << "held, not tapped";
    EXPECT_EQ(Hold(RapidPressEvent::Interval, 2.5f), 2);
    EXPECT_NEAR(Hold(RapidPressEvent::Rapid, 1.5f), 30, 2);
}

TEST_F(ButtonTest, AFingerThatSlidesAwayTakesThePressBack) {
    Steps(1);
    // The button is 200 wide: from its middle a slide of 20 stays on it, one of 120 leaves it.
    EXPECT_TRUE(Play(Hand::Drag("button", {20, 0})));
    EXPECT_EQ(Heard(), "down up ");
    EXPECT_TRUE(Play(Hand::Drag("button", {120, 0}, 1.5f)));
    EXPECT_EQ(Heard(), "down ");
    EXPECT_EQ(forge->held, 0);
}

TEST_F(ButtonTest, AButtonThatWasShownDisabledWorksOnceItIsEnabled) {
    forge->button->SetInteractable(false);
    // Hiding and showing it while disabled must not leave behind a state that enabling can't undo.
    forge->SetActive(false);
    forge->SetActive(true);
    EXPECT_TRUE(Tap("button"));
    EXPECT_EQ(Heard(), "");
    forge->button->SetInteractable(true);
    EXPECT_TRUE(Tap("button"));
    EXPECT_EQ(Heard(), "down up ");
}

TEST_F(ButtonTest, APlaceTellsWhereItIsTouched) {
    std::string heard;
    auto note = [&](const char* what) { return [&heard, what](Vec2) { heard += what; }; };
    forge->area->OnClickCallback = note("press ");
    forge->area->OnBeginDragCallback = note("begin ");
    forge->area->OnEndDragCallback = note("end ");
    forge->area->OnClickUpCallback = note("release ");
    Steps(1);
    EXPECT_TRUE(Play(Hand::Drag("area", {100, 0})));
    // A drag lies inside the press: it begins after the touch and ends before the release.
    EXPECT_EQ(heard, "press begin end release ");
}
