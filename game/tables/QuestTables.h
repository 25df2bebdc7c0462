// Quests, and the progress that opens each part of the game.
#pragma once

#include "game/records/Quests.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"

// One step of a group of quests.
struct tc_quest {
    int GROUP_ID = 0;
    int STEP = 0;
    int GUIDE = 0;  // the path of arrows that leads there; 0 has none
    eQuestCategory QUEST_CATEGORY{};
    eQuestActionType ACTION_TYPE{};
    int64_t TARGET = 0;  // the hero, stage, level or kind that the action names; 0 is any
    int64_t GOAL = 0;
    std::vector<int> REWARD_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> VALUES;
    QuestRepeatType REPEAT{};  // one that repeats stays at its step and pays for each goal reached
    std::string DESC;          // {0} is the target, {1} the goal
    RECORD(tc_quest, GROUP_ID, STEP, GUIDE, QUEST_CATEGORY, ACTION_TYPE, TARGET, GOAL, REWARD_TYPE, REWARD_SUB_TYPE,
           VALUES, REPEAT, DESC)
    TABLE_KEY(GROUP_ID, STEP)

    // The step at which the quest stands; null when its group is finished.
    static Shared<const tc_quest> Of(const QuestInfo& quest);

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, VALUES); }
    bool IsComplete(int64_t value) const { return value >= GOAL; }
    // How often this progress pays the rewards.
    int64_t Times(int64_t value) const;
    // Whether this action counts towards the step.
    bool Counts(eQuestActionType action, int64_t target) const;
    // Whether only the client can see the action.
    static bool IsClientSide(eQuestActionType action);
    bool IsClientSide() const { return IsClientSide(ACTION_TYPE); }

    // Daily quests, repeated ones and achievements: those of the quest screen.
    bool IsInLobby() const;
    // Whether its group starts over every day.
    bool IsDaily() const;
    bool IsOfReturners() const { return QUEST_CATEGORY >= eQuestCategory::return_user_daily_open_1; }
    // The advertisement for which it pays again, if there is one.
    std::optional<eAdRewardType> AdPurpose() const;
};

// The unlock condition of a part of the game. A part without a row is always open.
struct tc_unlock {
    eLimitContentsType CONTENTS_TYPE{};
    std::string NAME;
    eContentsUnlockType UNLOCK_TYPE{};
    int UNLOCK_VALUE = 0;
    RECORD(tc_unlock, CONTENTS_TYPE, NAME, UNLOCK_TYPE, UNLOCK_VALUE)
    TABLE_KEY(CONTENTS_TYPE)

    // Whether it is open to this player, on the server or on the client.
    static bool IsOpen(eLimitContentsType contents, const struct UserInfoCommon& user);
};
