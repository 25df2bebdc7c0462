// The monsters that are on the field, and the pools that they come from. A kind stays ready while one run after another
// asks for it; after that its pool goes, and its bundle closes.
#pragma once

#include <map>
#include <vector>

#include "engine/math/Math.h"
#include "game/battle/units/Lent.h"

class Monster;
struct MonsterInitParam;

class MonsterField {
public:
    // Makes a kind ready, so that nothing is read when the first of it comes. Throws when it has no row or no template.
    void AddMonster(int tid);
    Monster& Spawn(const MonsterInitParam& param);

    // Takes all off the field. The kinds wait for ReleaseUnused.
    void ClearAllMob();
    // Lets go of the kinds that nobody has asked for since the field was cleared.
    void ReleaseUnused();

    // In the order in which they came, the dying too.
    std::vector<Monster*> GetAllMonsters() const;
    // Whether any that can be fought has yet to begin dying.
    bool AnyStands() const;

    // Among those that live and may be aimed at, measured to the nearest point of their bodies; of equal ones the
    // first. Null when there is none.
    Monster* GetNearstMob(Vec2 from) const;
    Monster* GetFarthestMob(Vec2 from) const;
    Monster* GetRandomMob() const;

private:
    std::vector<Lent<Monster>> mLstMob;
    // By the PATH of their rows: whether this run has asked for them.
    std::map<std::string, bool> mKinds;
};
