// The calls for what is said to the player and by the client: mail, notices, coupons, the chat ban and reports.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- Mail ----

struct GetMailInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/GetMailInfo";
};
struct GetMailInfoRes : DefaultRes {
    Records<MailInfo> mailInfos;
    RECORD(GetMailInfoRes, mailInfos)
};

struct OpenMailReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/OpenMail";
    int64_t mail_uniqueID = 0;
    bool reward_all = false;
    RECORD(OpenMailReq, mail_uniqueID, reward_all)
};
struct OpenMailRes : DefaultRes {
    Records<MailInfo> mailInfos;
    Shared<RewardResult> rewardResult;
    RECORD(OpenMailRes, mailInfos, rewardResult)
};

struct RemoveMailReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/RemoveMail";
    int64_t mail_uniqueID = 0;
    bool remove_all = false;
    RECORD(RemoveMailReq, mail_uniqueID, remove_all)
};
struct RemoveMailRes : DefaultRes {
    std::vector<int64_t> mail_uniqueIDs;
    RECORD(RemoveMailRes, mail_uniqueIDs)
};

// The diamonds for the advertisement above the mails.
struct MailRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/User/MailReward";
    bool use_ticket = false;
    RECORD(MailRewardReq, use_ticket)
};
struct MailRewardRes : DefaultRes {
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(MailRewardRes, adInfo, resourceInfos, rewardResult, questUpdateInfo)
};

// ---- Notices and coupons ----

struct InGameNoticeInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/InGameNoticeInfo";
};
struct InGameNoticeInfoRes : DefaultRes {
    Records<InGameNoticeInfo> infos;
    RECORD(InGameNoticeInfoRes, infos)
};

// Also marks a notice without rewards as read.
struct InGameNoticeRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/InGameNoticeReward";
    int64_t notice_uid = 0;
    RECORD(InGameNoticeRewardReq, notice_uid)
};
struct InGameNoticeRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(InGameNoticeRewardRes, rewardResult, questUpdateInfo)
};

// ---- The chat ban ----

struct CheckChatBannedUserReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/CheckChatBannedUser";
};
struct CheckChatBannedUserRes : DefaultRes {
    int64_t expireDate = 0;  // the end of the ban; in the past or 0 if there is none
    RECORD(CheckChatBannedUserRes, expireDate)
};

// The client has caught its own player spamming. Is answered by a CheckChatBannedUserRes.
struct ChatBannedUserReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/ChatBannedUser";
};

// ---- What the client reports ----

struct HudUIReq : DefaultReq {
    static constexpr auto path = "api/v1/User/HudUI";
    int hud = 0;
    int ui = 0;
    int mt = 0;
    int tid = 0;
    float rate = 0;
    std::string note;
    int c = 0;
    RECORD(HudUIReq, hud, ui, mt, tid, rate, note, c)
};
struct HudUIRes : DefaultRes {};
