// What a player's growth adds up to: the sum of each stat over all sources, the numbers that the heroes fight with, and
// the power. It is a plain value that knows no scene, so the server reckons with it too:
//
//     BigInteger power = AttributeController(user, now).TotalPower();
//
// What is asked with `callByViewer` leaves out the buffs of skills, which come and go too fast to be shown.
#pragma once

#include "game/battle/stats/StatSources.h"
#include "game/battle/units/UnitStat.h"

class AttributeController {
public:
    // The player as he stands at this time of the server's clock.
    AttributeController(const UserInfo& user, int64_t now);
    AttributeController(const UserInfoClient& user, int64_t now);

    // What one source gives.
    const StatTable& Attrs(eStatSource source) const { return mSources.at(size_t(source)); }
    // A stat over all sources; and that together with the hero's own form of it.
    float GetStatTypeSum(eUserStatType type, bool callByViewer) const;
    float GetStatTypeSum(ePlayerType hero, eUserStatType type, bool callByViewer) const;

    // What a hero fights with. His current hit points and his power are left at 0.
    UnitStat StatOf(ePlayerType hero, bool callByViewer) const;
    // The one figure for how strong a hero is, and the sum of the four. Buffs of skills never count in it.
    BigInteger PowerOf(ePlayerType hero) const;
    BigInteger TotalPower() const;

    static constexpr std::array heroes{ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora,
                                       ePlayerType::quillo};

protected:
    // Reads a source anew and tells whether it has changed. One whose preset is missing stays as it was.
    bool Reread(eStatSource source, const UserInfoClient& user, int64_t now);

private:
    void ReadAll(const auto& user, int64_t now);
    void AddUp();

    std::array<StatTable, size_t(eStatSource::Count)> mSources;
    StatTable mSums, mSumsWithoutBuffs;
};
