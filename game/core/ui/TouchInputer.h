// A place that takes touches and tells its owner where they happen, in pixels of the screen.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"

class TouchInputer : public Component, public PointerTarget {
    COMPONENT(TouchInputer)

public:
    using Needs = RectTransform;
    // A press, the three steps of a drag, and the release.
    Callback<Vec2> OnClickCallback, OnBeginDragCallback, OnDragCallback, OnEndDragCallback, OnClickUpCallback;

    bool IsHitArea() const override { return true; }
    bool TakesDrag(const PointerEvent&) override { return true; }
    void OnPointerDown(const PointerEvent& event) override { OnClickCallback(event.position); }
    void OnBeginDrag(const PointerEvent& event) override { OnBeginDragCallback(event.position); }
    void OnDrag(const PointerEvent& event) override { OnDragCallback(event.position); }
    void OnEndDrag(const PointerEvent& event) override { OnEndDragCallback(event.position); }
    void OnPointerUp(const PointerEvent& event) override { OnClickUpCallback(event.position); }
};

// The same where the image of its object shows.
class TouchInputerForImg : public TouchInputer {
    COMPONENT(TouchInputerForImg)

public:
    bool IsHitArea() const override { return false; }
};
