// The heroes and the account grow: cards, training, the party, the account's level and stats, fitness and limit stats.
// A `count` of levels that goes beyond the top buys those that are left.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/records/AccountCalls.h"
#include "game/userdata/records/HeroCalls.h"

namespace Network {

// ---- Cards and the party ----

Sent<LevelUpPlayerRes> SendLevelUpPlayer(int tid, int count);
// Gives back all that the levels cost. A card at its top keeps them.
Sent<ResetLevelPlayerRes> SendResetLevelPlayer(int tid);
Sent<BreakLimitPlayerRes> SendBreakLimitPlayer(int tid);
// Stores the party in the preset that the server has as the active one (see SendSetPlayerEquipPreset).
Sent<EquipPlayerRes> SendEquipPlayer(const PlayerEquipInfo& info);

// ---- Training ----

Sent<EnchantPlayerStatRes> SendEnchantPlayerStat(ePlayerType playerType, int count);
// How many levels one press trains: 0 to 3 for 1, 10, 50 or 100.
Sent<PlayerEnchantCountTypeRes> SendPlayerEnchantCountType(int type);

// ---- The account's level and stats ----

// One level, for which the player gets a stat point.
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

// An icon or a frame.
Sent<EquipPlayerIconRes> SendEquipPlayerIcon(int tid);
// In decimal digits. Whatever comes of it, the player is told nothing.
Sent<UserTotalPowerRes> SendUserTotalPower(const std::string& power);
// The opening story was seen.
Sent<SynopsisRes> SendSysnopsis();
// The story of this step of the main quest was seen or skipped.
Sent<EndScenarioRes> SendEndScenario(int step);
// The question for a review was answered.
Sent<ReviewRes> SendReview();

}  // namespace Network
