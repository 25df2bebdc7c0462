#include "game/core/app/EngineIds.h"

// Runs before main, because templates and the tools that check them name these layers.
[[maybe_unused]] static const bool named =
    (SortingLayer::Name({"Defalut", "UnderFX", "Unit", "WorldFX", "SpaceFX", "MaxLayer"}), true);
