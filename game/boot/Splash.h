// Greets the player while the application starts behind it.
#pragma once

#include "engine/object/Object.h"

class Splash : public Component {
    COMPONENT(Splash)

private:
    void OnStart() override;
};
