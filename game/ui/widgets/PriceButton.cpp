/*
 * Shows a price and colours it by what the player owns. SetCost and SetText both end in ShowCost,
 * which stores the cost and repaints through ShowAmount. That also runs when the followed amount
 * changes.
 */
#include "game/ui/widgets/PriceButton.h"

#include "game/core/ui/UICommonMethod.h"

void Price::SetCost(eSubTypeResource currency, const BigInteger& cost) {
    if (cost <= 0) return SetText(freeText);
    if (currency != subType) {
        // The old currency's amount mustn't count towards the new price. ChangeSubType then
        // follows the new one.
        mOwned = 0;
        ChangeSubType(currency);
    }
    ShowCost(cost, UICommonMethod::GetResourceUnit(cost));
}

void Price::SetText(const std::string& text, SpritePtr picture) {
    // A cost of 0 keeps the text in the fair colour and hides the icon, which a picture brings
    // back below.
    ShowCost(0, text);
    if (!picture || !icon) return;
    // Forgets the currency, so that the next SetCost loads its icon again.
    ChangeSubType(eSubTypeResource::none);
    (*icon)->sprite = std::move(picture);
    (*icon)->SetActive(true);
}

void Price::ShowCost(const BigInteger& cost, const std::string& text) {
    mCost = cost;
    txt_price->text = text;
    if (icon) (*icon)->SetActive(cost > 0);
    ShowAmount(mOwned);
}

void Price::ShowAmount(const BigInteger& amount) {
    mOwned = amount;
    txt_price->color = IsAffordable() ? fairColor : dearColor;
    obj_dear->SetActive(!IsAffordable());
}

void PriceButton::SetCost(eSubTypeResource currency, const BigInteger& cost) {
    MarkMax(false);
    price->SetCost(currency, cost);
}

void PriceButton::SetPriceText(const std::string& text, SpritePtr picture) {
    MarkMax(false);
    price->SetText(text, std::move(picture));
}

void PriceButton::SetMax() {
    MarkMax(true);
    price->SetText(maxText);
}

// A button that was disabled by its screen for another reason stays disabled.
void PriceButton::MarkMax(bool isMax) {
    // Enables the button only on the way from the maximum to a price.
    if (std::exchange(mIsMax, isMax) || isMax) SetInteractable(!isMax);
}
