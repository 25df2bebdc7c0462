/*
 * Answers questions about an artifact through Reward::Of, which leads to its pictures and its row.
 * The tier's name is built on GetTier.
 */
#include "game/userdata/queries/ArtifactInfoExtension.h"

#include "game/userdata/queries/Reward.h"
#include "game/userdata/queries/RewardInfoExtension.h"

namespace ArtifactInfoExtension {

SpritePtr GetIconSprite(const ArtifactInfo& artifact) {
    return Reward::Of(artifact).Icon();
}

SpritePtr GetTierSprite(const ArtifactInfo& artifact) {
    return Reward::Of(artifact).TierIcon();
}

std::string GetTierName(const ArtifactInfo& artifact) {
    return RewardInfoExtension::GetTierName(GetTier(artifact), true);
}

int GetTier(const ArtifactInfo& artifact) {
    auto row = Reward::Of(artifact).Row();
    // The check keeps a missing row apart from a real tier 0. EquipmentInfoExtension::GetTier
    // gives 0 in that case, so the two can't be exchanged.
    return row.exists ? row.tier : -1;
}

int GetGrade(const ArtifactInfo& artifact) {
    auto row = Reward::Of(artifact).Row();
    return row.exists ? row.grade : -1;
}

}  // namespace ArtifactInfoExtension
