// The calls by which heroes and the account grow: levels, training, stats, fitness and the party.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- Heroes ----

struct LevelUpPlayerReq : DefaultReq {
    static constexpr auto path = "api/v1/User/LevelUpPlayer";
    int tid = 0;
    // Several levels can be asked for in one request, for example 10, instead of ten requests. It
    // starts at zero and has to be set.
    int count = 0;
    RECORD(LevelUpPlayerReq, tid, count)
};
struct LevelUpPlayerRes : DefaultRes {
    Shared<PlayerInfo> playerInfo;
    Shared<Spent> resourceInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(LevelUpPlayerRes, playerInfo, resourceInfo, questUpdateInfo)
};

struct ResetLevelPlayerReq : DefaultReq {
    static constexpr auto path = "api/v1/User/ResetLevelPlayer";
    int tid = 0;
    RECORD(ResetLevelPlayerReq, tid)
};
struct ResetLevelPlayerRes : DefaultRes {
    Shared<PlayerInfo> playerInfo;
    // The reset reports a RewardResult where the level-up reports Spent, so the two replies need
    // different handling of resources.
    Shared<RewardResult> rewardResult;
    RECORD(ResetLevelPlayerRes, playerInfo, rewardResult)
};

struct BreakLimitPlayerReq : DefaultReq {
    static constexpr auto path = "api/v1/User/BreakLimitPlayer";
    int tid = 0;
    RECORD(BreakLimitPlayerReq, tid)
};
// Carries no record of resources or cost, only the hero and the quests.
struct BreakLimitPlayerRes : DefaultRes {
    Shared<PlayerInfo> playerInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(BreakLimitPlayerRes, playerInfo, questUpdateInfo)
};

struct EnchantPlayerStatReq : DefaultReq {
    static constexpr auto path = "api/v1/User/EnchantPlayerStat";
    // Stats are trained per ePlayerType, while levels go by tid, so the two identifiers cannot be
    // exchanged.
    ePlayerType player_type{};
    int count = 0;
    RECORD(EnchantPlayerStatReq, player_type, count)
};
struct EnchantPlayerStatRes : DefaultRes {
    Shared<PlayerEnchantInfo> playerEnchantInfo;
    Shared<Spent> resourceInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnchantPlayerStatRes, playerEnchantInfo, resourceInfo, questUpdateInfo)
};

// Sends a plain int and gets an int of the same name back. Reading it from the reply spares the
// handler from keeping the request.
struct PlayerEnchantCountTypeReq : DefaultReq {
    static constexpr auto path = "api/v1/User/PlayerEnchantCountType";
    int type = 0;
    RECORD(PlayerEnchantCountTypeReq, type)
};
struct PlayerEnchantCountTypeRes : DefaultRes {
    int type = 0;
    RECORD(PlayerEnchantCountTypeRes, type)
};

struct EquipPlayerReq : DefaultReq {
    static constexpr auto path = "api/v1/User/EquipPlayer";
    // Sends a whole record and not just a tid. The reply returns the same type, so the answer can
    // take the place of what was sent.
    Shared<PlayerEquipInfo> playerEquipInfo;
    RECORD(EquipPlayerReq, playerEquipInfo)
};
struct EquipPlayerRes : DefaultRes {
    Shared<PlayerEquipInfo> playerEquipInfo;
    Shared<PlayerEquipPreset> playerEquipPreset;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EquipPlayerRes, playerEquipInfo, playerEquipPreset, questUpdateInfo)
};

struct LimitStatLevelUpReq : DefaultReq {
    static constexpr auto path = "api/v1/User/LimitStatLevelUp";
    // Here type is an ePlayerType, while in PlayerEnchantCountTypeReq it is a plain int; the
    // shared name does not make them alike.
    ePlayerType type{};
    RECORD(LimitStatLevelUpReq, type)
};
struct LimitStatLevelUpRes : DefaultRes {
    Shared<LimitStatInfo> limitStatInfo;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(LimitStatLevelUpRes, limitStatInfo, resourceInfos, questUpdateInfo)
};

// ---- The account ----

struct LevelUpUserReq : DefaultReq {
    // With no fields to fill, one request cannot ask for a certain number of levels.
    static constexpr auto path = "api/v1/User/LevelUpUser";
};
struct LevelUpUserRes : DefaultRes {
    // The level comes as a bare number and not inside a record, so the handler has to store it
    // itself.
    int user_lv = 0;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    // A single record here, but a list under the same name in the butlers' combine replies.
    Shared<BillingView> newBV;
    RECORD(LevelUpUserRes, user_lv, rewardResult, questUpdateInfo, newBV)
};

struct LevelUpUserStatReq : DefaultReq {
    static constexpr auto path = "api/v1/User/LevelUpUserStat";
    int tid = 0;
    int count = 0;
    RECORD(LevelUpUserStatReq, tid, count)
};
struct LevelUpUserStatRes : DefaultRes {
    Shared<UserStatInfo> userStatInfo;
    Shared<Spent> resourceInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(LevelUpUserStatRes, userStatInfo, resourceInfo, questUpdateInfo)
};

// Cannot name a stat, unlike LevelUpUserStatReq, which is why its reply has a list of UserStatInfo
// and not just one.
struct ResetUserStatLevelReq : DefaultReq {
    static constexpr auto path = "api/v1/User/ResetUserStatLevel";
};
struct ResetUserStatLevelRes : DefaultRes {
    Records<UserStatInfo> userStatInfos;
    Shared<RewardResult> rewardResult;
    // Stands beside rewardResult, so the reply tells of resources in two places. Adding the one to
    // the other may count the same amount twice.
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ResetUserStatLevelRes, userStatInfos, rewardResult, resourceInfos, questUpdateInfo)
};

// Same shape as PlayerEnchantCountTypeReq, but with a path of its own: the choice for account
// stats is sent apart from the one for heroes.
struct UserStatCountTypeReq : DefaultReq {
    static constexpr auto path = "api/v1/User/UserStatCountType";
    int type = 0;
    RECORD(UserStatCountTypeReq, type)
};
struct UserStatCountTypeRes : DefaultRes {
    int type = 0;
    RECORD(UserStatCountTypeRes, type)
};

struct UserBreakLimitLevelUpReq : DefaultReq {
    static constexpr auto path = "api/v1/User/UserBreakLimitLevelUp";
    ePlayerType type{};
    RECORD(UserBreakLimitLevelUpReq, type)
};
struct UserBreakLimitLevelUpRes : DefaultRes {
    // Tells the outcome apart from the arrival of the reply. userBreakLimitInfo and resourceInfos
    // are separate fields and can be taken in whichever way it went.
    bool success = false;
    Shared<UserBreakLimitInfo> userBreakLimitInfo;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(UserBreakLimitLevelUpRes, success, userBreakLimitInfo, resourceInfos, questUpdateInfo)
};

// Names no hero type, unlike UserBreakLimitLevelUpReq, though both replies carry
// UserBreakLimitInfo.
struct UserBreakLimitTranscendReq : DefaultReq {
    static constexpr auto path = "api/v1/User/UserBreakLimitTranscend";
};
struct UserBreakLimitTranscendRes : DefaultRes {
    Shared<UserBreakLimitInfo> userBreakLimitInfo;
    Records<ResourceInfo> resourceInfos;
    QuestUpdateInfo questUpdateInfo;
    RECORD(UserBreakLimitTranscendRes, userBreakLimitInfo, resourceInfos, questUpdateInfo)
};

struct UserTotalPowerReq : DefaultReq {
    static constexpr auto path = "api/v1/User/UserTotalPower";
    // Text, so its size is not bound by an integer type: int64_t ends at
    // 9,223,372,036,854,775,807, which has 19 digits, while a string can hold 20 or more.
    std::string total_power;
    RECORD(UserTotalPowerReq, total_power)
};
// Adds nothing to DefaultRes, but keeps the pair of Req and Res complete, so this call can be
// named like the others.
struct UserTotalPowerRes : DefaultRes {};

struct EquipPlayerIconReq : DefaultReq {
    static constexpr auto path = "api/v1/User/EquipPlayerIcon";
    int tid = 0;
    RECORD(EquipPlayerIconReq, tid)
};
struct EquipPlayerIconRes : DefaultRes {
    // The reply returns a UserViewInfo and not just the tid, so the handler can replace the record
    // it shows.
    Shared<UserViewInfo> viewInfo;
    RECORD(EquipPlayerIconRes, viewInfo)
};
