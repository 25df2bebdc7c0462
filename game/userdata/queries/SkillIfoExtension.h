// The pictures of skills, and their damage rates.
#pragma once

#include "engine/draw/Sprite.h"

namespace SkillIfoExtension {

// 0 for a skill that no table knows.
float GetSkillDamageRate(int tid);

SpritePtr GetIconSprite(int icon);
SpritePtr GetUIIconSprite(int icon);
SpritePtr GetBossSkillIllustSprite(int icon);

}  // namespace SkillIfoExtension
