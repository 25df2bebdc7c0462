// The stats that raise rewards: gold, experience and what the content modes pay. No fight reads them; the server does.
#pragma once

#include "game/util/UserStatType.h"
#include "server/Caller.h"

// By how many per cent the player has raised this stat, subscriptions and the hot time included.
float RewardBonus(Caller& caller, eUserStatType stat);

// The amount plus `percent` per cent, rounded down.
BigInteger WithBonus(const BigInteger& amount, float percent);
