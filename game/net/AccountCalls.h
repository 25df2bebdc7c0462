// The player's account on the game server.
#pragma once

#include "engine/observe/Callback.h"

namespace Network {

// Creates the account of UserDataManager::user_id. Without `failedCallback`, a failure shows a message with a reconnect
// button.
void SendCreateID(Callback<> successCallback, Callback<> failedCallback);
// Cancels the deletion of that account. A failure shows a message with a reconnect button.
void SendCancelDeleteAccount(Callback<> callback);

}  // namespace Network
