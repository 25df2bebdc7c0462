// How touches and the mouse reach the elements of a screen. A press goes to the uppermost element under the pointer that
// can be hit, and from there to the nearest component at or above it that takes presses. Whoever took the press gets the
// moves and the release. A scrolling list takes the pointer over once it moved further than a tap allows: the button
// below then hears OnPointerCancel instead of a release.
#pragma once

#include "engine/math/Math.h"

struct PointerEvent {
    int id = 0;     // 0 is the mouse or the first finger
    Vec2 position;  // pixels from the lower left corner of the screen
    Vec2 pressedAt;
    Vec2 moved;  // since the last event
    float wheel = 0;
};

// Implemented by components that take presses.
class PointerTarget {
public:
    virtual ~PointerTarget() = default;
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerMove(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnPointerCancel(const PointerEvent&) {}
    // The release of a press that stayed where it was.
    virtual void OnPointerClick(const PointerEvent&) {}

    // Whether it takes drags over from what lies inside it, and what then happens.
    virtual bool TakesDrag(const PointerEvent&) { return false; }
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}
    // True when it used the wheel.
    virtual bool OnScroll(const PointerEvent&) { return false; }
};
