/*
 * Maps a kind of summon to its ad and to the kind whose progress it shares; limited summons have
 * ads of their own but count as ordinary ones.
 */
#include "game/userdata/queries/SummonInfoExtension.h"

#include "game/util/Extensions.h"

namespace SummonInfoExtension {

eAdRewardType GetAdRewardType(eSummonType summon_type) {
    using enum eAdRewardType;
    // Indexed by the number of the summon type, so the order must follow that enum. A type beyond
    // the list gives none.
    static constexpr eAdRewardType ads[] = {summon_weapon,       summon_cherish,         summon_zirev,
                                            summon_ruzaz,        summon_ruzaz_equipment, summon_player,
                                            limit_summon_player, limit_summon_ruzaz};
    return IsValidIndex(ads, int(summon_type)) ? ads[int(summon_type)] : none;
}

eSummonType GetSummonInfoType(eSummonType summon_type) {
    if (summon_type == eSummonType::limit_player) return eSummonType::player;
    return summon_type == eSummonType::limit_ruzaz ? eSummonType::ruzaz : summon_type;
}

}  // namespace SummonInfoExtension
