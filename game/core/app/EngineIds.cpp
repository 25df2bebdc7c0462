#include "game/core/app/EngineIds.h"

// Before anything is read that names a layer, in the game as well as in the tools that check its content.
[[maybe_unused]] static const bool named =
    (SortingLayer::Name({"Defalut", "UnderFX", "Unit", "WorldFX", "SpaceFX", "MaxLayer"}), true);
