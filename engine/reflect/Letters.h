// Letters of names and numbers in texts, whatever the device's language: only a to z have two cases.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

// Bytes outside A to Z, such as those of multi-byte characters, pass through unchanged.
constexpr char LowerLetter(char c) {
    return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
}

constexpr char UpperLetter(char c) {
    return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
}

inline std::string LowerCase(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), LowerLetter);
    return lower;
}

inline std::string UpperCase(std::string_view text) {
    std::string upper(text);
    std::ranges::transform(upper, upper.begin(), UpperLetter);
    return upper;
}

constexpr bool SameIgnoringCase(std::string_view a, std::string_view b) {
    // The sizes must be compared first, since std::equal would read past the end of a shorter b.
    return a.size() == b.size() &&
           std::equal(a.begin(), a.end(), b.begin(), [](char x, char y) { return LowerLetter(x) == LowerLetter(y); });
}

constexpr std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    size_t first = text.find_first_not_of(blanks);
    // For blanks alone, first is npos and substr would throw.
    if (first == text.npos) return {};
    // For " 12 " first is 1 and the last is 2, so the length is 2.
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}
