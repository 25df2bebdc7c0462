/*
 * Writes season pass points as a stage name or as a number with thousand commas, depending on the
 * action type of the pass.
 */
#include "game/userdata/queries/SeasonPassExtension.h"

#include "game/core/ui/UICommonMethod.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/RankInfoExtension.h"

namespace SeasonPassExtension {

std::string GetSeasonPassPointString(int pass_tid, int64_t need_point) {
    auto pass = TableMgr::Get<tc_season_pass>(pass_tid);
    if (!pass) return "";
    // For this action type the points are a stage tid, not a quantity, and are narrowed to the int
    // that the stage lookup takes.
    if (pass->PASS_ACTION_TYPE == eSeasonPassActionType::스테이지도달)
        return RankInfoExtension::GetStageName(int(need_point));
    return UICommonMethod::GetThousandCommaText(need_point);
}

std::string GetSeasonPassPointString(const UserSeasonPassInfo& userSpInfo) {
    return GetSeasonPassPointString(userSpInfo.pass_tid, userSpInfo.pass_point);
}

}  // namespace SeasonPassExtension
