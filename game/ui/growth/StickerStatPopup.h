// A popup with the total stats of a collection, one line per stat. The caller supplies the title.
#pragma once

#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/AbilitySlot.h"

enum class eStatSource;

class StickerStatPopup : public UIBase {
    COMPONENT(StickerStatPopup, txt_title, stats, obj_empty)

public:
    // The lines are read again when the player's state changes, as a reply may come after the popup has opened.
    static void Open(const std::string& title, std::function<std::vector<Ability>()> read);
    // Opens the popup with the stats that `source` gives the player's heroes with the active presets.
    static void Open(const std::string& title, eStatSource source);

private:
    void Refresh();

    Ref<Text> txt_title;
    Ref<AbilityList> stats;
    Ref<Object> obj_empty;
    std::function<std::vector<Ability>()> mRead;
};
