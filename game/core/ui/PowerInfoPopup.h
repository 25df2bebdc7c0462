// Shows the heroes' combat power and how much it rose or fell, and hides itself afterwards.
#pragma once

#include "engine/ui/Text.h"

class PowerInfoPopup : public Component {
    COMPONENT(PowerInfoPopup, obj_up, obj_down, txt_power, txt_diff)
    ACTIONS(PowerInfoPopup, End)

public:
    static constexpr const char* path = "01_Contents/UI/Dungeon/RES/Bundle/PowerInfoPopup";

    void Show(const std::string& power, const std::string& diff, bool up);
    // Called by its animation.
    void End() { SetActive(false); }

private:
    Ref<Object> obj_up, obj_down;
    Ref<Text> txt_power, txt_diff;
};
