// The quests of beginners and of players who came back open day by day. The server and the client share this rule.
#pragma once

#include "game/records/UserInfo.h"

// Whether the day of this category has come. Categories that belong to no such track are always open.
inline bool IsQuestDayOpen(const UserInfoCommon& user, eQuestCategory category, DateTime now) {
    using enum eQuestCategory;
    auto at = [](int64_t unixTime) { return DateTime(std::chrono::seconds(unixTime)); };
    auto hasCome = [&](int64_t start, eQuestCategory firstDay) {
        return start > 0 && now >= at(start).Date() + std::chrono::days(int(category) - int(firstDay));
    };
    if (category >= return_user_daily_open_1)
        return now < at(user.return_user_end) && hasCome(user.return_user_start, return_user_daily_open_1);
    if (category >= new_user_daily_open_1 && category <= new_user_daily_open_7)
        return hasCome(user.userQuestInfo.new_user_quest_start_date, new_user_daily_open_1);
    return true;
}
