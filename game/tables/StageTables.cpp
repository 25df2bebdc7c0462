/*
 * Works out what a clear pays and finds the daily reward for a cleared stage.
 */
#include "game/tables/StageTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_monster, tc_map_info, tc_stage_bg, tc_stage, tc_stage_failed, tc_stage_daily_rank_reward,
                          tc_promotion>
    tables;

std::vector<RewardInfo> tc_stage::Rewards() const {
    using enum eSubTypeResource;
    // The number of waves, not of monsters: WAVE {5, 5, 8} triples gold, experience and stones,
    // while diamonds are paid once.
    BigInteger waves = WAVE.size();
    return RewardList(std::vector(4, int(eRewardMainType::resource)),
                      {int(gold), int(user_exp), int(equipment_stone), int(diamond)},
                      {REWARD_GOLD * waves, REWARD_EXP * waves, REWARD_STONE * waves, REWARD_DIA});
}

Shared<const tc_stage_daily_rank_reward> tc_stage_daily_rank_reward::For(int clearedStage) {
    for (auto& row : TableMgr::GetAllList<tc_stage_daily_rank_reward>()) {
        // Both bounds are included, and the first match in table order wins.
        if (row->STAGE_TID_MIN <= clearedStage && clearedStage <= row->STAGE_TID_MAX) return row;
    }
    return nullptr;
}
