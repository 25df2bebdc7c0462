/*
 * Decodes UTF-8 into whole characters, to find those that a name may not hold and to shorten a
 * text without cutting a character apart.
 */
#include "game/core/util/UtilHelper.h"

#include "engine/draw/Utf8.h"

bool UtilHelper::InvalidNickFilter(std::string_view text) {
    constexpr std::u32string_view letters = U"ㄱㄴㄷㄹㅁㅂㅅㅇㅈㅊㅋㅌㅍㅎㅏㅑㅓㅕㅗㅛㅜㅠㅡㅣㅐㅔ";
    constexpr std::u32string_view punctuation = UR"(-_{}[]~!@#$%^&*()=+|\/.,:;?"<>'`)";
    std::u32string characters = FromUtf8(text);
    return characters.find_first_of(letters) != characters.npos ||
           characters.find_first_of(punctuation) != characters.npos;
}

std::string UtilHelper::StringTransfer(std::string_view inputString) {
    constexpr size_t maxLength = 20;
    std::u32string characters = FromUtf8(inputString);
    // A text of 20 characters passes unchanged; one of 21 becomes 20 and three dots.
    if (characters.size() <= maxLength) return std::string(inputString);
    return ToUtf8(characters.substr(0, maxLength)) + "...";
}
