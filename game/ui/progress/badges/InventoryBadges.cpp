// The badges of the bag and the profile.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/NewMarks.h"

namespace {

using namespace badges;

// Slot and hero are fixed when the rules are built, so one function serves the weapon and cherish
// badges of all four heroes.
Question NewGear(eEquipSlotType slot, ePlayerType hero) {
    return [=](const Facts& f) {
        return Exists(f.user.equipmentInfos, [=](auto& gear) {
            auto row = TableMgr::Get<tc_equipment>(gear->tid);
            return row && row->SLOT_TYPE == slot && row->PLAYER_TYPE == hero &&
                   NewMarks::IsNew(eRewardMainType::equipment, gear->tid);
        });
    };
}

bool OrnamentCopies(const Facts& f) {
    // A record alone isn't enough: its count must be above 0 and its tid must have a row in the
    // table.
    return Exists(f.user.zirevInfos, [](auto& held) { return held->count > 0 && TableMgr::Get<tc_zirev>(held->tid); });
}

// Goes by the player's records alone: one artifact whose `open` is unset is enough.
bool UnopenedArtifact(const Facts& f) {
    return Exists(f.user.artifactInfos, [](auto& artifact) { return !artifact->open; });
}

bool NewAccessoryOrEnchant(const Facts& f) {
    return Exists(f.user.ruzazEquipmentInfos, [](auto& held) {
        auto row = TableMgr::Get<tc_ruzaz_equipment>(held->tid);
        // When EnchantCopies gives no cost, there is no next step, and just the new mark can light
        // the badge.
        return row && (NewMarks::IsNew(eRewardMainType::ruzaz_equipment, held->tid) ||
                       Covers(held->count, row->EnchantCopies(held->enchant)));
    });
}

// Compares the pieces owned with those in the active preset. Without that preset the badge stays
// off. Another piece for a slot that is already filled doesn't light it, whatever its quality.
bool PieceForEmptySlot(const Facts& f) {
    auto preset = FindHeld<EquipPuzzlePiecePresetInfo>(f.user, int(f.user.userPuzzlePieceEquipInfo.activePresetID));
    return preset && Exists(f.user.puzzlePieceInfos, [&](auto& piece) {
               auto row = TableMgr::Get<tc_puzzle_piece>(piece->tid);
               // Uses `row` without a test of its own. It runs only from the next statement, after
               // `row` has been tested there, so that order must stay.
               auto isThere = [&](auto& in) { return in->puzzle_tid == row->PUZZLE_TID && in->slot == row->SLOT; };
               // A piece counts as long as no equipped entry matches both its puzzle and its slot;
               // the same slot of another puzzle doesn't matter.
               return row && !Exists(preset->equipPuzzlePieceInfos, isThere);
           });
}

// Pictures and frames share one list and are told apart by the TYPE of their row, so a new frame
// lights just the frame's badge.
Question NewProfilePicture(ePlayerIconType type) {
    return [=](const Facts& f) {
        return Exists(f.user.playerIconInfos, [=](auto& held) {
            auto row = TableMgr::Get<tc_player_icon>(held->tid);
            return row && row->TYPE == int(type) && NewMarks::IsNew(eRewardMainType::player_icon, held->tid);
        });
    };
}

// Gear and profile pictures have no lock; the other rules here wait until their content is open.
const Rules rules{
    {inventory_weapon_zoffle, NewGear(eEquipSlotType::weapon, ePlayerType::zoffle)},
    {inventory_weapon_dorvik, NewGear(eEquipSlotType::weapon, ePlayerType::dorvik)},
    {inventory_weapon_pelmora, NewGear(eEquipSlotType::weapon, ePlayerType::pelmora)},
    {inventory_weapon_quillo, NewGear(eEquipSlotType::weapon, ePlayerType::quillo)},
    {inventory_cherish_zoffle, NewGear(eEquipSlotType::cherish, ePlayerType::zoffle)},
    {inventory_cherish_dorvik, NewGear(eEquipSlotType::cherish, ePlayerType::dorvik)},
    {inventory_cherish_pelmora, NewGear(eEquipSlotType::cherish, ePlayerType::pelmora)},
    {inventory_cherish_quillo, NewGear(eEquipSlotType::cherish, ePlayerType::quillo)},
    {inventory_zirev, OrnamentCopies, Unlock::zirev},
    {inventory_artifact, UnopenedArtifact, Unlock::artifact},
    {inventory_ruzaz_equipment, NewAccessoryOrEnchant, Unlock::ruzaz_equipment},
    {puzzle, PieceForEmptySlot, Unlock::puzzle},
    {userinfo_player_icon, NewProfilePicture(ePlayerIconType::icon)},
    {userinfo_player_icon_frame, NewProfilePicture(ePlayerIconType::frame)},
};

}  // namespace
