// Links to the publisher: the terms, the privacy policy and a mail to the support. Their addresses are rows of
// tc_const_string.
#pragma once

#include <string>

namespace Support {

// Each opens the page of the player's language in the browser.
void OpenTerms();
void OpenPolicy();

// Opens a new mail that already names the player and the device. `subject` is translated here.
void WriteMail(const std::string& subject);

}  // namespace Support
