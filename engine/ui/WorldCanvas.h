// Elements of screens that stand in the world: a name and a bar above a unit, a number that flies off it. They are held
// around the place of this object, which has no size; its scale says how large a unit of theirs is in the world. Nobody
// can press them.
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
