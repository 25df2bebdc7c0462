#include "game/ui/widgets/TabbedScreen.h"

// The inventory, with a page each for weapons, keepsakes, ornaments, artifacts, accessories and puzzles.
class InventoryPopup : public TabbedScreen {
    COMPONENT(InventoryPopup)

public:
    // Takes the number of a tab, 1000 to 1003 for the weapons of a hero, 2000 to 2003 for a hero's keepsakes, or
    // `decomposition`.
    void Shortcut(int index) override;

private:
    static constexpr int artifactTab = 3, decomposition = 30001;
};

void InventoryPopup::Shortcut(int index) {
    int slot = index / 1000, hero = index % 1000 + 1;
    if (slot == 0) {
        OpenTab(index);
    } else if (index == decomposition) {
        if (auto* page = OpenTab(artifactTab)) page->Call("OnClickDecomposition");
    } else if (slot <= int(eEquipSlotType::cherish) && hero <= int(ePlayerType::quillo)) {
        if (auto* page = OpenTab(slot - 1)) page->Call("OnChangeCategory", std::to_string(hero));
    }
}
