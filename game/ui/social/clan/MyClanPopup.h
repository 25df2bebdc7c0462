// The screen of the player's own clan. Its tabs are, from 0: lobby, dungeon, shop, quests, rankings, raid and raid shop.
#pragma once

#include "game/ui/widgets/TabbedScreen.h"

class MyClanPopup : public TabbedScreen {
    COMPONENT(MyClanPopup)

public:
    static constexpr const char* path = "01_Contents/UI/Clan/RES/Bundle/MyClanPopup";
};
