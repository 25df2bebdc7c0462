// The heroes' weapons and keepsakes, the ornaments, and the butlers with their accessories. If `count` would exceed the
// maximum level, only the remaining levels are bought.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/GearCalls.h"

namespace Network {

// ---- Weapons and keepsakes ----

Sent<EquipEquipmentRes> SendEquipEquipment(int tid, eEquipSlotType slotType, ePlayerType playerType);
Sent<EnchantEquipmentRes> SendEnchantEquipment(int tid, int count);
// Combines every full set of this piece's copies into one copy of the next piece.
Sent<CombineEquipmentRes> SendCombineEquipment(int tid, eEquipSlotType slotType, ePlayerType playerType);
// Combines all pieces of the slot, and the results again.
Sent<CombineEquipmentAllRes> SendCombineEquipmentAll(eEquipSlotType slotType, ePlayerType playerType);

// ---- Ornaments ----

// Up to `count` tries. The reply's `isSuccess` tells whether any gained a level.
Sent<EnchantZirevRes> SendEnchantZirev(int tid, int count);
// Exchanges the spare copies of an ornament that is at its maximum level.
Sent<ExchangeZirevRes> SendExchangeZirev(int tid);

// ---- Butlers ----

Sent<EnchantRuzazRes> SendEnchantRuzaz(int tid, int count);
Sent<BreakLimitRuzazRes> SendBreakLimitRuzaz(int tid);
// Toggles the lock.
Sent<LockRuzazRes> SendLockRuzaz(int tid);
// Combines one set of butlers of the same tier. `materials` has one tid per copy.
Sent<CombineRuzazRes> SendCombineRuzaz(const std::vector<int>& materials);
// Combine all unlocked copies of these tiers: in one pass, or repeatedly until no full set is left.
Sent<CombineOnceRuzazRes> SendCombineOnceRuzaz(const std::vector<int>& tier);
Sent<CombineAllRuzazRes> SendCombineAllRuzaz(const std::vector<int>& tier);

// ---- Accessories ----

// Equip an accessory in a slot of the active preset, and unequip it.
Sent<EquipRuzazEquipmentRes> SendEquipRuzazEquipment(int tid, int equip_idx);
Sent<UnEquipRuzazEquipmentRes> SendUnEquipRuzazEquipment(int tid);
Sent<EnchantRuzazEquipmentRes> SendEnchantRuzazEquipment(int tid);
// Locking and combining go as with the butlers.
Sent<LockRuzazEquipmentRes> SendLockRuzazEquipment(int tid);
Sent<CombineRuzazEquipmentRes> SendCombineRuzazEquipment(const std::vector<int>& materials);
Sent<CombineOnceRuzazEquipmentRes> SendCombineOnceRuzazEquipment(const std::vector<int>& tier);
Sent<CombineAllRuzazEquipmentRes> SendCombineAllRuzazEquipment(const std::vector<int>& tier);

}  // namespace Network
