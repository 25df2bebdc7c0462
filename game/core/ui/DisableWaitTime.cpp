/*
 * Keeps a single wait in mWait, and hides the object when it runs out.
 */
#include "game/core/ui/DisableWaitTime.h"

void DisableWaitTime::OnShow() {
    // Showing the object again doesn't restart a wait that is still running.
    if (startOnEnable && !mPlay) Begin(waitSecond);
}

void DisableWaitTime::Begin(float seconds) {
    mPlay = true;
    // An earlier wait would otherwise hide the object too soon.
    mWait.End();
    mWait.Run(Disable(this, seconds));
}

Task<> DisableWaitTime::Disable(DisableWaitTime* self, float seconds) {
    // Delay takes milliseconds.
    co_await Delay(seconds * 1000);
    // Cleared so that the next showing can start a new wait.
    self->mPlay = false;
    self->SetActive(false);
}
