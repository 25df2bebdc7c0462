// The login to the game server, which turns an account id into the player's state.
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

// Whether a successful login has what the client needs: a player, a session and the server's time.
bool IsWholeLogin(const LoginReply& res);
// Assigns a later login of the same player into the record that the scene and the screens hold. The session's calls and
// the clock go on, and what only this client knows of the player stays.
void TakeLoginInPlace(LoginReply& res);

}  // namespace Network
