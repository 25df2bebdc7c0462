// The shine on the frame of a profile icon.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Image.h"

class FxIconFrameEffect : public Component {
    COMPONENT(FxIconFrameEffect, img_effect, animator_effect)

public:
    // Shows the shine of the profile icon with this id. Many icons have none.
    void SetInfo(int tid);
    // Like SetInfo, but creates `effect` below `host` only when an icon first needs it.
    static void ShowOn(Object& host, Ref<FxIconFrameEffect>& effect, int tid);
    void HideEffect() { Show(0); }

private:
    void OnShow() override { Show(mEffect); }
    void Show(int effect);
    static Task<> Play(FxIconFrameEffect* self);

    Ref<Image> img_effect;
    Ref<Animator> animator_effect;
    int mEffect = 0;
};
