// The shop, and its pages that do more than list the products of a category.
#include "game/battle/scene/StageInfoExtension.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/ShopCalls.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/ShopSubPopup.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/ui/widgets/TabbedScreen.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/BillingExtension.h"

// Other screens open the shop's tabs by their numbers, so their order in the template must not change.
class ShopPopup : public TabbedScreen {
    COMPONENT(ShopPopup)
};

// ---- Recommended packages ----

// First the package that helps with the current stage, then those recommended by the server.
class RecommendShopPopup : public ShopBillingSubPopup {
    COMPONENT(RecommendShopPopup)

private:
    Products Listed() const override {
        auto ids = User().recommend_package;
        ids.insert(ids.begin(), StageInfoExtension::GetRecommendStagePackage());
        Products products;
        for (auto& id : ids) {
            auto product = TableMgr::Get<tc_shop_billing>(id);
            if (BillingExtension::CheckStepPackage(product) && !std::ranges::count(products, product))
                products.push_back(product);
        }
        return products;
    }
};

// ---- Weekly and monthly packages ----

// Each new month lights a badge for this page. Showing the page clears it, even if the month begins meanwhile.
class WeeklyShopSubPopup : public ShopBillingSubPopup {
    COMPONENT(WeeklyShopSubPopup)

private:
    void OnShow() override {
        ShopBillingSubPopup::OnShow();
        GlobalEvent::MidnightRefreshCallback.Add(shown, ReportSeen);
        ReportSeen();
    }
    static void ReportSeen() {
        // The reply doesn't contain this date.
        User().monthlyPackageCategoryOpenDate = TimeManager::I().GetUnixServerTime();
        UserState::MarkChanged();
        Network::SendUpdateMonthlyPackageOpenDate();
    }
};

// ---- Stage packages ----

// The packages for cleared stages and the next one. Packages that the player sees for the first time are reported to
// the server, and keep a badge until the page is closed.
class StageShopBillingSubPopup : public ShopBillingSubPopup {
    COMPONENT(StageShopBillingSubPopup)

private:
    void OnCreate() override;
    void OnHide() override { mNewProducts.clear(); }
    void Refresh() override;
    Products Listed() const override;
    void ReportReachedPackages();

    std::vector<std::string> mNewProducts;
};

void StageShopBillingSubPopup::OnCreate() {
    listAdapter->onFill = [this](PackageSlot& card, auto& product, int) {
        if (product->IsForMoney()) card.ShowDot(std::ranges::count(mNewProducts, product->PRODUCT_ID) > 0);
    };
}

void StageShopBillingSubPopup::Refresh() {
    ReportReachedPackages();
    ShopBillingSubPopup::Refresh();
}

ShopBillingSubPopup::Products StageShopBillingSubPopup::Listed() const {
    auto products = OfCategory();
    auto next = std::ranges::find_if(
        products, [](auto& product) { return product->NEED_STAGE_ID > User().userStageInfo.clear_stage_id; });
    if (next != products.end()) products.erase(next + 1, products.end());
    std::ranges::stable_sort(products, {}, &tc_shop_billing::NEED_STAGE_ID);
    MoveSoldOutToEnd(products);
    return products;
}

void StageShopBillingSubPopup::ReportReachedPackages() {
    std::vector<std::string> unseen;
    for (auto& product : TableMgr::GetAllList<tc_shop_billing>()) {
        if (product->NEED_STAGE_ID < 1 || product->IsStageLocked(User().userStageInfo.clear_stage_id)) continue;
        if (std::ranges::count(User().pipmarkProductIds, product->PRODUCT_ID)) continue;
        unseen.push_back(product->PRODUCT_ID);
    }
    if (unseen.empty()) return;
    mNewProducts.insert(mNewProducts.end(), unseen.begin(), unseen.end());
    User().pipmarkProductIds.insert(User().pipmarkProductIds.end(), unseen.begin(), unseen.end());
    UserState::MarkChanged();
    Network::SendPackagePipmark(std::move(unseen));
}

// ---- Diamonds ----

// Leaves out products that are sold out.
class DiaShopSubPopup : public ShopBillingSubPopup {
    COMPONENT(DiaShopSubPopup)

private:
    Products Listed() const override {
        auto products = OfCategory();
        std::erase_if(products, [](auto& product) { return product->IsSoldOut(User().buyLimitInfos); });
        return products;
    }
};

// ---- Purchase days ----

// The reward for a number of days with a purchase.
class PaymentEventSlot : public Component {
    COMPONENT(PaymentEventSlot, txt_day, rewardSlot, obj_active, obj_complete, obj_lock)
    ACTIONS(PaymentEventSlot, OnClickPaymentReward)

public:
    void SetInfo(const Shared<const tc_payment_event>& day);
    void OnClickPaymentReward() { Network::SendPaymentEventReward(mStep); }

private:
    Ref<Text> txt_day;
    Ref<StepRewardSlot> rewardSlot;
    Ref<Object> obj_active, obj_complete, obj_lock;
    int mStep = 0;
};

LIST_ADAPTER(PaymentEventGridAdapter, Shared<const tc_payment_event>, PaymentEventSlot);

void PaymentEventSlot::SetInfo(const Shared<const tc_payment_event>& day) {
    auto& billing = User().billingInfo;
    mStep = day->STEP;
    Host().name = fmt::format("day_{}", mStep);
    txt_day->text = LocalizeHelper::Format("{0}일차", mStep);
    auto state = StepStateOf(day->IsReady(billing), mStep <= billing.payment_event_reward_step);
    auto rewards = RewardsToShow(day->Rewards());
    rewardSlot->SetStep(rewards.empty() ? Reward{} : rewards.front(), state,
                        {this, &PaymentEventSlot::OnClickPaymentReward});
    obj_active->SetActive(state == StepState::Claimable);
    obj_lock->SetActive(state == StepState::Ahead);
    obj_complete->SetActive(state == StepState::Claimed);
}

// Shows on how many days the player has bought something, and the rewards for them, which are claimed in order.
class PaymentEventManager : public Component {
    COMPONENT(PaymentEventManager, txt_payment_day, slots)

private:
    void OnShow() override {
        UserState::Changed.Add(shown, [this] { Refresh(); });
        Refresh();
    }
    void Refresh() {
        auto days = TableMgr::GetAllList<tc_payment_event>();
        txt_payment_day->text = std::to_string(std::min(User().billingInfo.daily_payment_count, int(days.size())));
        slots->SetItems({days.begin(), days.end()});
    }

    Ref<Text> txt_payment_day;
    Ref<PaymentEventGridAdapter> slots;
};
