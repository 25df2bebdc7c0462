// Judges the result of a server call, and tells the player what went wrong.
#pragma once

#include <string>

enum class eResult : int32_t;

namespace Network {

// Returns whether a call succeeded. If not, it shows the error to the player, except for the few codes that the sender
// handles itself. With `skip_error_popup`, an error without a text of its own is shown only as a toast.
bool IsSuccess(eResult result, bool skip_error_popup);

// Whether this error's message takes the player somewhere else: to the store, or back to the patch scene.
bool LeadsOn(eResult result);

// Whether the server no longer knows the player's session. He then has to sign in again.
bool EndsSession(eResult result);

// Whether an error says no more than that something has been claimed or used up already.
bool IsAlreadyDone(eResult result);

// The text shown to the player for an error.
std::string ErrorText(eResult result);

}  // namespace Network
