// Judges the result of a server call, and tells the player what went wrong.
#pragma once

#include <string>

enum class eResult : int32_t;

namespace Network {

// Whether a call succeeded. If not, the player has been told, unless the sender has to see to that (see the codes that
// show nothing). With `skip_error_popup` an error that has no text of its own is only a passing note.
bool IsSuccess(eResult result, bool skip_error_popup);

// Whether the message of this error leads the player on by itself: to the store, or back to where content is loaded.
bool LeadsOn(eResult result);

// What the player reads of an error.
std::string ErrorText(eResult result);

}  // namespace Network
