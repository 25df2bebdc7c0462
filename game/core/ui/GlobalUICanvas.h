// The canvas in front of all others, with the message box and the loading covers. It outlives every scene, and gives the
// buttons, switches and screens of all of them their sounds.
#pragma once

#include "game/core/app/MonoSingleton.h"

class GlobalUICanvas : public MonoSingleton<GlobalUICanvas> {
    COMPONENT(GlobalUICanvas)

private:
    void Init() override;
};
