// The part of a reply that says what was granted.
#pragma once

#include "game/records/Heroes.h"
#include "game/records/Progress.h"

// Rewards, in one list per kind.
struct StackRewardInfo {
    Records<ResourceInfo> resourceInfos;
    Records<ItemInfo> itemInfos;
    Records<EquipmentInfo> equipmentInfos;
    Records<ZirevInfo> zirevInfos;
    Records<RuzazInfo> ruzazInfos;
    Records<PlayerIconInfo> playerIconInfos;
    Records<PlayerInfo> playerInfos;
    Records<RuzazEquipmentInfo> ruzazEquipmentInfos;
    Records<ClanPointInfo> clanPointInfos;
    Records<StickerInfo> stickerInfos;
    Records<PuzzlePieceInfo> puzzlePieceInfos;
    RECORD(StackRewardInfo, resourceInfos, itemInfos, equipmentInfos, zirevInfos, ruzazInfos, playerIconInfos,
           playerInfos, ruzazEquipmentInfos, clanPointInfos, stickerInfos, puzzlePieceInfos)
};

struct RewardResult {
    StackRewardInfo addStackReward;  // what was gained, to be shown
    StackRewardInfo curStackReward;  // what the player now has of everything that changed
    Records<ArtifactInfo> artifactInfos;
    Records<RewardInfo> sendMailRewardInfos;  // went to the mailbox instead
    Records<AdBuffInfo> adBuffInfos;
    QuestUpdateInfo questUpdateInfo;
    Records<BillingView> billingViews;  // offers that opened
    int user_lv = 0;
    RECORD(RewardResult, addStackReward, curStackReward, artifactInfos, sendMailRewardInfos, adBuffInfos,
           questUpdateInfo, billingViews, user_lv)
};

template <>
const ClassInfo& ClassOf<RewardResult>();
