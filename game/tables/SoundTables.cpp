#include "game/tables/SoundTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_sound> tables;
