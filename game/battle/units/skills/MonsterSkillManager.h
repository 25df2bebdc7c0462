// Decides when a big boss casts: each skill after its full cooldown, as soon as the boss is free, regardless of range.
#pragma once

#include "game/battle/units/skills/SkillManager.h"

class Monster;

class MonsterSkillManager : public SkillManager {
public:
    MonsterSkillManager(Monster& monster, const std::vector<int>& tids);

    void CoolDown(float seconds);
    void CheckWorkList();
    // Cancels all casts and their effects permanently.
    void Dispose() { ResetAll(); }

private:
    Monster& mMonster;
};
