#include "game/core/app/MonoSingleton.h"

#include "engine/device/Log.h"

void KeepSingleInstance(Object& host) {
    // The first scene of the world holds what is kept.
    bool isKept = host.GetScene() == World::I().Scenes().front();
    if (host.Parent() && !isKept)
        return Log::Error("the single instance {} has a parent, so it goes with its scene", host.Path());
    host.KeepThroughLoads();
}
