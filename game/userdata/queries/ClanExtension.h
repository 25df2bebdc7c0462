// How a clan is shown: its emblem, its level, and the words for its members and for who may join.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/util/Enums.h"

namespace ClanExtension {

SpritePtr GetClanIconSprite(int icon);
SpritePtr GetClanIconFrameSprite(int icon);

// The display names of these values; empty for an unknown value.
std::string GetClanGrade(eClanMemberGrade grade);
std::string GetClanStateStr(eClanState state);
// The level of a clan with this total experience.
int GetCalcClanLevel(int64_t clan_exp);

}  // namespace ClanExtension
