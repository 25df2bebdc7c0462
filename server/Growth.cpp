/*
 * These helpers do all their checks before they charge or change anything, so a refused purchase
 * takes nothing.
 */
#include "server/Growth.h"

int BuyLevels(Caller& caller, const LevelPrice& price, int& level, int count, eResult atTop) {
    Require(count > 0, eResult::invalid_request);
    int levels = Require(price.Left(level, count), atTop);
    // The price starts from the level held now, so `level` may rise only afterwards.
    caller.Pay(price.Resource(), price.Cost(level, levels));
    level += levels;
    return levels;
}

bool Succeeds(Caller& caller, int chance) {
    return caller.realm.Roll(Const::DEFAULT_TENTHOUSANTH_PROB) < chance;
}

void RequireHero(ePlayerType type) {
    Require(type >= ePlayerType::zoffle && type <= ePlayerType::quillo, eResult::invalid_request);
}
