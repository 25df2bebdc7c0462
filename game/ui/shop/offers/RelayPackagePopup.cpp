#include "engine/animate/Animator.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/net/RewardsAtEnd.h"
#include "game/net/ShopCalls.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/BuyButton.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// The card of one step. It isn't a PackageSlot, since free steps have no product.
class RelayPackageSlot : public Component {
    COMPONENT(RelayPackageSlot, text_step, text_name, slots, btn_free, btn_buy, obj_lock)
    ACTIONS(RelayPackageSlot, OnClickFree)

public:
    using Needs = RectTransform;

    // Hides itself if `row` is null.
    void SetInfo(const Shared<const tc_relay_package>& row, bool isLocked);
    void OnClickFree();

private:
    Ref<Text> text_step, text_name;
    Ref<RewardRow> slots;
    Ref<Button> btn_free;
    Ref<BuyButton> btn_buy;
    Ref<Object> obj_lock;
    Shared<const tc_relay_package> tc;
};

void RelayPackageSlot::SetInfo(const Shared<const tc_relay_package>& row, bool isLocked) {
    tc = row;
    SetActive(tc != nullptr);
    if (!tc) return;
    text_step->text = std::to_string(tc->STEP + 1);
    text_name->text = tc->NAME;
    slots->SetItems(tc->Rewards());
    obj_lock->SetActive(isLocked);
    btn_free->SetActive(tc->FREE > 0);
    btn_free->SetInteractable(!isLocked);
    btn_buy->SetActive(tc->FREE <= 0);
    btn_buy->SetProduct(TableMgr::Get<tc_shop_billing>(tc->PRODUCT_ID));
    if (isLocked) btn_buy->SetInteractable(false);
}

// A series of packages for the week: the step that can be taken now, and the next ones, which are locked. When a step
// is taken, its card flies away, the others move up, and the rewards are shown; the popup stays open until then. It closes
// when the offer ends.
class RelayPackagePopup : public UIBase {
    COMPONENT(RelayPackagePopup, slots, progress, txt_remain_time, obj_goal, obj_finished, obj_effect, animator)

public:
    void Take(const tc_relay_package& package);
    void CloseUI() override {
        if (isPossibleBackBtnEvent) UIBase::CloseUI();
    }

private:
    void OnShow() override;
    void SetInfo();
    Task<> AwaitStep(Network::SentCall call);
    void OnBuyResult(Shared<RewardResult> rewards);
    Task<> PlayBuy(Shared<RewardResult> rewards);

    std::vector<Ref<RelayPackageSlot>> slots;
    Ref<ProgressBar> progress;
    Ref<Countdown> txt_remain_time;
    Ref<Object> obj_goal, obj_finished;
    // Active during the animation. It also blocks taps on the cards.
    Ref<Object> obj_effect;
    Ref<Animator> animator;
};

void RelayPackagePopup::OnShow() {
    UIBase::OnShow();
    isPossibleBackBtnEvent = true;
    obj_effect->SetActive(false);
    UserState::Changed.Add(shown, [this] { SetInfo(); });
    NetLinks::PlayRelayPackageAni.Add(shown, [this](auto rewards) { OnBuyResult(rewards); });
    SetInfo();
}

void RelayPackagePopup::SetInfo() {
    // The cards must not change during the animation.
    if (obj_effect->IsActive()) return;
    auto& relay = User().relayPackageInfo;
    if (TimeManager::I().GetUnixServerTime() >= relay.buy_end_date) return CloseUI();
    int step = relay.step, steps = int(relay.packages.size());
    for (auto& slot : slots) {
        bool isStep = step >= 0 && step < steps;
        slot->SetInfo(isStep ? TableMgr::Get<tc_relay_package>(step, relay.packages[size_t(step)]) : nullptr,
                      step != relay.step);
        ++step;
    }
    progress->SetValue(relay.step, steps);
    obj_goal->SetActive(relay.step < steps && relay.step + std::ssize(slots) > steps);
    obj_finished->SetActive(relay.step >= steps);
    txt_remain_time->SetEnd(relay.buy_end_date);
}

void RelayPackageSlot::OnClickFree() {
    Host().GetAbove<RelayPackagePopup>()->Take(*tc);
}

void RelayPackagePopup::Take(const tc_relay_package& package) {
    if (isPossibleBackBtnEvent) shown.Run(AwaitStep(Network::SendBuyRelayPackage(package.STEP, package.INDEX)));
}

Task<> RelayPackagePopup::AwaitStep(Network::SentCall call) {
    isPossibleBackBtnEvent = false;
    co_await Until([call] { return call.IsOver(); });
    if (!call) isPossibleBackBtnEvent = true;
}

void RelayPackagePopup::OnBuyResult(Shared<RewardResult> rewards) {
    AppManager::I().CloseGlobalMsg();
    shown.Run(PlayBuy(std::move(rewards)));
}

Task<> RelayPackagePopup::PlayBuy(Shared<RewardResult> rewards) {
    RewardsAtEnd atEnd(rewards);
    obj_effect->SetActive(true);
    animator->Play("BUY");
    while (animator->StateName() == "BUY" && animator->Progress() < 1) co_await NextFrame();
    animator->Play("IDLE");
    obj_effect->SetActive(false);
    isPossibleBackBtnEvent = true;
    SetInfo();
}
