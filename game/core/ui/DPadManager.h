// While a finger rests on the battlefield, a pad shows under it, and its stick steers the selected hero. Each steering
// begins when the lobby says so, and ends when the finger leaves.
#pragma once

#include "engine/ui/RectTransform.h"

class DPadManager : public Component {
    COMPONENT(DPadManager, mRTDPad, mRTDStick)

private:
    void OnCreate() override;
    void OnUpdate() override;
    void Begin(Vec2 point);
    void Follow(Vec2 point);
    void End();

    // The ring, whose width is how far the stick can go, and the stick on it.
    Ref<RectTransform> mRTDPad, mRTDStick;
    bool mIsPause = false;
    // The next touch steers, or one does already.
    bool mIsActive = false;
    // The one that steers; others may press skills meanwhile.
    std::optional<int> mFinger;
    Vec2 mLast;
};
