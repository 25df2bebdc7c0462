// The shop's first page: banners of featured products above the subscriptions.
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/ShopCards.h"
#include "game/ui/widgets/Countdown.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

// ---- Banners ----

// The banner of a featured product. A tap opens the product.
class SnapPanel : public Component {
    COMPONENT(SnapPanel, img_banner, txt_package_name, txt_price, obj_sold_out)
    ACTIONS(SnapPanel, OnClickPanel)

public:
    // Hides itself if the tables have no banner with this index, or no product for it.
    void SetSnapPanel(int imageIndex);
    void OnClickPanel();

private:
    Ref<Image> img_banner;
    Ref<Text> txt_package_name, txt_price;
    Ref<Object> obj_sold_out;
    Shared<const tc_shop_billing> mProduct;
};

void SnapPanel::SetSnapPanel(int imageIndex) {
    auto banner = TableMgr::Get<tc_shop_special_banner>(imageIndex);
    mProduct = banner ? TableMgr::Get<tc_shop_billing>(banner->PRODUCT_ID) : nullptr;
    SetActive(mProduct != nullptr);
    if (!mProduct) return;
    img_banner->sprite = LoadPicture("01_Contents/UI/Shop/RES/Resources/Textures/special_banner_", imageIndex);
    txt_package_name->text = mProduct->NAME;
    txt_price->text = PriceLabel(*mProduct);
    obj_sold_out->SetActive(mProduct->IsSoldOut(User().buyLimitInfos));
}

void SnapPanel::OnClickPanel() {
    if (mProduct->IsSoldOut(User().buyLimitInfos)) return;
    auto* popup = AppManager::I().OpenUI("01_Contents/UI/Shop/RES/Bundle/SnapPackageShowPopup");
    if (popup) popup->Call("SetPackagePopup", mProduct->PRODUCT_ID);
}

// Two fixed banners, with one between them that has several pages.
class SpecialShopSubPopup : public Component {
    COMPONENT(SpecialShopSubPopup, LEFT_IMG_IDX, RIGHT_IMG_IDX, panel_left, panel_right, panel_page, obj_paging, dots)
    ACTIONS(SpecialShopSubPopup, TurnPage)

public:
    // Turns by this number of pages, back if it is negative. The first page follows the last.
    void TurnPage(int by);

private:
    void OnShow() override;
    void Refresh();
    static int CountPages();

    int LEFT_IMG_IDX = 100, RIGHT_IMG_IDX = 101;
    Ref<SnapPanel> panel_left, panel_right, panel_page;
    Ref<Object> obj_paging;
    Ref<Repeater> dots;
    int mPage = 0;
};

// Pages are numbered from 0 without gaps.
int SpecialShopSubPopup::CountPages() {
    int count = 0;
    while (TableMgr::Get<tc_shop_special_banner>(count)) ++count;
    return count;
}

void SpecialShopSubPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void SpecialShopSubPopup::TurnPage(int by) {
    int pages = std::max(CountPages(), 1);
    mPage = (mPage + pages + by) % pages;
    Refresh();
}

void SpecialShopSubPopup::Refresh() {
    panel_left->SetSnapPanel(LEFT_IMG_IDX);
    panel_right->SetSnapPanel(RIGHT_IMG_IDX);
    panel_page->SetSnapPanel(mPage);
    std::vector<int> pages;
    for (int page = 0, count = CountPages(); page < count; ++page) pages.push_back(page);
    obj_paging->SetActive(pages.size() > 1);
    dots->Show<CanvasGroup>(pages, [this](CanvasGroup& dot, int page) { dot.alpha = page == mPage ? 1 : 0.35f; });
}

// ---- Subscriptions ----

// A reward of a subscription, which is paid once or every day.
class SubscriptionRewardLine : public Component {
    COMPONENT(SubscriptionRewardLine, rewardSlot, txt_amount)

public:
    // The line is hidden if the type is 0.
    void SetInfo(int type, int subType, int64_t amount) {
        SetActive(type > 0);
        if (type > 0) rewardSlot->SetInfo(Reward{eRewardMainType(type), subType});
        txt_amount->text = UICommonMethod::GetResourceUnit(amount);
    }

private:
    Ref<RewardSlot> rewardSlot;
    Ref<Text> txt_amount;
};

// A subscription with its rewards and its length or, while it is active, the remaining time.
class SubscriptionPackageSlot : public PackageSlot {
    COMPONENT(SubscriptionPackageSlot, obj_active, txt_remain_time, obj_paid, obj_daily, txt_subscription)
    ACTIONS(SubscriptionPackageSlot, OnExpired)

public:
    void OnExpired() { ShowActive(false); }

private:
    // The remaining time takes the place of the length.
    void ShowActive(bool isActive) {
        obj_active->SetActive(isActive);
        if (txt_subscription) (*txt_subscription)->SetActive(!isActive);
    }
    void ShowContents(const tc_shop_billing& product) override;

    Ref<Object> obj_active;
    Ref<Countdown> txt_remain_time;
    std::optional<Ref<SubscriptionRewardLine>> obj_paid, obj_daily;
    std::optional<Ref<Text>> txt_subscription;
};

void SubscriptionPackageSlot::ShowContents(const tc_shop_billing& product) {
    PackageSlot::ShowContents(product);
    auto& subscriptions = User().billingInfo.subscriptionInfos;
    auto held = std::ranges::find(subscriptions, product.PRODUCT_ID, &SubscriptionInfo::product_id);
    int64_t end = held == subscriptions.end() ? 0 : (*held)->expire_date;
    ShowActive(end > TimeManager::I().GetUnixServerTime());
    txt_remain_time->SetEnd(end);

    static const tc_subscription_reward nothing;
    auto row = TableMgr::Get<tc_subscription_reward>(product.PRODUCT_ID);
    auto& terms = row ? *row : nothing;
    if (obj_paid) (*obj_paid)->SetInfo(terms.UI_REWARD_TYPE_1, terms.UI_REWARD_SUB_TYPE_1, terms.UI_REWARD_VALUE_1);
    if (obj_daily) (*obj_daily)->SetInfo(terms.UI_REWARD_TYPE_2, terms.UI_REWARD_SUB_TYPE_2, terms.UI_REWARD_VALUE_2);
    if (txt_subscription)
        (*txt_subscription)->text = row ? LocalizeHelper::Format("유효기간 {0}일", terms.SUBS_DAY) : "";
}

// A subscription offered outside the shop. The template names the product. It updates itself when the player's state
// changes.
class SubscriptionPackageSimpleSlot : public SubscriptionPackageSlot {
    COMPONENT(SubscriptionPackageSimpleSlot, product_id)

private:
    void OnShow() override {
        UserState::Changed.Add(shown, [this] { Refresh(); });
        Refresh();
    }
    void Refresh() { SetInfo(TableMgr::Get<tc_shop_billing>(product_id)); }

    std::string product_id;
};
