// Quillo is the only hero who attacks from a distance. While he is transformed, he approaches the nearest foe until it
// is within the range of the transforming skill, which does the damage at the events of his animation.
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/battle/units/skills/PlayerSkillManager.h"
#include "game/tables/SkillTables.h"

using enum PlayerFSMState;

class Quillo : public Player {
    COMPONENT(Quillo)

    void StartTransform() override {
        if (auto* skill = SkillMgr()->ReserveSkill()) skillRange = skill->Row().SKILL_RANGE;
        Player::StartTransform();
    }

    void Process(PlayerFSMState state, bool isChange) override {
        if (state != Transform_Idle && state != Transform_Move && state != Transform_Attack)
            return Player::Process(state, isChange);

        // The state depends only on the distance to the nearest foe.
        bool isInRange = IsSkillRange(skillRange);
        SetState(!target ? Transform_Idle : isInRange ? Transform_Attack : Transform_Move);
        if (isChange) PlayTransformed(state);
        if (!target) return;
        Vec2 way = target->Pos() - Pos();
        isInRange ? LookTarget(way) : MovePos(way, 1);
    }

    void PlayTransformed(PlayerFSMState state) {
        if (state == Transform_Attack) return PlayAttack(PAniClip::TransformAttack);
        if (state == Transform_Move) return PlayRun(PAniClip::TransformRun);
        PlayerView().PlayAni(PAniClip::TransformIdle);
    }

    float skillRange = 0;
};

class QuilloView : public UnitView {
    COMPONENT(QuilloView)
    ACTIONS(QuilloView, FxEffectOn, FxEffectOff, StartJumpAni, JumpReady)

    static constexpr const char* resPath = "01_Contents/World/Effect/RES/Bundle/Prefabs/FxMeleeBullet";
    static constexpr const char* resPathHit = "01_Contents/World/Effect/RES/Bundle/Prefabs/FxMeleeBulletHit";
    static constexpr const char* resPathOnHit = "01_Contents/World/Effect/RES/Bundle/Prefabs/BulletOnHit";

    void InitViewData(Player& player) override {
        UnitView::InitViewData(player);
        for (const char* path : {resPath, resPathHit, resPathOnHit}) FxManager::I().RegistPool(path, 4);
    }

    // During an on-hit buff his brush sparkles.
    void StartNormalAtkAni() override {
        UnitView::StartNormalAtkAni();
        mPlayer && mPlayer->OnHitBuffID ? PlayAttackParticle() : StopAttackParticle();
    }
    void MeleeNormalAtk() override {
        if (!mPlayer || !mPlayer->target) return;
        Vec2 brush = PlaceOf(mSkillImpactPos).WorldPosition();
        FxManager::I().Play(mPlayer->OnHitBuffID ? resPathOnHit : resPath, brush, *mPlayer, 0);
        mPlayer->PlayNormalAtkSound();
    }
    void EndNormalAtkAni() override {
        UnitView::EndNormalAtkAni();
        StopAttackParticle();
    }

    void FxEffectOn() {
        if (mPlayer && mPlayer->GetFSMState() == Transform_Attack) mPlayer->TransformSkill(1);
    }
    void FxEffectOff() {
        if (mPlayer) mPlayer->TransformSkill(0);
    }
    void StartJumpAni() { StartTransformAni(); }
    void JumpReady() {
        if (mPlayer) mPlayer->IsJumpReady = true;
    }
};
