/*
 * Turns the unit's orders into animation and marks, and carries the clips' events back to the
 * unit. InitViewData comes first: it stores the unit and fills the table of state hashes that
 * PlayAni reads. From then on control runs in a circle: the unit starts a clip, the clip calls an
 * event method here, and that method calls the unit. Handlers that need the unit check mPlayer
 * first, so a view without one can still be animated. The marks are optional parts, and Show skips
 * those that a view lacks.
 */
#include "game/battle/units/UnitView.h"

#include "engine/animate/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Letters.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/effects/HpBar.h"
#include "game/core/app/GlobalFunces.h"
#include "game/tables/HeroTables.h"

namespace {

using enum PAniClip;

// Animation states have the same names for all heroes, as in DORVIK_IDLE_ANI. The normal attacks are named in the
// hero's table row.
constexpr std::pair<PAniClip, const char*> clipNames[] = {
    {Idle, "IDLE"},
    {Run, "RUN"},
    {Damage, "DAMEGED"},
    {Failed, "FAILED"},
    {RapPlay1, "RAP_PLAY_1"},
    {RapPlay2, "RAP_PLAY_2"},
    {RapPlay3, "RAP_PLAY_3"},
    {RapPlay4, "RAP_PLAY_4"},
    {RapEnd, "RAP_END"},
    {PicketAttack, "PICKETATTACK"},
    {TripleKickAttack, "PICKETATTACK3"},
    {TransformBegin, "TRANSFORM_BEGIN"},
    {TransformIdle, "TRANSFORM_IDLE"},
    {TransformRun, "TRANSFORM_MOVE"},
    {TransformAttack, "TRANSFORM_ATTACK"},
    {TransformJump, "TRANSFORM_JUMP"},
    {TransformEnd, "TRANSFORM_END"},
    {JumpBegin, "JUMP_BEGIN"},
    {JumpEnd, "JUMP_END"},
    {JumpReturn, "JUMP_RETURN"},
    {Jump, "JUMP"},
    {Firecracker, "FIRECRACKER"},
    {Dying, "DYING"},
    {Dead, "DEATH"},
    {Getting, "GETTING"},
};

}  // namespace

// Fills the clip table, whose entries are all 0 until then. For the owner DORVIK, Run becomes the
// hash of DORVIK_RUN_ANI.
void UnitView::InitViewData(Player& player) {
    mPlayer = &player;
    std::string owner = UpperCase(NameOf(player.playerType));
    for (auto [clip, name] : clipNames) mAniClips[size_t(clip)] = StateHash(fmt::format("{}_{}_ANI", owner, name));
    // The attack states are taken from the row as they stand, without prefix or suffix. If there
    // is no row, these three entries keep their old value, which is 0 in a new view.
    if (auto& row = player.TcPlayer()) {
        mAniClips[size_t(Attack)] = StateHash(row->NORMAL_ATTACK_1);
        mAniClips[size_t(Attack_2)] = StateHash(row->NORMAL_ATTACK_2);
        mAniClips[size_t(Attack_3)] = StateHash(row->NORMAL_ATTACK_3);
    }
    // The order matters: HideMarks turns mSelect off, and MarkAsOpponent turns it on again as the
    // opponent's ring.
    HideMarks();
    if (!player.MyTeam()) MarkAsOpponent();
}

void UnitView::MarkAsOpponent() {
    constexpr Color red{1, 0.25f, 0.22f};
    if (mHpBar) (*mHpBar)->SetColor(red);
    if (!mSelect) return;
    (*mSelect)->Get<SpriteRenderer>()->color = red;
    (*mSelect)->SetActive(true);
}

void UnitView::InitForScreen() {
    HideMarks();
    CollisonActive(false);
    if (mHpBar) (*mHpBar)->SetActive(false);
}

void UnitView::HideMarks() {
    for (auto* mark : {&mBuff, &mBuffing, &mHeal, &mSelect, &mAttackParticle, &mFxGetting, &mPoof}) Show(*mark, false);
}

// ---- Clips ----

void UnitView::PlayAni(PAniClip aniClip) {
    // Asking for the same clip in every frame doesn't restart it. If the animator lacks the state,
    // the clip that is playing goes on.
    int32_t state = mAniClips[size_t(aniClip)];
    if (mAnimator->State() != state && mAnimator->animations->Find(state)) mAnimator->Play(state);
}

void UnitView::PlaySkillAni(int32_t aniHash) {
    mAnimator->Play(aniHash);
}

// ---- Collider and pictures ----

bool UnitView::CmpCheckCollider(const Collider& collider) const {
    // Compares identity, so another collider on the same unit doesn't count as its body.
    return mMainCollider.Get() == &collider;
}

void UnitView::CollisonActive(bool active) {
    mMainCollider->SetEnabled(active);
}

std::vector<Ref<SpriteRenderer>> UnitView::BodyPictures() const {
    std::vector<Ref<SpriteRenderer>> pictures;
    for (auto& part : mViewSpriteObj) {
        for (auto* picture : part->GetAllBelow<SpriteRenderer>(true)) pictures.push_back(picture);
    }
    return pictures;
}

void UnitView::SetViewSpriteActive(bool active) {
    // All parts are switched together, because IsViewSpriteActive looks only at the first one and
    // takes it for the whole body.
    for (auto& part : mViewSpriteObj) part->SetActive(active);
}

void UnitView::Show(const Part& part, bool show) {
    if (part) (*part)->SetActive(show);
}

void UnitView::ShowHp(float rate) {
    if (mHpBar) (*mHpBar)->ShowHp(rate);
}

void UnitView::HideBuff() {
    Show(mBuff, false);
    Show(mBuffing, false);
}

void UnitView::ShowHeal() {
    // Switching the mark off first makes it start over when a second heal arrives while the first
    // is still showing.
    Show(mHeal, false);
    Show(mHeal, true);
}

// ---- Events of the clips ----

void UnitView::StartNormalAtkAni() {
    if (mPlayer) mPlayer->StartNormalAtk();
}

void UnitView::MeleeNormalAtk() {
    if (mPlayer) mPlayer->MeleeNormalAtk();
}

void UnitView::EndNormalAtkAni() {
    if (mPlayer) mPlayer->EndNormalAtk();
}

void UnitView::StartSkillAni() {
    if (!mPlayer) return;
    mPlayer->StartSkillAni();
    PlayAttackParticle();
}

void UnitView::ImpactSkill() {
    // The unit gets the marker object itself, or the view's own object if there is no marker, so
    // it needs no case for a missing one.
    if (mPlayer) mPlayer->ImpactSkill(PlaceOf(mSkillImpactPos));
}

void UnitView::ImpactSkill2() {
    if (mPlayer) mPlayer->ImpactSkill2(PlaceOf(mSkillImpactPos2));
}

void UnitView::EndSkillAni() {
    if (!mPlayer) return;
    // The attack particle that StartSkillAni switched on stays visible until this event or
    // HideMarks turns it off.
    mPlayer->EndSkillAni();
    StopAttackParticle();
}

void UnitView::StartTransformAni() {
    if (mPlayer) mPlayer->ShowFace(FaceState::Transform);
}

void UnitView::StartTransform() {
    if (mPlayer) mPlayer->StartTransform();
}

void UnitView::EndTransform() {
    if (mPlayer) mPlayer->SetState(PlayerFSMState::Idle);
}

void UnitView::EndDyingAni() {
    // The end of the dying clip is what moves the unit on to Dead here, so the body isn't treated
    // as Dead while it is still falling.
    if (mPlayer) mPlayer->SetState(PlayerFSMState::Dead);
}

void UnitView::ShakeCam(const std::string& param) {
    if (mPlayer && (mPlayer->IsButler() || mPlayer->IsSelected())) GlobalFunces::CamShake(param);
}

void UnitView::Poof() {
    Show(mPoof, false);
    Show(mPoof, true);
}
