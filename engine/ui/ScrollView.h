// A viewport onto larger content, which scrolls by dragging, flinging or the mouse wheel. It takes the pointer over
// from buttons inside it once a finger moves along the way that it scrolls. It runs in real time, so that a paused game
// still has lists.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiLayout.h"

class ScrollView : public Component, public PointerTarget, public Arranged {
    COMPONENT(ScrollView, content, horizontal, vertical, elastic, inertia, change, bar)

public:
    using Needs = RectTransform;
    // The element that scrolls. Defaults to the first child.
    Ref<RectTransform> content;
    bool horizontal = false, vertical = true;
    // Gives way at the ends and springs back.
    bool elastic = true;
    // Rolls on after a fling.
    bool inertia = true;
    // The action that receives the scroll position after every change, as the event does: 0 to 1 from left to right,
    // and 1 to 0 from top to bottom.
    std::string change;
    Event<void(Vec2 position)> changed;
    // The scroll bar. Its width is its thickness; the content makes room for it.
    Ref<RectTransform> bar;

    // How far the content was moved out of sight on the left and at the top.
    Vec2 Offset() const { return mOffset; }
    // The largest possible offset.
    Vec2 Hidden() const;
    Vec2 Position() const;
    // Scrolls to `offset`, clamped to the bounds, within `seconds`.
    void ScrollTo(Vec2 offset, float seconds = 0);
    bool IsMoving() const { return mDrags || mVelocity != Vec2{} || mGlideTime > 0; }

    bool OnArranged() override;
    bool IsHitArea() const override { return true; }
    void OnPressInside(const PointerEvent&) override;
    bool TakesDrag(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    bool OnScroll(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnHide() override;
    void OnLateUpdate() override;

    // The size of the window.
    Vec2 ViewSize() const;
    // The room that the scroll bar currently takes from the window.
    float Gutter() const { return mGutter; }
    virtual Vec2 ContentSize() const;
    // Shifts the offset when rows are added or removed above the window, so that nothing appears to move.
    void Rebase(Vec2 by);
    // Called after every change of the position.
    virtual void OnMoved() {}
    void Place();
    // Anchors the content at its start.
    void HoldContent();
    Vec2 Bounded(Vec2 offset) const;
    // Corrects the target of a running ScrollTo, or else the current offset, once the exact position is known.
    void Aim(Vec2 offset);

private:
    void Roll(float seconds);
    void Report();
    void ShowBar();

    Vec2 mOffset;
    float mGutter = 0;
    Vec2 mVelocity;  // units a second
    bool mDrags = false;
    Vec2 mDragged;  // the offset dragged to, before the resistance at the ends
    Vec2 mLast;
    Vec2 mReported{0, 1};
    Vec2 mGlideFrom, mGlideTo;
    float mGlideTime = 0, mGlideLength = 0;
};
