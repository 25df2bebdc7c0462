#include "game/tables/ConstTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_const, tc_const_string, tc_account_exp> tables;
