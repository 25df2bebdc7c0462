/*
 * Moves a content rectangle behind a window. The central state is mOffset, how far the window has
 * moved right and down over the content; drags, the wheel, glides and flings change it, and Place
 * writes it to the content, reports a new position and adjusts the bar. OnLateUpdate runs one
 * motion a frame: a drag has its speed measured, else a glide goes on, else Roll uses up the speed
 * that is left.
 */
#include "engine/ui/ScrollView.h"

#include "engine/Common.h"
#include "engine/time/Clock.h"

namespace {

// Which part of its speed a fling keeps after a second.
constexpr float keptSpeed = 0.13f;
constexpr float slowest = 15;  // units a second; below that it stands
constexpr float wheelStep = 80;
constexpr float shortestBar = 48;

// How far the content follows a finger beyond its end: less and less, never a whole window.
float Resisted(float beyond, float window) {
    // In a window of 550, a finger 100 beyond the end moves the content by 50, and one 1000 beyond
    // by 275.
    float part = std::abs(beyond) * 0.55f / std::max(window, 1.f);
    return std::copysign((1 - 1 / (part + 1)) * window, beyond);
}

}  // namespace

void ScrollView::OnCreate() {
    if (!content) {
        for (auto& child : Host().Children()) {
            if (!content && !(bar && &bar->Host() == child.get())) content = child->Get<RectTransform>();
        }
    }
    HoldContent();
}

// Along an axis that scrolls, the content is held at the upper left corner, so that offset 0 shows
// its start. Along the other it spans the window.
void ScrollView::HoldContent() {
    if (!content) return;
    Anchor& anchor = content->anchor;
    anchor.min = {0, vertical ? 1.f : 0.f};
    anchor.max = {horizontal ? 0.f : 1.f, 1};
    anchor.pivot = {0, 1};
}

void ScrollView::OnHide() {
    mDrags = false;
    mVelocity = {};
    mGlideTime = 0;
}

Vec2 ScrollView::ViewSize() const {
    auto* rect = Host().Get<RectTransform>();
    return rect ? rect->Size() : Vec2{};
}

Vec2 ScrollView::ContentSize() const {
    return content ? content->Size() : Vec2{};
}

Vec2 ScrollView::Hidden() const {
    Vec2 more = ContentSize() - ViewSize();
    return {horizontal ? std::max(more.x, 0.f) : 0, vertical ? std::max(more.y, 0.f) : 0};
}

Vec2 ScrollView::Bounded(Vec2 offset) const {
    Vec2 hidden = Hidden();
    return {std::clamp(offset.x, 0.f, hidden.x), std::clamp(offset.y, 0.f, hidden.y)};
}

Vec2 ScrollView::Position() const {
    Vec2 hidden = Hidden();
    return {hidden.x > 0 ? mOffset.x / hidden.x : 0, hidden.y > 0 ? 1 - mOffset.y / hidden.y : 1};
}

void ScrollView::ScrollTo(Vec2 offset, float seconds) {
    mVelocity = {};
    if (seconds > 0) {
        // The target isn't bounded here; OnLateUpdate bounds the offset at each step.
        mGlideFrom = mOffset, mGlideTo = offset;
        mGlideTime = mGlideLength = seconds;
        return;
    }
    mGlideTime = 0;
    mOffset = Bounded(offset);
    Place();
}

// Corrects the target of a running glide without restarting it, or else jumps. The caller has to
// call Place.
void ScrollView::Aim(Vec2 offset) {
    (mGlideTime > 0 ? mGlideTo : mOffset) = Bounded(offset);
}

// Shifts the places remembered by a drag or glide along with the offset, so that neither jumps and
// OnLateUpdate doesn't take the shift for speed.
void ScrollView::Rebase(Vec2 by) {
    for (Vec2* place : {&mOffset, &mDragged, &mLast, &mGlideFrom, &mGlideTo}) *place += by;
    if (content) content->position = {-mOffset.x, mOffset.y};
}

// ---- The player ----

void ScrollView::OnPressInside(const PointerEvent&) {
    mVelocity = {};
    mGlideTime = 0;
}

bool ScrollView::TakesDrag(const PointerEvent& event) {
    Vec2 way = event.position - event.pressedAt, hidden = Hidden();
    bool sideways = std::abs(way.x) > std::abs(way.y);
    // Only the axis of the larger movement counts, so a vertical list doesn't take a sideways
    // drag.
    return sideways ? hidden.x > 0 : hidden.y > 0;
}

void ScrollView::OnBeginDrag(const PointerEvent&) {
    mDrags = true;
    mDragged = mLast = mOffset;
    mVelocity = {};
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!mDrags) return;
    Vec2 moved = Host().WorldPlace().Inverse().Direction(event.movedPoint);
    if (horizontal) mDragged.x -= moved.x;
    if (vertical) mDragged.y += moved.y;
    // mDragged keeps the finger's full way beyond the end, and the resistance is worked out from
    // it anew, so it doesn't add up from move to move.
    mOffset = Bounded(mDragged);
    if (elastic) {
        Vec2 beyond = mDragged - mOffset, window = ViewSize();
        mOffset += {Resisted(beyond.x, window.x), Resisted(beyond.y, window.y)};
    }
    Place();
}

void ScrollView::OnEndDrag(const PointerEvent&) {
    mDrags = false;
    if (!inertia) mVelocity = {};
}

bool ScrollView::OnScroll(const PointerEvent& event) {
    Vec2 hidden = Hidden();
    if (hidden == Vec2{}) return false;
    mVelocity = {};
    mGlideTime = 0;
    float way = -event.wheel * wheelStep;
    mOffset = Bounded(mOffset + (hidden.y > 0 ? Vec2{0, way} : Vec2{way, 0}));
    Place();
    return true;
}

// ---- Moving ----

void ScrollView::OnLateUpdate() {
    float seconds = Clock::I().RealDelta();
    if (mDrags && seconds > 0) {
        // The speed of the last moments, so that a finger that rests before it lifts doesn't fling.
        Vec2 now = (mOffset - mLast) / seconds;
        // At 60 frames a second each frame counts for a fifth.
        mVelocity += (now - mVelocity) * std::min(1.f, seconds * 12);
        mLast = mOffset;
    } else if (mGlideTime > 0) {
        mGlideTime = std::max(0.f, mGlideTime - seconds);
        // Slows down toward the target: with half the time left, an eighth of the way remains.
        float left = mGlideTime / mGlideLength;
        mOffset = Bounded(mGlideTo + (mGlideFrom - mGlideTo) * (left * left * left));
    } else if (seconds > 0) {
        Roll(seconds);
    }
    Place();
}

void ScrollView::Roll(float seconds) {
    mOffset += mVelocity * seconds;
    // A power of the time lets the speed fade alike at any frame rate: 1000 becomes 130 after a
    // second.
    mVelocity = mVelocity * std::pow(keptSpeed, seconds);
    Vec2 inside = Bounded(mOffset), beyond = mOffset - inside;
    auto settle = [&](float& offset, float inside, float beyond, float& speed) {
        if (beyond == 0) {
            if (std::abs(speed) < slowest) speed = 0;
            return;
        }
        speed *= elastic ? std::pow(0.00001f, seconds) : 0;
        // At 60 frames a second the overshoot loses some 18% each frame, and below half a unit it
        // snaps to the end. Without `elastic` it is gone at once.
        beyond *= elastic ? std::exp(-seconds * 12) : 0;
        if (std::abs(beyond) < 0.5f) beyond = speed = 0;
        offset = inside + beyond;
    };
    settle(mOffset.x, inside.x, beyond.x, mVelocity.x);
    settle(mOffset.y, inside.y, beyond.y, mVelocity.y);
}

void ScrollView::Place() {
    if (!content) return;
    content->position = {-mOffset.x, mOffset.y};
    Report();
    ShowBar();
}

void ScrollView::Report() {
    Vec2 position = Position();
    if (position == mReported) return;
    mReported = position;
    OnMoved();
    // A handler may destroy this view, so members are used afterwards only if it still exists.
    Ref<ScrollView> self = this;
    changed(position);
    if (self && !change.empty()) Host().CallAbove(change, ToText(position));
}

// ---- The bar ----

bool ScrollView::OnArranged() {
    if (!bar) return false;
    float gutter = mGutter;
    Anchor place = bar->anchor;
    ShowBar();
    return mGutter != gutter || bar->anchor != place;
}

void ScrollView::ShowBar() {
    if (!bar || !content) return;
    Vec2 hidden = Hidden(), view = ViewSize();
    float more = vertical ? hidden.y : hidden.x, room = vertical ? view.y : view.x;
    // Before its first layout nobody knows whether all fits.
    bool scrolls = more > 0 && room > 0;
    bar->SetActive(scrolls);
    // Only the difference from the old gutter is added to the content's margin, so its own margin
    // is kept and repeated calls add nothing.
    float gutter = scrolls ? std::max(bar->width, 0.f) : 0;
    (vertical ? content->margin.right : content->margin.bottom) += gutter - std::exchange(mGutter, gutter);
    if (!scrolls) return;
    // With 600 of 2000 in sight the bar covers 0.3 of the window; in long content it keeps its
    // shortest length.
    float length = std::min(std::max(room / (room + more), shortestBar / room), 1.f);
    float start = (vertical ? mOffset.y : mOffset.x) / more * (1 - length);
    float from = std::clamp(start, 0.f, 1.f), to = std::clamp(start + length, 0.f, 1.f);
    // Anchors count from below, so at the start of a vertical list that bar reaches from 0.7 to 1.
    bar->anchor = vertical ? Anchor{{1, 1 - to}, {1, 1 - from}, {1, 0.5f}} : Anchor{{from, 0}, {to, 0}, {0.5f, 0}};
    bar->height = bar->width;
    // Clear of the round corners of a panel.
    bar->margin = vertical ? Edges(0, gutter / 2) : Edges(gutter / 2, 0);
}
