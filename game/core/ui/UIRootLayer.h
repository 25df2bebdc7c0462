// The layers of the interface, from the lowest to the uppermost.
#pragma once

#include "engine/reflect/Enum.h"

ENUM(UIRootLayer, Bottom, Middle, Top, Screen, Max)
