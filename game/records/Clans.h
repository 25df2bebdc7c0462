// Clans, which players know as guilds.
#pragma once

#include "game/records/Messages.h"

// A clan as a row of a list. Its emblem is an icon in a frame.
struct ClanSimpleInfo {
    int64_t clan_uid = 0;
    int clan_icon = 0;
    int clan_frame = 0;
    std::string clan_name;
    int member_count = 1;
    eClanState clan_state{};
    int clan_level = 0;
    RECORD(ClanSimpleInfo, clan_uid, clan_icon, clan_frame, clan_name, member_count, clan_state, clan_level)
};

struct ClanInfo {
    int64_t clan_uid = 0;
    int clan_icon = 0;
    int clan_frame = 0;
    std::string clan_name;
    std::string clan_notice;
    eClanState clan_state{};
    std::vector<int64_t> member_uids;
    int64_t create_date = 0;
    RECORD(ClanInfo, clan_uid, clan_icon, clan_frame, clan_name, clan_notice, clan_state, member_uids, create_date)
};

// A member, or a player who asks to become one.
struct ClanMemberInfo {
    int64_t clan_uid = 0;
    int64_t user_uid = 0;
    std::string nick;
    eClanMemberGrade member_grade{};
    int64_t join_date = 0;
    int64_t last_login_date = 0;
    Shared<UserViewInfo> viewInfo;
    int64_t contribute = 0;
    RECORD(ClanMemberInfo, clan_uid, user_uid, nick, member_grade, join_date, last_login_date, viewInfo, contribute)
};

struct ClanMemberAttendanceInfo : ClanMemberInfo {
    int64_t attendance_date = 0;
    RECORD(ClanMemberAttendanceInfo, attendance_date)
};

// A player's clan membership, or the clans that he has asked to join.
struct UserClanInfo {
    int64_t user_uid = 0;
    std::string nick;
    std::vector<int64_t> join_request_clan_uids;
    int64_t clan_uid = 0;
    eClanMemberGrade member_grade{};
    int64_t join_date = 0;
    RECORD(UserClanInfo, user_uid, nick, join_request_clan_uids, clan_uid, member_grade, join_date)
};

// The players who have asked to join a clan.
struct ClanRequestInfos {
    std::vector<int64_t> request_user_uids;
    RECORD(ClanRequestInfos, request_user_uids)
};

// Whether something new waits in the clan.
struct ClanPipmarkInfo {
    int64_t clan_uid = 0;
    bool haveJoinRequest = false;
    bool haveClanPresent = false;
    RECORD(ClanPipmarkInfo, clan_uid, haveJoinRequest, haveClanPresent)
};

// What a member's purchase brings the whole clan.
struct ClanPresentInfo {
    int64_t sender_uid = 0;
    std::string sender_name;
    std::string product_id;
    Records<RewardInfo> rewardInfos;
    int64_t unix_send_date = 0;
    int64_t unix_expire_date = 0;
    RECORD(ClanPresentInfo, sender_uid, sender_name, product_id, rewardInfos, unix_send_date, unix_expire_date)
};

// A clan present as it appears for each member.
struct ClanPresentMailInfo {
    int64_t uniqueID = 0;
    std::string sender_name;
    std::string title;
    std::string contents;
    Records<RewardInfo> rewardInfos;
    int64_t expire_date = 0;
    Records<MailDescArguments> arguments;
    RECORD(ClanPresentMailInfo, uniqueID, sender_name, title, contents, rewardInfos, expire_date, arguments)
};

struct ClanBuffLevelInfo {
    int tid = 0;
    int level = 0;
    RECORD(ClanBuffLevelInfo, tid, level)
};
