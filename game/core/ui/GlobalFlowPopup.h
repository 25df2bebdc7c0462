// A short text that slides in, stays for a moment and slides out. Several can show at once, one below the other.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Text.h"

class GlobalFlowPopup : public Component {
    COMPONENT(GlobalFlowPopup, txt_msg, mainAnimator)
    ACTIONS(GlobalFlowPopup, EndAni)

public:
    static constexpr const char* path = "Prefabs/GlobalFlowPopup";

    // Shows `message` for `delay` seconds, not counting the slides in and out.
    void Show(const std::string& message, float delay);
    // Called by the animation when it has come in (1) and when it has gone.
    void EndAni(int endType);

private:
    static Task<> Leave(GlobalFlowPopup* self);

    Ref<Text> txt_msg;
    Ref<Animator> mainAnimator;
    float mDelay = 0.5f;
};
