// The calls of the events that run for a limited time.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// Needs nothing from the caller, unlike the other requests in this header, which each carry a
// choice. Its reply brings events, the player's part in them, resources and buying limits
// together.
struct GetFixedTimeEventReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/GetFixedTimeEvent";
};
struct GetFixedTimeEventRes : DefaultRes {
    Records<ResourceInfo> resourceInfos;
    // The optional keeps "no list was sent" apart from "the list is empty". Test it before
    // reading, and do not treat an empty list as a missing one. The plain list buyLimitInfos
    // cannot express that difference.
    std::optional<Records<FixedTimeEventInfo>> eventInfos;
    Shared<UserFixedTimeEventInfo> userFixedTimeEventInfo;
    Records<BuyLimitInfo> buyLimitInfos;
    RECORD(GetFixedTimeEventRes, resourceInfos, eventInfos, userFixedTimeEventInfo, buyLimitInfos)
};

struct SummonRandomShopReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/SummonRandomShop";
    // Starts at zero, so the caller has to set how many are wanted.
    int buy_count = 0;
    RECORD(SummonRandomShopReq, buy_count)
};
struct SummonRandomShopRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    Records<ResourceInfo> resourceInfos;
    // Optional like eventInfos above, but its entries are RandomShopBuyLimitInfo and not the
    // BuyLimitInfo of GetFixedTimeEventRes, so the two kinds of limit need separate handling.
    std::optional<Records<RandomShopBuyLimitInfo>> summonLimitInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(SummonRandomShopRes, rewardResult, resourceInfos, summonLimitInfos, questUpdateInfo)
};

// ---- Letters ----

struct AlphabetEventRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/AlphabetEventReward";
    int tid = 0;
    RECORD(AlphabetEventRewardReq, tid)
};
struct AlphabetEventRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    Records<ResourceInfo> resourceInfos;
    Shared<FixedTimeEventAlphabetInfo> alphabetInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(AlphabetEventRewardRes, rewardResult, resourceInfos, alphabetInfo, questUpdateInfo)
};

struct DecomposeAlphabetReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/DecomposeAlphabet";
    // Letters are picked by resource subtype and count here, while AlphabetEventRewardReq goes by
    // tid. The braces make it zero until it is set.
    eSubTypeResource sub_type{};
    int count = 0;
    RECORD(DecomposeAlphabetReq, sub_type, count)
};
// Has no alphabetInfo, unlike AlphabetEventRewardRes: what changed is told through rewardResult
// and resourceInfos alone.
struct DecomposeAlphabetRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(DecomposeAlphabetRes, rewardResult, resourceInfos, questUpdateInfo)
};

// ---- The board ----

struct UseMarbleDiceReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/UseMarbleDice";
    // With both flags left false the request mentions neither an ad nor a ticket. They are two
    // separate bools and not one enum, so the caller decides on the combination.
    bool use_ads = false;
    bool use_ticket = false;
    RECORD(UseMarbleDiceReq, use_ads, use_ticket)
};
struct UseMarbleDiceRes : DefaultRes {
    // The throw comes as its own number beside marbleInfo, which lets a caller show the dice
    // before it moves on to the new state of the board.
    int diceResult = 0;
    Shared<RewardResult> rewardResult;
    Shared<FixedTimeEventMarbleInfo> marbleInfo;
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(UseMarbleDiceRes, diceResult, rewardResult, marbleInfo, adInfo, resourceInfos, questUpdateInfo)
};

// Has the same single field as ReceiveUseMarbleDiceRewardReq. The type, through its path, decides
// which of the two rewards is claimed, so a reqTid has to go into the matching one.
struct ReceiveMarbleFinishRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/ReceiveMarbleFinishReward";
    int reqTid = 0;
    RECORD(ReceiveMarbleFinishRewardReq, reqTid)
};
struct ReceiveMarbleFinishRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    Shared<FixedTimeEventMarbleInfo> marbleInfo;
    RECORD(ReceiveMarbleFinishRewardRes, rewardResult, marbleInfo)
};

struct ReceiveUseMarbleDiceRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/ReceiveUseMarbleDiceReward";
    int reqTid = 0;
    RECORD(ReceiveUseMarbleDiceRewardReq, reqTid)
};
// Like the reply for the finish reward it has neither resourceInfos nor quest updates, so changes
// must be read from rewardResult and marbleInfo.
struct ReceiveUseMarbleDiceRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    Shared<FixedTimeEventMarbleInfo> marbleInfo;
    RECORD(ReceiveUseMarbleDiceRewardRes, rewardResult, marbleInfo)
};

// ---- The treasure hunt ----

struct OpenTreasureBoxReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/OpenTreasureBox";
    int level = 0;
    int index = 0;
    RECORD(OpenTreasureBoxReq, level, index)
};
struct OpenTreasureBoxRes : DefaultRes {
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    Shared<FixedTimeEventTreasureInfo> treasureInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(OpenTreasureBoxRes, resourceInfos, rewardResult, treasureInfo, questUpdateInfo)
};

// The level is sent just as the caller sets it; nothing here adds one for the step to the next.
struct NextTreasureLevelReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/NextTreasureLevel";
    int level = 0;
    RECORD(NextTreasureLevelReq, level)
};
// Brings only the state of the hunt. Rewards and resources arrive with OpenTreasureBoxRes instead.
struct NextTreasureLevelRes : DefaultRes {
    Shared<FixedTimeEventTreasureInfo> treasureInfo;
    RECORD(NextTreasureLevelRes, treasureInfo)
};

// ---- Cards ----

struct EnterEventZedadaReq : DefaultReq {
    // This path lies under Stage, while the other calls in this header lie under Shop, so it
    // cannot be built from their common prefix.
    static constexpr auto path = "api/v1/Stage/EnterEventZedada";
    bool use_ads = false;
    RECORD(EnterEventZedadaReq, use_ads)
};
struct EnterEventZedadaRes : DefaultRes {
    Shared<ResourceInfo> resourceInfo;  // the coins that are left, also when they were too few
    Shared<RewardResult> rewardResult;
    Shared<AdInfo> adInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnterEventZedadaRes, resourceInfo, rewardResult, adInfo, questUpdateInfo)
};

struct UseZedadaCoinReq : DefaultReq {
    static constexpr auto path = "api/v1/Shop/UseZedadaCoin";
    // The two amounts travel in one request and both start at zero, so a caller that uses only one
    // kind can leave the other alone.
    int normal = 0;
    int flex = 0;
    RECORD(UseZedadaCoinReq, normal, flex)
};
struct UseZedadaCoinRes : DefaultRes {
    // An AdInfo comes back although the request has no use_ads flag, unlike EnterEventZedadaReq.
    Shared<AdInfo> adInfo;
    // A list here, but a single resourceInfo in EnterEventZedadaRes; the names differ by one
    // letter.
    Records<ResourceInfo> resourceInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(UseZedadaCoinRes, adInfo, resourceInfos, rewardResult, questUpdateInfo)
};
