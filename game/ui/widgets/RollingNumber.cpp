/*
 * Glides the written number towards the newest value.
 */
#include "game/ui/widgets/RollingNumber.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"

void RollingNumber::SetValue(const BigInteger& value) {
    if (value != mTo) {
        // Starting from the number on screen avoids a jump in mid-glide.
        mFrom = mWritten, mTo = value;
        mGlide.Begin(glideTime);
    }
    Write();
}

void RollingNumber::OnLateUpdate() {
    mGlide.Seen();
    if (mWritten != mTo) Write();
}

void RollingNumber::Write() {
    constexpr int steps = 100'000;
    // Halfway from 100 to 200: 200 - 100 * 50000 / 100000 = 150.
    mWritten = mTo - (mTo - mFrom) * int((1 - mGlide.Done()) * steps) / steps;
    text = LocalizeHelper::Format(
        form, allDigits ? UICommonMethod::GetThousandCommaText(mWritten) : UICommonMethod::GetResourceUnit(mWritten));
}
