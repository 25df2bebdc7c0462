#include "game/core/ui/ToggleCategory.h"

void ToggleCategory::OnCreate() {
    auto show = [this](bool isOn) { txt_name->color = isOn ? color_enable : color_disable; };
    toggle->changed.Add(this, show);
    show(toggle->on);
}
