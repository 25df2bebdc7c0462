// How the server counts for quests. Actions are counted when calls report them (Caller::Count). What a player has
// reached (a stage, a level, a tier, something worn) is measured from the player's state at the end of every call
// instead, so that a goal reached before its step began still counts. The main quest also counts levels and draws that
// the player already had when a step began, less what earlier steps have asked for.
#pragma once

#include "game/tables/QuestTables.h"
#include "server/Caller.h"

namespace Quests {

void Count(Caller& caller, const Counted& deed);
void Measure(Caller& caller);

// Takes over what the client counted by itself: monsters and seconds of play.
void TakeClientCounts(Caller& caller, const ClientSideUpdateInfo& counts);

// Starts all quests of the category over.
void Reset(Caller& caller, eQuestCategory category);

// Grants the reward of the current step and goes on to the next; refuses the call unless the step is done.
void Claim(Caller& caller, const Shared<QuestInfo>& quest);
// Whether the quests of the category can be claimed today.
bool IsOpen(const Caller& caller, eQuestCategory category);

// The step at which the player's main quest stands.
int MainStep(const UserInfo& user);

}  // namespace Quests

// The reward of a step is about to be granted; a hook may still refuse the call.
struct QuestClaimed {
    const tc_quest& row;
};
