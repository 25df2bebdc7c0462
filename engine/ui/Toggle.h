// A switch that is on or off. In a group, one at most is on: tabs and choices.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Control.h"

class Toggle;

// Groups the toggles below its object, so that at most one of them is on.
class ToggleGroup : public Component {
    COMPONENT(ToggleGroup, mayBeOff)

public:
    // Whether a click on the one that is on switches it off.
    bool mayBeOff = false;

    // The one that is on, or null.
    Toggle* Chosen() const;
};

class Toggle : public Control {
    COMPONENT(Toggle, on, change, argument, shownOn, shownOff, sound)

public:
    bool on = false;
    // The action to call on a switch. With an `argument` it is called only when the toggle is switched on, and gets
    // that argument. Otherwise it is called on every switch, with the new value.
    std::string change, argument;
    Event<void(bool on)> changed;
    // What shows only while it is on, and only while it is off.
    std::vector<Ref<Object>> shownOn, shownOff;
    // The sound that plays when the player switches the toggle.
    std::string sound;

    // Sets the state. Notifies listeners if it changed, unless `quietly` is set.
    void SetOn(bool value, bool quietly = false);
    // Raises `changed` and calls the action with the current state, as after a switch.
    void Tell();

    Look Dress() override;
    // A double tap switches it once.
    void OnPointerClick(const PointerEvent&) override;

protected:
    void OnShow() override { ShowParts(); }

private:
    void ShowParts();

    // When a tap has switched it last, in real seconds of the game's clock, and to what.
    double mSwitched = -1;
    bool mSwitchedTo = false;
};
