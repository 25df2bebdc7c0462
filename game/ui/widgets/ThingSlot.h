// The cells of all lists of things: heroes, butlers, gear, ornaments, accessories, artifacts, puzzle pieces. A Thing is
// what a cell shows, read from the player's state; a screen changes what it knows better and hands it over.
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
    // What its cell is called, for plays and guide arrows: "weapon_1002".
    std::string name;
    // What a tap on it tells: its tid, or the uid of an artifact.
    int64_t key = 0;

    // As the signed-in player has it, or grey if he hasn't; the tid 0 is an empty place.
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

    // The same without what only a list shows: copies and marks.
    Thing Plain() const;

    // The same thing, however it looks now: its cell keeps a finger that is on it.
    bool operator==(const Thing& other) const { return key == other.key && name == other.name; }
};

// One that its template gives no id takes the name of what it shows, and its tap tells the key of that.
class ThingSlot : public RewardSlot {
    COMPONENT(ThingSlot)

public:
    void SetInfo(const Thing& thing);

private:
    bool mTakesName = false;
};

// The new-marks that were in sight go when it is hidden, or when it lists other things.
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
