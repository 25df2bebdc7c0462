/*
 * Lets the player look over, equip and enchant accessories, and shows the stats gained by owning
 * them. The page draws each slot of the active preset and opens the choosing popup with the number
 * of the clicked slot. That popup rests on two values, the current slot and the chosen accessory,
 * and its buttons, list and requests are all worked out from them. Requests change no user data
 * here: pages are drawn again when UserState::Changed fires. WornIn is the shared reading of what
 * a slot holds, so page and popup agree.
 */
#include "game/core/ui/UIBase.h"
#include "game/net/CollectionCalls.h"
#include "game/net/GearCalls.h"
#include "game/net/NetLinks.h"
#include "game/tables/GearTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GearDetail.h"
#include "game/ui/widgets/GrowthEffect.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "game/util/Const.h"

// Must stay above combineScreen, which is built from it: statics of one source file are
// initialised in the order of their definition.
static const std::string folder = "01_Contents/UI/Inventory/RES/Bundle/";
static const std::string combineScreen = folder + "RuzazEquipmentCombinePopup";

// The accessory in a slot of the active preset, or null.
static Shared<const tc_ruzaz_equipment> WornIn(int slot) {
    // The result is also null when the preset is not held, or when the preset names an accessory
    // that the player does not hold. Callers therefore treat such a slot as empty.
    auto preset = FindHeld<RuzazEquipmentPreset>(User(), int(User().userRuzazEquipmentInfo.activePresetID));
    auto worn = preset ? Find(preset->equipInfos, [&](auto& each) { return each->equip_idx == slot; }) : nullptr;
    return worn && FindHeld<RuzazEquipmentInfo>(User(), worn->tid) ? TableMgr::Get<tc_ruzaz_equipment>(worn->tid)
                                                                   : nullptr;
}

// ---- Choosing for a slot ----

// Lists all accessories. The player can equip one in the current slot, or enchant it with its own copies.
class RuzazEquipmentDetailPopup : public UIBase {
    COMPONENT(RuzazEquipmentDetailPopup, detail, scrollView, myEquipSlot, btn_equip, btn_enchant, obj_pipmark)
    ACTIONS(RuzazEquipmentDetailPopup, SetRuzazEquipmentDetailPopup, Choose, OnClickEquipUnEquip, OnClickEnchant,
            OnClickCombine)

public:
    // Opens the given slot and chooses the accessory in it.
    void SetRuzazEquipmentDetailPopup(int equip_idx);
    void Choose(int tid);
    void OnClickEquipUnEquip();
    void OnClickEnchant();
    void OnClickCombine() { AppManager::I().OpenUITop(combineScreen); }

private:
    void OnShow() override;
    void Refresh();
    // After combining, unless the player has left the screen for that and chosen for himself.
    void ChooseFirst() {
        // The screen is looked up by the same path that OnClickCombine opens. If it is closed or
        // inactive, the player's own choice stays as it is.
        auto* combining = AppManager::I().GetOpenUI(combineScreen);
        if (combining && combining->IsActive()) Choose(TableMgr::GetAllList<tc_ruzaz_equipment>()[0]->TID);
    }
    Shared<RuzazEquipmentInfo> Owned() const { return FindHeld<RuzazEquipmentInfo>(User(), tcSelect->TID); }
    bool IsWornHere() const;
    bool IsTypeWornElsewhere() const;

    Ref<GearDetail> detail;
    Ref<ThingGrid> scrollView;
    std::vector<Ref<ThingSlot>> myEquipSlot;
    Ref<Button> btn_equip;
    Ref<PriceButton> btn_enchant;
    Ref<Object> obj_pipmark;

    // The slot that equipping fills. It is set when the popup is opened for a slot, and choosing
    // another accessory does not change it.
    int choosen_equip_idx = 0;
    // The table row of the chosen accessory, which the player need not own. It is null until the
    // first choice, and Refresh draws nothing until then.
    Shared<const tc_ruzaz_equipment> tcSelect;
};

// Compares by id and not by type: another accessory of the same type in this slot gives false, so
// the button then offers to equip.
bool RuzazEquipmentDetailPopup::IsWornHere() const {
    auto worn = WornIn(choosen_equip_idx);
    return worn && worn->TID == tcSelect->TID;
}

// Passes over the current slot, because an accessory there would be replaced and cannot clash. If
// slot 0 holds a type and slot 1 is current, choosing that type gives true; with slot 0 current it
// gives false. An accessory worn in another slot also counts as a clash with itself.
bool RuzazEquipmentDetailPopup::IsTypeWornElsewhere() const {
    for (int slot = 0; slot < Const::MAX_EQUIP_RUZAZ_EQUIPMENT; ++slot) {
        auto worn = WornIn(slot);
        if (slot != choosen_equip_idx && worn && worn->TYPE == tcSelect->TYPE) return true;
    }
    return false;
}

void RuzazEquipmentDetailPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // This signal serves other kinds of reward too, so the kind is checked before the choice is
    // moved.
    NetLinks::ShowCombinedOne.Add(shown, [this](eRewardMainType kind, int) {
        if (kind == eRewardMainType::ruzaz_equipment) ChooseFirst();
    });
    NetLinks::ShowCombinedRuzazEquipmentList.Add(shown, [this](auto&&...) { ChooseFirst(); });
}

void RuzazEquipmentDetailPopup::Refresh() {
    // The listener is added in OnShow, but the accessory is set by a separate call, so a change of
    // state may arrive before there is anything to draw.
    if (!tcSelect) return;
    detail->Show(*tcSelect);
    auto accessories = Thing::OfAll(TableMgr::GetAllList<tc_ruzaz_equipment>());
    // One pass fills the slot places and labels the matching cells of the full list. The list is
    // passed on only after this loop, since it is moved into the grid and must have its labels by
    // then.
    for (int slot = 0; auto& place : myEquipSlot) {
        auto worn = WornIn(slot);
        Thing thing = worn ? Thing::Of(*worn).Plain() : Thing{};
        thing.look.label = LocalizeHelper::Format("슬롯 {0}", slot + 1);
        // The slot number goes up within this comparison, so code that needs the current slot must
        // stand above this line. The label adds one because slots count from 0: slot 0 reads as 1.
        thing.look.isChosen = slot++ == choosen_equip_idx;
        place->SetInfo(thing);
        auto cell = std::ranges::find(accessories, thing.key, &Thing::key);
        if (cell != accessories.end()) cell->look.label = thing.look.label;
    }
    scrollView->Show(std::move(accessories), tcSelect->TID);

    auto owned = Owned();
    btn_equip->SetText(IsWornHere() ? "해제" : "장착");
    // The button looks ready only for an owned accessory whose type is in no other slot. These are
    // the conditions that OnClickEquipUnEquip tests again on a click.
    btn_equip->selected = owned && !IsTypeWornElsewhere();
    // An accessory that is not owned is priced as if at enchant 0. No value means that it cannot
    // be enchanted further, which is shown as MAX.
    auto needed = tcSelect->EnchantCopies(owned ? owned->enchant : 0);
    if (needed) {
        btn_enchant->SetPriceText(CopiesText(owned ? owned->count : 0, *needed), Thing::Of(*tcSelect).look.icon);
    } else {
        btn_enchant->SetPriceText("MAX");
    }
    // The order of the tests matters: owned and needed are read only once both are known to exist.
    // With 3 copies held and 5 needed, the button and its mark stay off; with 5 they come on.
    btn_enchant->selected = owned && needed && owned->count >= *needed;
    obj_pipmark->SetActive(btn_enchant->selected);
}

// An empty slot falls back to the first row of the table, so the table must have at least one.
// Only this way of choosing scrolls the list; Choose leaves it where the player has it.
void RuzazEquipmentDetailPopup::SetRuzazEquipmentDetailPopup(int equip_idx) {
    choosen_equip_idx = equip_idx;
    tcSelect = WornIn(equip_idx);
    if (!tcSelect) tcSelect = TableMgr::GetAllList<tc_ruzaz_equipment>()[0];
    Refresh();
    scrollView->ScrollToChosen();
}

void RuzazEquipmentDetailPopup::Choose(int tid) {
    tcSelect = TableMgr::Get<tc_ruzaz_equipment>(tid);
    Refresh();
}

void RuzazEquipmentDetailPopup::OnClickEquipUnEquip() {
    if (!Owned()) return Refuse("보유하지 않은 장신구입니다.");
    // Tested before the type clash, so that taking off is not refused because of another slot. The
    // popup stays open after this request, unlike after equipping.
    if (IsWornHere()) return void(Network::SendUnEquipRuzazEquipment(tcSelect->TID));
    if (IsTypeWornElsewhere()) return Refuse("같은 타입의 장신구는 한개만 장착이 가능합니다.");
    // The reply comes later, and by then the player may have chosen something else. The popup
    // closes only if both the accessory and the slot are still those of the request.
    auto close = [this, asked = std::pair(tcSelect, choosen_equip_idx)] {
        if (asked == std::pair(tcSelect, choosen_equip_idx)) CloseUI();
    };
    Network::SendEquipRuzazEquipment(tcSelect->TID, choosen_equip_idx)
        .Then({AppManager::I().here, Callback<>(shown, close)});
}

void RuzazEquipmentDetailPopup::OnClickEnchant() {
    auto owned = Owned();
    // The maximum is tested first, as needed has no value there and the next test reads it. For an
    // accessory not owned, enchant 0 is assumed and the second refusal applies.
    auto needed = tcSelect->EnchantCopies(owned ? owned->enchant : 0);
    if (!needed) return Refuse("최대 강화입니다.");
    if (!owned || owned->count < *needed) return Refuse("장신구가 부족합니다.");
    // The effect plays on the icon of the chosen accessory, so it is left out if another one has
    // been chosen before the reply.
    auto celebrate = [this, asked = tcSelect] {
        if (asked == tcSelect) PlayEffect(GrowthEffect::FxEnchantSuccess, detail->Icon(), SOUND::breaklimit);
    };
    Network::SendEnchantRuzazEquipment(tcSelect->TID).Then({shown, celebrate});
}

// ---- Stats for owning accessories ----

// Lists the stats for owning accessories, as sums for each tier and for all.
class RuzazEquipmentStatInfoPopup : public UIBase {
    COMPONENT(RuzazEquipmentStatInfoPopup, tiers, total)

private:
    void OnShow() override;

    Ref<GainList> tiers, total;
};

// The colour for the number of owned accessories of a tier: grey for none, gold for all five.
static std::string GetCountColor(int count) {
    // A count outside 0 to 5 yields no text, so the tier's line then has only its name and stat.
    // Counts 1 to 4 share the third colour.
    if (count < 0 || count > 5) return "";
    const char* color = count == 0 ? "#9A9A91" : count == 5 ? "#ECCB3F" : "#F0EED7";
    return fmt::format("<color={}>{}</color>", color, LocalizeHelper::Format("{0}개", count));
}

// The description of the stat, with this value.
static std::string Described(StatGain gain) {
    auto row = TableMgr::Get<tc_stat>(gain.type);
    return row ? LocalizeHelper::Format(row->DESC, UserInfoExtension::GetStatValue(gain.type, gain.value)) : "";
}

void RuzazEquipmentStatInfoPopup::OnShow() {
    UIBase::OnShow();
    // The first row's type names every line and both kinds of sum. Values are added without
    // comparing types, so the figures rely on all accessories with a stat sharing that type.
    StatGain sum{TableMgr::GetAllList<tc_ruzaz_equipment>()[0]->HAVE_STAT_TYPE};
    std::vector<Gain> lines;
    for (int tier = 1; tier <= Const::MAX_TIER; ++tier) {
        StatGain ofTier{sum.type};
        int kinds = 0;
        for (auto& owned : User().ruzazEquipmentInfos) {
            auto row = TableMgr::Get<tc_ruzaz_equipment>(owned->tid);
            // Rows without a stat are left out of the count as well as the sum.
            if (!row || row->TIER != tier || row->HAVE_STAT_TYPE == eUserStatType::none) continue;
            // Two accessories of a tier that give 3 and 5 make 8 for the tier with a count of 2,
            // and add 8 to the total.
            ofTier.value += row->HaveStat(owned->enchant).value;
            ++kinds;
        }
        sum.value += ofTier.value;
        // A tier with nothing owned still gets its line, with a count of 0.
        lines.push_back({.name = fmt::format("{} {} {}", RewardInfoExtension::GetTierName(tier, true),
                                             GetCountColor(kinds), UserInfoExtension::GetStatName(sum.type)),
                         .now = Described(ofTier)});
    }
    tiers->SetItems(lines);
    Gain all = Gain::Of(sum, "합계");
    // Replaces the text made by Gain::Of, so that the total is worded like the tier lines.
    all.now = Described(sum);
    total->SetItems({all});
}

// ---- The page ----

// The accessory page of the inventory: what the butler wears in the active preset, with buttons to change it.
class RuzazEquipmentInfoPopup : public Component {
    COMPONENT(RuzazEquipmentInfoPopup, presets, myEquipSlot, obj_empty)
    ACTIONS(RuzazEquipmentInfoPopup, OnClickMyEquipSlot, OnClickStats)

public:
    void OnClickMyEquipSlot(int equip_idx);
    void OnClickStats() { AppManager::I().OpenUI(folder + "RuzazEquipmentStatInfoPopup"); }

private:
    void OnShow() override;
    void Refresh();

    Ref<PresetBar> presets;
    // For each slot, either the accessory or the sign for an empty slot is shown.
    std::vector<Ref<GearDetail>> myEquipSlot;
    std::vector<Ref<Object>> obj_empty;
};

void RuzazEquipmentInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void RuzazEquipmentInfoPopup::Refresh() {
    presets->Offer(User().userRuzazEquipmentInfo, Network::SendSetRuzazEquipmentPreset);
    for (size_t slot = 0; slot < myEquipSlot.size(); ++slot) {
        auto worn = WornIn(int(slot));
        // Both lists come from the layout and are matched by position. at() throws if there are
        // fewer empty signs than slots.
        obj_empty.at(slot)->SetActive(!worn);
        myEquipSlot[slot]->SetActive(bool(worn));
        if (worn) myEquipSlot[slot]->Show(*worn);
    }
}

void RuzazEquipmentInfoPopup::OnClickMyEquipSlot(int equip_idx) {
    auto* choice = AppManager::I().OpenUI<RuzazEquipmentDetailPopup>(folder + "RuzazEquipmentDetailPopup");
    // The popup learns its slot only from this call, so it must follow each opening.
    if (choice) choice->SetRuzazEquipmentDetailPopup(equip_idx);
}
