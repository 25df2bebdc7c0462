// How a movement spreads over its time.
#pragma once

#include "engine/reflect/Enum.h"

ENUM(Easing, Linear, Jump, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InBack, OutBack, OutElastic,
     OutBounce)

// The part of the way that is done after this part of the time (0 to 1); some overshoot on their way to 1. Jump stays at
// the start until the time is up.
float Ease(Easing easing, float time);
