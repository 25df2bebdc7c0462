// Announces that the current main quest is complete, and hides itself afterwards.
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
    // Hides while the popup of a newly unlocked content is shown, since both use the same place.
    void OnLateUpdate() override {
        if (!Hand::Shown("btn_opened").empty()) EndAni();
    }
};
