// The calls around an account: creating it, signing in, the change of day, its name, whom it blocks, and its end.
#pragma once

#include "game/userdata/models/Accounts.h"
#include "game/userdata/models/Events.h"
#include "game/userdata/models/RewardResult.h"
#include "game/userdata/models/Servers.h"
#include "game/userdata/records/Call.h"

struct CreateIDReq {
    static constexpr auto path = "api/v1/User/CreateID";
    std::string id;
    RECORD(CreateIDReq, id)
};
struct CreateIDRes : DefaultRes {
    std::string id;
    RECORD(CreateIDRes, id)
};

// ---- Signing in ----

struct LoginReq {
    static constexpr auto path = "api/v1/User/Login";
    ClientVersionInfo clientVer;
    std::string id;
    std::optional<std::string> token;
    std::optional<std::string> autoReconnectKey;  // only when the client signs in again by itself
    RECORD(LoginReq, clientVer, id, token, autoReconnectKey)
};

// The whole player with all that the lobby needs. A refused login only says why: the ban or the deletion of the account.
template <class User>
struct LoginRes : DefaultRes {
    Shared<User> user;
    std::string chat_server_url;
    int64_t unix_server_time = 0;
    bool haveMail = false;
    bool today_login = false;  // the first login of the day
    Records<AttendanceInfo> attendanceInfos;
    Records<SeasonPassInfo> seasonPassInfos;
    Records<ChatBlockInfo> chatBlockList;
    bool firstLogin = false;
    Records<FixedTimeEventInfo> fixedTimeEventInfos;
    Records<RateUpSummonEventInfo> rateupSummonEventInfos;
    DateTime seasonRankEndDate;
    Shared<NewbieChannelInfo> myNewbieChannelInfo;
    Shared<SPRankChannelInfo> mySPRankChannelInfo;
    int64_t my_clan_uid = 0;
    Shared<ClanMemberInfo> myClanMemberInfo;
    DateTime banEndDate;  // also the day on which a deletion takes effect
    std::string banned_user_msg;
    DateTime deleteAccountStartDate;
    int idle_acc_second = 0;
    Shared<RewardResult> idleRewardResult;
    RECORD(LoginRes, user, chat_server_url, unix_server_time, haveMail, today_login, attendanceInfos, seasonPassInfos,
           chatBlockList, firstLogin, fixedTimeEventInfos, rateupSummonEventInfos, seasonRankEndDate,
           myNewbieChannelInfo, mySPRankChannelInfo, my_clan_uid, myClanMemberInfo, banEndDate, banned_user_msg,
           deleteAccountStartDate, idle_acc_second, idleRewardResult)
};

// ---- Every day ----

struct MidnightRefreshReq : DefaultReq {
    static constexpr auto path = "api/v1/User/MidnightRefresh";
    int64_t cur_client_unixtime = 0;
    RECORD(MidnightRefreshReq, cur_client_unixtime)
};
// What the new day starts over.
struct MidnightRefreshRes : DefaultRes {
    int64_t serverUnixTime = 0;  // sets the clock when positive, even if the call failed
    Records<ResourceInfo> resourceInfos;
    Records<BuyLimitInfo> buyLimitInfos;
    Records<QuestInfo> questInfos;
    Records<SummonInfo> summonInfos;
    Records<ContentInfo> contentInfos;
    Records<AdInfo> adInfos;
    Records<UserAttendanceInfo> userAttendanceInfos;
    Records<UserSeasonPassInfo> userSeasonPassInfos;
    BillingInfo billingInfo;
    bool have_mail_pipmark = false;
    bool daily_clandungeon_reward_flag = false;
    bool weekly_clan_raid_reward_flag = false;
    RECORD(MidnightRefreshRes, serverUnixTime, resourceInfos, buyLimitInfos, questInfos, summonInfos, contentInfos,
           adInfos, userAttendanceInfos, userSeasonPassInfos, billingInfo, have_mail_pipmark,
           daily_clandungeon_reward_flag, weekly_clan_raid_reward_flag)
};

struct GetTodayHottimeBuffReq : DefaultReq {
    static constexpr auto path = "api/v1/User/GetTodayHottimeBuff";
};
struct GetTodayHottimeBuffRes : DefaultRes {
    int dow = 0;  // 0 is Sunday
    Records<HotTimeBuffInfo> buffInfos;
    RECORD(GetTodayHottimeBuffRes, dow, buffInfos)
};

// ---- Name and profile ----

struct ChangeNickReq : DefaultReq {
    static constexpr auto path = "api/v1/User/ChangeNick";
    std::string change_nick;
    RECORD(ChangeNickReq, change_nick)
};
struct ChangeNickRes : DefaultRes {
    std::string change_nick;
    int nick_change_count = 0;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ChangeNickRes, change_nick, nick_change_count, resourceInfos, questUpdateInfo)
};

struct ChangeIntroduceReq : DefaultReq {
    static constexpr auto path = "api/v1/User/ChangeIntroduce";
    std::string change_introduce;
    RECORD(ChangeIntroduceReq, change_introduce)
};
struct ChangeIntroduceRes : DefaultRes {
    std::string change_introduce;
    RECORD(ChangeIntroduceRes, change_introduce)
};

// Another player's profile.
struct SelectTargetUserInfoReq {
    static constexpr auto path = "api/v1/User/SelectTargetUserInfo";
    bool send_master = false;
    std::string session_id;
    int64_t target_user_uid = 0;
    RECORD(SelectTargetUserInfoReq, send_master, session_id, target_user_uid)
};
template <class User>
struct SelectTargetUserInfoRes : DefaultRes {
    Shared<User> user;
    RECORD(SelectTargetUserInfoRes, user)
};

// ---- Whom the player doesn't want to read ----

struct ChatReportReq : DefaultReq {
    static constexpr auto path = "api/v1/User/ChatReport";
    int64_t target_user_uid = 0;
    std::string message;
    RECORD(ChatReportReq, target_user_uid, message)
};
struct ChatReportRes : DefaultRes {};

struct SetChatBlockListReq : DefaultReq {
    static constexpr auto path = "api/v1/User/SetChatBlockList";
    int64_t uid = 0;
    bool add = false;  // false takes the player off the list
    RECORD(SetChatBlockListReq, uid, add)
};
struct GetChatBlockListRes : DefaultRes {
    Records<ChatBlockInfo> chatBlockList;
    RECORD(GetChatBlockListRes, chatBlockList)
};
struct SetChatBlockListRes : GetChatBlockListRes {};

// ---- The end of an account ----

struct RegistDeleteAccountReq : DefaultReq {
    static constexpr auto path = "api/v1/User/RegistDeleteAccount";
};
struct RegistDeleteAccountRes : DefaultRes {};

// Sent while nobody is signed in.
struct CancelDeleteAccountReq {
    static constexpr auto path = "api/v1/User/CancelDeleteAccount";
    std::string id;
    RECORD(CancelDeleteAccountReq, id)
};
struct CancelDeleteAccountRes : DefaultRes {};
