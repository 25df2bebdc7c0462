// Asks how many of something to buy, draw or take apart: at least one, and at most `most`.
//
//     QuantityPopup::Ask({.title = goods.NAME, .item = reward, .most = Left, .currency = diamond, .unitCost = 100,
//                         .buttonText = "구매", .confirm = [tid](int count) { Network::SendBuyItem(tid, count); }});
//
// Its button is named btn_confirm; the buttons beside its slider are btn_minus and btn_plus.
#pragma once

#include "engine/ui/Button.h"
#include "game/core/ui/ItemGauge.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/NeedResourceSlot.h"
#include "game/ui/widgets/RewardSlot.h"

struct QuantityQuestion {
    std::string title;
    // What one unit is. Its amount is shown multiplied by the chosen count.
    Reward item;
    // Asked again while the popup is open, because the player may come to have less.
    std::function<int64_t()> most;
    // With a currency, the total cost is shown beside what the player owns.
    eSubTypeResource currency = eSubTypeResource::none;
    BigInteger unitCost;
    std::string buttonText = "확인";
    // Called after the popup has closed.
    Callback<int> confirm;
};

class QuantityPopup : public UIBase {
    COMPONENT(QuantityPopup, txt_title, rewardSlot, gauge, needResourceSlot, btn_confirm)
    ACTIONS(QuantityPopup, OnClickConfirm)

public:
    static void Ask(QuantityQuestion question);
    void OnClickConfirm();

private:
    void OnShow() override;
    void OnSliderValueChanged();

    Ref<Text> txt_title;
    Ref<RewardSlot> rewardSlot;
    Ref<ItemGauge> gauge;
    Ref<NeedResourceSlot> needResourceSlot;
    Ref<Button> btn_confirm;
    QuantityQuestion mQuestion;
};
