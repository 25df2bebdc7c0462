// What a player's growth adds up to: the sum of each stat over all sources, the numbers that the heroes fight with, and
// the power. It is a plain value that knows no scene, so the server reckons with it too:
//
//     BigInteger power = AttributeController(user, now).TotalPower();
//
// With `callByViewer` the results leave out the buffs of skills, which come and go too fast to be shown.
#pragma once

#include "game/battle/stats/StatSources.h"
#include "game/battle/stats/UnitStat.h"

class AttributeController {
public:
    // Computes the stats of `user` at server time `now`.
    AttributeController(const UserInfo& user, int64_t now);
    AttributeController(const UserInfoClient& user, int64_t now);

    // The stats that one source adds.
    const StatTable& Attrs(eStatSource source) const { return mSources.at(size_t(source)); }
    // The sum of a stat over all sources. The second overload adds the hero's own variant of the stat.
    float GetStatTypeSum(eUserStatType type, bool callByViewer) const;
    float GetStatTypeSum(ePlayerType hero, eUserStatType type, bool callByViewer) const;

    // A hero's combat stats. His current hit points and his power are left at 0.
    UnitStat StatOf(ePlayerType hero, bool callByViewer) const;
    // The power rating of one hero, and the sum for all four. Buffs of skills never count in it.
    BigInteger PowerOf(ePlayerType hero) const;
    BigInteger TotalPower() const;

    static constexpr std::array heroes{ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora,
                                       ePlayerType::quillo};

protected:
    // Recomputes one source and returns whether it changed. A source whose preset is missing stays as it was.
    bool Reread(eStatSource source, const UserInfoClient& user, int64_t now, const Lineup* lineup);

private:
    void ReadAll(const auto& user, int64_t now);
    void AddUp();

    std::array<StatTable, size_t(eStatSource::Count)> mSources;
    StatTable mSums, mSumsWithoutBuffs;
};
