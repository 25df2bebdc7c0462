// A banner through which a text runs: news that the server tells all players.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Text.h"

class RollingMsgPopup : public Component {
    COMPONENT(RollingMsgPopup, txt_msg, mainAnimator, way)
    ACTIONS(RollingMsgPopup, EndAni)

public:
    static constexpr const char* path = "01_Contents/Global/Common/RES/Bundle/RollingMsgPopup";

    void Show(const std::string& message);
    // Called by the animation when the banner has opened (1), when the text has run through (2) and when it has closed.
    void EndAni(int endType);

private:
    void OnLateUpdate() override;
    // The distance that the text scrolls, from entering the banner to leaving it.
    float Distance() const;

    Ref<Text> txt_msg;
    Ref<Animator> mainAnimator;
    // How much of its way the text has run, from 0 to 1; the animation moves it.
    float way = 0;
};
