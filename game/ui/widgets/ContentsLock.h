// Covers the button to a content until the player has unlocked it, and explains how to unlock it.
#pragma once

#include "engine/ui/Text.h"

enum class eLimitContentsType : int32_t;

class ContentsLock : public Component {
    COMPONENT(ContentsLock, type, txt_message, obj_disable_on_acive)
    ACTIONS(ContentsLock, ShowContentsLockMsg)

public:
    // The number of the content, an eLimitContentsType.
    int type = 1;
    void SetType(eLimitContentsType value);
    // Shows the unlock condition in a toast.
    void ShowContentsLockMsg();

private:
    void OnCreate() override;
    void OnShow() override;
    void CheckLock();

    std::optional<Ref<Text>> txt_message;
    // What shows only once the content is open.
    std::vector<Ref<Object>> obj_disable_on_acive;
};
