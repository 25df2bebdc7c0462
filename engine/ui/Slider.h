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
    // The action that receives the new value.
    std::string change;
    Event<void(float value)> changed;
    // The image that is filled up to the value, and the handle.
    Ref<Image> bar;
    Ref<RectTransform> handle;

    // Sets the value, clamped to its bounds. Notifies listeners if it changed, unless `quietly` is set.
    void SetValue(float next, bool quietly = false);

    Look Dress() override;
    void OnPointerDown(const PointerEvent& event) override;
    // The slider stays pressed even when the finger leaves it.
    void OnPointerMove(const PointerEvent&) override {}
    bool TakesDrag(const PointerEvent&) override { return interactable; }
    void OnDrag(const PointerEvent& event) override;

private:
    void OnLateUpdate() override;
    void Follow(const PointerEvent& event);
};
