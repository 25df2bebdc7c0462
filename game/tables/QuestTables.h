// Quests, and the progress that opens each part of the game.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/core/tables/TableKey.h"
#include "game/core/util/Enums.h"
#include "game/tables/RewardList.h"

struct tc_quest {
    int GROUP_ID = 0;
    int STEP = 0;
    int GUIDE = 0;
    eQuestCategory QUEST_CATEGORY{};
    eQuestActionType ACTION_TYPE{};
    int64_t TARGET = 0;
    int64_t GOAL = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> VALUES;
    QuestRepeatType REPEAT;
    std::string DESC;
    RECORD(tc_quest, GROUP_ID, STEP, GUIDE, QUEST_CATEGORY, ACTION_TYPE, TARGET, GOAL, REWARD_TYPE, REWARD_SUB_TYPE,
           VALUES, REPEAT, DESC)
    TABLE_KEY(GROUP_ID, STEP)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, VALUES); }
};

struct tc_unlock {
    eLimitContentsType CONTENTS_TYPE{};
    std::string NAME;
    eContentsUnlockType UNLOCK_TYPE{};
    int UNLOCK_VALUE = 0;
    RECORD(tc_unlock, CONTENTS_TYPE, NAME, UNLOCK_TYPE, UNLOCK_VALUE)
    TABLE_KEY(CONTENTS_TYPE)
};
