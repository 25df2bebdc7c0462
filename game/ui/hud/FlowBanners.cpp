#include "game/ui/hud/FlowBanners.h"

#include "engine/ui/Image.h"
#include "game/core/ui/UIBase.h"
#include "game/userdata/queries/Pictures.h"

static Task<> HideSoon(Component* banner) {
    co_await Delay(1200);
    banner->SetActive(false);
}

void FlowBanner::OnShow() {
    shown.Run(HideSoon(this));
}

void StageWavePopup::SetWave(int wave) {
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

// A run of a content mode begins.
class ContentStartPopup : public UIBase {
    COMPONENT(ContentStartPopup, img_content, img_start)
    ACTIONS(ContentStartPopup, SetInfo)

public:
    // Takes the number of the content.
    void SetInfo(int tid) {
        // These share the pictures of the space police.
        bool isShared = tid == 51 || (tid >= 100 && tid <= 104) || tid == 500;
        int art = isShared ? 5 : tid;
        const std::string folder = "01_Contents/Global/Common/ContentStart/RES/Bundle/Textures/";
        img_content->sprite = LoadPicture(folder + "content_battle_", art);
        img_start->sprite = LoadPicture(folder + "content_start_", art);
        mTimer.End();
        mTimer.Run(HideSoon(this));
    }

private:
    Ref<Image> img_content, img_start;
    Scope mTimer;
};
