// The cards of everything that is for sale: PackageSlot for a product of tc_shop_billing (330 high, 236 wide), ShopSlot
// for goods of tc_shop, which cost a currency (262 high, 188 wide). A tap on a card's button buys. The screen that holds
// a card fills it again with every redraw.
//
//     <PackageSlot id="packageSlot" template="01_Contents/UI/Shop/RES/Bundle/PackageSlot"/>
//     packageSlot->SetInfo(TableMgr::Get<tc_shop_billing>(productId));
//
// A card with another look is another template of the same class, which leaves out the optional parts it has no use for.
#pragma once

#include "game/ui/widgets/BuyButton.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/RewardSlot.h"

struct tc_shop;

// What both kinds of card show: the name, the purchase limit, and the marks of a bargain, a lock and a sold-out card.
class ShopCard : public Component {
    COMPONENT(ShopCard, txt_name, txt_buy_limit, img_notice_band, obj_sale, obj_worth, txt_worth, obj_sold_out,
              obj_lock, txt_lock, obj_pipmark)

public:
    using Needs = RectTransform;
    // Switches the red dot. Filling the card sets it anew.
    void ShowDot(bool isLit);

protected:
    template <class Row>
    void ShowRow(const Row& row);
    // Covers the card with a lock that names the condition. An empty text takes the lock away.
    void ShowLock(const std::string& condition);

private:
    std::optional<Ref<Text>> txt_name, txt_buy_limit, txt_worth, txt_lock;
    std::optional<Ref<Image>> img_notice_band;
    std::optional<Ref<Object>> obj_sale, obj_worth, obj_sold_out, obj_lock, obj_pipmark;
};

class PackageSlot : public ShopCard {
    COMPONENT(PackageSlot, btn_buy, img_main_bg, img_slot, txt_desc, rewards, mostRewards, obj_mileage, txt_mileage)

public:
    // The card hides without a product, and while the step before its product isn't sold out. Its object takes the
    // product's id as its name.
    void SetInfo(const Shared<const tc_shop_billing>& product);

protected:
    // The pictures, the description and the rewards.
    virtual void ShowContents(const tc_shop_billing& product);

private:
    Ref<BuyButton> btn_buy;
    std::optional<Ref<Image>> img_main_bg, img_slot;
    std::optional<Ref<Text>> txt_desc, txt_mileage;
    std::optional<Ref<RewardRow>> rewards;
    int mostRewards = 3;
    std::optional<Ref<Object>> obj_mileage;
};

class ShopSlot : public ShopCard {
    COMPONENT(ShopSlot, rewardSlot, btn_buy)
    ACTIONS(ShopSlot, OnClickShowBuyItemGauge)

public:
    // The card hides without goods, and until the step before them was bought. Its object is named "goods_<SHOP_TID>".
    void SetInfo(const Shared<const tc_shop>& goods);
    // Asks how many, and buys them.
    void OnClickShowBuyItemGauge();

private:
    Ref<RewardSlot> rewardSlot;
    Ref<PriceButton> btn_buy;
    Shared<const tc_shop> mGoods;
};

LIST_ADAPTER(PackageSlotGridAdapter, Shared<const tc_shop_billing>, PackageSlot);
LIST_ADAPTER(ShopSlotGridAdapter, Shared<const tc_shop>, ShopSlot);
