// The endless battle and what every fight is made of: monsters, maps, stages and the tiers of promotion.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/tables/RewardList.h"
#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// A kind of monster. Its strength comes from the stage.
struct tc_monster {
    int TID = 0;
    bool BOSS = false;
    float ATTACK_TIME = 0;
    float ATTACK_RANGE = 0;  // ordinary monsters get a random amount of up to 0.5 less
    float MOVE_SPEED = 0;
    float SCALE = 0;         // below 0.1 the template's scale is used
    int BODY_TYPE = 0;       // 1 to 10: which of an attacker's bonuses counts against it
    std::vector<int> SKILL;  // 0 stands for none
    std::string PATH;        // names its folder, its template and its pool
    RECORD(tc_monster, TID, BOSS, ATTACK_TIME, ATTACK_RANGE, MOVE_SPEED, SCALE, BODY_TYPE, SKILL, PATH)
    TABLE_KEY(TID)
};

// The shape of a battlefield.
struct tc_map_info {
    int TYPE = 0;
    float HEIGHT = 0;
    float SIZE_X = 0, SIZE_Y = 0, CENTER_X = 0, CENTER_Y = 0;
    float MIN_X = 0, MIN_Y = 0, MAX_X = 0, MAX_Y = 0;  // the area in which units move
    float CAM_X = 0, CAM_Y = 0, CAM_Z = 0;
    RECORD(tc_map_info, TYPE, HEIGHT, SIZE_X, SIZE_Y, CENTER_X, CENTER_Y, MIN_X, MIN_Y, MAX_X, MAX_Y, CAM_X, CAM_Y,
           CAM_Z)
    TABLE_KEY(TYPE)
};

// A landscape behind the fight.
struct tc_stage_bg {
    int TID = 0;
    int BOSS = 0;  // above 0 it is laid out as the lair of a big boss
    RECORD(tc_stage_bg, TID, BOSS)
    TABLE_KEY(TID)
};

// A stage of the endless battle.
struct tc_stage {
    int TID = 0;                       // without gaps: the next stage is the next number
    int CHAPTER_ID = 0, STAGE_ID = 0;  // as the player reads it: 3-7
    std::vector<int> WAVE;             // how many monsters each wave has
    std::vector<int> MOB_TID;          // spawned in rotation
    BigInteger MOB_ATK, MOB_HP;
    int BOSS_TID = 0;  // below 1 the stage ends with its last wave
    BigInteger BOSS_ATK, BOSS_HP;
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;         // what the heroes need against these monsters
    BigInteger REWARD_GOLD, REWARD_EXP, REWARD_STONE;  // for each wave
    BigInteger REWARD_DIA;                             // for the whole stage
    int REWARD_BOX = 0, BOX_PROB = 0;                  // a box, and its drop chance in per cent
    int BG_TID = 0;                                    // also the number of its music
    int FIRST_CLEAR = 0;                               // diamonds
    RECORD(tc_stage, TID, CHAPTER_ID, STAGE_ID, WAVE, MOB_TID, MOB_ATK, MOB_HP, BOSS_TID, BOSS_ATK, BOSS_HP,
           NEED_PIERCE, NEED_DEFENCE, REWARD_GOLD, REWARD_EXP, REWARD_STONE, REWARD_DIA, REWARD_BOX, BOX_PROB, BG_TID,
           FIRST_CLEAR)
    TABLE_KEY(TID)

    // What every clear pays.
    std::vector<RewardInfo> Rewards() const;
};

// A piece of advice for those who lost a stage of the chapter.
struct tc_stage_failed {
    int CHAPTER = 0;
    eStageFailedCheck TYPE{};
    float VALUE = 0;                          // the advice applies to players whose value is below this
    eLimitContentsType LIMIT_CONTENT_TYPE{};  // where its button leads, with the argument below
    int SHORTCUT = 0;
    std::string PRODUCT_ID;  // the package that would help
    std::string NAME;
    RECORD(tc_stage_failed, CHAPTER, TYPE, VALUE, LIMIT_CONTENT_TYPE, SHORTCUT, PRODUCT_ID, NAME)
    TABLE_LIST_KEY(CHAPTER)
};

// The daily diamonds for players whose highest cleared stage lies in a range.
struct tc_stage_daily_rank_reward {
    int STAGE_TID_MIN = 0;
    int STAGE_TID_MAX = 0;
    int64_t REWARD_DIA_VALUE = 0;
    RECORD(tc_stage_daily_rank_reward, STAGE_TID_MIN, STAGE_TID_MAX, REWARD_DIA_VALUE)
    TABLE_KEY(STAGE_TID_MIN, STAGE_TID_MAX)

    // Null before the first clear.
    static Shared<const tc_stage_daily_rank_reward> For(int clearedStage);
};

// A tier of the account, and the boss that must be beaten to reach it.
struct tc_promotion {
    int TIER = 0;
    std::string NAME;
    int UNLOCK = 0;  // the stage that must be cleared before the boss can be fought
    int TITLE = 0;
    std::vector<int> STAT_TYPE;  // what the tier gives while the player holds it; tiers don't add up
    std::vector<float> STAT_VALUE;
    int BOSS_TID = 0;
    BigInteger MOB_ATK, MOB_HP;  // the boss's attack and hit points
    int64_t NEED_PIERCE = 0, NEED_DEFENCE = 0;
    int BG_TID = 0;
    int ALARM = 0;  // not 0: the chat announces who reaches it
    RECORD(tc_promotion, TIER, NAME, UNLOCK, TITLE, STAT_TYPE, STAT_VALUE, BOSS_TID, MOB_ATK, MOB_HP, NEED_PIERCE,
           NEED_DEFENCE, BG_TID, ALARM)
    TABLE_KEY(TIER)
};
