#include "game/core/ui/UIBase.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/offers/OpenOffers.h"
#include "game/ui/widgets/BuyButton.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RollingNumber.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// The piggy bank. Cleared stages fill it with diamonds, and it can be bought when it is full. The popup closes after
// the purchase or when the offer ends.
class HiddenPackagePopup : public UIBase {
    COMPONENT(HiddenPackagePopup, img_icon, icons, txt_dia_before, txt_dia_after, txt_worth, obj_worth, txt_remain_time,
              slider, btn_buy, obj_deactive, obj_filling, obj_full, deactive_msg)
    ACTIONS(HiddenPackagePopup, OnClickBuy)

public:
    void OnClickBuy() { obj_deactive->IsActive() ? Refuse(LocalizeHelper::GetText(deactive_msg)) : btn_buy->Buy(); }

private:
    void OnShow() override;
    Task<> CountUp();
    void SetHiddenPackagePopup();

    Ref<Image> img_icon;
    // One for each level.
    std::vector<SpritePtr> icons;
    Ref<RollingNumber> txt_dia_before, txt_dia_after;
    Ref<Text> txt_worth;
    Ref<Countdown> txt_remain_time;
    Ref<ProgressBar> slider;
    Ref<BuyButton> btn_buy;
    Ref<Object> obj_worth, obj_deactive, obj_filling, obj_full;
    std::string deactive_msg = "스테이지에 도전하여 보석을 모으세요!";

    // False for a moment after opening, while the number and the gauge show 0.
    bool init = false;
};

void HiddenPackagePopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { SetHiddenPackagePopup(); });
    shown.Run(CountUp());
}

// What was collected starts from 0, because numbers and gauges animate only from a value that they have already shown.
Task<> HiddenPackagePopup::CountUp() {
    init = false;
    SetHiddenPackagePopup();
    co_await Delay(100);
    init = true;
    SetHiddenPackagePopup();
}

void HiddenPackagePopup::SetHiddenPackagePopup() {
    auto level = OpenOffers::PiggyBank();
    if (!level) return CloseUI();
    auto& bank = User().billingInfo.hiddenBMInfo;
    auto product = TableMgr::Get<tc_shop_billing>(bank.product_id);
    bool isFull = level->IsFull(bank);
    int64_t full = product->REWARD_VALUE.empty() ? 0 : product->REWARD_VALUE.front();
    int64_t collected = std::min(full / std::max(level->NEED_COUNT, 1) * bank.condition_count, full);

    txt_dia_before->SetValue(init ? collected : 0);
    txt_dia_after->SetValue(full);
    slider->SetValue(init ? std::min(bank.condition_count, level->NEED_COUNT) : 0, level->NEED_COUNT);
    img_icon->sprite = icons.at(OpenOffers::IconIndex(*level, icons.size()));
    obj_worth->SetActive(product->WORTH > 0);
    txt_worth->text = LocalizeHelper::Format("{0}%<br>가치", product->WORTH);
    txt_remain_time->SetEnd(bank.end_date);
    btn_buy->SetProduct(product);
    obj_deactive->SetActive(!isFull);
    obj_filling->SetActive(!isFull);
    obj_full->SetActive(isFull);
}
