/*
 * Fills two popups: one explains a single reward or owned item, the other lists what a random box
 * can contain. The table `views` maps the kind of an item to a function that turns its table row
 * and upgrades into two lists of stats, which ShowStats passes to the popup. ShowRewardInfo opens
 * the popup and then calls SetInfo, which stores the reward that the click handlers and later
 * refreshes of the count read. The static at the end answers two UILinks with the same popup, so
 * that callers need only pass numbers.
 */
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/core/ui/UILinks.h"
#include "game/tables/BoxTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/RewardPopups.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserState.h"

// ---- Stats for each kind of item ----

namespace {

struct ItemStats {
    // The stats while the item is equipped, and those for owning it.
    StatGains equip = {}, have = {};
};

// Serves both tc_equipment and tc_ruzaz_equipment, which have no overload of their own. Without an
// enchant, the stats are those of enchant 0.
ItemStats StatsOf(const GearStats& row, const OwnedItem& item) {
    return {{row.EquipStat(item.enchant.value_or(0))}, {row.HaveStat(item.enchant.value_or(0))}};
}

// For an ornament that the player doesn't own, shows the stats of level 1.
ItemStats StatsOf(const tc_zirev& row, const OwnedItem& item) {
    return {.have = {row.Stat(item.enchant.value_or(1))}};
}

// For a butler that the player doesn't own, shows the stats of all break limits.
ItemStats StatsOf(const tc_ruzaz& row, const OwnedItem& item) {
    // Whether `enchant` has a value decides, not its size: a butler owned at enchant 0 passes 0 as
    // the second argument, while an unowned one passes the number of entries in
    // BREAKLIMIT_STAT_TYPE.
    return {.have = row.OwnedStats(item.enchant.value_or(0), item.enchant ? 0 : int(row.BREAKLIMIT_STAT_TYPE.size()))};
}

ItemStats StatsOf(const tc_artifact& row, const OwnedItem& item) {
    // The artifact's own stat comes first, then its ability lines. OwnedItem::Of fills those lines
    // only for an opened artifact, so an unopened one shows just the one stat.
    ItemStats stats{{row.Stat()}};
    for (auto& line : item.abilities) stats.equip.push_back({line->statType, line->statValue});
    return stats;
}

ItemStats StatsOf(const tc_player_icon& row, const OwnedItem&) {
    return {.have = StatList(row.HAVE_STAT_TYPE, row.HAVE_STAT_VALUE)};
}

ItemStats StatsOf(const tc_player& row, const OwnedItem&) {
    return {.have = StatList(row.HAVE_STAT_TYPE, row.HAVE_STAT_VALUE)};
}

ItemStats StatsOf(const tc_sticker& row, const OwnedItem&) {
    return {.have = {row.Stat()}};
}

ItemStats StatsOf(const tc_puzzle_piece& row, const OwnedItem& item) {
    return {{row.Stat(item.enchant.value_or(0))}};
}

// Gives the StatsOf overloads the one signature that View::stats can hold. An id without a row
// ends here with empty stats, so the overloads can rely on having a row.
template <class Row>
ItemStats From(const OwnedItem& item) {
    auto row = TableMgr::Get<Row>(item.reward.id);
    return row ? StatsOf(*row, item) : ItemStats();
}

// Kinds of items that aren't listed have a name and a description, but no stats.
struct View {
    eRewardMainType kind{};
    // The default is a function that returns empty stats, so ShowStats can call it without a check
    // for null.
    ItemStats (*stats)(const OwnedItem&) = [](const OwnedItem&) { return ItemStats(); };
    // Shows the tier in front of the name, and stats instead of a description.
    bool isRanked = false;
    const char* haveTitle = "보유 효과";
};

// A new kind with stats needs an entry here and a StatsOf overload that accepts its row. The
// fields are set by position, so a title can only follow an explicit isRanked, as for the sticker.
const View views[] = {
    {eRewardMainType::equipment, From<tc_equipment>, true},
    {eRewardMainType::zirev, From<tc_zirev>, true},
    {eRewardMainType::ruzaz, From<tc_ruzaz>, true},
    {eRewardMainType::artifact, From<tc_artifact>, true},
    {eRewardMainType::player_icon, From<tc_player_icon>, true},
    {eRewardMainType::player, From<tc_player>, true},
    {eRewardMainType::ruzaz_equipment, From<tc_ruzaz_equipment>, true},
    {eRewardMainType::sticker, From<tc_sticker>, false, "수집 효과"},
    {eRewardMainType::puzzle_piece, From<tc_puzzle_piece>},
};

}  // namespace

// ---- The popups ----

// Lists everything that a box can contain, without amounts.
class RandomboxRewardInfoPopup : public UIBase {
    COMPONENT(RandomboxRewardInfoPopup, gridAdapter, rewardSlot, txt_name, txt_desc)

public:
    void SetRandomboxRewardInfoPopup(int randombox_tid);

private:
    Ref<RewardGrid> gridAdapter;
    Ref<RewardSlot> rewardSlot;
    Ref<Text> txt_name, txt_desc;
};

void RandomboxRewardInfoPopup::SetRandomboxRewardInfoPopup(int randombox_tid) {
    Reward box{eRewardMainType::random_box, randombox_tid};
    rewardSlot->SetInfo(box);
    txt_name->text = box.Name();
    txt_desc->text = box.Desc();
    std::vector<Reward> things;
    for (auto& row : TableMgr::GetList<tc_randombox>(randombox_tid)) {
        Reward thing{eRewardMainType(row->REWARD_TYPE), row->REWARD_SUB_TYPE};
        // Leaves out rows whose BOX_TID or PROB isn't above 0. Since `thing` carries no amount,
        // rows that grant 10 and 50 of the same resource give one slot, at the place of the first.
        if (row->BOX_TID > 0 && row->PROB > 0 && std::ranges::count(things, thing) == 0) things.push_back(thing);
    }
    gridAdapter->SetItems(things);
    // The popup is reused, so the grid may still be scrolled down from the box before.
    gridAdapter->ScrollToItem(0);
}

// Explains a reward or an owned item: its name and stats, the amount that the player has, and where to get more.
class RewardInfoPopup : public UIBase {
    COMPONENT(RewardInfoPopup, rewardSlot, txt_title, txt_name, txt_desc, txt_my_count, txt_have_title, obj_equip_info,
              equipList, obj_have_info, haveList, obj_my_info, btn_box_info)
    ACTIONS(RewardInfoPopup, OnClickGetContents, OnClickRandomboxRewardInfo)

public:
    void SetInfo(const OwnedItem& item);

    void OnClickGetContents() { UILinks::ShowGetContents(int(mReward.kind), mReward.id); }
    void OnClickRandomboxRewardInfo() {
        // SetInfo shows the button only for a random box, so the stored id is the id of a box
        // here.
        if (auto* popup = OpenRewardPopup<RandomboxRewardInfoPopup>()) popup->SetRandomboxRewardInfoPopup(mReward.id);
    }

private:
    void OnShow() override {
        UIBase::OnShow();
        // Only the count follows changes of the user's data. The stats come from the item given to
        // SetInfo and stay as they were until the next call.
        UserState::Changed.Add(shown, [this] { ShowOwnedCount(); });
    }
    void ShowStats(const View& view, const OwnedItem& item);
    void ShowOwnedCount();

    Ref<RewardSlot> rewardSlot;
    Ref<Text> txt_title, txt_name, txt_desc, txt_my_count, txt_have_title;
    Ref<Object> obj_equip_info, obj_have_info, obj_my_info, btn_box_info;
    Ref<AbilityList> equipList, haveList;

    Reward mReward;
};

void RewardInfoPopup::SetInfo(const OwnedItem& item) {
    mReward = item.reward;
    View view = Find(views, [&](auto& known) { return known.kind == mReward.kind; });
    rewardSlot->SetInfo(item);
    txt_title->text = mReward.Title().empty() ? "아이템 정보" : mReward.Title();
    // The tier comes from the row, so an id without a row falls back to the plain name.
    txt_name->text = view.isRanked && mReward.Row().exists ? mReward.NameWithTier() : mReward.Name();
    txt_desc->text = view.isRanked ? "" : mReward.Desc();
    // Hides the line for ranked kinds as well as for things whose description is empty.
    txt_desc->SetActive(!txt_desc->text.empty());
    btn_box_info->SetActive(mReward.kind == eRewardMainType::random_box);
    ShowStats(view, item);
    ShowOwnedCount();
}

void RewardInfoPopup::ShowStats(const View& view, const OwnedItem& item) {
    ItemStats stats = view.stats(item);
    auto equip = AbilitiesOf(stats.equip), have = AbilitiesOf(stats.have);
    // A profile icon without stats says so, while other kinds lose the whole panel. This has to
    // come before the panel is switched below, since the added line makes the list count as
    // filled.
    if (view.kind == eRewardMainType::player_icon && have.empty()) have.emplace_back("효과 없음");
    obj_equip_info->SetActive(!equip.empty());
    equipList->SetItems(equip);
    obj_have_info->SetActive(!have.empty());
    txt_have_title->text = view.haveTitle;
    haveList->SetItems(have);
}

void RewardInfoPopup::ShowOwnedCount() {
    auto count = mReward.OwnedCount();
    // A count of 0 still shows the panel. Only a reward that gives no count at all hides it.
    obj_my_info->SetActive(count.has_value());
    if (count) txt_my_count->text = UICommonMethod::GetThousandCommaText(*count);
}

void ShowRewardInfo(const OwnedItem& item) {
    if (auto* popup = OpenRewardPopup<RewardInfoPopup>()) popup->SetInfo(item);
}

// Two numbers carry no upgrades, so the popup shows the item as unowned: an ornament at level 1,
// for example.
static void ShowByKind(int mainType, int subType) {
    ShowRewardInfo({{eRewardMainType(mainType), subType}});
}

// The initializer exists for its side effect: it registers both answers while static objects are
// constructed. Because of `&&`, the second is registered only if the first Answer yields true.
[[maybe_unused]] static const bool joined =
    UILinks::ShowRewardInfo.Answer(ShowByKind) &&
    UILinks::ShowItemInfo.Answer([](int item_tid) { ShowByKind(int(eRewardMainType::item), item_tid); });
