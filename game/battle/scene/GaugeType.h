// How the gauge in the stage's header shows what GlobalEvent::RefreshGauge tells.
#pragma once

#include <cstdint>

enum class eGaugeType : int32_t { normal, reverse, percent, single, score, pvp };
