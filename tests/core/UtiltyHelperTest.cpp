/*
 * Checks the helpers below the screens: reading and writing dates, time zones, server timestamps,
 * week counts, enciphering, random values and name rules. Most tests walk a table of inputs and
 * expected results, and several also go the way back, from date to timestamp or from enciphered
 * text to plain. Zone, clock, seed and cipher texts are set at the start of the tests that depend
 * on them.
 */
#include "game/util/UtiltyHelper.h"

#include "engine/math/Random.h"
#include "engine/reflect/Text.h"
#include "engine/time/Clock.h"
#include "game/core/ui/UtilHelper.h"
#include "tests/support/TimeZone.h"

using namespace std::chrono_literals;

TEST(DateTimeTest, ReadsAndWritesTexts) {
    struct {
        std::string text, written;
    } cases[] = {
        {"2026-03-02T09:30:05", "2026-03-02T09:30:05"}, {"2026-03-02T09:30:05.2500000Z", "2026-03-02T09:30:05.25"},
        {" 2026-3-2 9:30 ", "2026-03-02T09:30:00"},     {"2026/12/31", "2026-12-31T00:00:00"},
        {"12/31/2026 23:59:59", "2026-12-31T23:59:59"}, {"0001-01-01T00:00:00", "0001-01-01T00:00:00"},
    };
    for (auto& [text, written] : cases) {
        // The date starts as something else, so a row can't pass by leaving it untouched. Days and
        // months may have one digit, a missing time means midnight, and zeros at the end of a
        // fraction are dropped when written.
        DateTime date(2000, 1, 1);
        EXPECT_TRUE(ReadText(text, date)) << text;
        EXPECT_EQ(ToText(date), written) << text;
    }
    for (auto text : {"", "today", "2026-02-29", "2026-13-01", "2026-03-02T", "2026-03-02T24:00:00", "2026-03-02T09",
                      "2026-03-02T09:30:05.", "2026-03-02T09:30:05+", "2026-03-02 09:30 pm", "2026-03", "-5-03-02"}) {
        // A failed read must leave the old value alone, even when the text began well, as with a
        // day that 2026 doesn't have (29 February) or an hour of 24.
        DateTime date(2000, 1, 1);
        EXPECT_FALSE(ReadText(text, date)) << text;
        EXPECT_EQ(date, DateTime(2000, 1, 1)) << text;
    }
}

TEST(DateTimeTest, AnOffsetLeadsToTheLocalTime) {
    // In this notation the sign is turned round: KST-9 is nine hours ahead of UTC. So 09:30 at
    // -01:30 is 11:00 UTC and 20:00 in Seoul.
    TimeZone seoul("KST-9");
    DateTime date;
    EXPECT_TRUE(FromText("2026-03-02T09:30:00-01:30", date));
    EXPECT_EQ(ToText(date), "2026-03-02T20:00:00");
    // Nine hours more would pass the last year, so the result stops at the largest date.
    EXPECT_TRUE(FromText("9999-12-31T23:59:59+00:00", date));
    EXPECT_EQ(ToText(date), "9999-12-31T23:59:59.999");
}

TEST(DateTimeTest, TheWallClockFollowsTheZoneAndItsSummerTime) {
    // The second CET row is one second after the first, yet the wall clock goes from 01:59:59 to
    // 03:00, as the hour between is skipped. Each row is checked both ways.
    struct {
        const char* zone;
        DateTime shown;
        int64_t moment;
    } cases[] = {
        {"KST-9", {1970, 1, 1, 9}, 0},
        {"KST-9", {2025, 7, 1}, 1751295600},
        {"CET-1CEST,M3.5.0,M10.5.0/3", {2025, 3, 30, 1, 59, 59}, 1743296399},
        {"CET-1CEST,M3.5.0,M10.5.0/3", {2025, 3, 30, 3}, 1743296400},
        {"PST8PDT,M3.2.0,M11.1.0", {2025, 11, 2, 3}, 1762081200},
    };
    for (auto& [zone, shown, moment] : cases) {
        TimeZone there(zone);
        auto expected = std::chrono::system_clock::from_time_t(moment);
        EXPECT_EQ(shown.Moment(), expected) << zone << ToText(shown);
        EXPECT_EQ(DateTime::Local(expected), shown) << zone << ToText(shown);
    }
}

TEST(UtiltyHelperTest, ConvertsServerTimes) {
    struct {
        double timestamp;
        std::string text;
        int64_t back;
    } cases[] = {
        {0, "1970-01-01T00:00:00", 0},
        {1.0004, "1970-01-01T00:00:01", 1},
        {0.9995, "1970-01-01T00:00:01", 1},
        {-1, "1969-12-31T23:59:59", -1},
        {-0.5, "1969-12-31T23:59:59.5", -1},
        {1772443805.25, "2026-03-02T09:30:05.25", 1772443805},
        {1e300, "9999-12-31T23:59:59.999", 253402300799},
    };
    // Dates keep milliseconds, rounded to the nearest: 0.9995 becomes a full second. The way back
    // rounds down to whole seconds, so -0.5 gives -1 and not 0. A value far too large ends at the
    // last date instead of overflowing.
    for (auto& [timestamp, text, back] : cases) {
        DateTime date = UtiltyHelper::ConvertFromUnixTimestamp(timestamp);
        EXPECT_EQ(ToText(date), text);
        EXPECT_EQ(UtiltyHelper::ConvertToUnixTimestamp(date), back);
    }
}

TEST(UtiltyHelperTest, CountsWeeks) {
    EXPECT_EQ(UtiltyHelper::SelectWeeks(DateTime(2020, 6, 7, 23, 59, 59)), 0);
    EXPECT_EQ(UtiltyHelper::SelectWeeks(DateTime(2020, 6, 8)), 1);
    // Week 0 starts on Monday, 1 June 2020, and the division drops the remainder towards zero. 26
    // May is 6 days before and still gives 0, while 25 May is 7 days before and gives -1, with its
    // time of day ignored.
    EXPECT_EQ(UtiltyHelper::SelectWeeks(DateTime(2020, 5, 26)), 0);
    EXPECT_EQ(UtiltyHelper::SelectWeeks(DateTime(2020, 5, 25, 12)), -1);
    EXPECT_EQ(UtiltyHelper::SelectWeeks(DateTime(2026, 3, 2)), 300);
    Clock clock;
    clock.SetDate(std::chrono::sys_days(2026y / 3 / 4) + 12h);  // Wednesday, in every time zone
    EXPECT_EQ(UtiltyHelper::SelectWeeks(), 300);
    EXPECT_EQ(UtiltyHelper::GetPvpWeeks(DateTime(2020, 6, 11), 0), 1);
    EXPECT_EQ(UtiltyHelper::GetPvpWeeks(DateTime(2020, 6, 11), 1), 0);
    // Sunday is 7, not 0, so a week runs from Monday as 1.
    EXPECT_EQ(UtiltyHelper::GetDayOfWeekByIndex(DateTime(2020, 6, 7)), 7);
    EXPECT_EQ(UtiltyHelper::GetDayOfWeekByIndex(DateTime(2020, 6, 1, 23)), 1);
}

// The enciphered text was made with the openssl command.
TEST(UtiltyHelperTest, EnciphersTexts) {
    // Must come before any enciphering. The 11 characters here and the first five of the key given
    // later make 16, so what follows "k1k2k" changes nothing.
    UtiltyHelper::SetAesTexts("fixedpart11", "0123456789abcdef");
    EXPECT_EQ(UtiltyHelper::AESEncrypt("k1k2k and more", "골드 😀"), "wZRLhQxWXv9b0kO/jbPqIQ==");
    EXPECT_EQ(UtiltyHelper::AESDecrypt("k1k2k", "wZRLhQxWXv9b0kO/jbPqIQ=="), "골드 😀");
    EXPECT_EQ(UtiltyHelper::AESDecrypt("k1k2k", UtiltyHelper::AESEncrypt("k1k2k", "")), "");
    EXPECT_THROW(UtiltyHelper::AESEncrypt("k1k2", "text"), std::out_of_range);
    // Five characters but 15 bytes in UTF-8, so the joined key has the wrong length. With four
    // letters, as above, there are too few to take.
    EXPECT_THROW(UtiltyHelper::AESEncrypt("한국어한국", "text"), std::invalid_argument);
    EXPECT_THROW(UtiltyHelper::AESDecrypt("other", "wZRLhQxWXv9b0kO/jbPqIQ=="), std::runtime_error);
    EXPECT_THROW(UtiltyHelper::AESDecrypt("k1k2k", "no Base64"), std::runtime_error);
}

TEST(RandomTest, TheSameSeedGivesTheSameRolls) {
    auto rolls = [] {
        Random::Seed(7);
        std::vector<int> numbers;
        for (int i = 0; i < 1000; ++i) numbers.push_back(Random::Range(-1, 3));
        return numbers;
    };
    std::vector<int> numbers = rolls();
    EXPECT_EQ(numbers, rolls());
    // The upper end is left out for whole numbers: Range(-1, 3) gives -1 to 2. Equal ends give
    // that number, and for floats both ends are allowed.
    EXPECT_EQ(std::set(numbers.begin(), numbers.end()), (std::set{-1, 0, 1, 2}));
    EXPECT_EQ(Random::Range(5, 5), 5);
    for (int i = 0; i < 1000; ++i) {
        float real = Random::Range(0.5f, 2.0f);
        EXPECT_TRUE(real >= 0.5f && real <= 2.0f) << real;
    }
}

TEST(RandomTest, RandomTextsHaveTheirLengthAndLetters) {
    std::string text = RandomGenerator::GenerateString(1000);
    EXPECT_EQ(text.size(), 1000);
    EXPECT_EQ(text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789"), text.npos);
    EXPECT_NE(text, RandomGenerator::GenerateString(1000));
    EXPECT_EQ(RandomGenerator::GenerateString(0), "");
    EXPECT_THROW(RandomGenerator::GenerateString(-1), std::overflow_error);
    EXPECT_EQ(UtiltyHelper::GetRandomString().size(), 4);
}

TEST(UtilHelperTest, RefusesNamesWithSingleLettersAndPunctuation) {
    // True means refused. The letters ㄲ and ㅒ pass although they stand alone, unlike ㅋ and ㅣ
    // below.
    for (auto name : {"홍길동", "Anna 7", "ㄲ", "가ㅒ", "é", ""})
        EXPECT_FALSE(UtilHelper::InvalidNickFilter(name)) << name;
    for (auto name : {"ㅋㅋㅋ", "홍ㅣ", "a_b", "a-b", "a\\b", "a`", "(a"}) {
        EXPECT_TRUE(UtilHelper::InvalidNickFilter(name)) << name;
    }
}

TEST(UtilHelperTest, ShortensByCharacters) {
    // Twenty characters are 60 bytes, so counting bytes would cut this text. The dots come on top
    // of the twenty.
    std::string twenty = "가나다라마바사아자차가나다라마바사아자차";
    EXPECT_EQ(UtilHelper::StringTransfer(twenty), twenty);
    EXPECT_EQ(UtilHelper::StringTransfer(twenty + "카"), twenty + "...");
}
