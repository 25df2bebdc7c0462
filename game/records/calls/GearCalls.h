// The calls for the gear of the heroes, for the butlers with their accessories, and for the zirev.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- Gear of the heroes ----

struct EquipEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EquipEquipment";
    int tid = 0;
    // A hero's slot is given by an enum, set to zero by the braces. The butler's accessories use
    // the plain number equip_idx instead.
    eEquipSlotType slotType{};
    ePlayerType playerType{};
    RECORD(EquipEquipmentReq, tid, slotType, playerType)
};
struct EquipEquipmentRes : DefaultRes {
    Shared<PlayerEquipmentInfo> equipInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EquipEquipmentRes, equipInfo, questUpdateInfo)
};

// Tid and count are enough here; slot and hero, which equipping and combining need, are left out.
struct EnchantEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EnchantEquipment";
    int tid = 0;
    int count = 0;
    RECORD(EnchantEquipmentReq, tid, count)
};
struct EnchantEquipmentRes : DefaultRes {
    Shared<EquipmentInfo> equipmentInfo;
    Shared<Spent> resourceInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnchantEquipmentRes, equipmentInfo, resourceInfo, questUpdateInfo)
};

// Has the same three fields as EquipEquipmentReq, so only the type, through its path, separates
// combining a piece from wearing it.
struct CombineEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineEquipment";
    int tid = 0;
    eEquipSlotType slotType{};
    ePlayerType playerType{};
    RECORD(CombineEquipmentReq, tid, slotType, playerType)
};
struct CombineEquipmentRes : DefaultRes {
    // A list, while EnchantEquipmentRes returns one equipmentInfo, so the handler has to loop.
    Records<EquipmentInfo> equipmentInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(CombineEquipmentRes, equipmentInfos, rewardResult, questUpdateInfo)
};

// CombineEquipmentReq without the tid: the caller names a slot and a hero type but no single
// piece.
struct CombineEquipmentAllReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineEquipmentAll";
    eEquipSlotType slotType{};
    ePlayerType playerType{};
    RECORD(CombineEquipmentAllReq, slotType, playerType)
};
// Matches CombineEquipmentRes field for field, so the same handling suits both. They are separate
// types, and a field added to one does not appear in the other.
struct CombineEquipmentAllRes : DefaultRes {
    Records<EquipmentInfo> equipmentInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(CombineEquipmentAllRes, equipmentInfos, rewardResult, questUpdateInfo)
};

// ---- Accessories of the butler ----

struct EquipRuzazEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EquipRuzazEquipment";
    int tid = 0;
    // The place is chosen only when putting an accessory on; UnEquipRuzazEquipmentReq gets by with
    // the tid.
    int equip_idx = 0;
    RECORD(EquipRuzazEquipmentReq, tid, equip_idx)
};
struct EquipRuzazEquipmentRes : DefaultRes {
    // Repeats a tid beside the preset. The reply to taking off calls its counterpart target_tid,
    // so the two cannot be read by the same name.
    int equip_tid = 0;
    Shared<RuzazEquipmentPreset> preset;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EquipRuzazEquipmentRes, equip_tid, preset, questUpdateInfo)
};

struct UnEquipRuzazEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/UnEquipRuzazEquipment";
    int tid = 0;
    RECORD(UnEquipRuzazEquipmentReq, tid)
};
struct UnEquipRuzazEquipmentRes : DefaultRes {
    int target_tid = 0;
    Shared<RuzazEquipmentPreset> preset;
    QuestUpdateInfo questUpdateInfo;
    RECORD(UnEquipRuzazEquipmentRes, target_tid, preset, questUpdateInfo)
};

// Has no count, unlike EnchantRuzazReq for the butlers, so one request cannot ask for several
// steps.
struct EnchantRuzazEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EnchantRuzazEquipment";
    int tid = 0;
    RECORD(EnchantRuzazEquipmentReq, tid)
};
// Holds both a single record and a list of the same record type, under names that differ by one
// letter. A handler that reads only one of them misses the other.
struct EnchantRuzazEquipmentRes : DefaultRes {
    Shared<RuzazEquipmentInfo> ruzazEquipmentInfo;
    Records<RuzazEquipmentInfo> ruzazEquipmentInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnchantRuzazEquipmentRes, ruzazEquipmentInfo, ruzazEquipmentInfos, questUpdateInfo)
};

// Carries no wanted state, so the lock as it stands afterwards has to be read from
// ruzazEquipmentInfo in the reply.
struct LockRuzazEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/LockRuzazEquipment";
    int tid = 0;
    RECORD(LockRuzazEquipmentReq, tid)
};
struct LockRuzazEquipmentRes : DefaultRes {
    Shared<RuzazEquipmentInfo> ruzazEquipmentInfo;
    RECORD(LockRuzazEquipmentRes, ruzazEquipmentInfo)
};

struct CombineRuzazEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineRuzazEquipment";
    // A vector keeps order and repeats: {7, 7, 9} stays three entries. Collecting the materials in
    // a set first would turn it into two.
    std::vector<int> materials;
    RECORD(CombineRuzazEquipmentReq, materials)
};
struct CombineRuzazEquipmentRes : DefaultRes {
    // A tid of its own beside rewardResult, so a caller can point at the result without searching
    // the rewards.
    int reward_tid = 0;
    Shared<RewardResult> rewardResult;
    Records<RuzazEquipmentInfo> ruzazEquipmentInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(CombineRuzazEquipmentRes, reward_tid, rewardResult, ruzazEquipmentInfos, questUpdateInfo)
};

struct CombineOnceRuzazEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineOnceRuzazEquipment";
    // A list in spite of its singular name: {1, 2} names two tiers in one request. The materials
    // themselves are not named, unlike in CombineRuzazEquipmentReq.
    std::vector<int> tier;
    RECORD(CombineOnceRuzazEquipmentReq, tier)
};
struct CombineOnceRuzazEquipmentRes : DefaultRes {
    Records<RuzazEquipmentInfo> ruzazEquipmentInfos;
    // Has the same type as ruzazEquipmentInfos, so mixing up the two lists still compiles.
    Records<RuzazEquipmentInfo> result_combine;
    // Lists of numbers and not flags: a single reply can report successes and failures side by
    // side, so look at both.
    std::vector<int> success;
    std::vector<int> failed;
    // Holds ints despite its name. To show more than the number, a caller has to look up the
    // matching record elsewhere.
    std::vector<int> newInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(CombineOnceRuzazEquipmentRes, ruzazEquipmentInfos, result_combine, success, failed, newInfos,
           questUpdateInfo)
};

// Looks just like CombineOnceRuzazEquipmentReq; the path alone tells the two apart, so check the
// type at the place of the call.
struct CombineAllRuzazEquipmentReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineAllRuzazEquipment";
    std::vector<int> tier;
    RECORD(CombineAllRuzazEquipmentReq, tier)
};
// Repeats the fields of CombineOnceRuzazEquipmentRes without sharing a type with it. A change to
// one has to be made in the other too if both are to be handled alike.
struct CombineAllRuzazEquipmentRes : DefaultRes {
    Records<RuzazEquipmentInfo> ruzazEquipmentInfos;
    Records<RuzazEquipmentInfo> result_combine;
    std::vector<int> success;
    std::vector<int> failed;
    std::vector<int> newInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(CombineAllRuzazEquipmentRes, ruzazEquipmentInfos, result_combine, success, failed, newInfos, questUpdateInfo)
};

// ---- Butlers ----

struct EnchantRuzazReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EnchantRuzaz";
    int tid = 0;
    int count = 0;
    RECORD(EnchantRuzazReq, tid, count)
};
// Reports the cost as Spent, which BreakLimitRuzazRes does not have, so code for both cannot count
// on a resourceInfo.
struct EnchantRuzazRes : DefaultRes {
    Shared<RuzazInfo> ruzazInfo;
    Shared<Spent> resourceInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnchantRuzazRes, ruzazInfo, resourceInfo, questUpdateInfo)
};

struct BreakLimitRuzazReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/BreakLimitRuzaz";
    int tid = 0;
    RECORD(BreakLimitRuzazReq, tid)
};
struct BreakLimitRuzazRes : DefaultRes {
    Shared<RuzazInfo> ruzazInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(BreakLimitRuzazRes, ruzazInfo, questUpdateInfo)
};

// As with the accessories there is no flag for lock or unlock; ruzazInfo in the reply tells the
// state.
struct LockRuzazReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/LockRuzaz";
    int tid = 0;
    RECORD(LockRuzazReq, tid)
};
struct LockRuzazRes : DefaultRes {
    Shared<RuzazInfo> ruzazInfo;
    RECORD(LockRuzazRes, ruzazInfo)
};

// Has the shape of CombineRuzazEquipmentReq, but these numbers are meant for butlers. Both are
// vectors of int, so the compiler does not catch a list handed to the wrong call.
struct CombineRuzazReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineRuzaz";
    std::vector<int> materials;
    RECORD(CombineRuzazReq, materials)
};
struct CombineRuzazRes : DefaultRes {
    int reward_tid = 0;
    Shared<RewardResult> rewardResult;
    Records<RuzazInfo> ruzazInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(CombineRuzazRes, reward_tid, rewardResult, ruzazInfos, questUpdateInfo)
};

// Goes by tiers, where CombineRuzazReq goes by chosen materials.
struct CombineOnceRuzazReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineOnceRuzaz";
    std::vector<int> tier;
    RECORD(CombineOnceRuzazReq, tier)
};
struct CombineOnceRuzazRes : DefaultRes {
    Records<RuzazInfo> ruzazInfos;
    Records<RuzazInfo> result_combine;
    std::vector<int> success;
    std::vector<int> failed;
    std::vector<int> newInfos;
    QuestUpdateInfo questUpdateInfo;
    // Only the two combine calls of the butlers that go by tier return this list. Neither
    // CombineRuzazRes nor the accessories' replies have it, so a handler copied from those leaves
    // it out.
    Records<BillingView> newBV;
    RECORD(CombineOnceRuzazRes, ruzazInfos, result_combine, success, failed, newInfos, questUpdateInfo, newBV)
};

struct CombineAllRuzazReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/CombineAllRuzaz";
    std::vector<int> tier;
    RECORD(CombineAllRuzazReq, tier)
};
// Has the same fields as CombineOnceRuzazRes, newBV included, so both can be taken in by the same
// steps.
struct CombineAllRuzazRes : DefaultRes {
    Records<RuzazInfo> ruzazInfos;
    Records<RuzazInfo> result_combine;
    std::vector<int> success;
    std::vector<int> failed;
    std::vector<int> newInfos;
    QuestUpdateInfo questUpdateInfo;
    Records<BillingView> newBV;
    RECORD(CombineAllRuzazRes, ruzazInfos, result_combine, success, failed, newInfos, questUpdateInfo, newBV)
};

// ---- The zirev ----

struct EnchantZirevReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EnchantZirev";
    int tid = 0;
    int count = 0;
    RECORD(EnchantZirevReq, tid, count)
};
struct EnchantZirevRes : DefaultRes {
    // The whole result arrives as a list, although the request names one tid. No cost record comes
    // with it.
    Records<ZirevInfo> zirevInfos;
    QuestUpdateInfo questUpdateInfo;
    // The outcome is a field of the reply, so getting a reply does not yet mean that the
    // enchanting worked. Check it before showing a success.
    bool isSuccess = false;
    RECORD(EnchantZirevRes, zirevInfos, questUpdateInfo, isSuccess)
};

// Has no count, unlike EnchantZirevReq, so the amount cannot be chosen here.
struct ExchangeZirevReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/ExchangeZirev";
    int tid = 0;
    RECORD(ExchangeZirevReq, tid)
};
struct ExchangeZirevRes : DefaultRes {
    Records<ZirevInfo> zirevInfos;
    Shared<RewardResult> rewardResult;
    RECORD(ExchangeZirevRes, zirevInfos, rewardResult)
};
