// How an artifact is shown.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/records/Inventory.h"

namespace ArtifactInfoExtension {

SpritePtr GetIconSprite(const ArtifactInfo& artifact);
SpritePtr GetTierSprite(const ArtifactInfo& artifact);
// The name of the artifact's tier, in brackets and in the tier's colour.
std::string GetTierName(const ArtifactInfo& artifact);
// -1 for an artifact that no table knows.
int GetTier(const ArtifactInfo& artifact);
int GetGrade(const ArtifactInfo& artifact);

}  // namespace ArtifactInfoExtension
