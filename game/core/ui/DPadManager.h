// The virtual joystick. While a finger rests on the battlefield, a pad shows under it, and its stick steers the
// selected hero. The lobby starts the steering, and lifting the finger ends it.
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
    void Forget();

    // The ring, whose width is how far the stick can go, and the stick on it.
    Ref<RectTransform> mRTDPad, mRTDStick;
    bool mIsPause = false;
    // Set while a touch is steering, or the next one will.
    bool mIsActive = false;
    // The id of the steering finger. Other fingers may press skills meanwhile.
    std::optional<int> mFinger;
};
