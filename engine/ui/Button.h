// Does something when it is clicked: calls the action that its template names, and any other listeners. A button can
// also be held down to repeat an action:
//
//     <Button click="LevelUpOnce" repeat="PreviewStep" release="SendSteps"/>
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Control.h"
#include "engine/ui/Text.h"

class Button : public Control {
    COMPONENT(Button, click, argument, label, press, repeat, release, repeatDelay, repeatInterval, goesBack, toggles)

public:
    // The action to call, on the nearest component above that has it, and its argument.
    std::string click, argument;
    Event<void()> onClick;
    // The button's label, if it has one.
    Ref<Text> label;
    void SetText(const std::string& text);

    // Whether it is the arrow that every page has in the same place, so that several can be closed in a row.
    bool goesBack = false;
    // Whether it shows something and hides it again. A double tap then counts once.
    bool toggles = false;

    // Clicks it as a player does; does nothing when it isn't interactable.
    void Click();
    // Raised when any button is clicked. Used for the click sound.
    static inline Event<void(Button&)> clicked;

    // ---- Holding ----

    // Actions like `click`. `press` is called on touch, `repeat` again and again while the button is held, and
    // `release` exactly once when the hold ends, however that happens: lifted, slid off, taken over by a list, hidden,
    // disabled. A hold that has repeated doesn't count as a click.
    std::string press, repeat, release;
    // Seconds of real time until the first repeat, and between two.
    float repeatDelay = 0.25f, repeatInterval = 0.05f;
    // Ends the hold although the finger stays, as when the money has run out.
    void LetGo();

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerMove(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerCancel(const PointerEvent& event) override { OnPointerUp(event); }
    void OnPointerClick(const PointerEvent&) override;

protected:
    void OnHide() override;

private:
    static Task<> Hold(Button* self);
    void EndHold();

    bool mIsHolding = false, mIsClick = true;
    double mClicked = -1;
    Scope mHold;
};
