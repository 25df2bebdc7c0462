/*
 * Combines copies of butlers or accessories into items that may be a tier higher, either one set
 * laid out by hand or whole tiers at once. A Combinable holds what differs between the two kinds,
 * so that the panel and the batch popup are written once. Both send their requests through it and
 * redraw when UserState::Changed fires. Results don't come back through these screens: NetLinks
 * reports them to CombineRewardResultPopup, which is connected during static initialization.
 */
#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/GearCalls.h"
#include "game/net/NetLinks.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/ThingSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/util/Const.h"

using RewardInfoExtension::GetTierName;

// ---- What differs between butlers and accessories ----

namespace {

using SendList = std::function<Network::SentCall(const std::vector<int>&)>;

// The two objects below fill these fields by position, so a change of their order has to be made
// there too.
struct Combinable {
    const char* copiesKey;
    const char* tierSetting;
    const char* nothingText;
    const char* batchPath;
    int topTier;
    // A function and not a list, because the objects below are static while the tables can be
    // loaded again. The rows are thus read at each call.
    std::vector<Thing> (*things)();
    // The chance of getting the next tier, out of 10,000.
    std::optional<int> (*chance)(int tier);
    std::function<Network::SentCall(int tid)> lock;
    SendList combine, combineOnce, combineAll;

    // The number of copies in one combination. Sets divides by it, so the table must give a number
    // above 0.
    int SetSize() const { return tc_const::Value(copiesKey); }
};

template <class Row>
std::vector<Thing> ThingsOf() {
    return Thing::OfAll(TableMgr::GetAllList<Row>());
}

// Gives no value for a tier without a row. ShowChances also asks with tier 0, when no material is
// selected, and takes a missing value as "nothing to combine".
template <class Row>
std::optional<int> ChanceIn(int tier) {
    auto row = TableMgr::Get<Row>(tier);
    return row ? std::optional(row->PROB) : std::nullopt;
}

const Combinable butlers{"combine_ruzaz_count",          "RuzazTier",
                         "합성 가능한 집사가 없습니다.", "01_Contents/UI/Player/RES/Bundle/RuzazCombineAllPopup",
                         Const::MAX_RUZAZ_TIER,          ThingsOf<tc_ruzaz>,
                         ChanceIn<tc_ruzaz_combine>,     Network::SendLockRuzaz,
                         Network::SendCombineRuzaz,      Network::SendCombineOnceRuzaz,
                         Network::SendCombineAllRuzaz};

const Combinable accessories{"combine_ruzaz_equipment_count",
                             "RuzazEquipmentTier",
                             "합성 가능한 장신구가 없습니다.",
                             "01_Contents/UI/Inventory/RES/Bundle/RuzazEquipmentCombineAllPopup",
                             Const::MAX_TIER,
                             ThingsOf<tc_ruzaz_equipment>,
                             ChanceIn<tc_ruzaz_equipment_combine>,
                             Network::SendLockRuzazEquipment,
                             Network::SendCombineRuzazEquipment,
                             Network::SendCombineOnceRuzazEquipment,
                             Network::SendCombineAllRuzazEquipment};

// The copies that can be used for combining.
BigInteger Spare(const Thing& thing) {
    // A lock covers all copies of an item: with 8 copies and a lock, none can be used.
    return thing.look.isLocked ? 0 : thing.item.reward.amount;
}

}  // namespace

// ---- Results ----

// Shows the result of a single combination, or those of many, with the successes and failures of each tier and the new
// kinds. It opens whatever screen the player has gone to meanwhile.
class CombineRewardResultPopup : public UIBase {
    COMPONENT(CombineRewardResultPopup, obj_reward_one, slot, txt_name, obj_reward_list, results, tallies,
              obj_new_reward, newRewards)

public:
    // `show` fills the popup once it is open.
    static void Open(std::function<void(CombineRewardResultPopup&)> show);
    template <class Record>
    static void OpenList(const Records<Record>& results, const std::vector<int>& success,
                         const std::vector<int>& failed, const std::vector<int>& newTids);
    void OnRewardOne(eRewardMainType type, int tid);
    // `success` and `failed` have one number for each tier.
    void OnRewardList(eRewardMainType type, std::vector<Reward> gained, const std::vector<int>& success,
                      const std::vector<int>& failed, std::vector<int> newTids);

private:
    Ref<Object> obj_reward_one, obj_reward_list, obj_new_reward;
    Ref<RewardSlot> slot;
    Ref<Text> txt_name;
    Ref<RewardGrid> results, newRewards;
    Ref<GainList> tallies;
};

// `show` is copied into the function, so it remains usable if that runs after Open has returned.
void CombineRewardResultPopup::Open(std::function<void(CombineRewardResultPopup&)> show) {
    static constexpr const char* path = "01_Contents/UI/Player/RES/Bundle/CombineRewardResultPopup";
    AppManager::I().OpenResult(path, [show] {
        SoundManager::I().PlayUIOneShot(SOUND::combine);
        auto* popup = AppManager::I().OpenUI<CombineRewardResultPopup>(path, false, UIRootLayer::Top);
        // The popup may fail to open, and the result is then not shown.
        if (popup) show(*popup);
    });
}

// Makes the rewards before the popup is opened. The inner function holds copies of all lists, so
// it doesn't depend on the caller's data when it runs later.
template <class Record>
void CombineRewardResultPopup::OpenList(const Records<Record>& results, const std::vector<int>& success,
                                        const std::vector<int>& failed, const std::vector<int>& newTids) {
    std::vector<Reward> gained;
    for (auto& record : results) gained.push_back(Reward::Of(*record));
    Open([=](auto& popup) { popup.OnRewardList(kindOf<Record>, gained, success, failed, newTids); });
}

// The initializer does the work and the value itself is of no use. It connects the popup to
// NetLinks at program start, so the network code needn't know the popup's class.
[[maybe_unused]] static const bool joined = [] {
    // Static, so that the connections last until the program ends.
    static Scope always;
    NetLinks::ShowCombinedOne.Add(always, [](eRewardMainType type, int tid) {
        CombineRewardResultPopup::Open([=](auto& popup) { popup.OnRewardOne(type, tid); });
    });
    NetLinks::ShowCombinedRuzazList.Add(always, CombineRewardResultPopup::OpenList<RuzazInfo>);
    NetLinks::ShowCombinedRuzazEquipmentList.Add(always, CombineRewardResultPopup::OpenList<RuzazEquipmentInfo>);
    return true;
}();

// Sets both parts of the popup, as OnRewardList does, so that it doesn't matter which of them was
// visible before.
void CombineRewardResultPopup::OnRewardOne(eRewardMainType type, int tid) {
    obj_reward_one->SetActive(true);
    obj_reward_list->SetActive(false);
    Reward reward{type, tid, 1};
    slot->SetInfo(reward);
    txt_name->text = reward.NameWithTier();
}

void CombineRewardResultPopup::OnRewardList(eRewardMainType type, std::vector<Reward> gained,
                                            const std::vector<int>& success, const std::vector<int>& failed,
                                            std::vector<int> newTids) {
    obj_reward_one->SetActive(false);
    obj_reward_list->SetActive(true);
    results->SetItems(std::move(gained));
    results->ScrollToItem(0);

    std::vector<Gain> lines;
    // Index 0 stands for tier 1. With successes {3, 0} and failures {1, 0}, there is one line, for
    // tier 1, with 3 and 1; tier 2 was not tried and is left out. If the lists differ in length,
    // the extra numbers are ignored.
    for (size_t i = 0; i < std::min(success.size(), failed.size()); ++i) {
        if (success[i] == 0 && failed[i] == 0) continue;
        lines.push_back({.tag = GetTierName(int(i) + 1),
                         .name = LocalizeHelper::Format("성공 <color=#32A701>{0}회</color>", success[i]),
                         .now = LocalizeHelper::Format("실패 <color=#D83838>{0}회</color>", failed[i])});
    }
    tallies->SetItems(lines);

    // Puts the highest tid first. The list is the function's own copy, so the caller's order isn't
    // touched.
    std::ranges::sort(newTids, std::greater());
    std::vector<Reward> firsts;
    for (int tid : newTids) firsts.push_back({type, tid});
    // Has to read the list before the next line moves it away.
    obj_new_reward->SetActive(!firsts.empty());
    newRewards->SetItems(std::move(firsts));
}

// ---- Combining whole tiers ----

// A tier that can be selected, with the number of combinations that its copies allow.
class CombineTierLine : public Component {
    COMPONENT(CombineTierLine, toggle, txt_tier, txt_sets)
    ACTIONS(CombineTierLine, OnValueChanged)

public:
    void SetInfo(int tier, const BigInteger& sets, std::string setting);
    // Stored at once as 1 or 0, and read back by SetInfo and by OnClickCombineAll under the same
    // key. The selection therefore has no other copy in the popup.
    void OnValueChanged(bool isOn) { Engine::I().settings->SetInt(mSetting, isOn); }

private:
    Ref<Toggle> toggle;
    Ref<Text> txt_tier, txt_sets;
    std::string mSetting;
};

void CombineTierLine::SetInfo(int tier, const BigInteger& sets, std::string setting) {
    // Set before the toggle is touched, because OnValueChanged writes under this key.
    mSetting = std::move(setting);
    toggle->Host().name = fmt::format("tier_{}", tier);
    toggle->SetOn(Engine::I().settings->GetInt(mSetting) != 0, true);
    txt_tier->text = GetTierName(tier);
    txt_sets->text = LocalizeHelper::Format("{0:#,##0}회 합성 가능", sets);
}

// Combines all unlocked copies of the selected tiers at once. The results are either kept or combined further. The
// selection is stored on the device.
class CombineAllPopup : public UIBase {
    COMPONENT(CombineAllPopup, tiers, onceObject, allObject)
    ACTIONS(CombineAllPopup, OnClickCombineAll)

public:
    void SetInfo(const Combinable& kind, bool once, Callback<> onResult);
    void OnClickCombineAll();

private:
    void Refresh();
    // The number of combinations that the copies of each tier allow.
    std::map<int, BigInteger> Sets() const;
    std::string SettingOf(int tier) const;

    Ref<Repeater> tiers;
    Ref<Object> onceObject, allObject;

    // Points to one of the two static objects above, so it stays valid. It is null until SetInfo,
    // which has to run before Refresh or a click.
    const Combinable* mKind = nullptr;
    bool mOnce = false;
    Callback<> mOnResult;
};

// Copies of different items of a tier are added up before the division, since a set may mix them.
// With a set size of 5, items with 3 and 4 spare copies make 7, which allows 1 combination;
// divided one by one they would allow none. A tier with too few copies stays in the map with 0 and
// still gets its line.
std::map<int, BigInteger> CombineAllPopup::Sets() const {
    std::map<int, BigInteger> sets;
    for (auto& thing : mKind->things()) sets[thing.look.tier] += Spare(thing);
    for (auto& [tier, copies] : sets) copies /= mKind->SetSize();
    return sets;
}

std::string CombineAllPopup::SettingOf(int tier) const {
    // The uid keeps the selections of several players on one device apart. Tier 3 of the butlers
    // for uid 12 gives "RuzazTier3_12".
    return fmt::format("{}{}_{}", mKind->tierSetting, tier, User().uid);
}

void CombineAllPopup::SetInfo(const Combinable& kind, bool once, Callback<> onResult) {
    mKind = &kind;
    mOnce = once;
    mOnResult = std::move(onResult);
    // Subscribed here and not when the popup is shown, because Refresh needs mKind.
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void CombineAllPopup::Refresh() {
    onceObject->SetActive(mOnce);
    allObject->SetActive(!mOnce);
    // Each entry of the map is a pair of the tier and its number of combinations, in ascending
    // order of tiers.
    tiers->Show<CombineTierLine>(Sets(), [this](CombineTierLine& line, auto& sets) {
        line.SetInfo(sets.first, sets.second, SettingOf(sets.first));
    });
}

// Adds up the combinations of the selected tiers and sends those tiers. A selected tier with 0
// combinations is sent along if another one has some.
void CombineAllPopup::OnClickCombineAll() {
    std::vector<int> chosen;
    BigInteger total;
    bool hasSets = false;
    for (auto& [tier, sets] : Sets()) {
        // Counts unselected tiers too, so that the refusal can tell two cases apart. If tier 1 is
        // selected with 0 combinations and tier 2 is unselected with 4, the player is asked to
        // select a tier; if no tier has any, the text says that there is nothing to combine.
        hasSets |= sets > 0;
        if (Engine::I().settings->GetInt(SettingOf(tier)) == 0) continue;
        chosen.push_back(tier);
        total += sets;
    }
    if (total == 0) return Refuse(hasSets ? "합성할 등급을 선택해 주세요." : mKind->nothingText);
    (mOnce ? mKind->combineOnce : mKind->combineAll)(chosen).Then(mOnResult).Then(
        [] { SoundManager::I().PlayUIOneShot(SOUND::combine_all); });
}

// ---- One set by hand ----

// An item with a button that locks it.
class CombineInfoSlot : public ThingSlot {
    COMPONENT(CombineInfoSlot, btn_lock)

public:
    void SetInfo(Thing thing);

private:
    Ref<Button> btn_lock;
};

void CombineInfoSlot::SetInfo(Thing thing) {
    // Moves the lock from the item's look to the button, so that ThingSlot doesn't get it as well.
    // The item is passed by value, so the caller's copy keeps its lock.
    btn_lock->selected = std::exchange(thing.look.isLocked, false);
    // An item without copies has no button, unless it is locked: the lock then remains visible.
    btn_lock->SetActive(btn_lock->selected || thing.item.reward.amount > 0);
    // The button's action gets this text as its argument, as OnClickLock gets the tid.
    btn_lock->argument = std::to_string(thing.key);
    ThingSlot::SetInfo(thing);
}

LIST_ADAPTER(CombineGridAdapter, Thing, CombineInfoSlot);

// The content of the screens for combining butlers and accessories. The player selects one set of copies of the same
// tier, sees the possible results, and can lock items to keep them.
class CombinePanel : public Component {
    COMPONENT(CombinePanel, kind, scrollView, materialSlots, img_rand1, txt_rand1, img_rand2, txt_rand2, obj_or,
              btn_combine)
    ACTIONS(CombinePanel, Register, OnClickLock, OnClickRemoveMaterial, OnClickReset, OnClickCombine, OpenBatch)

public:
    void Register(int tid);
    void OnClickLock(int tid) { Kind().lock(tid); }
    void OnClickRemoveMaterial(int index);
    void OnClickReset();
    void OnClickCombine();
    void OpenBatch(bool once);

private:
    void OnShow() override;
    void Refresh();
    void ShowThings();
    void ShowMaterials();
    void ShowChances();

    // Any kind other than ruzaz is treated as accessories.
    const Combinable& Kind() const { return kind == eRewardMainType::ruzaz ? butlers : accessories; }
    // A tid stands in the list once for each selected copy, so this is the number of copies and
    // not just a yes or no.
    int Registered(int64_t tid) const { return int(std::ranges::count(materials, tid)); }
    // The tier of the materials; 0 if there are none.
    int Tier() const { return materials.empty() ? 0 : Reward{kind, materials.front()}.Tier(); }

    eRewardMainType kind = eRewardMainType::ruzaz;
    Ref<CombineGridAdapter> scrollView;
    Ref<Repeater> materialSlots;
    Ref<ItemSlot> img_rand1, img_rand2;
    Ref<Text> txt_rand1, txt_rand2;
    Ref<Object> obj_or;
    Ref<Button> btn_combine;

    // One tid for each copy.
    std::vector<int> materials;
    // Ends when the player changes the materials.
    Scope mLaidOut;
};

void CombinePanel::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Starts with an empty selection and also draws the panel for the first time.
    OnClickReset();
    scrollView->ScrollToItem(0);
}

void CombinePanel::Refresh() {
    // Copies that were locked or used up after they had been selected are removed from the selection.
    for (int tid : std::exchange(materials, {})) {
        // The list was emptied by the exchange, so Registered counts only the copies kept so far.
        // With three copies of one tid selected and 2 to spare, the tests are 0 < 2, 1 < 2 and 2 <
        // 2, and the third copy is dropped.
        if (Registered(tid) < Spare(Thing::Of(kind, tid))) materials.push_back(tid);
    }
    // The steps from here on read the materials, so they have to follow the clean-up above.
    ShowThings();
    ShowMaterials();
    ShowChances();
    btn_combine->selected = std::ssize(materials) == Kind().SetSize();
}

void CombinePanel::ShowThings() {
    std::vector<Thing> cells;
    for (auto& thing : Kind().things()) {
        auto& cell = cells.emplace_back(thing.Plain());
        const BigInteger& copies = thing.item.reward.amount;
        cell.look.label.clear();
        cell.look.stars = 0;
        cell.look.isLocked = thing.look.isLocked;
        // Selected copies over all copies. The second number includes locked ones, unlike Spare.
        cell.look.countText = TextPattern::Format("{0}/{1}", Registered(thing.key), copies);
        cell.look.isChosen = Registered(thing.key) > 0;
        // Follows the tier rule of Register: once a tier 2 item is selected, items of other tiers
        // are drawn as if they weren't owned. Without materials, having a copy is enough.
        cell.look.isOwned = copies > 0 && (Tier() == 0 || Tier() == thing.look.tier);
    }
    scrollView->SetItems(std::move(cells));
}

void CombinePanel::ShowMaterials() {
    auto places = materials;
    // Fills the free places with tid 0, which is drawn as an empty slot. With a set size of 5 and
    // two materials, three zeros follow. This is done to a copy, because the materials themselves
    // must hold real tids only.
    places.resize(size_t(Kind().SetSize()));
    int index = 0;
    materialSlots->Show<ItemSlot>(places, [&](ItemSlot& slot, int tid) {
        slot.Show(tid == 0 ? ItemLook{} : OwnedItem{{kind, tid}}.Look());
        slot.Host().name = fmt::format("material_{}", index);
        // The position goes to OnClickRemoveMaterial when the slot is clicked. The function gets
        // no position of its own, so index counts along and may be raised only after its last use
        // here.
        slot.Host().Get<Button>()->argument = std::to_string(index++);
    });
}

// Shows the two possible results, staying at the tier or rising by one. Chances are out of 10,000,
// so dividing by 100 gives percent: 2,500 is shown as 25%.
void CombinePanel::ShowChances() {
    auto show = [](ItemSlot& plate, Text& label, int tier, int chance) {
        plate.Show({.tier = tier});
        label.text = GetTierName(tier) + TextPattern::Format("<br>{0:0.##}%", chance / 100.);
    };
    auto chance = Kind().chance(Tier());
    // Without materials, or without a row for their tier, the plates show tier 1 as a placeholder,
    // with chances of 0%.
    int tier = chance ? Tier() : 1;
    bool canRise = tier < Kind().topTier;
    // At the top tier this is 0, which leaves the whole chance to the first plate.
    int rise = canRise ? chance.value_or(0) : 0;
    // With a chance of 3,000 out of 10,000, this plate gets 7,000, or 70%, and the second one 30%.
    show(*img_rand1, *txt_rand1, tier, chance ? Const::DEFAULT_TENTHOUSANTH_PROB - rise : 0);
    if (canRise) show(*img_rand2, *txt_rand2, tier + 1, rise);
    obj_or->SetActive(canRise);
}

// Adds one copy to the selection. The order of the tests decides what the player is told: an item
// without copies is ignored silently, then come the tier, the lock and the full set.
void CombinePanel::Register(int tid) {
    Thing thing = Thing::Of(kind, tid);
    if (thing.item.reward.amount == 0) return;
    if (Tier() != 0 && Tier() != thing.look.tier) return Refuse("같은 등급만 등록이 가능합니다.");
    // Has to stand before the test of Spare, which is 0 for a locked item and would end the click
    // without a message.
    if (thing.look.isLocked) return Refuse("잠겨있어 등록이 불가능합니다.");
    if (std::ssize(materials) >= Kind().SetSize()) return Refuse("더이상 등록이 불가능합니다.");
    // All spare copies of this item are already selected.
    if (Spare(thing) <= Registered(tid)) return;
    // From here on, a reply to an earlier request must not clear the selection, which is no longer
    // the one that was sent.
    mLaidOut.End();
    materials.push_back(tid);
    Refresh();
}

void CombinePanel::OnClickRemoveMaterial(int index) {
    // Free places have buttons too, and their positions lie beyond the materials.
    if (index >= std::ssize(materials)) return;
    mLaidOut.End();
    materials.erase(materials.begin() + index);
    Refresh();
}

// Serves the button, the opening of the panel and the replies to both ways of combining.
void CombinePanel::OnClickReset() {
    mLaidOut.End();
    materials.clear();
    Refresh();
}

// The materials stay on display until the reply, which clears them through OnClickReset unless the
// player has changed them by then.
void CombinePanel::OnClickCombine() {
    if (std::ssize(materials) < Kind().SetSize()) return Refuse("합성 재료가 부족합니다.");
    // The player may lay out the next set before the reply.
    Kind().combine(materials).Then({mLaidOut, [this] { OnClickReset(); }});
}

void CombinePanel::OpenBatch(bool once) {
    auto* batch = AppManager::I().OpenUI<CombineAllPopup>(Kind().batchPath, false, UIRootLayer::Top);
    // Combining whole tiers may use up selected copies, so its reply resets the selection too,
    // again only if it wasn't changed meanwhile. The popup can be null if it didn't open.
    if (batch) batch->SetInfo(Kind(), once, {mLaidOut, [this] { OnClickReset(); }});
}
