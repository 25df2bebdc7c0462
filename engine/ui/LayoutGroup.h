// Places the children of an element: in a row, in a column, in a grid. Children that don't name their size take what
// their content needs, and those without content share the room that is left over.
#pragma once

#include <span>

#include "engine/ui/RectTransform.h"

class LayoutGroup : public Component {
    COMPONENT(LayoutGroup, padding, spacing, align)

public:
    using Needs = RectTransform;
    // A child along one axis, seen from left to right or from top to bottom.
    struct Item {
        RectTransform* rect;
        float wanted;         // with its margins; negative when any size will do
        bool fixed;           // the child sets its own size
        float before, after;  // margins
        float at = 0, size = 0;
    };

    Edges padding;
    float spacing = 0;
    // Where the children stand in the room that they don't fill; "stretch" makes them as wide or high as the element.
    Anchor align;

    // The size that the children need along the axis (0 is x, 1 is y), or a negative number when they fill any.
    virtual float Measure(int axis, std::span<const Item> items) = 0;
    // Sets `at` and `size` of every child in an element of this size.
    virtual void Place(int axis, std::span<Item> items, float size) = 0;

protected:
    // Padding at the start of an axis and at its end.
    float Before(int axis) const { return axis == 0 ? padding.left : padding.top; }
    float After(int axis) const { return axis == 0 ? padding.right : padding.bottom; }
    // Aligns one child between the paddings, independently of the others.
    void PlaceAcross(int axis, Item& item, float size) const;
    float MeasureAcross(int axis, std::span<const Item> items) const;
};

// Lays out the children one after the other. Base class of Row and Column.
class Stack : public LayoutGroup {
    COMPONENT(Stack)

public:
    float Measure(int axis, std::span<const Item> items) override;
    void Place(int axis, std::span<Item> items, float size) override;

protected:
    // The axis along which the children follow each other.
    virtual int Axis() const = 0;
};

// From left to right.
class Row : public Stack {
    COMPONENT(Row)

public:
    Row() { FromText("left", align); }

private:
    int Axis() const override { return 0; }
};

// From top to bottom.
class Column : public Stack {
    COMPONENT(Column)

public:
    Column() { FromText("top", align); }

private:
    int Axis() const override { return 1; }
};

// Cells of one size, row by row from the upper left.
class Grid : public LayoutGroup {
    COMPONENT(Grid, columns, cellWidth, cellHeight, lineSpacing)

public:
    Grid() { FromText("top left", align); }

    // With 0, as many columns as fit.
    int columns = 0;
    // Automatic: the columns share the width, the highest child sets the height.
    float cellWidth = RectTransform::automatic, cellHeight = RectTransform::automatic;
    // Between two lines; automatic is the same as `spacing`.
    float lineSpacing = RectTransform::automatic;

    float Measure(int axis, std::span<const Item> items) override;
    void Place(int axis, std::span<Item> items, float size) override;

private:
    float LineSpacing() const { return lineSpacing >= 0 ? lineSpacing : spacing; }
    int Columns(size_t items) const;
    float CellHeight(std::span<const Item> items) const;

    float mWidth = 0;
};
