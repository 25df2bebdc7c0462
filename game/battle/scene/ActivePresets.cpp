/*
 * Reads and switches a player's active presets as a map from kind to preset number. InUse fills
 * such a map from the user's records, OfMainPreset from a main preset, and Apply writes one back.
 * ActiveIdsOf ties each kind to the number in the records, so a kind that it doesn't list is
 * neither read nor applied. GiveDefaultPresets works on the records themselves, so that
 * OfMainPreset finds something for an opponent.
 */
#include "game/battle/scene/ActivePresets.h"

#include "game/records/UserInfoClient.h"

namespace {

using enum ePresetType;

// The pointers lead into `user`, so the list must not outlive it.
std::array<std::pair<ePresetType, Observable<int>*>, 5> ActiveIdsOf(UserInfoClient& user) {
    return {{{player, &user.userPlayerEquipInfo.activePresetID},
             {ruzaz_equipment, &user.userRuzazEquipmentInfo.activePresetID},
             {title, &user.userTitleInfo.activePresetID},
             {artifact, &user.userArtifactInfo.activePresetID},
             {puzzle, &user.userPuzzlePieceEquipInfo.activePresetID}}};
}

Shared<MainPreset> MainPresetOf(const UserInfoClient& user, int idx) {
    return Find(user.userPresetInfo.presets, [&](auto& preset) { return preset->idx == idx; });
}

}  // namespace

ActivePresets ActivePresets::InUse(UserInfoClient& user) {
    ActivePresets presets;
    for (auto [kind, id] : ActiveIdsOf(user)) presets.mIds[kind] = *id;
    return presets;
}

ActivePresets ActivePresets::OfMainPreset(const UserInfoClient& user, int idx) {
    ActivePresets presets;
    if (auto main = MainPresetOf(user, idx)) {
        // If a main preset names a kind twice, the first entry counts.
        for (auto& info : main->infos) presets.mIds.try_emplace(info->type, info->index);
    }
    return presets;
}

void ActivePresets::Apply(UserInfoClient& user) const {
    // Writing the numbers sets off the update of the stats, so the flag is off meanwhile.
    // Afterwards it gets its former value back, which may have been false.
    bool wasViewer = std::exchange(user.IsPowerViewer, false);
    for (auto [kind, id] : ActiveIdsOf(user)) {
        if (mIds.contains(kind)) *id = mIds.at(kind);
    }
    user.IsPowerViewer = wasViewer;
}

// Suppose the mode activated title 3 and artifact 1, and the player has switched to title 4. Title
// 4 is copied and the title leaves `ofMode`, while artifact 1 is skipped. From then on, the title
// is copied on each call, even if the player goes back to 3.
void ActivePresets::TakeChosen(UserInfoClient& user, ActivePresets& ofMode) {
    for (auto [kind, id] : InUse(user).mIds) {
        if (ofMode.mIds.contains(kind) && ofMode.mIds.at(kind) == id) continue;
        ofMode.mIds.erase(kind);
        mIds[kind] = id;
    }
}

void GiveDefaultPresets(UserInfoClient& opponent) {
    constexpr int presetCount = 5;
    if (MainPresetOf(opponent, opponent.pvpInfo.preset)) return;

    // All five main presets share these entries, which point to preset 0 of each kind. Puzzle is
    // not among them, so Apply leaves it as it is.
    Records<PresetInfo> firsts;
    for (ePresetType kind : {player, title, ruzaz_equipment, artifact})
        firsts.push_back(std::make_shared<PresetInfo>(PresetInfo{kind, 0}));
    for (int idx = 0; idx < presetCount; ++idx) {
        opponent.userPresetInfo.presets.push_back(
            std::make_shared<MainPreset>(MainPreset{idx, std::to_string(idx + 1), firsts}));
    }

    opponent.userRuzazEquipmentInfo.presets.push_back(
        std::make_shared<RuzazEquipmentPreset>(RuzazEquipmentPreset{0, opponent.equipRuzazEquipmentInfosNew.Items()}));
    // An existing artifact preset 0 is shared, not copied; without one, an empty preset takes its
    // place.
    auto worn = Find(opponent.equipArtifactPresetInfos, [](auto& preset) { return preset->preset_idx == 0; });
    opponent.userArtifactInfo.presets.push_back(worn ? worn : std::make_shared<EquipArtifactPresetInfo>());
}
