/*
 * Answers ClassOf for UserInfo with the description that its Describe returns.
 */
#include "game/records/UserInfo.h"

template <>
const ClassInfo& ClassOf<UserInfo>() {
    return UserInfo::Describe();
}
