#include "game/core/ui/GlobalUICanvas.h"
