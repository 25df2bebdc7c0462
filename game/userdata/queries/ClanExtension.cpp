/*
 * Turns a clan's numbers into pictures, words and a level. The words stand in lists whose first
 * entry belongs to the value 1, and the level comes from a walk through the experience table.
 */
#include "game/userdata/queries/ClanExtension.h"

#include "game/tables/ClanTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/StringExtension.h"

namespace ClanExtension {

SpritePtr GetClanIconSprite(int icon) {
    return LoadIcon("clanIcon/icon_clan_", icon);
}

SpritePtr GetClanIconFrameSprite(int icon) {
    return LoadIcon("clanIconFrame/icon_clan_frame_", icon);
}

std::string GetClanGrade(eClanMemberGrade grade) {
    // The empty third word keeps the place of value 3, so that 4 still reaches the last one.
    return StringExtension::NameAt({"길드장", "부길드장", "", "길드원"}, int(grade) - 1);
}

std::string GetClanStateStr(eClanState state) {
    return StringExtension::NameAt({"자유가입", "승인가입", "가입거부"}, int(state) - 1);
}

// A row holds the total at which its level ends. If level 1 ends at 100 and level 2 at 300, then
// 99 gives 1 and 100 gives 2. From 300 on no row is greater, and the level with the highest total
// is returned, again 2. The rows must come in rising order for the first match to be right; an
// empty table gives 0.
int GetCalcClanLevel(int64_t clan_exp) {
    int level = 0;
    int64_t most = -1;
    for (auto& row : TableMgr::GetAllList<tc_clan_exp>()) {
        if (row->ACCUMULATED_EXP > clan_exp) return row->LEVEL;
        // Among rows with the same highest total, the first one keeps its level.
        if (std::exchange(most, row->ACCUMULATED_EXP) < row->ACCUMULATED_EXP) level = row->LEVEL;
    }
    return level;
}

}  // namespace ClanExtension
