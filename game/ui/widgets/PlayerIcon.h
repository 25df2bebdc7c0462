// A player's face as others see it: the profile icon in its frame, with the shine of either.
//
//     <PlayerIcon id="playerIcon" width="72" height="72"/>
#pragma once

#include "engine/ui/Image.h"

class FxIconFrameEffect;
struct UserViewInfo;

class PlayerIcon : public Component {
    COMPONENT(PlayerIcon, img_icon, img_frame)

public:
    using Needs = RectTransform;
    void SetPlayerIcon(int64_t uid, const UserViewInfo& viewInfo);
    // The uid of the player shown.
    int64_t user_uid = 0;

private:
    Ref<Image> img_icon, img_frame;
    Ref<FxIconFrameEffect> iconFrameEffect;
};
