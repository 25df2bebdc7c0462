#include "game/core/ui/GlobalFlowPopup.h"

void GlobalFlowPopup::Show(const std::string& message, float delay) {
    txt_msg->text = message;
    mDelay = delay;
}

void GlobalFlowPopup::EndAni(int endType) {
    if (endType == 1) {
        shown.Run(Leave(this));
    } else {
        SetActive(false);
    }
}

Task<> GlobalFlowPopup::Leave(GlobalFlowPopup* self) {
    co_await Delay(self->mDelay * 1000);
    self->mainAnimator->Play("TweenEnd");
}
