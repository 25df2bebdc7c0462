/*
 * Computes what expeditions earn and which ladder step comes next. For an expedition, the length
 * of the stay first goes through Periods, and Yield then scales the fixed rewards by that number
 * and by Bonus.
 */
#include "game/tables/ActivityTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_expedition, tc_roulette, tc_have_resource_event> tables;

int tc_expedition::Bonus(const std::vector<int>& butlers) const {
    auto goes = [&](int butler) { return std::ranges::count(butlers, butler) > 0; };
    // Counts over the bonus list, so a butler passed twice still counts once: two listed butlers
    // at a rate of 10 give 20.
    return BONUS_RATE * int(std::ranges::count_if(RUZAZ_BONUS, goes));
}

int64_t tc_expedition::Periods(int64_t seconds) const {
    // Both divisions round down: 1799 seconds are 29 minutes, hence 2 periods.
    return std::clamp<int64_t>(seconds / 60, 0, MAX_REWARD_TIME) / periodMinutes;
}

std::vector<RewardInfo> tc_expedition::Yield(int64_t periods, const std::vector<int>& butlers) const {
    auto rewards = Rewards();
    std::erase_if(rewards, [](auto& reward) { return reward.main_type == 0; });
    // Dividing last keeps the bonus: 5 × 3 periods × 120 / 100 is 18, whereas 120 / 100 alone
    // would round to 1.
    for (auto& reward : rewards) reward.SetValue(reward.GetValue() * periods * (100 + Bonus(butlers)) / 100);
    return rewards;
}

Shared<const tc_have_resource_event> tc_have_resource_event::Next(int group,
                                                                  const Records<HaveResourceEventInfo>& claimed) {
    auto info = Find(claimed, [&](auto& known) { return known->group_id == group; });
    // Without a record the ladder starts at step 0.
    int next = info ? info->rewarded_step + 1 : 0;
    return Find(TableMgr::GetList<tc_have_resource_event>(group), [&](auto& row) { return row->STEP == next; });
}
