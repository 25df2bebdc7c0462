// What screens, badges and requests ask about a player, and how stats and heroes are named.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/core/app/Link.h"
#include "game/records/Result.h"
#include "game/records/UserInfoClient.h"

namespace UserInfoExtension {

// ---- Levels and limits ----

// Whether the experience of the account suffices for a higher level than it has.
bool CanLevelUp(const UserInfoClient& user);
// The level that the account's experience is on the way to; the highest one when it is beyond all.
int GetCalcUserLevel(const UserInfoClient& user);
// The experience towards the next level in per cent, plus 100 for each level that can already be taken. No value at the
// highest level.
std::optional<double> GetExpPercent(const UserInfoClient& user);
// The capacity of this kind after `added_count` more expansions.
int GetLimitCount(const UserInfoClient& user, eLimitType type, int added_count = 0);
// Whether the signed-in player has raised the step before this one far enough.
bool IsOpenSpacePoliceStat(int step);

// ---- Quests ----

// Null and 0 for a player without a main quest.
Shared<QuestInfo> GetMainQuestInfo(const UserInfoClient& user);
int GetMainQuestStep(const UserInfoClient& user);
// What this client has counted by itself, to go along with a request.
ClientSideUpdateInfo GetClientSideUpdateInfo();
// Handled by the component that counts the client-side quests.
inline Link<Records<QuestInfo>()> GetCurClientsideQuestInfosEvent{"GetCurClientsideQuestInfosEvent"};

// ---- Stats ----

std::string GetStatName(eUserStatType statType);
// Null for a stat that no table knows.
SpritePtr GetStatIcon(eUserStatType statType);
bool IsPercent(eUserStatType statType);
// The unit of a stat: "%" or an empty string.
std::string GetSuffix(eUserStatType statType);
// A stat's value as text, such as "1,234.5%".
std::string GetStatValue(eUserStatType statType, double value);
// A whole line: the stat's name, and what so much of it does.
std::string GetStatNameValue(eUserStatType statType, double value);

// ---- Heroes and profiles ----

// A hero's name; empty for anything but the four heroes.
std::string GetPlayerName(ePlayerType type);
SpritePtr GetPlayerIconSprite(int type);
SpritePtr GetPlayerIconFrameSprite(int type);

// Shows an error's text in a toast.
void OpenMsgFlow(eResult result);

}  // namespace UserInfoExtension
