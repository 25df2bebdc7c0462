// A button that also acts while it is held: once, at intervals or in every frame, as for raising a level many times. A
// finger that slides away takes the press back. No template has one yet.
#pragma once

#include "engine/ui/Control.h"

ENUM(RapidPressEvent, OneShot, Interval, Rapid)

class PMUI_Button : public Control {
    COMPONENT(PMUI_Button, mAutoClickSound, mRapidPressEvent, mCancelMoveDistance, mPressTime, mClickDownCallback,
              mClickUpCallback, mClickPress, argument)

public:
    PMUI_Button() {
        pressedTint = {0.78f, 0.78f, 0.78f, 1};
        disabledTint = {0.78f, 0.78f, 0.78f, 0.5f};
    }

    bool mAutoClickSound = true;
    RapidPressEvent mRapidPressEvent = RapidPressEvent::OneShot;
    // A finger that moves this many pixels cancels the press.
    float mCancelMoveDistance = 30;
    // Seconds until a press counts as holding, and between two calls of an interval.
    float mPressTime = 1;
    // Methods of the nearest component above that has them: called when it is pressed, when it is let go before it was
    // held, and while it is held.
    std::string mClickDownCallback, mClickUpCallback, mClickPress;
    // The argument passed to those methods.
    std::string argument;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerMove(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerCancel(const PointerEvent& event) override;

protected:
    void OnHide() override;

private:
    void InvokEvent(const std::string& eventName);
    void TakeBack();
    static Task<> Hold(PMUI_Button* self);

    // Pressed, and neither held nor slid away yet.
    bool mIsTap = false;
    Scope mHold;
};
