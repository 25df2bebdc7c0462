// Music, effects and voices.
#pragma once

#include "game/tables/TableKey.h"

struct tc_sound {
    int SOUND_TID = 0;
    std::string FILE_PATH;  // below the folder of the sounds, or the whole path of one that ships with the program
    bool IS_BUILTIN = false;
    RECORD(tc_sound, SOUND_TID, FILE_PATH, IS_BUILTIN)
    TABLE_KEY(SOUND_TID)
};
