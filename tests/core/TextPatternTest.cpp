/*
 * Runs tables of patterns through TextPattern: one list is formatted with a single value and
 * compared with the exact text, the other must be turned down by TryFill. The rows settle the edge
 * cases: halves round away from zero (2.5 gives 3), a negative that rounds to nothing loses its
 * sign, and a duration drops its fraction of a second, so 4999ms counts as 4.
 */
#include "game/util/TextPattern.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(TextPatternTest, WritesEachValueInItsForm) {
    const DateTime evening(2024, 1, 5, 21, 3, 9);
    const struct {
        const char* pattern;
        PatternValue value;
        const char* text;
    } cases[] = {
        {"{0}", -1234567, "-1234567"},
        {"{0}", 0, "0"},
        {"{0}", 0.1f * 3, "0.3"},
        {"{0}", 0.1 + 0.2, "0.3"},
        {"{0}", 16777216.f, "16777216"},
        {"{0:00}", 5, "05"},
        {"{0:00}", 123, "123"},
        {"{0:D3}", -7, "-007"},
        {"{0:0}", 2.5, "3"},
        {"{0:0.##}", 1.005, "1.01"},
        {"{0:0.##}", 99.999f, "100"},
        {"{0:0.#}", -0.04, "0"},
        {"{0:0.###}", 0.0625f, "0.063"},
        {"{0:0.00}", 3, "3.00"},
        {"{0:#.##}", 0.5, ".5"},
        {"{0:##.##}", 0, ""},
        {"{0:F2}", 1234.5, "1234.50"},
        {"{0:N0}", -999999.5, "-1,000,000"},
        {"{0:#,##0}", 0, "0"},
        {"{0:#,##0.##}", 123456.789, "123,456.79"},
        {"{0:#,##0}", *BigInteger::Parse("12345678901234567890123"), "12,345,678,901,234,567,890,123"},
        {"{0}", evening, "2024-01-05 21:03:09"},
        {"{0:yy.M.d hh\\:mm}", evening, "24.1.5 09:03"},
        {"{0:hh}", evening.Date(), "12"},
        {"{0}", 26h + 3min + 4999ms, "26:03:04"},
        {"{0:d}일 {0:hh:mm}", 26h + 3min, "1일 02:03"},
        {"{0:mm:ss}", -5s, "00:00"},
        {"{{{0:00}}}", "{0}", "{{0}}"},
    };
    for (auto& [pattern, value, text] : cases) EXPECT_EQ(TextPattern::Format(pattern, value), text) << pattern;
}

TEST(TextPatternTest, RefusesWhatDoesNotFitItsValues) {
    // Two values are passed, a number and a date, so {2} is out of range. {0:yyyy} asks a number
    // for a date form, {1:00} a date for a number form.
    for (const char* pattern :
         {"{", "}", "{0", "{}", "{a}", "{-1}", "{0 }", "{0{0}}", "{2}", "{0:yyyy}", "{0:N999}", "{1:00}"})
        EXPECT_FALSE(TextPattern::TryFill(pattern, {5, DateTime()})) << pattern;
}
