#include "game/battle/units/Battlefield.h"

// AppManager forgets its scene managers as soon as another scene is requested, but the fight continues until the end of
// that frame.
static Ref<Battlefield> loaded;

Battlefield* Battlefield::Find() {
    return loaded.Get();
}

void Battlefield::RunScene() {
    SceneManagerBase::RunScene();
    loaded = this;
}

void Battlefield::OnDestroyed() {
    if (loaded == this) loaded = nullptr;
    SceneManagerBase::OnDestroyed();
}
