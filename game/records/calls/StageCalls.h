// The calls around fights against monsters: the basic stage, the other contents and the promotion.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- The basic stage ----

struct BasicStageEnterReq : StageReq {
    static constexpr auto path = "api/v1/Stage/BasicStageEnter";
    int stage = 0;
    RECORD(BasicStageEnterReq, stage)
};
// Returns two stages: the one entered and the one cleared. They are separate numbers, so do not
// derive one from the other.
struct BasicStageEnterRes : DefaultRes {
    int stage = 0;
    int clear_stage = 0;
    RECORD(BasicStageEnterRes, stage, clear_stage)
};

struct BasicStageRewardReq : StageReq {
    static constexpr auto path = "api/v1/Stage/BasicStageReward";
    // A tid, while BasicStageEnterReq calls its number stage. Both are ints, so the compiler will
    // not catch a mix-up.
    int stage_tid = 0;
    // Starts false: a request that does not set it asks for the reward without reporting the stage
    // as cleared.
    bool clear = false;
    ClientSideUpdateInfo clientSideUpdateInfo;
    RECORD(BasicStageRewardReq, stage_tid, clear, clientSideUpdateInfo)
};
struct BasicStageRewardRes : DefaultRes {
    int clear_stage = 0;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    // This answer also touches the special ranking: the channel comes here, and the next flag has
    // the same name as the one in SpecialRankRewardRes. A handler that looks at the reward alone
    // would miss both.
    Shared<SPRankChannelInfo> mySPRankChannelInfo;
    bool specialRankReward = false;
    bool skip_adv = false;
    Shared<HiddenBMInfo> hiddenBMInfo;
    RECORD(BasicStageRewardRes, clear_stage, rewardResult, questUpdateInfo, mySPRankChannelInfo, specialRankReward,
           skip_adv, hiddenBMInfo)
};

// Derives from DefaultReq, although the two other requests of the basic stage derive from
// StageReq. Code that takes a StageReq does not accept this one.
struct BasicStageDailyRankRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/BasicStageDailyRankReward";
    bool use_ads = false;
    bool use_ticket = false;
    RECORD(BasicStageDailyRankRewardReq, use_ads, use_ticket)
};
struct BasicStageDailyRankRewardRes : DefaultRes {
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(BasicStageDailyRankRewardRes, adInfo, resourceInfos, rewardResult, questUpdateInfo)
};

// ---- Contents ----

struct OpenContentReq : DefaultReq {
    static constexpr auto path = "api/v1/Stage/OpenContent";
    // A plain int, while the requests that follow name a content by eContentType.
    int id = 0;
    RECORD(OpenContentReq, id)
};
struct OpenContentRes : DefaultRes {
    Shared<OpenContentInfo> openContentInfo;
    RECORD(OpenContentRes, openContentInfo)
};

struct EnterContentReq : StageReq {
    // The path says ContentEnter while the type says EnterContent, so it cannot be formed from the
    // type's name.
    static constexpr auto path = "api/v1/Stage/ContentEnter";
    eContentType type{};
    RECORD(EnterContentReq, type)
};
struct EnterContentRes : DefaultRes {
    Shared<ContentInfo> contentInfo;
    RECORD(EnterContentRes, contentInfo)
};

// Closes what EnterContentReq began. The type has to be sent again, because the request has no
// other field that says which content was played.
struct RewardContentReq : StageReq {
    static constexpr auto path = "api/v1/Stage/RewardContent";
    eContentType type{};
    // Text, like the season score in LeaveSeasonRankStageReq, so the number of digits is not bound
    // by an integer type.
    std::string value;
    RECORD(RewardContentReq, type, value)
};
struct RewardContentRes : DefaultRes {
    Shared<ContentInfo> contentInfo;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardContentRes, contentInfo, resourceInfos, rewardResult, questUpdateInfo)
};

// Claims without the pair of EnterContentReq and RewardContentReq: there is a count in place of a
// result, so one request can stand for several runs.
struct SweepContentReq : StageReq {
    static constexpr auto path = "api/v1/Stage/SweepContent";
    eContentType type{};
    // Starts at 0, unlike buy_count in BuyItemReq, so it has to be set even for a single run.
    int count = 0;
    bool use_ads = false;
    bool use_ticket = false;
    RECORD(SweepContentReq, type, count, use_ads, use_ticket)
};
struct SweepContentRes : DefaultRes {
    Shared<ContentInfo> contentInfo;
    // What this answer has beyond RewardContentRes, because a sweep can be paid for with an
    // advertisement.
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(SweepContentRes, contentInfo, adInfo, resourceInfos, rewardResult, questUpdateInfo)
};

struct RefreshContentInfosReq : StageReq {
    static constexpr auto path = "api/v1/Stage/RefreshContentInfos";
};
struct RefreshContentInfosRes : DefaultRes {
    // The whole list, where entering, rewarding and sweeping return a single ContentInfo. Replace
    // with this one and merge those.
    Records<ContentInfo> contentInfos;
    RECORD(RefreshContentInfosRes, contentInfos)
};

struct WeeklyRewardGameCenterReq : StageReq {
    static constexpr auto path = "api/v1/Stage/WeeklyRewardGameCenter";
};
struct WeeklyRewardGameCenterRes : DefaultRes {
    // Kept apart from rewardResult, so the client can update its flag for the week even when it
    // has nothing to show.
    bool reward_flag = false;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(WeeklyRewardGameCenterRes, reward_flag, rewardResult, questUpdateInfo)
};

// ---- Promotion ----

struct ClearPromotionReq : StageReq {
    static constexpr auto path = "api/v1/Stage/ClearPromotion";
    // Names the tier that was cleared. The answer has a tier as well, and that one is the server's
    // word on where the player stands.
    int tier = 0;
    RECORD(ClearPromotionReq, tier)
};
struct ClearPromotionRes : DefaultRes {
    int tier = 0;
    // The one title that goes with this promotion; RefreshPromotionInfoRes brings a list instead.
    Shared<TitleInfo> titleInfo;
    QuestUpdateInfo questUpdateInfo;
    Shared<BillingView> newBV;
    RECORD(ClearPromotionRes, tier, titleInfo, questUpdateInfo, newBV)
};

// Reads the same state that ClearPromotionReq changes, without naming a tier, so it can bring a
// client back in step after a lost answer.
struct RefreshPromotionInfoReq : StageReq {
    static constexpr auto path = "api/v1/Stage/RefreshPromotionInfo";
};
struct RefreshPromotionInfoRes : DefaultRes {
    int tier = 0;
    Records<TitleInfo> titleInfos;
    RECORD(RefreshPromotionInfoRes, tier, titleInfos)
};
