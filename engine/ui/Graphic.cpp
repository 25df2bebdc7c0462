/*
 * Looks up the element's rectangle once, adding one if missing.
 */
#include "engine/ui/Graphic.h"

RectTransform& Graphic::Element() const {
    if (!mRect) {
        auto* rect = Host().Get<RectTransform>();
        mRect = rect ? rect : &Host().Add<RectTransform>();
    }
    return *mRect;
}
