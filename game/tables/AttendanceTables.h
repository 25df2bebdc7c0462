// Rewards for coming back and for keeping at it: attendance boards and season passes.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/tables/RewardList.h"

struct tc_attendance {
    int ATTENDANCE_TID = 0;
    eAttendanceType ATTENDANCE_TYPE{};
    int REPEAT = 0;
    std::string NAME;
    std::string DESC;
    int SORT_ORDER = 0;
    int BANNER_IMG = 0;
    RECORD(tc_attendance, ATTENDANCE_TID, ATTENDANCE_TYPE, REPEAT, NAME, DESC, SORT_ORDER, BANNER_IMG)
    TABLE_KEY(ATTENDANCE_TID)
};

struct tc_attendance_reward {
    int ATTENDANCE_TID = 0;
    int GROUP = 0;
    int STEP = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_attendance_reward, ATTENDANCE_TID, GROUP, STEP, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(ATTENDANCE_TID, GROUP, STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

struct tc_season_pass {
    int PASS_TID = 0;
    int CATEGORY = 0;
    eSeasonPassType PASS_TYPE{};
    eSeasonPassActionType PASS_ACTION_TYPE{};
    eResetType RESET_TYPE{};
    std::string VALUE_NAME;
    std::string NAME;
    std::string DESC;
    std::string PRODUCT_ID;
    int NEED_PASS_TID = 0;
    int SORT_ORDER = 0;
    int NEED_STAGE_ID = 0;
    int WORTH = 0;
    RECORD(tc_season_pass, PASS_TID, CATEGORY, PASS_TYPE, PASS_ACTION_TYPE, RESET_TYPE, VALUE_NAME, NAME, DESC,
           PRODUCT_ID, NEED_PASS_TID, SORT_ORDER, NEED_STAGE_ID, WORTH)
    TABLE_KEY(PASS_TID)
};

struct tc_season_pass_reward {
    int PASS_TID = 0;
    int REWARD_STEP = 0;
    int NEED_POINT = 0;
    std::vector<int> FREE_REWARD_TYPE;
    std::vector<int> FREE_REWARD_SUB_TYPE;
    std::vector<BigInteger> FREE_REWARD_VALUE;
    std::vector<int> PAID_REWARD_TYPE;
    std::vector<int> PAID_REWARD_SUB_TYPE;
    std::vector<BigInteger> PAID_REWARD_VALUE;
    RECORD(tc_season_pass_reward, PASS_TID, REWARD_STEP, NEED_POINT, FREE_REWARD_TYPE, FREE_REWARD_SUB_TYPE,
           FREE_REWARD_VALUE, PAID_REWARD_TYPE, PAID_REWARD_SUB_TYPE, PAID_REWARD_VALUE)
    TABLE_KEY(PASS_TID, REWARD_STEP)

    std::vector<RewardInfo> FreeRewards() const {
        return RewardList(FREE_REWARD_TYPE, FREE_REWARD_SUB_TYPE, FREE_REWARD_VALUE);
    }
    std::vector<RewardInfo> PaidRewards() const {
        return RewardList(PAID_REWARD_TYPE, PAID_REWARD_SUB_TYPE, PAID_REWARD_VALUE);
    }
};
