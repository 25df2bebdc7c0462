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

// A reward together with what the player has made of it. A plain reward is one of which he has made nothing yet.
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

    // For an ItemSlot, to which its screen may add marks.
    ItemLook Look() const;
};

// All that a result brought: kind after kind, the most precious of each first, what went to the mailbox last.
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
    // An empty place, which doesn't answer a tap.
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

// Any number of them, to be scrolled.
class RewardGrid : public SlotListAdapter<Reward, RewardSlot> {
    COMPONENT(RewardGrid)

public:
    // Takes just the room that its rewards need, so that few can stand in the middle. Of more than fit, half a line
    // shows that it goes on.
    void FitToItems(int mostColumns, int mostLines);
};
