// A title with the stat that was rolled for it in one of the presets, or with the promotion that gives it.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"

class UserTitleSlot : public Component {
    COMPONENT(UserTitleSlot, txt_name, txt_stat, obj_lock, txt_lock, btn_lock)

public:
    // Fills a list with all titles that a promotion gives.
    static void ShowAll(Repeater& slots, int preset);

private:
    void SetInfo(int preset, int tid);

    Ref<Text> txt_name, txt_stat, txt_lock;
    Ref<Object> obj_lock;
    // Present only on the screen where the stats can be rerolled.
    std::optional<Ref<Button>> btn_lock;
};
