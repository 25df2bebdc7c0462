/*
 * Holds the rules for artifact lines, spare stickers and puzzle pieces. A piece looks up its costs
 * by its tier in the enchant and break limit tables.
 */
#include "game/tables/CollectionTables.h"

#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"

static const DesignTables<tc_artifact, tc_artifact_option_value, tc_limit_count, tc_sticker, tc_sticker_collect,
                          tc_sticker_collect_category, tc_puzzle, tc_puzzle_stat, tc_puzzle_piece,
                          tc_puzzle_piece_enchant, tc_puzzle_piece_breaklimit>
    tables;

float tc_artifact_option_value::Value(int step) const {
    // From 10 to 20 in 5 steps, step 2 gives 14. The max avoids dividing by zero.
    return MIN_VALUE + (MAX_VALUE - MIN_VALUE) * float(step) / float(std::max(DIVIDE_COUNT, 1));
}

bool tc_sticker::IsSpare(std::span<const Shared<StickerCollectInfo>> collections) const {
    return std::ranges::all_of(TableMgr::GetAllList<tc_sticker_collect>(), [&](auto& row) {
        auto sticksIn = [&](auto& held) { return held->tid == row->TID && std::ranges::count(held->stickers, TID); };
        // A collection that lists the sticker but has no record with the player still counts as a
        // free place; a sticker that no collection lists is spare.
        return !std::ranges::count(row->STICKER, TID) || Exists(collections, sticksIn);
    });
}

LevelPrice tc_puzzle_piece::Price(int breaklimit) const {
    auto row = TableMgr::Get<tc_puzzle_piece_enchant>(TIER);
    if (!row) return {};
    return {
        eSubTypeResource::puzzle_piece_stone,
        {{MAX_ENCHANT * (breaklimit + 1), row->NEED_BASE_COST + row->NEED_INCREMENT_COST, row->NEED_INCREMENT_COST}}};
}

std::optional<int64_t> tc_puzzle_piece::BreakLimitCopies(int breaklimit) const {
    auto row = TableMgr::Get<tc_puzzle_piece_breaklimit>(TIER, breaklimit);
    // The last row has no successor, so its NEED_COST is never returned.
    bool hasNext = TableMgr::Get<tc_puzzle_piece_breaklimit>(TIER, breaklimit + 1) != nullptr;
    return row && hasNext ? std::optional(row->NEED_COST) : std::nullopt;
}

BigInteger tc_puzzle_piece::DecompositionValue(int64_t copies) const {
    return BigInteger(copies) * tc_const::Value("decomposition_puzzle_piece", TIER);
}
