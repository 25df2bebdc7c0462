/*
 * Hands the reflection code the class description that RewardResult::Describe supplies.
 */
#include "game/userdata/models/RewardResult.h"

template <>
const ClassInfo& ClassOf<RewardResult>() {
    return RewardResult::Describe();
}
