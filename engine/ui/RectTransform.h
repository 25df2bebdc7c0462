// Where an element of a screen stands: a rectangle held by anchors to its parent's. The anchors are parts of the
// parent's size; where both meet, `size` is the element's own size, where they differ it is what is added to the
// distance between them. `position` moves the pivot from its place between the anchors. Rows, columns and grids set the
// position and size of their children themselves.
#pragma once

#include "engine/object/Object.h"

class RectTransform : public Component {
    COMPONENT(RectTransform, anchorMin, anchorMax, pivot, position, size)

public:
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 position;
    Vec2 size{100, 100};

    // The rectangle around the pivot, as the last layout made it; units of the canvas.
    Rect Area() const { return {-mSize.x * pivot.x, -mSize.y * pivot.y, mSize.x, mSize.y}; }
    Vec2 Size() const { return mSize; }

private:
    friend class UiLayout;
    Vec2 mSize;
};
