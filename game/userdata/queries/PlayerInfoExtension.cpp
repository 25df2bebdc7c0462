/*
 * Finds the pictures and the tier of a hero's card, and compares a tid with the members of a
 * party. Pictures named after the tid are loaded directly, while whatever depends on the tier goes
 * through Reward.
 */
#include "game/userdata/queries/PlayerInfoExtension.h"

#include "game/core/assets/ResourceMgr.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/Reward.h"

namespace PlayerInfoExtension {

SpritePtr GetPlayerIconSprite(int tid) {
    return LoadIcon("icon_player_", tid);
}

SpritePtr GetPlayerBreakLimitSprite(int breaklimit) {
    // The 0 is part of the name and not padding: 3 loads "stars_03", but 10 would load
    // "stars_010".
    return LoadPicture("01_Contents/Global/Common/RES/Bundle/Textures/stars_0", breaklimit);
}

// The number stands in the middle of this name, so LoadIcon, which appends it, can't be used.
SpritePtr GetPlayerCardIconSprite(int tid) {
    return ResourceMgr::I().Load<Sprite>(
        fmt::format("01_Contents/Global/Icons/RES/Bundle/Textures/icon_player_{}_puzzle", tid));
}

SpritePtr GetPlayerTierSprite(int tid) {
    return Reward{eRewardMainType::player, tid}.TierIcon();
}

int GetTier(const PlayerInfo& hero) {
    return Reward::Of(hero).Row().tier;
}

// Compares the four heroes only. The butler has a field of his own, which IsEquipRuzaz checks.
bool IsEquipPlayer(const PlayerEquipInfo& party, int tid) {
    return tid == party.zoffle || tid == party.dorvik || tid == party.pelmora || tid == party.quillo;
}

bool IsEquipRuzaz(const PlayerEquipInfo& party, int tid) {
    return tid == party.ruzaz;
}

}  // namespace PlayerInfoExtension
