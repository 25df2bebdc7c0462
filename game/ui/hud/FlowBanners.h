// The banners that show briefly during a fight and take no input, and the curtain that covers the field while it
// changes.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Text.h"

// Hides a banner after the short time for which all banners show.
Task<> HideSoon(Component* banner);

// Hides its object a moment after it was shown.
class FlowBanner : public Component {
    COMPONENT(FlowBanner)

protected:
    void OnShow() override;
};

// The banner for a cleared stage.
class StageClearPopup : public FlowBanner {
    COMPONENT(StageClearPopup)
};

// The banner that announces a wave or the boss.
class StageWavePopup : public FlowBanner {
    COMPONENT(StageWavePopup, obj_wave, obj_boss, txt_wave)

public:
    // Counted from 1; 0 is the boss.
    void SetWave(int wave);

private:
    Ref<Object> obj_wave, obj_boss;
    Ref<Text> txt_wave;
};

// Covers the field while the heroes go to another stage, or into a content mode.
class ChangeContentEffect : public Component {
    COMPONENT(ChangeContentEffect, mAnimator)
    ACTIONS(ChangeContentEffect, EndAni)

public:
    void Play(bool stage);
    void End(bool stage);
    void EndAni() { SetActive(false); }

private:
    Ref<Animator> mAnimator;
};
