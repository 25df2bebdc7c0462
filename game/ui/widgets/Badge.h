// The red mark on the corner of a button or a tab, with the number of things that wait behind it.
#pragma once

#include "engine/ui/Text.h"

class Badge : public Component {
    COMPONENT(Badge, label)

public:
    using Needs = RectTransform;

    // Hidden while there are none.
    void SetCount(int64_t count) {
        label->text = count > 99 ? "99+" : std::to_string(count);
        SetActive(count > 0);
    }

private:
    Ref<Text> label;
};
