#include "game/tables/GearTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_equipment, tc_equipment_enchant, tc_zirev, tc_ruzaz_equipment, tc_ruzaz_equipment_enchant,
                          tc_ruzaz_equipment_combine>
    tables;
