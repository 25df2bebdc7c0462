// What is seen of a hero or the butler: the parts of the body, their animator, the bar and the marks. The unit says
// which clip plays; the clip's events come back here and tell the unit when a blow lands and when it is over. A hero
// whose clips have events of their own derives from this.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/physics/Collider.h"
#include "game/battle/units/PlayerState.h"
#include "game/battle/units/effects/HpBar.h"

class Player;
class SpriteRenderer;

class UnitView : public Component {
    COMPONENT(UnitView, mAnimator, mMainCollider, mViewSpriteObj, mHpBar, mBuff, mBuffing, mHeal, mSelect,
              mAttackParticle, mFxGetting, mPoof, mSkillImpactPos, mSkillImpactPos2)
    ACTIONS(UnitView, StartNormalAtkAni, MeleeNormalAtk, EndNormalAtkAni, StartSkillAni, ImpactSkill, ImpactSkill2,
            EndSkillAni, StartTransformAni, StartTransform, EndTransform, EndDyingAni, ShakeCam, Poof)

public:
    // Binds it to its unit. Without one, as on a screen, its events do nothing.
    virtual void InitViewData(Player& player);
    // Leaves only the figure: no bar, no marks, and nothing that a fighter could run into.
    void InitForScreen();

    // ---- Clips ----

    // A clip that plays goes on; one that this unit doesn't have is passed over.
    void PlayAni(PAniClip aniClip);
    // Starts over in any case.
    void PlaySkillAni(int32_t aniHash);
    Animator& GetAnimator() const { return *mAnimator; }

    // ---- Body and marks; a view that lacks one does without ----

    bool CmpCheckCollider(const Collider& collider) const;
    void CollisonActive(bool active);
    std::vector<Ref<SpriteRenderer>> BodyPictures() const;
    // Only the pictures: the unit fights on.
    void SetViewSpriteActive(bool active);
    bool IsViewSpriteActive() const { return mViewSpriteObj.empty() || mViewSpriteObj.front()->IsActiveSelf(); }

    void ShowHp(float rate);
    void ShowSelect(bool show) { Show(mSelect, show); }
    void ShowBuff() { Show(mBuff, true); }
    void HideBuff();
    void ShowHeal();
    void ShowFxGetting(bool show) { Show(mFxGetting, show); }
    void PlayAttackParticle() { Show(mAttackParticle, true); }
    void StopAttackParticle() { Show(mAttackParticle, false); }

    // ---- Events of the clips ----

    virtual void StartNormalAtkAni();
    // The normal attack lands.
    virtual void MeleeNormalAtk();
    virtual void EndNormalAtkAni();
    void StartSkillAni();
    void ImpactSkill();
    void ImpactSkill2();
    // Every cast needs it in its last clip, or else its unit stands for ever.
    void EndSkillAni();
    void StartTransformAni();
    void StartTransform();
    void EndTransform();
    void EndDyingAni();
    // Only the hero whom the player has selected shakes the camera, and the butler.
    void ShakeCam(const std::string& param);
    // A cloud that hides a change of shape.
    void Poof();

protected:
    using Part = std::optional<Ref<Object>>;

    Ref<Player> mPlayer;
    // Where skills leave the body; without them, at the feet.
    Part mSkillImpactPos, mSkillImpactPos2;
    Object& PlaceOf(const Part& marker) const { return marker ? **marker : Host(); }

private:
    static void Show(const Part& part, bool show);
    void HideMarks();

    Ref<Animator> mAnimator;
    Ref<CircleCollider> mMainCollider;
    std::vector<Ref<Object>> mViewSpriteObj;
    std::optional<Ref<HpBar>> mHpBar;
    // The buff that arrives leads over to the one that lasts.
    Part mBuff, mBuffing, mHeal, mSelect, mAttackParticle, mFxGetting, mPoof;

    std::array<int32_t, size_t(PAniClip::Max)> mAniClips{};
};
