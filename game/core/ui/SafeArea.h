// Keeps its element clear of notches and rounded corners: of those above and below on upright screens, of those at the
// sides on wide ones. The element is stretched over the screen.
#pragma once

#include "engine/ui/RectTransform.h"

class SafeArea : public Component {
    COMPONENT(SafeArea, ApplyPortrait)

public:
    using Needs = RectTransform;
    bool ApplyPortrait = true;
    // Lays the element into this part of the screen, in pixels. It stands on a canvas.
    void KeepWithin(Rect safe);

private:
    void OnCreate() override;
    void OnShow() override;
    void Refresh();

    Edges mInitMargin;
};
