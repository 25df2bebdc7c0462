/*
 * Builds the look of the things a player can own and shows them in slots and grids. Thing::Of
 * picks the record type for a kind, HeldThing looks the record up, and the Mark overload for that
 * type adds what depends on the user's data, such as worn, locked or ready. ThingGrid collects the
 * new things that have been on screen, and clears their marks once they leave the list or the grid
 * hides.
 */
#include "game/ui/widgets/ThingSlot.h"

#include "engine/ui/Button.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/NewMarks.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/PlayerInfoExtension.h"
#include "game/userdata/queries/PresetInfoExtension.h"

// ---- The look of each kind of item ----

namespace {

PlayerEquipInfo Party() {
    return PresetInfoExtension::GetPlayerEquipInfoFromPreset(User(), User().userPlayerEquipInfo.activePresetID);
}

// Shows the number of copies and, if there is a next step, how many it needs.
void ShowCopies(ItemLook& look, int64_t count, std::optional<int> needed) {
    // With 3 copies and 5 needed the text is "3/5" and the item isn't ready; from 5 copies on it
    // is. Without a next step, only the count shows and the item is never ready.
    look.countText = UICommonMethod::GetResourceUnit(BigInteger(count));
    if (needed) look.countText += fmt::format("/{}", *needed);
    look.isReady = needed && count >= *needed;
}

void Mark(ItemLook& look, const EquipmentInfo& gear) {
    auto row = TableMgr::Get<tc_equipment>(gear.tid);
    if (!row) return;
    // What is worn is stored under the row's PLAYER_TYPE, so equipment without a row gets no marks
    // at all.
    auto worn = FindHeld<PlayerEquipmentInfo>(User(), row->PLAYER_TYPE);
    look.isWorn = worn && (worn->weapon == gear.tid || worn->cherish == gear.tid);
    ShowCopies(look, gear.count, row->CombineCopies());
}

void Mark(ItemLook& look, const RuzazEquipmentInfo& accessory) {
    auto row = TableMgr::Get<tc_ruzaz_equipment>(accessory.tid);
    auto preset = FindHeld<RuzazEquipmentPreset>(User(), int(User().userRuzazEquipmentInfo.activePresetID));
    look.isWorn = preset && Find(preset->equipInfos, [&](auto& worn) { return worn->tid == accessory.tid; });
    look.isLocked = accessory.Lock;
    // Worn and locked don't depend on the row, so they are set even if it is missing. Only the
    // copies need it.
    if (row) ShowCopies(look, accessory.count, row->EnchantCopies(accessory.enchant));
}

void Mark(ItemLook& look, const PlayerInfo& hero) {
    look.isWorn = PlayerInfoExtension::IsEquipPlayer(Party(), hero.tid);
    if (auto row = TableMgr::Get<tc_player>(hero.tid))
        ShowCopies(look, hero.count, row->BreakLimitCopies(hero.breaklimit));
}

void Mark(ItemLook& look, const RuzazInfo& butler) {
    look.isWorn = PlayerInfoExtension::IsEquipRuzaz(Party(), butler.tid);
    look.isLocked = butler.Lock;
    if (auto row = TableMgr::Get<tc_ruzaz>(butler.tid))
        ShowCopies(look, butler.count, row->BreakLimitCopies(butler.breaklimit));
}

void Mark(ItemLook& look, const ZirevInfo& ornament) {
    // A single copy is enough to be ready, and no count text is set.
    look.isReady = ornament.count > 0;
}

void Mark(ItemLook& look, const PuzzlePieceInfo& piece) {
    auto preset = FindHeld<EquipPuzzlePiecePresetInfo>(User(), int(User().userPuzzlePieceEquipInfo.activePresetID));
    look.isWorn =
        preset && Find(preset->equipPuzzlePieceInfos, [&](auto& placed) { return placed->piecce_tid == piece.tid; });
    // No needed number is passed, so a piece shows its bare count and never becomes ready.
    ShowCopies(look, piece.count, {});
    if (auto row = TableMgr::Get<tc_puzzle_piece>(piece.tid)) look.tier = row->TIER;
}

// Catches the records without marks, here StickerInfo and PlayerIconInfo. An overload for another
// record has to stand above HeldThing, or this one is chosen without any error.
void Mark(ItemLook&, const auto&) {}

template <class Record>
Thing HeldThing(const char* word, int tid) {
    auto held = FindHeld<Record>(User(), tid);
    // A thing that isn't held gets a record with just its tid, so that Mark can still look up its
    // row and the copies needed.
    Record record = held ? *held : Record{.tid = tid};
    // The item of an unheld thing isn't made from that record: its enchant would then have a
    // value, and the popup would show the stats of an owned item.
    OwnedItem item = held ? OwnedItem::Of(record) : OwnedItem{{kindOf<Record>, tid}};
    Thing thing{item, item.Look(), fmt::format("{}_{}", word, tid), tid};
    Mark(thing.look, record);
    thing.look.isOwned = bool(held);
    // Has to follow Mark, which sets isWorn: a worn thing is not shown as new.
    thing.look.isNew = held && !thing.look.isWorn && NewMarks::IsNew(kindOf<Record>, tid);
    return thing;
}

}  // namespace

Thing Thing::Of(eRewardMainType kind, int tid) {
    if (tid == 0) return {};
    switch (kind) {
        case eRewardMainType::equipment: {
            auto row = TableMgr::Get<tc_equipment>(tid);
            // Equipment without a row is named as a weapon.
            bool isCherished = row && row->SLOT_TYPE == eEquipSlotType::cherish;
            return HeldThing<EquipmentInfo>(isCherished ? "cherish" : "weapon", tid);
        }
        case eRewardMainType::ruzaz_equipment:
            return HeldThing<RuzazEquipmentInfo>("accessory", tid);
        case eRewardMainType::player:
            return HeldThing<PlayerInfo>("hero", tid);
        case eRewardMainType::ruzaz:
            return HeldThing<RuzazInfo>("butler", tid);
        case eRewardMainType::zirev:
            return HeldThing<ZirevInfo>("zirev", tid);
        case eRewardMainType::puzzle_piece:
            return HeldThing<PuzzlePieceInfo>("piece", tid);
        case eRewardMainType::sticker:
            return HeldThing<StickerInfo>("sticker", tid);
        case eRewardMainType::player_icon:
            return HeldThing<PlayerIconInfo>("icon", tid);
        default:
            // Other kinds have no record to look up here, so their look comes from the reward
            // alone.
            OwnedItem item{{kind, tid}};
            return {item, item.Look(), fmt::format("{}_{}", NameOf(kind), tid), tid};
    }
}

Thing Thing::Of(const ArtifactInfo& artifact) {
    auto item = OwnedItem::Of(artifact);
    // The key is the uid, while the name uses the tid. Two artifacts with the same tid thus share
    // a name but can be told apart by key.
    Thing thing{item, item.Look(), fmt::format("artifact_{}", artifact.tid), artifact.artifact_uid};
    auto preset = FindHeld<EquipArtifactPresetInfo>(User(), int(User().userArtifactInfo.activePresetID));
    thing.look.isWorn = preset && Find(preset->artifactEquipInfos,
                                       [&](auto& worn) { return worn->artifact_uid == artifact.artifact_uid; });
    thing.look.isLocked = artifact.Lock;
    // For an artifact, ready means that it hasn't been opened yet.
    thing.look.isReady = !artifact.open;
    return thing;
}

Thing Thing::Plain() const {
    Thing plain = *this;
    // Keeps what describes the thing itself and drops the count and the marks for worn, locked,
    // ready, new and chosen.
    plain.look = {.icon = look.icon,
                  .tier = look.tier,
                  .grade = look.grade,
                  .stars = look.stars,
                  .label = look.label,
                  .isOwned = look.isOwned};
    return plain;
}

// ---- Cells ----

void ThingSlot::SetInfo(const Thing& thing) {
    RewardSlot::SetInfo(thing.item, thing.look);
    // A slot takes the name of its thing only if it still bears the name of its class, so one that
    // was named by the screen keeps its own. The flag is needed because after the first fill the
    // name no longer matches the class.
    mTakesName = mTakesName || Host().name == Class().name;
    if (!mTakesName) return;
    Host().name = thing.name;
    Host().Get<Button>()->argument = std::to_string(thing.key);
}

void ThingGrid::Show(std::vector<Thing> things, int64_t chosen) {
    // Keeps a choice already made in the look. A `chosen` of 0 selects nothing.
    for (auto& thing : things) thing.look.isChosen = thing.look.isChosen || (chosen != 0 && thing.key == chosen);
    // Drops seen things that are no longer listed and clears their marks; those still listed wait
    // for OnHide. This must run before `things` is moved away below.
    std::erase_if(mSeen, [&](auto seen) {
        auto isSeen = [&](auto& thing) { return std::pair(thing.item.reward.kind, thing.item.reward.id) == seen; };
        if (std::ranges::any_of(things, isSeen)) return false;
        NewMarks::Clear(seen.first, seen.second);
        return true;
    });
    SetItems(std::move(things));
}

void ThingGrid::OnLateUpdate() {
    ListView::OnLateUpdate();
    // The number of cells in a row is unknown until the first layout.
    if (!Data || Host().Get<RectTransform>()->Size().x <= 0) return;
    // Taken only after the check for a layout, so a request to scroll waits until the grid has a
    // width.
    bool scrolls = std::exchange(mScrollsToChosen, false);
    for (int i = 0; i < Data->Count(); ++i) {
        auto& thing = (*Data)[i];
        // A chosen thing in group 7 scrolls to group 5, which keeps two groups above it in view.
        if (scrolls && thing.look.isChosen) ScrollToGroup(GroupOf(i) - 2);
        // A frame that scrolls records nothing as seen, since the rows are still those from before
        // the scroll. Otherwise a new thing counts as seen once its cell has a row.
        if (!scrolls && thing.look.isNew && RowOf(i)) mSeen.emplace(thing.item.reward.kind, thing.item.reward.id);
    }
}

void ThingGrid::OnHide() {
    ListView::OnHide();
    // Empties the set while taking it, so the next showing starts afresh.
    for (auto [kind, tid] : std::exchange(mSeen, {})) NewMarks::Clear(kind, tid);
}
