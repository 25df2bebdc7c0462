// The monsters that are on the field, and the pools that they come from. A kind of monster stays loaded as long as
// consecutive runs use it; then its pool is destroyed and its bundle closed.
#pragma once

#include <map>
#include <vector>

#include "engine/math/Math.h"
#include "game/battle/units/Lent.h"

class Monster;
struct MonsterInitParam;

class MonsterField {
public:
    // Preloads a kind of monster, so that spawning it reads no file. Throws if it has no row or no template.
    void AddMonster(int tid);
    Monster& Spawn(const MonsterInitParam& param);

    // Removes all monsters from the field. Their pools stay until ReleaseUnused.
    void ClearAllMob();
    // Unloads the kinds that haven't been requested since the field was cleared.
    void ReleaseUnused();

    // All monsters in spawn order, including the dying ones.
    std::vector<Monster*> GetAllMonsters() const;
    // Whether any monster that can be fought is still alive.
    bool AnyStands() const;

    // The nearest living, targetable monster, measured to the nearest point of its body. The first wins a tie. Null if
    // there is none.
    Monster* GetNearstMob(Vec2 from) const;
    Monster* GetFarthestMob(Vec2 from) const;
    Monster* GetRandomMob() const;

private:
    std::vector<Lent<Monster>> mLstMob;
    // The loaded kinds, by the PATH of their rows, and whether the current run has requested each.
    std::map<std::string, bool> mKinds;
};
