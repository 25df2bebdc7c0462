/*
 * Enters four text tables in the registry, two enciphered and two plain.
 */
#include "game/tables/TextTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_error, tc_scenario_script> tables;
static const DesignTables<tc_localization, tc_bad_word> plainTables(TableText::Plain);
