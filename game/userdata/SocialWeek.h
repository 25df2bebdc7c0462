// What a new week does to a player's records of the arena and the clan. The daily refresh doesn't carry them, so the server
// and a client that stays on over midnight both follow this one rule.
#pragma once

#include "game/records/Ranks.h"
#include "game/tables/ClanTables.h"

// Leaves the number of the arena's week alone: each server counts weeks in its own way.
void RenewSocialWeek(auto& user, DateTime today) {
    auto& arena = user.pvpInfo;
    arena.win = arena.lose = 0;
    arena.reward_rank = false;
    user.userClanRaidInfo = UserClanRaidInfo{.week = tc_clan_raid_boss::WeekAt(today)};
    user.userStageInfo.weekly_clan_exp_reward_flag = false;
}
