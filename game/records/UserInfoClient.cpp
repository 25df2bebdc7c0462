/*
 * Answers ClassOf for UserInfoClient with its own description, not with UserInfo's.
 */
#include "game/records/UserInfoClient.h"

template <>
const ClassInfo& ClassOf<UserInfoClient>() {
    return UserInfoClient::Describe();
}
