// How a hero's card is shown, and who is in a party.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/records/Heroes.h"

namespace PlayerInfoExtension {

SpritePtr GetPlayerIconSprite(int tid);
SpritePtr GetPlayerBreakLimitSprite(int breaklimit);
SpritePtr GetPlayerCardIconSprite(int tid);
SpritePtr GetPlayerTierSprite(int tid);
// 0 for a card that no table knows.
int GetTier(const PlayerInfo& hero);

bool IsEquipPlayer(const PlayerEquipInfo& party, int tid);
bool IsEquipRuzaz(const PlayerEquipInfo& party, int tid);

}  // namespace PlayerInfoExtension
