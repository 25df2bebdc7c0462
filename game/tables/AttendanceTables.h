// Rewards for regular play: attendance boards and season passes.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/records/Progress.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// A board on which the player takes one step a day.
struct tc_attendance {
    int ATTENDANCE_TID = 0;
    eAttendanceType ATTENDANCE_TYPE{};
    int REPEAT = 0;  // above 0, it starts over after its last day
    std::string NAME;
    std::string DESC;
    int SORT_ORDER = 0;
    int BANNER_IMG = 0;
    RECORD(tc_attendance, ATTENDANCE_TID, ATTENDANCE_TYPE, REPEAT, NAME, DESC, SORT_ORDER, BANNER_IMG)
    TABLE_KEY(ATTENDANCE_TID)

    // The reward set of the next round. The last set repeats.
    int GroupAfter(int group) const;
};

// One day of a board.
struct tc_attendance_reward {
    int ATTENDANCE_TID = 0;
    int GROUP = 0;  // the set of rewards, from 1: each round of the board takes the next
    int STEP = 0;   // from 1
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    RECORD(tc_attendance_reward, ATTENDANCE_TID, GROUP, STEP, REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE)
    TABLE_KEY(ATTENDANCE_TID, GROUP, STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
    // The day after the last one that the player claimed; null at the end of the board.
    static Shared<const tc_attendance_reward> Next(const UserAttendanceInfo& info);
    bool CanClaim(const UserAttendanceInfo& info) const {
        return info.attendance_step > 0 && STEP == info.reward_step + 1;
    }
    // The advertisement that grants a claimed day once more. Only board 0 has them.
    eAdRewardType AdType() const;
};

// A track of rewards for points, with a free side and one that has to be bought.
struct tc_season_pass {
    int PASS_TID = 0;
    int CATEGORY = 0;  // the tab that lists it, and the number of its banner
    eSeasonPassType PASS_TYPE{};
    eSeasonPassActionType PASS_ACTION_TYPE{};  // what earns its points
    eResetType RESET_TYPE{};
    std::string VALUE_NAME;  // what the points are called
    std::string NAME;
    std::string DESC;
    std::string PRODUCT_ID;  // opens the paid side
    int NEED_PASS_TID = 0;   // above 0, that pass has to be bought first
    int SORT_ORDER = 0;
    int NEED_STAGE_ID = 0;
    int WORTH = 0;  // the value in per cent shown on its label
    RECORD(tc_season_pass, PASS_TID, CATEGORY, PASS_TYPE, PASS_ACTION_TYPE, RESET_TYPE, VALUE_NAME, NAME, DESC,
           PRODUCT_ID, NEED_PASS_TID, SORT_ORDER, NEED_STAGE_ID, WORTH)
    TABLE_KEY(PASS_TID)

    // When RESET_TYPE last made it start over; the zero date if it never does.
    DateTime LastReset(DateTime now) const;
};

// One step of a pass. Either side may be empty.
struct tc_season_pass_reward {
    int PASS_TID = 0;
    int REWARD_STEP = 0;
    int NEED_POINT = 0;  // a stage's id on a pass that counts stages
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
    // Whether this side of the step is reached, open to the player and not yet taken.
    bool CanClaim(const UserSeasonPassInfo& info, const BillingInfo& billing, bool isFree) const;
};
