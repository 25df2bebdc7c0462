/*
 * Moves the boss effects and passes on their strikes. Each Play lets FxBase start first and then
 * adds its own part; the updates then move the marker with its target, or the falling object to
 * its ground.
 */
#include "game/battle/bosses/BossEffects.h"

#include "game/battle/units/heroes/Ruzaz.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"

void FxBossMarker::Play(WorldUnit& unit, int tid) {
    FxBase::Play(unit, tid);
    // SetTarget has to come after Play, which clears the target.
    mTarget = {};
}

void FxBossMarker::OnLateUpdate() {
    if (mTarget) Host().SetWorldPosition(mTarget->Pos());
}

void FxBossMarker::Strike() {
    // Ends the following, so that the marker stays where it struck.
    mTarget = {};
    if (mPlayer) GlobalEvent::ImpactSkill2(&Host(), mTid, mPlayer->SkillUseID);
}

void FxBossFall::Play(WorldUnit& unit, int tid) {
    FxBase::Play(unit, tid);
    Vec2 spot = Host().WorldPosition();
    mGround = spot.y;
    Host().SetWorldPosition(spot + Vec2{0, mHeight});
}

void FxBossFall::OnFixedUpdate() {
    Vec2 pos = Host().WorldPosition();
    pos.y = std::max(pos.y - float(World::physicsStep) * mMoveSpeed, mGround);
    Host().SetWorldPosition(pos);
    // The clamp above yields mGround itself, so this comparison is exact.
    if (pos.y == mGround) Land();
}

void FxEventMeteorHit::Play(WorldUnit& unit, int tid) {
    FxBase::Play(unit, tid);
    SoundManager::I().PlaySFXOneShot(SOUND::event_zedada_meteor);
}

bool FxEventMeteorHit::Hits(const WorldUnit& unit) const {
    return dynamic_cast<const Ruzaz*>(&unit);
}
