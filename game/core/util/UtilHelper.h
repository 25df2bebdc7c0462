// Checks of texts that players type, before they are sent.
#pragma once

#include <string>
#include <string_view>

struct UtilHelper {
    // Whether a name holds what no name may: a single Korean letter outside a syllable, or punctuation.
    static bool InvalidNickFilter(std::string_view text);
    // The first 20 characters, with "..." behind them when there were more.
    static std::string StringTransfer(std::string_view inputString);
};
