/*
 * Draws the sticker book and the popup that exchanges spare stickers. StickerPopup keeps only the
 * chosen category; its Refresh hands table rows to the tabs and to one of two lists, and the cells
 * look up the player's progress themselves through the small functions below. Button handlers send
 * a request and leave the display alone. The redraw comes from the UserState::Changed subscription
 * that both popups make in OnShow, so a cell must be able to take SetInfo again at any time and
 * must set its state from scratch.
 */
#include "engine/ui/Button.h"
#include "game/battle/stats/StatSources.h"
#include "game/core/ui/UIBase.h"
#include "game/net/CollectionCalls.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/StickerStatPopup.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

// This category shows a grid of all stickers instead of collections.
static constexpr int gridCategory = 0;

// The copies that are not in a collection.
static int64_t LooseCopies(int sticker) {
    // A sticker without a record counts as 0, so callers need no separate check for one that the
    // player has never had. Copies already placed in a collection are not included.
    auto info = FindHeld<StickerInfo>(User(), sticker);
    return info ? int64_t(info->count) : 0;
}

// Without a record for the collection, nothing in it is registered. Both parameters are plain
// ints, so swapped arguments would still compile: the collection comes first.
static bool IsRegistered(int collection, int sticker) {
    auto info = FindHeld<StickerCollectInfo>(User(), collection);
    return info && std::ranges::count(info->stickers, sticker) > 0;
}

// Counts the entries in the player's record without comparing them with the table row. Callers set
// the result against STICKER.size().
static size_t RegisteredCount(const tc_sticker_collect& collection) {
    auto info = FindHeld<StickerCollectInfo>(User(), collection.TID);
    return info ? info->stickers.size() : 0;
}

// Keeps the order of the table, which is therefore the order on screen. A category without
// collections gives an empty list, and StickerCategoryTab relies on that to leave out its
// percentage.
static std::vector<Shared<const tc_sticker_collect>> CollectionsOf(int category) {
    std::vector<Shared<const tc_sticker_collect>> collections;
    for (auto& row : TableMgr::GetAllList<tc_sticker_collect>()) {
        if (row->CATEGORY == category) collections.push_back(row);
    }
    return collections;
}

// Shows the number of free copies. The sticker is grey until it has been added to a collection.
static void ShowSticker(RewardSlot& slot, int sticker, bool isInBook) {
    // Look() fills in the appearance first, then two fields are replaced: the count becomes the
    // loose copies, and isOwned here means "registered". A sticker with 3 loose copies that is not
    // registered thus shows 3 and stays grey.
    OwnedItem item{{eRewardMainType::sticker, sticker}};
    ItemLook look = item.Look();
    look.count = LooseCopies(sticker);
    look.isOwned = isInBook;
    slot.SetInfo(item, look);
}

// ---- Cells ----

// A sticker in the grid of all stickers.
class StickerSlot : public Component {
    COMPONENT(StickerSlot, slot, txt_name)

public:
    void SetInfo(const Shared<const tc_sticker>& row) {
        Host().name = fmt::format("sticker_{}", row->TID);
        // One collection that holds the sticker is enough here, while StickerCollectSlot asks
        // about its own collection. The same sticker can therefore be coloured in the grid and
        // grey in one of its places.
        auto holdsIt = [&](auto& collection) { return std::ranges::count(collection->stickers, row->TID) > 0; };
        ShowSticker(*slot, row->TID, Exists(User().stickerCollectInfos, holdsIt));
        txt_name->text = row->NAME;
    }

private:
    Ref<RewardSlot> slot;
    Ref<Text> txt_name;
};

LIST_ADAPTER(StickerGridAdapter, Shared<const tc_sticker>, StickerSlot);

// The place of a sticker in a collection, with the stat that it gives there.
class StickerCollectSlot : public Component {
    COMPONENT(StickerCollectSlot, slot, img_stat, txt_stat, obj_enable, obj_registered)
    ACTIONS(StickerCollectSlot, OnClickCollect)

public:
    void SetInfo(int collection, int sticker);
    void OnClickCollect();

private:
    Ref<RewardSlot> slot;
    Ref<Image> img_stat;
    Ref<Text> txt_stat;
    Ref<Object> obj_enable, obj_registered;

    // Set by SetInfo and read on a tap, because OnClickCollect gets no arguments. Both stay 0
    // until the first SetInfo.
    int collect_tid = 0, sticker_tid = 0;
};

void StickerCollectSlot::SetInfo(int collection, int sticker) {
    collect_tid = collection;
    sticker_tid = sticker;
    Host().name = fmt::format("place_{}_{}", collection, sticker);
    bool isRegistered = IsRegistered(collection, sticker);
    ShowSticker(*slot, sticker, isRegistered);
    // Gives three states: registered shows only obj_registered, unregistered with a loose copy
    // shows only obj_enable, and unregistered without a copy shows neither.
    obj_enable->SetActive(!isRegistered && LooseCopies(sticker) > 0);
    obj_registered->SetActive(isRegistered);
    if (auto row = TableMgr::Get<tc_sticker>(sticker)) {
        // The stat comes from the sticker's table row, so it is shown before the sticker is
        // registered too.
        auto [type, value] = row->Stat();
        img_stat->sprite = UserInfoExtension::GetStatIcon(type);
        txt_stat->text = "+" + UserInfoExtension::GetStatValue(type, value);
    }
}

void StickerCollectSlot::OnClickCollect() {
    // This test must come first. A registered sticker often has no loose copy left, and the next
    // test would then refuse the tap instead of passing it to the slot.
    if (IsRegistered(collect_tid, sticker_tid)) return slot->OnClickSlot();
    if (LooseCopies(sticker_tid) <= 0) return Refuse("보유하지 않은 스티커입니다.");
    // This copies the ids, because the row may show another collection when the player answers.
    auto stick = [collection = collect_tid, sticker = sticker_tid] {
        // Nothing is marked as registered here. The place changes its look when the user data
        // changes and the popup refreshes.
        Network::SendEnableStickerCollect(collection, sticker);
    };
    AskFirst("스티커를 사용하시겠습니까?", {this, stick});
}

// A collection with its stickers, and the stat for completing it.
class StickerCollectBuffSlot : public Component {
    COMPONENT(StickerCollectBuffSlot, txt_title, abilSlot, slots, obj_collect, obj_stat_enable)

public:
    void SetInfo(const Shared<const tc_sticker_collect>& row) {
        Host().name = fmt::format("collection_{}", row->TID);
        txt_title->text = row->NAME;
        abilSlot->SetInfo({row->Stat().type, row->Stat().value});
        slots->Show<StickerCollectSlot>(row->STICKER,
                                        [&](auto& slot, int sticker) { slot.SetInfo(row->TID, sticker); });
        // With 5 stickers in the row, 4 registered ones give false and 5 give true. The test
        // trusts the size of the record and does not compare the ids.
        bool isComplete = RegisteredCount(*row) >= row->STICKER.size();
        // The two objects are opposites, so one of them is active whichever way the test goes.
        obj_collect->SetActive(isComplete);
        obj_stat_enable->SetActive(!isComplete);
    }

private:
    Ref<Text> txt_title;
    Ref<AbilitySlot> abilSlot;
    Ref<Repeater> slots;
    Ref<Object> obj_collect, obj_stat_enable;
};

LIST_ADAPTER(StickerCollectListAdapter, Shared<const tc_sticker_collect>, StickerCollectBuffSlot);

// The tab of a category, with its progress and a badge if a sticker can be added.
class StickerCategoryTab : public Component {
    COMPONENT(StickerCategoryTab, txt_name, txt_collect, obj_pipmark)

public:
    void SetInfo(const tc_sticker_collect_category& row, bool isOn) {
        Host().name = fmt::format("tab_category_{}", row.CATEGORY);
        // The tab's object must carry a Button, since the pointer is used without a check. The
        // category travels as text in the button's argument, and OnChangeCategory takes it as an
        // int.
        auto& button = *Host().Get<Button>();
        button.argument = std::to_string(row.CATEGORY);
        button.selected = isOn;
        txt_name->text = row.NAME;
        // Adds up all collections of the category before dividing, so a large collection weighs
        // more than a small one. The product comes before the division to keep the integer result
        // useful: 3 of 7 gives 300 / 7 = 42%, and 199 of 200 gives 99%, not 100%. With needed at 0
        // the text is empty, which also avoids a division by zero.
        size_t done = 0, needed = 0;
        for (auto& collection : CollectionsOf(row.CATEGORY)) {
            done += RegisteredCount(*collection);
            needed += collection->STICKER.size();
        }
        txt_collect->text = needed > 0 ? fmt::format("{}%", done * 100 / needed) : "";
        obj_pipmark->SetActive(PipmarkRules::CheckSticker(row.CATEGORY));
    }

private:
    Ref<Text> txt_name, txt_collect;
    Ref<Object> obj_pipmark;
};

// ---- The exchange ----

// Free copies that no collection needs any more. The server exchanges exactly these.
static std::vector<Reward> SpareStickers() {
    // IsSpare looks at the player's collections as a whole, so this container is built once before
    // the loop and reused for each sticker.
    Records<StickerCollectInfo> collections(User().stickerCollectInfos.begin(), User().stickerCollectInfos.end());
    std::vector<Reward> spare;
    for (auto& info : User().stickerInfos) {
        auto row = TableMgr::Get<tc_sticker>(info->tid);
        // The row is tested first because IsSpare is called through it. A sticker with a record
        // but a count of 0 is left out, as there is nothing to exchange.
        if (row && info->count > 0 && row->IsSpare(collections)) spare.push_back(Reward::Of(*info));
    }
    return spare;
}

// Exchanges spare stickers for points, and points for a random sticker.
class ChangeStickerPopup : public UIBase {
    COMPONENT(ChangeStickerPopup, scrollView, obj_none, slot, txt_count, btn_decompose)
    ACTIONS(ChangeStickerPopup, OnClickDecomposition, OnClickChange)

public:
    // The request names no stickers. The local list serves only to refuse an empty exchange and to
    // show what will go, so SpareStickers has to follow the same rule as the server.
    void OnClickDecomposition() {
        if (SpareStickers().empty()) return Refuse("분해할 스티커가 없습니다.");
        Network::SendDecompositionSticker();
    }
    void OnClickChange() { Network::SendChangeSticker(); }

private:
    void OnShow() override;
    void Refresh();

    Ref<RewardGrid> scrollView;
    Ref<Object> obj_none;
    Ref<RewardSlot> slot;
    Ref<Text> txt_count;
    Ref<Button> btn_decompose;
};

void ChangeStickerPopup::OnShow() {
    UIBase::OnShow();
    // The event reports later changes only, so the first drawing needs the direct call to Refresh
    // below.
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void ChangeStickerPopup::Refresh() {
    auto spare = SpareStickers();
    obj_none->SetActive(spare.empty());
    btn_decompose->selected = !spare.empty();
    // This has to be the last use of the list: after the move, empty() would no longer tell
    // whether there were spare stickers.
    scrollView->SetItems(std::move(spare));

    auto box = TableMgr::Get<tc_const>("sticker_randombox_id", 0);
    auto price = TableMgr::Get<tc_const>("need_sticker_point", 0);
    // Both constants are needed for the lower half. The list of spare stickers above is already up
    // to date when this returns early.
    if (!box || !price) return;
    slot->SetInfo(Reward{eRewardMainType::random_box, box->VALUE});
    BigInteger owned = ResourceInfoExtension::GetAmount(eSubTypeResource::sticker_point);
    // The amount turns red only when it is below the price: 30 points at a price of 50 show a red
    // 30, while 50 points show a plain 50 / 50. Both patterns take the same two arguments in the
    // same order.
    txt_count->text =
        TextPattern::Format(owned >= price->VALUE ? "{0} / {1}" : "<color=red>{0}</color> / {1}", owned, price->VALUE);
}

// ---- The book ----

// The sticker book: a grid of all stickers, and the collections of each category.
class StickerPopup : public UIBase {
    COMPONENT(StickerPopup, toggles, stickerScroll, collectScroll)
    ACTIONS(StickerPopup, OnChangeCategory, OnClickChangeSticker, OnClickStatList)

public:
    void OnChangeCategory(int index);
    void OnClickChangeSticker() { AppManager::I().OpenUI("01_Contents/UI/Sticker/RES/Bundle/ChangeStickerPopup"); }
    void OnClickStatList() { StickerStatPopup::Open("스티커 보유 효과", eStatSource::Stickers); }

private:
    void OnShow() override;
    void Refresh();

    Ref<Repeater> toggles;
    Ref<StickerGridAdapter> stickerScroll;
    Ref<StickerCollectListAdapter> collectScroll;

    // Decides which of the two lists is in use. Only OnChangeCategory assigns it, and Refresh
    // reads it to choose what to fill and which tab to mark.
    int category = gridCategory;
};

void StickerPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Each opening starts at the grid, whatever category was shown before. OnChangeCategory calls
    // Refresh, so no separate call is needed.
    OnChangeCategory(gridCategory);
}

void StickerPopup::OnChangeCategory(int index) {
    // Must be set before Refresh, which reads the member and not the parameter.
    category = index;
    stickerScroll->SetActive(category == gridCategory);
    collectScroll->SetActive(category != gridCategory);
    Refresh();
    // Scrolls after Refresh, so that the list already holds the rows of the new category. It is
    // done here and not in Refresh, because Refresh also runs when user data changes, and
    // registering a sticker should not send the player back to the top.
    category == gridCategory ? stickerScroll->ScrollToItem(0) : collectScroll->ScrollToItem(0);
}

void StickerPopup::Refresh() {
    // The tabs are filled again on each refresh, since their percentage and badge depend on the
    // user data and their mark on the category.
    toggles->Show<StickerCategoryTab>(TableMgr::GetAllList<tc_sticker_collect_category>(),
                                      [&](auto& tab, auto& row) { tab.SetInfo(*row, row->CATEGORY == category); });
    if (category == gridCategory) {
        auto rows = TableMgr::GetAllList<tc_sticker>();
        stickerScroll->SetItems({rows.begin(), rows.end()});
    } else {
        collectScroll->SetItems(CollectionsOf(category));
    }
}
