/*
 * Finds the party or the artifacts that belong to a preset. A main preset doesn't contain them; it
 * lists, for each kind, the index of another preset, which Chosen reads. If that fails, the active
 * preset is tried, and then a last resort: the current party, or artifact set 0. Parties are
 * returned as copies, while an artifact set is the player's own shared record.
 */
#include "game/userdata/queries/PresetInfoExtension.h"

#include "game/userdata/Held.h"

// The number of the preset of this kind that a main preset uses.
static std::optional<int> Chosen(const UserInfoClient& user, int mainPresetID, ePresetType type) {
    auto main = FindHeld<MainPreset>(user, mainPresetID);
    auto choice = main ? Find(main->infos, [&](auto& info) { return info->type == type; }) : nullptr;
    // A missing choice must differ from index 0, which is a valid number, so that the callers
    // replace only the missing one.
    return choice ? std::optional(choice->index) : std::nullopt;
}

static PlayerEquipInfo PartyOrCurrent(const UserInfoClient& user, int index) {
    // A reply may have left the heroes of a preset out.
    if (auto preset = FindHeld<PlayerEquipPreset>(user, index); preset && preset->equipInfo.ruzaz)
        return preset->equipInfo;
    auto& current = user.playerEquipInfo.Value();
    // A player without a current party gets an empty one, so callers needn't check for null.
    return current ? *current : PlayerEquipInfo();
}

namespace PresetInfoExtension {

PlayerEquipInfo GetPlayerEquipInfo(const UserInfoClient& userInfo, int mainPresetID) {
    int inUse = userInfo.userPlayerEquipInfo.activePresetID;
    return PartyOrCurrent(userInfo, Chosen(userInfo, mainPresetID, ePresetType::player).value_or(inUse));
}

PlayerEquipInfo GetPlayerEquipInfoFromPreset(const UserInfoClient& userInfo, int preset) {
    int inUse = userInfo.userPlayerEquipInfo.activePresetID;
    // The active preset replaces only a number that has no record. A record without a butler is
    // passed on, and PartyOrCurrent then goes straight to the current party.
    return PartyOrCurrent(userInfo, FindHeld<PlayerEquipPreset>(userInfo, preset) ? preset : inUse);
}

Shared<EquipArtifactPresetInfo> GetArtifactPresetInfo(const UserInfoClient& userInfo, int mainPresetID) {
    int inUse = userInfo.userArtifactInfo.activePresetID;
    int index = Chosen(userInfo, mainPresetID, ePresetType::artifact).value_or(inUse);
    if (auto preset = FindHeld<EquipArtifactPresetInfo>(userInfo, index)) return preset;
    // Set 0 is the last resort when even the active set has no record. If it is missing too, the
    // result is null.
    return Find(userInfo.equipArtifactPresetInfos, [](auto& preset) { return preset->preset_idx == 0; });
}

}  // namespace PresetInfoExtension
