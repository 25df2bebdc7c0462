/*
 * Takes presses back from a list's cell while it is still active, then deactivates it.
 */
#include "engine/ui/ShownItems.h"

#include "engine/ui/Input.h"

void ShownItems::Vacate(Object& cell) {
    Input::TakeBackPresses(cell);
    cell.SetActive(false);
}
