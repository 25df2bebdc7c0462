/*
 * Answers the question where an item comes from, for a reward type and subtype passed in through
 * UILinks. ShowGetContents opens the popup and hands it the item; SetGetContentsInfo then gathers
 * the sources and the product ids from the tables. The sources stay as they are until another item
 * is set, while their locks and the list of packages are worked out again at each change of the
 * user state. Each row keeps its own copy of its source, which the click on its button reads.
 */
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/tables/ItemSources.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ResourceTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/ShopCards.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/RewardPopups.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/util/Extensions.h"

struct ItemSource {
    eLimitContentsType contents{};
    std::string name;
    // Whether a button leads there, and to which tab or entry.
    bool isLink = false;
    // Stays -1 for sources found through tc_get_item_contents; those from tc_resource_shortcut
    // bring their row's SHORTCUT.
    int shortcut = -1;
    bool operator==(const ItemSource&) const = default;
};

// Where the item can be earned, with a button that leads there or the condition that opens it.
class GetContentsSlot : public Component {
    COMPONENT(GetContentsSlot, txt_contentsName, img_lock, txt_lock, obj_move)
    ACTIONS(GetContentsSlot, OnClickLinkContents)

public:
    void SetInfo(const ItemSource& info);
    void OnClickLinkContents();

private:
    Ref<Text> txt_contentsName, txt_lock;
    Ref<Object> img_lock, obj_move;
    ItemSource source;
};

LIST_ADAPTER(GetContentsSlotListAdapter, ItemSource, GetContentsSlot);

void GetContentsSlot::SetInfo(const ItemSource& info) {
    // Kept because OnClickLinkContents needs the content and the shortcut long after this call.
    source = info;
    Host().name = fmt::format("source_{}", NameOf(source.contents));
    bool isOpen = ContentsManager::CheckContentsOpen(source.contents);
    txt_contentsName->text = source.name;
    img_lock->SetActive(!isOpen);
    if (!isOpen) txt_lock->text = ContentsManager::ShowContentsLockMsg(source.contents);
    obj_move->SetActive(isOpen && source.isLink);
}

// Checks the lock anew instead of relying on what SetInfo last showed. If the content is closed,
// its condition is shown as a message, unless that text is empty.
void GetContentsSlot::OnClickLinkContents() {
    if (ContentsManager::CheckContentsOpen(source.contents))
        return ContentsManager::MoveContents(source.contents, source.shortcut);
    std::string condition = ContentsManager::ShowContentsLockMsg(source.contents);
    if (!condition.empty()) AppManager::I().OpenGlobalFlowUI(condition, 0.5f);
}

// Lists the contents where an item can be earned and, beside them, the limited packages that contain it and can still
// be bought.
class GetContentsPopup : public UIBase {
    COMPONENT(GetContentsPopup, rewardSlot, txt_name, getContentsSlotListAdapter, txt_not_have_get_contents,
              obj_package, packageSlotGridAdapter, tsf_top_area, default_top_area_width, wide_top_area_width)

public:
    void SetGetContentsInfo(eRewardMainType main_type, int sub_type);

private:
    // Fills nothing yet, because the item becomes known only when SetGetContentsInfo is called on
    // the opened popup.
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

    // All package ids that the table names for the item, not yet filtered, so that
    // RefreshShopBilling can apply the buying limits again after each change.
    std::vector<std::string> mProductIds;
};

// The contents whose rewards hold the item, without those that have no name in tc_unlock. Then, for a resource, those that
// only its shortcuts name: no table of rewards says, for example, that tickets are paid each day.
static std::vector<ItemSource> SourcesOf(eRewardMainType main_type, int sub_type) {
    std::vector<ItemSource> sources;
    if (auto row = TableMgr::Get<tc_get_item_contents>(main_type, sub_type)) {
        for (int contents : row->GET_CONTENTS) {
            auto type = eLimitContentsType(contents);
            if (auto content = TableMgr::Get<tc_unlock>(type))
                sources.push_back({type, content->NAME, ContentsManager::HaveMoveContents(type)});
        }
    }
    // Only for a resource is sub_type an eSubTypeResource, so the cast below must not be reached
    // with another type.
    if (main_type != eRewardMainType::resource) return sources;
    for (auto& row : TableMgr::GetList<tc_resource_shortcut>(eSubTypeResource(sub_type))) {
        auto type = row->LIMIT_CONTENT_TYPE;
        // Keeps one entry for each content. What the reward table gave comes first and wins, and
        // among shortcuts the first row wins: with A from the table and shortcuts A, B, B, the
        // list is A, B.
        if (!Exists(sources, [&](auto& source) { return source.contents == type; }))
            sources.push_back({type, row->NAME, ContentsManager::CanMoveContents(type), row->SHORTCUT});
    }
    return sources;
}

void GetContentsPopup::SetGetContentsInfo(eRewardMainType main_type, int sub_type) {
    Reward thing{main_type, sub_type};
    rewardSlot->SetInfo(thing);
    txt_name->text = thing.Name();
    auto row = TableMgr::Get<tc_get_item_contents>(main_type, sub_type);
    // Has to be set before RefreshShopBilling runs below, or the packages of the previous item
    // would be listed. An item without a row gets no ids, which hides the package panel.
    mProductIds = row ? row->GET_PIDS : std::vector<std::string>();
    auto sources = SourcesOf(main_type, sub_type);
    // Read before the next line moves the list away.
    txt_not_have_get_contents->SetActive(sources.empty());
    getContentsSlotListAdapter->SetItems(std::move(sources));
    getContentsSlotListAdapter->ScrollToItem(0);
    RefreshShopBilling();
    packageSlotGridAdapter->ScrollToItem(0);
}

// Keeps a product only if it has a buying limit, isn't sold out and its step is open. While the
// shop itself is still locked, the list stays empty whatever the ids are.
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
    // The window widens only to make room for the panel: 1220 with at least one package and 800
    // without, unless the template sets other widths. Like the line above, this must come before
    // the products are moved.
    tsf_top_area->width = products.empty() ? default_top_area_width : wide_top_area_width;
    packageSlotGridAdapter->SetItems(std::move(products));
}

static void ShowGetContents(int mainType, int subType) {
    if (auto* popup = OpenRewardPopup<GetContentsPopup>())
        popup->SetGetContentsInfo(eRewardMainType(mainType), subType);
}

// The variable exists only so that this call runs during static initialization; nothing reads it,
// hence the attribute.
[[maybe_unused]] static const bool joined = UILinks::ShowGetContents.Answer(ShowGetContents);
