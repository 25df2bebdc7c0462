// How the points of a season pass are shown.
#pragma once

#include "game/records/Ranks.h"

namespace SeasonPassExtension {

// The stage for a pass that counts stages, else the number; empty for a pass that no table knows.
std::string GetSeasonPassPointString(int pass_tid, int64_t need_point);
std::string GetSeasonPassPointString(const UserSeasonPassInfo& userSpInfo);

}  // namespace SeasonPassExtension
