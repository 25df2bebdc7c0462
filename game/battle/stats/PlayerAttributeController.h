// The stats of one player's four heroes, kept up to date with that player's records. The units hold these very stats, so
// what is bought, worn or cast counts with the next blow.
//
// For the signed-in player it also keeps `total_power`, and announces a change to the player and the server once, at
// the end of the frame. For other players, such as the arena's opponent, it announces nothing.
#pragma once

#include "engine/observe/Observable.h"
#include "engine/time/Scope.h"
#include "game/battle/stats/AttributeController.h"

class PlayerAttributeController : public AttributeController {
public:
    explicit PlayerAttributeController(Shared<UserInfoClient> user);

    // Each hero's stats, including the buffs of skills. They are updated in place, except the current hit points, which
    // the units manage.
    std::map<ePlayerType, Shared<UnitStat>> unitStats;

    // From now on these are the stats of a fight with this lineup. The player's power still counts what is active.
    void FightWith(Lineup lineup);

    // Raised when the heroes' pierce or defence has changed, which a stage compares with what it requires.
    static inline Event<void()> PierceOrDefenceChanged;

private:
    using Sources = std::vector<eStatSource>;

    void FollowUser();
    template <class T>
    void Follow(ObservableList<T>& records, Sources sources);
    template <class T>
    void Follow(const Observable<T>& value, Sources sources);
    void FollowPresets(auto& presets, eStatSource source);
    void Refresh(const Sources& sources);
    bool Reread(eStatSource source);

    void RefreshAttrs();
    void RefreshAttrsPower();
    Task<> ReportPower(BigInteger before);
    bool IsSignedIn() const;

    Shared<UserInfoClient> mUser;
    std::optional<Lineup> mLineup;
    bool mReportIsDue = false;
    Scope mScope{[] { return std::string("the heroes' stats"); }};
};
