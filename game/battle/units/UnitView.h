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
    // Binds the view to its unit. Without a unit, as on a menu screen, its animation events do nothing.
    virtual void InitViewData(Player& player);
    // Prepares the view for a menu screen: turns off the health bar, the markers and the colliders.
    void InitForScreen();

    // ---- Clips ----

    // Plays a clip. Does nothing if it is already playing or if this unit doesn't have it.
    void PlayAni(PAniClip aniClip);
    // Plays a skill's clip from its start, even if it is already playing.
    void PlaySkillAni(int32_t aniHash);
    Animator& GetAnimator() const { return *mAnimator; }

    // ---- Body and marks; a view that lacks one does without ----

    bool CmpCheckCollider(const Collider& collider) const;
    void CollisonActive(bool active);
    std::vector<Ref<SpriteRenderer>> BodyPictures() const;
    // Shows or hides only the sprites; the unit fights on.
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
    // Animation event: the normal attack hits.
    virtual void MeleeNormalAtk();
    virtual void EndNormalAtkAni();
    void StartSkillAni();
    void ImpactSkill();
    void ImpactSkill2();
    // Animation event that ends a cast. The last clip of every skill needs it, or else the unit never acts again.
    void EndSkillAni();
    void StartTransformAni();
    void StartTransform();
    void EndTransform();
    void EndDyingAni();
    // Shakes the camera, but only for the selected hero and the butler.
    void ShakeCam(const std::string& param);
    // Shows a puff of smoke that hides a transformation.
    void Poof();

protected:
    using Part = std::optional<Ref<Object>>;

    Ref<Player> mPlayer;
    // The points where skill effects start. Without them, effects start at the feet.
    Part mSkillImpactPos, mSkillImpactPos2;
    Object& PlaceOf(const Part& marker) const { return marker ? **marker : Host(); }

private:
    static void Show(const Part& part, bool show);
    // Both teams of the arena look alike, so an opponent stands on a red ring and has a red health bar.
    void MarkAsOpponent();
    void HideMarks();

    Ref<Animator> mAnimator;
    Ref<CircleCollider> mMainCollider;
    std::vector<Ref<Object>> mViewSpriteObj;
    std::optional<Ref<HpBar>> mHpBar;
    // Status effects and markers. mBuff plays when a buff arrives and is followed by the looping mBuffing.
    Part mBuff, mBuffing, mHeal, mSelect, mAttackParticle, mFxGetting, mPoof;

    std::array<int32_t, size_t(PAniClip::Max)> mAniClips{};
};
