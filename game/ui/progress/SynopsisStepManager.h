#pragma once

#include "game/ui/progress/StoryScreen.h"

// A page of the synopsis.
class SynopsisStepSub : public Component {
    COMPONENT(SynopsisStepSub, completeWaitDelaySecond)

public:
    // Seconds until the page can be turned.
    int completeWaitDelaySecond = 0;
};

// The opening story, in pages that the player turns.
class SynopsisStepManager : public StoryScreen {
    COMPONENT(SynopsisStepManager, Step, img_arrow)
    ACTIONS(SynopsisStepManager, OnClickNext)

public:
    void SetCompleteCallback(Callback<> callback) { _completeCallback = std::move(callback); }
    void OnClickNext();

private:
    void OnShow() override {
        StoryScreen::OnShow();
        shown.Run(OnStep(0));
    }
    Task<> OnStep(size_t idx);

    std::vector<Ref<SynopsisStepSub>> Step;
    Ref<Object> img_arrow;
    size_t targetIdx = 0;
    Callback<> _completeCallback;
};
