// The lists of the shops. Each shows the cards of one category and follows the player's state by itself, so a template
// is all that a page needs. ShopSubPopup lists goods of tc_shop, ShopBillingSubPopup products of tc_shop_billing:
//
//     <ShopSubPopup template="01_Contents/UI/Shop/RES/Bundle/ShopSubPopup" category="clan_shop" soldOutLast="true"/>
//     <ShopBillingSubPopup id="packages" template="01_Contents/UI/Shop/RES/Bundle/ShopBillingSubPopup"/>
//
//     packages->SetCategory(int(eShopCategory::fixed_time_event_package) + event.shop_category);
//
// A list fills its parent, with as many columns as fit. In a row or column, give it `grow`.
#pragma once

#include "game/ui/shop/ShopCards.h"

// Redraws while it is shown. A redraw keeps the scroll position; each showing starts at the top.
class ShopList : public Component {
    COMPONENT(ShopList, category, obj_empty)

public:
    using Needs = RectTransform;
    // For categories that are known only while the game runs, as those of events.
    void SetCategory(int value);

protected:
    void OnShow() override;
    virtual void Refresh() = 0;
    virtual ListView& List() = 0;

    eShopCategory category{};
    // Shown in place of an empty list.
    Ref<Object> obj_empty;
};

// Goods in the order of their table.
class ShopSubPopup : public ShopList {
    COMPONENT(ShopSubPopup, gridAdapter, soldOutLast)

private:
    void Refresh() override;
    ListView& List() override { return *gridAdapter; }

    Ref<ShopSlotGridAdapter> gridAdapter;
    bool soldOutLast = false;
};

// Products by their ORDER, those that are sold out last.
class ShopBillingSubPopup : public ShopList {
    COMPONENT(ShopBillingSubPopup, listAdapter)

protected:
    using Products = std::vector<Shared<const tc_shop_billing>>;
    // The products to show, in their order.
    virtual Products Listed() const;
    // The category's products in table order, without later steps that haven't opened yet.
    Products OfCategory() const;
    static void MoveSoldOutToEnd(Products& products);
    void Refresh() override;

    Ref<PackageSlotGridAdapter> listAdapter;

private:
    ListView& List() override { return *listAdapter; }
};
