// The stats of one player's four heroes. Their units hold these very records.
#pragma once

#include "game/battle/units/UnitStat.h"

struct UserInfoClient;

class PlayerAttributeController {
public:
    explicit PlayerAttributeController(const Shared<UserInfoClient>& user);

    std::map<ePlayerType, Shared<UnitStat>> unitStats;
};
