// Why a stage is too hard: measures of the signed-in player's growth, held against what the stage and the rows of
// tc_stage_failed ask. Every check is true when the player falls short.
#pragma once

#include <string>

struct tc_stage_failed;

namespace StageInfoExtension {

// Checks the first hero against the current stage.
bool CheckPierce();
bool CheckDefence();
// The check that the row names. Never true for rows of pierce and defence, which only name a package.
bool Check(const tc_stage_failed& row);

// The product that would help most in the chapter of the last cleared stage; empty when there is none.
std::string GetRecommendStagePackage();

}  // namespace StageInfoExtension
