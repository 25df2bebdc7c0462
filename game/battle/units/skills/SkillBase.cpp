/*
 * Runs a skill through its cycle. CoolDown counts down until the owner is told that the skill is
 * ready; ProcessSkill later applies a buff that is due and starts OnSkill as a task. Events of
 * clips and effects arrive through the listeners that Listen adds, and EndSkill frees the owner
 * and starts the next cooldown. Effects go through PlayFx, which records them in mLstFx so that
 * DisableFx can stop them.
 */
#include "game/battle/units/skills/SkillBase.h"

#include "engine/animate/AnimationSet.h"
#include "game/battle/units/Damage.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/Team.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/SkillTables.h"
#include "game/tables/TableMgr.h"

static const std::string fxRoot = "01_Contents/World/EffectSkill/RES/Bundle/Prefabs/";

Shared<SkillBase> SkillBase::Create(Shared<const tc_skill> row, WorldUnit& owner) {
    auto make = NamedClasses<SkillBase>::Find(row->NAME_CLASS);
    if (!make) return nullptr;
    auto skill = make();
    skill->tcSkill = std::move(row);
    skill->mOwner = &owner;
    // Init needs the row and the owner, and calls the virtual FxNames, which a base constructor
    // couldn't dispatch to the derived class.
    skill->Init();
    return skill;
}

SkillBase::~SkillBase() {
    // Tasks end before the effects, so that no waiting step can show another one afterwards.
    mCast.End();
    DisableFx();
}

int SkillBase::TID() const {
    return tcSkill->TID;
}

void SkillBase::Init() {
    // Null if the owner isn't a Player; Hero and HitTarget must not be used then.
    mPlayer = dynamic_cast<Player*>(mOwner.Get());
    mAniHash = StateHash(tcSkill->ANIMATOR_NAME);
    for (auto& name : FxNames()) {
        if (!name.empty()) FxManager::I().RegistPool(FxPath(name), 1);
    }
    Listen();
}

// Every skill receives the events of all skills. In the arena both teams may have the same skill, so the id of its user
// is compared too.
void SkillBase::Listen() {
    // The listeners copy this local lambda, since they outlive Listen. SkillUseID is read anew at
    // each event.
    auto isOwn = [this](int tid, int useID) { return tid == TID() && useID == mOwner->SkillUseID; };
    GlobalEvent::EndSkill.Add(mListening, [=, this](int tid, int useID) {
        if (isOwn(tid, useID)) EndSkill();
    });
    GlobalEvent::ImpactSkill.Add(mListening, [=, this](Object* tf, int tid, int useID) {
        if (isOwn(tid, useID)) ImpactSkill(tf);
    });
    GlobalEvent::ImpactSkill2.Add(mListening, [=, this](Object* tf, int tid, int useID) {
        if (isOwn(tid, useID)) ImpactSkill2(tf);
    });
    GlobalEvent::TransformSkill.Add(mListening, [=, this](int tid, int useID, int index) {
        if (isOwn(tid, useID)) TransformSkill(index);
    });
    GlobalEvent::HitEffect.Add(mListening, [=, this](Vec2 pos, int tid, int useID) {
        if (isOwn(tid, useID)) HitEffect(pos);
    });
    GlobalEvent::OnHitBuffEffect.Add(mListening, [=, this](int tid, WorldUnit* unit, Vec2 pos) {
        if (isOwn(tid, unit->SkillUseID)) OnHitBuffEffect(pos);
    });
}

// ---- Cooling down ----

void SkillBase::StartSkillCoolTime(float seconds) {
    mIsCooling = true;
    SetCurCoolTime(seconds);
}

void SkillBase::CoolDown(float seconds) {
    if (mIsCooling) SetCurCoolTime(mCurCool - seconds);
}

// Zero or less counts as ready: 0.01 seconds left minus a step of 0.02 gives -0.01. Clearing
// mIsCooling makes CoolDown idle, so the owner is told once per cooldown.
void SkillBase::SetCurCoolTime(float seconds) {
    mCurCool = seconds;
    if (mPlayer && mPlayer->MyTeam()) GlobalEvent::ChangeSkillCool(TID(), seconds, tcSkill->COOLTIME);
    if (seconds > 0) return;
    mIsCooling = false;
    mOwner->PlaySkill(TID());
}

// ---- The cast ----

void SkillBase::ProcessSkill() {
    if (BuffsAtStart()) BuffSkill();
    mOwner->IsSkill = true;
    // Stops steps of an earlier cast that still wait, but not its effects; a class that wants
    // those gone calls DisableFx in OnSkill.
    mCast.End();
    mCast.Run(OnSkill());
}

// Leaves the task and the effects running, so that a buff such as OnHitBuffSkill's can outlast the
// clip.
void SkillBase::EndSkill() {
    mOwner->FinishSkill();
    StartSkillCoolTime(tcSkill->COOLTIME);
}

void SkillBase::ResetSkill() {
    // The owner isn't told that the skill is ready, so it stays unavailable until
    // StartSkillCoolTime is called again.
    mIsCooling = false;
    mCast.End();
    DisableFx();
    mOwner->IsSkill = false;
}

void SkillBase::ImpactSkill(Object* tf) {
    ShowFx(tcSkill->FX_1_NAME, tf ? tf->WorldPosition() : mOwner->Pos());
}

void SkillBase::HitEffect(Vec2 pos) {
    if (!tcSkill->FX_2_NAME.empty()) ShowFx(tcSkill->FX_2_NAME, pos);
}

void SkillBase::HitTarget() {
    if (mPlayer->target) Damage::Apply(Damage::OfSkill(*mPlayer, TID()), *mPlayer, *mPlayer->target);
}

std::string SkillBase::ApplyBuff() {
    auto buff = TableMgr::Get<tc_buff>(tcSkill->BUFF_TID);
    Team* team = mOwner->GetTeam();
    if (!buff || !team || buff->STAT_TYPE.empty() || buff->STAT_VALUE.empty()) return {};
    // A first STAT_TYPE of 0 heals at once by the first STAT_VALUE; otherwise the team gets the
    // buff for its TIME.
    if (buff->STAT_TYPE.front() == 0) {
        team->ApplyHeal(buff->STAT_VALUE.front());
        return "Ruzaz/FxRuzazHealBasic";
    }
    team->AddBuff(buff->TID, buff->TIME);
    return "Ruzaz/FxRuzazBuffBasic";
}

void SkillBase::BuffSkill() {
    std::string effect = ApplyBuff();
    if (!effect.empty()) PlayFx(fxRoot + effect, mOwner->Pos());
}

// ---- Effects ----

std::string SkillBase::FxFolder() const {
    return fmt::format("{}{}/", fxRoot, UnitNameOf(tcSkill->PLAYER_TYPE));
}

std::vector<std::string> SkillBase::FxNames() const {
    return {tcSkill->FX_1_NAME, tcSkill->FX_2_NAME};
}

FxBase& SkillBase::PlayFx(const std::string& path, Vec2 pos) {
    // Drops entries that have become null, so that the list doesn't grow with each effect shown.
    std::erase_if(mLstFx, [](auto& fx) { return !fx; });
    FxBase& fx = FxManager::I().Play(path, pos, *mOwner, TID());
    mLstFx.push_back(&fx);
    return fx;
}

FxBase& SkillBase::ShowFx(const std::string& name, Vec2 pos) {
    return PlayFx(FxPath(name), pos);
}

FxBase& SkillBase::ShowFxOnOwner(const std::string& name) {
    FxBase& fx = ShowFx(name, mOwner->Pos());
    fx.FollowOwner();
    return fx;
}

void SkillBase::DisableFx() {
    // The member is emptied before the loop, so a call back into this skill can't alter the list
    // being walked.
    for (auto& fx : std::exchange(mLstFx, {})) {
        if (fx) fx->SetActive(false);
    }
}
