#include "game/tables/AttendanceTables.h"

#include "game/core/tables/TableMgr.h"

static const DesignTables<tc_attendance, tc_attendance_reward, tc_season_pass, tc_season_pass_reward> tables;
