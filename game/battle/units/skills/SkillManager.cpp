#include "game/battle/units/skills/SkillManager.h"

#include "game/tables/SkillTables.h"

void SkillManager::Learn(Shared<const tc_skill> row, WorldUnit& owner, float firstCool) {
    auto skill = SkillBase::Create(row, owner);
    if (!skill) return;
    mSkillList.push_back(skill);
    // The cooldown must not be 0, since the skill would be ready before its owner has this manager.
    skill->StartSkillCoolTime(std::max(firstCool * row->COOLTIME, 0.001f));
}

void SkillManager::AddWorkSkill(int tid) {
    auto skill = std::ranges::find(mSkillList, tid, &SkillBase::TID);
    if (skill != mSkillList.end() && !std::ranges::count(mWorkList, skill->get())) mWorkList.push_back(skill->get());
}

void SkillManager::Reserve(SkillBase& skill) {
    mReserveSkill = &skill;
    std::erase(mWorkList, &skill);
}

void SkillManager::ResetAll() {
    mReserveSkill = nullptr;
    mWorkList.clear();
    for (auto& skill : mSkillList) skill->ResetSkill();
}
