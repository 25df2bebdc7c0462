// What tells one content from another, apart from its fight: a row for each eContentType. Add a column here instead of
// branching on the content type elsewhere.
#pragma once

#include "game/battle/units/Team.h"
#include "game/core/assets/SoundIds.h"

class StageCtrlBase;

struct ContentMode {
    // Throws for a number that is no content.
    static const ContentMode& Of(eContentType type);
    // Creates the mode's controller. Throws if no class of that name is registered.
    Shared<StageCtrlBase> NewRun() const;

    eContentType type;
    std::string_view controller;  // a NAMED_CLASS of StageCtrlBase

    // ---- Who fights ----

    enum class Cast { Party, Butler, Nobody };
    Cast cast = Cast::Party;
    ePlayerType hero = ePlayerType::none;  // in solo modes, the only hero who takes part
    eFSMType fsmType = eFSMType::Basic;
    EntryPlaces places;

    // ---- Where ----

    int mapType = 0;
    bool tracking = true;  // the camera follows the selected hero
    static constexpr int PLAYERS_ZOOM = -1;
    int zoom = 2;
    SOUND music = SOUND::None;  // with None, the controller plays its own music

    // ---- What stands over the fight ----

    // The title that the stage header shows, or else which special header the mode uses.
    enum class Header {
        Nameless,
        Stage,             // chapter and stage
        NextLevel,         // the level after the player's best
        EnteredLevel,      // the level that it was entered with
        LevelFromOne,      // the level reached so far, from RefreshStageInfoNameUI
        LevelFromEntered,  // the same, but counted from the level that was entered
        Title,
        Arena,
        Cards
    };
    Header header = Header::NextLevel;
    std::string_view title;

    // ---- Beginning and end ----

    int banner = 0;  // the number of its start banner; 0 when there is none
    bool canExit = true;
    // The screen from which the mode is entered, and which reopens afterwards: its path, the action that selects the
    // right tab, and that action's argument.
    struct Screen {
        std::string_view path, action;
        int argument = 0;
    };
    Screen screen;
};
