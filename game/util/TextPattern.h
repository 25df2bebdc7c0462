// Fills values into a text, in the notation that texts and tables are written in:
//
//     {0}                      the value as it is: 1234567, 0.25, 2024-01-31 09:30:00, 26:03:04
//     {0:00} {0:0.##} {0:#.##} a digit for each 0, and for each # where it isn't a needless zero
//     {0:#,##0}                with commas between thousands
//     {0:N0} {0:F2} {0:D3}     with commas and so many decimals; so many decimals; at least so many digits
//     {0:yyyy-MM-dd HH:mm:ss}  a date; hh are the hours of a clock with twelve
//     {0:d} {0:hh:mm:ss}       the days of a span and what is left beyond them; HH are all its hours
//     {{ and }}                a brace
//
// Halves are rounded away from zero, and a span below zero counts as none. Values are never read as patterns, so they
// may hold what players wrote. Texts that need translating go through LocalizeHelper::Format.
#pragma once

#include <chrono>
#include <initializer_list>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/BigInteger.h"
#include "game/util/DateTime.h"

// A value to be formatted. It holds strings only as views, so it must not outlive the call that it is passed to.
struct PatternValue {
    enum class Kind { words, whole, single, real, date, span };

    PatternValue(std::string_view value) : words(value) {}
    PatternValue(const std::string& value) : words(value) {}
    PatternValue(const char* value) : words(value) {}
    template <std::integral T>
    PatternValue(T value) : kind(Kind::whole), whole(value) {}
    PatternValue(const BigInteger& value) : kind(Kind::whole), whole(value) {}
    PatternValue(float value) : kind(Kind::single), real(value) {}
    PatternValue(double value) : kind(Kind::real), real(value) {}
    PatternValue(DateTime value) : kind(Kind::date), time(value.Since1970()) {}
    template <class Count, class Unit>
    PatternValue(std::chrono::duration<Count, Unit> value)
        : kind(Kind::span), time(std::chrono::duration_cast<DateTime::Span>(value)) {}

    Kind kind = Kind::words;
    std::string_view words;
    BigInteger whole;
    double real = 0;
    DateTime::Span time{};
};

// The values of one call, from a braced list or an existing range.
struct PatternValues : std::span<const PatternValue> {
    PatternValues(std::initializer_list<PatternValue> values) : span(values.begin(), values.size()) {}
    PatternValues(const std::vector<PatternValue>& values) : span(values) {}
};

struct TextPattern {
    // Fills the pattern with the values. A pattern that doesn't match them is returned unchanged and logged once.
    template <class... Values>
    static std::string Format(std::string_view pattern, const Values&... values) {
        return Fill(pattern, {PatternValue(values)...});
    }
    static std::string Fill(std::string_view pattern, PatternValues values);
    // Returns no value for a stray brace, a missing value, or a format that doesn't suit its value.
    static std::optional<std::string> TryFill(std::string_view pattern, PatternValues values);

    // What stands between the braces of each placeholder, such as "1:00"; nothing when the pattern is broken.
    static std::optional<std::set<std::string>> Placeholders(std::string_view pattern);
};
