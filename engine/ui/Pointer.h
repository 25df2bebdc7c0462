// How touches and the mouse reach the elements of a screen. A press goes to the uppermost element under the pointer
// that can be hit, and from there to the nearest object at or above it with components that take presses. Those get the
// moves and the release too. A scrolling list takes the pointer over once it moved further than a tap allows: the
// button below then gets OnPointerCancel instead of a release.
#pragma once

#include "engine/object/Object.h"

struct PointerEvent {
    int id = 0;     // 0 is the mouse or the first finger
    Vec2 position;  // pixels from the lower left corner of the screen
    Vec2 pressedAt;
    Vec2 moved;  // since the last event
    float wheel = 0;

    // `position` and `moved` in the world coordinates of the pressed canvas, comparable with WorldPosition.
    Vec2 point, movedPoint;

    // The point in the object's local coordinates.
    Vec2 On(const Object& object) const { return object.WorldPlace().Inverse() * point; }
};

// Implemented by components that take presses.
class PointerTarget {
public:
    virtual ~PointerTarget() = default;
    // Whether its element can be hit anywhere, also where nothing shows.
    virtual bool IsHitArea() const { return false; }
    // Whether it accepts presses now. If not, they go to its ancestors.
    virtual bool TakesPresses() const { return true; }

    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerMove(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnPointerCancel(const PointerEvent&) {}
    // A release over the same element, unless a drag took the pointer over. Comes after OnPointerUp.
    virtual void OnPointerClick(const PointerEvent&) {}

    // Called when a press begins on this object or on a descendant.
    virtual void OnPressInside(const PointerEvent&) {}
    // Whether it takes a drag over from its descendants, followed by the handlers of that drag.
    virtual bool TakesDrag(const PointerEvent&) { return false; }
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}
    // Returns true if it handled the wheel event.
    virtual bool OnScroll(const PointerEvent&) { return false; }
};
