/*
 * Turns rewards and owned records into the icons that slots show. The Of functions reduce a record
 * to an OwnedItem, Look derives an ItemLook from it, and SetInfo stores the item and draws the
 * look. A tap passes the stored item on to ShowRewardInfo, upgrades included. RewardsToShow
 * prepares the lists for rows and grids, and sorts only those that come from a RewardResult.
 */
#include "game/ui/widgets/RewardSlot.h"

#include "game/core/assets/ResourceMgr.h"
#include "game/tables/IconTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/FxIconFrameEffect.h"
#include "game/ui/widgets/RewardPopups.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"

using EquipmentInfoExtension::GetEnchantText;

// ---- Owned items ----

static OwnedItem Enchanted(const auto& record) {
    // Enchant 7 gives the label "+7", and enchant 0 an empty label rather than "+0".
    return {Reward::Of(record), record.enchant, record.enchant > 0 ? fmt::format("+{}", record.enchant) : ""};
}

static OwnedItem Starred(const auto& record) {
    // The enchant goes into two fields: the slot draws `stars`, and the popup computes the stats
    // from `enchant`.
    return {.reward = Reward::Of(record), .enchant = record.enchant, .stars = record.enchant, .showsAmount = false};
}

OwnedItem OwnedItem::Of(const PlayerInfo& hero) {
    // `enchant` stays empty, which is harmless because the popup's stats for a hero don't depend
    // on it.
    return {.reward = Reward::Of(hero), .label = GetEnchantText(hero), .stars = hero.breaklimit, .showsAmount = false};
}

OwnedItem OwnedItem::Of(const EquipmentInfo& equipment) {
    return Enchanted(equipment);
}

OwnedItem OwnedItem::Of(const ZirevInfo& decoration) {
    return Enchanted(decoration);
}

OwnedItem OwnedItem::Of(const RuzazInfo& butler) {
    // Here `enchant` must be set, even to 0, because the popup takes a butler without it for one
    // that the player doesn't own.
    return {Reward::Of(butler), butler.enchant, GetEnchantText(butler), butler.breaklimit};
}

OwnedItem OwnedItem::Of(const ArtifactInfo& artifact) {
    OwnedItem item{Reward::Of(artifact)};
    if (artifact.open) item.abilities = artifact.abilityInfos;
    return item;
}

OwnedItem OwnedItem::Of(const RuzazEquipmentInfo& accessory) {
    return Starred(accessory);
}

OwnedItem OwnedItem::Of(const PuzzlePieceInfo& piece) {
    return Starred(piece);
}

ItemLook OwnedItem::Look() const {
    return {.icon = reward.Icon(),
            .tier = reward.Tier(),
            .grade = reward.kind == eRewardMainType::equipment ? reward.Row().grade : 0,
            .stars = stars,
            .label = label,
            .count = showsAmount ? reward.amount : 0,
            .isMailed = reward.isSendMail};
}

// ---- Lists of rewards ----

std::vector<Reward> RewardsToShow(const RewardResult& result) {
    // The sort key, lowest first. Resources go by id, and profile icons share one key and so keep
    // their order. The rest go by tier, then grade, negated to put the highest first: tier 5 with
    // grade 2 gives (-5, -2), ahead of (-5, -1).
    auto place = [](const Reward& reward) {
        if (reward.kind == eRewardMainType::resource) return std::pair(reward.id, 0);
        if (reward.kind == eRewardMainType::player_icon) return std::pair(0, 0);
        auto row = reward.Row();
        return std::pair(-row.tier, -row.grade);
    };
    auto rewards = Reward::Gained(result);
    // Sorts each run of neighbours of one kind by itself and stops at the first mailed reward.
    // This relies on Gained to put equal kinds together and mailed rewards last.
    for (auto first = rewards.begin(); first != rewards.end() && !first->isSendMail;) {
        auto last = std::find_if(first, rewards.end(),
                                 [&](const Reward& other) { return other.kind != first->kind || other.isSendMail; });
        std::ranges::stable_sort(first, last, {}, place);
        first = last;
    }
    return rewards;
}

std::vector<Reward> RewardsToShow(const std::vector<RewardInfo>& infos) {
    std::vector<Reward> rewards;
    for (auto& info : infos) rewards.push_back(Reward::Of(info));
    return rewards;
}

std::vector<Reward> RewardsToShow(const Records<RewardInfo>& infos) {
    std::vector<Reward> rewards;
    for (auto& info : infos) rewards.push_back(Reward::Of(*info));
    return rewards;
}

void RewardRow::SetItems(const std::vector<Reward>& rewards) {
    Show<RewardSlot>(rewards, [](RewardSlot& slot, const Reward& reward) { slot.SetInfo(reward); });
}

void RewardGrid::FitToItems(int mostColumns, int mostLines) {
    constexpr float slotSize = 96, barWidth = 20;
    columns = std::clamp(Count(), 1, mostColumns);
    // Rounds up: with 7 columns, 15 rewards need (15 + 6) / 7 = 3 lines and 22 need 4. An empty
    // grid keeps the size of one slot.
    int lines = std::max(1, (Count() + mostColumns - 1) / mostColumns);
    bool scrolls = lines > mostLines;
    float step = slotSize + spacing;
    // There is one gap fewer than there are slots, hence the subtracted spacing. With at most 3
    // lines, 4 lines give a height of 3.5 steps and add the width of the bar.
    Host().Get<RectTransform>()->SetSize({columns * step - spacing + padding.Width() + (scrolls ? barWidth : 0),
                                          (scrolls ? mostLines + 0.5f : lines) * step - spacing + padding.Height()});
}

// ---- The icon ----

void RewardSlot::OnCreate() {
    // The screen may already have set an item before this slot is shown for the first time.
    if (_defaultRewardSetting.empty() || mItem.reward.kind != eRewardMainType::none) return;
    // Anything but exactly three numbers is logged and leaves the slot unfilled.
    std::vector<int> parts;
    if (!ReadText(_defaultRewardSetting, parts) || parts.size() != 3) {
        return Log::Warning("{}: \"{}\" is no reward", Path(), _defaultRewardSetting);
    }
    SetInfo(Reward{eRewardMainType(parts[0]), parts[1], parts[2]});
}

void RewardSlot::SetInfo(const OwnedItem& item, const ItemLook& look) {
    mItem = item;
    Show(look);
    // Called for other kinds too, with 0, because the slot may have shown a profile icon before.
    SetIconFrameEffect(item.reward.kind == eRewardMainType::player_icon ? item.reward.id : 0);
}

void RewardSlot::SetCardInfo(int tid, const BigInteger& value, bool isSendMail) {
    OwnedItem hero{{eRewardMainType::player, tid, value, isSendMail}};
    // Starts from the usual look to keep the tier and the amount, and replaces only the picture.
    ItemLook look = hero.Look();
    look.icon = RewardInfoExtension::GetCardIconSprite(tid);
    SetInfo(hero, look);
}

void RewardSlot::SetIconFrameEffect(int tid) {
    FxIconFrameEffect::ShowOn(Host(), mIconFrameEffect, tid);
}

void RewardSlot::OnClickSlot() {
    if (mItem.reward.kind != eRewardMainType::none) ShowRewardInfo(mItem);
}
