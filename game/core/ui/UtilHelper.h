// Checks of texts that players type, before they are sent.
#pragma once

#include <optional>
#include <string>
#include <string_view>

class InputField;
class Text;

struct UtilHelper {
    // Where a text holds a forbidden word, in characters; start is -1 when it holds none.
    struct Span {
        int start = -1;
        int length = -1;
    };
    // Looks for the words of tc_bad_word in their order; blanks inside a word don't count.
    static Span BadWordFilter(std::string_view text);
    // The first word of tc_bad_word_character that the text holds, whatever the blanks and capitals in either.
    static std::optional<std::string> BadWordFilterCharacter(std::string_view text);
    // Whether a name contains a forbidden character: a single Korean letter outside a syllable, or punctuation.
    static bool InvalidNickFilter(std::string_view text);
    // Why the typed text can't name a player or a clan, as a message to the player; null if it can. `lengthFault` is the
    // message for a name that is too short or too long.
    static const char* NameFault(const InputField& field, const char* lengthFault);
    // Whether the font can show every character of a text.
    static bool IsValidateStr(const Text& label);
    // The first 20 characters, with "..." behind them when there were more.
    static std::string StringTransfer(std::string_view inputString);
};
