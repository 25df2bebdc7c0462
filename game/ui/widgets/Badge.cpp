#include "game/ui/widgets/Badge.h"
