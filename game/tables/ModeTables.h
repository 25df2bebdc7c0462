// The levels of the content modes. Columns that a stage of the endless battle has too mean the same (StageTables.h); the
// three reward lists run side by side.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// The bank: waves in the order of the list.
struct tc_raziz_bank_stage {
    int LEVEL = 0;
    std::vector<int> WAVE, MOB_TID;
    BigInteger MOB_ATK, MOB_HP;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    std::vector<int> REWARD_MAIN_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(tc_raziz_bank_stage, LEVEL, WAVE, MOB_TID, MOB_ATK, MOB_HP, NEED_PIERCE, NEED_DEFENCE, REWARD_MAIN_TYPE,
           REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)
    TABLE_KEY(LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A level in which monsters come one by one, by the clock.
struct StreamStage {
    int LEVEL = 0;
    std::vector<int> MOB_TID;
    int MOB_COUNT = 0;
    int BOSS_COUNT = 0;  // with 5, every fifth monster is the boss
    int BOSS_TID = 0;
    float GEN_TIME = 0;  // seconds between two monsters
    BigInteger MOB_ATK, MOB_HP, BOSS_ATK, BOSS_HP;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    std::vector<int> REWARD_MAIN_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(StreamStage, LEVEL, MOB_TID, MOB_COUNT, BOSS_COUNT, BOSS_TID, GEN_TIME, MOB_ATK, MOB_HP, BOSS_ATK, BOSS_HP,
           NEED_PIERCE, NEED_DEFENCE, REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)
    TABLE_KEY(LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The medicine works.
struct tc_jj_medicine_stage : StreamStage {
    RECORD(tc_jj_medicine_stage)
};

// The space police.
struct tc_space_police_stage : StreamStage {
    RECORD(tc_space_police_stage)
};

// A level of a race for damage against a boss.
struct BigBossStage {
    int LEVEL = 0;
    BigInteger VALUE;  // the damage at which the level is reached
    BigInteger MOB_ATK;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    RECORD(BigBossStage, LEVEL, VALUE, MOB_ATK, NEED_PIERCE, NEED_DEFENCE)
    TABLE_KEY(LEVEL)
};

// The same with a reward for each level.
struct PaidBigBossStage : BigBossStage {
    std::vector<int> REWARD_MAIN_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(PaidBigBossStage, REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The boss of the ornaments.
struct tc_zirev_bigboss_stage : PaidBigBossStage {
    RECORD(tc_zirev_bigboss_stage)
};

// The express.
struct tc_zazoda_express_stage : PaidBigBossStage {
    RECORD(tc_zazoda_express_stage)
};

// The season's boss.
struct tc_season_rank_bigboss_stage : BigBossStage {
    RECORD(tc_season_rank_bigboss_stage)
};

// The clan raid's boss.
struct tc_clan_raid_bigboss_stage : BigBossStage {
    int BG_TID = 0;
    RECORD(tc_clan_raid_bigboss_stage, BG_TID)
};

// The clan's dungeon: waves in any order, then the boss.
struct tc_clan_dungeon_stage {
    int LEVEL = 0;
    std::vector<int> WAVE, MOB_TID;
    BigInteger MOB_ATK, MOB_HP;
    int BOSS_TID = 0;
    BigInteger BOSS_ATK, BOSS_HP;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    std::vector<int> REWARD_MAIN_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(tc_clan_dungeon_stage, LEVEL, WAVE, MOB_TID, MOB_ATK, MOB_HP, BOSS_TID, BOSS_ATK, BOSS_HP, NEED_PIERCE,
           NEED_DEFENCE, REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)
    TABLE_KEY(LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A floor of the game center: waves in the order of the list.
struct tc_game_center_stage {
    int TID = 0;
    std::vector<int> WAVE;
    std::vector<int> MOB_TID;
    BigInteger MOB_ATK;
    BigInteger MOB_HP;
    int64_t NEED_PIERCE = 0;
    int64_t NEED_DEFENCE = 0;
    std::vector<int> REWARD_MAIN_TYPE;
    std::vector<int> REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(tc_game_center_stage, TID, WAVE, MOB_TID, MOB_ATK, MOB_HP, NEED_PIERCE, NEED_DEFENCE, REWARD_MAIN_TYPE,
           REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)
    TABLE_KEY(TID)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The puzzle: one run goes on from level to level, each time that MOB_COUNT monsters have fallen.
struct tc_puzzle_stage {
    int LEVEL = 0;
    std::vector<int> MOB_TID;
    int MOB_COUNT = 0;
    BigInteger MOB_ATK, MOB_HP;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    std::vector<int> REWARD_MAIN_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(tc_puzzle_stage, LEVEL, MOB_TID, MOB_COUNT, MOB_ATK, MOB_HP, NEED_PIERCE, NEED_DEFENCE, REWARD_MAIN_TYPE,
           REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)
    TABLE_KEY(LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// A hero's own dungeon: waves in the order of the list, then the boss.
struct tc_limit_stage {
    int TYPE = 0;  // whose dungeon it is: 0 to 3 for the four heroes
    int LEVEL = 0;
    std::vector<int> WAVE, MOB_TID;
    int MOB_COUNT = 0;
    BigInteger MOB_ATK, MOB_HP;
    int BOSS_TID = 0;
    BigInteger BOSS_ATK, BOSS_HP;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    std::vector<int> REWARD_MAIN_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(tc_limit_stage, TYPE, LEVEL, WAVE, MOB_TID, MOB_COUNT, MOB_ATK, MOB_HP, BOSS_TID, BOSS_ATK, BOSS_HP,
           NEED_PIERCE, NEED_DEFENCE, REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)
    TABLE_KEY(TYPE, LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The roguelike always plays level 1.
struct tc_roguelike_stage {
    int LEVEL = 0;
    std::vector<int> MOB_TID;
    int MOB_COUNT = 0;
    BigInteger MOB_ATK, MOB_HP;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    std::vector<int> REWARD_MAIN_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    int BG_TID = 0;
    RECORD(tc_roguelike_stage, LEVEL, MOB_TID, MOB_COUNT, MOB_ATK, MOB_HP, NEED_PIERCE, NEED_DEFENCE, REWARD_MAIN_TYPE,
           REWARD_SUB_TYPE, REWARD_VALUE, BG_TID)
    TABLE_KEY(LEVEL)

    std::vector<RewardInfo> Rewards() const { return RewardList(REWARD_MAIN_TYPE, REWARD_SUB_TYPE, REWARD_VALUE); }
};

// The requirements and rewards of a level, in one form for all modes of the content screen.
struct ModeLevel {
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    std::vector<RewardInfo> rewards;
    BigInteger score;  // what a run reports to reach it: the damage in a race, else the level itself

    // No value past the last level, or for modes that aren't entered from the content screen.
    static std::optional<ModeLevel> Find(eContentType type, int level);
    // The level that a score reaches in a damage race of the content screen; 0 below the first. No value for other
    // modes.
    static std::optional<int> ReachedBy(eContentType type, const BigInteger& score);
};
