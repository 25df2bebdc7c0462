// What the founding, the settings and the lobby of a clan share: the choice of an emblem, the check of the introduction
// and the question before leaving.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/ListAdapter.h"
#include "game/tables/ClanTables.h"
#include "game/ui/social/clan/ClanMarkSlot.h"

// One icon or frame in the grid of a ClanMarkPicker.
class ClanMarkCell : public Component {
    COMPONENT(ClanMarkCell, img_part, obj_select, obj_none)
    ACTIONS(ClanMarkCell, OnClickSlot)

public:
    void SetInfo(const Shared<const tc_clan_icon>& part);
    void OnClickSlot();

private:
    Ref<Image> img_part;
    Ref<Object> obj_select, obj_none;
    Shared<const tc_clan_icon> mPart;
};
LIST_ADAPTER(ClanMarkGridAdapter, Shared<const tc_clan_icon>, ClanMarkCell);

// A preview of an emblem above a grid of all icons or all frames. It only reports taps; its screen decides what is shown.
class ClanMarkPicker : public Component {
    COMPONENT(ClanMarkPicker, clanMark, scrollView)
    ACTIONS(ClanMarkPicker, OnChangeMark)

public:
    // The player tapped an icon or a frame other than the one shown.
    Event<void(const tc_clan_icon& part)> picked;

    // Shows the emblem in the preview and marks its parts in the grid.
    void Show(int icon, int frame);
    bool IsShown(const tc_clan_icon& part) const { return part.TID == (part.IsFrame() ? mFrame : mIcon); }
    // Lists the icons (0) or the frames (1).
    void OnChangeMark(int type);

private:
    Ref<ClanMarkSlot> clanMark;
    Ref<ClanMarkGridAdapter> scrollView;
    int mIcon = 0, mFrame = 0;
};

// Whether a clan may introduce itself with this text. If not, the player is told why.
bool CheckClanNotice(const std::string& notice);
// Asks the player whether to leave the clan, and leaves it on a yes.
void AskToLeaveClan();
