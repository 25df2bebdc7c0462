/*
 * Tells a tap from a hold. Pressing sets mIsTap and starts the Hold task, which counts the time
 * frame by frame. Letting go early is a click; once mPressTime has passed, Hold clears mIsTap and
 * calls the press action instead. Release, cancel and hiding all go through TakeBack, which stops
 * the task.
 */
#include "game/core/ui/PMUI_Button.h"

#include "engine/time/Clock.h"
#include "game/core/assets/SoundManager.h"

void PMUI_Button::InvokEvent(const std::string& eventName) {
    if (!eventName.empty()) CallAction(eventName, argument);
}

void PMUI_Button::OnPointerDown(const PointerEvent& event) {
    if (mAutoClickSound) SoundManager::I().PlayClickButton();
    Control::OnPointerDown(event);
    if (!interactable) return;
    mIsTap = true;
    mHold.End();
    mHold.Run(Hold(this));
    InvokEvent(mClickDownCallback);
}

void PMUI_Button::OnPointerMove(const PointerEvent& event) {
    Control::OnPointerMove(event);
    // The cancel clears mIsTap, so this happens once for a press.
    if (mIsTap && (event.position - event.pressedAt).Length() >= mCancelMoveDistance) OnPointerCancel(event);
}

void PMUI_Button::OnPointerUp(const PointerEvent& event) {
    Control::OnPointerUp(event);
    // This has to be read before TakeBack clears mIsTap.
    bool isClicked = mIsTap && interactable;
    TakeBack();
    if (isClicked) InvokEvent(mClickUpCallback);
}

void PMUI_Button::OnPointerCancel(const PointerEvent& event) {
    Control::OnPointerCancel(event);
    TakeBack();
}

void PMUI_Button::OnHide() {
    Control::OnHide();
    TakeBack();
}

void PMUI_Button::TakeBack() {
    mIsTap = false;
    mHold.End();
}

Task<> PMUI_Button::Hold(PMUI_Button* self) {
    float held = 0;
    for (;;) {
        co_await NextFrame();
        held += Clock::I().Delta();
        if (held < self->mPressTime) continue;
        // From here on, letting go no longer counts as a click.
        self->mIsTap = false;
        self->InvokEvent(self->mClickPress);
        if (self->mRapidPressEvent == RapidPressEvent::OneShot) co_return;
        // With mPressTime 1, Interval counts from 0 again and calls about once a second. Rapid
        // keeps the time, so it calls in every frame from then on.
        if (self->mRapidPressEvent == RapidPressEvent::Interval) held = 0;
    }
}
