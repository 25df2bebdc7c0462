#include "game/battle/stats/PlayerAttributeController.h"

#include "game/userdata/client/UserDataManager.h"

[[maybe_unused]] static const bool joined = (
    UserDataManager::makePlayerAttribute =
        [](const Shared<UserInfoClient>& user) { return std::make_shared<PlayerAttributeController>(user); },
    true);

// Those of a new hero, whatever the player has grown.
PlayerAttributeController::PlayerAttributeController(const Shared<UserInfoClient>&) {
    using enum ePlayerType;
    for (ePlayerType hero : {zoffle, dorvik, pelmora, quillo}) {
        unitStats[hero] = std::make_shared<UnitStat>(UnitStat{.maxHp = 300,
                                                              .attack = 20,
                                                              .attackSpeed = 100,
                                                              .moveSpeed = 100,
                                                              .pierce = 10,
                                                              .defence = 10,
                                                              .criticalProb = {5},
                                                              .criticalDamage = {50}});
    }
}
