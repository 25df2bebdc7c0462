#include "game/core/app/MonoSingleton.h"

#include "engine/device/Log.h"

void KeepSingleInstance(Object& host) {
    // Objects that outlive a change of scenes are in the world's first scene.
    bool isKept = host.GetScene() == World::I().Scenes().front();
    if (host.Parent() && !isKept)
        return Log::Error("the single instance {} has a parent, so it goes with its scene", host.Path());
    host.KeepThroughLoads();
}
