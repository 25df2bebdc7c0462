/*
 * Turns the tc_map_info row of a map type into a MapInfo, gathering the separate coordinate
 * columns into vectors; NeededRow fetches the row.
 */
#include "game/battle/map/MapInfo.h"

#include "game/tables/NeededRow.h"
#include "game/tables/StageTables.h"

MapInfo MapInfo::Of(int type) {
    auto row = NeededRow<tc_map_info>(type);
    return {.type = type,
            .height = row->HEIGHT,
            .size = {row->SIZE_X, row->SIZE_Y},
            .center = {row->CENTER_X, row->CENTER_Y},
            .min = {row->MIN_X, row->MIN_Y},
            .max = {row->MAX_X, row->MAX_Y},
            .camPos = {row->CAM_X, row->CAM_Y, row->CAM_Z}};
}
