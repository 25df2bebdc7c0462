// The twenty-three ways in which a player's growth raises stats. All have one shape: from the player's records and their
// rows comes a table of what the source adds to each stat. They read the server's player and the client's alike.
#pragma once

#include <map>
#include <optional>

#include "game/core/util/Enums.h"
#include "game/core/util/UserStatType.h"

struct UserInfo;
struct UserInfoClient;

// In the order in which they are added up.
enum class eStatSource {
    BaseValues,
    OwnedCards,
    SelectedCards,
    Training,
    StatLevels,
    Fitness,
    OwnedGear,
    WornGear,
    OwnedAccessories,
    WornAccessories,
    Butlers,
    Ornaments,
    Titles,
    Icons,
    AdBuffs,
    Artifacts,
    TimedBuffs,
    Promotion,
    WarCry,
    Stickers,
    SpacePolice,
    Puzzles,
    LimitStats,
    Count,
};

// The form of a stat that counts for this hero alone.
eUserStatType HeroStat(ePlayerType hero, eUserStatType common);

// A stat that isn't in it is 0.
using StatTable = std::map<eUserStatType, float>;

// What a source gives this player at this time of the server's clock. A record without a row gives nothing. There is no
// answer where the source depends on a preset and the player has none with the active id.
std::optional<StatTable> ReadStatSource(eStatSource source, const UserInfo& user, int64_t now);
std::optional<StatTable> ReadStatSource(eStatSource source, const UserInfoClient& user, int64_t now);
