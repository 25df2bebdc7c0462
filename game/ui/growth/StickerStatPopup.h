// What a collection gives in all, a line for each stat, under a title of the asker's.
#pragma once

#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/AbilitySlot.h"

enum class eStatSource;

class StickerStatPopup : public UIBase {
    COMPONENT(StickerStatPopup, txt_title, stats, obj_empty)

public:
    static void Open(const std::string& title, const std::vector<Ability>& lines);
    // With the stats that this source gives the player's heroes now.
    static void Open(const std::string& title, eStatSource source);

private:
    Ref<Text> txt_title;
    Ref<AbilityList> stats;
    Ref<Object> obj_empty;
};
