/*
 * Tracks the finger on a control and derives its look from that. The pointer events set two flags,
 * and Dress reads them through IsPressed, with disabled going before pressed and pressed before
 * selected.
 */
#include "engine/ui/Control.h"

#include "engine/device/Log.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/Input.h"

void Control::OnPointerMove(const PointerEvent& event) {
    mIsUnderFinger = Host().Get<RectTransform>()->Area().Contains(event.On(Host()));
}

void Control::OnHide() {
    // When it comes back it may stand for something else.
    if (std::exchange(mIsHeld, false)) Input::TakeBackPresses(Host());
}

Look Control::Dress() {
    if (!face) face = Host().Get<Image>();
    Look look;
    const SpritePtr* sprite = nullptr;
    if (!interactable) {
        look.tint = disabledTint, sprite = &disabledSprite;
    } else if (IsPressed()) {
        look.tint = pressedTint, sprite = &pressedSprite;
        look.sink = pressedSink;
    } else if (selected) {
        look.tint = selectedTint, sprite = &selectedSprite;
    }
    if (face) face->instead = sprite ? *sprite : nullptr;
    float scale = IsPressed() ? pressedScale : 1;
    // Covers a share of the remaining way: a frame of 0.02 seconds goes half of it, from 1 to 0.98
    // on the way to 0.96. The limit of 1 keeps a long frame from overshooting, and the last 0.002
    // is skipped so that it arrives.
    mScale += (scale - mScale) * std::min(1.f, Clock::I().RealDelta() * 25);
    look.scale = mScale = std::abs(mScale - scale) < 0.002f ? scale : mScale;
    return look;
}

void Control::CallAction(const std::string& action, const std::string& argument) {
    if (action.empty() || Host().CallAbove(action, argument)) return;
    Log::Error("{}: nothing above has the action {}", Path(), action);
}
