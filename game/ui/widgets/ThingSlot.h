// The cells of all lists of things: heroes, butlers, gear, ornaments, accessories, artifacts, puzzle pieces. A Thing is
// what a cell shows, read from the player's state; a screen may adjust it before passing it to the list.
//
//     <ThingGrid id="things"/>      void Choose(int tid);
//
//     things->Show(Thing::OfAll(rows), chosen->TID);
#pragma once

#include <set>

#include "game/ui/widgets/RewardSlot.h"

struct Thing {
    OwnedItem item;
    ItemLook look;
    // The name of its cell, for scripted runs and guide arrows: "weapon_1002".
    std::string name;
    // The argument of a tap: its tid, or the uid of an artifact.
    int64_t key = 0;

    // The item as the signed-in player owns it, or grey if he doesn't. The tid 0 gives an empty slot.
    static Thing Of(eRewardMainType kind, int tid);
    static Thing Of(const ArtifactInfo& artifact);
    static Thing Of(const auto& rowOrRecord) {
        auto reward = Reward::Of(rowOrRecord);
        return Of(reward.kind, reward.id);
    }
    static std::vector<Thing> OfAll(const auto& rowsOrRecords) {
        std::vector<Thing> things;
        for (auto& each : rowsOrRecords) things.push_back(Of(*each));
        return things;
    }

    // A copy without the parts that only lists show: the number of copies and the marks.
    Thing Plain() const;

    // Compares identity, not looks, so that a redraw doesn't cancel a press on the cell.
    bool operator==(const Thing& other) const { return key == other.key && name == other.name; }
};

// A cell for a Thing. Unless its template gives it an id, it takes the Thing's name, and a tap passes on the Thing's
// key.
class ThingSlot : public RewardSlot {
    COMPONENT(ThingSlot)

public:
    void SetInfo(const Thing& thing);

private:
    bool mTakesName = false;
};

// A grid of Things. The "new" marks that were visible are cleared when it is hidden or lists other things.
class ThingGrid : public SlotListAdapter<Thing, ThingSlot> {
    COMPONENT(ThingGrid)

public:
    // The thing with the key `chosen` gets a frame.
    void Show(std::vector<Thing> things, int64_t chosen = 0);
    // Scrolls until the chosen one stands in the third line, as far as the list reaches.
    void ScrollToChosen() { mScrollsToChosen = true; }

private:
    void OnLateUpdate() override;
    void OnHide() override;

    std::set<std::pair<eRewardMainType, int>> mSeen;
    bool mScrollsToChosen = false;
};
