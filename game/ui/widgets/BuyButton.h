// The one way to buy a product of tc_shop_billing. The button reads "무료", "광고보기" or the price, and does what it
// says. The lobby takes the purchase from there (GlobalEvent::CallBuyProductEvent); the goods come by mail.
//
//     <BuyButton id="btn_buy" width="260"/>        btn_buy->SetProduct(product);
//
// A screen that has to check or send something first names its own `click`, and calls BuyProduct when it is ready.
#pragma once

#include "engine/ui/Button.h"
#include "game/tables/ShopTables.h"

// "무료", "광고보기" or "₩5,500", in the player's language.
std::string PriceLabel(const tc_shop_billing& product);
// Starts the product's advertisement, or else asks the lobby for the product.
void BuyProduct(const tc_shop_billing& product);

class BuyButton : public Button {
    COMPONENT(BuyButton, faces, pressedFaces, obj_ad)
    ACTIONS(BuyButton, Buy)

public:
    // Call it with every redraw. A product that is sold out, or null, disables the button.
    void SetProduct(Shared<const tc_shop_billing> product);
    void Buy();
    // Whether a tap brings the product without money and without an advertisement.
    bool IsFree() const { return interactable && mProduct && mProduct->IS_FREE; }

private:
    // From the theme: the pictures for a gift, for an advertisement and for money.
    std::vector<SpritePtr> faces, pressedFaces;
    Ref<Object> obj_ad;
    Shared<const tc_shop_billing> mProduct;
};
