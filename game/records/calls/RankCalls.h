// The calls by which players compete: the arena, the season and the rankings.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- The arena ----

struct GetPvpInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/GetPvpInfo";
};
// Holds the player's arena state, a list of ranks and one separate rank for last week.
// RefreshPvpInfoReq fetches the PvpInfo alone, for when the ranks are not needed again.
struct GetPvpInfoRes : DefaultRes {
    Shared<PvpInfo> pvpInfo;
    Records<RankInfo> rankInfos;
    Shared<RankInfo> lastWeekRankInfo;
    RECORD(GetPvpInfoRes, pvpInfo, rankInfos, lastWeekRankInfo)
};

struct GetPvpRankInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/GetPvpRankInfo";
    // Starts false, so the top 100 come only when the caller asks for them.
    bool isTop100 = false;
    RECORD(GetPvpRankInfoReq, isTop100)
};
struct GetPvpRankInfoRes : DefaultRes {
    Records<RankInfo> rankInfos;
    // Kept apart from the list, so the player's own rank can be shown without searching rankInfos
    // for it.
    Shared<RankInfo> myRankInfo;
    RECORD(GetPvpRankInfoRes, rankInfos, myRankInfo)
};

struct OpenPvpReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/OpenPvp";
    int open_step = 0;
    RECORD(OpenPvpReq, open_step)
};
struct OpenPvpRes : DefaultRes {
    // The answer states the step again. Taking it from here rather than from the request keeps the
    // client in line with what the server recorded.
    int open_step = 0;
    RECORD(OpenPvpRes, open_step)
};

// Begins a fight that LeavePvpReq later closes. use_dia starts false, so paying that way has to be
// chosen explicitly.
struct EnterPvpReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/EnterPvp";
    bool use_dia = false;
    int preset = 0;
    RECORD(EnterPvpReq, use_dia, preset)
};
// The type of the opponent is left to the caller, who has to name it, as in EnterPvpRes<UserInfo>;
// that choice would match enemyInfo in LeavePvpRes. Each User gives a separate, unrelated type, so
// a handler written for one does not accept another.
template <class User>
struct EnterPvpRes : DefaultRes {
    Shared<User> targetUserInfo;
    Shared<PvpInfo> pvpInfo;  // counts only with already_pvp_playing
    // Both ranks are 64 bits wide and 0 until the answer fills them in.
    int64_t myRank = 0;
    int64_t enemyRank = 0;
    Shared<RewardResult> rewardResult;  // with already_pvp_playing: the outcome of the unfinished fight
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnterPvpRes, targetUserInfo, pvpInfo, myRank, enemyRank, rewardResult, resourceInfos, questUpdateInfo)
};

// Reports the end of a fight. The opponent is named again by target_uid, so the caller has to keep
// the identity it got on entering until the fight is over.
struct LeavePvpReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/LeavePvp";
    int64_t target_uid = 0;
    // Starts false: a request sent without setting it reports a fight that was not won.
    bool win = false;
    RECORD(LeavePvpReq, target_uid, win)
};
struct LeavePvpRes : DefaultRes {
    Shared<UserInfo> enemyInfo;
    Shared<PvpInfo> pvpInfo;
    // Rank and score have fields of their own beside pvpInfo. RefreshLeavePvpRes calls its
    // counterparts last_rank and last_score, so the two answers cannot share a handler that goes
    // by field names.
    int64_t rank = 0;
    int64_t score = 0;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(LeavePvpRes, enemyInfo, pvpInfo, rank, score, resourceInfos, rewardResult, questUpdateInfo)
};

// Carries neither an opponent nor a result, unlike LeavePvpReq, so the client cannot state an
// outcome with it. The answer brings no rewards, resources or quest progress either.
struct RefreshLeavePvpReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/RefreshLeavePvp";
};
struct RefreshLeavePvpRes : DefaultRes {
    Shared<PvpInfo> pvpInfo;
    int64_t last_rank = 0;
    int64_t last_score = 0;
    RECORD(RefreshLeavePvpRes, pvpInfo, last_rank, last_score)
};

struct RefreshPvpInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/RefreshPvpInfo";
};
struct RefreshPvpInfoRes : DefaultRes {
    Shared<PvpInfo> pvpInfo;
    RECORD(RefreshPvpInfoRes, pvpInfo)
};

// Takes a tier, just as RewardPvpTierReq does. The two requests have the same shape and differ in
// path and answer, so the compiler will not notice if the wrong one is filled in.
struct RewardPvpRankReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/RewardPvpRank";
    int tier = 0;
    RECORD(RewardPvpRankReq, tier)
};
struct RewardPvpRankRes : DefaultRes {
    // A flag beside the result: it stays false unless the answer sets it. RewardPvpTierRes has a
    // tier number in this place instead.
    bool reward = false;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardPvpRankRes, reward, rewardResult, questUpdateInfo)
};

struct RewardPvpTierReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/RewardPvpTier";
    int tier = 0;
    RECORD(RewardPvpTierReq, tier)
};
struct RewardPvpTierRes : DefaultRes {
    // Says which tier the answer is about, so the handler need not remember the request.
    int tier = 0;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardPvpTierRes, tier, rewardResult, questUpdateInfo)
};

// Names no target level. The new level comes back in war_cry_lv, and the resources come with it,
// so both can be updated in one step.
struct WarCryLevelUpReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/WarCryLevelUp";
};
struct WarCryLevelUpRes : DefaultRes {
    int war_cry_lv = 0;
    Records<ResourceInfo> resourceInfos;
    RECORD(WarCryLevelUpRes, war_cry_lv, resourceInfos)
};

// ---- The season ----

struct GetMySeasonRankInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/GetMySeasonRankInfo";
};
struct GetMySeasonRankInfoRes : DefaultRes {
    // The season and the group have separate end dates, so a countdown has to pick the one it
    // means.
    DateTime seasonEndDate;
    DateTime groupEndDate;
    Shared<UserSeasonRankInfo> userSeasonRankInfo;
    Records<SeasonRankInfo> rankInfos;
    Shared<SeasonRankInfo> myRankInfo;
    // A plain int, while GetSeasonRankInfoByTierReq takes an eSeasonRankTier. Passing this value
    // on to that request needs a cast.
    int currentTier = 0;
    int prevRank = 0;
    int curScheduleStep = 0;
    // Tells whether a previous reward exists; the reward itself is not part of this answer.
    bool havePrevReward = false;
    RECORD(GetMySeasonRankInfoRes, seasonEndDate, groupEndDate, userSeasonRankInfo, rankInfos, myRankInfo, currentTier,
           prevRank, curScheduleStep, havePrevReward)
};

struct GetSeasonRankInfoByTierReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/GetSeasonRankInfoByTier";
    // Zero-initialised, so a caller that forgets to set it asks for whichever tier has the value
    // 0.
    eSeasonRankTier tier{};
    RECORD(GetSeasonRankInfoByTierReq, tier)
};
struct GetSeasonRankInfoByTierRes : DefaultRes {
    // There is no field for the tier here, so the caller has to remember which one it asked for
    // when several requests are under way.
    Records<SeasonRankInfo> rankInfos;
    RECORD(GetSeasonRankInfoByTierRes, rankInfos)
};

struct GetMySeasonRankScoreInGroupReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/GetMySeasonRankScoreInGroup";
};
struct GetMySeasonRankScoreInGroupRes : DefaultRes {
    Records<SeasonRankMyScoreInfo> myScoreInfos;
    RECORD(GetMySeasonRankScoreInGroupRes, myScoreInfos)
};

// Opens a season fight that LeaveSeasonRankStageReq closes with the score. Both flags start false,
// which is an entry without an advertisement.
struct EnterSeasonRankStageReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/EnterSeasonRankStage";
    bool use_ads = false;
    bool use_ticket = false;
    RECORD(EnterSeasonRankStageReq, use_ads, use_ticket)
};
struct EnterSeasonRankStageRes : DefaultRes {
    // The server picks the boss and its background. The client learns them from this answer and
    // cannot build the stage before it arrives.
    int targetBossTid = 0;
    int targetBossBgTid = 0;
    Records<ResourceInfo> resourceInfos;
    Shared<AdInfo> adInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnterSeasonRankStageRes, targetBossTid, targetBossBgTid, resourceInfos, adInfo, questUpdateInfo)
};

struct LeaveSeasonRankStageReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/LeaveSeasonRankStage";
    // Text, while the arena's score is an int64_t. A string is not bound to that type's limit of
    // 9,223,372,036,854,775,807, so do not narrow it to a number on the way.
    std::string score;
    RECORD(LeaveSeasonRankStageReq, score)
};
struct LeaveSeasonRankStageRes : DefaultRes {
    // Brings the state of the content after the fight; the ranking is not included and has to be
    // fetched with GetMySeasonRankInfoReq.
    Shared<ContentInfo> contentInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(LeaveSeasonRankStageRes, contentInfo, rewardResult, questUpdateInfo)
};

// Has no use_ticket, so this request cannot say whether the advertisement was watched or skipped.
struct AdSeasonRankStageReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/AdSeasonRankStage";
};
struct AdSeasonRankStageRes : DefaultRes {
    // One record here and a list in the next field, under names that differ by a single letter.
    // They are separate fields of different types, and a handler has to treat them separately.
    Shared<AdInfo> adInfo;
    Records<AdInfo> adInfos;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(AdSeasonRankStageRes, adInfo, adInfos, resourceInfos, rewardResult, questUpdateInfo)
};

struct SeasonRankPlayRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/SeasonRankPlayReward";
};
struct SeasonRankPlayRewardRes : DefaultRes {
    // The same type as in GetMySeasonRankInfoRes, so the player's season state can be taken from
    // this answer without asking for the whole ranking again.
    Shared<UserSeasonRankInfo> userSeasonRankInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(SeasonRankPlayRewardRes, userSeasonRankInfo, rewardResult, questUpdateInfo)
};

// ---- Rankings ----

struct RankListReq : DefaultReq {
    static constexpr auto path = "api/v1/Rank/RankList";
    eRankType type{};
    // The list is fetched in pieces: offset says where a piece begins and num how long it is. Both
    // start at 0, so num has to be set to ask for a real length.
    int offset = 0;
    int num = 0;
    RECORD(RankListReq, type, offset, num)
};
struct RankListRes : DefaultRes {
    // Repeats the type of the request under another name. With two rankings requested in a row,
    // this tells which one an answer belongs to.
    eRankType rankType{};
    Records<RankInfo> rankInfos;
    Shared<RankInfo> myRankInfo;
    RECORD(RankListRes, rankType, rankInfos, myRankInfo)
};

// Takes a player but no ranking type, because the answer covers the stage and the season together.
// GetTargetUserRankInfoReq is the one that picks a single ranking.
struct UserRankInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Rank/UserRankInfo";
    int64_t user_uid = 0;
    RECORD(UserRankInfoReq, user_uid)
};
struct UserRankInfoRes : DefaultRes {
    Shared<RankInfo> stageRankInfo;
    Shared<SeasonRankInfo> seasonRankInfo;
    // An int rather than an eSeasonRankTier, as with currentTier in GetMySeasonRankInfoRes.
    int seasonRankTier = 0;
    RECORD(UserRankInfoRes, stageRankInfo, seasonRankInfo, seasonRankTier)
};

struct GetTargetUserRankInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Rank/GetTargetUserRankInfo";
    eRankType type{};
    int64_t user_uid = 0;
    RECORD(GetTargetUserRankInfoReq, type, user_uid)
};
struct GetTargetUserRankInfoRes : DefaultRes {
    // Goes with the user_uid and type of the request. The answer has no fields of its own that
    // repeat them, so the caller has to keep track of whom it asked about.
    Shared<RankInfo> myRankInfo;
    RECORD(GetTargetUserRankInfoRes, myRankInfo)
};

// Lies under Stage and not under Rank, unlike the calls just above, so the path cannot be derived
// from the section.
struct GetMyNewbieRankInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/GetMyNewbieRankInfo";
};
struct GetMyNewbieRankInfoRes : DefaultRes {
    Records<RankInfo> rankInfos;
    Shared<RankInfo> myRankInfo;
    RECORD(GetMyNewbieRankInfoRes, rankInfos, myRankInfo)
};

struct NewbieRankRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/NewbieRankReward";
};
struct NewbieRankRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    // Sent beside the reward, so the client can update its flag for this ranking from the same
    // answer.
    bool newbieRankReward = false;
    RECORD(NewbieRankRewardRes, rewardResult, newbieRankReward)
};

struct GetMySpecialRankInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/GetMySpecialRankInfo";
};
// Has the same fields as GetMyNewbieRankInfoRes but is a type of its own; code that serves both
// has to be a template or be written twice.
struct GetMySpecialRankInfoRes : DefaultRes {
    Records<RankInfo> rankInfos;
    Shared<RankInfo> myRankInfo;
    RECORD(GetMySpecialRankInfoRes, rankInfos, myRankInfo)
};

struct SpecialRankRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/SpecialRankReward";
};
struct SpecialRankRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    // BasicStageRewardRes has a flag of the same name, so this state can change from a stage
    // reward as well as from this claim.
    bool specialRankReward = false;
    RECORD(SpecialRankRewardRes, rewardResult, specialRankReward)
};
