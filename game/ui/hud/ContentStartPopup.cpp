#include "engine/ui/Image.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/hud/FlowBanners.h"
#include "game/userdata/queries/Pictures.h"

// The banner that announces the start of a fight in a content mode.
class ContentStartPopup : public UIBase {
    COMPONENT(ContentStartPopup, img_content, img_start)
    ACTIONS(ContentStartPopup, SetInfo)

public:
    // `tid` is the number of the content.
    void SetInfo(int tid) {
        // These contents use the pictures of the space police.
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
