// Turns its object for as long as it is shown.
#pragma once

#include "engine/object/Object.h"

class TweenRot : public Component {
    COMPONENT(TweenRot, mRotAxis)

public:
    // Degrees a second about each axis. The angle about an axis that doesn't turn is held at 0.
    Vec3 mRotAxis;

private:
    void OnUpdate() override;
};
