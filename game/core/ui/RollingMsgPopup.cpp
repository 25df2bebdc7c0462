#include "game/core/ui/RollingMsgPopup.h"

void RollingMsgPopup::Show(const std::string& message) {
    txt_msg->text = message;
    // All of it in one line, also what is wider than the banner.
    txt_msg->Element().width = txt_msg->ContentWidth();
}

void RollingMsgPopup::EndAni(int endType) {
    if (endType == 1) {
        // Long texts take longer, so that all run at a pace at which they can be read: the animation is made for a way
        // of 1000 units.
        mainAnimator->SetFloat("MsgSpeed", 1000 / std::max(Distance(), 1.0f));
        mainAnimator->Play("TweenMsgMove");
    } else if (endType == 2) {
        mainAnimator->Play("TweenMsgEnd");
    } else {
        SetActive(false);
    }
}

float RollingMsgPopup::Distance() const {
    return txt_msg->Element().Size().x + txt_msg->Host().Parent()->Get<RectTransform>()->Size().x;
}

void RollingMsgPopup::OnLateUpdate() {
    txt_msg->Element().position.x = Distance() * (0.5f - way);
}
