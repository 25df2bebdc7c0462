// Easing curves for animations and tweens.
#pragma once

#include "engine/reflect/Enum.h"

ENUM(Easing, Linear, Jump, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InBack, OutBack, OutElastic,
     OutBounce)

// The progress at `time`, which runs from 0 to 1. Some curves overshoot. Jump stays at 0 until the time is up.
float Ease(Easing easing, float time);
