/*
 * Keeps one question at a time and redraws the total whenever the slider moves. Ask stores the
 * question before it sets the gauge, because the slider's callback reads the item and the cost
 * from it.
 */
#include "game/ui/shop/QuantityPopup.h"

#include "game/core/app/AppManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

void QuantityPopup::Ask(QuantityQuestion question) {
    auto* popup = AppManager::I().OpenUI<QuantityPopup>("01_Contents/UI/Shop/RES/Bundle/QuantityPopup");
    if (!popup) return;
    // From here on only `asked` may be used, since `question` has been moved from.
    auto& asked = popup->mQuestion = std::move(question);
    bool hasCost = asked.currency != eSubTypeResource::none;
    popup->txt_title->text = asked.title;
    popup->btn_confirm->SetText(asked.buttonText);
    popup->needResourceSlot->SetActive(hasCost);
    if (hasCost) popup->needResourceSlot->ChangeSubType(asked.currency);
    popup->gauge->SetItemGauge(asked.most(), 1, 1, false, "", {popup, &QuantityPopup::OnSliderValueChanged});
}

void QuantityPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { gauge->LimitTo(mQuestion.most()); });
}

void QuantityPopup::OnSliderValueChanged() {
    int count = gauge->GetCurrentValue();
    // Works on a copy, so the amounts don't pile up: an item of 10 at unit cost 100 shows 30 and
    // 300 for a count of 3.
    Reward total = mQuestion.item;
    total.amount = total.amount * count;
    rewardSlot->SetInfo(total);
    needResourceSlot->SetNeedResourceSlot(ResourceInfoExtension::GetAmount(mQuestion.currency),
                                          mQuestion.unitCost * count);
}

void QuantityPopup::OnClickConfirm() {
    CloseUI();
    // The callback is taken out before it runs, so it may itself ask a new question.
    std::exchange(mQuestion.confirm, {})(gauge->GetCurrentValue());
}
