/*
 * Switches each arrow off once the list reaches that end.
 */
#include "game/core/ui/ScrollViewExpand.h"

void ScrollViewExpand::OnValueChanged(Vec2 position) {
    obj_prev->SetActive(position.x > 0);
    obj_next->SetActive(position.x < 1);
}
