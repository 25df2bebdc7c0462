// Hides its object after some seconds of game time. The time goes on while the object is hidden for another reason.
#pragma once

#include "engine/object/Object.h"

class DisableWaitTime : public Component {
    COMPONENT(DisableWaitTime, waitSecond, startOnEnable)

public:
    float waitSecond = 0;
    bool startOnEnable = true;
    // Restarts the timer with this many seconds.
    void SetDisableWaitTime(int seconds) { Begin(float(seconds)); }

private:
    void OnShow() override;
    void Begin(float seconds);
    static Task<> Disable(DisableWaitTime* self, float seconds);

    bool mPlay = false;
    Scope mWait;
};
