// How ranks, scores and the tiers of the season are shown.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/util/Enums.h"

namespace RankInfoExtension {

// The opening rich-text colour tag for a rank.
std::string GetColorByRank(int64_t rank);
// A rank in its colour; only the first 10000 are given as numbers.
std::string GetRankText(int64_t rank, bool withBracket = false);
// "3-7", as the player reads a stage.
std::string GetStageName(int stagetid);
std::string GetScoreName(eRankType rankType, double score);
std::string GetScoreName(eClanRankType rankType, double score);
std::string GetSeasonRankTierStr(eSeasonRankTier tier);

SpritePtr GetRankingEmblemSprite(int64_t rank);
SpritePtr GetSeasonRankTierImg(eSeasonRankTier tier);
SpritePtr GetPvpRankTierImg(int icon);

}  // namespace RankInfoExtension
