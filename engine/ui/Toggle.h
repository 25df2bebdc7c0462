// A switch that is on or off. In a group, one at most is on: tabs and choices.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Control.h"

class Toggle;

// The toggles below its object belong together.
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
    // Called above when it is switched: with `argument`, if there is one, when it is switched on; else with the new
    // value each time.
    std::string change, argument;
    Event<void(bool on)> changed;
    // What shows only while it is on, and only while it is off.
    std::vector<Ref<Object>> shownOn, shownOff;
    // Heard when the player switches it.
    std::string sound;

    // Switches it and tells of it, unless it was so already or `quietly` is set.
    void SetOn(bool value, bool quietly = false);
    // Tells how it stands, as after a change.
    void Tell();

    Look Dress() override;
    void OnPointerClick(const PointerEvent&) override;

protected:
    void OnShow() override { ShowParts(); }

private:
    void ShowParts();
};
