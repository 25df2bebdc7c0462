// Decides when a hero or the butler casts. The butler and opponents always do so by themselves; the player's heroes
// when automatic skills are on, or when the player presses a skill's button.
#pragma once

#include "game/battle/units/skills/SkillManager.h"

class PlayerSkillManager : public SkillManager {
public:
    // Of these skills the unit learns those that are for its kind.
    PlayerSkillManager(Player& player, const std::vector<int>& tids);

    void CoolDown(float seconds);
    // Casts the skill that has waited longest, if it can. Until then it holds up those behind it.
    void CheckWorkList();
    // All skills cool down anew: for a short time when a stage begins, or else for their whole time.
    void ResetSkill(bool startCool);

private:
    void UseSkill(ePlayerType type, int tid);
    bool IsPossibleSkill(const SkillBase& skill) const;
    void Cast(SkillBase& skill);

    Player& mPlayer;
    Scope mListening;
};
