#include "game/core/ui/TouchInputer.h"
