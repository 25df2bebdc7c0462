// What tells one content from another, apart from its fight: a row for each eContentType. Whoever would ask which
// content this is, in order to do a thing differently, gets a column here.
#pragma once

#include "game/battle/scene/Team.h"
#include "game/core/assets/SoundIds.h"

class StageCtrlBase;

struct ContentMode {
    // Throws for a number that is no content.
    static const ContentMode& Of(eContentType type);
    // Throws when no class has the name of its controller.
    Shared<StageCtrlBase> NewRun() const;

    eContentType type;
    std::string_view controller;  // a NAMED_CLASS of StageCtrlBase

    // ---- Who fights ----

    enum class Cast { Party, Butler, Nobody };
    Cast cast = Cast::Party;
    ePlayerType hero = ePlayerType::none;  // the one of the party who goes alone
    eFSMType fsmType = eFSMType::Basic;
    EntryPlaces places;

    // ---- Where ----

    int mapType = 0;
    bool tracking = true;  // the camera follows the selected hero
    static constexpr int PLAYERS_ZOOM = -1;
    int zoom = 2;
    SOUND music = SOUND::None;  // or else the run plays its own

    // ---- What stands over the fight ----

    // The line that names it, or a header of its own.
    enum class Header {
        Nameless,
        Stage,             // chapter and stage
        NextLevel,         // the level after the player's best
        EnteredLevel,      // the level that it was entered with
        LevelFromOne,      // the level that the run has come to, as RefreshStageInfoNameUI tells
        LevelFromEntered,  // the same, but beginning with the one that it was entered with
        Title,
        Arena,
        Cards
    };
    Header header = Header::NextLevel;
    std::string_view title;

    // ---- Beginning and end ----

    int banner = 0;  // the number of its start banner; 0 when there is none
    bool canExit = true;
    // The screen from which it is entered, and which opens again afterwards: its path, the action that turns to the
    // right tab, and that one's argument.
    struct Screen {
        std::string_view path, action;
        int argument = 0;
    };
    Screen screen;
};
