// How far the player is in each content mode, and what this device remembers of it, for each player apart. What was
// never set is off, or 0.
#pragma once

#include "game/util/Enums.h"

namespace ContentInfoExtension {

// Whether this is one of the four limit dungeons, one for each hero.
bool IsLimitDungeon(eContentType type);
// The highest level that the player has cleared; 0 before the first.
int GetClearedLevel(eContentType type);
// Whether the mode's table goes on after that one.
bool HasNextLevel(eContentType type);

// Whether the next level is tried without asking.
bool GetAutoTry(eContentType type);
void SetAutoTry(eContentType type, bool isOn);
// The main preset that the mode is fought with.
int GetPreset(eContentType type);
void SetPreset(eContentType type, int index);
// The hero who goes into the limit dungeon.
int GetLimitDungeonSelect();
void SetLimitDungeonSelect(int index);

// The settings keys behind GetAutoTry and GetPreset; empty for a mode that has no such choice.
std::string GetAutoTryKey(eContentType type);
std::string GetPresetKey(eContentType type);

}  // namespace ContentInfoExtension
