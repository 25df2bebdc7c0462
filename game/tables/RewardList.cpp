/*
 * Joins the three reward columns into one list; the other two forms convert their amounts to
 * BigInteger and give the same kind of list.
 */
#include "game/tables/RewardList.h"

std::vector<RewardInfo> RewardList(const std::vector<int>& types, const std::vector<int>& subTypes,
                                   const std::vector<BigInteger>& values) {
    std::vector<RewardInfo> rewards;
    // Surplus entries are dropped silently: 3 types, 3 subtypes and 2 values give 2 rewards, and
    // an empty column gives none.
    size_t count = std::min({types.size(), subTypes.size(), values.size()});
    for (size_t i = 0; i < count; ++i) rewards.push_back({types[i], subTypes[i], values[i]});
    return rewards;
}

std::vector<RewardInfo> RewardList(const std::vector<int>& types, const std::vector<int>& subTypes,
                                   const std::vector<int64_t>& values) {
    return RewardList(types, subTypes, std::vector<BigInteger>(values.begin(), values.end()));
}

std::vector<RewardInfo> RewardList(int type, int subType, int64_t value) {
    return {{type, subType, BigInteger(value)}};
}
