/*
 * Hands the reflection code the class description that UserInfoClient::Describe supplies.
 */
#include "game/userdata/client/UserInfoClient.h"

template <>
const ClassInfo& ClassOf<UserInfoClient>() {
    return UserInfoClient::Describe();
}
