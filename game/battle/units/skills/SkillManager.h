// The skills of one unit: those that have cooled down wait in the order in which they got ready, and the one that is
// taken for a cast stays reserved, so that the events of the unit's clips find it. When a unit casts is up to the two
// classes that derive from this.
#pragma once

#include "game/battle/units/skills/SkillBase.h"

class SkillManager {
public:
    const std::vector<Shared<SkillBase>>& Skills() const { return mSkillList; }
    // Queues the skill with this id, whose cooldown has ended.
    void AddWorkSkill(int tid);
    // The skill of the last cast; null and -1 when there is none.
    SkillBase* ReserveSkill() const { return mReserveSkill; }
    int ReservedTid() const { return mReserveSkill ? mReserveSkill->TID() : -1; }

protected:
    // Adds a skill whose first cooldown is the fraction `firstCool` of its full one. A skill without a class is
    // skipped.
    void Learn(Shared<const tc_skill> row, WorldUnit& owner, float firstCool);
    void Reserve(SkillBase& skill);
    // Ends every cast, and forgets which skills were ready.
    void ResetAll();

    std::vector<Shared<SkillBase>> mSkillList;
    std::vector<SkillBase*> mWorkList;

private:
    SkillBase* mReserveSkill = nullptr;
};
