// Rows name their rewards in three columns that run side by side: the kind (eRewardMainType), which one of the kind, and
// how many. These give them as one list, for a row's Rewards().
#pragma once

#include "game/records/Rewards.h"

// Ends with the shortest of the three columns.
std::vector<RewardInfo> RewardList(const std::vector<int>& types, const std::vector<int>& subTypes,
                                   const std::vector<BigInteger>& values);
std::vector<RewardInfo> RewardList(const std::vector<int>& types, const std::vector<int>& subTypes,
                                   const std::vector<int64_t>& values);
// For rows that hold a single reward.
std::vector<RewardInfo> RewardList(int type, int subType, int64_t value);
