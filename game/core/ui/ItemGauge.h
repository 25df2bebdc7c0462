// Chooses how many of something: a slider with a button at either end and a text that says the number.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

class ItemGauge : public Component {
    COMPONENT(ItemGauge, txt_use_cnt, slider)
    ACTIONS(ItemGauge, ChangeSlider, OnClickMinus, OnClickPlus)

public:
    // Starts at `curValue`. If that is below 1, starts at `max` with `defaultMax` and otherwise at `min` + 1. The
    // callback is called now and on every change.
    void SetItemGauge(int64_t max, int64_t min, int64_t curValue, bool defaultMax, const std::string& prefix,
                      Callback<> callback);
    // Lowers the maximum, for when the player can no longer have as many.
    void LimitTo(int64_t max);
    int GetCurrentValue() const;
    int GetMaxValue() const;

    // Called by the slider and the buttons.
    void ChangeSlider();
    void OnClickMinus();
    void OnClickPlus();

private:
    Ref<Text> txt_use_cnt;
    Ref<Slider> slider;
    Callback<> mOnValueChanged;
    // The slider's float is exact only up to some millions, so the maximum is kept separately.
    int64_t Value() const { return slider->value >= slider->max ? mMaxCount : int64_t(slider->value); }

    std::string mPrefix;
    int64_t mMaxCount = 0;
};
