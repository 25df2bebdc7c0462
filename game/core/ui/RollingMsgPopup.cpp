#include "game/core/ui/RollingMsgPopup.h"

void RollingMsgPopup::Show(const std::string& message) {
    txt_msg->text = message;
    // Keeps the text on one line, even if it is wider than the banner.
    txt_msg->Element().width = txt_msg->ContentWidth();
}

void RollingMsgPopup::EndAni(int endType) {
    if (endType == 1) {
        // The animation moves the text by 1000 units. Longer texts need a slower animation to move at the same speed.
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
