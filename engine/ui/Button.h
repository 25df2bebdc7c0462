// Does something when it is clicked: calls the action that its template names, and whoever else listens.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Control.h"
#include "engine/ui/Text.h"

class Button : public Control {
    COMPONENT(Button, click, argument, label)

public:
    // A method of the nearest component above that has it, and what it is given.
    std::string click, argument;
    Event<void()> onClick;
    // What stands on it, if anything does.
    Ref<Text> label;
    void SetText(const std::string& text);

    // Clicks it as a player does; does nothing when it isn't interactable.
    void Click();
    // Any button was clicked: for the sound that all of them make.
    static inline Event<void(Button&)> clicked;

    void OnPointerClick(const PointerEvent&) override { Click(); }
};
