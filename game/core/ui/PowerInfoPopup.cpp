/*
 * Fills the popup with ready-made texts; `up` alone picks the visible object and green or red.
 */
#include "game/core/ui/PowerInfoPopup.h"

void PowerInfoPopup::Show(const std::string& power, const std::string& diff, bool up) {
    obj_up->SetActive(up);
    obj_down->SetActive(!up);
    txt_power->text = power;
    txt_diff->text = diff;
    txt_diff->color = up ? Color(0.48f, 0.91f, 0.35f) : Color(1, 0.48f, 0.44f);
}
