// What the player owns, and what of it is worn or placed. A `count` is the number of copies held; `enchant` and
// `breaklimit` are levels.
#pragma once

#include "game/records/Rewards.h"
#include "game/util/Enums.h"
#include "game/util/UserStatType.h"

// Items come only as rewards.
struct ItemInfo {
    int item_tid = 0;
    int64_t count = 0;
    RECORD(ItemInfo, item_tid, count)
};

// A weapon or a cherished item of the heroes.
struct EquipmentInfo {
    int tid = 0;
    int enchant = 0;
    int64_t count = 0;
    RECORD(EquipmentInfo, tid, enchant, count)
};

// An accessory of the butler. What the player has locked is never combined.
struct RuzazEquipmentInfo {
    int tid = 0;
    int enchant = 0;
    int64_t count = 0;
    bool Lock = false;
    RECORD(RuzazEquipmentInfo, tid, enchant, count, Lock)
};

// A decoration of the zirev.
struct ZirevInfo {
    int tid = 0;
    int enchant = 0;
    int64_t count = 0;
    RECORD(ZirevInfo, tid, enchant, count)
};

// A butler.
struct RuzazInfo {
    int tid = 0;
    int enchant = 0;
    int breaklimit = 0;
    int64_t count = 0;
    bool Lock = false;
    RECORD(RuzazInfo, tid, enchant, breaklimit, count, Lock)
};

// One line of an artifact: the stat that it raises.
struct ArtifactAbilityInfo {
    int abilityIndex = 0;
    int statTier = 1;
    eUserStatType statType{};
    float statValue = 0;
    RECORD(ArtifactAbilityInfo, abilityIndex, statTier, statType, statValue)
};

// An artifact is a single piece with an id of its own. Its lines stay hidden until the player opens it.
struct ArtifactInfo {
    int64_t artifact_uid = 0;
    int tid = 0;
    Records<ArtifactAbilityInfo> abilityInfos;
    bool open = false;
    bool Lock = false;
    RECORD(ArtifactInfo, artifact_uid, tid, abilityInfos, open, Lock)
};

struct StickerInfo {
    int tid = 0;
    int count = 0;
    RECORD(StickerInfo, tid, count)
};

// A page of the sticker book with the stickers already on it.
struct StickerCollectInfo {
    int tid = 0;
    std::vector<int> stickers;
    RECORD(StickerCollectInfo, tid, stickers)
};

// A board for puzzle pieces.
struct PuzzleInfo {
    int tid = 0;
    int tier = 0;
    int lv = 0;
    RECORD(PuzzleInfo, tid, tier, lv)
};

struct PuzzlePieceInfo {
    int tid = 0;
    int enchant = 0;
    int breaklimit = 0;
    int64_t count = 0;
    RECORD(PuzzlePieceInfo, tid, enchant, breaklimit, count)
};

// ---- What is worn or placed ----

// The butler wears one accessory in each of two slots, 0 and 1.
struct EquipRuzazEquipmentInfo {
    int equip_idx = 0;
    int tid = 0;
    RECORD(EquipRuzazEquipmentInfo, equip_idx, tid)
};

struct EquipRuzazEquipmentPresetInfo {
    int preset_idx = 0;
    Records<EquipRuzazEquipmentInfo> ruzazEquipmentEquipInfos;
    RECORD(EquipRuzazEquipmentPresetInfo, preset_idx, ruzazEquipmentEquipInfos)
};

struct ArtifactEquipInfo {
    int equip_index = 0;
    int64_t artifact_uid = 0;
    RECORD(ArtifactEquipInfo, equip_index, artifact_uid)
};

struct EquipArtifactPresetInfo {
    int preset_idx = 0;
    Records<ArtifactEquipInfo> artifactEquipInfos;
    RECORD(EquipArtifactPresetInfo, preset_idx, artifactEquipInfos)
};

struct EquipPuzzlePieceInfo {
    int puzzle_tid = 0;
    int slot = 0;
    int piecce_tid = 0;
    RECORD(EquipPuzzlePieceInfo, puzzle_tid, slot, piecce_tid)
};

struct EquipPuzzlePiecePresetInfo {
    int preset_idx = 0;
    Records<EquipPuzzlePieceInfo> equipPuzzlePieceInfos;
    RECORD(EquipPuzzlePiecePresetInfo, preset_idx, equipPuzzlePieceInfos)
};

// ---- Counters ----

// How often the player bought more room.
struct LimitCountInfo {
    eLimitType type{};
    int expand_count = 0;
    RECORD(LimitCountInfo, type, expand_count)
};

// Points that a reward gives to the clan.
struct ClanPointInfo {
    int64_t count = 0;
    RECORD(ClanPointInfo, count)
};

struct CouponInfo {
    std::string key;  // as the player typed it
    Records<RewardInfo> rewardInfos;
    int64_t expireDate = 0;
    int tid = 0;
    bool isUse = false;
    RECORD(CouponInfo, key, rewardInfos, expireDate, tid, isUse)
};
