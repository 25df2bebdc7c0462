/*
 * Lists one hero's pieces of one slot type and sends the requests to equip, enchant and combine
 * them. ChooseWorn and Choose set tcSelect, then Refresh redraws the grid and the combine buttons
 * and ends in RefreshChosen, which redraws what depends on the chosen piece. The click handlers
 * check the same conditions that the drawing uses, and refuse with a text if they fail. OnShow has
 * to come before any drawing, because it sets the hero and the piece.
 */
#include "game/net/GearCalls.h"
#include "game/tables/GearTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GearDetail.h"
#include "game/ui/progress/PipmarkManager.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/NewMarks.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// The weapon page of the inventory: the weapons of one hero, and the chosen one with buttons to equip, enchant and
// combine it. With other parameters in its template, the same class is the keepsake page. It only stores which hero and
// which piece are chosen; everything else is read from the player's state.
class WeaponInfoPopup : public Component {
    COMPONENT(WeaponInfoPopup, slotType, notOwnedText, alreadyWornText, nothingToCombineText, toggles, badges,
              scrollView, detail, btn_equip, btn_enchant, btn_combine, btn_combine_all)
    ACTIONS(WeaponInfoPopup, RefreshChosen, OnChangeCategory, Choose, OnClickEquip, OnClickCombine, OnClickCombineAll)

public:
    void RefreshChosen();
    // Lists the pieces of a hero, and chooses the one that he wears, or else the best one that the player owns.
    void OnChangeCategory(int hero);
    void Choose(int tid);
    void OnClickEquip();
    void OnClickCombine();
    void OnClickCombineAll();

private:
    void OnCreate() override;
    void OnShow() override;
    void Refresh();
    void ChooseWorn();

    std::vector<Shared<const tc_equipment>> Pieces() const;
    int WornTid() const;
    bool CanCombineAny() const;

    eEquipSlotType slotType = eEquipSlotType::weapon;
    std::string notOwnedText, alreadyWornText, nothingToCombineText;

    std::vector<Ref<Button>> toggles;
    std::vector<Ref<PipmarkAttacher>> badges;
    Ref<ThingGrid> scrollView;
    Ref<GearDetail> detail;
    Ref<Button> btn_equip, btn_combine, btn_combine_all;
    Ref<LevelUpButton> btn_enchant;

    ePlayerType playerType{};
    // Dereferenced without a check by the drawing methods and the click handlers, so it must be
    // set before any of them runs.
    Shared<const tc_equipment> tcSelect;
};

static Shared<EquipmentInfo> Owned(const tc_equipment& piece) {
    return FindHeld<EquipmentInfo>(User(), piece.TID);
}

// A piece without a number of copies can't be combined at all. Having exactly the number is
// enough: if 5 are needed, a count of 5 passes and 4 doesn't.
static bool CanCombine(const tc_equipment& piece) {
    auto owned = Owned(piece);
    auto copies = piece.CombineCopies();
    return owned && copies && owned->count >= *copies;
}

// ---- What the player has ----

std::vector<Shared<const tc_equipment>> WeaponInfoPopup::Pieces() const {
    std::vector<Shared<const tc_equipment>> pieces;
    for (auto& row : TableMgr::GetAllList<tc_equipment>()) {
        if (row->SLOT_TYPE == slotType && row->PLAYER_TYPE == playerType) pieces.push_back(row);
    }
    return pieces;
}

// Gives 0 if the hero has no equipment record. ChooseWorn then finds no row for it and falls back
// to the best piece.
int WeaponInfoPopup::WornTid() const {
    auto worn = FindHeld<PlayerEquipmentInfo>(User(), playerType);
    if (!worn) return 0;
    return slotType == eEquipSlotType::weapon ? worn->weapon : worn->cherish;
}

bool WeaponInfoPopup::CanCombineAny() const {
    return std::ranges::any_of(Pieces(), [](auto& piece) { return CanCombine(*piece); });
}

// ---- Drawing ----

void WeaponInfoPopup::OnCreate() {
    using enum ePipmarkType;
    // The badges take consecutive types from this one on, so their order must match that of the
    // enum: the second badge gets the first type plus 1.
    int type = int(slotType == eEquipSlotType::weapon ? inventory_weapon_zoffle : inventory_cherish_zoffle);
    for (auto& badge : badges) badge->SetType(ePipmarkType(type++));
}

void WeaponInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Set directly, because OnChangeCategory does nothing if the hero stays the same, and each
    // showing needs a new choice.
    playerType = ePlayerType::zoffle;
    ChooseWorn();
}

void WeaponInfoPopup::Refresh() {
    // Heroes count from 1, so the first toggle stands for the hero with value 1, and the toggles
    // must be in the order of ePlayerType.
    for (int hero = 1; auto& toggle : toggles) toggle->selected = hero++ == int(playerType);
    scrollView->Show(Thing::OfAll(Pieces()), tcSelect->TID);
    btn_combine->selected = CanCombine(*tcSelect);
    btn_combine_all->selected = CanCombineAny();
    RefreshChosen();
}

void WeaponInfoPopup::RefreshChosen() {
    int tid = tcSelect->TID;
    auto owned = Owned(*tcSelect);
    auto price = tcSelect->Price();
    // Offer also returns the level that the details show, so it has to run before detail->Show.
    // The purchase holds its own copy of the tid and stays with the offered piece even if tcSelect
    // changes.
    int level = btn_enchant->Offer({.key = tid,
                                    .price = price,
                                    .level = owned ? owned->enchant : 0,
                                    .refusal = owned ? "" : notOwnedText,
                                    .buy = [tid](int count) { return Network::SendEnchantEquipment(tid, count); }});
    detail->Show(Thing::Of(*tcSelect), *tcSelect, level, price.Top());
    btn_equip->selected = owned && tid != WornTid();
}

// ---- What the player does ----

void WeaponInfoPopup::ChooseWorn() {
    tcSelect = TableMgr::Get<tc_equipment>(WornTid());
    if (!tcSelect) tcSelect = BestHeld<EquipmentInfo>(User(), Pieces());
    Refresh();
    // Comes after Refresh, which tells the grid the chosen piece.
    scrollView->ScrollToChosen();
}

void WeaponInfoPopup::OnChangeCategory(int hero) {
    // The exchange stores the new hero and returns the old one. Pressing the current hero's toggle
    // thus keeps the chosen piece.
    if (std::exchange(playerType, ePlayerType(hero)) != ePlayerType(hero)) ChooseWorn();
}

void WeaponInfoPopup::Choose(int tid) {
    tcSelect = TableMgr::Get<tc_equipment>(tid);
    Refresh();
}

void WeaponInfoPopup::OnClickEquip() {
    int tid = tcSelect->TID;
    if (!Owned(*tcSelect)) return Refuse(notOwnedText);
    if (tid == WornTid()) return Refuse(alreadyWornText);
    Network::SendEquipEquipment(tid, slotType, playerType).Then([tid] {
        NewMarks::Clear(eRewardMainType::equipment, tid);
    });
}

void WeaponInfoPopup::OnClickCombine() {
    if (!CanCombine(*tcSelect)) return Refuse(nothingToCombineText);
    // Remembers the piece of the request. If the player has chosen another one by the time this
    // runs, no effect plays on the wrong icon.
    auto celebrate = [this, asked = tcSelect] {
        if (asked == tcSelect) PlayEffect(GrowthEffect::FxCombine, detail->Icon());
    };
    Network::SendCombineEquipment(tcSelect->TID, slotType, playerType).Then({shown, celebrate});
}

void WeaponInfoPopup::OnClickCombineAll() {
    if (!CanCombineAny()) return Refuse(nothingToCombineText);
    // The effect belongs to the whole list and plays in any case, but the choice moves only if the
    // player hasn't chosen another piece meanwhile.
    auto celebrate = [this, asked = tcSelect] {
        PlayEffect(GrowthEffect::FxCombineAll, *scrollView->Host().Parent(), SOUND::combine_all);
        if (asked == tcSelect) ChooseWorn();
    };
    Network::SendCombineEquipmentAll(slotType, playerType).Then({shown, celebrate});
}
