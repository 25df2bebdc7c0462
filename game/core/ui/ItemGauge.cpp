/*
 * Keeps a slider, its text and the owner's callback in step. The true maximum lives in mMaxCount
 * beside the slider's float, and Value() returns it when the slider is at its end. Both setters
 * finish with ChangeSlider, which rewrites the text and then calls the owner.
 */
#include "game/core/ui/ItemGauge.h"

#include "game/core/ui/UICommonMethod.h"

void ItemGauge::SetItemGauge(int64_t max, int64_t min, int64_t curValue, bool defaultMax, const std::string& prefix,
                             Callback<> callback) {
    // The maximum is at least 1, even for a player who has none, and `min` never lies above it.
    max = std::max<int64_t>(max, 1);
    min = std::min(min, max);
    mMaxCount = max;
    slider->min = float(min);
    slider->max = float(max);
    // With `max` 10, `min` 0 and `curValue` 0 this gives 10 if `defaultMax` is set, otherwise 1.
    int64_t start = curValue >= 1 ? curValue : defaultMax ? max : min + 1;
    slider->SetValue(float(start), true);
    mPrefix = prefix;
    mOnValueChanged = std::move(callback);
    ChangeSlider();
}

void ItemGauge::LimitTo(int64_t max) {
    max = std::max<int64_t>(max, 1);
    if (max >= mMaxCount) return;
    // Limited to 30, a choice of 40 out of 50 becomes 30, while a choice of 20 stays.
    int64_t chosen = std::min(Value(), max);
    mMaxCount = max;
    slider->max = float(max);
    slider->SetValue(float(chosen), true);
    ChangeSlider();
}

static int Whole(int64_t value) {
    // Larger amounts stop at the greatest int rather than wrapping around to a wrong number.
    return int(std::min<int64_t>(value, std::numeric_limits<int>::max()));
}

int ItemGauge::GetCurrentValue() const {
    return Whole(Value());
}

int ItemGauge::GetMaxValue() const {
    return Whole(mMaxCount);
}

void ItemGauge::ChangeSlider() {
    std::string prefix = mPrefix.empty() ? "" : mPrefix + " : ";
    txt_use_cnt->text =
        prefix + UICommonMethod::GetResourceUnit(Value()) + " / " + UICommonMethod::GetResourceUnit(mMaxCount);
    mOnValueChanged();
}

void ItemGauge::OnClickMinus() {
    slider->SetValue(slider->value - 1);
}

void ItemGauge::OnClickPlus() {
    slider->SetValue(slider->value + 1);
}
