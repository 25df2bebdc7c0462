// Begins a fight whose entry the server has already charged. It doesn't depend on the screen that asked, and it waits
// for the battlefield to be free, so the entry isn't lost if the player has gone elsewhere before the reply came.
//
//     call.Then([call] { StartPaidFight(eContentType::ClanRaidBigBossStage, call->week); });
#pragma once

#include "engine/observe/Event.h"
#include "game/net/Sent.h"
#include "game/util/Enums.h"

// `prepare` is called once the battlefield is free, and sets there what the fight needs: the scene may have been built anew
// since the entry was paid. It returns false if the fight isn't due any more.
void StartPaidFight(eContentType type, int tid, std::function<bool()> prepare = {});

// For an entry that gets no reply: once the client has caught up, `begin` runs if `isCharged` finds that the server has
// carried it out. An entry that is asked for meanwhile takes its place.
void RecoverLostEntry(const Network::SentCall& entry, std::function<bool()> isCharged, std::function<void()> begin);

// While it is unknown whether a lost entry was charged, a second one would cost the player another ticket. This tells him
// to try again later, and returns true.
bool MustWaitForLostEntry();
