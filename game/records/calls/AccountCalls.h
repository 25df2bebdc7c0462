// The calls around an account: creating it, signing in, renaming it, blocking players, and deleting it.
#pragma once

#include "game/records/Accounts.h"
#include "game/records/Events.h"
#include "game/records/RewardResult.h"
#include "game/records/Servers.h"
#include "game/records/calls/Call.h"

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

// ---- What the player has been shown ----

struct SynopsisReq : DefaultReq {
    static constexpr auto path = "api/v1/User/Synopsis";
};
struct SynopsisRes : DefaultRes {
    bool synopsis = false;
    RECORD(SynopsisRes, synopsis)
};

struct EndScenarioReq : DefaultReq {
    static constexpr auto path = "api/v1/User/EndScenario";
    int step = 0;
    RECORD(EndScenarioReq, step)
};
struct EndScenarioRes : DefaultRes {
    int step = 0;
    RECORD(EndScenarioRes, step)
};

struct ReviewReq : DefaultReq {
    static constexpr auto path = "api/v1/User/Review";
};
struct ReviewRes : DefaultRes {
    bool review = false;
    RECORD(ReviewRes, review)
};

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
