/*
 * Brings the level rows of the content modes into one common form. ModeLevel::Find chooses the row
 * type by mode, and LevelOf takes the requirements and rewards from the row. ReachedBy goes the
 * other way for the two damage races, from a score to a level. Nothing is kept between calls: rows
 * are looked up through TableMgr each time.
 */
#include "game/tables/ModeTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_raziz_bank_stage, tc_jj_medicine_stage, tc_space_police_stage, tc_zirev_bigboss_stage,
                          tc_zazoda_express_stage, tc_season_rank_bigboss_stage, tc_clan_raid_bigboss_stage,
                          tc_clan_dungeon_stage, tc_game_center_stage, tc_puzzle_stage, tc_limit_stage,
                          tc_roguelike_stage>
    tables;

template <class Row, class... Key>
static std::optional<ModeLevel> LevelOf(Key... key) {
    auto row = TableMgr::Get<Row>(key...);
    if (!row) return std::nullopt;
    // The last key is the level, also for rows with a TYPE before it. It serves as the score
    // unless the row has a VALUE column.
    ModeLevel level{row->NEED_PIERCE, row->NEED_DEFENCE, row->Rewards(), std::array{key...}.back()};
    if constexpr (requires { row->VALUE; }) level.score = row->VALUE;
    return level;
}

std::optional<ModeLevel> ModeLevel::Find(eContentType type, int level) {
    using enum eContentType;
    if (type == RazizBankStage) return LevelOf<tc_raziz_bank_stage>(level);
    if (type == JJMedicineStage) return LevelOf<tc_jj_medicine_stage>(level);
    if (type == ZazodaExpressStage) return LevelOf<tc_zazoda_express_stage>(level);
    if (type == ZirevBigBossStage) return LevelOf<tc_zirev_bigboss_stage>(level);
    if (type == SpacePoliceStage) return LevelOf<tc_space_police_stage>(level);
    if (type == PuzzleStage) return LevelOf<tc_puzzle_stage>(level);
    if (type == GameCenterStage) return LevelOf<tc_game_center_stage>(level);
    if (type < LimitDungeonZoffle || type > LimitDungeonQuillo) return std::nullopt;
    // The distance from the first of these dungeons is the row's TYPE, so their order in the enum
    // has to match the table's numbers.
    return LevelOf<tc_limit_stage>(int(type) - int(LimitDungeonZoffle), level);
}

template <class Row>
static int Climb(const BigInteger& score) {
    int level = 0;
    for (auto& row : TableMgr::GetAllList<Row>()) {
        // The last row that the score meets wins, so rows have to come by rising VALUE: with 100,
        // 200 and 300, a score of 250 gives the level of the second.
        if (row->VALUE <= score) level = row->LEVEL;
    }
    return level;
}

std::optional<int> ModeLevel::ReachedBy(eContentType type, const BigInteger& score) {
    if (type == eContentType::ZazodaExpressStage) return Climb<tc_zazoda_express_stage>(score);
    if (type == eContentType::ZirevBigBossStage) return Climb<tc_zirev_bigboss_stage>(score);
    return std::nullopt;
}
