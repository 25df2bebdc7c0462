/*
 * Fills the two kinds of shop cards, PackageSlot for billing products and ShopSlot for goods that
 * cost a resource. Both first decide whether the card is listed at all, then use the shared
 * ShopCard methods for the name, limit, lock and dot, and add their own contents and button. Many
 * parts are optional and are tested before use, so a card layout may leave them out. Purchase
 * counts come from the user data, so a card has to be filled again after they change.
 */
#include "game/ui/shop/ShopCards.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/ShopCalls.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/QuantityPopup.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/BillingExtension.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// ---- What both cards show ----

static std::string LimitText(eBuyLimitType period, int bought, int limit) {
    // A period other than day, week or month gets the plain label without a period. Two of five
    // purchases appear as a yellow 2/5.
    const char* label = period == eBuyLimitType::day     ? "일일 구매 제한"
                        : period == eBuyLimitType::week  ? "주간 구매 제한"
                        : period == eBuyLimitType::month ? "월간 구매 제한"
                                                         : "구매 제한";
    return fmt::format("{} <color=yellow>{}/{}</color>", LocalizeHelper::GetText(label), bought, limit);
}

template <class Row>
void ShopCard::ShowRow(const Row& row) {
    int bought = row.Bought(User().buyLimitInfos);
    bool isLimited = row.BUY_LIMIT > 0;
    if (txt_name) (*txt_name)->text = row.NAME;
    if (txt_buy_limit)
        (*txt_buy_limit)->text = isLimited ? LimitText(eBuyLimitType(row.BUY_LIMIT_TYPE), bought, row.BUY_LIMIT) : "";
    // A BUY_LIMIT of 0 means unlimited, so such a row is never sold out, however often it was
    // bought.
    if (obj_sold_out) (*obj_sold_out)->SetActive(isLimited && bought >= row.BUY_LIMIT);
    if (obj_sale) (*obj_sale)->SetActive(row.SALE > 0);
    if (obj_worth) (*obj_worth)->SetActive(row.WORTH > 0);
    if (txt_worth) (*txt_worth)->text = LocalizeHelper::Format("{0}%<br>가치", row.WORTH);
    if (!img_notice_band) return;
    (*img_notice_band)->SetActive(row.NOTICE_BAND > 0);
    // The picture is loaded only for a positive number, because the number is part of its path.
    if (row.NOTICE_BAND > 0)
        (*img_notice_band)->sprite =
            LoadPicture("01_Contents/UI/Shop/RES/Bundle/Textures/shop_notice_band_", row.NOTICE_BAND);
}

void ShopCard::ShowLock(const std::string& condition) {
    if (obj_lock) (*obj_lock)->SetActive(!condition.empty());
    if (txt_lock) (*txt_lock)->text = condition;
}

void ShopCard::ShowDot(bool isLit) {
    if (obj_pipmark) (*obj_pipmark)->SetActive(isLit);
}

// ---- Products ----

static std::string StageCondition(int stageId) {
    auto stage = TableMgr::Get<tc_stage>(stageId);
    return stage ? LocalizeHelper::Format("{0}-{1}스테이지 도달시 해금", stage->CHAPTER_ID, stage->STAGE_ID) : "";
}

void PackageSlot::SetInfo(const Shared<const tc_shop_billing>& product) {
    bool isListed = BillingExtension::CheckStepPackage(product);
    SetActive(isListed);
    // A hidden card keeps its old contents; they are replaced when it is listed again.
    if (!isListed) return;

    Host().name = product->PRODUCT_ID;
    ShowRow(*product);
    ShowContents(*product);
    btn_buy->SetProduct(product);

    bool isLocked = product->IsStageLocked(User().userStageInfo.clear_stage_id);
    ShowLock(isLocked ? StageCondition(product->NEED_STAGE_ID) : "");
    // The dot points to something that can be had now without real money: the stage is reached and
    // the limit isn't used up.
    ShowDot(!product->IsForMoney() && !isLocked && !product->IsSoldOut(User().buyLimitInfos));
}

void PackageSlot::ShowContents(const tc_shop_billing& product) {
    if (txt_desc) (*txt_desc)->text = product.DESC;
    if (img_main_bg)
        (*img_main_bg)->sprite = LoadPicture("01_Contents/UI/Shop/RES/Bundle/Textures/bg_package_", product.BG_IMG);
    if (img_slot) (*img_slot)->sprite = LoadIcon("Shop/icon_dia_", product.SLOT_IMG);
    if (obj_mileage) (*obj_mileage)->SetActive(product.Mileage() > 0);
    if (txt_mileage) (*txt_mileage)->text = UICommonMethod::GetThousandCommaText(product.Mileage());
    if (!rewards) return;
    auto shownRewards = RewardsToShow(product.Rewards());
    // Only shortens the list. Resizing without the test would fill a short list with empty
    // rewards.
    if (std::ssize(shownRewards) > mostRewards) shownRewards.resize(size_t(mostRewards));
    (*rewards)->SetItems(shownRewards);
}

// ---- Goods ----

static Reward FirstReward(const tc_shop& goods) {
    auto rewards = goods.Rewards();
    return rewards.empty() ? Reward{} : Reward::Of(rewards.front());
}

// The rest of the purchase limit, even if the player can't pay for that many. Without a limit, the number that the
// player can pay for.
static int64_t MostToBuy(const tc_shop& goods) {
    constexpr int mostAtOnce = 100'000;
    // The limit takes precedence over the price: with a limit of 10 and 4 bought, the result is 6
    // even if the player can pay for just 2.
    if (goods.BUY_LIMIT > 0) return goods.BUY_LIMIT - goods.Bought(User().buyLimitInfos);
    // Goods without a price would lead to a division by zero below, so they get the fixed maximum.
    if (goods.COST_RESOURCE_VALUE <= 0) return mostAtOnce;
    BigInteger payable = ResourceInfoExtension::GetAmount(goods.COST_RESOURCE_TYPE) / goods.Cost(1);
    // With 1100 of the resource and a unit cost of 250, the result is 4. The cap is applied before
    // the conversion, so a huge balance still fits into 64 bits.
    return std::min(payable, BigInteger(mostAtOnce)).ToInt64();
}

void ShopSlot::SetInfo(const Shared<const tc_shop>& goods) {
    auto& limits = User().buyLimitInfos;
    mGoods = goods;
    // The null test comes first, so a card without goods simply hides.
    bool isListed = goods && goods->IsStepOpen(limits);
    SetActive(isListed);
    if (!isListed) return;

    Host().name = fmt::format("goods_{}", goods->SHOP_TID);
    ShowRow(*goods);
    rewardSlot->SetInfo(FirstReward(*goods));
    bool isOpen = ContentsManager::CheckContentsOpen(goods->CONTENT_TYPE);
    bool isOnSale = isOpen && goods->CanBuy(limits);
    ShowLock(isOpen ? "" : ContentsManager::ShowContentsLockMsg(goods->CONTENT_TYPE));
    btn_buy->SetCost(goods->COST_RESOURCE_TYPE, goods->Cost(1));
    btn_buy->SetInteractable(isOnSale);
    // Goods outside ad_shop get no dot. Inside it, the player must also hold enough to pay for
    // one.
    ShowDot(goods->CATEGORY == eShopCategory::ad_shop && isOnSale &&
            ResourceInfoExtension::GetAmount(goods->COST_RESOURCE_TYPE) >= goods->Cost(1));
}

// The functions passed along hold their own copies of the row or its tid, so they don't depend on
// what mGoods becomes later. The maximum is worked out when the popup calls for it, from the
// balance and purchases of that moment.
void ShopSlot::OnClickShowBuyItemGauge() {
    QuantityPopup::Ask({.title = mGoods->NAME,
                        .item = FirstReward(*mGoods),
                        .most = [goods = mGoods] { return MostToBuy(*goods); },
                        .currency = mGoods->COST_RESOURCE_TYPE,
                        .unitCost = mGoods->Cost(1),
                        .buttonText = "구매",
                        .confirm = [tid = mGoods->SHOP_TID](int count) { Network::SendBuyItem(tid, count); }});
}
