// Whether a content has opened to the player, and the way to its screen. Every shortcut of the game goes through here.
//
// A screen is offered as soon as the game has its class. One with tabs has the action `Shortcut(int)`, which is called
// after it was shown.
#pragma once

#include <string>

#include "game/core/util/Enums.h"

namespace ContentsManager {

bool CheckContentsOpen(eLimitContentsType contents);
// What would open it, in the player's language; empty for what is never locked.
std::string ShowContentsLockMsg(eLimitContentsType contents);

// Closes all screens and opens that of the content, at the tab `shortCut` unless it is -1. Of a locked one the player
// is told instead.
void MoveContents(eLimitContentsType contents, int shortCut = -1);
// Whether that leads anywhere.
bool CanMoveContents(eLimitContentsType contents);
// Whether a list of an item's sources offers the way.
bool HaveMoveContents(eLimitContentsType contents);

// Many contents are a tab in the screen of another one.
struct Place {
    eLimitContentsType contents{};
    int shortCut = -1;
    bool operator==(const Place&) const = default;
};
Place PlaceOf(eLimitContentsType contents, int shortCut = -1);

}  // namespace ContentsManager
