/*
 * Lends copies of a template and takes them back when they are switched off. Rent marks a copy as
 * out, its OnHide leads to Release, and Release puts it on the free list. The lists hold Refs,
 * which become empty when a copy is destroyed elsewhere, so Rent drops such entries before it
 * chooses.
 */
#include "game/core/assets/MonoPoolMgr.h"

void PooledCopy::OnHide() {
    if (MonoPoolMgr::Exists()) MonoPoolMgr::I().Release(*this);
}

PooledCopy& MonoPoolMgr::Create(const Pool& pool, Object* parent) {
    return *pool.original->Clone(parent).Get<PooledCopy>();
}

void MonoPoolMgr::RegistPool(const std::string& key, const Object& registObj, int initCreateCnt, Object* parent) {
    if (ContainsKey(key)) return;
    Pool& pool = mPool[key];
    pool.original = registObj.CloneTemplate();
    // The key is set on the template and each clone takes it over; Release finds the pool by it.
    pool.original->Add<PooledCopy>().mPoolKey = key;
    // Activates and releases each copy once, which makes its first real use faster.
    for (int i = 0; i < initCreateCnt; ++i) Release(Create(pool, parent));
}

Object* MonoPoolMgr::Rent(const std::string& key, eMonoPoolGenType genType) {
    auto found = mPool.find(key);
    if (found == mPool.end()) return nullptr;
    Pool& pool = found->second;

    // Copies may have been destroyed with the scene that they were in.
    auto isGone = [](auto& copy) { return !copy; };
    while (!pool.free.empty() && !pool.free.back()) pool.free.pop_back();
    // The recycling below takes the front entry without a check, so it must be a living copy.
    std::erase_if(pool.used, isGone);

    Ref<PooledCopy> copy;
    if (!pool.free.empty()) {
        copy = pool.free.back();
        pool.free.pop_back();
    } else if (genType == eMonoPoolGenType::autoGen) {
        copy = &Create(pool, nullptr);
    } else if (genType == eMonoPoolGenType::useOldest && !pool.used.empty()) {
        // This copy is still in use and isn't switched off first, so the new user has to set it up
        // completely. If three copies are out, the first is taken and moves to the end, and the
        // second is next.
        copy = pool.used.front();
        pool.used.erase(pool.used.begin());
    } else {
        return nullptr;
    }
    copy->mIsFree = false;
    // Copies rented in another way aren't listed, so they can't be taken from their user. The pool
    // sees them again on Release.
    if (genType == eMonoPoolGenType::useOldest) pool.used.push_back(copy);
    return &copy->Host();
}

void MonoPoolMgr::Release(PooledCopy& copy) {
    // SetActive calls this function again.
    if (std::exchange(copy.mIsFree, true)) return;
    copy.SetActive(false);
    auto pool = mPool.find(copy.mPoolKey);
    // A copy that outlives its pool is switched off but kept nowhere.
    if (pool == mPool.end()) return;
    std::erase(pool->second.used, &copy);
    pool->second.free.push_back(&copy);
}

void MonoPoolMgr::Destroy(Pool& pool) {
    for (auto* copies : {&pool.free, &pool.used}) {
        for (auto& copy : *copies) {
            if (copy) copy->Host().Destroy();
        }
    }
}

void MonoPoolMgr::DestroyFromPool(const std::string& key) {
    auto pool = mPool.find(key);
    if (pool == mPool.end()) return;
    Destroy(pool->second);
    mPool.erase(pool);
}

void MonoPoolMgr::ClearPool() {
    for (auto& [key, pool] : mPool) Destroy(pool);
    mPool.clear();
}

Task<> ParticleAutoDisable::Disable(ParticleAutoDisable* self) {
    // Delay counts in milliseconds, so a DisableTime of 1.5 waits 1500.
    co_await Delay(self->DisableTime * 1000);
    // For a pooled copy this is also its return, through PooledCopy::OnHide.
    self->SetActive(false);
}
