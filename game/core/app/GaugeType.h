// How the gauge in the stage header displays the values of GlobalEvent::RefreshGauge.
#pragma once

#include <cstdint>

enum class eGaugeType : int32_t { normal, reverse, percent, single, score, pvp };
