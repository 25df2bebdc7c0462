// The heroes' weapons and keepsakes, the ornaments, and the butlers with their accessories. A `count` of levels that
// goes beyond the top buys those that are left.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/records/GearCalls.h"

namespace Network {

// ---- Weapons and keepsakes ----

Sent<EquipEquipmentRes> SendEquipEquipment(int tid, eEquipSlotType slotType, ePlayerType playerType);
Sent<EnchantEquipmentRes> SendEnchantEquipment(int tid, int count);
// Every full set of its copies becomes one of the next piece.
Sent<CombineEquipmentRes> SendCombineEquipment(int tid, eEquipSlotType slotType, ePlayerType playerType);
// The same for all pieces of the slot, and for what comes of them.
Sent<CombineEquipmentAllRes> SendCombineEquipmentAll(eEquipSlotType slotType, ePlayerType playerType);

// ---- Ornaments ----

// Up to `count` tries. The reply's `isSuccess` tells whether any gained a level.
Sent<EnchantZirevRes> SendEnchantZirev(int tid, int count);
// Gives away the copies of an ornament that is at its top.
Sent<ExchangeZirevRes> SendExchangeZirev(int tid);

// ---- Butlers ----

Sent<EnchantRuzazRes> SendEnchantRuzaz(int tid, int count);
Sent<BreakLimitRuzazRes> SendBreakLimitRuzaz(int tid);
// Turns the lock over.
Sent<LockRuzazRes> SendLockRuzaz(int tid);
// One set of copies of one tier, each named by its tid.
Sent<CombineRuzazRes> SendCombineRuzaz(const std::vector<int>& materials);
// All unlocked copies of these tiers: in one pass, or again with the results until no set is left.
Sent<CombineOnceRuzazRes> SendCombineOnceRuzaz(const std::vector<int>& tier);
Sent<CombineAllRuzazRes> SendCombineAllRuzaz(const std::vector<int>& tier);

// ---- Accessories ----

// Into a slot of the active preset, and out of it.
Sent<EquipRuzazEquipmentRes> SendEquipRuzazEquipment(int tid, int equip_idx);
Sent<UnEquipRuzazEquipmentRes> SendUnEquipRuzazEquipment(int tid);
Sent<EnchantRuzazEquipmentRes> SendEnchantRuzazEquipment(int tid);
// Locking and combining go as with the butlers.
Sent<LockRuzazEquipmentRes> SendLockRuzazEquipment(int tid);
Sent<CombineRuzazEquipmentRes> SendCombineRuzazEquipment(const std::vector<int>& materials);
Sent<CombineOnceRuzazEquipmentRes> SendCombineOnceRuzazEquipment(const std::vector<int>& tier);
Sent<CombineAllRuzazEquipmentRes> SendCombineAllRuzazEquipment(const std::vector<int>& tier);

}  // namespace Network
