/*
 * Turns pointer events into clicks and holds. OnPointerDown starts Hold, which repeats an action
 * until the button stops being interactable or EndHold ends its scope. mIsClick is set on touch
 * and cleared by a repeat or by LetGo, and OnPointerClick ignores the click without it.
 */
#include "engine/ui/Button.h"

#include "engine/time/Clock.h"
#include "engine/ui/Input.h"

void Button::SetText(const std::string& text) {
    if (!label) label = Host().GetBelow<Text>(true);
    label->text = text;
}

void Button::Click() {
    if (!interactable) return;
    // A handler may destroy the button, so this is tested before each further use of it.
    Ref<Button> self = this;
    clicked(*this);
    // A handler may have hidden or disabled it, but what was clicked was clicked.
    if (self) onClick();
    if (self) CallAction(click, argument);
}

void Button::OnPointerClick(const PointerEvent&) {
    double now = Clock::I().RealNow();
    if (!mIsClick || (toggles && now < mClicked + Input::doubleTapTime)) return;
    mClicked = now;
    Click();
}

// ---- Holding ----

void Button::OnPointerDown(const PointerEvent& event) {
    if (mIsHolding) return;
    Control::OnPointerDown(event);
    mIsClick = true;
    if (!interactable || (press.empty() && repeat.empty() && release.empty())) return;
    // Set before the press action is called, so that an action that lets go finds a hold to end.
    mIsHolding = true;
    mHold.Run(Hold(this));
    CallAction(press, argument);
}

Task<> Button::Hold(Button* self) {
    co_await RealDelay(self->repeatDelay * 1000);
    for (double due = Clock::I().RealNow(); self->interactable;) {
        if (!self->repeat.empty()) self->mIsClick = false;
        self->CallAction(self->repeat, self->argument);
        // Counted from when this step was due, or waiting for the next frame would slow every step down.
        double now = Clock::I().RealNow();
        // Due at 10.00 with an interval of 0.05, a step done at 10.02 waits 0.03. At 10.08 it
        // waits 0, and missed steps aren't made up.
        due = std::max(due + self->repeatInterval, now);
        co_await RealDelay((due - now) * 1000);
    }
    self->LetGo();
}

void Button::OnPointerMove(const PointerEvent& event) {
    Control::OnPointerMove(event);
    if (!IsPressed()) LetGo();
}

void Button::OnPointerUp(const PointerEvent& event) {
    Control::OnPointerUp(event);
    EndHold();
}

void Button::OnHide() {
    Control::OnHide();
    EndHold();
    mClicked = -1;
}

void Button::LetGo() {
    if (!mIsHolding) return;
    mIsClick = false;
    Unpress();
    EndHold();
}

void Button::EndHold() {
    // Cleared first, so that a release action that hides the button doesn't call release again.
    if (!std::exchange(mIsHolding, false)) return;
    mHold.End();
    CallAction(release, argument);
}
