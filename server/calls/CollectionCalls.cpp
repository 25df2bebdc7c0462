// The sticker book, the steps of the space police, and the puzzles.
#include "game/records/calls/CollectionCalls.h"

#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StatTables.h"
#include "server/Calls.h"
#include "server/Growth.h"

// ---- Stickers ----

static bool Has(const std::vector<int>& stickers, int tid) {
    return std::ranges::count(stickers, tid) > 0;
}

static EnableStickerCollectRes EnableStickerCollect(Caller& caller, const EnableStickerCollectReq& request) {
    // The sticker must belong to the requested collection, which is checked before a collection
    // record may be created.
    Require(Has(Row<tc_sticker_collect>(request.collect_tid).STICKER, request.sticker_tid), eResult::invalid_request);
    auto collection = HeldOrNew<StickerCollectInfo>(caller.user, request.collect_tid);
    Require(!Has(collection->stickers, request.sticker_tid), eResult::already_enable_sticker);
    auto sticker = Require(FindHeld<StickerInfo>(caller.user, request.sticker_tid), eResult::not_have_sticker);
    // The old count is compared and then lowered, so the last copy can be used: 1 passes and
    // leaves 0. The record itself stays with the user.
    Require(sticker->count-- > 0, eResult::not_enough_sticker);
    collection->stickers.push_back(sticker->tid);
    return {.stickerInfos = {sticker}, .stickerCollectInfo = collection};
}

static DecompositionStickerRes DecompositionSticker(Caller& caller, const DecompositionStickerReq&) {
    DecompositionStickerRes reply;
    for (auto& sticker : caller.user.stickerInfos) {
        auto& row = Row<tc_sticker>(sticker->tid);
        if (sticker->count == 0 || !row.IsSpare(caller.user.stickerCollectInfos)) continue;
        // The exchange empties the stack and keeps its size for the price. With 5 copies of a tier
        // worth 10 points, the count becomes 0 and 50 points are granted. The size is held as a
        // BigInteger so that the product can't overflow.
        BigInteger copies = std::exchange(sticker->count, 0);
        caller.Grant(eSubTypeResource::sticker_point, copies * tc_const::Value("decomposition_sticker", row.TIER));
        reply.stickerInfos.push_back(sticker);
    }
    // Having nothing to decompose is an error, not an empty success.
    Require(!reply.stickerInfos.empty(), eResult::not_have_sticker);
    return reply;
}

static ChangeStickerRes ChangeSticker(Caller& caller, const ChangeStickerReq&) {
    int price = tc_const::Value("need_sticker_point");
    Require(caller.Have(eSubTypeResource::sticker_point) >= price, eResult::not_have_sticker_point);
    caller.Pay(eSubTypeResource::sticker_point, price);
    caller.Grant(caller.DrawFromBox(tc_const::Value("sticker_randombox_id")));
    return {};
}

// ---- The space police ----

static SpacePoliceLevelUpRes SpacePoliceLevelUp(Caller& caller, const SpacePoliceLevelUpReq& request) {
    auto& row = Row<tc_space_police_stat>(request.step);
    Require(request.index >= 0 && request.index < std::ssize(row.STAT_MAX_LEVEL), eResult::invalid_request);
    auto before = FindHeld<SpacePoliceStepInfo>(caller.user, row.STEP - 1);
    // The first step has no predecessor. For a later one, the previous step must have been started
    // and its level must reach the NEED_LEVEL in the previous step's own row, not in the row being
    // bought.
    Require(row.STEP <= 1 || (before && before->level >= Row<tc_space_police_stat>(before->step).NEED_LEVEL),
            eResult::need_prev_step_level_up);

    auto step = HeldOrNew<SpacePoliceStepInfo>(caller.user, row.STEP);
    auto stat = HeldOrNew<SpacePoliceStatInfo>(caller.user, row.STEP, request.index);
    // The price follows the level of the whole step, not that of the chosen stat. After 3 levels
    // in one stat and 2 in another, the next level of either costs Cost(5). An empty cost means
    // that the step can't rise further.
    auto cost = row.Cost(step->level);
    Require(cost && stat->level < row.STAT_MAX_LEVEL[size_t(request.index)], eResult::max_space_police_stat_level);
    caller.Pay(eSubTypeResource::space_police_point, *cost);
    // Both levels rise together, so the step's level stays the sum of its stats' levels.
    // SpacePoliceReset relies on this number to work out the refund.
    ++step->level;
    ++stat->level;
    return {.spacePoliceInfo = std::make_shared<SpacePoliceInfo>(caller.user.spacePoliceInfo)};
}

// Resets all stats and returns the points spent on them.
static SpacePoliceResetRes SpacePoliceReset(Caller& caller, const SpacePoliceResetReq&) {
    // The user's record is replaced by an empty one, and the old steps are kept here for the
    // refund.
    auto steps = std::exchange(caller.user.spacePoliceInfo, {}).stepInfos;
    // This comes before the payment, so a player with nothing to reset isn't charged diamonds.
    Require(!steps.empty(), eResult::cant_reset_space_police_stat_level);
    caller.Pay(eSubTypeResource::diamond, tc_const::Value("space_police_reset"));
    BigInteger points;
    for (auto& step : steps) {
        auto& row = Row<tc_space_police_stat>(step->step);
        // Repeats the prices that SpacePoliceLevelUp took. A step at level 3 returns Cost(0) +
        // Cost(1) + Cost(2); Cost(3) was never paid. The prices are read from the table as it is
        // now, and a level without a price adds nothing.
        for (int level = 0; level < step->level; ++level) points += row.Cost(level).value_or(0);
    }
    caller.Grant(eSubTypeResource::space_police_point, points);
    return {.spacePoliceInfo = std::make_shared<SpacePoliceInfo>()};
}

// ---- Puzzles ----

static Shared<PuzzlePieceInfo> Piece(const Caller& caller, int tid) {
    return Require(FindHeld<PuzzlePieceInfo>(caller.user, tid), eResult::not_have_puzzle_piece);
}

// The lowest tier among the pieces on a board; 0 if a slot is empty.
static int TierOfBoard(const EquipPuzzlePiecePresetInfo& preset, int puzzle_tid) {
    std::vector<int> tiers;
    for (auto& placed : preset.equipPuzzlePieceInfos) {
        if (placed->puzzle_tid == puzzle_tid) tiers.push_back(Row<tc_puzzle_piece>(placed->piecce_tid).TIER);
    }
    // With four icons, placed tiers of 3, 2, 5 and 3 give 2, while three placed pieces give 0
    // whatever their tiers.
    return tiers.size() < Row<tc_puzzle>(puzzle_tid).ICONS.size() ? 0 : std::ranges::min(tiers);
}

// A board is recorded once it has been filled, and keeps the best tier that it ever had, in whichever preset. Its level
// is the sum of the levels of all its pieces.
static Shared<PuzzleInfo> UpdateBoard(UserInfo& user, int puzzle_tid) {
    int tier = TierOfBoard(*ActivePreset(user, user.userPuzzlePieceEquipInfo), puzzle_tid);
    // A full board may create the record; an incomplete one only updates a record that exists. A
    // board that was never full therefore yields null, and the reply then carries no puzzle.
    auto board = tier > 0 ? HeldOrNew<PuzzleInfo>(user, puzzle_tid) : FindHeld<PuzzleInfo>(user, puzzle_tid);
    if (!board) return nullptr;
    board->tier = std::max(board->tier, tier);
    // The level is summed afresh on each call, over the pieces the user owns, whether placed or
    // not. Pieces enchanted to 4, 0 and 7 give 11.
    board->lv = 0;
    for (auto& piece : user.puzzlePieceInfos) {
        if (Row<tc_puzzle_piece>(piece->tid).PUZZLE_TID == puzzle_tid) board->lv += piece->enchant;
    }
    return board;
}

static EquipPuzzlePieceRes EquipPuzzlePiece(Caller& caller, const EquipPuzzlePieceReq& request) {
    // Looking the piece up among the user's own comes first, so a piece that isn't held can't be
    // placed.
    auto& row = Row<tc_puzzle_piece>(Piece(caller, request.piece_tid)->tid);
    Require(row.PUZZLE_TID == request.puzzle_tid && row.SLOT == request.slot, eResult::invalid_request);
    auto preset = ActivePreset(caller.user, caller.user.userPuzzlePieceEquipInfo);
    auto isSlot = [&](auto& placed) { return placed->puzzle_tid == row.PUZZLE_TID && placed->slot == row.SLOT; };
    auto placed = FindOrAdd(preset->equipPuzzlePieceInfos, isSlot, {row.PUZZLE_TID, row.SLOT});
    // The slot takes the new piece and gives back the old one in a single step. An occupied slot
    // is simply overwritten, and only naming the piece already there is refused. Copies aren't
    // used up, since the preset stores just the ids.
    Require(std::exchange(placed->piecce_tid, row.TID) != row.TID, eResult::already_equip_puzzle_piece);
    // The board is evaluated after the piece is placed, as its tier depends on the new content of
    // the preset.
    return {.preset = preset, .puzzleInfo = UpdateBoard(caller.user, row.PUZZLE_TID)};
}

static EnchantPuzzlePieceRes EnchantPuzzlePiece(Caller& caller, const EnchantPuzzlePieceReq& request) {
    auto piece = Piece(caller, request.tid);
    auto& row = Row<tc_puzzle_piece>(piece->tid);
    auto price = row.Price(piece->breaklimit);
    int levels = BuyLevels(caller, price, piece->enchant, request.count, eResult::max_enchant_puzzle_piece);
    // The quest counts the levels reported by BuyLevels, not the number requested.
    caller.Count(eQuestActionType::퍼즐조각강화하기, levels);
    return {.puzzleInfo = UpdateBoard(caller.user, row.PUZZLE_TID), .puzzlePieceInfo = piece};
}

static BreakLimitPuzzlePieceRes BreakLimitPuzzlePiece(Caller& caller, const BreakLimitPuzzlePieceReq& request) {
    auto piece = Piece(caller, request.tid);
    auto& row = Row<tc_puzzle_piece>(piece->tid);
    // The piece must first reach the top level of its current stage.
    Require(piece->enchant >= row.Price(piece->breaklimit).Top(), eResult::not_enough_enchant_puzzle_piece);
    UseCopies(piece->count, row.BreakLimitCopies(piece->breaklimit), eResult::max_breaklimit_puzzle_piece,
              eResult::not_enough_puzzle_piece);
    // Raised last, because the level check and the number of copies above both depend on the old
    // stage. The enchant level doesn't change, so the board needs no update here.
    ++piece->breaklimit;
    caller.Count(eQuestActionType::퍼즐조각초월하기);
    return {.puzzlePieceInfos = {piece}};
}

static DecomposePuzzlePieceRes DecomposePuzzlePiece(Caller& caller, const DecomposePuzzlePieceReq& request) {
    auto piece = Piece(caller, request.tid);
    // A negative count would pass the next check and add copies in the subtraction below.
    Require(request.count > 0, eResult::invalid_request);
    Require(piece->count >= request.count, eResult::not_have_puzzle_piece_decompose);
    piece->count -= request.count;
    caller.Grant(eSubTypeResource::puzzle_piece_stone,
                 Row<tc_puzzle_piece>(piece->tid).DecompositionValue(request.count));
    caller.Count(eQuestActionType::퍼즐조각분해하기, request.count);
    return {.puzzlePieceInfo = piece};
}

static const Calls calls{EnableStickerCollect, DecompositionSticker,  ChangeSticker,
                         SpacePoliceLevelUp,   SpacePoliceReset,      EquipPuzzlePiece,
                         EnchantPuzzlePiece,   BreakLimitPuzzlePiece, DecomposePuzzlePiece};
