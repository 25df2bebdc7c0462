// A manager that exists exactly once. Others reach it through its class, `TimeManager::I()`: the first call finds the
// one that a scene brought along or makes one. It survives every scene load; a second copy destroys itself.
#pragma once

#include "engine/object/World.h"

// Lets the object outlive scene loads. Below a parent it would take that one's whole tree along: this is refused with a
// line in the log, and it goes with its scene.
void KeepSingleInstance(Object& host);

template <class T>
class MonoSingleton : public Component {
public:
    static T& I() {
        if (!mInstance) mInstance = World::I().Find<T>();
        // Adding the component runs its creation hook, which registers it.
        if (!mInstance) Object::New(std::string(T::Describe().name)).template Add<T>();
        return *mInstance;
    }
    // Whether it exists already; never makes one.
    static bool Exists() { return bool(mInstance); }

protected:
    void OnCreate() override {
        if (mInstance && mInstance.Get() != this) return Host().Destroy();
        mInstance = static_cast<T*>(this);
        KeepSingleInstance(Host());
        Init();
    }
    // Once, for the one that stays.
    virtual void Init() {}

private:
    static inline Ref<T> mInstance;
};
