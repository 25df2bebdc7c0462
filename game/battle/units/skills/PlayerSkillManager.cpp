/*
 * Takes a unit's skills from cooldown to cast. Skills that are ready wait in mWorklist's order:
 * CheckWorkList casts the front one automatically, while UseSkill answers a button press and may
 * take one from behind it. Both ask IsPossibleSkill, which can also pick the target, right before
 * Cast reserves the skill and changes the state.
 */
#include "game/battle/units/skills/PlayerSkillManager.h"

#include "game/battle/units/Player.h"
#include "game/battle/units/Team.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"

using enum PlayerFSMState;

// The part of the cooldown that has to pass at the start of a stage.
static constexpr float firstCool = 0.3f;

PlayerSkillManager::PlayerSkillManager(Player& player, const std::vector<int>& tids) : mPlayer(player) {
    for (int tid : tids) {
        auto row = TableMgr::Get<tc_skill>(tid);
        if (row && row->PLAYER_TYPE == player.playerType) Learn(row, player, firstCool);
    }
    GlobalEvent::UseSkill.Add(mListening, [this](ePlayerType type, int tid) { UseSkill(type, tid); });
}

void PlayerSkillManager::CoolDown(float seconds) {
    PlayerFSMState state = mPlayer.GetFSMState();
    if (state == Pause || state == Getting || state == Max) return;
    bool isOut = mPlayer.IsDead() && mPlayer.MyTeam();
    // A dead unit of the player's team doesn't cool down, only the event goes out; a dead opponent
    // goes on cooling.
    for (auto& skill : mSkillList) isOut ? GlobalEvent::DeadSkillCool(skill->TID()) : skill->CoolDown(seconds);
}

void PlayerSkillManager::CheckWorkList() {
    if (mWorkList.empty() || mPlayer.IsSkill || mPlayer.IsManualMove() || mPlayer.IsDead()) return;
    if (mPlayer.MyTeam() && !mPlayer.IsButler() && !GlobalEvent::GetAutoSkill()) return;
    // IsFree comes first, because the second test may change the target.
    if (!mPlayer.IsFree() || !IsPossibleSkill(*mWorkList.front())) return;
    ++mPlayer.GetTeam()->UseSkill;
    Cast(*mWorkList.front());
}

void PlayerSkillManager::UseSkill(ePlayerType type, int tid) {
    if (type != mPlayer.playerType || !mPlayer.MyTeam() || mPlayer.IsButler() || mPlayer.PvpMode()) return;
    if (GlobalEvent::GetPauseDPad() || !mPlayer.TakesOrders()) return;
    // A skill that is still cooling isn't in the list, so pressing its button does nothing.
    auto ready = std::ranges::find(mWorkList, tid, &SkillBase::TID);
    if (ready == mWorkList.end()) return;
    if (IsPossibleSkill(**ready)) return Cast(**ready);
    AppManager::I().OpenGlobalFlowUI(LocalizeHelper::GetText("스킬 범위에 대상이 없습니다."), 0.5f);
}

// This also chooses the target.
bool PlayerSkillManager::IsPossibleSkill(const SkillBase& skill) const {
    auto type = eSkillType(skill.Row().TYPE);
    if (type == eSkillType::range) return mPlayer.IsSkillRange(skill.Row().SKILL_RANGE);
    if (type == eSkillType::farthest) return mPlayer.FindSkillTarget();
    return type == eSkillType::immediately;
}

void PlayerSkillManager::Cast(SkillBase& skill) {
    Reserve(skill);
    mPlayer.IsSkill = true;
    mPlayer.SetState(SkillPlay);
}

void PlayerSkillManager::ResetSkill(bool startCool) {
    ResetAll();
    // ResetAll has stopped the cooldowns without making the skills ready, so each must be started
    // again here. With a COOLTIME of 10, that is 3 seconds at the start of a stage and 10
    // otherwise.
    for (auto& skill : mSkillList) skill->StartSkillCoolTime(skill->Row().COOLTIME * (startCool ? firstCool : 1));
}
