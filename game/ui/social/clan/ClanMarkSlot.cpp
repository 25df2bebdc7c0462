/*
 * Looks up the icon and the frame separately, each by its own id.
 */
#include "game/ui/social/clan/ClanMarkSlot.h"

#include "game/userdata/queries/ClanExtension.h"

void ClanMarkSlot::SetInfo(int icon, int frame) {
    img_icon->sprite = ClanExtension::GetClanIconSprite(icon);
    img_frame->sprite = ClanExtension::GetClanIconFrameSprite(frame);
}
