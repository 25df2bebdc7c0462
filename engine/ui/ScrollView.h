// A window onto more than fits into it: drag, fling or turn the wheel. It takes the pointer over from buttons inside it
// once a finger moves along the way that it scrolls. It runs in real time, so that a paused game still has lists.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiLayout.h"

class ScrollView : public Component, public PointerTarget, public Arranged {
    COMPONENT(ScrollView, content, horizontal, vertical, elastic, inertia, change, bar)

public:
    using Needs = RectTransform;
    // What moves; the first child unless another is named.
    Ref<RectTransform> content;
    bool horizontal = false, vertical = true;
    // Gives way at the ends and springs back.
    bool elastic = true;
    // Rolls on after a fling.
    bool inertia = true;
    // An action above that is given the position at every change, as the event is: 0 to 1 from left to right, and 1 to
    // 0 from top to bottom.
    std::string change;
    Event<void(Vec2 position)> changed;
    // Shows how much lies above and below, or to the sides. Its width is its thickness; the content makes room for it.
    Ref<RectTransform> bar;

    // How far the content was moved out of sight on the left and at the top.
    Vec2 Offset() const { return mOffset; }
    // How far it can be moved at most.
    Vec2 Hidden() const;
    Vec2 Position() const;
    // Moves there within this time; within the bounds.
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
    // The room that the bar takes of it just now.
    float Gutter() const { return mGutter; }
    virtual Vec2 ContentSize() const;
    // The content's origin moved by this much without the player seeing anything move, as rows came or went above.
    void Rebase(Vec2 by);
    // Called after every change of the position.
    virtual void OnMoved() {}
    void Place();
    // Fastens the content where its first part shows.
    void HoldContent();
    Vec2 Bounded(Vec2 offset) const;
    // Where ScrollTo is heading, or else stands, once it turned out where that really is.
    void Aim(Vec2 offset);

private:
    void Roll(float seconds);
    void Report();
    void ShowBar();

    Vec2 mOffset;
    float mGutter = 0;
    Vec2 mVelocity;  // units a second
    bool mDrags = false;
    Vec2 mDragged;  // where the finger moved it to, which the ends resist
    Vec2 mLast;
    Vec2 mReported{0, 1};
    Vec2 mGlideFrom, mGlideTo;
    float mGlideTime = 0, mGlideLength = 0;
};
