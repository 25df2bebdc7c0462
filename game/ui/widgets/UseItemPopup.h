// Asks how many tickets to spend on the rewards of a content mode that the player has beaten.
#pragma once

#include "game/core/ui/ItemGauge.h"
#include "game/core/ui/UIBase.h"
#include "game/util/Enums.h"

class UseItemPopup : public UIBase {
    COMPONENT(UseItemPopup, img_icon, gauge)
    ACTIONS(UseItemPopup, OnClickOk)

public:
    static constexpr const char* path = "01_Contents/Global/Common/RES/Bundle/UseItemPopup";

    void SetInfo(eContentType type);
    void OnClickOk();

private:
    Ref<Image> img_icon;
    Ref<ItemGauge> gauge;
    eContentType mContentType{};
};
