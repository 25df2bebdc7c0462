// Shows its object only on global servers, or only on the others. No template has one yet.
#pragma once

#include "engine/object/Object.h"

class GlobalSceneObjectController : public Component {
    COMPONENT(GlobalSceneObjectController, activeInGlobalServer)

public:
    bool activeInGlobalServer = true;

private:
    void OnCreate() override;
};
