// UI elements that stand in the world, such as a name and a health bar above a unit, or a damage number. They are
// anchored to this object's position, and its scale converts their units to world units. They can't be pressed.
#pragma once

#include "engine/draw/WorldDrawable.h"
#include "engine/ui/UiLayout.h"

class WorldCanvas : public WorldDrawable {
    COMPONENT(WorldCanvas)

public:
    void Paint(Painter& painter) override;
    bool PaintsAllBelow() const override { return true; }

private:
    UiLayout mLayout;
};
