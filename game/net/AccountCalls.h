// The player's account on the game server.
#pragma once

#include "engine/observe/Callback.h"

namespace Network {

// Creates the account of UserDataManager::user_id. Without a failure callback the player is shown a way on.
void SendCreateID(Callback<> successCallback, Callback<> failedCallback);
// Takes back the deletion of that account. After a failure the player is shown a way on.
void SendCancelDeleteAccount(Callback<> callback);

}  // namespace Network
