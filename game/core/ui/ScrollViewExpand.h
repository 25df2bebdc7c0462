// Arrows beside a list that scrolls sideways; each shows while there is more in its direction. No template has them
// yet.
#pragma once

#include "engine/ui/ScrollView.h"

class ScrollViewExpand : public Component {
    COMPONENT(ScrollViewExpand, obj_prev, obj_next)
    ACTIONS(ScrollViewExpand, OnValueChanged)

public:
    // Called by the list: 0 at its start and 1 at its end.
    void OnValueChanged(Vec2 position);

private:
    Ref<Object> obj_prev, obj_next;
};
