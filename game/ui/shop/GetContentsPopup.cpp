#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/tables/ItemSources.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/ShopCards.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/RewardPopups.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/util/Extensions.h"

// A content where the item can be earned, with a button that leads there or the condition that opens it.
class GetContentsSlot : public Component {
    COMPONENT(GetContentsSlot, txt_contentsName, img_lock, txt_lock, obj_move)
    ACTIONS(GetContentsSlot, OnClickLinkContents)

public:
    void SetInfo(const Shared<const tc_unlock>& row);
    void OnClickLinkContents();

private:
    Ref<Text> txt_contentsName, txt_lock;
    Ref<Object> img_lock, obj_move;
    eLimitContentsType contentsType{};
};

LIST_ADAPTER(GetContentsSlotListAdapter, Shared<const tc_unlock>, GetContentsSlot);

void GetContentsSlot::SetInfo(const Shared<const tc_unlock>& row) {
    contentsType = row->CONTENTS_TYPE;
    Host().name = fmt::format("source_{}", NameOf(contentsType));
    bool isOpen = ContentsManager::CheckContentsOpen(contentsType);
    txt_contentsName->text = row->NAME;
    img_lock->SetActive(!isOpen);
    if (!isOpen) txt_lock->text = ContentsManager::ShowContentsLockMsg(contentsType);
    obj_move->SetActive(isOpen && ContentsManager::HaveMoveContents(contentsType));
}

void GetContentsSlot::OnClickLinkContents() {
    if (ContentsManager::CheckContentsOpen(contentsType)) return ContentsManager::MoveContents(contentsType);
    std::string condition = ContentsManager::ShowContentsLockMsg(contentsType);
    if (!condition.empty()) AppManager::I().OpenGlobalFlowUI(condition, 0.5f);
}

// Lists the contents where an item can be earned and, beside them, the limited packages that contain it and can still
// be bought. Contents without a name in tc_unlock are left out.
class GetContentsPopup : public UIBase {
    COMPONENT(GetContentsPopup, rewardSlot, txt_name, getContentsSlotListAdapter, txt_not_have_get_contents,
              obj_package, packageSlotGridAdapter, tsf_top_area, default_top_area_width, wide_top_area_width)

public:
    void SetGetContentsInfo(eRewardMainType main_type, int sub_type);

private:
    void OnShow() override {
        UIBase::OnShow();
        UserState::Changed.Add(shown, [this] {
            getContentsSlotListAdapter->Refill();
            RefreshShopBilling();
        });
    }
    void RefreshShopBilling();

    Ref<RewardSlot> rewardSlot;
    Ref<Text> txt_name, txt_not_have_get_contents;
    Ref<GetContentsSlotListAdapter> getContentsSlotListAdapter;
    Ref<Object> obj_package;
    Ref<PackageSlotGridAdapter> packageSlotGridAdapter;
    // The window, and its width with and without packages.
    Ref<RectTransform> tsf_top_area;
    float default_top_area_width = 800, wide_top_area_width = 1220;

    std::vector<std::string> mProductIds;
};

void GetContentsPopup::SetGetContentsInfo(eRewardMainType main_type, int sub_type) {
    Reward thing{main_type, sub_type};
    rewardSlot->SetInfo(thing);
    txt_name->text = thing.Name();
    std::vector<Shared<const tc_unlock>> sources;
    mProductIds.clear();
    if (auto row = TableMgr::Get<tc_get_item_contents>(main_type, sub_type)) {
        mProductIds = row->GET_PIDS;
        for (int contents : row->GET_CONTENTS) {
            if (auto source = TableMgr::Get<tc_unlock>(eLimitContentsType(contents))) sources.push_back(source);
        }
    }
    txt_not_have_get_contents->SetActive(sources.empty());
    getContentsSlotListAdapter->SetItems(sources);
    getContentsSlotListAdapter->ScrollToItem(0);
    RefreshShopBilling();
    packageSlotGridAdapter->ScrollToItem(0);
}

void GetContentsPopup::RefreshShopBilling() {
    std::vector<Shared<const tc_shop_billing>> products;
    if (ContentsManager::CheckContentsOpen(eLimitContentsType::billing)) {
        auto& limits = User().buyLimitInfos;
        for (auto& id : mProductIds) {
            auto product = TableMgr::Get<tc_shop_billing>(id);
            if (product && product->BUY_LIMIT > 0 && !product->IsSoldOut(limits) && product->IsStepOpen(limits))
                products.push_back(product);
        }
    }
    obj_package->SetActive(!products.empty());
    tsf_top_area->width = products.empty() ? default_top_area_width : wide_top_area_width;
    packageSlotGridAdapter->SetItems(std::move(products));
}

static void ShowGetContents(int mainType, int subType) {
    if (auto* popup = OpenRewardPopup<GetContentsPopup>())
        popup->SetGetContentsInfo(eRewardMainType(mainType), subType);
}

[[maybe_unused]] static const bool joined = UILinks::ShowGetContents.Answer(ShowGetContents);
