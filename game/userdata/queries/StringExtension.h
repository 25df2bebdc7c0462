// String helpers.
#pragma once

#include "game/records/Messages.h"

namespace StringExtension {

// Replaces every occurrence of `what`, which must not be empty.
std::string Replaced(std::string text, std::string_view what, std::string_view with);
// Line breaks, real or written as a backslash and an n, become those of rich text.
std::string ReplaceNewLineToHTMLTagIf(std::string str);
// For a cell of a comma-separated table: doubles its quotes, and puts it in quotes if it holds a comma.
std::string ReplaceQuotesIf(std::string str);
std::string EncloseQuotesIf(const std::string& str);

// The values for a text's placeholders, translated where they ask for it.
std::vector<std::string> GetDescConvert(const Records<MailDescArguments>& list);
// A text of the server in the player's language. A translation that was left empty counts as missing.
std::string InOwnLanguage(const Records<LocaleStringInfo>& texts, const std::string& plain);
// The name at `index`, in the player's language; empty if the index is out of range.
std::string NameAt(std::initializer_list<const char*> names, int64_t index);

}  // namespace StringExtension
