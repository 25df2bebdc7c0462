/*
 * Rewrites strings for rich text and comma-separated cells, and picks translated texts and names,
 * mostly by way of LocalizeHelper.
 */
#include "game/userdata/queries/StringExtension.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/util/Extensions.h"

namespace StringExtension {

std::string Replaced(std::string text, std::string_view what, std::string_view with) {
    // The search goes on behind the inserted text, so a replacement that contains the searched
    // text isn't replaced again: one quote becomes two and the loop moves on.
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

std::string ReplaceNewLineToHTMLTagIf(std::string str) {
    // Carriage returns go first, so that a Windows line end gives one break and leaves no stray
    // character.
    std::erase(str, '\r');
    return Replaced(Replaced(std::move(str), "\\n", "<br>"), "\n", "<br>");
}

std::string ReplaceQuotesIf(std::string str) {
    return Replaced(std::move(str), "\"", "\"\"");
}

std::string EncloseQuotesIf(const std::string& str) {
    // Call this after ReplaceQuotesIf; in the other order the enclosing quotes would be doubled
    // too.
    return str.find(',') == str.npos ? str : '"' + str + '"';
}

std::vector<std::string> GetDescConvert(const Records<MailDescArguments>& list) {
    std::vector<std::string> texts;
    for (auto& value : list) texts.push_back(value->isTranslate ? LocalizeHelper::GetText(value->desc) : value->desc);
    return texts;
}

std::string InOwnLanguage(const Records<LocaleStringInfo>& texts, const std::string& plain) {
    std::string text = TextFor(LocalizeHelper::Locale(), texts, plain);
    return text.empty() ? plain : text;
}

std::string NameAt(std::initializer_list<const char*> names, int64_t index) {
    return IsValidIndex(names, index) ? LocalizeHelper::GetText(names.begin()[index]) : "";
}

}  // namespace StringExtension
