// Amounts: what the player holds, gains and pays. They outgrow 64 bits, so they travel as decimal text.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/records/Records.h"
#include "game/util/Enums.h"

// How much there is of one currency, stone, ticket or event coin.
struct ResourceInfo {
    eSubTypeResource sub_type{};
    BigInteger strValue;

    const BigInteger& GetValue() const { return strValue; }
    void SetValue(BigInteger value) { strValue = std::move(value); }

    RECORD(ResourceInfo, sub_type, strValue)
};

// One reward of any kind.
struct RewardInfo {
    int main_type = 0;  // eRewardMainType
    int sub_type = 0;   // eSubTypeResource for a resource, else the tid of the thing
    BigInteger strValue;

    const BigInteger& GetValue() const { return strValue; }
    void SetValue(BigInteger value) { strValue = std::move(value); }

    RECORD(RewardInfo, main_type, sub_type, strValue)
};

// How far the player has come with one kind of summoning.
struct SummonInfo {
    eSummonType type{};
    int level = 1;
    int level_reward = 1;  // the highest level whose reward was taken
    int count = 0;         // summons towards the next level
    int ad_count = 0;
    int64_t possible_ad_date = 0;
    RECORD(SummonInfo, type, level, level_reward, count, ad_count, possible_ad_date)
};
