// The calls of quests, and the one that begins a new day.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- Quests ----

struct GetQuestInfoReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/GetQuestInfo";
};
struct GetQuestInfoRes : DefaultRes {
    // The optional keeps "no list was sent" apart from "the list is empty", so a reader has to
    // test it before touching the records.
    std::optional<Records<QuestInfo>> questInfos;
    RECORD(GetQuestInfoRes, questInfos)
};

// Claims one step of one quest group, so quest_groupid and step belong together.
// clientSideUpdateInfo rides along with the claim, as it does in QuestRewardAllReq.
struct QuestRewardReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/QuestReward";
    ClientVersionInfo clientVer;
    int quest_groupid = 0;
    int step = 0;
    bool use_ads = false;
    bool use_ticket = false;
    ClientSideUpdateInfo clientSideUpdateInfo;
    RECORD(QuestRewardReq, clientVer, quest_groupid, step, use_ads, use_ticket, clientSideUpdateInfo)
};
struct QuestRewardRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    Shared<AdInfo> adInfo;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    // ClearPromotionRes has a field of the same name and type, so a new view can arrive from
    // either call.
    Shared<BillingView> newBV;
    int64_t retention_package_free_start_time = 0;
    int64_t new_user_quest_start_date = 0;
    Shared<NewbieChannelInfo> myNewbieChannelInfo;
    Shared<SPRankChannelInfo> mySPRankChannelInfo;
    RECORD(QuestRewardRes, rewardResult, adInfo, resourceInfos, questUpdateInfo, newBV,
           retention_package_free_start_time, new_user_quest_start_date, myNewbieChannelInfo, mySPRankChannelInfo)
};

// Claims by category instead of by group and step. There is no use_ads or use_ticket here, so an
// advertisement claim has to go through QuestRewardReq; the answer accordingly has no adInfo or
// resourceInfos.
struct QuestRewardAllReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/QuestRewardAll";
    ClientSideUpdateInfo clientSideUpdateInfo;
    // The empty braces set the enum to its zero value, so a request that was not filled in never
    // sends an indeterminate category.
    eQuestCategory targetCategory{};
    RECORD(QuestRewardAllReq, clientSideUpdateInfo, targetCategory)
};
struct QuestRewardAllRes : DefaultRes {
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(QuestRewardAllRes, rewardResult, questUpdateInfo)
};

struct ClientSideQuestUpdateReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/ClientSideQuestUpdate";
    eQuestActionType actionType{};
    int target = 0;
    // 64 bits wide, unlike target: a value such as 3,000,000,000 fits here but would overflow an
    // int.
    int64_t value = 0;
    RECORD(ClientSideQuestUpdateReq, actionType, target, value)
};
struct ClientSideQuestUpdateRes : DefaultRes {
    // Stays false unless the answer sets it, so an untouched record reads as a failure.
    bool success = false;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ClientSideQuestUpdateRes, success, questUpdateInfo)
};

// Does not derive from DefaultReq, unlike the other requests of this header. Nothing from that
// base goes along, so the caller has to fill in uid itself.
struct ClearMainQuestReq {
    static constexpr auto path = "api/v1/Cheat/ClearMainQuest";
    int64_t uid = 0;
    RECORD(ClearMainQuestReq, uid)
};
struct ClearMainQuestRes : DefaultRes {
    // Named updateInfo, where the other answers say questUpdateInfo. Generic code that reaches for
    // questUpdateInfo by name will not compile with this type.
    QuestUpdateInfo updateInfo;
    RECORD(ClearMainQuestRes, updateInfo)
};

// ---- The new day ----

struct MidnightRefreshReq : DefaultReq {
    static constexpr auto path = "api/v1/User/MidnightRefresh";
    // The client sends its own clock, and serverUnixTime in the answer is what corrects it.
    int64_t cur_client_unixtime = 0;
    RECORD(MidnightRefreshReq, cur_client_unixtime)
};
// The state that is reset on a new day.
struct MidnightRefreshRes : DefaultRes {
    int64_t serverUnixTime = 0;  // sets the clock when positive, even if the call failed
    Records<ResourceInfo> resourceInfos;
    Records<BuyLimitInfo> buyLimitInfos;
    // Quests, summons and advertisements may be missing as a whole, while the other lists here are
    // plain. Test these three before replacing the state the client holds, or a missing list is
    // taken for an empty one.
    std::optional<Records<QuestInfo>> questInfos;
    std::optional<Records<SummonInfo>> summonInfos;
    Records<ContentInfo> contentInfos;
    std::optional<Records<AdInfo>> adInfos;
    Records<UserAttendanceInfo> userAttendanceInfos;
    Records<UserSeasonPassInfo> userSeasonPassInfos;
    Shared<BillingInfo> billingInfo;
    bool have_mail_pipmark = false;
    bool daily_clandungeon_reward_flag = false;
    bool weekly_clan_raid_reward_flag = false;
    RECORD(MidnightRefreshRes, serverUnixTime, resourceInfos, buyLimitInfos, questInfos, summonInfos, contentInfos,
           adInfos, userAttendanceInfos, userSeasonPassInfos, billingInfo, have_mail_pipmark,
           daily_clandungeon_reward_flag, weekly_clan_raid_reward_flag)
};
