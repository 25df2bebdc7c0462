// The calls that upgrade the heroes and the account: cards, training, the party, the account's level and stats, fitness
// and limit stats. If `count` would exceed the maximum level, only the remaining levels are bought.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/HeroCalls.h"

namespace Network {

// ---- Cards and the party ----

Sent<LevelUpPlayerRes> SendLevelUpPlayer(int tid, int count);
// Resets a card's level and refunds its cost. A card at its maximum keeps its levels.
Sent<ResetLevelPlayerRes> SendResetLevelPlayer(int tid);
Sent<BreakLimitPlayerRes> SendBreakLimitPlayer(int tid);
// Stores the party in the preset that the server has as the active one (see SendSetPlayerEquipPreset).
Sent<EquipPlayerRes> SendEquipPlayer(const PlayerEquipInfo& info);

// ---- Training ----

Sent<EnchantPlayerStatRes> SendEnchantPlayerStat(ePlayerType playerType, int count);
// How many levels one press trains: 0 to 3 for 1, 10, 50 or 100.
Sent<PlayerEnchantCountTypeRes> SendPlayerEnchantCountType(int type);

// ---- The account's level and stats ----

// Raises the account's level by one, which gives a stat point.
Sent<LevelUpUserRes> SendLevelUpUser();
Sent<LevelUpUserStatRes> SendLevelUpUserStat(int tid, int count);
// Gives all stat points back, for diamonds.
Sent<ResetUserStatLevelRes> SendResetUserStatLevel();
// How many levels one press buys: 0 to 3 for 1, 10, 100 or 1000.
Sent<UserStatCountTypeRes> SendUserStatCountType(int type);

// ---- Fitness and limit stats ----

// One try. The reply's `success` tells whether it gained the level; it is paid for either way.
Sent<UserBreakLimitLevelUpRes> SendUserBreakLimitLevelUp(ePlayerType type);
// Goes on to the next step, once all four heroes are at the top of this one.
Sent<UserBreakLimitTranscendRes> SendUserBreakLimit();
// The server picks the line; the reply's `limitStatInfo` is that one.
Sent<LimitStatLevelUpRes> SendLimitStatLevelUp(ePlayerType type);

// ---- What others see of the player, and what the player has seen ----

// Equips a profile icon or frame.
Sent<EquipPlayerIconRes> SendEquipPlayerIcon(int tid);
// Reports the total power, as decimal digits. Errors aren't shown to the player.
Sent<UserTotalPowerRes> SendUserTotalPower(const std::string& power);
// Reports that the opening story was seen.
Sent<SynopsisRes> SendSysnopsis();
// Reports that the story of this main quest step was seen or skipped.
Sent<EndScenarioRes> SendEndScenario(int step);
// Reports that the player has answered the request for a store review.
Sent<ReviewRes> SendReview();

}  // namespace Network
