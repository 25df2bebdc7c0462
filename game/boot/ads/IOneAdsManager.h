// The advertisements of the build for the ONE store: a video that is loaded when it is first asked for, and that earns its
// reward when it closes.
#pragma once

#include "game/core/app/IAdsManager.h"

class IOneAdsManager : public IAdsManager {
    COMPONENT(IOneAdsManager)

private:
    void OnCreate() override;
    void ShowAd() override;
    Task<> ShowAdMax();

    // Set while a request to show the video waits for it to load.
    bool mIsBeginAd = false;
};
