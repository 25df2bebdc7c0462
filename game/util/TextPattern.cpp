/*
 * Fills a pattern in a single pass. Replace walks the pattern and hands each placeholder to a
 * callback: the one from TryFill writes the value by its kind, while the one from Placeholders
 * just notes it down. A failure at any depth is an empty optional that passes up through Replace,
 * so no half-filled text gets out, and Fill turns it into a log entry and the raw pattern. Numbers
 * are handled as decimal digits from DigitsOf on, dates and spans as pairs of letter and number in
 * WriteTime.
 */
#include "game/util/TextPattern.h"

#include <charconv>

#include "engine/device/Log.h"

using namespace std::chrono;

namespace {

// ---- Numbers ----

// Numbers are rounded by their decimal digits, so that 1.005 becomes 1.01 as a reader expects.
struct Decimal {
    bool isNegative = false;
    std::string whole, fraction;

    explicit Decimal(std::string_view text) : isNegative(text.starts_with('-')) {
        text.remove_prefix(isNegative);
        size_t point = text.find('.');
        whole = text.substr(0, point);
        if (point != text.npos) fraction = text.substr(point + 1);
    }

    // Works on the magnitude, since the sign is kept apart; that is why halves go away from zero.
    // For 9.995 and two decimals, the third digit carries, 99 turns into 00, the carry goes on
    // into the whole part, where 9 turns into 0, and the last step puts a 1 in front: 10.00.
    void Round(size_t decimals) {
        if (fraction.size() <= decimals) return;
        bool carries = fraction[decimals] >= '5';
        fraction.resize(decimals);
        for (std::string* digits : {&fraction, &whole}) {
            for (auto digit = digits->rbegin(); carries && digit != digits->rend(); ++digit) {
                carries = *digit == '9';
                *digit = carries ? '0' : char(*digit + 1);
            }
        }
        if (carries) whole.insert(0, 1, '1');
    }
};

// A float has 7 significant digits, a double 15. Any further digits come from the binary representation.
Decimal DigitsOf(const PatternValue& value) {
    if (value.kind == PatternValue::Kind::whole) return Decimal(value.whole.ToString());
    int trusted = value.kind == PatternValue::Kind::single ? 7 : 15;
    // The digits before the point use up part of the trusted ones: a float of 1234.5 has 4, which
    // leaves 3 decimals. Below 0.1 the count is negative, which gives small values more decimals.
    // Zero is set apart because it has no logarithm.
    int wholeDigits = value.real == 0 ? 1 : int(std::floor(std::log10(std::abs(value.real)))) + 1;
    return Decimal(fmt::format("{:.{}f}", value.real, std::max(trusted - wholeDigits, 0)));
}

struct NumberForm {
    size_t minDigits = 1, minDecimals = 0, maxDecimals = std::string::npos;
    bool hasCommas = false;
};

// Parses forms such as N2, F2 and D2.
std::optional<NumberForm> ReadNamedForm(std::string_view form) {
    bool isWhole = form[0] == 'D';
    // A single byte limits the count to 255, so from_chars rejects a form such as N300.
    uint8_t count = isWhole ? 1 : 2;
    if (form.size() > 1) {
        auto [end, error] = std::from_chars(form.data() + 1, form.data() + form.size(), count);
        if (error != std::errc() || end != form.data() + form.size()) return {};
    }
    if (isWhole) return NumberForm{.minDigits = count, .maxDecimals = 0};
    return NumberForm{.minDecimals = count, .maxDecimals = count, .hasCommas = form[0] == 'N'};
}

std::optional<NumberForm> ReadNumberForm(std::string_view form) {
    if (form.empty()) return NumberForm();
    if (form[0] == 'N' || form[0] == 'F' || form[0] == 'D') return ReadNamedForm(form);
    std::string_view whole = form.substr(0, form.find('.'));
    std::string_view fraction = form.substr(std::min(whole.size() + 1, form.size()));
    if (whole.find_first_not_of("0#,") != form.npos || fraction.find_first_not_of("0#") != form.npos) return {};
    // In #,##0.0# one 0 stands before the point, so there is at least one digit. After the point
    // the last 0 comes first, so there is at least one decimal and at most two. Without any 0
    // there, rfind gives npos, and adding 1 wraps it to 0.
    return NumberForm{.minDigits = size_t(std::ranges::count(whole, '0')),
                      .minDecimals = fraction.rfind('0') + 1,
                      .maxDecimals = fraction.size(),
                      .hasCommas = whole.find(',') != form.npos};
}

std::optional<std::string> WriteNumber(const PatternValue& value, std::string_view formText) {
    auto form = ReadNumberForm(formText);
    if (!form) return {};
    // Infinity and NaN have no digits to count, so they leave before DigitsOf takes a logarithm.
    // Whole numbers pass, as their real stays 0.
    if (!std::isfinite(value.real)) return fmt::to_string(value.real);

    Decimal number = DigitsOf(value);
    number.Round(form->maxDecimals);
    std::string &whole = number.whole, &fraction = number.fraction;
    // Outer zeros go first, so that the form alone decides how many come back. If a part is
    // nothing but zeros, the search gives npos and the erasure empties it.
    whole.erase(0, whole.find_first_not_of('0'));
    fraction.erase(fraction.find_last_not_of('0') + 1);
    // Decided after rounding, so that -0.001 as F2 becomes 0.00 without a minus.
    bool hasSign = number.isNegative && !(whole.empty() && fraction.empty());

    if (whole.size() < form->minDigits) whole.insert(0, form->minDigits - whole.size(), '0');
    if (fraction.size() < form->minDecimals) fraction.resize(form->minDecimals, '0');
    // Going from the right keeps the remaining positions valid: 1234567 gets a comma at 4, then at
    // 1. Padding is already in place, so 0,000 turns 5 into 0,005.
    for (int i = int(whole.size()) - 3; form->hasCommas && i > 0; i -= 3) whole.insert(size_t(i), 1, ',');
    return (hasSign ? "-" : "") + whole + (fraction.empty() ? "" : ".") + fraction;
}

// ---- Dates and spans ----

// A letter in a form, and the number that replaces it.
using TimeField = std::pair<char, int64_t>;

// A run of the same letter is replaced by its number, padded with zeros to the length of the run. Other characters are
// kept, as is any character after a backslash.
std::optional<std::string> WriteTime(std::string_view form, std::initializer_list<TimeField> fields) {
    std::string text;
    bool hasField = false;
    while (!form.empty()) {
        auto field = std::ranges::find(fields, form[0], &TimeField::first);
        size_t length = 1;
        if (field != fields.end()) {
            length = std::min(form.find_first_not_of(form[0]), form.size());
            bool isShortYear = form[0] == 'y' && length <= 2;
            text += fmt::format("{:0{}}", isShortYear ? field->second % 100 : field->second, length);
            hasField = true;
        } else {
            if (form[0] == '\\' && form.size() > 1) form.remove_prefix(1);
            text += form[0];
        }
        form.remove_prefix(length);
    }
    // A form without a single time letter, such as N0 for a date, counts as a mismatch.
    return hasField ? std::optional(text) : std::nullopt;
}

std::optional<std::string> WriteDate(DateTime date, std::string_view form) {
    auto day = date.YearMonthDay();
    int64_t second = floor<seconds>(date.TimeOfDay()).count(), hour = second / 3600;
    // A clock with twelve hours has no 0: hour 0 gives 11 % 12 + 1 = 12, and hour 13 gives 24 % 12
    // + 1 = 1.
    return WriteTime(form.empty() ? "yyyy-MM-dd HH:mm:ss" : form, {{'y', int(day.year())},
                                                                   {'M', unsigned(day.month())},
                                                                   {'d', unsigned(day.day())},
                                                                   {'H', hour},
                                                                   {'h', (hour + 11) % 12 + 1},
                                                                   {'m', second / 60 % 60},
                                                                   {'s', second % 60}});
}

std::optional<std::string> WriteSpan(DateTime::Span span, std::string_view form) {
    // For 93784 seconds hour is 26, so H gives 26, d gives 1 and h gives 2.
    int64_t second = std::max<int64_t>(floor<seconds>(span).count(), 0), hour = second / 3600;
    return WriteTime(form.empty() ? "HH:mm:ss" : form,
                     {{'d', hour / 24}, {'H', hour}, {'h', hour % 24}, {'m', second / 60 % 60}, {'s', second % 60}});
}

// ---- Patterns ----

std::optional<std::string> Write(const PatternValue& value, std::string_view form) {
    switch (value.kind) {
        case PatternValue::Kind::words:
            // Words ignore the form, so {0:N0} is accepted for them.
            return std::string(value.words);
        case PatternValue::Kind::date:
            return WriteDate(DateTime(value.time), form);
        case PatternValue::Kind::span:
            return WriteSpan(value.time, form);
        default:
            return WriteNumber(value, form);
    }
}

struct Placeholder {
    size_t index = 0;
    std::string_view form;
};

std::optional<Placeholder> ReadPlaceholder(std::string_view inner) {
    Placeholder placeholder;
    auto [end, error] = std::from_chars(inner.data(), inner.data() + inner.size(), placeholder.index);
    inner.remove_prefix(size_t(end - inner.data()));
    // The index must reach to the end or to the first colon. Later colons belong to the form, as
    // in 0:HH:mm:ss.
    if (error != std::errc() || !(inner.empty() || inner.starts_with(':'))) return {};
    if (!inner.empty()) placeholder.form = inner.substr(1);
    return placeholder;
}

// Replaces each placeholder by the result of `write`. Returns nothing if the pattern is invalid or `write` returns
// nothing.
template <class WritePlaceholder>
std::optional<std::string> Replace(std::string_view pattern, WritePlaceholder write) {
    std::string text;
    for (size_t brace; (brace = pattern.find_first_of("{}")) != pattern.npos;) {
        text += pattern.substr(0, brace);
        pattern.remove_prefix(brace);
        if (pattern.starts_with("{{") || pattern.starts_with("}}")) {
            text += pattern[0];
            pattern.remove_prefix(2);
            continue;
        }
        size_t end = pattern.find_first_of("{}", 1);
        // A lone closing brace, an unclosed placeholder and an opening brace inside one all break
        // the pattern. The npos test has to come before pattern[end] is read.
        if (pattern[0] == '}' || end == pattern.npos || pattern[end] == '{') return {};
        auto placeholder = ReadPlaceholder(pattern.substr(1, end - 1));
        auto written = placeholder ? write(*placeholder) : std::nullopt;
        if (!written) return {};
        text += *written;
        pattern.remove_prefix(end + 1);
    }
    return text += pattern;
}

}  // namespace

std::optional<std::string> TextPattern::TryFill(std::string_view pattern, PatternValues values) {
    return Replace(pattern, [&](Placeholder place) {
        return place.index < values.size() ? Write(values.begin()[place.index], place.form) : std::nullopt;
    });
}

std::string TextPattern::Fill(std::string_view pattern, PatternValues values) {
    if (auto text = TryFill(pattern, values)) return *text;
    // Each pattern is reported once, since a countdown would repeat the error every second.
    static std::set<std::string> told;
    if (told.emplace(pattern).second) Log::Error("the text \"{}\" doesn't fit its {} values", pattern, values.size());
    return std::string(pattern);
}

std::optional<std::set<std::string>> TextPattern::Placeholders(std::string_view pattern) {
    std::set<std::string> found;
    // The empty text it returns counts as success and keeps Replace going to the end. Forms aren't
    // checked against a value here, so 0:xyz is listed too. Repeats merge in the set, and {00} is
    // noted as 0.
    auto note = [&](Placeholder place) {
        found.insert(fmt::format("{}{}{}", place.index, place.form.empty() ? "" : ":", place.form));
        return std::optional(std::string());
    };
    return Replace(pattern, note) ? std::optional(found) : std::nullopt;
}
