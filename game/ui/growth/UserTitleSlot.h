// A title with the stat that was rolled for it in one preset, or with the promotion that gives it.
//
//     <UserTitleSlot template="01_Contents/UI/Growth/RES/Bundle/UserTitleSlot"/>
#pragma once

#include "engine/ui/Button.h"

class UserTitleSlot : public Component {
    COMPONENT(UserTitleSlot, txt_name, txt_stat, obj_lock, txt_lock, btn_lock)

public:
    // With the button that locks its stat, which calls OnClickStatLock above with the title.
    void SetInfo(int preset, int tid);
    // Only to look at.
    void SetInfoToPreset(int preset, int tid);

private:
    Ref<Text> txt_name, txt_stat, txt_lock;
    Ref<Object> obj_lock;
    Ref<Button> btn_lock;
};
