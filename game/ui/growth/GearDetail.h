// One weapon, keepsake or accessory in full: its name, its level and what it gives. The screen's buttons stand below.
#pragma once

#include "game/ui/growth/GainLine.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/ThingSlot.h"

struct GearStats;
struct tc_ruzaz_equipment;

class GearDetail : public Component {
    COMPONENT(GearDetail, slotInfo, text_name, text_enchant, obj_equiped, obj_not_owned, levels, gains)

public:
    void Show(const Thing& thing, const GearStats& stats, int level, int top);
    // Shows it at the player's current level.
    void Show(const tc_ruzaz_equipment& accessory);
    // The object over which upgrade effects play.
    Object& Icon() { return slotInfo->Host(); }

private:
    Ref<ThingSlot> slotInfo;
    Ref<Text> text_name, text_enchant;
    Ref<Object> obj_equiped, obj_not_owned;
    Ref<ProgressBar> levels;
    Ref<GainList> gains;
};
