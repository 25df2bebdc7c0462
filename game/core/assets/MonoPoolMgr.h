// Keeps copies of what appears and disappears all the time: effects, damage numbers, monsters, short notes. A copy comes
// back by itself when it is switched off, by whomever, so classes need nothing to be pooled:
//
//     MonoPoolMgr::I().RegistPool(path, *ResourceMgr::I().Load<DamageHud>(path), 10);
//     auto* hud = MonoPoolMgr::I().Rent<DamageHud>(path, eMonoPoolGenType::autoGen);
//     hud->SetActive(true);
//
// The key of a pool is the asset path of its template.
#pragma once

#include <unordered_map>

#include "game/core/app/MonoSingleton.h"

// What a request gets when no copy is free: nothing, a new copy, or the one that has been out longest.
ENUM(eMonoPoolGenType, none, autoGen, useOldest)

// Added to every pooled copy. Returns the copy to its pool when it is deactivated.
class PooledCopy : public Component {
    COMPONENT(PooledCopy, mPoolKey)

private:
    friend class MonoPoolMgr;
    void OnHide() override;

    std::string mPoolKey;
    bool mIsFree = false;
};

class MonoPoolMgr : public MonoSingleton<MonoPoolMgr> {
    COMPONENT(MonoPoolMgr)

public:
    bool ContainsKey(const std::string& key) const { return mPool.contains(key); }

    // Makes this many copies in advance, below the parent or at the top of the scene. A key that is known stays as it is.
    void RegistPool(const std::string& key, const Object& registObj, int initCreateCnt, Object* parent = nullptr);
    void RegistPool(const std::string& key, const Component& registObj, int initCreateCnt, Object* parent = nullptr) {
        RegistPool(key, registObj.Host(), initCreateCnt, parent);
    }

    // A copy's component of this type, or null. The copy may be switched off; whoever gets it fills and shows it.
    template <class T>
    T* Rent(const std::string& key, eMonoPoolGenType genType) {
        Object* copy = Rent(key, genType);
        return copy ? copy->Get<T>() : nullptr;
    }
    Object* Rent(const std::string& key, eMonoPoolGenType genType);

    // Destroys a pool and its copies. Copies in use stay until they are deactivated, except those that the pool may
    // recycle (useOldest).
    void DestroyFromPool(const std::string& key);
    void ClearPool();

private:
    friend class PooledCopy;
    struct Pool {
        std::unique_ptr<Object> original;
        std::vector<Ref<PooledCopy>> free;  // the last one is rented first
        std::vector<Ref<PooledCopy>> used;  // copies in use that may be recycled, the oldest first
    };

    static PooledCopy& Create(const Pool& pool, Object* parent);
    void Release(PooledCopy& copy);
    static void Destroy(Pool& pool);

    std::unordered_map<std::string, Pool> mPool;
};

// Switches its object off after some seconds, as an effect that has burned down.
class ParticleAutoDisable : public Component {
    COMPONENT(ParticleAutoDisable, DisableTime)

public:
    float DisableTime = 0;  // seconds of game time

private:
    void OnShow() override { shown.Run(Disable(this)); }
    static Task<> Disable(ParticleAutoDisable* self);
};
