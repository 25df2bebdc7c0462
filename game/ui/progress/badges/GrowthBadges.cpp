// The badges of the growth screen.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

namespace {

using namespace badges;
using ResourceInfoExtension::GetAmount;

// Returns 0 if the player has no such record yet.
template <class Record>
int LevelOf(const Facts& f, int Record::*level, const auto&... key) {
    // The key picks the record and `level` names the field to read, so one template serves heroes,
    // stats and steps alike.
    auto held = FindHeld<Record>(f.user, key...);
    return held ? (*held).*level : 0;
}

// Whether the player can pay for a number of levels, or for those that are left up to the top.
bool CanBuy(const LevelPrice& price, int level, int batch = 1) {
    // At the top level the badge stays off whatever the player owns: level 100 with a Top() of 100
    // fails the first test, and no price is asked for.
    return level < price.Top() && GetAmount(price.Resource()) >= price.Cost(level, batch);
}

bool Training(const Facts& f) {
    // The batch follows the count type stored with the player. If it is 10, the price is asked for
    // 10 levels, so having enough for one may not light the badge.
    int batch = tc_stat_enchant::Batch(f.user.player_enchant_count_type);
    return std::ranges::any_of(heroes, [&](auto hero) {
        return CanBuy(tc_stat_enchant::Price(hero), LevelOf(f, &PlayerEnchantInfo::lv, hero), batch);
    });
}

bool AccountLevel(const Facts& f) {
    return UserInfoExtension::CanLevelUp(f.user);
}

bool StatPoints(const Facts& f) {
    int batch = tc_stat_levelup::Batch(f.user.user_stat_count_type);
    return Exists(TableMgr::GetAllList<tc_stat_levelup>(), [&](auto& row) {
        // An UNLOCK_TID of 0 means no prerequisite. Otherwise another stat must have reached
        // UNLOCK_LV; without a record it counts as level 0.
        bool isOpen = row->UNLOCK_TID == 0 || LevelOf(f, &UserStatInfo::lv, row->UNLOCK_TID) >= row->UNLOCK_LV;
        return isOpen && CanBuy(row->Price(), LevelOf(f, &UserStatInfo::lv, row->TID), batch);
    });
}

bool TitleNeverRolled(const Facts& f) {
    auto preset = FindHeld<TitlePreset>(f.user, int(f.user.userTitleInfo.activePresetID));
    // Three things must hold: the player has a title, the active preset exists, and it has no
    // stats yet.
    return !f.user.userTitleInfo.titleInfos.empty() && preset && preset->statInfos.empty();
}

// Whether a hero's fitness can be raised or, if all are at the maximum, the account can advance.
bool Fitness(const Facts& f) {
    auto& fitness = f.user.userBreakLimitInfo.Value();
    if (!fitness) return false;
    bool allAtTop = true;
    for (auto hero : heroes) {
        auto row = TableMgr::Get<tc_user_break_limit>(fitness->user_break_limit, hero);
        // A hero without a row at the current stage is passed over and doesn't stand in the way of
        // the advance below.
        if (!row) continue;
        auto held = Find(fitness->player_infos, [&](auto& info) { return info->type == hero; });
        int level = held ? held->lv : 0;
        if (CanBuy(row->Price(), level)) return true;
        // One hero below the maximum clears this for good: with a maximum of 5 and levels 5, 5, 4,
        // 5 it ends false, and the next stage isn't considered.
        allAtTop &= level >= row->MAX_LV;
    }
    // The price of the advance is filed under ePlayerType::none, one stage up. After the last
    // stage that row is missing and the badge stays off.
    auto next = TableMgr::Get<tc_user_break_limit>(fitness->user_break_limit + 1, ePlayerType::none);
    return allAtTop && next && GetAmount(next->COST_TYPE) >= next->INIT_COST;
}

bool Promotion(const Facts& f) {
    auto next = TableMgr::Get<tc_promotion>(f.user.user_tier + 1);
    // At the highest tier there is no next row, so the result is false.
    return next && f.user.userStageInfo.clear_stage_id >= next->UNLOCK;
}

bool SpacePolice(const Facts& f) {
    BigInteger points = GetAmount(eSubTypeResource::space_police_point);
    return Exists(TableMgr::GetAllList<tc_space_police_stat>(), [&](auto& row) {
        if (!UserInfoExtension::IsOpenSpacePoliceStat(row->STEP)) return false;
        bool canRise = false;
        // `index` is the stat's position in STAT_MAX_LEVEL and, with STEP, the key of its record.
        // `|=` always evaluates its right side, so `index` moves on for every stat. With tops 10
        // and 10 and levels 10 and 9, the second stat sets canRise.
        for (int index = 0; int top : row->STAT_MAX_LEVEL)
            canRise |= LevelOf(f, &SpacePoliceStatInfo::level, row->STEP, index++) < top;
        // The price depends on the level of the step, not on that of the stat that would rise.
        return canRise && Covers(points, row->Cost(LevelOf(f, &SpacePoliceStepInfo::level, row->STEP)));
    });
}

bool LimitStats(const Facts& f) {
    return std::ranges::any_of(heroes, [&](auto hero) {
        int total = 0;
        // The price goes by the sum of a hero's levels: lines of 3 and 4 for the same hero ask for
        // Cost(7).
        for (auto& line : f.user.limitStatInfos) total += line->type == hero ? line->level : 0;
        return Covers(GetAmount(tc_limit_stat_levelup::Resource(hero)), tc_limit_stat_levelup::Cost(total));
    });
}

const Rules rules{
    {growth_playerlevelup, Training},
    {growth_userlevelup, AccountLevel, Unlock::level_growth},
    {growth_userlevelup, StatPoints, Unlock::level_growth},
    {growth_title, TitleNeverRolled, Unlock::title},
    {growth_fitness, Fitness, Unlock::fitness},
    {growth_promotion, Promotion, Unlock::promotion},
    {growth_space_police, SpacePolice, Unlock::spacepolice},
    {growth_limit, LimitStats, Unlock::limit_dungeon},
};

}  // namespace
