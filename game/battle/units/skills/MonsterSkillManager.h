// Decides when a big boss casts: each skill after its whole cool time, as soon as the boss is free, whatever is in
// range.
#pragma once

#include "game/battle/units/skills/SkillManager.h"

class Monster;

class MonsterSkillManager : public SkillManager {
public:
    MonsterSkillManager(Monster& monster, const std::vector<int>& tids);

    void CoolDown(float seconds);
    void CheckWorkList();
    // Ends its casts with their effects, for good.
    void Dispose() { ResetAll(); }

private:
    Monster& mMonster;
};
