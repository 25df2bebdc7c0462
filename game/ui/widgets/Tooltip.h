// A few words beside what was tapped. There is one such bubble at most; it lies in front of all screens, stays on the
// display, and goes with the next touch or when its element moves or is hidden.
//
//     <Row with="Tooltip" tipText="적에게 주는 피해가 늘어납니다.">
#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"

class Tooltip : public Component, public PointerTarget {
    COMPONENT(Tooltip, tipText, tipTitleText)

public:
    using Needs = RectTransform;
    // Without a text, taps pass through to the surrounding element.
    std::string tipText, tipTitleText;

    // Shows the bubble at any element of a screen.
    static void Show(Object& beside, const std::string& text, const std::string& title = {});

    bool IsHitArea() const override { return true; }
    bool TakesPresses() const override { return !tipText.empty(); }
    void OnPointerClick(const PointerEvent&) override { Show(Host(), tipText, tipTitleText); }
};
