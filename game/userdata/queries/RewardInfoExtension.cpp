/*
 * Gives tiers their colours and translated names, and answers questions about a kind and id by
 * building a temporary Reward. The rules for each kind therefore stay in Reward, and these
 * functions only forward to it.
 */
#include "game/userdata/queries/RewardInfoExtension.h"

#include "game/userdata/queries/PlayerInfoExtension.h"
#include "game/userdata/queries/Reward.h"
#include "game/userdata/queries/StringExtension.h"
#include "game/util/Extensions.h"

namespace RewardInfoExtension {

std::string GetTierColor(int tier) {
    // Tiers count from 1, so tier 1 takes the first colour and tier 7 the last, while 0 and 8 give
    // no tag. Keep this list as long as the names in GetTierName, which adds a closing tag to each
    // name it finds.
    static constexpr const char* colors[] = {"#F0EED7", "#52D43B", "#4E85F1", "#BE4EFF",
                                             "#ECCB3F", "#FF2F2F", "#00FFF5"};
    return IsValidIndex(colors, tier - 1) ? fmt::format("<color={}>", colors[tier - 1]) : "";
}

std::string GetTierName(int tier, bool add_bracket) {
    auto name = StringExtension::NameAt({"노멀", "커먼", "매직", "레어", "유니크", "레전드", "에픽"}, tier - 1);
    if (name.empty()) return "";
    return GetTierColor(tier) + (add_bracket ? "[" + name + "]" : name) + "</color>";
}

int GetTier(eRewardMainType main_type, int sub_type) {
    // The amount is left at its default, because neither the tier nor the pictures depend on it.
    return Reward{main_type, sub_type}.Tier();
}

SpritePtr GetIconSprite(eRewardMainType main_type, int sub_type) {
    return Reward{main_type, sub_type}.Icon();
}

SpritePtr GetGradeIcon(eRewardMainType main_type, int sub_type) {
    return Reward{main_type, sub_type}.GradeIcon();
}

SpritePtr GetTierIconSprite(eRewardMainType main_type, int sub_type) {
    return Reward{main_type, sub_type}.TierIcon();
}

SpritePtr GetCardIconSprite(int sub_type) {
    return PlayerInfoExtension::GetPlayerCardIconSprite(sub_type);
}

}  // namespace RewardInfoExtension
