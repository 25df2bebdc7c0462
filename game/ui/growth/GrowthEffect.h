// What is seen and heard when something grows. Each effect is a template of its name, made when it is first asked for.
#pragma once

#include "game/core/assets/SoundIds.h"

class Object;

ENUM(GrowthEffect, none, FxEnchantSuccess, FxEnchantFailed, FxCombine, FxCombineAll, FxPlayerLevelUp,
     FxPlayerBreakLimit, FxStatLevelUp, FxChangeTitleStat)

// Plays it in the middle of an element; nothing while that is hidden.
void PlayEffect(GrowthEffect effect, Object& over, SOUND sound = SOUND::None, float scale = 1);
