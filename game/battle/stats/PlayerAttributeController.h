// The stats of one player's four heroes, kept up to date with that player's records. The units hold these very stats, so
// what is bought, worn or cast counts with the next blow.
//
// For the signed-in player it also keeps `total_power`, and tells him and the server of a change: once, at the end of the
// frame, however many records a reply brought. Of anybody else, such as the arena's opponent, it tells nobody.
#pragma once

#include "engine/observe/Observable.h"
#include "engine/time/Scope.h"
#include "game/battle/stats/AttributeController.h"

class PlayerAttributeController : public AttributeController {
public:
    explicit PlayerAttributeController(Shared<UserInfoClient> user);

    // With the buffs of skills. They are rewritten in place, but for the current hit points, which are the units' own.
    std::map<ePlayerType, Shared<UnitStat>> unitStats;

private:
    using Sources = std::vector<eStatSource>;

    void FollowUser();
    template <class T>
    void Follow(ObservableList<T>& records, Sources sources);
    template <class T>
    void Follow(const Observable<T>& value, Sources sources);
    void FollowPresets(auto& presets, eStatSource source);
    void Refresh(const Sources& sources);

    void RefreshAttrs();
    void RefreshAttrsPower();
    Task<> ReportPower(BigInteger before);
    bool IsSignedIn() const;

    Shared<UserInfoClient> mUser;
    bool mReportIsDue = false;
    Scope mScope{[] { return std::string("the heroes' stats"); }};
};
