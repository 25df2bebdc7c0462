/*
 * Adds the unsafe borders of the screen to the margins that the element had at its creation, each
 * time it is shown or the device turns.
 */
#include "game/core/ui/SafeArea.h"

#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "game/core/ui/DeviceScreenMonitor.h"

void SafeArea::OnCreate() {
    mInitMargin = Host().Get<RectTransform>()->margin;
}

void SafeArea::OnShow() {
    DeviceScreenMonitor::I().OnChangeOrientation.Add(shown, [this](Device::Orientation) { Refresh(); });
    Refresh();
}

void SafeArea::Refresh() {
    if (auto* canvas = Host().GetAbove<Canvas>())
        KeepWithin(Engine::I().device->SafeArea(canvas->Size() * canvas->PixelsPerUnit()));
}

void SafeArea::KeepWithin(Rect safe) {
    auto* canvas = Host().GetAbove<Canvas>();
    float unit = canvas->PixelsPerUnit();
    Vec2 screen = canvas->Size() * unit;
    // Starts from the stored margins, not the current ones, so that repeated calls don't add up.
    Edges margin = mInitMargin;
    if (ApplyPortrait) {
        margin.bottom += safe.y / unit;
        // With a screen 2000 pixels high, y 100, h 1840 and 2 pixels per unit, 50 units are added
        // below and 30 above.
        margin.top += (screen.y - safe.y - safe.h) / unit;
    } else {
        margin.left += safe.x / unit;
        margin.right += (screen.x - safe.x - safe.w) / unit;
    }
    Host().Get<RectTransform>()->margin = margin;
}
