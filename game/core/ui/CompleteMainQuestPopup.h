// Tells that the current main quest is complete, and goes by itself.
#pragma once

#include "engine/ui/Hand.h"
#include "engine/ui/RectTransform.h"

class CompleteMainQuestPopup : public Component {
    COMPONENT(CompleteMainQuestPopup)
    ACTIONS(CompleteMainQuestPopup, EndAni)

public:
    using Needs = RectTransform;
    static constexpr const char* path = "01_Contents/Global/Common/RES/Bundle/CompleteMainQuestPopup";

    // Called by its animation.
    void EndAni() { SetActive(false); }

private:
    // It gives way to the popup of a content that has opened, whose picture stands in the same place.
    void OnLateUpdate() override {
        if (!Hand::Shown("btn_opened").empty()) EndAni();
    }
};
