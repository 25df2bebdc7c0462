// A number that counts up or down to its new value, so that the player sees it change.
//
//     <RollingNumber id="txt_power" style="number" form="Lv.{0}"/>
#pragma once

#include "engine/math/BigInteger.h"
#include "engine/ui/Text.h"
#include "game/ui/widgets/Glide.h"

class RollingNumber : public Text {
    COMPONENT(RollingNumber, form, allDigits, glideTime)

public:
    RollingNumber() { localize = false; }

    // The text around it.
    std::string form = "{0}";
    // Writes all digits. Otherwise millions and beyond are shortened with a unit letter.
    bool allDigits = false;
    float glideTime = 0.5f;

    void SetValue(const BigInteger& value);

private:
    void OnLateUpdate() override;
    void OnHide() override { mGlide.Reset(); }
    void Write();

    BigInteger mFrom, mTo, mWritten;
    Glide mGlide;
};
