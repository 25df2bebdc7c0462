/*
 * Hands the reflection code the class description that UserInfo::Describe supplies.
 */
#include "game/userdata/models/UserInfo.h"

template <>
const ClassInfo& ClassOf<UserInfo>() {
    return UserInfo::Describe();
}
