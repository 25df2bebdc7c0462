/*
 * Checks which places are named as the source of an item, as worked out from quests, shop
 * products, combining and season passes. The fixture starts from empty tables with two nested
 * boxes, each test puts in the tables it is about, and Find works out the sources anew before it
 * looks one up. What a box holds takes over the sources of the box, but one level deep only.
 */
#include "game/tables/ItemSources.h"

#include <gmock/gmock.h>

#include "game/tables/AttendanceTables.h"
#include "game/tables/BoxTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"

using testing::ElementsAre;

class ItemSourcesTest : public testing::Test {
protected:
    // Box 7 holds sticker 1 and box 8, which holds sticker 2.
    ItemSourcesTest() {
        // Rows that an earlier test left in the shared tables would be sources too.
        TableMgr::Clear();
        TableMgr::Put<tc_randombox>({{7, sticker, 1, 1}, {7, box, 8, 1}, {8, sticker, 2, 1}});
    }
    ~ItemSourcesTest() override { TableMgr::Clear(); }

    static tc_get_item_contents Find(int type, int subType) {
        // The rows are worked out at each call, so that they reflect the tables put in just
        // before. An item without any source has no row and comes back as an empty one, which lets
        // the tests expect an empty list.
        TableMgr::CreateGetItemCsv();
        auto row = TableMgr::Get<tc_get_item_contents>(eRewardMainType(type), subType);
        return row ? *row : tc_get_item_contents();
    }

    static constexpr int resource = 1, sticker = 11, box = 100;
};

TEST_F(ItemSourcesTest, QuestsThatComeAgainAreSources) {
    std::vector<tc_quest> quests;
    // Category, reward type and reward subtype. The first two rows are equal, to show that a
    // source is listed once.
    for (auto [category, type, subType] : {std::array{3, box, 7},
                                           {3, box, 7},
                                           {100, sticker, 1},
                                           {1, sticker, 3},
                                           {3105, sticker, 3},
                                           {2, resource, 2}}) {
        // The step is the number of rows so far, 0 to 5, which keeps the two equal rewards apart
        // as rows.
        quests.push_back({.STEP = int(quests.size()),
                          .QUEST_CATEGORY = eQuestCategory(category),
                          .REWARD_TYPE = {type},
                          .REWARD_SUB_TYPE = {subType},
                          .VALUES = {1}});
    }
    TableMgr::Put(quests);
    EXPECT_THAT(Find(box, 7).GET_CONTENTS, ElementsAre(3));
    // Sticker 1 has the 3 from box 7, in which it lies, and the 503 from its own quest of category
    // 100.
    EXPECT_THAT(Find(sticker, 1).GET_CONTENTS, ElementsAre(3, 503));
    EXPECT_THAT(Find(box, 8).GET_CONTENTS, ElementsAre(3));
    EXPECT_THAT(Find(sticker, 2).GET_CONTENTS, ElementsAre()) << "a box in a box stays shut";
    // Its quests are of the categories 1 and 3105, and neither counts as a source.
    EXPECT_THAT(Find(sticker, 3).GET_CONTENTS, ElementsAre());
    EXPECT_THAT(Find(resource, 2).GET_CONTENTS, ElementsAre(32, 3)) << "gold comes from the stages first";
}

TEST_F(ItemSourcesTest, PackagesAreNamedButForTheSpecialOnes) {
    auto product = [](std::string id, eShopCategory category) {
        return tc_shop_billing{
            .PRODUCT_ID = id, .CATEGORY = category, .REWARD_TYPE = {box}, .REWARD_SUB_TYPE = {7}, .REWARD_VALUE = {1}};
    };
    // All three sell box 7, yet two numbers come out, and "gems" is the only product listed by its
    // id.
    TableMgr::Put<tc_shop_billing>({product("special", eShopCategory::package_special),
                                    product("gems", eShopCategory::billing_diamond),
                                    product("event", eShopCategory::fixed_time_event_package)});
    EXPECT_THAT(Find(box, 7).GET_CONTENTS, ElementsAre(604, 602));
    EXPECT_THAT(Find(box, 7).GET_PIDS, ElementsAre("gems"));
    // The sticker in the box takes over the box's numbers but not the product's id.
    EXPECT_THAT(Find(sticker, 1).GET_CONTENTS, ElementsAre(604, 602));
    EXPECT_THAT(Find(sticker, 1).GET_PIDS, ElementsAre());
}

TEST_F(ItemSourcesTest, AccessoriesComeFromTheirOwnCombiningAndOnlyLastingPassesCount) {
    // Combining gives box 7 and so sticker 1.
    TableMgr::Put<tc_ruzaz_equipment_combine>({{{.TIER = 1, .RANDOMBOX_1 = 7}}});
    TableMgr::Put<tc_season_pass>({{.PASS_TID = 1, .PASS_TYPE = eSeasonPassType::permanent},
                                   {.PASS_TID = 2, .PASS_TYPE = eSeasonPassType::fixed_date}});
    auto step = [](int pass, int paidBox) {
        return tc_season_pass_reward{
            .PASS_TID = pass, .PAID_REWARD_TYPE = {box}, .PAID_REWARD_SUB_TYPE = {paidBox}, .PAID_REWARD_VALUE = {1}};
    };
    // Only pass 1 is permanent, and its box 8 leads to sticker 2. Pass 2 has a fixed date and pass
    // 3 has no row of its own; both offer box 7, but sticker 1 must show nothing besides the
    // combining.
    TableMgr::Put<tc_season_pass_reward>({step(1, 8), step(2, 7), step(3, 7)});
    EXPECT_THAT(Find(sticker, 1).GET_CONTENTS, ElementsAre(23));
    EXPECT_THAT(Find(sticker, 2).GET_CONTENTS, ElementsAre(31));
}
