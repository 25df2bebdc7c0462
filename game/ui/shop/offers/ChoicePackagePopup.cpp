/*
 * Lets the player pick rewards for a package and then buy it. The state is the current tab and the
 * list of chosen indexes; clicks change these and call Refresh, which redraws the whole popup from
 * them and from the player's data. OnClickBuy turns the indexes into rewards, sends them and
 * starts the purchase from the reply's callback.
 */
#include "engine/ui/Toggle.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ShopCalls.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/offers/OpenOffers.h"
#include "game/ui/widgets/BuyButton.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// One reward that can be chosen.
class ChoicePackageSlot : public Component {
    COMPONENT(ChoicePackageSlot, slot)
    ACTIONS(ChoicePackageSlot, OnClick, ShowRewardInfo)

public:
    using Needs = RectTransform;

    // Shows only the first reward of the row, which is also the one that OnClickBuy sends. The
    // index is the row's position in the package's choice list.
    void SetChoicePackageSlot(int index, const tc_choice_package_reward& row, bool isChosen) {
        idx = index;
        Host().name = fmt::format("choice_{}", index);
        OwnedItem item{Reward::Of(row.Rewards().front())};
        ItemLook look = item.Look();
        look.isChosen = look.isWorn = isChosen;
        slot->SetInfo(item, look);
    }
    // The popup's action is found by its name, so this text must match the method listed in its
    // ACTIONS.
    void OnClick() { Host().CallAbove("OnClickChoiceSlot", std::to_string(idx)); }
    void ShowRewardInfo() { slot->OnClickSlot(); }

private:
    Ref<RewardSlot> slot;
    int idx = 0;
};

// The weekly packages for which the player chooses some of the rewards, one package on each tab. The choice is sent to
// the server before the purchase. The popup closes when the offer ends.
class ChoicePackagePopup : public UIBase {
    COMPONENT(ChoicePackagePopup, toggles, txt_desc, txt_chosen, txt_remain_time, tsf_rewards, tsf_choices, btn_buy,
              obj_deactive, obj_soldout)
    ACTIONS(ChoicePackagePopup, OnChangeCategory, OnClickChoiceSlot, OnClickBuy)

public:
    void OnChangeCategory(int index);
    void OnClickChoiceSlot(int idx);
    void OnClickBuy();

private:
    void OnShow() override;
    void Refresh();
    void ShowTabs();
    void ShowChoices();
    // Throws if there are no packages, so Refresh checks for an empty list before it calls this.
    const tc_choice_package& Package() const { return *tcs.at(size_t(cur_category)); }
    bool IsChoiceComplete() const { return std::ssize(choosenIdx) >= Package().CHOICE_COUNT; }

    Ref<Repeater> toggles, tsf_choices;
    Ref<Text> txt_desc, txt_chosen;
    Ref<Countdown> txt_remain_time;
    Ref<RewardRow> tsf_rewards;
    Ref<BuyButton> btn_buy;
    Ref<Object> obj_deactive, obj_soldout;

    std::vector<Shared<const tc_choice_package>> tcs;
    int cur_category = 0;
    // In the order in which they were chosen.
    std::vector<int> choosenIdx;
};

void ChoicePackagePopup::OnShow() {
    UIBase::OnShow();
    auto rows = TableMgr::GetAllList<tc_choice_package>();
    tcs.assign(rows.begin(), rows.end());
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Opens the first package that is not yet bought, or the first tab if all of them are.
    OnChangeCategory(std::max(FindIndex(tcs, [](auto& row) { return !OpenOffers::IsBought(*row); }), 0));
}

void ChoicePackagePopup::OnChangeCategory(int index) {
    cur_category = index;
    // The indexes belong to the choice list of one package and would point at other rewards in the
    // next.
    choosenIdx.clear();
    Refresh();
}

void ChoicePackagePopup::Refresh() {
    int64_t unixEndDate = User().billingInfo.choicePackageInfo.buy_end_date;
    auto product = tcs.empty() ? nullptr : TableMgr::Get<tc_shop_billing>(Package().PRODUCT_ID);
    // Closes the popup when there is no package, when its product is not in the table, or from the
    // very second the offer ends. The rest of the method relies on a valid product.
    if (!product || TimeManager::I().GetUnixServerTime() >= unixEndDate) return CloseUI();

    bool isSoldOut = OpenOffers::IsBought(Package());
    // Cleared before ShowChoices, so that a bought package shows no marked slots and a count of 0.
    if (isSoldOut) choosenIdx.clear();
    ShowTabs();
    ShowChoices();
    txt_remain_time->SetEnd(unixEndDate);
    tsf_rewards->SetItems(product->Rewards());
    btn_buy->SetProduct(product);
    // Comes after SetProduct, so that nothing done there can enable the button of a bought
    // package.
    if (isSoldOut) btn_buy->SetInteractable(false);
    // At most one of the two covers shows: one while choices are still missing, the other once the
    // package is bought.
    obj_deactive->SetActive(!isSoldOut && !IsChoiceComplete());
    obj_soldout->SetActive(isSoldOut);
}

void ChoicePackagePopup::ShowTabs() {
    int index = 0;
    toggles->Show<Toggle>(tcs, [&](Toggle& tab, auto& row) {
        tab.Host().name = "tab_" + row->PRODUCT_ID;
        tab.Host().GetBelow<Text>()->text = LocalizeHelper::Format("패키지 {0}", index + 1);
        tab.argument = std::to_string(index);
        // The index is raised only here, after its last use for this tab. The second tab reads
        // "패키지 2" but passes the argument 1.
        tab.SetOn(index++ == cur_category, true);
    });
}

void ChoicePackagePopup::ShowChoices() {
    txt_desc->text = LocalizeHelper::Format("{0}개의 상품을 선택하세요!", Package().CHOICE_COUNT);
    txt_chosen->text = fmt::format("{} / {}", choosenIdx.size(), Package().CHOICE_COUNT);
    int index = 0;
    tsf_choices->Show<ChoicePackageSlot>(
        TableMgr::GetList<tc_choice_package_reward>(Package().REWARD_GROUP_ID), [&](auto& slot, auto& row) {
            // Counts the rows in table order, so that an index stands for the same row here and in
            // OnClickBuy, which reads the same list.
            slot.SetChoicePackageSlot(index, *row, std::ranges::count(choosenIdx, index) > 0);
            ++index;
        });
}

void ChoicePackagePopup::OnClickChoiceSlot(int idx) {
    // A click on a chosen reward removes it, and erase returns 0 only if it was not chosen. With a
    // CHOICE_COUNT of 2 and choices {0, 3}, a click on 3 leaves {0}, while a click on 5 is refused
    // until one is removed.
    if (std::erase(choosenIdx, idx) == 0) {
        if (IsChoiceComplete()) return Refuse(LocalizeHelper::GetText("선택 가능한 최대갯수를 초과하였습니다."));
        choosenIdx.push_back(idx);
    }
    Refresh();
}

void ChoicePackagePopup::OnClickBuy() {
    if (!IsChoiceComplete()) return Refuse(LocalizeHelper::GetText("상품을 선택하세요!"));
    // Ignores further clicks while a purchase of this product is under way.
    if (Network::IsBuying(Package().PRODUCT_ID)) return;
    const auto& choices = TableMgr::GetList<tc_choice_package_reward>(Package().REWARD_GROUP_ID);
    Records<RewardInfo> rewards;
    // The rewards go out in the order in which they were chosen.
    for (int idx : choosenIdx) rewards.push_back(std::make_shared<RewardInfo>(choices[size_t(idx)]->Rewards().front()));
    // This copies the product, because the player may switch to another tab before the reply arrives.
    auto product = TableMgr::Get<tc_shop_billing>(Package().PRODUCT_ID);
    Network::SendChooseChoicePackageReward(std::move(rewards)).Then({this, [product] { BuyProduct(*product); }});
}
