/*
 * Drives buttons, toggles, sliders, lists and text fields with fingers and keys on a canvas of
 * 1280 x 720 and checks which actions reach the component above them. A test adds elements, runs a
 * frame so that they are laid out, then presses through Input directly or plays a Hand coroutine
 * over several frames. The actions append to one string, which is emptied whenever it is read, so
 * a check covers just what came since the last one. Much depends on how many frames, of 1/60 s
 * each, lie between two touches.
 */
#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace {

// Writes down which of its actions are called.
class Screen : public Component {
    COMPONENT(Screen)
    ACTIONS(Screen, OnClick, OnTab, OnSlide, OnName, OnScrolled)

public:
    std::string heard;
    void OnClick(std::string argument) { heard += "click(" + argument + ") "; }
    void OnTab(std::string tab) { heard += "tab(" + tab + ") "; }
    void OnSlide(int value) { heard += "slide(" + std::to_string(value) + ") "; }
    void OnName(std::string name) { heard += "name(" + name + ") "; }
    void OnScrolled(Vec2 position) { lastPosition = position; }
    Vec2 lastPosition{-1, -1};
};

struct UiInputTest : testing::Test {
    Input input;
    World world;
    // Objects are made without naming a world, so world stands before canvas and screen: members
    // are built in the order of their declaration.
    Canvas& canvas = Object::New("Canvas").Add<Canvas>();
    Screen& screen = NewElement<Screen>("Screen", canvas.Host());
    Scope scope;

    UiInputTest() {
        // Both calls to the input come after the layout, so that they see where the elements stand
        // in this frame.
        world.OnPhase(Phase::Layout, [this] {
            Canvas::ArrangeAll({1280, 720});
            input.LeaveCoveredField();
            input.WatchTaps();
        });
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) world.Frame(1.0 / 60);
    }
    static Task<> Store(Task<bool> task, std::optional<bool>* result) { *result = co_await task; }
    // Steps the frames until the hand is done.
    bool Play(Task<bool> step) {
        // Stays empty while the hand is at work. A step that isn't done after 600 frames, 10 s,
        // counts as failed, just like one that returns false.
        std::optional<bool> done;
        scope.Run(Store(std::move(step), &done));
        for (int i = 0; i < 600 && !done; ++i) Frames(1);
        return done.value_or(false);
    }
    // Puts a component on an image that touches can hit, placed by its upper left corner with y
    // counted downwards. Touches count y upwards from the bottom: the area {100, 100, 200, 80} has
    // its centre at (200, 580).
    template <class T>
    T& Add(const char* name, Object& parent, Rect area) {
        auto& image = NewElement<Image>(name, parent);
        FromText("top left", image.Element().anchor);
        image.Element().position = {area.x, -area.y};
        image.Element().SetSize({area.w, area.h});
        return image.Host().Add<T>();
    }
    std::string Heard() { return std::exchange(screen.heard, {}); }
};

}  // namespace

TEST_F(UiInputTest, CallsTheActionAboveUnlessSomethingIsInTheWay) {
    auto& button = Add<Button>("btn", screen.Host(), {100, 100, 200, 80});
    button.click = "OnClick";
    button.argument = "7";
    Frames(1);
    EXPECT_TRUE(Play(Hand::Tap("btn")));
    EXPECT_TRUE(Play(Hand::Tap("Screen/btn")));
    EXPECT_EQ(Heard(), "click(7) click(7) ");

    // A finger that leaves the button doesn't click it, one that comes back does.
    Vec2 at = *Hand::Find("btn");
    input.Press(0, at);
    EXPECT_TRUE(button.IsPressed() && input.IsHeld());
    // The button spans x from 100 to 300, and the finger goes from 200 to 500.
    input.Move(0, at + Vec2{300, 0});
    input.Release(0, at + Vec2{300, 0});
    EXPECT_EQ(Heard(), "");
    EXPECT_FALSE(button.IsPressed() || input.IsHeld());

    button.SetInteractable(false);
    // The hand succeeds once its touch arrives at the button, even if that is locked and calls
    // nothing. It fails only further below, where something covers the button.
    EXPECT_TRUE(Play(Hand::Tap("btn")));
    EXPECT_EQ(Heard(), "");
    button.SetInteractable(true);
    auto& lock = screen.Host().Add<CanvasGroup>();
    lock.interactable = false;
    EXPECT_TRUE(Play(Hand::Tap("btn")));
    EXPECT_EQ(Heard(), "");
    lock.interactable = true;

    // Without a size it fills the canvas, and as a later child than the screen it lies in front.
    auto& shade = NewElement<Image>("Shade", canvas.Host());
    Frames(1);
    EXPECT_FALSE(Play(Hand::Tap("btn")));
    shade.hittable = false;
    EXPECT_TRUE(Play(Hand::Tap("btn")));
    shade.hittable = true;
    shade.Host().SetScale({0, 0, 1});
    EXPECT_TRUE(Play(Hand::Tap("btn"))) << "what has shrunk to nothing covers nothing";
    EXPECT_EQ(Heard(), "click(7) click(7) ");

    LogCapture log;
    // No component above has this action, so the click must end in an error that names it.
    button.click = "OnNothing";
    button.Click();
    EXPECT_TRUE(log.Has(LogLevel::Error, "OnNothing"));
}

TEST_F(UiInputTest, WhatHasJustAppearedUnderTheFingerIsNotTouchedYet) {
    // Presses and releases without a frame in between, so time passes only where Frames is called.
    auto tap = [&](Vec2 at) { input.Press(0, at), input.Release(0, at); };
    auto& open = Add<Button>("open", screen.Host(), {100, 100, 200, 80});
    open.click = "OnClick";
    // Lies exactly over "open" and in front of it, so showing or hiding it changes what the same
    // finger meets.
    auto& buy = Add<Button>("buy", screen.Host(), {100, 100, 200, 80});
    buy.click = "OnTab";
    buy.SetActive(false);
    Frames(1);
    Vec2 at = *Hand::Find("open");

    // What stays there can be tapped as fast as the player likes.
    for (int i = 0; i < 3; ++i) tap(at), Frames(6);
    EXPECT_EQ(Heard(), "click() click() click() ");

    // Who has paused sees it after 0.35 s.
    tap(at);
    buy.SetActive(true);
    // 20 frames are 0.33 s, just too short, and a tap 10 units to the side still counts as the
    // same place. The swallowed tap starts the pause anew; the 24 frames after it, 0.4 s, are long
    // enough.
    Frames(20);
    tap(at + Vec2{10, -10});
    EXPECT_EQ(Heard(), "click() ");
    Frames(24);
    tap(at);
    EXPECT_EQ(Heard(), "tab() ");

    // Nor does another finger make it known, which taps elsewhere in between.
    Frames(60);
    buy.SetActive(false);
    Frames(60);
    tap(at);
    buy.SetActive(true);
    for (int i = 0; i < 3; ++i) {
        // The taps on the button come 0.2, 0.4 and 0.6 s after it has appeared, each only 0.2 s
        // after the last one there. The taps far away don't turn these gaps into a pause.
        Frames(6), tap({700, 300});
        Frames(6), tap(at);
    }
    EXPECT_EQ(Heard(), "click() ");
    Frames(60);
    tap(at);
    EXPECT_EQ(Heard(), "tab() ");

    // One that closes and opens again is another one for the player. A finger that taps on reaches it after 0.7 s.
    buy.SetActive(false);
    buy.SetActive(true);
    // The fourth tap comes after 40 frames, 0.67 s, and is still too early. The fifth comes after
    // 50, 0.83 s, and gets through.
    for (int i = 0; i < 4; ++i) Frames(10), tap(at);
    EXPECT_EQ(Heard(), "");
    Frames(10), tap(at);
    EXPECT_EQ(Heard(), "tab() ");

    // A change counts from the moment when it happens, not from the last tap.
    Frames(60);
    buy.SetActive(false);
    // The last tap is more than a second old, but "open" has been uncovered for only 0.1 s.
    Frames(6);
    tap(at);
    EXPECT_EQ(Heard(), "");

    // Somewhere else the finger is free.
    tap(at + Vec2{-70, 0});
    // That tap was at x = 130, still on the button but 70 units from the tap before.
    EXPECT_EQ(Heard(), "click() ");

    // The arrows of several pages can be tapped in a row.
    open.goesBack = buy.goesBack = true;
    Frames(60);
    tap(at);
    buy.SetActive(true);
    // One of these taps, 0.2 and 0.4 s after the change, gets through. Without goesBack both would
    // be swallowed, as in the loop with the far taps above.
    for (int i = 0; i < 2; ++i) Frames(12), tap(at);
    EXPECT_EQ(Heard(), "click() tab() ");
}

TEST_F(UiInputTest, AScreenThatOpensByItselfIsSeenBeforeItIsTouched) {
    auto& button = Add<Button>("btn", screen.Host(), {100, 100, 200, 80});
    button.click = "OnClick";
    input.back.Add(scope, [&] { screen.heard += "back "; });
    Frames(1);
    Vec2 at = *Hand::Find("btn");
    // The back key follows the tap, so the text shows for each of the two whether it was let
    // through.
    auto touch = [&] { input.Press(0, at), input.Release(0, at), input.Back(); };

    input.OnScreenOpened();
    // After 12 frames, 0.2 s, both are held off. After 18, 0.3 s, the tap counts but the back key
    // doesn't yet, and after 24, 0.4 s, both do.
    Frames(12);
    touch();
    EXPECT_EQ(Heard(), "");
    Frames(6);
    touch();
    EXPECT_EQ(Heard(), "click() ");
    Frames(6);
    touch();
    EXPECT_EQ(Heard(), "click() back ");

    // This one the player has opened himself.
    input.OnScreenOpened();
    // The touch came right before the screen opened and so counts as its cause: a single frame
    // later nothing is held off.
    Frames(1);
    touch();
    EXPECT_EQ(Heard(), "click() back ");
}

TEST_F(UiInputTest, AnElementCanBeTouchedFromItsFirstLayoutOn) {
    auto& window = NewElement<Image>("window", screen.Host());
    Frames(1);
    auto& button = Add<Button>("btn", window.Host(), {100, 100, 200, 80});
    button.click = "OnClick";
    // The window has been laid out but the button hasn't, so there is no place yet where a finger
    // could meet it.
    EXPECT_FALSE(Hand::Find("btn")) << "the window would take the touch";
    Frames(1);
    EXPECT_TRUE(Play(Hand::Tap("btn")));
    EXPECT_EQ(Heard(), "click() ");
}

TEST_F(UiInputTest, ListsTakeDragsOverFromTheirButtons) {
    auto& view = Add<ScrollView>("view", screen.Host(), {0, 0, 400, 300});
    auto& content = NewElement<RectTransform>("Content", view.Host());
    content.Host().Add<Column>().spacing = 10;
    view.content = &content;
    view.change = "OnScrolled";
    // Made before it knew its content.
    content.anchor = {{0, 1}, {1, 1}, {0, 1}};
    for (int i = 0; i < 20; ++i) {
        auto& button = NewElement<Image>("btn" + std::to_string(i), content.Host()).Host().Add<Button>();
        button.Host().Get<RectTransform>()->height = 50;
        button.click = "OnClick";
        button.argument = std::to_string(i);
    }
    Frames(2);
    // Twenty buttons of 50 with gaps of 10 are 1190 high. The view shows 300 of them, which leaves
    // 890 to scroll.
    EXPECT_EQ(view.Hidden(), (Vec2{0, 20 * 60 - 10 - 300}));
    EXPECT_TRUE(Play(Hand::Tap("btn1")));
    EXPECT_EQ(Heard(), "click(1) ");

    // A drag scrolls and clicks nothing; a quick one rolls on.
    EXPECT_TRUE(Play(Hand::Drag("btn3", {0, 120}, 0.1f)));
    EXPECT_EQ(Heard(), "");
    EXPECT_NEAR(view.Offset().y, 120, 30);
    // Three seconds let the roll run out. It has to carry the list well beyond the 120 units of
    // the finger's own way.
    Frames(180);
    EXPECT_GT(view.Offset().y, 200);
    EXPECT_FALSE(view.IsMoving());
    // The action must also have heard of the place where the roll came to rest, not just of the
    // drag.
    EXPECT_EQ(screen.lastPosition, view.Position());

    // A drag to the side is none of its business: the finger is still on the button.
    EXPECT_TRUE(Play(Hand::Drag("btn9", {60, 0})));
    EXPECT_EQ(Heard(), "click(9) ");

    // Beyond the end it gives way, then springs back.
    view.ScrollTo({0, 10000});
    // The target is cut to the end of the list, where Position().y is 0 and Offset().y is 890.
    Frames(1);
    EXPECT_EQ(view.Position().y, 0);
    input.Press(0, {200, 600});
    input.Move(0, {200, 700});
    EXPECT_LT(view.Position().y, 0);
    input.Release(0, {200, 700});
    Frames(120);
    EXPECT_EQ(view.Position().y, 0);
    // One step of the wheel is 80 units, a positive one towards the top.
    input.Scroll({200, 600}, 1);
    EXPECT_EQ(view.Offset().y, 890 - 80);
    view.ScrollTo({0, 100}, 0.5f);
    // 15 frames are 0.25 s, half of the glide. The 20 after them go beyond its 0.5 s, so it must
    // stand exactly on the target.
    Frames(15);
    EXPECT_GT(view.Offset().y, 100);
    Frames(20);
    EXPECT_EQ(view.Offset().y, 100);

    // What the wheel has brought under the pointer is meant.
    Heard();
    // The pointer is 125 units below the view's top. At offsets of 100, 180 and 260 it meets the
    // content at 225, 305 and 385, and with a button every 60 units these are numbers 3, 5 and 6.
    // The later taps come 0.1 s after the wheel, which would be too early for a button that had
    // appeared by itself.
    for (int i = 0; i < 3; ++i) {
        input.Press(0, {200, 595}), input.Release(0, {200, 595});
        Frames(60);
        input.Scroll({200, 595}, -1);
        Frames(6);
    }
    EXPECT_EQ(Heard(), "click(3) click(5) click(6) ");
}

TEST_F(UiInputTest, ADoubleTapSwitchesAToggleOnce) {
    auto& toggle = Add<Toggle>("toggle", screen.Host(), {100, 100, 200, 80});
    Frames(1);
    Vec2 at = *Hand::Find("toggle");
    for (bool isOn : {true, false}) {
        // Three taps, 8 frames or 0.13 s apart, switch it once. After the last one 8 + 12 frames
        // pass, 0.33 s, and the next round counts again.
        for (int i = 0; i < 3; ++i) input.Press(0, at), input.Release(0, at), Frames(8);
        EXPECT_EQ(toggle.on, isOn);
        Frames(12);
    }

    // What the game has switched back can be switched again at once.
    input.Press(0, at), input.Release(0, at);
    toggle.SetOn(false);
    // 0.1 s is less than the gap between the taps that were ignored above, so it is SetOn that
    // makes this one count.
    Frames(6);
    input.Press(0, at), input.Release(0, at);
    EXPECT_TRUE(toggle.on);
}

TEST_F(UiInputTest, TogglesOfAGroupTakeTurns) {
    auto& tabs = NewElement<ToggleGroup>("Tabs", screen.Host());
    Toggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        toggles[i] = &Add<Toggle>(("tab" + std::to_string(i)).c_str(), tabs.Host(), {i * 110.f, 0, 100, 50});
        toggles[i]->change = "OnTab";
        toggles[i]->argument = std::to_string(i);
    }
    toggles[0]->on = true;
    Frames(1);
    EXPECT_TRUE(Play(Hand::Tap("tab2")));
    // While mayBeOff is false, a tap on the chosen toggle changes and calls nothing. The first
    // toggle, which had to give way, has called nothing either.
    EXPECT_TRUE(Play(Hand::Tap("tab2")));
    EXPECT_EQ(Heard(), "tab(2) ");
    EXPECT_EQ(tabs.Chosen(), toggles[2]);
    tabs.mayBeOff = true;
    // Without an argument of its own a toggle sends its new state as text.
    toggles[2]->argument = "";
    // Keeps the next tap from being taken for the second half of a double tap.
    Frames(24);
    EXPECT_TRUE(Play(Hand::Tap("tab2")));
    EXPECT_EQ(Heard(), "tab(false) ");
    EXPECT_EQ(tabs.Chosen(), nullptr);
}

TEST_F(UiInputTest, SlidersFollowTheFinger) {
    auto& slider = Add<Slider>("slider", screen.Host(), {100, 100, 200, 40});
    slider.max = 10;
    slider.whole = true;
    slider.change = "OnSlide";
    Frames(1);
    // The finger lands in the middle, at 5 of 10, and 40 of the 200 units are two steps more. Each
    // whole value is told once, however many frames it lasts.
    EXPECT_TRUE(Play(Hand::Drag("slider", {40, 0})));
    EXPECT_EQ(Heard(), "slide(5) slide(6) slide(7) ");
    EXPECT_TRUE(Play(Hand::Drag("slider", {1000, 0})));
    EXPECT_EQ(slider.value, 10);
}

TEST_F(UiInputTest, EditsAnEmojiOfSeveralCharactersAsOne) {
    auto& field = Add<InputField>("name", screen.Host(), {100, 100, 300, 50});
    // The limit counts code points: "a" is 1, the family with its joiners 5 and the thumb with its
    // skin tone 2, which makes 8. A flag is 2 and is left out as a whole if it doesn't fit.
    field.maxLength = 8;
    field.Focus();
    input.Type("a👨‍👩‍👧👍🏽🇰🇷");
    EXPECT_EQ(field.text, "a👨‍👩‍👧👍🏽");
    input.Key(EditKey::Left);
    input.Key(EditKey::Backspace);
    // Without the family 3 are in use. Two flags make 7, and the third would make 9.
    input.Type("🇰🇷🇯🇵🇨🇳");
    EXPECT_EQ(field.text, "a🇰🇷🇯🇵👍🏽");
    input.Key(EditKey::Home);
    // The caret goes behind "a", then over the whole first flag, so Delete takes the second one.
    input.Key(EditKey::Right);
    input.Key(EditKey::Right);
    input.Key(EditKey::Delete);
    EXPECT_EQ(field.text, "a🇰🇷👍🏽");
}

TEST_F(UiInputTest, WritesKoreanByCharacters) {
    auto& field = Add<InputField>("name", screen.Host(), {100, 100, 300, 50});
    auto& label = NewElement<Text>("label", field.Host());
    field.label = &label;
    field.maxLength = 4;
    field.submit = "OnName";
    Frames(1);
    EXPECT_FALSE(Play(Hand::Type("Nobody", "x")));
    EXPECT_TRUE(Play(Hand::Type("name", "용사")));
    EXPECT_TRUE(field.HasFocus());

    // A syllable grows letter by letter in its place before it is written.
    input.Key(EditKey::Left);
    // The caret stands between the two characters. Only the label shows what is being composed;
    // field.text stays as it is until Type writes it.
    for (const char* step : {"ㅎ", "하", "한"}) {
        input.Compose(step);
        EXPECT_EQ(label.text, "용" + std::string(step) + "사");
    }
    EXPECT_EQ(field.text, "용사");
    input.Type("한");
    EXPECT_EQ(field.text, "용한사");
    EXPECT_EQ(field.Length(), 3);
    input.Key(EditKey::Backspace);
    EXPECT_EQ(field.text, "용사");

    // Four characters, twelve bytes.
    input.Key(EditKey::End);
    // Two characters are there already, so only the first two of these fit.
    input.Type("<b>님");
    EXPECT_EQ(field.text, "용사<b");
    // With true the key extends the selection, so the next text replaces "<b". The line break in
    // it is dropped and doesn't submit; the Enter key does.
    input.Key(EditKey::Left, true);
    input.Key(EditKey::Left, true);
    input.Type("짱\n");
    input.Key(EditKey::Enter);
    EXPECT_EQ(Heard(), "name(용사짱) ");
    EXPECT_FALSE(field.HasFocus());
    input.Type("x");
    EXPECT_EQ(field.text, "용사짱");

    // What is still being put together when the player taps elsewhere stays as well.
    input.SetFocus(&field);
    input.Key(EditKey::End);
    input.Key(EditKey::Backspace);
    input.Compose("왕");
    input.Press(0, {0, 0});
    input.Release(0, {0, 0});
    EXPECT_FALSE(field.HasFocus());
    EXPECT_EQ(field.text, "용사왕");

    field.content = TextContent::number;
    // The old text is replaced, and what isn't a digit is left out.
    EXPECT_TRUE(Play(Hand::Type("name", "12a-3")));
    EXPECT_EQ(field.text, "123");
    // The back key ends the writing first.
    int backs = 0;
    input.back.Add(scope, [&] { ++backs; });
    Hand::Back();
    EXPECT_FALSE(field.HasFocus());
    // No field has the focus any more, so this press reaches the handler.
    Hand::Back();
    EXPECT_EQ(backs, 1);
}

TEST_F(UiInputTest, TypingReplacesWhatTheFocusOrADoubleClickSelects) {
    auto& field = Add<InputField>("name", screen.Host(), {100, 100, 300, 50});
    auto& label = NewElement<Text>("label", field.Host());
    FromText("stretch", label.Element().anchor);
    field.label = &label;
    // Clicks 3 frames apart, 0.05 s, count together as a double or triple click.
    auto click = [&](int times) {
        // At the field's left end, and not in one go with earlier clicks.
        Frames(60);
        for (int i = 0; i < times; ++i) {
            input.Press(0, {105, 595});
            input.Release(0, {105, 595});
            Frames(3);
        }
    };
    // Takes the focus away first, because the first click into a field does more than set the
    // caret.
    auto typed = [&](int clicks) {
        input.SetFocus(nullptr);
        field.SetText("old name");
        click(clicks);
        input.Type("x");
        return field.text;
    };
    EXPECT_EQ(typed(1), "x");
    // The second click narrows the selection to the word under the finger, and the third widens it
    // to the whole text again.
    EXPECT_EQ(typed(2), "x name");
    EXPECT_EQ(typed(3), "x");
    click(1);
    // The comma has the text read only after the typing.
    EXPECT_EQ((input.Type("a"), field.text), "ax") << "a single click into a field with the focus sets the caret";

    // After a loading cover the player writes on.
    input.SetFocus(nullptr);
    input.SetFocus(&field);
    // Focus that is given back this way selects nothing, and the caret stands at the end.
    EXPECT_EQ((input.Type("b"), field.text), "axb");

    field.selectOnFocus = false;
    // Now the first click sets the caret at the end of the text, although the finger is at its
    // left end.
    EXPECT_EQ(typed(1), "old namex");
}

TEST_F(UiInputTest, AFieldThatIsCoveredLosesTheKeyboard) {
    auto& field = Add<InputField>("name", screen.Host(), {100, 100, 300, 50});
    // Covers x from 200 to 300 of a field that reaches from 100 to 400, its centre included.
    Add<Button>("note", canvas.Host(), {200, 100, 100, 50});
    field.Focus();
    Frames(2);
    EXPECT_TRUE(field.HasFocus()) << "a note in front of a part of it doesn't matter";
    NewElement<Image>("popup", canvas.Host());
    // The popup has no size and so fills the canvas. The layout phase of this frame finds the
    // field covered and takes its focus.
    Frames(1);
    EXPECT_FALSE(field.HasFocus());
    int backs = 0;
    input.back.Add(scope, [&] { ++backs; });
    Hand::Back();
    EXPECT_EQ(backs, 1) << "the back key belongs to the popup";
}

TEST_F(UiInputTest, AHeldButtonRepeatsAndTellsOnceThatTheHoldIsOver) {
    auto& button = Add<Button>("btn", screen.Host(), {100, 100, 200, 80});
    // At the end of a short tap release is called before click.
    button.click = "OnClick", button.repeat = "OnTab", button.release = "OnName";
    // The 30 frames of holding below are 0.5 s, with repeats at 0.24, 0.33 and 0.42 s. The next
    // would come at 0.51 s.
    button.repeatDelay = 0.24f, button.repeatInterval = 0.09f;
    Frames(1);
    EXPECT_TRUE(Play(Hand::Tap("btn")));
    EXPECT_EQ(Heard(), "name() click() ");

    Vec2 at = *Hand::Find("btn");
    // Ways to end a hold; after all but the first the finger is still down. Each must bring one
    // release, no click and no more repeats, and lifting the finger afterwards must add nothing.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"lifted", [&] { input.Release(0, at); }},
        {"slid off and back",
         [&] {
             input.Move(0, at + Vec2{300, 0}), input.Move(0, at);
         }},
        {"hidden for a moment", [&] { screen.SetActive(false), screen.SetActive(true); }},
        {"disabled", [&] { button.interactable = false; }},
        {"let go by its screen", [&] { button.LetGo(); }},
        {"cancelled", [&] { input.CancelAll(); }},
    };
    for (auto& [name, end] : ends) {
        // The case "disabled" leaves it false for the next one.
        button.interactable = true;
        input.Press(0, at);
        Frames(30);
        EXPECT_EQ(Heard(), "tab() tab() tab() ") << name;
        end();
        Frames(30);
        EXPECT_EQ(Heard(), "name() ") << name;
        input.Release(0, at);
        EXPECT_EQ(Heard(), "") << name;
        Frames(30);
    }
}
