// Base class of the components that are drawn in the world, such as sprites. The camera draws layer by layer, within a
// layer by the height of the feet (who stands lower stands in front), and the parts of one unit, which stand on the
// same feet, by their order. What belongs to no unit sorts by its order first: the ground lies below all that stands on
// it.
#pragma once

#include "engine/draw/Painter.h"
#include "engine/draw/SortingLayer.h"
#include "engine/object/Object.h"

class WorldDrawable : public Component, public Drawable {
    COMPONENT(WorldDrawable, layer, order)

public:
    SortingLayer layer;
    int order = 0;
};

// Marks an object whose parts are drawn as one unit: they all sort by the height at which this object stands. Under a
// canvas it keeps its parts together at its place among the elements.
class SortingGroup : public Component, public Drawable {
    COMPONENT(SortingGroup)

public:
    void Paint(Painter& painter) override;
    bool PaintsAllBelow() const override { return true; }
};

// Paints everything in the loaded scenes except UI elements.
void PaintWorld(Painter& painter);
