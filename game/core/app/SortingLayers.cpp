#include "engine/draw/SortingLayer.h"

// Runs before main, because templates and the tools that check them name these layers. They are named exactly so,
// spelling included.
[[maybe_unused]] static const bool named =
    (SortingLayer::Name({"Defalut", "UnderFX", "Unit", "WorldFX", "SpaceFX", "MaxLayer"}), true);
