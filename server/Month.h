// A calendar month. On this server, time-limited boards, passes and notices each run for one month.
#pragma once

#include "game/util/DateTime.h"

struct Month {
    explicit Month(DateTime day) {
        auto date = day.YearMonthDay();
        auto month = date.year() / date.month();
        first = DateTime(std::chrono::sys_days(month / 1).time_since_epoch());
        last = DateTime(std::chrono::sys_days(month / std::chrono::last).time_since_epoch() + std::chrono::days(1) -
                        std::chrono::seconds(1));
    }

    // Its first and its last second.
    DateTime first, last;
};
