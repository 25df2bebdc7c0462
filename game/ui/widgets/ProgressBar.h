// How much of something is reached: a bar that glides to its value, with a text on it.
//
//     <ProgressBar id="exp" paint="gold" form="{2:0.##}%"/>
#pragma once

#include "engine/math/BigInteger.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/widgets/Glide.h"

class ProgressBar : public Component {
    COMPONENT(ProgressBar, form, glideTime, bar, label)

public:
    using Needs = RectTransform;
    // Its text: {0} is what is reached, {1} the goal, {2} the percentage. May be empty.
    std::string form = "{0} / {1}";
    float glideTime = 0.35f;

    // Without a goal the bar is full. Where one bar shows several things in turn, `item` tells them apart: the bar doesn't
    // glide from the value of one to that of another.
    void SetValue(const BigInteger& reached, const BigInteger& goal, int64_t item = 0);
    // How much of the bar is filled just now, from 0 to 1.
    float Filled() const { return bar->amount; }

private:
    void OnLateUpdate() override;
    void OnHide() override { mGlide.Reset(); }
    void Fill();

    Ref<Image> bar;
    Ref<Text> label;
    int64_t mItem = 0;
    float mFrom = 0, mTo = 0;
    Glide mGlide;
};
