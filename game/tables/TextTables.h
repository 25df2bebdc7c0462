// The texts that players read, and the words that they may not write.
#pragma once

#include "game/tables/TableKey.h"
#include "game/util/Enums.h"

// A text in every language of the game.
struct LocalizedText {
    std::string KOREAN, ENGLISH, CHINESESIMPLIFIED, CHINESETRADITIONAL;
    RECORD(LocalizedText, KOREAN, ENGLISH, CHINESESIMPLIFIED, CHINESETRADITIONAL)

    // The text in this language; null for a language that the game doesn't have.
    const std::string* Find(eLocale locale) const {
        switch (locale) {
            case eLocale::Korean:
                return &KOREAN;
            case eLocale::English:
                return &ENGLISH;
            case eLocale::ChineseSimplified:
                return &CHINESESIMPLIFIED;
            case eLocale::ChineseTraditional:
                return &CHINESETRADITIONAL;
            default:
                return nullptr;
        }
    }
};

struct tc_localization {
    std::string KEY;  // the Korean text as the code, the screens and the other tables write it
    LocalizedText LOCALIZED_TEXT;
    RECORD(tc_localization, KEY, LOCALIZED_TEXT)
    TABLE_KEY(KEY)
};

// What is shown for a result code of the server.
struct tc_error {
    int ERRNUM = 0;
    std::string MESSAGE;
    RECORD(tc_error, ERRNUM, MESSAGE)
    TABLE_KEY(ERRNUM)
};

// Words that no name and no chat line may hold, in small letters.
struct tc_bad_word {
    std::string BAD_WORD;
    RECORD(tc_bad_word, BAD_WORD)
    TABLE_KEY(BAD_WORD)
};

struct tc_bad_word_character {
    std::string BAD_WORD;
    RECORD(tc_bad_word_character, BAD_WORD)
    TABLE_KEY(BAD_WORD)
};

// A line of the story that a hero speaks.
struct tc_scenario_script {
    int MAIN_QUEST_STEP = 0;
    int INDEX = 0;
    int TYPE = 0;
    int ANI = 0;    // number of the speaker's face animation
    int SOUND = 0;  // above 0, the voice that goes with it
    std::string SCRIPT;
    RECORD(tc_scenario_script, MAIN_QUEST_STEP, INDEX, TYPE, ANI, SOUND, SCRIPT)
    TABLE_LIST_KEY(MAIN_QUEST_STEP)
};
