// The calls of clans: finding and joining one, leading it, and what its members fight together.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- Looking at clans ----

struct GetMyClanInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/GetMyClanInfo";
    int64_t target_user_uid = 0;
    // Names the struct's own field; session_id is already named by the RECORD of DefaultReq. A
    // field added above must be added here too, or the record's description lacks it.
    RECORD(GetMyClanInfoReq, target_user_uid)
};
struct GetMyClanInfoRes : DefaultRes {
    Shared<ClanInfo> clan_info;
    // A plain number beside the clan's record, not part of it: it starts at 0, so a missing value
    // can't be told from a real 0.
    int64_t clan_exp = 0;
    Shared<ClanMemberInfo> myClanMemberInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(GetMyClanInfoRes, clan_info, clan_exp, myClanMemberInfo, questUpdateInfo)
};

struct GetClanInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/GetClanInfo";
    int64_t target_clan_uid = 0;
    RECORD(GetClanInfoReq, target_clan_uid)
};
struct GetClanInfoRes : DefaultRes {
    Shared<ClanInfo> clan_info;
    int64_t clan_exp = 0;
    Records<ClanMemberInfo> clanMemberInfos;
    Shared<ClanRankInfo> rankInfo;
    bool isMyClan = false;
    int joinRequestMemberCount = 0;
    RECORD(GetClanInfoRes, clan_info, clan_exp, clanMemberInfos, rankInfo, isMyClan, joinRequestMemberCount)
};

struct ClanListReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanList";
    std::string clan_name;
    RECORD(ClanListReq, clan_name)
};
struct ClanListRes : DefaultRes {
    Records<ClanSimpleInfo> clan_infos;
    RECORD(ClanListRes, clan_infos)
};

// ---- Joining and leaving ----

struct ClanCreateReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanCreate";
    std::string clan_name;
    std::string clan_notice;
    int clan_icon = 0;
    int clan_frame = 0;
    // Called state here, but clanState in ClanStateChangeReq and in the reply to a join request.
    // The type is the same, the field names aren't interchangeable.
    eClanState state{};
    RECORD(ClanCreateReq, clan_name, clan_notice, clan_icon, clan_frame, state)
};
struct ClanCreateRes : DefaultRes {
    Shared<ClanInfo> clan_info;
    // The amounts after payment, which replace the player's. Whoever had 500 and paid 200 finds
    // 300 here, not 200; a cost to be subtracted would be a Spent.
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ClanCreateRes, clan_info, resourceInfos, questUpdateInfo)
};

struct ClanRequestJoinReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanRequestJoin";
    int64_t target_clan_uid = 0;
    RECORD(ClanRequestJoinReq, target_clan_uid)
};
// Has room for two outcomes: joinedClanInfo is a full clan, as after RecommendClanJoin, while
// requestClanSimpleInfo has the short form that the list of open requests uses. Either may be
// missing, so test the one you read.
struct ClanRequestJoinRes : DefaultRes {
    int64_t clan_re_join_date = 0;
    eClanState clanState{};
    Shared<ClanInfo> joinedClanInfo;
    Shared<ClanSimpleInfo> requestClanSimpleInfo;
    RECORD(ClanRequestJoinRes, clan_re_join_date, clanState, joinedClanInfo, requestClanSimpleInfo)
};

// Must name the clan, because a player's open requests come as a list and the session alone
// wouldn't tell which one to withdraw.
struct ClanRequestJoinCancelReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanRequestJoinCancel";
    int64_t target_clan_uid = 0;
    RECORD(ClanRequestJoinCancelReq, target_clan_uid)
};
struct ClanRequestJoinCancelRes : DefaultRes {};

struct GetClanRequestJoinListReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/GetClanRequestJoinList";
};
struct GetClanRequestJoinListRes : DefaultRes {
    Records<ClanSimpleInfo> clan_infos;
    RECORD(GetClanRequestJoinListRes, clan_infos)
};

// Names no clan, so the caller learns from joinedClanInfo in the reply which one it became.
struct RecommendClanJoinReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/RecommendClanJoin";
};
struct RecommendClanJoinRes : DefaultRes {
    Shared<ClanInfo> joinedClanInfo;
    RECORD(RecommendClanJoinRes, joinedClanInfo)
};

// The session alone tells who leaves. The reply has nothing but the result, so it brings no clan
// record from which the client could refresh its own.
struct ClanLeaveReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanLeave";
};
struct ClanLeaveRes : DefaultRes {};

// ---- Leading ----

struct GetClanJoinRequestMembersReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/GetClanJoinRequestMembers";
};
struct GetClanJoinRequestMembersRes : DefaultRes {
    // Applicants have the same type as the members in GetClanInfoRes. Nothing in the type tells
    // them apart, so keep the two lists separate.
    Records<ClanMemberInfo> clanMemberInfos;
    RECORD(GetClanJoinRequestMembersRes, clanMemberInfos)
};

struct ClanRequestJoinResponseReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanRequestJoinResponse";
    // Starts as false, so an answer that nobody sets is a refusal.
    bool accept = false;
    int64_t target_uid = 0;
    RECORD(ClanRequestJoinResponseReq, accept, target_uid)
};
struct ClanRequestJoinResponseRes : DefaultRes {
    Shared<ClanInfo> clanInfo;
    RECORD(ClanRequestJoinResponseRes, clanInfo)
};

struct ChangeMemberGradeReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ChangeMemberGrade";
    int64_t target_user_uid = 0;
    eClanMemberGrade grade{};
    RECORD(ChangeMemberGradeReq, target_user_uid, grade)
};
// Unlike KickMemberRes, this brings no member list. After a success the new grade is known from
// the request, or from fetching the clan again.
struct ChangeMemberGradeRes : DefaultRes {};

struct KickMemberReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/KickMember";
    int64_t target_user_uid = 0;
    RECORD(KickMemberReq, target_user_uid)
};
struct KickMemberRes : DefaultRes {
    Records<ClanMemberInfo> clanMemberInfos;
    RECORD(KickMemberRes, clanMemberInfos)
};

struct ChangeClanNameReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ChangeClanName";
    std::string change_clan_name;
    RECORD(ChangeClanNameReq, change_clan_name)
};
// Returns the name along with the new amounts of what was paid, so both can be taken from one
// reply once its result is a success.
struct ChangeClanNameRes : DefaultRes {
    std::string change_clan_name;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ChangeClanNameRes, change_clan_name, resourceInfos, questUpdateInfo)
};

struct ChangeClanNoticeReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ChangeClanNotice";
    std::string notice;
    RECORD(ChangeClanNoticeReq, notice)
};
struct ChangeClanNoticeRes : DefaultRes {
    // The request calls this text notice; the reply calls it change_clan_notice. The calls for the
    // name use one field name in both directions.
    std::string change_clan_notice;
    RECORD(ChangeClanNoticeRes, change_clan_notice)
};

struct ClanMarkChangeReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanMarkChange";
    int mark_idx = 0;
    int mark_type = 0;
    RECORD(ClanMarkChangeReq, mark_idx, mark_type)
};
struct ClanMarkChangeRes : DefaultRes {};

struct ClanStateChangeReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanStateChange";
    eClanState clanState{};
    RECORD(ClanStateChangeReq, clanState)
};
struct ClanStateChangeRes : DefaultRes {};

// Carries no clan uid: the clan follows from the session, as it does in ClanLeaveReq.
struct ClanDissolutionReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanDissolution";
};
struct ClanDissolutionRes : DefaultRes {};

// ---- Rankings ----

struct ClanRankListReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanRankList";
    eClanRankType type{};
    // Together with num this picks a part of the ranking: in pages of 20, offset goes 0, 20, 40
    // while num stays 20. Both start at 0, so the caller has to set num.
    int offset = 0;
    int num = 0;
    bool prev = false;
    RECORD(ClanRankListReq, type, offset, num, prev)
};
struct ClanRankListRes : DefaultRes {
    // Repeats the request's type under another name, so that a reply can be matched to the ranking
    // that was asked for.
    eClanRankType rankType{};
    Records<ClanRankInfo> rankInfos;
    // Apart from rankInfos, because the player's own clan may lie outside the requested part. It
    // may also be missing.
    Shared<ClanRankInfo> myRankInfo;
    RECORD(ClanRankListRes, rankType, rankInfos, myRankInfo)
};

struct MyClanRankListReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/MyClanRankList";
    eClanRankType type{};
    int64_t clan_uid = 0;
    int offset = 0;
    int num = 0;
    bool prev = false;
    RECORD(MyClanRankListReq, type, clan_uid, offset, num, prev)
};
struct MyClanRankListRes : DefaultRes {
    eClanRankType rankType{};
    // Rows are RankInfo here, not ClanRankInfo as in ClanRankListRes, although both requests
    // choose the ranking by eClanRankType.
    Records<RankInfo> rankInfos;
    Shared<RankInfo> myRankInfo;
    RECORD(MyClanRankListRes, rankType, rankInfos, myRankInfo)
};

struct ClanMemberRankListReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/ClanMemberRankList";
    // Chosen by eRankDateType, not by eClanRankType, and without offset or num. The reply doesn't
    // repeat the choice, so the caller has to remember what it asked for.
    eRankDateType type{};
    RECORD(ClanMemberRankListReq, type)
};
struct ClanMemberRankListRes : DefaultRes {
    Records<RankInfo> rankInfos;
    Shared<RankInfo> myRankInfo;
    RECORD(ClanMemberRankListRes, rankInfos, myRankInfo)
};

struct RewardClanRankReq : DefaultReq {
    static constexpr auto path = "api/v1/Clan/RewardClanRank";
    eClanRankType rank_type{};
    int64_t clan_uid = 0;
    int64_t user_uid = 0;
    RECORD(RewardClanRankReq, rank_type, clan_uid, user_uid)
};
struct RewardClanRankRes : DefaultRes {
    bool reward_flag = false;
    // May be missing even when the call succeeded, so test it before reading the reward.
    Shared<RewardResult> rewardResult;
    RECORD(RewardClanRankRes, reward_flag, rewardResult)
};

// ---- Dungeon and raid ----

struct ClearClanDungeonReq : StageReq {
    static constexpr auto path = "api/v1/Stage/ClearClanDungeon";
    int level = 0;
    RECORD(ClearClanDungeonReq, level)
};
struct ClearClanDungeonRes : DefaultRes {
    Shared<ContentInfo> contentInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ClearClanDungeonRes, contentInfo, questUpdateInfo)
};

// Sends no level: the reward can't depend on anything that this request says about the fight. It
// still needs clientVer.
struct RewardClanDungeonReq : StageReq {
    static constexpr auto path = "api/v1/Stage/RewardClanDungeon";
};
struct RewardClanDungeonRes : DefaultRes {
    bool reward_flag = false;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardClanDungeonRes, reward_flag, rewardResult, questUpdateInfo)
};

struct EnterClanRaidReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/EnterClanRaid";
};
struct EnterClanRaidRes : DefaultRes {
    // The player's record holds the same type by value. If this one is missing, that value stays
    // as it is.
    Shared<UserClanRaidInfo> userClanRaidInfo;
    int week = 0;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnterClanRaidRes, userClanRaidInfo, week, questUpdateInfo)
};

struct LeaveClanRaidReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/LeaveClanRaid";
    int64_t clan_uid = 0;
    // Text, so its size isn't bound to 64 bits. Convert it before comparing: as text, "9" sorts
    // after "10".
    std::string score;
    RECORD(LeaveClanRaidReq, clan_uid, score)
};
struct LeaveClanRaidRes : DefaultRes {
    Shared<UserClanRaidInfo> userClanRaidInfo;
    RECORD(LeaveClanRaidRes, userClanRaidInfo)
};

struct ClanRaidPlayRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/ClanRaidPlayReward";
};
// Brings the raid's state and the reward side by side. Each may be missing on its own, so handle
// them independently; taking just the reward would leave the player's raid state outdated.
struct ClanRaidPlayRewardRes : DefaultRes {
    Shared<UserClanRaidInfo> userClanRaidInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ClanRaidPlayRewardRes, userClanRaidInfo, rewardResult, questUpdateInfo)
};
