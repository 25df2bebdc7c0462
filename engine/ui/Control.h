// Base class of buttons, toggles, sliders and input fields. It shows the control's state by another sprite, where there
// is one, and another tint. A pressed control shrinks a little and its content moves down.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiLayout.h"

class Control : public Component, public PointerTarget, public Dressed {
    COMPONENT(Control, interactable, selected, face, pressedSprite, selectedSprite, disabledSprite, pressedTint,
              selectedTint, disabledTint, pressedScale, pressedSink)

public:
    using Needs = RectTransform;
    bool interactable = true;
    // Whether it is shown as selected, like the open tab.
    bool selected = false;

    // The image whose sprite shows the state. Defaults to the Image on the same object.
    Ref<Image> face;
    SpritePtr pressedSprite, selectedSprite, disabledSprite;
    Color pressedTint{0.85f, 0.85f, 0.85f, 1}, selectedTint, disabledTint{0.7f, 0.7f, 0.7f, 0.8f};
    float pressedScale = 0.96f;
    float pressedSink = 0;

    void SetInteractable(bool value) { interactable = value; }
    // Whether the finger that pressed it is still on it.
    bool IsPressed() const { return mIsHeld && mIsUnderFinger; }

    Look Dress() override;
    bool IsHitArea() const override { return true; }
    void OnPointerDown(const PointerEvent&) override { mIsHeld = mIsUnderFinger = interactable; }
    void OnPointerMove(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override { Unpress(); }
    void OnPointerCancel(const PointerEvent&) override { Unpress(); }

protected:
    void OnHide() override;
    void Unpress() { mIsHeld = false; }
    // Calls the action of this name on the nearest component above that has it; an unknown one is an error in the log.
    void CallAction(const std::string& action, const std::string& argument);

private:
    bool mIsHeld = false, mIsUnderFinger = false;
    float mScale = 1;
};
