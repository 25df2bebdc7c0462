#pragma once

#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"

// The banner of a chat announcement. It stays off the stack of open screens,
// so the back key goes to the screen below it.
class AlarmPopup : public UIBase {
    COMPONENT(AlarmPopup, txt_msg)

public:
    static constexpr const char* path = "01_Contents/UI/MainUI/RES/Bundle/Prefab/AlarmPopup";

    void SetInfo(const std::string& msg) { txt_msg->text = msg; }
    void CloseUI() override { SetActive(false); }

private:
    void OnShow() override {}
    void OnHide() override {}

    Ref<Text> txt_msg;
};
