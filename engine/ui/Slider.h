// Chooses a number between two others: drag its handle or press anywhere on it.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Control.h"

class Slider : public Control {
    COMPONENT(Slider, value, min, max, whole, change, bar, handle)

public:
    float value = 0, min = 0, max = 1;
    // Only whole numbers.
    bool whole = false;
    // An action above that is given the new value.
    std::string change;
    Event<void(float value)> changed;
    // The image that shows how much it is, and what moves along it.
    Ref<Image> bar;
    Ref<RectTransform> handle;

    // Sets the value within its bounds and tells of it, unless it was so already or `quietly` is set.
    void SetValue(float next, bool quietly = false);

    Look Dress() override;
    void OnPointerDown(const PointerEvent& event) override;
    // It stays in the hand wherever the finger goes.
    void OnPointerMove(const PointerEvent&) override {}
    bool TakesDrag(const PointerEvent&) override { return interactable; }
    void OnDrag(const PointerEvent& event) override;

private:
    void OnLateUpdate() override;
    void Follow(const PointerEvent& event);
};
