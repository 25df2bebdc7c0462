// Begins a fight whose entry the server has already charged. It doesn't depend on the screen that asked, and it waits
// for the battlefield to be free, so the entry isn't lost if the player has gone elsewhere before the reply came.
//
//     call.Then([call] { StartPaidFight(eContentType::ClanRaidBigBossStage, call->week); });
#pragma once

#include "game/core/util/Enums.h"

void StartPaidFight(eContentType type, int tid);
