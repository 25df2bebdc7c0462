// The twenty-three ways in which a player's growth raises stats. All have one shape: from the player's records and their
// rows comes a table of what the source adds to each stat. They read the server's player and the client's alike.
#pragma once

#include <map>
#include <optional>

#include "game/records/Heroes.h"
#include "game/util/UserStatType.h"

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

// The variant of a common stat that applies only to this hero.
eUserStatType HeroStat(ePlayerType hero, eUserStatType common);

// A stat that isn't in it is 0.
using StatTable = std::map<eUserStatType, float>;

// What a team has begun its fight with, and keeps whatever the player makes active meanwhile.
struct Lineup {
    PlayerEquipInfo party;
    // The presets of a content mode, one of a kind. For a kind that is missing, the active preset counts.
    Records<PresetInfo> presets;
};

// The stats that a source gives this player at server time `now`: in a fight with this lineup, or else with what is
// active. Records without a table row add nothing. Returns no value if the source depends on a preset that the player
// doesn't have.
std::optional<StatTable> ReadStatSource(eStatSource source, const UserInfo& user, int64_t now);
std::optional<StatTable> ReadStatSource(eStatSource source, const UserInfoClient& user, int64_t now,
                                        const Lineup* lineup = nullptr);
