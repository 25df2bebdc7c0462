// A short list without scrolling: its first child is cloned once for each item. A row, column or grid on the same
// object places them.
//
//     <Row id="rewards" with="Repeater" spacing="8"><ItemSlot style="slot_small"/></Row>
//
//     rewards->Show<ItemSlot>(things, [](ItemSlot& slot, const Thing& thing) { slot.Show(LookOf(thing)); });
#pragma once

#include <stdexcept>

#include "engine/object/Object.h"
#include "engine/ui/ShownItems.h"

class Repeater : public Component {
    COMPONENT(Repeater)

public:
    // Calls `fill` with each item and the widget of its cell.
    template <class Widget, class Items, class Fill>
    void Show(const Items& items, Fill fill) {
        size_t index = 0;
        for (const auto& item : items) {
            Object& cell = Cell(index++);
            mShown.Give(cell, item);
            cell.SetActive(true);
            auto* widget = cell.GetBelow<Widget>(true);
            if (!widget) throw std::logic_error(Path() + ": the cell has no widget of its class");
            fill(*widget, item);
        }
        HideFrom(index);
    }
    // Shows `count` cells without filling them, for stars and dots.
    void SetCount(int count);

private:
    Object& Cell(size_t index);
    void HideFrom(size_t index);

    std::unique_ptr<Object> mPattern;  // an unfilled copy of the first child
    ShownItems mShown;
};
