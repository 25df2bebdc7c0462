// Signing in: from the id of an account to a player whose state the whole client follows.
#pragma once

#include <string>

#include "engine/observe/Callback.h"

struct UserInfoClient;
template <class User>
struct LoginRes;
using LoginReply = LoginRes<UserInfoClient>;

namespace Network {

// Signs in at the game server. The player's state is installed when `success_callback` is called; `failed_callback` gets
// the reply that refuses, or null when none came.
void SendLogin(const std::string& loginID, Callback<> success_callback, Callback<const LoginReply*> failed_callback);

}  // namespace Network
