// Where an element of a screen stands: a rectangle held by anchors to its parent's. Templates need few numbers:
//
//     anchor="top right" width="200" margin="10"     its own size, ten units from that corner
//     anchor="stretch top" height="80"               from side to side along the upper edge
//
// An element that doesn't name its size takes what its content needs, and one without content fills its parent. Rows,
// columns and grids place their children themselves.
#pragma once

#include "engine/object/Object.h"

// The place in the parent that holds an element, as parts of the parent's size, and the element's own point that is held
// there. Where `min` and `max` differ, the element spans the distance between them.
//
// As text: "center", "left", "top right", ..., "stretch", "stretch top", "stretch left", ..., or the six numbers.
struct Anchor {
    Vec2 min{0.5f, 0.5f}, max{0.5f, 0.5f}, pivot{0.5f, 0.5f};

    bool operator==(const Anchor&) const = default;
};
std::string ToText(const Anchor& anchor);
bool FromText(std::string_view text, Anchor& anchor);

// Distances from the four edges; one number stands for all of them, two for the sides and for bottom and top.
struct Edges {
    float left = 0, bottom = 0, right = 0, top = 0;

    Edges() = default;
    Edges(float all) : Edges(all, all) {}
    Edges(float sides, float ends) : Edges(sides, ends, sides, ends) {}
    Edges(float left, float bottom, float right, float top) : left(left), bottom(bottom), right(right), top(top) {}
    bool operator==(const Edges&) const = default;
    float Width() const { return left + right; }
    float Height() const { return bottom + top; }
};
std::string ToText(const Edges& edges);
bool FromText(std::string_view text, Edges& edges);

class RectTransform final : public Component {
    COMPONENT(RectTransform, anchor, position, width, height, margin, grow, outsideLayout, placed)

public:
    static constexpr float automatic = -1;

    Anchor anchor;
    // Moves the element from where its anchor holds it.
    Vec2 position;
    float width = automatic, height = automatic;
    Edges margin;
    // In a row or column: its share of the room that is left over.
    float grow = 0;
    // If set, the parent row, column or grid ignores the element, and its anchor places it.
    bool outsideLayout = false;

    // The position that the last layout gave the object. Any difference from it is a later move, such as an animation.
    // Clones copy it.
    Vec2 placed;

    void SetSize(Vec2 size) { width = size.x, height = size.y; }

    // The rectangle around the object's place, as the last layout made it; units of the canvas.
    Rect Area() const { return {-mSize.x * anchor.pivot.x, -mSize.y * anchor.pivot.y, mSize.x, mSize.y}; }
    Vec2 Size() const { return mSize; }

private:
    friend class UiLayout;
    Vec2 mSize;
};
