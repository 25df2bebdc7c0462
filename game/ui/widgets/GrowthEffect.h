// The visual effects and sounds of upgrades. Each effect is a template of the same name, created on first use.
#pragma once

#include "game/core/assets/SoundIds.h"

class Object;

ENUM(GrowthEffect, none, FxEnchantSuccess, FxEnchantFailed, FxCombine, FxCombineAll, FxPlayerLevelUp,
     FxPlayerBreakLimit, FxStatLevelUp, FxChangeTitleStat)

// Plays an effect in the middle of `over`. Does nothing while that element is hidden.
void PlayEffect(GrowthEffect effect, Object& over, SOUND sound = SOUND::None, float scale = 1);
