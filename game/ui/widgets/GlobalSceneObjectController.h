// Stands on what only players of a global server see, or only the others.
#pragma once

#include "engine/object/Object.h"

class GlobalSceneObjectController : public Component {
    COMPONENT(GlobalSceneObjectController, activeInGlobalServer)

public:
    bool activeInGlobalServer = true;

private:
    void OnCreate() override;
};
