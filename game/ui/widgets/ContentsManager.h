// Whether the player has unlocked a content, and how to open its screen. Every shortcut of the game goes through here.
//
// A screen with tabs has the action `Shortcut(int)`, which is called after it was shown.
#pragma once

#include <string>

#include "game/util/Enums.h"

namespace ContentsManager {

bool CheckContentsOpen(eLimitContentsType contents);
// The unlock condition, in the player's language; empty for a content that is never locked.
std::string ShowContentsLockMsg(eLimitContentsType contents);
// Tells the player that a content is still locked, and what unlocks it.
void TellOfLock(eLimitContentsType contents);

// Closes all screens and opens that of the content, at the tab `shortCut` unless it is -1. For a locked content it
// shows the unlock condition instead.
void MoveContents(eLimitContentsType contents, int shortCut = -1);
// Whether the content has a screen that MoveContents can open.
bool CanMoveContents(eLimitContentsType contents);
// Whether the list of an item's sources shows a button to this content.
bool HaveMoveContents(eLimitContentsType contents);

// Where a content is found: many are a tab in the screen of another content.
struct Place {
    eLimitContentsType contents{};
    int shortCut = -1;
    bool operator==(const Place&) const = default;
};
Place PlaceOf(eLimitContentsType contents, int shortCut = -1);

}  // namespace ContentsManager
