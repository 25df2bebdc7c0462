/*
 * Pins the numbers behind enum names, and checks how values without a name are written, how build
 * types are told apart and which list indices count as valid. Lookups go from name to number and
 * back.
 */
#include "game/util/Enums.h"

#include "game/util/Const.h"
#include "game/util/Extensions.h"
#include "game/util/UserStatType.h"

TEST(EnumsTest, HeroStatsFollowTheCommonOnes) {
    EXPECT_EQ(DescribeEnum(eUserStatType()).members.size(), 377);
    struct {
        std::string name;
        int number;
    } cases[] = {
        {"attack", 1},
        {"pierce_pelmora", 3008},
        {"attack_content_6_zoffle", 1359},
        {"add_damage_bodytype1_zoffle", 1500},
        {"add_damage_bodytype6", 500},
        {"add_damage_bodytype6_zoffle", 1505},
        {"add_damage_bodytype10_quillo", 4509},
        {"final_attack_zoffle", 9011},
        {"final_hp_quillo", 9042},
    };
    for (auto& [name, number] : cases) EXPECT_EQ(EnumOf<eUserStatType>(name), eUserStatType(number)) << name;
    // 500 has two names. The table above finds it as add_damage_bodytype6, but the way back gives
    // add_damage_bodytype1, so a name may change on a round trip.
    EXPECT_EQ(NameOf(eUserStatType(500)), "add_damage_bodytype1");
}

TEST(EnumsTest, MembersAreFoundByTheirKoreanNames) {
    EXPECT_EQ(EnumOf<eQuestActionType>("JJ제약특정층클리어하기"), eQuestActionType(42));
    EXPECT_EQ(NameOrNumber(eCouponType::난수), "난수");
    EXPECT_EQ(NameOrNumber(eChatType(5)), "5");
}

TEST(ConstTest, TellsAndroidFromIosBuilds) {
    EXPECT_TRUE(ConstExtension::IsAOS(eAppBuildType::LIVE_KOR_AOS_C));
    EXPECT_FALSE(ConstExtension::IsAOS(eAppBuildType::LIVE_KOR_IOS_A));
    auto message = [](int buildType) -> std::string {
        try {
            ConstExtension::IsAOS(eAppBuildType(buildType));
            // Reached only when nothing was thrown; the empty text then fails the comparison.
            return "";
        } catch (const std::logic_error& error) {
            return error.what();
        }
    };
    EXPECT_EQ(message(0), "IsAOS undefinedType :none");
    // 0 has a name, none; 3 has none and appears as its digits.
    EXPECT_EQ(message(3), "IsAOS undefinedType :3");
}

TEST(ExtensionsTest, KnowsThePlacesOfAList) {
    std::vector list = {1, 2, 3};
    // The last valid index is 2 for three elements. -1 must not pass by turning into a huge
    // unsigned number.
    for (auto [index, valid] : std::map<int, bool>{{-1, false}, {0, true}, {2, true}, {3, false}}) {
        EXPECT_EQ(IsValidIndex(list, index), valid) << index;
    }
}
