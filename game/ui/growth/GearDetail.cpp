/*
 * Fills the detail view of one piece of gear from its table row and level. The accessory overload
 * works out level and top itself, then calls the general Show, which gets the lines from GainsOf.
 */
#include "game/ui/growth/GearDetail.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/GearTables.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

static std::vector<Gain> GainsOf(const GearStats& gear, int level, int next) {
    std::vector gains{Gain::Of(gear.EquipStat(level), gear.EquipStat(next), "장착 효과"),
                      Gain::Of(gear.HaveStat(level), gear.HaveStat(next), "보유 효과")};
    // The three lists run in parallel, and at() throws if types or values are shorter than the
    // unlock levels.
    for (size_t i = 0; i < gear.UNLOCK_LEVEL_STAT.size(); ++i) {
        StatGain stat{eUserStatType(gear.LEVEL_STAT_TYPE.at(i)), gear.LEVEL_STAT_VALUE.at(i)};
        if (stat.type == eUserStatType::none) continue;
        int needed = gear.UNLOCK_LEVEL_STAT[i];
        auto& gain = gains.emplace_back(Gain::Of(stat, fmt::format("Lv.{}", needed)));
        // A stat for level 10 is locked at 9 and open at 10.
        gain.isLocked = level < needed;
        gain.tip = LocalizeHelper::Format("+{0}강화 달성 시", needed) + "<br>" +
                   UserInfoExtension::GetStatNameValue(stat.type, stat.value);
    }
    return gains;
}

void GearDetail::Show(const Thing& thing, const GearStats& stats, int level, int top) {
    Thing plain = thing.Plain();
    plain.look.label.clear();
    slotInfo->SetInfo(plain);
    text_name->text = thing.item.reward.NameWithTier();
    text_enchant->text = EquipmentInfoExtension::GetEnchantText(level, top);
    obj_equiped->SetActive(thing.look.isWorn);
    obj_not_owned->SetActive(!thing.look.isOwned);
    levels->SetValue(level, top, thing.key);
    // At the top both levels are equal, so no next value appears.
    gains->SetItems(GainsOf(stats, level, level < top ? level + 1 : level));
}

void GearDetail::Show(const tc_ruzaz_equipment& accessory) {
    Thing thing = Thing::Of(accessory);
    // Counts up while another enchant has a copy count: from 3, with counts for 3 and 4 only, top
    // becomes 5.
    int level = thing.item.enchant.value_or(0), top = level;
    while (accessory.EnchantCopies(top)) ++top;
    Show(thing, accessory, level, top);
}
