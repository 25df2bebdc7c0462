// Decides when a hero or the butler casts. The butler and opponents always do so by themselves; the player's heroes
// when automatic skills are on, or when the player presses a skill's button.
#pragma once

#include "game/battle/units/skills/SkillManager.h"

class PlayerSkillManager : public SkillManager {
public:
    // The unit learns those of `tids` that are meant for its type.
    PlayerSkillManager(Player& player, const std::vector<int>& tids);

    void CoolDown(float seconds);
    // Casts the skill that has been ready longest, if possible. Until it is cast, the skills behind it wait.
    void CheckWorkList();
    // Restarts all cooldowns: shortened at the start of a stage, otherwise in full.
    void ResetSkill(bool startCool);

private:
    void UseSkill(ePlayerType type, int tid);
    bool IsPossibleSkill(const SkillBase& skill) const;
    void Cast(SkillBase& skill);

    Player& mPlayer;
    Scope mListening;
};
