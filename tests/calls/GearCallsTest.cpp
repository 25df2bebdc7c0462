// Gear, ornaments, butlers and accessories, through the client and the server.
#include "game/net/GearCalls.h"

#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "tests/calls/GrowthFixture.h"

using namespace Network;
using enum eRewardMainType;
using testing::ElementsAre;

namespace {

constexpr auto zoffle = ePlayerType::zoffle;
constexpr auto weapon = eEquipSlotType::weapon, cherish = eEquipSlotType::cherish;

// Combining gives a random butler, so tests can foresee how many of a tier there will be but not
// which ones. Butlers adds them up by the tier in the table, in 64 bits because one test hands out
// a million million copies.
struct GearCallsTest : GrowthFixture {
    // The copies of all butlers of a tier.
    int64_t Butlers(int tier) {
        int64_t copies = 0;
        for (auto& butler : User().ruzazInfos) copies += Row<tc_ruzaz>(butler->tid).TIER == tier ? butler->count : 0;
        return copies;
    }
};

}  // namespace

TEST_F(GearCallsTest, GearIsWornByItsOwnHeroAndEnchantedToItsTop) {
    Refused(SendEquipEquipment(1001, weapon, zoffle), eResult::not_have_equipment);
    Give(equipment, 1001);
    Give(equipment, 1101);
    // A piece belongs to one hero and one slot, and a mismatch in either is refused.
    Refused(SendEquipEquipment(1001, weapon, ePlayerType::dorvik), eResult::invalid_request);
    Refused(SendEquipEquipment(1001, cherish, zoffle), eResult::invalid_request);
    Ok(SendEquipEquipment(1001, weapon, zoffle));
    Ok(SendEquipEquipment(1101, cherish, zoffle));
    EXPECT_EQ(Mine<PlayerEquipmentInfo>(zoffle).weapon, 1001);
    EXPECT_EQ(Mine<PlayerEquipmentInfo>(zoffle).cherish, 1101);

    auto price = Row<tc_equipment>(1001).Price();
    // Asks for far more levels than exist. Only those up to the top are charged, and with one coin
    // less than that the call is refused instead of going part of the way.
    Costs(price.Resource(), price.Cost(0, price.Top()), [] { return SendEnchantEquipment(1001, 9999); });
    EXPECT_EQ(Mine<EquipmentInfo>(1001).enchant, price.Top());
    Refused(SendEnchantEquipment(1001, 1), eResult::max_enchant_equipment);
}

TEST_F(GearCallsTest, FiveCopiesOfGearMakeOneOfTheNextPiece) {
    // 27 copies make five sets of five and leave 2, so a single call turns 1101 into five of 1102.
    for (int tid : {1001, 1101, 2001, 1014}) Give(equipment, tid, 27);
    Ok(SendCombineEquipment(1101, cherish, zoffle));
    EXPECT_EQ(Mine<EquipmentInfo>(1101).count, 2);
    EXPECT_EQ(Mine<EquipmentInfo>(1102).count, 5);
    Refused(SendCombineEquipment(1101, cherish, zoffle), eResult::not_enough_equipment);
    // There are 27 copies, more than enough for a set, yet 1014 can't be combined any further.
    Refused(SendCombineEquipment(1014, weapon, zoffle), eResult::not_enough_equipment);

    Ok(SendCombineEquipmentAll(weapon, zoffle));
    // The results are combined again: 27 of 1001 leave 2 and make five of 1002, which all go into
    // one 1003. The five of 1102 would be a set too but lie in another slot, and 2001 is not among
    // this hero's weapons.
    for (auto [tid, count] : {std::pair{1001, 2}, {1002, 0}, {1003, 1}, {1014, 27}, {1102, 5}, {2001, 27}}) {
        EXPECT_EQ(Mine<EquipmentInfo>(tid).count, count) << tid;
    }
    Refused(SendCombineEquipmentAll(weapon, zoffle), eResult::not_enough_equipment);
}

TEST_F(GearCallsTest, AnOrnamentUsesACopyForEachTryAndIsExchangedAtItsTop) {
    auto& row = Row<tc_zirev>(3);
    Give(zirev, 3);
    // A try uses up a copy, so of the 1000 tries asked for only one takes place. The test counts
    // on that first one to succeed.
    EXPECT_TRUE(Ok(SendEnchantZirev(3, 1000)).isSuccess);
    EXPECT_EQ(Mine<ZirevInfo>(3).enchant, 1);
    Refused(SendEnchantZirev(3, 1), eResult::not_enough_zirev);
    Give(zirev, 3, 1000);
    Refused(SendEnchantZirev(3, 0), eResult::invalid_request);
    Refused(SendExchangeZirev(3), eResult::not_max_level_zirev);

    Ok(SendEnchantZirev(3, 1000));
    // This is a copy, so it still knows the number of spare ornaments after the exchange has taken
    // them.
    auto ornament = Mine<ZirevInfo>(3);
    EXPECT_EQ(ornament.enchant, row.MAX_LEVEL);
    // Going from level 1 to the top takes MAX_LEVEL - 1 successes. Using more than MAX_LEVEL
    // copies therefore means that at least two tries failed.
    EXPECT_GT(1000 - ornament.count, row.MAX_LEVEL) << "some tries fail";
    Refused(SendEnchantZirev(3, 1), eResult::max_enchant_zirev);

    Set(eSubTypeResource::diamond, 0);
    Ok(SendExchangeZirev(3));
    EXPECT_EQ(Have(eSubTypeResource::diamond), ornament.count * tc_const::Value("exchange_zirev", row.TIER));
    Refused(SendExchangeZirev(3), eResult::not_enough_zirev);
}

TEST_F(GearCallsTest, AButlerIsEnchantedAndBreaksHisLimits) {
    auto& row = Row<tc_ruzaz>(12);
    Refused(SendEnchantRuzaz(12, 1), eResult::not_have_ruzaz);
    // Makes the butler with three breaks behind him but without spare copies, so that only the
    // last two breaks are left to test.
    Edit<RuzazInfo>(12, [](auto& butler) { butler.breaklimit = 3; });
    Costs(eSubTypeResource::ruzaz_stone, row.Price().Cost(0, 4), [] { return SendEnchantRuzaz(12, 4); });
    EXPECT_EQ(Mine<RuzazInfo>(12).enchant, 4);

    Refused(SendBreakLimitRuzaz(12), eResult::not_enough_ruzaz);
    // The price in copies goes by the breaks already made, so the fourth break reads entry 3 and
    // the fifth entry 4. Only the fifth, which is the last, raises the alarm.
    Give(ruzaz, 12, *row.BreakLimitCopies(3) + *row.BreakLimitCopies(4));
    Ok(SendBreakLimitRuzaz(12));
    EXPECT_TRUE(alarms.empty());
    Ok(SendBreakLimitRuzaz(12));
    EXPECT_EQ(Mine<RuzazInfo>(12).count, 0);
    EXPECT_THAT(alarms, ElementsAre(std::pair(eAlarmType::breaklimit_ruzaz, 12)));
    Refused(SendBreakLimitRuzaz(12), eResult::max_breaklimit_ruzaz);
}

TEST_F(GearCallsTest, ASetIsFourUnlockedCopiesOfOneTier) {
    int shown = 0;
    NetLinks::ShowCombinedOne.Add(mScope, [&](eRewardMainType, int tid) { shown = tid; });
    // Butlers 1 and 2 share a tier and 3 is of the next one. With two copies of each, a set of
    // four has to mix them, and a third copy of butler 1 is one too many.
    for (int tid : {1, 2, 3}) Give(ruzaz, tid, 2);
    Refused(SendCombineRuzaz({}), eResult::invalid_request);
    Refused(SendCombineRuzaz({1, 1, 2}), eResult::invalid_request);
    Refused(SendCombineRuzaz({1, 1, 1, 2}), eResult::not_enough_ruzaz);
    Refused(SendCombineRuzaz({1, 1, 2, 3}), eResult::different_tier_ruzaz);
    Refused(SendCombineRuzaz({4, 4, 4, 4}), eResult::not_have_ruzaz);
    EXPECT_TRUE(Ok(SendLockRuzaz(2)).ruzazInfo->Lock);
    Refused(SendCombineRuzaz({1, 1, 2, 2}), eResult::invalid_request);
    // This call takes tiers and not butlers. The lock on 2 leaves two free copies in tier 1, which
    // is no set.
    Refused(SendCombineAllRuzaz({1}), eResult::not_enough_ruzaz);

    // The same call locks and unlocks, so sending it again frees the butler.
    Ok(SendLockRuzaz(2));
    int tid = Ok(SendCombineRuzaz({1, 1, 2, 2})).reward_tid;
    EXPECT_EQ(shown, tid);
    // Six copies less four plus one result make three. The sum covers both tiers because the
    // result may be of the same tier or of the next.
    EXPECT_EQ(Butlers(1) + Butlers(2), 3);
}

TEST_F(GearCallsTest, OnePassCombinesWhatWasThereByTheChancesOfTheTable) {
    // A million sets and 2 left over. With that many the shares come close enough to the table to
    // be checked.
    Give(ruzaz, 1, 4'000'002);
    Refused(SendCombineOnceRuzaz({1, 99}), eResult::invalid_request);
    // A tier named twice counts once. Tier 2 is chosen but was empty at the start, and the results
    // that arrive in it during the pass are not combined, so its counts stay 0.
    auto reply = Ok(SendCombineOnceRuzaz({1, 1, 2}));
    ASSERT_EQ(reply.success.size(), Const::MAX_TIER);
    EXPECT_EQ(reply.success[0] + reply.failed[0], 1'000'000);
    // PROB counts in ten-thousandths: 2500 would mean 250,000 of the million. The spread is at
    // most 500, so 3000 leaves room for six times that.
    EXPECT_NEAR(reply.success[0], Row<tc_ruzaz_combine>(1).PROB * 100, 3000);
    EXPECT_EQ(reply.success[1] + reply.failed[1], 0);
    // A failed set still gives one butler of its own tier, and a successful one gives a butler of
    // the next.
    EXPECT_EQ(Butlers(1), reply.failed[0] + 2);
    EXPECT_EQ(Butlers(2), reply.success[0]);
    EXPECT_NEAR(Mine<RuzazInfo>(3).count, Mine<RuzazInfo>(4).count, 4000);
    EXPECT_THAT(reply.newInfos, ElementsAre(2, 3, 4));
}

TEST_F(GearCallsTest, CombiningAllGoesOnWithItsResultsWithinTheChosenTiers) {
    // Tier 1 alone starts with 250 billion sets, so the server can't roll them one by one.
    Give(ruzaz, 1, 1'000'000'000'000);
    Give(ruzaz, 11, 100);
    Ok(SendCombineAllRuzaz({1, 2, 6}));
    for (int tier : {1, 2, 6}) EXPECT_LT(Butlers(tier), 4) << tier;
    EXPECT_GT(Butlers(3), 1'000'000'000);
    // Tier 3 fills up with results but was not chosen, so nothing may go on from there to tier 4.
    EXPECT_EQ(Butlers(4), 0);
}

TEST_F(GearCallsTest, TheButlerWearsTwoAccessoriesOfDifferentTypes) {
    for (int tid : {1001, 2001, 1002}) Give(ruzaz_equipment, tid);
    Refused(SendEquipRuzazEquipment(1003, 0), eResult::not_have_ruzaz_equipment);
    Refused(SendEquipRuzazEquipment(1001, 2), eResult::invalid_request);
    Ok(SendEquipRuzazEquipment(1001, 0));
    Refused(SendEquipRuzazEquipment(1001, 1), eResult::already_equip_ruzaz_equipment);
    // Accessory 2001 has the type of 1001, which is worn in place 0. Beside it 2001 is refused,
    // but in its place it is welcome, because 1001 goes off in the same call.
    Refused(SendEquipRuzazEquipment(2001, 1), eResult::already_equip_same_type_ruzaz_equipment);
    Ok(SendEquipRuzazEquipment(2001, 0));
    Ok(SendEquipRuzazEquipment(1002, 1));
    Refused(SendUnEquipRuzazEquipment(1001), eResult::not_equip_ruzaz_equipment);
    Ok(SendUnEquipRuzazEquipment(2001));
    auto worn = Mine<RuzazEquipmentPreset>(0).equipInfos;
    ASSERT_EQ(worn.size(), 1);
    // Taking off the accessory in place 0 doesn't move the other one up: it keeps place 1.
    EXPECT_EQ(std::pair(worn[0]->equip_idx, worn[0]->tid), std::pair(1, 1002));
}

TEST_F(GearCallsTest, AccessoriesAreEnchantedWithCopiesAndCombined) {
    Edit<RuzazEquipmentInfo>(7001, [](auto& accessory) { accessory.enchant = 9; });
    Refused(SendEnchantRuzazEquipment(7001), eResult::not_enough_ruzaz_equipment);
    // The copies for the step from 9 to the top, and four more that make the set combined below.
    Give(ruzaz_equipment, 7001, *Row<tc_ruzaz_equipment>(7001).EnchantCopies(9) + 4);
    Ok(SendEnchantRuzazEquipment(7001));
    EXPECT_THAT(alarms, ElementsAre(std::pair(eAlarmType::enchant_ruzaz_equipment, 7001)));
    Refused(SendEnchantRuzazEquipment(7001), eResult::max_enchant_ruzaz_equipment);
    EXPECT_EQ(Ok(SendCombineRuzazEquipment({7001, 7001, 7001, 7001})).reward_tid / 1000, 7);

    Give(ruzaz_equipment, 1001, 400);
    Give(ruzaz_equipment, 1002, 400);
    // The lock keeps the copies of 1002 out of the sets, so there are 400 / 4 = 100 sets and not
    // 200.
    Ok(SendLockRuzazEquipment(1002));
    auto once = Ok(SendCombineOnceRuzazEquipment({1}));
    EXPECT_EQ(once.success[0] + once.failed[0], 100);
    Ok(SendCombineAllRuzazEquipment({1}));
    EXPECT_LT(Mine<RuzazEquipmentInfo>(1001).count, 4);
    // Results may be of 1002 itself. A lock keeps copies from being used but not from being added,
    // so the count can only have grown.
    EXPECT_GE(Mine<RuzazEquipmentInfo>(1002).count, 400);
}
