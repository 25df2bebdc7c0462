/*
 * Fills a shop list when it is shown, when its category changes and when the player's state
 * changes. Refresh gathers the category's rows whose step is open, orders them, switches the empty
 * notice and hands them to the adapter. Product lists take their rows from Listed, which derived
 * pages can replace.
 */
#include "game/ui/shop/ShopSubPopup.h"

#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

static const Records<BuyLimitInfo>& Limits() {
    return User().buyLimitInfos;
}

template <class Row>
static std::vector<Shared<const Row>> RowsOf(eShopCategory category) {
    std::vector<Shared<const Row>> rows;
    for (auto& row : TableMgr::GetAllList<Row>()) {
        if (row->CATEGORY == category && row->IsStepOpen(Limits())) rows.push_back(row);
    }
    return rows;
}

void ShopList::SetCategory(int value) {
    // The exchange returns the old category, so setting the same one again redraws nothing. A
    // hidden list waits for OnShow to fill it.
    if (std::exchange(category, eShopCategory(value)) != eShopCategory(value) && IsActive()) Refresh();
}

void ShopList::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
    List().ScrollToItem(0);
}

void ShopSubPopup::Refresh() {
    auto goods = RowsOf<tc_shop>(category);
    if (soldOutLast) std::ranges::stable_partition(goods, [](auto& row) { return row->CanBuy(Limits()); });
    obj_empty->SetActive(goods.empty());
    gridAdapter->SetItems(std::move(goods));
}

ShopBillingSubPopup::Products ShopBillingSubPopup::OfCategory() const {
    return RowsOf<tc_shop_billing>(category);
}

void ShopBillingSubPopup::MoveSoldOutToEnd(Products& products) {
    // Stable, so both halves keep their order. Any sort has to run before this, or it would mix
    // them again.
    std::ranges::stable_partition(products, [](auto& product) { return !product->IsSoldOut(Limits()); });
}

ShopBillingSubPopup::Products ShopBillingSubPopup::Listed() const {
    auto products = OfCategory();
    std::ranges::stable_sort(products, {}, &tc_shop_billing::ORDER);
    MoveSoldOutToEnd(products);
    return products;
}

void ShopBillingSubPopup::Refresh() {
    auto products = Listed();
    obj_empty->SetActive(products.empty());
    listAdapter->SetItems(std::move(products));
}
