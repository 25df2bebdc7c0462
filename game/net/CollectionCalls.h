// Presets and titles, and what the player collects: artifacts, stickers, steps of the space police and puzzle pieces.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/CollectionCalls.h"

namespace Network {

// ---- Presets ----

// Makes the main preset `preset` use preset `idx` of this type.
Sent<ChangePresetRes> SendChangePreset(int preset, ePresetType type, int idx);
Sent<ChangePresetNameRes> SendChangePresetName(int preset, const std::string& name);
// These make a preset the active one of its kind, which the calls that name no preset then change. A running fight keeps
// its party until the scene fields the new one.
Sent<SetPlayerEquipPresetRes> SendSetPlayerEquipPreset(int preset);
Sent<SetTitlePresetRes> SendSetTitlePreset(int preset);
Sent<SetRuzazEquipmentPresetRes> SendSetRuzazEquipmentPreset(int preset);
Sent<SetArtifactPresetRes> SendSetArtifactPreset(int preset);
Sent<SetPuzzlePresetRes> SendSetPuzzlePreset(int preset);
// Whether the server may have another preset active than the client knows, because a reply is under way or was lost.
// Until that has ended, nothing may be put into an active preset.
bool IsPresetChanging();

// ---- Titles ----

// Rolls a new stat for every title whose line is not locked.
Sent<RandomTitleStatRes> SendRandomTitleStat(int preset);
// Toggles a line's lock. `Lock` is its current state.
Sent<TitleStatLockRes> SendTitleStatLock(int preset, int tid, bool Lock);

// ---- Artifacts ----

Sent<OpenArtifactRes> SendOpenArtifact(int64_t artifact_uid);
// Toggles the lock.
Sent<LockArtifactRes> SendLockArtifact(int64_t artifact_uid);
// Equip an artifact in the first free slot of the active preset, and unequip it.
Sent<EquipArtifactRes> SendEquipArtifact(int64_t artifact_uid);
Sent<UnequipArtifactRes> SendUnequipArtifact(int64_t artifact_uid);
Sent<DecompositionArtifactRes> SendDecompositionArtifact(const std::vector<int64_t>& artifact_uids);

// ---- Stickers ----

Sent<EnableStickerCollectRes> SendEnableStickerCollect(int collect_tid, int sticker_tid);
// Turns all spare stickers into points, and points into a sticker.
Sent<DecompositionStickerRes> SendDecompositionSticker();
Sent<ChangeStickerRes> SendChangeSticker();

// ---- The space police ----

Sent<SpacePoliceLevelUpRes> SendSpacePoliceLevelUp(int step, int index);
// Gives all points back, for diamonds.
Sent<SpacePoliceResetRes> SendSpacePoliceReset();

// ---- Puzzles ----

Sent<EquipPuzzlePieceRes> SendEquipPuzzlePiece(int puzzle_tid, int slot, int piece_tid);
Sent<EnchantPuzzlePieceRes> SendEnchantPuzzlePiece(int tid, int count);
Sent<BreakLimitPuzzlePieceRes> SendBreakLimitPuzzlePiece(int tid);
Sent<DecomposePuzzlePieceRes> SendDecomposePuzzlePiece(int tid, int count);

}  // namespace Network
