// The widgets that templates name in one line, as the theme builds them.
#include "engine/asset/Assets.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Repeater.h"
#include "engine/ui/UiSound.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/ToggleCategory.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/Badge.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/ItemSlot.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/RollingNumber.h"
#include "game/ui/widgets/Tooltip.h"
#include "tests/support/ScreenFixture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Writes down what its elements call.
class Listener : public UIBase {
    COMPONENT(Listener)
    ACTIONS(Listener, Note, Over)

public:
    void Note(std::string what) { heard += what + " "; }
    void Over() { heard += "over "; }
    // Empties the record as it hands it over, so each check sees only the calls since the one
    // before.
    std::string Heard() { return std::exchange(heard, {}); }
    std::string heard;
};

struct WidgetsTest : ScreenFixture {
    WidgetsTest() { Start(); }
    void TearDown() override { EXPECT_THAT(Complaints(), IsEmpty()); }

    // Wraps the XML in a new Listener and keeps that in screen, so Heard speaks for the latest
    // call only. The XML must contain a T, because the result is dereferenced unchecked.
    template <class T>
    T& Place(const std::string& xml) {
        screen = Show("<Listener>" + xml + "</Listener>").Get<Listener>();
        return *screen->Host().GetBelow<T>(true);
    }
    // The texts that show at and below it.
    static std::string Reads(Component& widget) {
        std::string all;
        for (auto* text : widget.Host().GetAllBelow<Text>()) all += (all.empty() ? "" : "|") + text->text;
        return all;
    }
    // How many pixels differ clearly.
    static int Differences(const Pixels& a, const Pixels& b) {
        int count = 0;
        // Only the third of a pixel's four bytes, blue, is compared, and a difference up to 24
        // doesn't count. Both pictures must have the same size.
        for (size_t i = 0; i < a.rgba.size(); i += 4) count += std::abs(a.rgba[i + 2] - b.rgba[i + 2]) > 24;
        return count;
    }
    // Takes y from the lower edge, as Input does, while rows of a picture count from the top: y
    // 360 is row 359. It holds only for a screen 720 high.
    int GreenAt(float x, float y) { return mEngine->Picture().At(int(x), 719 - int(y))[1]; }

    Listener* screen = nullptr;
};

}  // namespace

// ---- How the theme looks ----

TEST_F(WidgetsTest, AFieldShowsItsCaretItsSelectionAndWhatIsBeingComposed) {
    auto& field = Place<InputField>(R"(<InputField width="400" text="Anna"/>)");
    field.Focus();
    Steps(2);
    Pixels withCaret = mEngine->Picture();
    Wait(0.7);
    Pixels selected = mEngine->Picture();
    EXPECT_GT(Differences(withCaret, selected), 30);
    Input::I().Key(EditKey::End);
    Wait(0.7);
    // End drops the selection, so far more pixels change than the few that the caret alone
    // accounts for above.
    EXPECT_GT(Differences(mEngine->Picture(), selected), 400);

    field.SetText("");
    Input::I().Compose("한");
    Wait(1);
    Pixels composed = mEngine->Picture();
    Input::I().Type("한");
    Wait(0.7);
    EXPECT_GT(Differences(mEngine->Picture(), composed), 30) << "the line below the syllable";
}

TEST_F(WidgetsTest, ALowButtonHasNoSeamAndItsLabelSinksOnlyWhileTheFingerIsOnIt) {
    auto& button = Place<Button>(R"(<Button style="slim" width="400" text="—" pressedScale="1"/>)");
    Wait(0.3);
    Pixels up = mEngine->Picture();
    // The button spans 440 to 840, so column 540 is clear of the label at 640. Rows next to each
    // other around the middle may differ by 5 at most; a seam would be a bigger step.
    for (int y = 357; y < 366; ++y) EXPECT_NEAR(up.At(540, y)[1], up.At(540, y + 1)[1], 5) << y;

    // Finds the label by its dash: the row with the most red in column 640. Of equally bright rows
    // the first one wins, so the result is steady between calls.
    auto dashRow = [&] {
        Pixels picture = mEngine->Picture();
        int brightest = 345;
        for (int y = 345; y < 375; ++y)
            brightest = picture.At(640, y)[0] > picture.At(640, brightest)[0] ? y : brightest;
        return brightest;
    };
    int atRest = dashRow();
    Input::I().Press(0, {640, 360});
    EXPECT_EQ(dashRow(), atRest + 4);
    // The finger slides off without lifting: the picture must be exactly the one at rest. Sliding
    // back presses the button again.
    Input::I().Move(0, {640, 500});
    EXPECT_TRUE(mEngine->Picture().rgba == up.rgba);
    Input::I().Move(0, {640, 360});
    EXPECT_TRUE(button.IsPressed());
}

TEST_F(WidgetsTest, AFrameBetweenPixelsHasNoStepInItsSide) {
    // The left edge falls on 640 + 0.4 - 100 = 540.4, between two pixels. The upper edge is at
    // 260, so the corner ends at 294, and rows 292 and 296 lie on either side of that.
    Show(R"(<Image style="card" width="200" height="200" position="0.4 0"/>)");
    Pixels picture = mEngine->Picture();
    // Its corner ends 34 below its upper edge.
    for (int x = 540; x < 552; ++x) EXPECT_NEAR(picture.At(x, 292)[2], picture.At(x, 296)[2], 12) << x;
}

TEST_F(WidgetsTest, AFrameHasNoGapWhereItsPartsMeetWithinAPixel) {
    Start(960, 720);
    Show(R"(<Image sprite="theme/window" width="700" height="400"/>)");
    Pixels picture = mEngine->Picture();
    // Walks along the middle row up to the centre at 480. A gap between two parts would show as a
    // jump between neighbouring columns.
    for (int x = 232; x < 480; ++x) EXPECT_NEAR(picture.At(x, 360)[2], picture.At(x + 1, 360)[2], 12) << x;
}

TEST_F(WidgetsTest, BarsAndPillsHaveRoundEnds) {
    Place<ProgressBar>(R"(<ProgressBar width="408" form=""/>)").SetValue(1, 2);
    // The bar spans 436 to 844, so half of it ends near 640. On the middle line the fill reaches
    // 637; 9 pixels above it, 626 is still filled but 638 no longer is.
    EXPECT_GT(GreenAt(637, 360), 150);
    EXPECT_GT(GreenAt(626, 369), 150);
    EXPECT_LT(GreenAt(638, 369), 60) << "the corner of a straight cut";
    screen->SetActive(false);

    // On a half circle of 24 pixels, 17 from the middle line is 7 from the tip.
    Show(R"(<Image color="white"><Image style="toast" width="400" height="50"/></Image>)");
    // At 16 from the middle line the arc begins about 6 from the tip, so 11 is inside the toast.
    // At 18 it begins about 8 in, so 4 still shows the white behind.
    EXPECT_LT(GreenAt(440 + 11, 360 + 16), 160);
    EXPECT_GT(GreenAt(440 + 4, 360 + 18), 240);
}

TEST_F(WidgetsTest, AClosedScreenIsGoneAtOnceAndOnlyItsPictureFades) {
    Place<Button>(R"(<Button name="below" anchor="stretch" click="Note" argument="below"/>)");
    for (const char* style : {"window", "box", "notice", "page"}) {
        SCOPED_TRACE(style);
        Pixels without = mEngine->Picture();
        auto& popup = *Show(fmt::format(R"(<UIBase style="{}"><Text text="Hello"/></UIBase>)", style)).Get<UIBase>();
        // Tells how much blue the popup takes from a spot near the left edge, away from the text:
        // 0 means that nothing of it is left there.
        auto strength = [&] { return without.At(20, 360)[2] - mEngine->Picture().At(20, 360)[2]; };
        Steps(2);
        int coming = strength();
        Wait(0.3);
        int there = strength();
        EXPECT_TRUE(coming > 0 && coming < there) << coming << " of " << there;

        popup.CloseUI();
        EXPECT_FALSE(popup.IsActive());
        EXPECT_EQ(AppManager::I().GetActiveUICount(), 1);
        Steps(3);
        EXPECT_TRUE(strength() > 0 && strength() < there) << strength() << " of " << there;
        // The fading picture still lies over the button, yet the press must reach it, because the
        // popup itself is already closed.
        Input::I().Press(0, {640, 360});
        Input::I().Release(0, {640, 360});
        EXPECT_EQ(screen->Heard(), "below ");
        Wait(1);  // also for the ripple of that press
        EXPECT_TRUE(mEngine->Picture().rgba == without.rgba);
    }
}

TEST_F(WidgetsTest, TabsTellTheirScreenAtEveryOpeningAndOnlyThePlayerMakesThemSound) {
    std::vector<std::string> sounds;
    Scope ear;
    UiSound::due.Add(ear, [&](const std::string& path) { sounds.push_back(path); });
    auto& tabs = Place<ToggleController>(R"(<Column><Row style="tabs">
        <Toggle style="tab" text="A" change="Note" argument="first"/>
        <Toggle name="B" style="tab" text="B" change="Note"/>
    </Row><Toggle name="Tick" style="tick" text="C"/></Column>)");
    // A passes its argument, first; B has none and so passes its state, false.
    EXPECT_EQ(screen->Heard(), "first false ");
    screen->SetActive(false);
    screen->SetActive(true);
    EXPECT_EQ(screen->Heard(), "first false ") << "although it was open before";
    // There are only two tabs, so an index of 7 leaves none chosen.
    tabs.ToggleChanged(7);
    EXPECT_EQ(tabs.Chosen(), nullptr);
    // The box is hidden again before a frame passes, so not even its opening sounds.
    Show(R"(<UIBase style="box"/>)").SetActive(false);
    Steps(2);
    EXPECT_THAT(sounds, IsEmpty());

    EXPECT_TRUE(Tap("B") && Tap("Tick"));
    AppManager::I().OpenMsgBox("Hello");
    Steps(2);
    EXPECT_THAT(sounds, ElementsAre("theme/turn", "theme/tick", "theme/open"));
}

// ---- Widgets ----

TEST_F(WidgetsTest, ASlotKeepsNothingOfWhatItShowedBefore) {
    auto& slot = Place<ItemSlot>("<ItemSlot/>");
    Pixels empty = mEngine->Picture();
    auto icon = Assets::I().Find<Sprite>("theme/star_gold");
    slot.Show({icon, 9, 9, 99, "+12", 1'234'567, "", true, true, true, true, false});
    EXPECT_EQ(Reads(slot), "+12|1.23a");
    // A countText is shown in place of the count. Whatever this call doesn't name falls back to
    // its default, so the +12 of the call before must vanish.
    slot.Show({.count = 3, .countText = "3/5"});
    EXPECT_EQ(Reads(slot), "3/5");
    slot.Show({.count = -1});
    EXPECT_TRUE(mEngine->Picture().rgba == empty.rgba);
}

TEST_F(WidgetsTest, APriceFollowsWhatThePlayerOwns) {
    auto& button = Place<PriceButton>("<PriceButton/>");
    auto isRed = [&] { return button.Host().GetBelow<Text>()->color.g < 0.5f; };
    Own(eSubTypeResource::diamond, 5000);
    button.SetCost(eSubTypeResource::diamond, 1000);
    EXPECT_FALSE(isRed());
    button.SetCost(eSubTypeResource::gold, 1000);
    EXPECT_EQ(Reads(button), "1,000");
    // A price out of reach turns red but the button still takes presses; only SetMax and its
    // screen turn that off.
    EXPECT_TRUE(isRed() && !button.IsAffordable() && button.interactable);
    // No new SetCost is needed: the button follows the amount itself, and owning exactly the price
    // is enough.
    Own(eSubTypeResource::gold, 1000);
    EXPECT_TRUE(!isRed() && button.IsAffordable());

    button.SetMax();
    EXPECT_EQ(Reads(button), "MAX");
    EXPECT_FALSE(button.interactable || button.IsAffordable());
    button.SetCost(eSubTypeResource::mileage, 0);
    EXPECT_EQ(Reads(button), "무료");
    EXPECT_TRUE(button.interactable && button.IsAffordable());
    // The screen's own wish outlasts a new price, whereas the block that SetMax made was lifted by
    // the next SetCost.
    button.SetInteractable(false);
    button.SetPriceText("₩1,100");
    EXPECT_FALSE(button.interactable) << "its screen wanted that";
}

TEST_F(WidgetsTest, BarsAndNumbersGlideOnlyBeforeThePlayersEyes) {
    auto& bar = Place<ProgressBar>(R"(<ProgressBar form="{0}/{1} {2:0.##}%"/><RollingNumber form="Lv.{0}"/>)");
    auto& number = *screen->Host().GetBelow<RollingNumber>();
    auto set = [&](int value) { bar.SetValue(value, 1000), number.SetValue(value); };
    set(200);
    // The first value is there at once. Only after a frame has shown it does the next one glide.
    EXPECT_EQ(bar.Filled(), 0.2f);
    EXPECT_EQ(number.text, "Lv.200");
    Steps(1);
    // Gliding must go on while the game's time stands still. The bar's text jumps to the new value
    // right away; only its fill takes time.
    Clock::I().timeScale = 0;
    set(800);
    EXPECT_EQ(Reads(bar), "800/1,000 80%");
    Steps(5);
    EXPECT_TRUE(bar.Filled() > 0.3f && bar.Filled() < 0.7f) << bar.Filled();
    // Comparing as text works here because all these levels have three digits.
    EXPECT_TRUE(number.text > "Lv.300" && number.text < "Lv.700") << number.text;
    Wait(0.5);
    EXPECT_EQ(bar.Filled(), 0.8f);
    EXPECT_EQ(number.text, "Lv.800");
    bar.SetValue(100, 1000, 7);
    EXPECT_EQ(bar.Filled(), 0.1f) << "it shows another thing now";

    screen->SetActive(false);
    screen->SetActive(true);
    // A number with 400 zeros is beyond the range of a double, so the share can't come from
    // converting both sides. One less than the whole must read 99.99%, not round up to 100%.
    BigInteger huge = *BigInteger::Parse("1" + std::string(400, '0'));
    bar.SetValue(huge - 1, huge);
    EXPECT_THAT(Reads(bar), testing::EndsWith(" 99.99%"));
    EXPECT_GT(bar.Filled(), 0.99f);
    // Zero of zero counts as full and must not divide.
    bar.SetValue(0, 0);
    EXPECT_EQ(Reads(bar), "0/0 100%");
}

TEST_F(WidgetsTest, ACountdownChoosesItsFormAndTellsOnceThatTheTimeHasCome) {
    auto& plain = Place<Countdown>("<Countdown/>");
    // 90,061 seconds are 25 hours, 1 minute and 1 second; without a daysForm the hours run on past
    // 24.
    plain.SetEnd(now + 90'061);
    EXPECT_EQ(plain.text, "25:01:01");
    auto& left = Place<Countdown>(R"(<Countdown daysForm="{0}d {1}h" hoursForm="{0}h {1}m" minutesForm="{0}:{1:00}"
                                                overText="done" finish="Over"/>)");
    // Each pair sits at a border: 86,400 is the first value with a day, 86,399 still has 23 hours,
    // 3599 is the last without an hour, and an end in the past shows overText.
    for (auto [seconds, text] : {std::pair{86'400, "1d 0h"}, {86'399, "23h 59m"}, {3599, "59:59"}, {-5, "done"}}) {
        left.SetEnd(now + seconds);
        EXPECT_EQ(left.text, text);
    }
    Wait(1.1);
    EXPECT_EQ(screen->Heard(), "") << "it was over before";
    left.SetEnd(now + 3);
    Wait(1);
    EXPECT_EQ(left.text, "0:01");
    // The time runs out while the screen is hidden. Reopening must show the end and call Over, and
    // the further wait proves that it isn't called twice.
    screen->SetActive(false);
    Wait(3);
    screen->SetActive(true);
    EXPECT_EQ(left.text, "done");
    Wait(3);
    EXPECT_EQ(screen->Heard(), "over ");
}

TEST_F(WidgetsTest, ARepeaterHasACellForEachThing) {
    auto& row = Place<Repeater>(R"(<Row with="Repeater"><Object width="50"><Badge/></Object></Row>)");
    auto show = [&](std::vector<int> counts) {
        row.Show<Badge>(counts, [](Badge& badge, int count) { badge.SetCount(count); });
        return Reads(row);
    };
    EXPECT_EQ(show({1, 0, 99, 100}), "1|99|99+");
    EXPECT_EQ(show({}), "");
    EXPECT_EQ(show({7, 8}), "7|8");
    // The longest list needed four cells. Shorter lists hide the spare ones instead of removing
    // them, and Reads passes over hidden texts.
    EXPECT_EQ(row.Host().Children().size(), 4u);
}

TEST_F(WidgetsTest, ATooltipStandsBesideItsElementOnTheDisplayUntilTheNextTouch) {
    auto bubble = [] {
        auto canvases = Canvas::Shown();
        auto found = std::ranges::find_if(canvases, [](auto* canvas) { return canvas->Host().Find("bubble"); });
        return found == canvases.end() ? nullptr : (*found)->Host().Find("bubble");
    };
    for (const char* corner : {"top left", "bottom right", "center"}) {
        SCOPED_TRACE(corner);
        auto& tip = Place<Tooltip>(fmt::format(R"(<Tooltip name="tip" anchor="{}" width="60" height="60"
            tipText="Many words that need more than one line of the bubble, to be sure of that."/>)",
                                               corner));
        ASSERT_TRUE(Tap("tip"));
        Steps(1);
        ASSERT_TRUE(bubble());
        Rect area = OnScreen(*bubble()), element = OnScreen(tip.Host());
        EXPECT_TRUE(area.x >= 0 && area.y >= 0 && area.x + area.w <= 1280 && area.y + area.h <= 720);
        EXPECT_EQ(area.Overlap(element).h, 0);
        // The element's area grown by 20 above and below: the bubble must reach into it, so it
        // stands at most 20 away. Overlap gives width and height separately, so the next check can
        // ask for shared columns although the shared height is 0.
        EXPECT_GT(area.Overlap({element.x, element.y - 20, 60, 100}).h, 0);
        EXPECT_GT(area.Overlap(element).w, 0);
        EXPECT_THAT(Misfits(*bubble()), IsEmpty());
        Input::I().Press(0, {300, 100});
        Input::I().Release(0, {300, 100});
        EXPECT_FALSE(bubble());

        ASSERT_TRUE(Tap("tip"));
        // Closing the screen must take the bubble along, without a touch elsewhere.
        screen->CloseUI();
        Steps(1);
        EXPECT_FALSE(bubble());
    }
}
