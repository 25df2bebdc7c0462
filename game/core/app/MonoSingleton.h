// A manager that exists exactly once. Others reach it through its class, `TimeManager::I()`: the first call finds the
// one that a scene brought along or makes one. It survives every scene load; a second copy destroys itself.
#pragma once

#include "engine/object/World.h"

// Makes the object survive scene loads. For an object with a parent this would keep the whole tree, so it is refused
// with a line in the log, and the object is destroyed with its scene.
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
    // Called once, on the instance that is kept.
    virtual void Init() {}

private:
    static inline Ref<T> mInstance;
};
