#include "game/boot/Splash.h"

#include "game/core/app/AppManager.h"

void Splash::OnStart() {
    life.Run(AppManager::I().StartProcess());
}
