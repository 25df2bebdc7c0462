/*
 * Labels a shop product, picks the button's pictures and routes a tap to an advertisement or to
 * the lobby's purchase. SetProduct keeps the product, so that Buy later acts on the one whose
 * label is shown.
 */
#include "game/ui/widgets/BuyButton.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/AdTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

std::string PriceLabel(const tc_shop_billing& product) {
    if (product.IsForMoney()) return "₩" + UICommonMethod::GetThousandCommaText(product.PRICE);
    return LocalizeHelper::GetText(product.IS_FREE ? "무료" : "광고보기");
}

void BuyProduct(const tc_shop_billing& product) {
    // The advertisement always pays the product named in its table row, so it can't be used for another one.
    auto ad = TableMgr::Get<tc_ad_reward>(eAdRewardType::daily_package);
    // A product for an advertisement that the table row doesn't name falls through to the purchase
    // event below.
    if (product.IsForAdvertisement() && ad && ad->VALUE == product.PRODUCT_ID)
        return AppManager::I().RewardAd(eAdRewardType::daily_package, 0);
    GlobalEvent::CallBuyProductEvent(product.PRODUCT_ID, false);
}

void BuyButton::SetProduct(Shared<const tc_shop_billing> product) {
    mProduct = std::move(product);
    SetInteractable(mProduct && !mProduct->IsSoldOut(User().buyLimitInfos));
    SetText(mProduct ? PriceLabel(*mProduct) : "");
    obj_ad->SetActive(mProduct && mProduct->IsForAdvertisement());
    // Without a product the pictures stay as they were; the label, the ad mark and the tap are
    // already reset above.
    if (!mProduct) return;
    // Index into both picture lists: 0 for a gift, 1 for an advertisement, 2 for money. The theme
    // has to fill both lists that far, since at() throws beyond their end.
    size_t kind = mProduct->IsForMoney() ? 2 : mProduct->IsForAdvertisement() ? 1 : 0;
    Host().Get<Image>()->sprite = faces.at(kind);
    pressedSprite = pressedFaces.at(kind);
}

void BuyButton::Buy() {
    if (mProduct) BuyProduct(*mProduct);
}
