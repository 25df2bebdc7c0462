// Asks how many tickets to spend on a content mode, and shows what that pays: the rewards of the highest level that the
// player has cleared.
#pragma once

#include "game/core/ui/ItemGauge.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/util/Enums.h"

class UseItemPopup : public UIBase {
    COMPONENT(UseItemPopup, txt_level, rewards, img_icon, gauge)
    ACTIONS(UseItemPopup, OnClickOk)

public:
    static constexpr const char* path = "01_Contents/Global/Common/RES/Bundle/UseItemPopup";

    void SetInfo(eContentType type);
    void OnClickOk();

private:
    void OnShow() override;
    void ShowRewards();
    eSubTypeResource Ticket() const;
    int64_t MostToUse() const;

    Ref<Text> txt_level;
    Ref<RewardRow> rewards;
    Ref<Image> img_icon;
    Ref<ItemGauge> gauge;
    eContentType mContentType{};
};
