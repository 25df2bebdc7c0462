/*
 * Sets the text at once and lets the bar glide to the new value.
 */
#include "game/ui/widgets/ProgressBar.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"

void ProgressBar::SetValue(const BigInteger& reached, const BigInteger& goal, int64_t item) {
    if (std::exchange(mItem, item) != item) mGlide.Reset();
    // The percentage is rounded down to two decimals, so that it doesn't reach 100 too early.
    constexpr int steps = 10'000;
    // 1 of 3 gives 3333 steps, shown as 33.33. The comparisons come first, so a goal of 0 is never
    // divided by.
    int64_t part = reached >= goal ? steps : reached <= 0 ? 0 : (reached * steps / goal).ToInt64();
    label->text = LocalizeHelper::Format(form, UICommonMethod::GetResourceUnit(reached),
                                         UICommonMethod::GetResourceUnit(goal), double(part) * 100 / steps);
    float to = float(part) / steps;
    if (to == mTo) return;
    // Starts from the present fill, so a change during a glide causes no jump.
    mFrom = bar->amount, mTo = to;
    mGlide.Begin(glideTime);
    Fill();
}

void ProgressBar::OnLateUpdate() {
    mGlide.Seen();
    Fill();
}

void ProgressBar::Fill() {
    bar->amount = std::lerp(mFrom, mTo, mGlide.Done());
}
