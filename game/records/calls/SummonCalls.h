// The calls of summons and of what they earn on the side.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// Pairs each summon call's request with its response. A request struct carries the path and the
// player's choices, and its response brings back the records that the call touched together with
// the rewards. Buying is the widest call, and the tutorial, the side rewards and the player card
// use smaller sets of the same kinds of record. RECORD has to name a field for it to belong to the
// record, so a new member goes into both places.
struct BuySummonReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/BuySummon";
    eSummonType type{};
    int rate_up_tid = 0;  // the event of a limited kind
    int summonCount = 0;
    bool use_ticket = false;  // summon tickets pay; with use_ads, the advertisement was skipped
    bool use_ads = false;
    RECORD(BuySummonReq, type, rate_up_tid, summonCount, use_ticket, use_ads)
};
struct BuySummonRes : DefaultRes {
    bool fx_result = false;  // something rare was drawn
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    // Optional around the list, so that an absent list stays distinct from one that is present but
    // empty.
    std::optional<Records<SummonInfo>> summonInfos;
    Shared<RateUpSummonEventRewardInfo> rateUpSummonEventRewardInfo;
    QuestUpdateInfo questUpdateInfo;
    Records<RewardInfo> summon_result;  // the draws in their order
    Shared<BillingView> newBV;
    RECORD(BuySummonRes, fx_result, adInfo, resourceInfos, rewardResult, summonInfos, rateUpSummonEventRewardInfo,
           questUpdateInfo, summon_result, newBV)
};

// Sends neither a count nor a way of paying, only the tutorial type, so the caller has no say in
// those here.
struct TutorialBuySummonReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/TutorialBuySummon";
    eTutorialType type{};
    RECORD(TutorialBuySummonReq, type)
};
struct TutorialBuySummonRes : DefaultRes {
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    std::optional<Records<SummonInfo>> summonInfos;
    QuestUpdateInfo questUpdateInfo;
    Records<RewardInfo> summon_result;
    RECORD(TutorialBuySummonRes, resourceInfos, rewardResult, summonInfos, questUpdateInfo, summon_result)
};

// Names only the kind of summon, not a step or an amount; what was granted is known from
// rewardResult alone.
struct RewardSummonReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/RewardSummon";
    eSummonType type{};
    RECORD(RewardSummonReq, type)
};
struct RewardSummonRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    std::optional<Records<SummonInfo>> summonInfos;
    RECORD(RewardSummonRes, rewardResult, summonInfos)
};

// Chosen by tid instead of by eSummonType, because this reward belongs to one limited event and
// not to a kind of summon.
struct RewardRateUpSummonReq : DefaultReq {
    static constexpr auto path = "api/v1/User/RewardRateUpSummon";
    int tid = 0;
    RECORD(RewardRateUpSummonReq, tid)
};
struct RewardRateUpSummonRes : DefaultRes {
    Shared<RateUpSummonEventRewardInfo> rateUpSummonEventRewardInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(RewardRateUpSummonRes, rateUpSummonEventRewardInfo, rewardResult, questUpdateInfo)
};

// Adds no field to DefaultReq and therefore has no RECORD of its own.
struct ChangePlayerCardReq : DefaultReq {
    static constexpr auto path = "api/v1/User/ChangePlayerCard";
};
struct ChangePlayerCardRes : DefaultRes {
    Records<PlayerInfo> playerInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ChangePlayerCardRes, playerInfos, rewardResult, questUpdateInfo)
};
