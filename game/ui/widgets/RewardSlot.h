// The icon of one reward or owned thing of any kind, and rows and grids of them. A tap tells what it is.
//
//     <RewardSlot id="slot"/>      slot->SetInfo(Reward::Of(*row));     slot->SetInfo(OwnedItem::Of(*weapon));
//     <RewardRow id="rewards"/>    rewards->SetItems(row->Rewards());
//     <RewardGrid id="rewards"/>   rewards->SetItems(RewardsToShow(*result));
#pragma once

#include "engine/ui/ListAdapter.h"
#include "engine/ui/Repeater.h"
#include "game/ui/widgets/ItemSlot.h"
#include "game/userdata/queries/Reward.h"

class FxIconFrameEffect;

// A reward together with the player's upgrades to it. A plain reward has no upgrades.
struct OwnedItem {
    Reward reward;
    std::optional<int> enchant = {};
    std::string label = {};
    int stars = 0;
    bool showsAmount = true;
    // The lines of an artifact that was opened.
    Records<ArtifactAbilityInfo> abilities = {};

    static OwnedItem Of(const PlayerInfo& hero);
    static OwnedItem Of(const EquipmentInfo& equipment);
    static OwnedItem Of(const ZirevInfo& decoration);
    static OwnedItem Of(const RuzazInfo& butler);
    static OwnedItem Of(const ArtifactInfo& artifact);
    static OwnedItem Of(const RuzazEquipmentInfo& accessory);
    static OwnedItem Of(const PuzzlePieceInfo& piece);
    static OwnedItem Of(const auto& record) { return {Reward::Of(record)}; }

    // Its look for an ItemSlot. The screen may add marks to it.
    ItemLook Look() const;
};

// All rewards of a result, grouped by kind with the most precious of each kind first. Mailed rewards come last.
std::vector<Reward> RewardsToShow(const RewardResult& result);
// The rewards of a table's row, or of a record.
std::vector<Reward> RewardsToShow(const std::vector<RewardInfo>& infos);
std::vector<Reward> RewardsToShow(const Records<RewardInfo>& infos);

class RewardSlot : public ItemSlot {
    COMPONENT(RewardSlot, _defaultRewardSetting)
    ACTIONS(RewardSlot, OnClickSlot)

public:
    void SetInfo(const Reward& reward) { SetInfo(OwnedItem{reward}); }
    void SetInfo(const OwnedItem& item) { SetInfo(item, item.Look()); }
    // With a look that the screen has changed: grey, chosen, "3/5" for the amount.
    void SetInfo(const OwnedItem& item, const ItemLook& look);
    // A hero by the picture of his card.
    void SetCardInfo(int tid, const BigInteger& value, bool isSendMail = false);
    // Shows an empty slot that ignores taps.
    void DeactiveAll() { SetInfo({}, {}); }

    void OnClickSlot();

private:
    void OnCreate() override;
    void SetIconFrameEffect(int tid);

    // What it shows until it is filled: "kind;id;amount" in numbers.
    std::string _defaultRewardSetting;
    OwnedItem mItem;
    // Made for the first profile icon that shines.
    Ref<FxIconFrameEffect> mIconFrameEffect;
};

// A few rewards side by side.
class RewardRow : public Repeater {
    COMPONENT(RewardRow)

public:
    void SetItems(const std::vector<Reward>& rewards);
    void SetItems(const auto& rewards) { SetItems(RewardsToShow(rewards)); }
};

// A scrolling grid for any number of rewards.
class RewardGrid : public SlotListAdapter<Reward, RewardSlot> {
    COMPONENT(RewardGrid)

public:
    // Shrinks the grid to its rewards, so that a few can be centred. If there are more than fit, half of the next line
    // shows, as a hint to scroll.
    void FitToItems(int mostColumns, int mostLines);
};
