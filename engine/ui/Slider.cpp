/*
 * Turns the pointer's place into a number and the number into a picture. Presses and drags both go
 * through Follow to SetValue, which rounds, clamps and notifies. OnLateUpdate sets the handle and
 * the bar from the value, so a value that was written directly shows as well.
 */
#include "engine/ui/Slider.h"

#include "engine/Common.h"
#include "engine/ui/Image.h"

void Slider::SetValue(float next, bool quietly) {
    if (whole) next = std::round(next);
    // min may be the larger one, for a slider that runs backwards, but std::clamp needs its bounds
    // in order.
    next = std::clamp(next, std::min(min, max), std::max(min, max));
    if (next == value) return;
    value = next;
    if (quietly) return;
    // A listener may destroy the slider, so this is asked again before the action is called.
    Ref<Slider> self = this;
    changed(value);
    if (self) CallAction(change, whole ? fmt::format("{:.0f}", value) : fmt::format("{}", value));
}

void Slider::Follow(const PointerEvent& event) {
    auto* rect = Host().Get<RectTransform>();
    if (!interactable || !rect) return;
    Rect area = rect->Area();
    // With min 10, max 20 and a width of 200, a pointer 50 from the left gives 10 + 10 * 0.25 =
    // 12.5.
    SetValue(min + (max - min) * std::clamp((event.On(Host()).x - area.x) / std::max(area.w, 1.f), 0.f, 1.f));
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    Follow(event);
}

void Slider::OnDrag(const PointerEvent& event) {
    Follow(event);
}

void Slider::OnLateUpdate() {
    float part = max == min ? 0 : (value - min) / (max - min);
    if (handle) handle->anchor.min.x = handle->anchor.max.x = part;
    if (bar) bar->amount = part;
}

Look Slider::Dress() {
    Look look = Control::Dress();
    look.scale = 1;  // it would slip away under the finger
    return look;
}
