/*
 * Keeps a clock reading as milliseconds since 1970 and converts it to and from calendar fields,
 * text and moments of the system clock. The device's time zone matters just in ToLocal and Moment;
 * the rest is plain arithmetic on the reading. FromText hands one Reader through ReadDate,
 * ReadTimeOfDay and ReadOffset in that order, and each takes its part off the front of the text.
 */
#include "game/util/DateTime.h"

#include <fmt/format.h>

#include <charconv>
#include <ctime>
#include <optional>

#include "engine/reflect/Letters.h"

using namespace std::chrono;

namespace {

constexpr milliseconds Since1970(year_month_day date) {
    return sys_days(date).time_since_epoch();
}

constexpr milliseconds firstMoment = Since1970(1y / 1 / 1);
constexpr milliseconds lastMoment = Since1970(year(10000) / 1 / 1) - 1ms;

// Converts a UTC time since 1970 to the device's local time.
milliseconds ToLocal(milliseconds utc) {
    // Rounds down, so that a time before 1970 doesn't slip into the following second.
    std::time_t time = floor<seconds>(utc).count();
    std::tm clock{};
    localtime_r(&time, &clock);
    return utc + seconds(clock.tm_gmtoff);
}

// Parses numbers and separators from the start of a text.
struct Reader {
    std::string_view text;

    bool Take(char sign) {
        if (!text.starts_with(sign)) return false;
        text.remove_prefix(1);
        return true;
    }

    // The minus sign is refused up front because from_chars would accept it, and "-0" would then
    // pass as 0. The digits are removed even when the number is out of range, so a caller gives up
    // after a failure.
    bool Take(int& number, int min, int max) {
        if (text.empty() || text[0] == '-') return false;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        text.remove_prefix(end - text.data());
        return error == std::errc() && number >= min && number <= max;
    }

    // Parses the fraction of a second.
    bool TakeFraction(milliseconds& fraction) {
        size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
        // Cut or padded to three digits: "5" becomes 500 ms, and "1239" becomes 123 ms without
        // rounding.
        std::string thousandths(text.substr(0, std::min<size_t>(digits, 3)));
        thousandths.resize(3, '0');
        text.remove_prefix(digits);
        fraction = milliseconds(std::stoi(thousandths));
        return digits > 0;
    }
};

std::optional<milliseconds> ReadDate(Reader& reader) {
    int first = 0, second = 0, third = 0;
    if (!reader.Take(first, 1, 9999)) return {};
    char separator = reader.text.starts_with('/') ? '/' : '-';
    bool read =
        reader.Take(separator) && reader.Take(second, 1, 31) && reader.Take(separator) && reader.Take(third, 1, 9999);
    if (!read) return {};
    // 1/31/2024 ends in 2024, which can't be a day, so the year is last; 2024/1/31 ends in 31 and
    // is read year first.
    bool yearLast = separator == '/' && third > 31;
    year_month_day date = yearLast ? year(third) / first / second : year(first) / second / third;
    // Refuses February 30, which sys_days would otherwise roll over into March.
    if (!date.ok()) return {};
    return Since1970(date);
}

std::optional<milliseconds> ReadTimeOfDay(Reader& reader) {
    int hour = 0, minute = 0, second = 0;
    milliseconds fraction{};
    if (!reader.Take(hour, 0, 23) || !reader.Take(':') || !reader.Take(minute, 0, 59)) return {};
    // Seconds may be missing, but a colon must be followed by them.
    if (reader.Take(':') && !reader.Take(second, 0, 59)) return {};
    if (reader.Take('.') && !reader.TakeFraction(fraction)) return {};
    return hours(hour) + minutes(minute) + seconds(second) + fraction;
}

std::optional<minutes> ReadOffset(Reader& reader) {
    int sign = reader.Take('-') ? -1 : 1;
    int hour = 0, minute = 0;
    if (sign == 1 && !reader.Take('+')) return {};
    if (!reader.Take(hour, 0, 14) || !reader.Take(':') || !reader.Take(minute, 0, 59)) return {};
    return sign * (hours(hour) + minutes(minute));
}

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second)
    : DateTime(::Since1970(std::chrono::year(year) / month / day) + hours(hour) + minutes(minute) + seconds(second)) {}

// Sums and differences of a date and a span pass through here too, so they stop at the first or
// last moment instead of leaving the range.
DateTime::DateTime(Span since1970) : mSince1970(std::clamp(since1970, firstMoment, lastMoment)) {}

DateTime DateTime::Local(system_clock::time_point moment) {
    return DateTime(ToLocal(floor<milliseconds>(moment.time_since_epoch())));
}

system_clock::time_point DateTime::Moment() const {
    auto second = floor<seconds>(mSince1970);
    std::time_t time = second.count();
    std::tm clock{};
    // Used just to split the reading into fields; mktime then takes these as local time. With the
    // device at +09:00, a reading of 09:30 gives 00:30 UTC.
    gmtime_r(&time, &clock);
    clock.tm_isdst = -1;  // summer or winter time, as the zone has it on that day
    return system_clock::from_time_t(std::mktime(&clock)) + (mSince1970 - second);
}

year_month_day DateTime::YearMonthDay() const {
    return sys_days(floor<days>(mSince1970));
}

weekday DateTime::DayOfWeek() const {
    return sys_days(floor<days>(mSince1970));
}

std::string ToText(const DateTime& date) {
    auto day = date.YearMonthDay();
    hh_mm_ss time(date.TimeOfDay());
    std::string text =
        fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", int(day.year()), unsigned(day.month()), unsigned(day.day()),
                    time.hours().count(), time.minutes().count(), time.seconds().count());
    // Without this return, the trimming below would leave a bare dot after a whole second.
    if (time.subseconds().count() == 0) return text;
    text += fmt::format(".{:03}", time.subseconds().count());
    return text.substr(0, text.find_last_not_of('0') + 1);
}

bool FromText(std::string_view text, DateTime& date) {
    Reader reader{Trimmed(text)};
    auto day = ReadDate(reader);
    if (!day) return false;
    if (reader.text.empty()) {
        date = DateTime(*day);
        return true;
    }

    if (!reader.Take('T') && !reader.Take(' ')) return false;
    auto time = ReadTimeOfDay(reader);
    if (!time) return false;
    DateTime read(*day + *time);
    // Text that ends after the time is taken as it reads, just like one marked Z.
    if (!reader.text.empty() && !reader.Take('Z')) {
        auto offset = ReadOffset(reader);
        if (!offset) return false;
        // For 09:30+02:00, subtracting the offset gives 07:30 UTC, which a device at +09:00 shows
        // as 16:30.
        read = DateTime(ToLocal(read.Since1970() - *offset));
    }
    // Leftover text fails the whole parse, and date keeps its old value.
    if (!reader.text.empty()) return false;
    date = read;
    return true;
}
