// The colours and names of tiers, and the pictures of a reward that is known by its kind and id (see Reward.h).
#pragma once

#include "engine/draw/Sprite.h"
#include "game/util/Enums.h"

namespace RewardInfoExtension {

// The opening colour tag of a tier, and its name in that colour. Both are empty for an invalid tier.
std::string GetTierColor(int tier);
std::string GetTierName(int tier, bool add_bracket = false);

int GetTier(eRewardMainType main_type, int sub_type);
SpritePtr GetIconSprite(eRewardMainType main_type, int sub_type);
SpritePtr GetGradeIcon(eRewardMainType main_type, int sub_type);
SpritePtr GetTierIconSprite(eRewardMainType main_type, int sub_type);
// The picture of a hero on a card.
SpritePtr GetCardIconSprite(int sub_type);

}  // namespace RewardInfoExtension
