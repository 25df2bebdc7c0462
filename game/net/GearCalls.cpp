/*
 * Sends the upgrades, combinations, equipping and locking of gear, and takes the replies into the
 * player's data. Each sender passes a request, a success handler and usually the `growth` rules to
 * Send, and returns the handle. A handler merges the reply first; only then does it play a sound,
 * show a result or announce a finished upgrade, because the announcements read the merged records.
 * Calls whose replies have the same fields share one generic handler. Locking a butler and
 * equipping or unequipping an accessory pass no rules and so use the defaults.
 */
#include "game/net/GearCalls.h"

#include "game/core/app/GlobalEvent.h"
#include "game/net/GrowthCall.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"

namespace Network {

// ---- Weapons and keepsakes ----

Sent<EquipEquipmentRes> SendEquipEquipment(int tid, eEquipSlotType slotType, ePlayerType playerType) {
    auto success = [](auto& res) {
        Merge(res.equipInfo, res.questUpdateInfo);
        // The sound belongs to the success handler, so it confirms the equipping and not the press
        // of the button.
        Play(SOUND::equip);
    };
    return Send<EquipEquipmentRes>(EquipEquipmentReq{.tid = tid, .slotType = slotType, .playerType = playerType},
                                   success, growth);
}

Sent<EnchantEquipmentRes> SendEnchantEquipment(int tid, int count) {
    auto success = [](auto& res) { Merge(res.resourceInfo, res.equipmentInfo, res.questUpdateInfo); };
    return Send<EnchantEquipmentRes>(EnchantEquipmentReq{.tid = tid, .count = count}, success, growth);
}

// Shared by combining one piece and combining the whole slot. `auto&` makes the compiler build it
// for each reply type, so both must have these three fields. It shows no result window; it only
// merges and plays the sound.
static constexpr auto takeCombinedGear = [](auto& res) {
    Merge(res.rewardResult, res.equipmentInfos, res.questUpdateInfo);
    Play(SOUND::combine);
};

Sent<CombineEquipmentRes> SendCombineEquipment(int tid, eEquipSlotType slotType, ePlayerType playerType) {
    return Send<CombineEquipmentRes>(CombineEquipmentReq{.tid = tid, .slotType = slotType, .playerType = playerType},
                                     takeCombinedGear, growth);
}

Sent<CombineEquipmentAllRes> SendCombineEquipmentAll(eEquipSlotType slotType, ePlayerType playerType) {
    return Send<CombineEquipmentAllRes>(CombineEquipmentAllReq{.slotType = slotType, .playerType = playerType},
                                        takeCombinedGear, growth);
}

// ---- Ornaments ----

Sent<EnchantZirevRes> SendEnchantZirev(int tid, int count) {
    auto success = [](auto& res) { Merge(res.zirevInfos, res.questUpdateInfo); };
    return Send<EnchantZirevRes>(EnchantZirevReq{.tid = tid, .count = count}, success, growth);
}

Sent<ExchangeZirevRes> SendExchangeZirev(int tid) {
    auto success = [](auto& res) {
        Merge(res.zirevInfos, res.rewardResult);
        // The spare copies are already gone and the reward added when the result is shown, since
        // the merge comes first.
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return Send<ExchangeZirevRes>(ExchangeZirevReq{.tid = tid}, success, growth);
}

// ---- Butlers ----

Sent<EnchantRuzazRes> SendEnchantRuzaz(int tid, int count) {
    auto success = [](auto& res) { Merge(res.ruzazInfo, res.resourceInfo, res.questUpdateInfo); };
    return Send<EnchantRuzazRes>(EnchantRuzazReq{.tid = tid, .count = count}, success, growth);
}

// Call this only after the reply has been merged, since it reads the held butler and not the
// reply.
static void AnnounceLastBreakLimit(int tid) {
    auto row = TableMgr::Get<tc_ruzaz>(tid);
    auto butler = FindHeld<RuzazInfo>(User(), tid);
    // BreakLimitCopies takes the current break limit, and any result but zero ends the function.
    // With ALARM_GET at 1, a result of 2 sends nothing, while 0 sends the alarm. An ALARM_GET
    // below 1 keeps the butler silent, and so does a missing table row or butler.
    if (!row || !butler || row->ALARM_GET < 1 || row->BreakLimitCopies(butler->breaklimit)) return;
    GlobalEvent::SendAlarm(eAlarmType::breaklimit_ruzaz, tid);
}

Sent<BreakLimitRuzazRes> SendBreakLimitRuzaz(int tid) {
    // `tid` is captured by value, because the handler may run after this function has returned.
    auto success = [=](auto& res) {
        Merge(res.ruzazInfo, res.questUpdateInfo);
        AnnounceLastBreakLimit(tid);
    };
    return Send<BreakLimitRuzazRes>(BreakLimitRuzazReq{.tid = tid}, success, growth);
}

// The request doesn't say whether to lock or unlock. The new state is known only from the reply's
// `ruzazInfo`, so don't flip it locally as well.
Sent<LockRuzazRes> SendLockRuzaz(int tid) {
    auto success = [](auto& res) { Merge(res.ruzazInfo); };
    return Send<LockRuzazRes>(LockRuzazReq{.tid = tid}, success);
}

Sent<CombineRuzazRes> SendCombineRuzaz(const std::vector<int>& materials) {
    auto success = [](auto& res) {
        Merge(res.ruzazInfos, res.rewardResult, res.questUpdateInfo);
        // `materials` doesn't tell which butler comes out; the reply names it in `reward_tid`.
        NetLinks::ShowCombinedOne(eRewardMainType::ruzaz, res.reward_tid);
    };
    return Send<CombineRuzazRes>(CombineRuzazReq{.materials = materials}, success, growth);
}

// Shared by the single pass and the repeated one, which differ only in the request type. A change
// here affects both, and both replies must have all the fields that are read. `newInfos` is only
// passed to the result window; what the player holds is updated from `ruzazInfos`.
static constexpr auto takeCombinedButlers = [](auto& res) {
    Merge(res.ruzazInfos, res.questUpdateInfo, res.newBV);
    NetLinks::ShowCombinedRuzazList(res.result_combine, res.success, res.failed, res.newInfos);
};

Sent<CombineOnceRuzazRes> SendCombineOnceRuzaz(const std::vector<int>& tier) {
    return Send<CombineOnceRuzazRes>(CombineOnceRuzazReq{.tier = tier}, takeCombinedButlers, growth);
}

Sent<CombineAllRuzazRes> SendCombineAllRuzaz(const std::vector<int>& tier) {
    return Send<CombineAllRuzazRes>(CombineAllRuzazReq{.tier = tier}, takeCombinedButlers, growth);
}

// ---- Accessories ----

Sent<EquipRuzazEquipmentRes> SendEquipRuzazEquipment(int tid, int equip_idx) {
    auto success = [](auto& res) {
        // Equipping changes the preset, so that is what gets merged; the accessory's own record
        // isn't touched.
        Merge(res.preset, res.questUpdateInfo);
        Play(SOUND::equip);
    };
    return Send<EquipRuzazEquipmentRes>(EquipRuzazEquipmentReq{.tid = tid, .equip_idx = equip_idx}, success);
}

Sent<UnEquipRuzazEquipmentRes> SendUnEquipRuzazEquipment(int tid) {
    auto success = [](auto& res) {
        Merge(res.preset, res.questUpdateInfo);
        Play(SOUND::unequip);
    };
    return Send<UnEquipRuzazEquipmentRes>(UnEquipRuzazEquipmentReq{.tid = tid}, success);
}

static void AnnounceLastEnchant(int tid) {
    auto row = TableMgr::Get<tc_ruzaz_equipment>(tid);
    auto accessory = FindHeld<RuzazEquipmentInfo>(User(), tid);
    // Works like the butlers' check, but with the enchant level. With ALARM_ENCHANT at 1, a
    // remaining need of 3 copies ends the function, and 0 sends the alarm. It too needs the merged
    // record, or it would judge the level from before the upgrade.
    if (!row || !accessory || row->ALARM_ENCHANT < 1 || row->EnchantCopies(accessory->enchant)) return;
    GlobalEvent::SendAlarm(eAlarmType::enchant_ruzaz_equipment, tid);
}

Sent<EnchantRuzazEquipmentRes> SendEnchantRuzazEquipment(int tid) {
    auto success = [=](auto& res) {
        // The merge has to stay ahead of the announcement, which looks up the accessory by `tid`
        // among the held ones.
        Merge(res.ruzazEquipmentInfos, res.questUpdateInfo);
        AnnounceLastEnchant(tid);
    };
    return Send<EnchantRuzazEquipmentRes>(EnchantRuzazEquipmentReq{.tid = tid}, success, growth);
}

// Like the butlers' lock, this takes the resulting state from the reply, but it is sent with the
// `growth` rules.
Sent<LockRuzazEquipmentRes> SendLockRuzazEquipment(int tid) {
    auto success = [](auto& res) { Merge(res.ruzazEquipmentInfo); };
    return Send<LockRuzazEquipmentRes>(LockRuzazEquipmentReq{.tid = tid}, success, growth);
}

Sent<CombineRuzazEquipmentRes> SendCombineRuzazEquipment(const std::vector<int>& materials) {
    auto success = [](auto& res) {
        Merge(res.ruzazEquipmentInfos, res.rewardResult, res.questUpdateInfo);
        NetLinks::ShowCombinedOne(eRewardMainType::ruzaz_equipment, res.reward_tid);
    };
    return Send<CombineRuzazEquipmentRes>(CombineRuzazEquipmentReq{.materials = materials}, success, growth);
}

// The accessories' counterpart of takeCombinedButlers, again for both ways of combining. These
// replies are merged without a `newBV`.
static constexpr auto takeCombinedAccessories = [](auto& res) {
    Merge(res.ruzazEquipmentInfos, res.questUpdateInfo);
    NetLinks::ShowCombinedRuzazEquipmentList(res.result_combine, res.success, res.failed, res.newInfos);
};

Sent<CombineOnceRuzazEquipmentRes> SendCombineOnceRuzazEquipment(const std::vector<int>& tier) {
    return Send<CombineOnceRuzazEquipmentRes>(CombineOnceRuzazEquipmentReq{.tier = tier}, takeCombinedAccessories,
                                              growth);
}

Sent<CombineAllRuzazEquipmentRes> SendCombineAllRuzazEquipment(const std::vector<int>& tier) {
    return Send<CombineAllRuzazEquipmentRes>(CombineAllRuzazEquipmentReq{.tier = tier}, takeCombinedAccessories,
                                             growth);
}

}  // namespace Network
