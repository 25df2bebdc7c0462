// Remembers which item each cell of a list shows. A cell that is filled again with the same item goes on as it was: a
// finger may stay on it, its bars glide. One that gets another item begins anew, as if it had just been shown, so that a
// press never lands on something else than it began on. Items that can't be compared always count as others.
#pragma once

#include <any>
#include <concepts>
#include <map>

class Object;

class ShownItems {
public:
    // To be called before the cell is shown and filled.
    template <class Item>
    void Give(Object& cell, const Item& item) {
        if constexpr (std::equality_comparable<Item>) {
            std::any& shown = mItems[&cell];
            if (auto* before = std::any_cast<Item>(&shown); before && *before == item) return;
            shown = item;
        }
        Vacate(cell);
    }
    // Hides the cell and takes its presses back.
    static void Vacate(Object& cell);

private:
    std::map<const Object*, std::any> mItems;
};
