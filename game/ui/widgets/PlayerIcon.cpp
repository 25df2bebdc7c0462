/*
 * Fills in a player's icon, frame and shine.
 */
#include "game/ui/widgets/PlayerIcon.h"

#include "game/ui/widgets/FxIconFrameEffect.h"
#include "game/userdata/queries/UserInfoExtension.h"

void PlayerIcon::SetPlayerIcon(int64_t uid, const UserViewInfo& viewInfo) {
    user_uid = uid;
    img_icon->sprite = UserInfoExtension::GetPlayerIconSprite(viewInfo.viewPlayerIconTid);
    int frame = viewInfo.viewPlayerIconFrameTid;
    img_frame->SetActive(frame > 0);
    if (frame > 0) img_frame->sprite = UserInfoExtension::GetPlayerIconFrameSprite(frame);
    // The frame's effect goes before the icon's: frame 12 with icon 5 asks for 12, and without a
    // frame for 5.
    FxIconFrameEffect::ShowOn(Host(), iconFrameEffect, frame > 0 ? frame : viewInfo.viewPlayerIconTid);
}
