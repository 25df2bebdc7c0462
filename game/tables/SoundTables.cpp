/*
 * Defines the static table object that covers the sounds.
 */
#include "game/tables/SoundTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_sound> tables;
