/*
 * Colours a tab's name by its toggle, and selects one tab of a row by index.
 */
#include "game/core/ui/ToggleCategory.h"

void ToggleCategory::OnCreate() {
    auto show = [this](bool isOn) { txt_name->color = isOn ? color_enable : color_disable; };
    toggle->changed.Add(this, show);
    show(toggle->on);
}

void ToggleController::ToggleChanged(int index) {
    auto tabs = toggles;
    if (tabs.empty()) std::ranges::copy(Host().GetAllBelow<Toggle>(true), std::back_inserter(tabs));
    for (int i = 0; i < std::ssize(tabs); ++i) tabs[size_t(i)]->SetOn(i == index, true);
    // Runs after all states are set, so that listeners see the final choice.
    for (auto& tab : tabs) {
        if (tab) tab->Tell();
    }
}
