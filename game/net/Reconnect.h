// Signs the player in again when the session is over or the language has changed: the game is left for the empty scene
// "Wait", and built anew from what the server says then.
#pragma once

#include <string>

namespace Network {

// Leaves the game. With `showPopup` the player reads the message first and then goes on. One at a time: while the game is
// on its way out already, nothing happens.
void ForceDisconnectPopup(const std::string& msg, bool showPopup);

}  // namespace Network
