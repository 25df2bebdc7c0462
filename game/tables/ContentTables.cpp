#include "game/tables/ContentTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_content> tables;
