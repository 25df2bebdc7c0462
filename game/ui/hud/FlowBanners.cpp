/*
 * Sets what the banners and the curtain show; each FlowBanner starts HideSoon when shown, which
 * deactivates it after a delay.
 */
#include "game/ui/hud/FlowBanners.h"

Task<> HideSoon(Component* banner) {
    co_await Delay(1200);
    banner->SetActive(false);
}

void FlowBanner::OnShow() {
    shown.Run(HideSoon(this));
}

void StageWavePopup::SetWave(int wave) {
    // A negative wave hides both objects.
    obj_wave->SetActive(wave > 0);
    obj_boss->SetActive(wave == 0);
    txt_wave->text = std::to_string(wave);
}

void ChangeContentEffect::Play(bool stage) {
    SetActive(true);
    mAnimator->Play(stage ? "STAGE_PLAY" : "CONTENT_PLAY");
}

void ChangeContentEffect::End(bool stage) {
    mAnimator->Play(stage ? "STAGE_END" : "CONTENT_END");
}
