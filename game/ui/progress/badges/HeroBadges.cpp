// The badges of the heroes and the butlers.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/NewMarks.h"

namespace {

using namespace badges;

// Either of two reasons lights a hero's badge: a card still marked as new, or enough copies for a
// card's next break limit.
Question NewCardOrBreakLimit(ePlayerType hero) {
    return [=](const Facts& f) {
        return Exists(f.user.playerInfos, [=](auto& card) {
            auto row = TableMgr::Get<tc_player>(card->tid);
            // The row must be tested first, as both the hero's type and the number of copies come
            // from it.
            return row && row->TYPE == hero &&
                   (NewMarks::IsNew(eRewardMainType::player, card->tid) ||
                    Covers(card->count, row->BreakLimitCopies(card->breaklimit)));
        });
    };
}

// Copies don't count here; they light ruzaz_breaklimit through ButlerBreakLimit.
bool NewButler(const Facts& f) {
    return Exists(f.user.ruzazInfos, [](auto& butler) { return NewMarks::IsNew(eRewardMainType::ruzaz, butler->tid); });
}

bool ButlerBreakLimit(const Facts& f) {
    return Exists(f.user.ruzazInfos, [](auto& butler) {
        auto row = TableMgr::Get<tc_ruzaz>(butler->tid);
        return row && Covers(butler->count, row->BreakLimitCopies(butler->breaklimit));
    });
}

// If the player owns every butler, this stays off.
bool ButlersToCombine(const Facts& f) {
    bool isAnyMissing = false;
    std::map<int, int64_t> copiesByTier;
    // Goes through the table instead of the player's list, because a butler that is missing can be
    // noticed only there.
    for (auto& row : TableMgr::GetAllList<tc_ruzaz>()) {
        auto butler = FindHeld<RuzazInfo>(f.user, row->TID);
        isAnyMissing |= !butler;
        // Locked butlers add nothing. Two unlocked ones of tier 3 with 2 and 3 copies make
        // copiesByTier[3] 5, which covers a set of 5.
        if (butler && !butler->Lock) copiesByTier[row->TIER] += butler->count;
    }
    auto set = Constant("combine_ruzaz_count");
    // If the constant is missing, `set` is empty and Covers is false for each tier. A tier without
    // copies reads as 0, since the map creates the entry on access.
    return isAnyMissing && Exists(TableMgr::GetAllList<tc_ruzaz_combine>(),
                                  [&](auto& chances) { return Covers(copiesByTier[chances->TIER], set); });
}

const Rules rules{
    {player_zoffle, NewCardOrBreakLimit(ePlayerType::zoffle)},
    {player_dorvik, NewCardOrBreakLimit(ePlayerType::dorvik)},
    {player_pelmora, NewCardOrBreakLimit(ePlayerType::pelmora)},
    {player_quillo, NewCardOrBreakLimit(ePlayerType::quillo)},
    {player_ruzaz, NewButler, Unlock::ruzaz},
    {ruzaz_combine, ButlersToCombine, Unlock::ruzaz},
    {ruzaz_breaklimit, ButlerBreakLimit, Unlock::ruzaz},
};

}  // namespace
