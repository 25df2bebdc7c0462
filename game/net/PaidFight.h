// Begins a fight whose entry the server has already charged. It doesn't depend on the screen that asked, and it waits
// for the battlefield to be free, so the entry isn't lost if the player has gone elsewhere before the reply came.
//
//     call.Then([call] { StartPaidFight(eContentType::ClanRaidBigBossStage, call->week); });
#pragma once

#include "engine/observe/Event.h"
#include "game/core/util/Enums.h"

// Answered by the game scene: true during a change of content, and in every mode but the basic stage.
inline Event<bool()> IsBattlefieldBusy;

void StartPaidFight(eContentType type, int tid);
