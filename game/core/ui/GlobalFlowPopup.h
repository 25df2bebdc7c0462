// A short text that slides in, stays for a moment and slides out. Several can show at once, one below the other.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Text.h"

class GlobalFlowPopup : public Component {
    COMPONENT(GlobalFlowPopup, txt_msg, mainAnimator)
    ACTIONS(GlobalFlowPopup, EndAni)

public:
    static constexpr const char* path = "Prefabs/GlobalFlowPopup";

    // Shows `message` until it can have been read, but at least for `delay` seconds, not counting the slides in and out.
    // Once a newer message has come, `delay` is enough.
    void Show(const std::string& message, float delay);
    // Called by the animation when it has come in (1) and when it has gone.
    void EndAni(int endType);

private:
    // Each new message is put in front of the others.
    bool IsLatest() const { return Host().Parent()->Children().back().get() == &Host(); }
    double TimeToRead() const;
    static Task<> Leave(GlobalFlowPopup* self);

    Ref<Text> txt_msg;
    Ref<Animator> mainAnimator;
    float mDelay = 0.5f;
};
