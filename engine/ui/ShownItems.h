// Remembers which item each cell of a list shows. A cell that is refilled with the same item keeps its state, such as a
// press or a running animation. A cell that gets another item is reset as if it had just been shown, so that a press
// can't end on another item than it began on. Items therefore need an operator==.
#pragma once

#include <any>
#include <concepts>
#include <map>

class Object;

class ShownItems {
public:
    // To be called before the cell is shown and filled.
    template <std::equality_comparable Item>
    void Give(Object& cell, const Item& item) {
        std::any& shown = mItems[&cell];
        if (auto* before = std::any_cast<Item>(&shown); before && *before == item) return;
        shown = item;
        Vacate(cell);
    }
    // Hides the cell and cancels the presses on it.
    static void Vacate(Object& cell);

private:
    std::map<const Object*, std::any> mItems;
};
