// What something costs, and the button that pays it. The price follows what the player owns: it is red for as long as
// that isn't enough.
#pragma once

#include "engine/math/BigInteger.h"
#include "engine/ui/Button.h"
#include "game/ui/widgets/OwnedResource.h"

class Price : public OwnedResource {
    COMPONENT(Price, freeText, fairColor, dearColor, txt_price, obj_dear)

public:
    Price() { subType = eSubTypeResource::none; }

    // A cost of 0 is free.
    void SetCost(eSubTypeResource currency, const BigInteger& cost);
    // Shows a price that isn't a currency of the game: "₩5,500", "광고보기", or copies of the item in `picture`.
    void SetText(const std::string& text, SpritePtr picture = nullptr);
    bool IsAffordable() const { return mOwned >= mCost; }

private:
    void ShowAmount(const BigInteger& amount) override;
    void ShowCost(const BigInteger& cost, const std::string& text);

    std::string freeText;
    Color fairColor, dearColor;
    Ref<Text> txt_price;
    Ref<Object> obj_dear;  // a dark plate, on which red can be read whatever the button's colour
    BigInteger mCost, mOwned;
};

// A button with a price. It stays clickable when the price is too high, so that its screen can say what is missing.
class PriceButton : public Button {
    COMPONENT(PriceButton, maxText, price)

public:
    void SetCost(eSubTypeResource currency, const BigInteger& cost);
    void SetPriceText(const std::string& text, SpritePtr picture = nullptr);
    // Shows that the maximum is reached, in place of the price, and disables the button until it gets a new price.
    void SetMax();
    bool IsAffordable() const { return !mIsMax && price->IsAffordable(); }

private:
    void MarkMax(bool isMax);

    std::string maxText;
    Ref<Price> price;
    bool mIsMax = false;
};
