// The calls for presets and titles, and for what the player collects: artifacts, stickers, ranks of the space police
// and puzzle pieces.
#pragma once

#include "game/records/UserInfo.h"
#include "game/records/calls/Call.h"

// ---- Presets ----

struct ChangePresetReq : DefaultReq {
    // The path is static, so it belongs to the type and can be read without making a request.
    // RECORD lists only the fields that each request object holds.
    static constexpr auto path = "api/v1/Item/ChangePreset";
    int preset = 0;
    // The empty braces set the enum to zero, whether or not ePresetType has a name for that value.
    // Set it before sending, because the two numbers around it do not say which kind of preset is
    // meant.
    ePresetType type{};
    int idx = 0;
    RECORD(ChangePresetReq, preset, type, idx)
};
struct ChangePresetRes : DefaultRes {
    // The same record type comes back from ChangePresetNameReq, so one routine can take in the
    // result of both calls.
    Shared<MainPreset> preset;
    RECORD(ChangePresetRes, preset)
};

// Unlike ChangePresetReq it has no ePresetType: the number of the preset is all that picks what
// gets the new name.
struct ChangePresetNameReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/ChangePresetName";
    int preset = 0;
    std::string name;
    RECORD(ChangePresetNameReq, preset, name)
};
struct ChangePresetNameRes : DefaultRes {
    Shared<MainPreset> preset;
    RECORD(ChangePresetNameRes, preset)
};

// One of five SetXxxPreset calls whose requests have the same shape, a lone preset number. Only
// the path tells them apart, so building the wrong type still compiles and asks for a different
// kind of preset.
struct SetPlayerEquipPresetReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/SetPlayerEquipPreset";
    int preset = 0;
    RECORD(SetPlayerEquipPresetReq, preset)
};
struct SetPlayerEquipPresetRes : DefaultRes {
    // Go by the type here and not by the name: this is UserPlayerEquipInfo. The same member name
    // stands for UserPuzzlePieceEquipInfo in SetPuzzlePresetRes and for UserTitleInfo in
    // SetTitlePresetRes, so code copied between their handlers needs a different target.
    Shared<UserPlayerEquipInfo> userTitleInfo;
    // Comes back next to the info, so a handler need not remember which number its request
    // carried.
    int activePresetID = 0;
    RECORD(SetPlayerEquipPresetRes, userTitleInfo, activePresetID)
};

struct SetRuzazEquipmentPresetReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/SetRuzazEquipmentPreset";
    int preset = 0;
    RECORD(SetRuzazEquipmentPresetReq, preset)
};
struct SetRuzazEquipmentPresetRes : DefaultRes {
    Shared<UserRuzazEquipmentInfo> userRuzazEquipmentInfo;
    int activePresetID = 0;
    RECORD(SetRuzazEquipmentPresetRes, userRuzazEquipmentInfo, activePresetID)
};

struct SetArtifactPresetReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/SetArtifactPreset";
    int preset = 0;
    RECORD(SetArtifactPresetReq, preset)
};
// Carries one record more than the other four preset replies. EquipArtifactPresetInfo is also what
// EquipArtifactRes and UnequipArtifactRes return, so all three can update the same place.
struct SetArtifactPresetRes : DefaultRes {
    Shared<UserArtifactInfo> userArtifactInfo;
    Shared<EquipArtifactPresetInfo> equipArtifactPresetInfo;
    int activePresetID = 0;
    RECORD(SetArtifactPresetRes, userArtifactInfo, equipArtifactPresetInfo, activePresetID)
};

struct SetPuzzlePresetReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/SetPuzzlePreset";
    int preset = 0;
    RECORD(SetPuzzlePresetReq, preset)
};
struct SetPuzzlePresetRes : DefaultRes {
    Shared<UserPuzzlePieceEquipInfo> userTitleInfo;
    int activePresetID = 0;
    RECORD(SetPuzzlePresetRes, userTitleInfo, activePresetID)
};

struct SetTitlePresetReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/SetTitlePreset";
    int preset = 0;
    RECORD(SetTitlePresetReq, preset)
};
// Of the three replies with a member called userTitleInfo, this is the one where it has the type
// UserTitleInfo.
struct SetTitlePresetRes : DefaultRes {
    Shared<UserTitleInfo> userTitleInfo;
    int activePresetID = 0;
    RECORD(SetTitlePresetRes, userTitleInfo, activePresetID)
};

// ---- Titles ----

struct RandomTitleStatReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/RandomTitleStat";
    // Nothing but the preset can be named. A stat that should be locked needs its own
    // TitleStatLockReq beforehand, since this request has no field for it.
    int preset = 0;
    RECORD(RandomTitleStatReq, preset)
};
struct RandomTitleStatRes : DefaultRes {
    Shared<TitlePreset> preset;
    // A plain list of ResourceInfo, whereas replies such as ChangeStickerRes use one
    // Shared<Spent>. Code that reads the one cannot read the other.
    Records<ResourceInfo> resourceInfos;
    // Held by value and not through Shared, so the member exists even in a newly made reply. Its
    // presence alone does not tell that a quest has moved.
    QuestUpdateInfo questUpdateInfo;
    RECORD(RandomTitleStatRes, preset, resourceInfos, questUpdateInfo)
};

struct TitleStatLockReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/TitleStatLock";
    int preset = 0;
    int tid = 0;
    // The wanted state travels with the request: true asks for a lock and false for its removal,
    // so sending the same request twice asks for the same state. The capital letter is part of the
    // name that RECORD receives.
    bool Lock = false;
    RECORD(TitleStatLockReq, preset, tid, Lock)
};
struct TitleStatLockRes : DefaultRes {
    Shared<TitlePreset> preset;
    RECORD(TitleStatLockRes, preset)
};

// ---- Artifacts ----

struct OpenArtifactReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/OpenArtifact";
    // 64 bits wide, while the tids in this header are int. Keep it int64_t in callers too:
    // 2,147,483,648 already no longer fits into a 32-bit int.
    int64_t artifact_uid = 0;
    RECORD(OpenArtifactReq, artifact_uid)
};
struct OpenArtifactRes : DefaultRes {
    Shared<ArtifactInfo> artifactInfo;
    RECORD(OpenArtifactRes, artifactInfo)
};

// Names neither a slot nor a preset, so the caller cannot choose them here. Where the artifact
// ended up has to be read from equipArtifactPresetInfo in the reply.
struct EquipArtifactReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EquipArtifact";
    int64_t artifact_uid = 0;
    RECORD(EquipArtifactReq, artifact_uid)
};
struct EquipArtifactRes : DefaultRes {
    Shared<EquipArtifactPresetInfo> equipArtifactPresetInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EquipArtifactRes, equipArtifactPresetInfo, questUpdateInfo)
};

struct UnequipArtifactReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/UnequipArtifact";
    int64_t artifact_uid = 0;
    RECORD(UnequipArtifactReq, artifact_uid)
};
// Has no QuestUpdateInfo, unlike EquipArtifactRes, so a handler for both can share only the preset
// part.
struct UnequipArtifactRes : DefaultRes {
    Shared<EquipArtifactPresetInfo> equipArtifactPresetInfo;
    RECORD(UnequipArtifactRes, equipArtifactPresetInfo)
};

// Unlike TitleStatLockReq it has no flag for the wanted state. The caller learns the resulting
// state from artifactInfo in the reply.
struct LockArtifactReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/LockArtifact";
    int64_t artifact_uid = 0;
    RECORD(LockArtifactReq, artifact_uid)
};
struct LockArtifactRes : DefaultRes {
    Shared<ArtifactInfo> artifactInfo;
    RECORD(LockArtifactRes, artifactInfo)
};

struct DecompositionArtifactReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/DecompositionArtifact";
    // One call takes many artifacts: {11, 12, 13} asks for three at once. The list starts out
    // empty, so it has to be filled before sending.
    std::vector<int64_t> artifact_uids;
    RECORD(DecompositionArtifactReq, artifact_uids)
};
struct DecompositionArtifactRes : DefaultRes {
    // Holds bare uids and no ArtifactInfo. Remove the artifacts listed here and not those of the
    // request, because nothing in these types ties the two lists together.
    std::vector<int64_t> removedArtifactUIDs;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(DecompositionArtifactRes, removedArtifactUIDs, rewardResult, questUpdateInfo)
};

// ---- Stickers ----

struct EnableStickerCollectReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EnableStickerCollect";
    int collect_tid = 0;
    // Both tids are plain ints, so swapping the collection and the sticker goes unnoticed by the
    // compiler.
    int sticker_tid = 0;
    RECORD(EnableStickerCollectReq, collect_tid, sticker_tid)
};
struct EnableStickerCollectRes : DefaultRes {
    // A list, although the request names a single sticker_tid, so go through all its entries.
    Records<StickerInfo> stickerInfos;
    Shared<StickerCollectInfo> stickerCollectInfo;
    RECORD(EnableStickerCollectRes, stickerInfos, stickerCollectInfo)
};

// Has no fields of its own: the caller can pick neither the stickers nor their number, and finds
// the sticker records to take over in the reply.
struct DecompositionStickerReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/DecompositionSticker";
};
struct DecompositionStickerRes : DefaultRes {
    Records<StickerInfo> stickerInfos;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(DecompositionStickerRes, stickerInfos, rewardResult, questUpdateInfo)
};

struct ChangeStickerReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/ChangeSticker";
};
// Keeps cost and gain apart, as resourceInfo and rewardResult. There is no list of StickerInfo as
// in DecompositionStickerRes.
struct ChangeStickerRes : DefaultRes {
    Shared<Spent> resourceInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(ChangeStickerRes, resourceInfo, rewardResult, questUpdateInfo)
};

// ---- Space police ----

struct SpacePoliceLevelUpReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/SpacePoliceLevelUp";
    // Zero is the default of both step and index, so a field that was forgotten looks just like a
    // deliberate 0.
    int step = 0;
    int index = 0;
    RECORD(SpacePoliceLevelUpReq, step, index)
};
struct SpacePoliceLevelUpRes : DefaultRes {
    Shared<SpacePoliceInfo> spacePoliceInfo;
    Shared<Spent> resourceInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(SpacePoliceLevelUpRes, spacePoliceInfo, resourceInfo, rewardResult, questUpdateInfo)
};

// Without fields, so a reset cannot be limited to one step or index as a level-up can.
struct SpacePoliceResetReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/SpacePoliceReset";
};
// The records of SpacePoliceLevelUpRes without the QuestUpdateInfo, so shared handling has to stop
// before the quests.
struct SpacePoliceResetRes : DefaultRes {
    Shared<SpacePoliceInfo> spacePoliceInfo;
    Shared<Spent> resourceInfo;
    Shared<RewardResult> rewardResult;
    RECORD(SpacePoliceResetRes, spacePoliceInfo, resourceInfo, rewardResult)
};

// ---- Puzzles ----

struct EquipPuzzlePieceReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EquipPuzzlePiece";
    int puzzle_tid = 0;
    // Stands between two tids of the same type. Assign the three by name, since any mix-up of them
    // still compiles.
    int slot = 0;
    int piece_tid = 0;
    RECORD(EquipPuzzlePieceReq, puzzle_tid, slot, piece_tid)
};
struct EquipPuzzlePieceRes : DefaultRes {
    Shared<EquipPuzzlePiecePresetInfo> preset;
    Shared<PuzzleInfo> puzzleInfo;
    RECORD(EquipPuzzlePieceRes, preset, puzzleInfo)
};

struct EnchantPuzzlePieceReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/EnchantPuzzlePiece";
    int tid = 0;
    int count = 0;
    RECORD(EnchantPuzzlePieceReq, tid, count)
};
// One reply touches four records: the puzzle, the piece, the cost and the preset. Take in all of
// them together, or views that read different records will disagree until the next reply.
struct EnchantPuzzlePieceRes : DefaultRes {
    Shared<PuzzleInfo> puzzleInfo;
    Shared<PuzzlePieceInfo> puzzlePieceInfo;
    Shared<Spent> resourceInfo;
    Shared<EquipPuzzlePiecePresetInfo> preset;
    QuestUpdateInfo questUpdateInfo;
    RECORD(EnchantPuzzlePieceRes, puzzleInfo, puzzlePieceInfo, resourceInfo, preset, questUpdateInfo)
};

struct BreakLimitPuzzlePieceReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/BreakLimitPuzzlePiece";
    int tid = 0;
    RECORD(BreakLimitPuzzlePieceReq, tid)
};
struct BreakLimitPuzzlePieceRes : DefaultRes {
    // A list, whereas enchanting returns one puzzlePieceInfo, even though both requests name a
    // single tid. Do not stop at the first entry.
    Records<PuzzlePieceInfo> puzzlePieceInfos;
    Shared<PuzzleInfo> puzzleInfo;
    QuestUpdateInfo questUpdateInfo;
    RECORD(BreakLimitPuzzlePieceRes, puzzlePieceInfos, puzzleInfo, questUpdateInfo)
};

struct DecomposePuzzlePieceReq : DefaultReq {
    static constexpr auto path = "api/v1/Item/DecomposePuzzlePiece";
    int tid = 0;
    // Wider than the int count of EnchantPuzzlePieceReq, so a number taken from here is narrowed
    // when it is reused there.
    int64_t count = 0;
    RECORD(DecomposePuzzlePieceReq, tid, count)
};
struct DecomposePuzzlePieceRes : DefaultRes {
    Shared<PuzzlePieceInfo> puzzlePieceInfo;
    Shared<RewardResult> rewardResult;
    QuestUpdateInfo questUpdateInfo;
    RECORD(DecomposePuzzlePieceRes, puzzlePieceInfo, rewardResult, questUpdateInfo)
};
