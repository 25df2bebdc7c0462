/*
 * Switches between on and off by click or by code. A click is first checked against the group and
 * against double taps, then goes the same way as code does: SetOn changes the state and the parts
 * shown, switches off the others in the group, and Tell notifies.
 */
#include "engine/ui/Toggle.h"

#include "engine/time/Clock.h"
#include "engine/ui/Input.h"
#include "engine/ui/UiSound.h"

Toggle* ToggleGroup::Chosen() const {
    for (Toggle* toggle : Host().GetAllBelow<Toggle>(true)) {
        if (toggle->on) return toggle;
    }
    return nullptr;
}

void Toggle::SetOn(bool value, bool quietly) {
    if (on == value) return;
    on = value;
    ShowParts();
    // Switching off looks for no group, so the calls to the others below end there. They come
    // before Tell, so that listeners of this toggle find the others off.
    if (auto* group = value ? Host().GetAbove<ToggleGroup>() : nullptr) {
        for (Toggle* other : group->Host().GetAllBelow<Toggle>(true)) {
            if (other != this) other->SetOn(false, quietly);
        }
    }
    // A listener of another toggle may have switched this one back meanwhile. Then there is no
    // switch left to report.
    if (!quietly && on == value) Tell();
}

void Toggle::Tell() {
    // Kept, because a listener may change `on` before the action is called.
    bool value = on;
    Ref<Toggle> self = this;
    changed(value);
    if (!self) return;
    if (argument.empty()) {
        CallAction(change, value ? "true" : "false");
    } else if (value) {
        CallAction(change, argument);
    }
}

void Toggle::ShowParts() {
    for (auto& part : shownOn) {
        if (part) part->SetActive(on);
    }
    for (auto& part : shownOff) {
        if (part) part->SetActive(!on);
    }
}

Look Toggle::Dress() {
    selected = on;
    return Control::Dress();
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (!interactable) return;
    auto* group = Host().GetAbove<ToggleGroup>();
    if (on && group && !group->mayBeOff) return;
    double now = Clock::I().RealNow();
    // Ignores a second tap only while the state is still what the first tap made it. If code has
    // switched it back since, the tap counts.
    if (on == mSwitchedTo && now < mSwitched + Input::doubleTapTime) return;
    mSwitched = now;
    mSwitchedTo = !on;
    UiSound::Play(sound);
    SetOn(!on);
}
