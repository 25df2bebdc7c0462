/*
 * Searches typed texts for the words of two tables and for characters that names may not hold, and
 * shortens long texts. Texts are decoded from UTF-8 into one char32_t per character first, so
 * positions and lengths count characters, not bytes. NameFault joins several of the checks into
 * one answer, and the two word searches share the helpers for small letters and blanks.
 */
#include "game/core/ui/UtilHelper.h"

#include <wctype.h>

#include "engine/draw/Font.h"
#include "engine/draw/Utf8.h"
#include "engine/ui/InputField.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "game/util/Const.h"

namespace {

// Changes one character at a time, so that positions stay valid for the original text.
std::u32string InSmallLetters(std::string_view text) {
    // Made once and kept while the program runs. Naming the locale lowers letters beyond ASCII
    // too, whatever locale the process has.
    static const locale_t allLetters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::u32string characters = FromUtf8(text);
    for (char32_t& c : characters) c = char32_t(towlower_l(wint_t(c), allLetters));
    return characters;
}

std::u32string WithoutBlanks(std::u32string characters) {
    std::erase(characters, U' ');
    return characters;
}

}  // namespace

UtilHelper::Span UtilHelper::BadWordFilter(std::string_view text) {
    std::u32string characters = InSmallLetters(text);
    for (auto& row : TableMgr::GetAllList<tc_bad_word>()) {
        // Blanks leave the word but stay in the text, where removing them would shift the result:
        // "ab" in "x ab" gives start 2, length 2.
        std::u32string word = WithoutBlanks(FromUtf8(row->BAD_WORD));
        // An empty word would be found at 0 in any text, so it counts as not found.
        size_t start = word.empty() ? word.npos : characters.find(word);
        if (start != characters.npos) return {int(start), int(word.size())};
    }
    return {};
}

std::optional<std::string> UtilHelper::BadWordFilterCharacter(std::string_view text) {
    std::u32string characters = WithoutBlanks(InSmallLetters(text));
    for (auto& row : TableMgr::GetAllList<tc_bad_word_character>()) {
        std::u32string word = WithoutBlanks(InSmallLetters(row->BAD_WORD));
        if (!word.empty() && characters.find(word) != characters.npos) return row->BAD_WORD;
    }
    return std::nullopt;
}

bool UtilHelper::InvalidNickFilter(std::string_view text) {
    constexpr std::u32string_view letters = U"ㄱㄴㄷㄹㅁㅂㅅㅇㅈㅊㅋㅌㅍㅎㅏㅑㅓㅕㅗㅛㅜㅠㅡㅣㅐㅔ";
    constexpr std::u32string_view punctuation = UR"(-_{}[]~!@#$%^&*()=+|\/.,:;?"<>'`)";
    std::u32string characters = FromUtf8(text);
    return characters.find_first_of(letters) != characters.npos ||
           characters.find_first_of(punctuation) != characters.npos;
}

const char* UtilHelper::NameFault(const InputField& field, const char* lengthFault) {
    // These invisible characters change the direction of the text after them.
    constexpr std::u32string_view directionMarks = U"\u200E\u200F\u202A\u202B\u202C\u202D\u202E";
    constexpr const char* unfit = "부적절한 이름입니다.";
    std::u32string characters = FromUtf8(field.text);
    if (characters.find_first_of(directionMarks) != characters.npos) return unfit;
    // Servers count UTF-16 code units.
    auto length = std::ssize(characters) + std::ranges::count_if(characters, [](char32_t c) { return c > 0xFFFF; });
    // An emoji such as U+1F600 counts twice, so it reaches the minimum of 2 alone.
    if (length < 2 || length > Const::MAX_NICK_NAME_LENGTH) return lengthFault;
    // The glyph check reads the label and the others read the field, so both must hold the same
    // name.
    bool isFit = IsValidateStr(*field.label) && BadWordFilter(field.text).start < 0 && !InvalidNickFilter(field.text);
    return isFit ? nullptr : unfit;
}

bool UtilHelper::IsValidateStr(const Text& label) {
    auto& font = Text::CommonFont();
    return std::ranges::all_of(FromUtf8(label.text), [&](char32_t character) { return font->HasGlyph(character); });
}

std::string UtilHelper::StringTransfer(std::string_view inputString) {
    constexpr size_t maxLength = 20;
    std::u32string characters = FromUtf8(inputString);
    // Exactly 20 characters come back unchanged.
    if (characters.size() <= maxLength) return std::string(inputString);
    return ToUtf8(characters.substr(0, maxLength)) + "...";
}
