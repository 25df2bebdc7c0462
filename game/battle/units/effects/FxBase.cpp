/*
 * Runs the effects of attacks and skills, and the pools from which they come. FxManager::Play
 * rents a copy, shows it and hands it its unit and skill. After that the clip is in charge: its
 * events deal damage to the foes inside, report an impact or end the effect. Ending only hides the
 * copy, and OnHide clears what the next user must not inherit.
 */
#include "game/battle/units/effects/FxBase.h"

#include "engine/physics/Collider.h"
#include "game/battle/units/Damage.h"
#include "game/battle/units/Player.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/assets/ResourceMgr.h"

void FxBase::Play(WorldUnit& unit, int tid) {
    mPlayer = &unit;
    mTid = tid;
}

void FxBase::OnHide() {
    mFollows = false;
    // A pooled copy would otherwise start its next use with the foes of the last one.
    colliderLst.clear();
}

void FxBase::OnLateUpdate() {
    if (!mFollows) return;
    if (!mPlayer) return End();
    Host().SetWorldPosition(mPlayer->Pos());
    Host().SetAngles(mPlayer->Host().Angles());
}

// ---- The hit area ----

void FxBase::OnTriggerEnter(Collider& other) {
    // Sides aren't checked here but in FoesInside, at the moment of the blow, because a unit's
    // state may change while it stands inside.
    if (WorldUnit::Of(other) && !std::ranges::count(colliderLst, Ref(&other))) colliderLst.push_back(&other);
}

void FxBase::OnTriggerExit(Collider& other) {
    std::erase(colliderLst, &other);
}

std::vector<Lent<WorldUnit>> FxBase::FoesInside() const {
    std::vector<Lent<WorldUnit>> foes;
    for (auto& collider : colliderLst) {
        WorldUnit* unit = collider ? WorldUnit::Of(*collider) : nullptr;
        if (unit && Hits(*unit)) foes.push_back(unit);
    }
    return foes;
}

void FxBase::ApplyDamage() {
    // The loop runs over a list of its own, so hits may change colliderLst. A foe can vanish
    // through an earlier hit, hence the check.
    for (auto& foe : FoesInside()) {
        if (foe) Hit(*foe);
    }
}

void FxBase::Hit(WorldUnit& taker) {
    // Once its unit is gone, the effect can still play but no longer hurts anyone.
    if (mPlayer) Damage::Apply(mTid ? Damage::OfSkill(*mPlayer, mTid) : AtkData{mPlayer->GetDamage()}, *mPlayer, taker);
}

// ---- Other animation events ----

void FxBase::ShakeCam(const std::string& param) {
    // A normal attack has no skill id and so doesn't shake the camera.
    if (!mPlayer || !mTid) return;
    auto* hero = dynamic_cast<Player*>(mPlayer.Get());
    if (!hero || hero->IsSelected()) GlobalFunces::CamShake(param);
}

void FxBase::ImpactSkill() {
    if (mPlayer) GlobalEvent::ImpactSkill(nullptr, mTid, mPlayer->SkillUseID);
}

void FxBase::Land() {
    // This comes before End, which returns this copy to the pool, where the skill could take it again.
    if (mPlayer) GlobalEvent::HitEffect(Host().WorldPosition(), mTid, mPlayer->SkillUseID);
    End();
}

// ---- FxManager ----

void FxManager::RegistPool(const std::string& path, int initCreateCnt) {
    auto& pools = MonoPoolMgr::I();
    // The first registration decides how many copies are made in advance; later counts for the
    // same path are ignored.
    if (pools.ContainsKey(path)) return;
    auto original = ResourceMgr::I().Load<Object>(path);
    if (!original) throw std::runtime_error("there is no effect " + path);
    pools.RegistPool(path, *original, initCreateCnt);
    mPoolKeys.push_back(path);
}

void FxManager::ReleasePools(std::string_view folder) {
    std::erase_if(mPoolKeys, [folder](const std::string& path) {
        if (!path.starts_with(folder)) return false;
        // The copies are destroyed before the template from which they were made is unloaded.
        MonoPoolMgr::I().DestroyFromPool(path);
        ResourceMgr::I().UnLoadAsset(path, true);
        return true;
    });
}

Object& FxManager::Show(const std::string& path, Vec2 pos) {
    RegistPool(path, 1);
    Object& copy = *MonoPoolMgr::I().Rent(path, eMonoPoolGenType::autoGen);
    // The copy is placed before it is switched on, so it doesn't appear where it was last used.
    copy.SetWorldPosition(pos);
    copy.SetActive(true);
    // Finished entries are swept out only when the list is full, just before it would have to
    // grow.
    if (fxList.size() == fxList.capacity()) std::erase_if(fxList, [](auto& fx) { return !fx; });
    fxList.push_back(copy.Get<PooledCopy>());
    return copy;
}

FxBase& FxManager::Play(const std::string& path, Vec2 pos, WorldUnit& unit, int tid) {
    // The copy is already active before it learns its unit, so code that runs on activation can't
    // rely on mPlayer.
    auto& fx = Show<FxBase>(path, pos);
    fx.Host().SetAngles(unit.Host().Angles());
    fx.Play(unit, tid);
    return fx;
}

void FxManager::DisableAll() {
    // The list is emptied first, so anything that hiding an effect sets off can't disturb the
    // loop.
    for (auto& fx : std::exchange(fxList, {})) {
        if (fx) fx->SetActive(false);
    }
}
