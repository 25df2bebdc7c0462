// Weapons, keepsakes, ornaments, butlers and their accessories. Combining butlers and accessories is in
// CombineCalls.cpp.
#include "game/records/calls/GearCalls.h"

#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "server/Calls.h"
#include "server/Growth.h"

using enum eQuestActionType;

// ---- Weapons and keepsakes ----

static Shared<EquipmentInfo> Piece(const Caller& caller, int tid) {
    // The tid comes from the request, so this lookup also proves that the user holds the piece.
    // Callers can use the result without a null test.
    return Require(FindHeld<EquipmentInfo>(caller.user, tid), eResult::not_have_equipment);
}

// Whether a piece is for the hero and the slot of the request.
static bool Fits(const tc_equipment& row, const auto& request) {
    // Both values come from the table row, so a request that names the wrong slot or hero for its
    // piece is refused.
    return row.SLOT_TYPE == request.slotType && row.PLAYER_TYPE == request.playerType;
}

// Ownership is proved first, then the row decides which hero's record changes. That record has one
// place for a weapon and one for a keepsake, so putting on one leaves the other as it was.
static EquipEquipmentRes EquipEquipment(Caller& caller, const EquipEquipmentReq& request) {
    auto& row = Row<tc_equipment>(Piece(caller, request.tid)->tid);
    Require(Fits(row, request), eResult::invalid_request);
    // A hero who has not worn anything yet has no record, so one is made here.
    auto worn = HeldOrNew<PlayerEquipmentInfo>(caller.user, row.PLAYER_TYPE);
    (row.SLOT_TYPE == eEquipSlotType::weapon ? worn->weapon : worn->cherish) = row.TID;
    return {.equipInfo = worn};
}

// The enchant level is handed to BuyLevels, which raises it in place and returns the number of
// levels bought. That number, not the requested count, goes to the quests, under a different
// action for weapons and keepsakes.
static EnchantEquipmentRes EnchantEquipment(Caller& caller, const EnchantEquipmentReq& request) {
    auto piece = Piece(caller, request.tid);
    auto& row = Row<tc_equipment>(piece->tid);
    int levels = BuyLevels(caller, row.Price(), piece->enchant, request.count, eResult::max_enchant_equipment);
    caller.Count(row.SLOT_TYPE == eEquipSlotType::weapon ? 무기강화하기 : 애장품강화하기, levels);
    return {.equipmentInfo = piece};
}

// Combines all complete sets of a piece into copies of the next piece. If there was any, adds the piece to `used`.
static void Combine(Caller& caller, const tc_equipment& row, Records<EquipmentInfo>& used) {
    // This is null for a piece the user has never held, which CombineEquipmentAll can meet because
    // it walks the whole table.
    auto piece = FindHeld<EquipmentInfo>(caller.user, row.TID);
    auto copies = row.CombineCopies();
    // The division rounds down, so incomplete sets stay with the user. With 5 copies to a set, 17
    // copies make 3 sets and leave 2. A piece that isn't held or has no combining number gives 0
    // sets.
    int64_t sets = piece && copies ? piece->count / *copies : 0;
    // Nothing is added to the list here, and both callers take an empty list to mean that there
    // weren't enough copies.
    if (sets == 0) return;
    piece->count -= sets * *copies;
    used.push_back(piece);
    // CombinesInto is dereferenced only after at least one set was found. One copy of the next
    // piece is granted for each set.
    caller.Grant(RewardInfo{int(eRewardMainType::equipment), row.CombinesInto()->TID, sets});
    caller.Count(row.SLOT_TYPE == eEquipSlotType::weapon ? 무기합성하기 : 애장품합성하기, sets);
    // Each set counts twice: above for its own kind, and here for quests that accept either kind.
    caller.Count(무기혹은애장품합성하기, sets);
}

static CombineEquipmentRes CombineEquipment(Caller& caller, const CombineEquipmentReq& request) {
    // Unlike the call for all pieces, this one combines a single step: the granted copies stay as
    // they are, even if they make up a full set themselves.
    auto& row = Row<tc_equipment>(Piece(caller, request.tid)->tid);
    Require(Fits(row, request), eResult::invalid_request);
    CombineEquipmentRes reply;
    Combine(caller, row, reply.equipmentInfos);
    Require(!reply.equipmentInfos.empty(), eResult::not_enough_equipment);
    return reply;
}

// Rows are in ascending order, so the results are combined further.
static CombineEquipmentAllRes CombineEquipmentAll(Caller& caller, const CombineEquipmentAllReq& request) {
    CombineEquipmentAllRes reply;
    // With 5 copies to a set at both steps, 25 copies of one piece become 5 of the next, and those
    // become 1 of the piece after it. Walking the rows in another order would leave such new sets
    // uncombined.
    for (auto& row : TableMgr::GetAllList<tc_equipment>()) {
        if (Fits(*row, request)) Combine(caller, *row, reply.equipmentInfos);
    }
    Require(!reply.equipmentInfos.empty(), eResult::not_enough_equipment);
    return reply;
}

// ---- Ornaments ----

static Shared<ZirevInfo> Ornament(const Caller& caller, int tid) {
    return Require(FindHeld<ZirevInfo>(caller.user, tid), eResult::not_have_zirev);
}

// Makes `count` attempts, fewer if the copies run out or the highest level is reached.
static EnchantZirevRes EnchantZirev(Caller& caller, const EnchantZirevReq& request) {
    // Bounds the work of one request, since the loop below rolls once per try.
    constexpr int mostTries = 1000;
    auto ornament = Ornament(caller, request.tid);
    auto& row = Row<tc_zirev>(ornament->tid);
    int copies = tc_const::Value("enchant_zirev_count");
    Require(request.count > 0 && request.count <= mostTries, eResult::invalid_request);
    Require(ornament->enchant < row.MAX_LEVEL, eResult::max_enchant_zirev);
    // Together with the two checks above, this ensures that the loop makes at least one try.
    // Otherwise the request fails with the reason that applies.
    Require(ornament->count >= copies, eResult::not_enough_zirev);

    int before = ornament->enchant;
    int tries = 0;
    for (; tries < request.count && ornament->count >= copies && ornament->enchant < row.MAX_LEVEL; ++tries) {
        // The copies are used up before the roll, so a failed try costs as much as a successful
        // one. If a try takes 10 copies, 25 copies allow 2 tries and leave 5, even if more were
        // requested.
        ornament->count -= copies;
        // The chance is looked up anew for the current level, so a success changes the odds of the
        // next try.
        if (Succeeds(caller, row.Chance(ornament->enchant))) ++ornament->enchant;
    }
    // Tries are counted, not successes. The reply, in contrast, reports success if at least one
    // try raised the level.
    caller.Count(그루트강화하기, tries);
    return {.zirevInfos = {ornament}, .isSuccess = ornament->enchant > before};
}

// Only an ornament at its highest level can be exchanged, since below that level its copies still
// serve for enchanting. The ornament and its level stay; just the copies go.
static ExchangeZirevRes ExchangeZirev(Caller& caller, const ExchangeZirevReq& request) {
    auto ornament = Ornament(caller, request.tid);
    auto& row = Row<tc_zirev>(ornament->tid);
    Require(ornament->enchant >= row.MAX_LEVEL, eResult::not_max_level_zirev);
    // The exchange empties the count and hands back the old one, so all copies go at once. A count
    // of 0 fails the check.
    int64_t copies = Require(std::exchange(ornament->count, 0), eResult::not_enough_zirev);
    caller.Grant(eSubTypeResource::diamond, row.ExchangeValue(copies));
    return {.zirevInfos = {ornament}};
}

// ---- Butlers ----

static Shared<RuzazInfo> Butler(const Caller& caller, int tid) {
    return Require(FindHeld<RuzazInfo>(caller.user, tid), eResult::not_have_ruzaz);
}

static EnchantRuzazRes EnchantRuzaz(Caller& caller, const EnchantRuzazReq& request) {
    auto butler = Butler(caller, request.tid);
    auto price = Row<tc_ruzaz>(butler->tid).Price();
    int levels = BuyLevels(caller, price, butler->enchant, request.count, eResult::max_enchant_ruzaz);
    // The butler's tid goes along with the count, so that quests can ask for a certain butler.
    caller.Count(집사레벨업하기, levels, butler->tid);
    return {.ruzazInfo = butler};
}

static BreakLimitRuzazRes BreakLimitRuzaz(Caller& caller, const BreakLimitRuzazReq& request) {
    auto butler = Butler(caller, request.tid);
    // The number of copies needed depends on the current break limit, so it must be read before
    // the increment below. The two results tell apart a butler who can't go further and a lack of
    // copies.
    UseCopies(butler->count, Row<tc_ruzaz>(butler->tid).BreakLimitCopies(butler->breaklimit),
              eResult::max_breaklimit_ruzaz, eResult::not_enough_ruzaz);
    ++butler->breaklimit;
    caller.Count(집사초월하기, 1, butler->tid);
    return {.ruzazInfo = butler};
}

static LockRuzazRes LockRuzaz(Caller& caller, const LockRuzazReq& request) {
    auto butler = Butler(caller, request.tid);
    // The request doesn't say which state is wanted, so sending it twice restores the first state.
    butler->Lock = !butler->Lock;
    return {.ruzazInfo = butler};
}

// ---- Accessories ----

static Shared<RuzazEquipmentInfo> Accessory(const Caller& caller, int tid) {
    return Require(FindHeld<RuzazEquipmentInfo>(caller.user, tid), eResult::not_have_ruzaz_equipment);
}

static EquipRuzazEquipmentRes EquipRuzazEquipment(Caller& caller, const EquipRuzazEquipmentReq& request) {
    auto& row = Row<tc_ruzaz_equipment>(Accessory(caller, request.tid)->tid);
    // Slots are numbered from 0, so the maximum itself is already out of range.
    Require(request.equip_idx >= 0 && request.equip_idx < Const::MAX_EQUIP_RUZAZ_EQUIPMENT, eResult::invalid_request);
    auto preset = ActivePreset(caller.user, caller.user.userRuzazEquipmentInfo);
    auto isInSlot = [&](auto& worn) { return worn->equip_idx == request.equip_idx; };
    // An accessory can be worn once per preset, and so can a type. The slot being filled is exempt
    // from the type rule, because its accessory is about to be replaced. If slot 0 holds type 1
    // and slot 1 holds type 2, another accessory of type 1 fits in slot 0 but not in slot 1.
    for (auto& worn : preset->equipInfos) {
        Require(worn->tid != row.TID, eResult::already_equip_ruzaz_equipment);
        Require(isInSlot(worn) || Row<tc_ruzaz_equipment>(worn->tid).TYPE != row.TYPE,
                eResult::already_equip_same_type_ruzaz_equipment);
    }
    // Overwrites the accessory in an occupied slot or adds an entry for an empty one, so a slot
    // has no second entry.
    FindOrAdd(preset->equipInfos, isInSlot, {request.equip_idx})->tid = row.TID;
    return {.equip_tid = row.TID, .preset = preset};
}

static UnEquipRuzazEquipmentRes UnEquipRuzazEquipment(Caller& caller, const UnEquipRuzazEquipmentReq& request) {
    auto preset = ActivePreset(caller.user, caller.user.userRuzazEquipmentInfo);
    // erase_if returns how many entries it removed, and 0 fails the check. Only the active preset
    // is searched, so an accessory worn in another preset stays there.
    Require(std::erase_if(preset->equipInfos, [&](auto& worn) { return worn->tid == request.tid; }),
            eResult::not_equip_ruzaz_equipment);
    caller.Count(집사장신구해제하기);
    return {.target_tid = request.tid, .preset = preset};
}

static EnchantRuzazEquipmentRes EnchantRuzazEquipment(Caller& caller, const EnchantRuzazEquipmentReq& request) {
    auto accessory = Accessory(caller, request.tid);
    // As with break limits, the copies needed are those for the present level, so the level rises
    // only after they are used.
    UseCopies(accessory->count, Row<tc_ruzaz_equipment>(accessory->tid).EnchantCopies(accessory->enchant),
              eResult::max_enchant_ruzaz_equipment, eResult::not_enough_ruzaz_equipment);
    ++accessory->enchant;
    caller.Count(집사장신구강화하기);
    return {.ruzazEquipmentInfo = accessory, .ruzazEquipmentInfos = {accessory}};
}

static LockRuzazEquipmentRes LockRuzazEquipment(Caller& caller, const LockRuzazEquipmentReq& request) {
    auto accessory = Accessory(caller, request.tid);
    accessory->Lock = !accessory->Lock;
    return {.ruzazEquipmentInfo = accessory};
}

// The handlers are static, so this list is what makes them reachable from outside. A new handler
// must be added here too.
static const Calls calls{EquipEquipment,    EnchantEquipment,    CombineEquipment,      CombineEquipmentAll,
                         EnchantZirev,      ExchangeZirev,       EnchantRuzaz,          BreakLimitRuzaz,
                         LockRuzaz,         EquipRuzazEquipment, UnEquipRuzazEquipment, EnchantRuzazEquipment,
                         LockRuzazEquipment};
