// Looks up the party and the artifacts of a preset. If a preset is missing, the ones in use are returned.
#pragma once

#include "game/records/UserInfoClient.h"

namespace PresetInfoExtension {

// The party of a main preset, and the one that is saved under a number.
PlayerEquipInfo GetPlayerEquipInfo(const UserInfoClient& userInfo, int mainPresetID);
PlayerEquipInfo GetPlayerEquipInfoFromPreset(const UserInfoClient& userInfo, int preset);
// The artifacts of a main preset; null when the player has no such set at all.
Shared<EquipArtifactPresetInfo> GetArtifactPresetInfo(const UserInfoClient& userInfo, int mainPresetID);

}  // namespace PresetInfoExtension
