// How a clan is shown: its emblem, its level, and the words for its members and for who may join.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/core/util/Enums.h"

namespace ClanExtension {

SpritePtr GetClanIconSprite(int icon);
SpritePtr GetClanIconFrameSprite(int icon);

// Both are empty for what has no name.
std::string GetClanGrade(eClanMemberGrade grade);
std::string GetClanStateStr(eClanState state);
// The level of a clan that has earned so much in all.
int GetCalcClanLevel(int64_t clan_exp);

}  // namespace ClanExtension
