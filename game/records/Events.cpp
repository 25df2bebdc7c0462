/*
 * Works out which coin an event uses from its type and shop category. Both lookups share one
 * helper for the events that have a coin per category, and answer none where no coin fits.
 */
#include "game/records/Events.h"

namespace {

// Some events have five coins, one for each category from 1 to 5.
eSubTypeResource CoinOfCategory(eSubTypeResource first, int category) {
    // Counts on the five coins having consecutive enum values: category 3 gives the value of
    // `first` plus 2. A category that was never set is 0 and gives none.
    if (category < 1 || category > 5) return eSubTypeResource::none;
    return eSubTypeResource(int(first) + category - 1);
}

}  // namespace

eSubTypeResource FixedTimeEventInfo::GetResourceTypeByEventType() const {
    switch (eventType) {
        case eFixedTimeEventType::marble:
            return CoinOfCategory(eSubTypeResource::fixed_time_event_resource_travel_1, shop_category);
        case eFixedTimeEventType::randomSummon:
            return CoinOfCategory(eSubTypeResource::fixed_time_event_resource_summon_1, shop_category);
        case eFixedTimeEventType::alphabet:
            return eSubTypeResource::fixed_time_event_alphabet_coin;
        case eFixedTimeEventType::zedadaCard:
            return eSubTypeResource::fixed_time_event_zedada_coin;
        case eFixedTimeEventType::treasure:
            return eSubTypeResource::fixed_time_event_treasure_key;
        default:
            return eSubTypeResource::none;
    }
}

eSubTypeResource FixedTimeEventInfo::GetPaidResourceTypeByEventType() const {
    // Only randomSummon has a paid coin, again one per category.
    if (eventType != eFixedTimeEventType::randomSummon) return eSubTypeResource::none;
    return CoinOfCategory(eSubTypeResource::fixed_time_event_package_resource_1, shop_category);
}
