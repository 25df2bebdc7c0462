/*
 * Shows the retention packages the player still lacks as tabs, with the details of the chosen one
 * below them. Opening the popup, choosing a tab, a change of the player's state and the time event
 * lead to Refresh, which reads the list anew, settles the choice and redraws both parts. The
 * choice is held as a product id, so it outlasts each rebuilt list, and the free claim sends that
 * same id.
 */
#include "engine/ui/Toggle.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ShopCalls.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/offers/OpenOffers.h"
#include "game/ui/widgets/BuyButton.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// A duration such as "1일 5분 9초 ". Days, hours and minutes are left out if they are 0.
static std::string WaitText(int64_t seconds) {
    // Each unit shows what the larger ones leave over: 90065 seconds are 1 day, 25 % 24 = 1 hour,
    // 1501 % 60 = 1 minute and 5 seconds.
    std::string text;
    for (auto [form, value] :
         {std::pair("{0}일", seconds / 86400), {"{0}시간", seconds / 3600 % 24}, {"{0}분", seconds / 60 % 60}}) {
        if (value > 0) text += LocalizeHelper::Format(form, value) + " ";
    }
    // Seconds are added even if they are 0, so the text is never empty. An hour gives "1시간 0초 ".
    return text + LocalizeHelper::Format("{0}초", seconds % 60) + " ";
}

// The tab of a package, numbered by the position in the table.
class RetentionPackageCategory : public Toggle {
    COMPONENT(RetentionPackageCategory, txt_number, obj_pipmark)

public:
    void SetInfo(const Shared<const tc_retention_package>& package, bool isChosen) {
        // Searches the whole table instead of the packages that are left, so a tab keeps its
        // number when others go: the third row stays 3 after the first is bought.
        int index = FindIndex(TableMgr::GetAllList<tc_retention_package>(), [&](auto& row) { return row == package; });
        Host().name = "tab_" + package->PRODUCT_ID;
        argument = package->PRODUCT_ID;
        txt_number->text = std::to_string(index + 1);
        obj_pipmark->SetActive(OpenOffers::IsFree(*package));
        SetOn(isChosen, true);
    }

private:
    Ref<Text> txt_number;
    Ref<Object> obj_pipmark;
};

// Packages that can be bought at once or taken for free after a waiting time. The popup closes when the player has all
// of them.
class RetentionPackagePopup : public UIBase {
    COMPONENT(RetentionPackagePopup, tsf_content, txt_name, txt_remain_time, rewardSlots, btn_buy, obj_active_free)
    ACTIONS(RetentionPackagePopup, OnClickRetentionPackageCategory, OnClickBuyFree)

public:
    void OnClickRetentionPackageCategory(const std::string& productId) {
        mProductId = productId;
        Refresh();
    }
    void OnClickBuyFree() { Network::SendRetentionPackageReward(mProductId); }

private:
    void OnShow() override;
    void Refresh();
    void ShowPackage(const tc_retention_package& package);

    Ref<Repeater> tsf_content;
    Ref<Text> txt_name, txt_remain_time;
    Ref<RewardRow> rewardSlots;
    Ref<BuyButton> btn_buy;
    Ref<Object> obj_active_free;
    std::string mProductId;
};

void RetentionPackagePopup::OnShow() {
    UIBase::OnShow();
    // Each opening starts with the first package that is left, not with the one chosen last time.
    mProductId.clear();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // The waiting time is plain text, not a Countdown, so it only moves on when Refresh runs. This
    // also reveals a package that becomes free while the player's state stays the same.
    TimeManager::RefreshTimeEvent.Add(shown, [this](DateTime) { Refresh(); });
    Refresh();
}

void RetentionPackagePopup::Refresh() {
    auto packages = OpenOffers::RetentionPackages();
    // Must come before the fallback below, which needs at least one package.
    if (packages.empty()) return CloseUI();
    auto chosen = Find(packages, [&](auto& package) { return package->PRODUCT_ID == mProductId; });
    if (!chosen) chosen = packages.front();
    // If the chosen package has left the list, for example after its purchase, the first one takes
    // its place. Its id is stored so that a free claim is for the package on display.
    mProductId = chosen->PRODUCT_ID;
    tsf_content->Show<RetentionPackageCategory>(
        packages, [&](RetentionPackageCategory& tab, auto& package) { tab.SetInfo(package, package == chosen); });
    ShowPackage(*chosen);
}

void RetentionPackagePopup::ShowPackage(const tc_retention_package& package) {
    auto product = TableMgr::Get<tc_shop_billing>(package.PRODUCT_ID);
    // Without a product row, the name and the rewards are left blank instead of keeping those of
    // the previous tab.
    txt_name->text = product ? product->NAME : "";
    rewardSlots->SetItems(product ? product->Rewards() : std::vector<RewardInfo>());
    btn_buy->SetProduct(product);

    // With a free time of 5000 and a clock of 4400, 600 seconds remain, shown as "10분 0초 ". At 0
    // or below it is free, the same limit that IsFree uses for the tab's badge.
    int64_t wait = package.FreeTime(User().billingInfo) - TimeManager::I().GetUnixServerTime();
    obj_active_free->SetActive(wait <= 0);
    txt_remain_time->text =
        wait <= 0 ? LocalizeHelper::GetText("지금 무료로 획득 가능!")
                  : LocalizeHelper::Format("<color=yellow>{0}</color> 후에 무료로 획득 가능", WaitText(wait));
}
