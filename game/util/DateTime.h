// A date with its time of day, as a clock shows it: without a time zone, to the millisecond. The server's times, the
// events of the design tables and the device's wall clock are compared by what they show.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

class DateTime {
public:
    using Span = std::chrono::milliseconds;

    // The zero date, 0001-01-01 00:00:00: never set.
    DateTime() : DateTime(1, 1, 1) {}
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    // The time that has passed since 1970-01-01 00:00:00; kept within the years 1 to 9999.
    explicit DateTime(Span since1970);

    // What the device's wall clock shows at this moment.
    static DateTime Local(std::chrono::system_clock::time_point moment);
    // The moment at which the device's wall clock shows this date.
    std::chrono::system_clock::time_point Moment() const;

    Span Since1970() const { return mSince1970; }
    // The same day at 00:00:00.
    DateTime Date() const { return DateTime(std::chrono::floor<std::chrono::days>(mSince1970)); }
    Span TimeOfDay() const { return *this - Date(); }
    std::chrono::year_month_day YearMonthDay() const;
    std::chrono::weekday DayOfWeek() const;

    DateTime operator+(Span span) const { return DateTime(mSince1970 + span); }
    DateTime operator-(Span span) const { return DateTime(mSince1970 - span); }
    Span operator-(DateTime other) const { return mSince1970 - other.mSince1970; }
    auto operator<=>(const DateTime&) const = default;

private:
    Span mSince1970;
};

// The form in which records and tables hold it: 2024-01-31T09:30:00, a fraction of the second only when there is one.
std::string ToText(const DateTime& date);
// Also takes 2024/1/31 and 1/31/2024, a blank for the T, and no time or no seconds. A time with an offset such as
// +09:00 becomes the device's local time, one marked Z keeps its clock reading.
bool FromText(std::string_view text, DateTime& date);
