// A popup with the total stats of a collection, one line per stat. The caller supplies the title.
#pragma once

#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/AbilitySlot.h"

enum class eStatSource;

class StickerStatPopup : public UIBase {
    COMPONENT(StickerStatPopup, txt_title, stats, obj_empty)

public:
    static void Open(const std::string& title, const std::vector<Ability>& lines);
    // Opens the popup with the stats that `source` gives the player's heroes with the active presets.
    static void Open(const std::string& title, eStatSource source);

private:
    Ref<Text> txt_title;
    Ref<AbilityList> stats;
    Ref<Object> obj_empty;
};
