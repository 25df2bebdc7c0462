// Everything that the server knows of one player, as it comes with the login. Others see an opponent or a profile in the
// same form. The client reads it into a UserInfoClient.
#pragma once

#include "game/records/Events.h"
#include "game/records/RewardResult.h"

struct UserSimpleInfo {
    int64_t uid = 0;
    std::string nick;
    int user_lv = 0;
    BigInteger total_power;  // the client computes it and reports it
    RECORD(UserSimpleInfo, uid, nick, user_lv, total_power)
};

// What server and client hold in the same form. The rest isn't here, but in UserInfo and in UserInfoClient, so that no
// code can read the one where the other is.
struct UserInfoCommon {
    int64_t uid = 0;
    std::string nick;
    std::string introduce;
    eUserType user_type{};
    DateTime createDate;
    int64_t last_login_date = 0;
    int64_t return_user_start = 0;  // the period in which the player counts as returning
    int64_t return_user_end = 0;
    std::string session_id;  // goes with every call
    BigInteger total_power;
    std::string server;

    // How far the player is.
    UserStageInfo userStageInfo;
    UserQuestInfo userQuestInfo;
    UserMailInfo userMailInfo;
    BillingInfo billingInfo;
    UserViewInfo viewInfo;
    UserFixedTimeEventInfo userFixedTimeEventInfo;
    UserRateUpSummonEventInfo userRateUpSummonEventInfo;
    UserSeasonRankInfo userSeasonRankInfo;
    UserClanRaidInfo userClanRaidInfo;
    PlayConditionInfo playConditionInfo;
    PvpInfo pvpInfo;
    Records<ContentInfo> contentInfos;
    Records<OpenContentInfo> openContentInfos;
    Records<ExpeditionInfo> expeditionInfos;
    Records<LimitCountInfo> limitCountInfos;
    UserPresetInfo userPresetInfo;

    // Shop, summons, advertisements and events.
    int64_t last_buylimit_update_date = 0;
    Records<BuyLimitInfo> buyLimitInfos;
    Records<SummonInfo> summonInfos;
    Records<CouponInfo> couponInfo;
    Records<AdInfo> adInfos;
    Records<AdBuffInfo> adBuffInfos;
    Records<HaveResourceEventInfo> haveResourceEventInfos;
    Records<UserAttendanceInfo> userAttendanceInfos;
    Records<UserSeasonPassInfo> userSeasonPassInfos;
    Records<BillingView> billingViews;
    std::vector<std::string> useCouponKeys;
    std::vector<std::string> pipmarkProductIds;  // packages that need no badge any more
    std::vector<std::string> recommend_package;
    RelayPackageInfo relayPackageInfo;

    // What was seen, taken and chosen.
    bool synopsis = false;  // the opening story was seen
    bool newbieRankReward = false;
    bool specialRankReward = false;
    int64_t monthlyPackageCategoryOpenDate = 0;  // when the player last looked at the monthly packages
    int nick_change_count = 0;                   // the first change is free
    int player_enchant_count_type = 0;           // how many levels one press trains: 1, 10, 50 or 100
    int user_stat_count_type = 0;                // the same for stats: 1, 10, 100 or 1000
    int scenario = 0;                            // the step of the main quest up to which the story was told
    int roulette_index = 0;
    int64_t roulette_time = 0;  // when the next spin is allowed
    int64_t last_artifact_uniqueid = 0;
    int64_t last_reward_date = 0;
    eTutorialType tutorial{};
    bool review = false;  // the question for a review in the store was asked
    int chat_ban_step = 0;
    Records<UserDamageInfo> userDamageInfos;

    RECORD(UserInfoCommon, uid, nick, introduce, user_type, createDate, last_login_date, return_user_start,
           return_user_end, session_id, total_power, server, userStageInfo, userQuestInfo, userMailInfo, billingInfo,
           viewInfo, userFixedTimeEventInfo, userRateUpSummonEventInfo, userSeasonRankInfo, userClanRaidInfo,
           playConditionInfo, pvpInfo, contentInfos, openContentInfos, expeditionInfos, limitCountInfos, userPresetInfo,
           last_buylimit_update_date, buyLimitInfos, summonInfos, couponInfo, adInfos, adBuffInfos,
           haveResourceEventInfos, userAttendanceInfos, userSeasonPassInfos, billingViews, useCouponKeys,
           pipmarkProductIds, recommend_package, relayPackageInfo, synopsis, newbieRankReward, specialRankReward,
           monthlyPackageCategoryOpenDate, nick_change_count, player_enchant_count_type, user_stat_count_type, scenario,
           roulette_index, roulette_time, last_artifact_uniqueid, last_reward_date, tutorial, review, chat_ban_step,
           userDamageInfos)
};

// The server's form. The client has the fields of the same names in UserInfoClient, where they are observable.
struct UserInfo : UserInfoCommon {
    int user_lv = 0;
    int user_tier = 0;
    int war_cry_lv = 0;

    // What the player owns, and who wears it.
    Records<ResourceInfo> resourceInfos;
    Records<EquipmentInfo> equipmentInfos;
    Records<ZirevInfo> zirevInfos;
    Records<RuzazInfo> ruzazInfos;
    Records<ArtifactInfo> artifactInfos;
    Records<RuzazEquipmentInfo> ruzazEquipmentInfos;
    Records<EquipRuzazEquipmentInfo> equipRuzazEquipmentInfosNew;
    Records<PlayerInfo> playerInfos;
    PlayerEquipInfo playerEquipInfo;
    Records<PlayerEnchantInfo> playerEnchantInfos;
    Records<PlayerEquipmentInfo> playerEquipmentInfos;
    Records<EquipArtifactPresetInfo> equipArtifactPresetInfos;
    Records<PlayerIconInfo> playerIconInfos;
    Records<StickerInfo> stickerInfos;
    Records<StickerCollectInfo> stickerCollectInfos;
    Records<PuzzleInfo> puzzleInfos;
    Records<PuzzlePieceInfo> puzzlePieceInfos;

    // Growth.
    Records<UserStatInfo> userStatInfos;
    Records<LimitStatInfo> limitStatInfos;
    UserBreakLimitInfo userBreakLimitInfo;
    SpacePoliceInfo spacePoliceInfo;

    // Presets and titles.
    UserPlayerEquipInfo userPlayerEquipInfo;
    UserTitleInfo userTitleInfo;
    UserRuzazEquipmentInfo userRuzazEquipmentInfo;
    UserArtifactInfo userArtifactInfo;
    UserPuzzlePieceEquipInfo userPuzzlePieceEquipInfo;

    UserSimpleInfo GetUserSimpleInfo() const { return {uid, nick, user_lv, total_power}; }

    RECORD(UserInfo, user_lv, user_tier, war_cry_lv, resourceInfos, equipmentInfos, zirevInfos, ruzazInfos,
           artifactInfos, ruzazEquipmentInfos, equipRuzazEquipmentInfosNew, playerInfos, playerEquipInfo,
           playerEnchantInfos, playerEquipmentInfos, equipArtifactPresetInfos, playerIconInfos, stickerInfos,
           stickerCollectInfos, puzzleInfos, puzzlePieceInfos, userStatInfos, limitStatInfos, userBreakLimitInfo,
           spacePoliceInfo, userPlayerEquipInfo, userTitleInfo, userRuzazEquipmentInfo, userArtifactInfo,
           userPuzzlePieceEquipInfo)
};

template <>
const ClassInfo& ClassOf<UserInfo>();
