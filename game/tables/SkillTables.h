// What units can do in a fight, and the effects that last a while.
#pragma once

#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// TID is the key, with one row for each: a repeated TID cuts the table off there, so that row and
// all behind it are dropped.
struct tc_skill {
    int TID = 0;
    ePlayerType PLAYER_TYPE{};
    int TIER = 0;
    std::string NAME;
    int TYPE = 0;
    float COOLTIME = 0;
    float BASE_DAMAGE = 0;
    float PLAY_TIME = 0;
    int PASSIVE = 0;
    float SKILL_RANGE = 0;
    int BUFF_TID = 0;
    int COUNT = 0;
    int SOUND = 0;
    int RANDOM_SOUND = 0;
    int IMMEDIATELY_SKILL = 0;
    std::string NAME_CLASS;
    std::string ANIMATOR_NAME;
    std::string FX_1_NAME;
    std::string FX_2_NAME;
    std::string DESC;
    int ICON = 0;
    // A new field must be named here too, or it isn't part of the record.
    RECORD(tc_skill, TID, PLAYER_TYPE, TIER, NAME, TYPE, COOLTIME, BASE_DAMAGE, PLAY_TIME, PASSIVE, SKILL_RANGE,
           BUFF_TID, COUNT, SOUND, RANDOM_SOUND, IMMEDIATELY_SKILL, NAME_CLASS, ANIMATOR_NAME, FX_1_NAME, FX_2_NAME,
           DESC, ICON)
    TABLE_KEY(TID)
};

// One buff can carry several stats, because STAT_TYPE and STAT_VALUE are lists.
struct tc_buff {
    int TID = 0;
    std::vector<int> STAT_TYPE;
    std::vector<float> STAT_VALUE;
    float TIME = 0;
    int ICON = 0;
    RECORD(tc_buff, TID, STAT_TYPE, STAT_VALUE, TIME, ICON)
    TABLE_KEY(TID)
};
