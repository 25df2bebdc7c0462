/*
 * Defines RewardResult's type description once, outside the header that declares it.
 */
#include "game/records/RewardResult.h"

template <>
const ClassInfo& ClassOf<RewardResult>() {
    return RewardResult::Describe();
}
