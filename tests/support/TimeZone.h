// Moves the device to a time zone for as long as this lives. The zones are written out, such as "CET-1CEST,M3.5.0,M10.5.0/3",
// so that the machine needs to know none.
#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

class TimeZone {
public:
    explicit TimeZone(const char* zone) {
        if (const char* before = std::getenv("TZ")) mBefore = before;
        setenv("TZ", zone, 1);
        tzset();
    }
    ~TimeZone() {
        mBefore ? setenv("TZ", mBefore->c_str(), 1) : unsetenv("TZ");
        tzset();
    }
    TimeZone(const TimeZone&) = delete;

private:
    std::optional<std::string> mBefore;
};
