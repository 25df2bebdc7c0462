// The row of tabs of a screen, and a tab whose name changes its colour while it is chosen.
#pragma once

#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

// No template has one yet; the theme's tabs change their picture.
class ToggleCategory : public Component {
    COMPONENT(ToggleCategory, toggle, txt_name, color_enable, color_disable)

public:
    void SetName(const std::string& key) { txt_name->text = key; }

private:
    void OnCreate() override;

    Ref<Toggle> toggle;
    Ref<Text> txt_name;
    Color color_enable, color_disable;
};

// Begins with the first tab each time it is shown, and tells its screen so.
class ToggleController : public ToggleGroup {
    COMPONENT(ToggleController, toggles)

public:
    // Selects this tab. Every tab raises its event, even if its state didn't change.
    void ToggleChanged(int index);

private:
    void OnShow() override { ToggleChanged(0); }

    // The tabs. If the template names none, all toggles below this object.
    std::vector<Ref<Toggle>> toggles;
};
