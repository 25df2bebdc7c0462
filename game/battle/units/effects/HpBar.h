// The bar above a unit. It shows when the hit points change, and goes again after a while.
#pragma once

#include "engine/object/Object.h"

class HpBar : public Component {
    COMPONENT(HpBar, mHpGageTF, mTagetShowTime)

public:
    void ShowHp(float rate);
    void SetColor(Color color);

private:
    void OnLateUpdate() override;

    Ref<Object> mHpGageTF;
    float mTagetShowTime = 1;  // seconds that the bar stays visible; negative for always
    float mShowTime = 0;
};
