/*
 * Teaches a boss the skills of its table rows and, while the boss idles, moves or takes a hit,
 * sends it into SkillPlay with the longest-waiting ready skill reserved.
 */
#include "game/battle/units/skills/MonsterSkillManager.h"

#include "game/battle/units/Monster.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"

MonsterSkillManager::MonsterSkillManager(Monster& monster, const std::vector<int>& tids) : mMonster(monster) {
    for (int tid : tids) {
        // An id without a row is skipped; 1 means a full first cooldown.
        if (auto row = TableMgr::Get<tc_skill>(tid)) Learn(row, monster, 1);
    }
}

void MonsterSkillManager::CoolDown(float seconds) {
    for (auto& skill : mSkillList) skill->CoolDown(seconds);
}

void MonsterSkillManager::CheckWorkList() {
    using enum MonsterFSMState;
    MonsterFSMState state = mMonster.GetMobFSMState();
    if (mWorkList.empty() || mMonster.EndContent || (state != Idle && state != Move && state != TakeDmged)) return;
    Reserve(*mWorkList.front());
    mMonster.SetState(SkillPlay);
}
