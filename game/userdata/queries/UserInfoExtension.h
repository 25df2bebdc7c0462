// What screens, badges and requests ask about a player, and how stats and heroes are named.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/userdata/client/UserInfoClient.h"
#include "game/userdata/models/Result.h"

namespace UserInfoExtension {

// ---- Levels and limits ----

// Whether the experience of the account suffices for a higher level than it has.
bool CanLevelUp(const UserInfoClient& user);
// The level that the account's experience is on the way to; the highest one when it is beyond all.
int GetCalcUserLevel(const UserInfoClient& user);
// How far its experience has come, with 100 for each level that waits to be taken; none at the highest level.
std::optional<double> GetExpPercent(const UserInfoClient& user);
// How much room there is of this kind, once so many more expansions are bought.
int GetLimitCount(const UserInfoClient& user, eLimitType type, int added_count = 0);
// Whether the signed-in player has raised the step before this one far enough.
bool IsOpenSpacePoliceStat(int step);

// ---- Quests ----

// Null and 0 for a player without a main quest.
Shared<QuestInfo> GetMainQuestInfo(const UserInfoClient& user);
int GetMainQuestStep(const UserInfoClient& user);
// What this client has counted by itself, to go along with a request.
ClientSideUpdateInfo GetClientSideUpdateInfo();
// Answered by whoever counts.
inline Event<Records<QuestInfo>()> GetCurClientsideQuestInfosEvent;

// ---- Stats ----

std::string GetStatName(eUserStatType statType);
// Null for a stat that no table knows.
SpritePtr GetStatIcon(eUserStatType statType);
bool IsPercent(eUserStatType statType);
// "%" or nothing.
std::string GetSuffix(eUserStatType statType);
// "1,234.5%"
std::string GetStatValue(eUserStatType statType, double value);
// A whole line: the stat's name, and what so much of it does.
std::string GetStatNameValue(eUserStatType statType, double value);

// ---- Heroes and profiles ----

// Empty for what is none of the four.
std::string GetPlayerName(ePlayerType type);
SpritePtr GetPlayerIconSprite(int type);
SpritePtr GetPlayerIconFrameSprite(int type);

// Tells the player of an error in a passing note.
void OpenMsgFlow(eResult result);

}  // namespace UserInfoExtension
