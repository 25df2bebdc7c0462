// A clan's emblem: an icon inside a frame.
//
//     <ClanMarkSlot id="clanMark" template="01_Contents/UI/Clan/RES/Bundle/ClanMarkSlot" width="72" height="72"/>
#pragma once

#include "engine/ui/Image.h"

class ClanMarkSlot : public Component {
    COMPONENT(ClanMarkSlot, img_icon, img_frame)

public:
    using Needs = RectTransform;
    // Takes the ids of two rows of tc_clan_icon.
    void SetInfo(int icon, int frame);

private:
    Ref<Image> img_icon, img_frame;
};
