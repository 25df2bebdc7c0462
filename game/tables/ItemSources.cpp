/*
 * Builds the index that tells, for each thing a player can get, which sources give it and which
 * products contain it. CreateGetItemCsv walks the reward tables through the Add functions, which
 * feed one Index; that keeps a single row per pair of reward type and subtype and drops repeated
 * sources. The order of the calls sets the order of the rows and of the sources within a row. The
 * tables read here must therefore be filled before it runs, and the finished rows go to TableMgr
 * at the end.
 */
#include "game/tables/ItemSources.h"

#include "game/tables/ActivityTables.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/BoxTables.h"
#include "game/tables/ClanTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/EventTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/RankTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/SummonTables.h"
#include "game/tables/TableMgr.h"

namespace {

using Source = eLimitContentsType;

// Collects the rows. Each lists its sources in the order in which they were added.
class Index {
public:
    void AddThing(int type, int subType, Source source) { AddOnce(RowOf(type, subType).GET_CONTENTS, int(source)); }
    void AddResource(eSubTypeResource type, Source source) {
        AddThing(int(eRewardMainType::resource), int(type), source);
    }

    // Adds the contents of a box, but not those of boxes inside it.
    void AddBox(int box, Source source) {
        // Below 1 there is no box. Many rows share a box, and opening it again for the same source
        // would add nothing; for another source it must be opened again, so the source is part of
        // the key.
        if (box < 1 || !mOpened.emplace(box, source).second) return;
        for (auto& row : TableMgr::GetList<tc_randombox>(box)) AddThing(row->REWARD_TYPE, row->REWARD_SUB_TYPE, source);
    }

    // Lists each reward itself, and for a random box also what is in it, so a box shows up both as
    // a thing and through its contents.
    void Add(const std::vector<RewardInfo>& rewards, Source source) {
        for (auto& reward : rewards) {
            AddThing(reward.main_type, reward.sub_type, source);
            if (reward.main_type == int(eRewardMainType::random_box)) AddBox(reward.sub_type, source);
        }
    }

    // Row can be any table whose Rewards() returns a list of RewardInfo.
    template <class Row>
    void AddTable(Source source) {
        for (auto& row : TableMgr::GetAllList<Row>()) Add(row->Rewards(), source);
    }

    // Links the product to its direct rewards only: what is inside a box gets the shop as a source
    // through Add, but not the product's id.
    void AddProduct(const tc_shop_billing& product) {
        for (auto& reward : product.Rewards()) {
            AddOnce(RowOf(reward.main_type, reward.sub_type).GET_PIDS, product.PRODUCT_ID);
        }
    }

    std::vector<tc_get_item_contents> rows;

private:
    // The reference lasts only until the next new row, since push_back may move the rows. Use it
    // at once and don't keep it across another call.
    tc_get_item_contents& RowOf(int type, int subType) {
        // The size before the push is the place that a new row will take: with two rows present,
        // it gets 2. For a known pair, try_emplace leaves the old place as it is.
        auto [place, isNew] = mPlaces.try_emplace({type, subType}, rows.size());
        if (isNew) rows.push_back({eRewardMainType(type), subType});
        return rows[place->second];
    }

    // Searches the list instead of using a set, which would lose the order in which the sources
    // were added.
    template <class T>
    static void AddOnce(std::vector<T>& list, const T& value) {
        if (std::ranges::find(list, value) == list.end()) list.push_back(value);
    }

    // Holds positions in rows rather than pointers, which would dangle when the vector grows.
    std::map<std::pair<int, int>, size_t> mPlaces;
    std::set<std::pair<int, Source>> mOpened;
};

// Adds sources that no table of rewards mentions.
void AddFixed(Index& index) {
    using enum eSubTypeResource;
    // This runs before the tables are read, so stage comes first among the sources of these four.
    for (auto resource : {gold, user_exp, equipment_stone, diamond}) index.AddResource(resource, Source::stage);
    index.AddResource(title_stone, Source::clan_shop);
    for (auto source : {Source::clan_dungeon, Source::clan_quest, Source::clan_rank_reward}) {
        index.AddResource(clan_coin, source);
    }
}

// Row must have the two box columns of CombineOdds. If both name the same box, AddBox opens it
// once.
template <class Row>
void AddCombining(Index& index, Source source) {
    for (auto& row : TableMgr::GetAllList<Row>()) {
        for (int box : {row->RANDOMBOX_1, row->RANDOMBOX_2}) index.AddBox(box, source);
    }
}

void AddDecomposing(Index& index) {
    for (auto& row : TableMgr::GetAllList<tc_artifact>()) {
        for (auto& reward : row->DecompositionRewards()) {
            // Goes past Add, so a box among these rewards would be listed without its contents.
            index.AddThing(reward.main_type, reward.sub_type, Source::artifact_decomposition);
        }
    }
}

void AddAttendance(Index& index) {
    for (auto& row : TableMgr::GetAllList<tc_attendance_reward>()) {
        auto board = TableMgr::Get<tc_attendance>(row->ATTENDANCE_TID);
        // Rewards of boards that are not permanent, or whose board is missing, are left out of the
        // index.
        if (board && board->ATTENDANCE_TYPE == eAttendanceType::permanent)
            index.Add(row->Rewards(), Source::attendance);
    }
}

// The numbers of the contents sources don't follow the order of these calls, so match each table
// to its source by name.
void AddModes(Index& index) {
    index.AddTable<tc_season_rank_play_reward>(Source::season_rank);
    index.AddTable<tc_raziz_bank_stage>(Source::contents_1);
    index.AddTable<tc_game_center_stage>(Source::contents_5);
    index.AddTable<tc_zirev_bigboss_stage>(Source::contents_4);
    index.AddTable<tc_zazoda_express_stage>(Source::contents_3);
    index.AddTable<tc_jj_medicine_stage>(Source::contents_2);
    index.AddTable<tc_space_police_stage>(Source::spacepolice);
    index.AddTable<tc_puzzle_stage>(Source::puzzle);
    index.AddTable<tc_limit_stage>(Source::limit_dungeon);
}

void AddQuests(Index& index) {
    using enum eQuestCategory;
    for (auto& row : TableMgr::GetAllList<tc_quest>()) {
        auto category = row->QUEST_CATEGORY;
        // The range test relies on treasure_quest to treasure_quest_10 standing together in the
        // enum; a category put between them would be skipped too.
        if (category == main || (category >= treasure_quest && category <= treasure_quest_10)) continue;
        index.Add(row->Rewards(), category == clanQuest ? Source::clan_quest : Source::quest);
    }
}

void AddEventsAndPasses(Index& index) {
    index.AddTable<tc_marble_event_reward>(Source::fixedtime_event);
    // These rows have two reward lists, and AddTable would take in only the first.
    for (auto& row : TableMgr::GetAllList<tc_treasure_event_reward>()) {
        index.Add(row->Rewards(), Source::fixedtime_event);
        index.Add(row->LevelRewards(), Source::fixedtime_event);
    }
    for (auto& row : TableMgr::GetAllList<tc_season_pass_reward>()) {
        auto pass = TableMgr::Get<tc_season_pass>(row->PASS_TID);
        // As with attendance, only permanent passes count, and both their free and their paid
        // rewards do.
        if (!pass || pass->PASS_TYPE != eSeasonPassType::permanent) continue;
        index.Add(row->FreeRewards(), Source::seasonpass);
        index.Add(row->PaidRewards(), Source::seasonpass);
    }
}

void AddShops(Index& index) {
    static const std::map<eShopCategory, Source> shops{
        {eShopCategory::ad_shop, Source::ad_shop},
        {eShopCategory::artifact_shop, Source::artifact_shop},
        {eShopCategory::clan_shop, Source::clan_shop},
        {eShopCategory::clan_raid_shop, Source::clan_raid_shop},
    };
    for (auto& row : TableMgr::GetAllList<tc_shop>()) {
        // Rows of a category outside the map are passed over, so a new shop needs an entry there
        // to appear as a source.
        if (auto shop = shops.find(row->CATEGORY); shop != shops.end()) index.Add(row->Rewards(), shop->second);
    }
}

void AddSummons(Index& index) {
    for (auto& row : TableMgr::GetAllList<tc_summon>()) {
        index.Add(row->Rewards(), Source::summon);
        // A tier without a box can hold 0, which AddBox ignores.
        for (int box : {row->TIER_1_BOX, row->TIER_2_BOX, row->TIER_3_BOX, row->TIER_4_BOX, row->TIER_5_BOX,
                        row->TIER_6_BOX, row->TIER_7_BOX}) {
            index.AddBox(box, Source::summon);
        }
    }
}

void AddPackages(Index& index) {
    static const std::map<eShopCategory, Source> shops{
        {eShopCategory::billing_diamond, Source::dia_shop},     {eShopCategory::daily_package, Source::daily_shop},
        {eShopCategory::package_special, Source::special_shop}, {eShopCategory::package_stage, Source::stage_shop},
        {eShopCategory::package_weekly, Source::weekly_shop},
    };
    for (auto& row : TableMgr::GetAllList<tc_shop_billing>()) {
        auto shop = shops.find(row->CATEGORY);
        if (shop == shops.end()) continue;
        index.Add(row->Rewards(), shop->second);
        // Special packages count as a source, but their product ids are not listed with the things
        // they contain.
        if (row->CATEGORY != eShopCategory::package_special) index.AddProduct(*row);
    }
}

}  // namespace

void TableMgr::CreateGetItemCsv() {
    Index index;
    AddFixed(index);
    // Stage boxes come right after the fixed sources. Stages that share a box cost only one lookup
    // in mOpened each.
    for (auto& row : GetAllList<tc_stage>()) index.AddBox(row->REWARD_BOX, Source::stage);
    AddDecomposing(index);
    AddCombining<tc_ruzaz_combine>(index, Source::ruzaz_combine);
    AddCombining<tc_ruzaz_equipment_combine>(index, Source::ruzaz_equipment_combine);
    AddAttendance(index);
    AddModes(index);
    AddQuests(index);
    AddEventsAndPasses(index);
    AddShops(index);
    AddSummons(index);
    index.AddTable<tc_roulette>(Source::roulette);
    index.AddTable<tc_clan_raid_play_reward>(Source::clan_raid);
    index.AddTable<tc_clan_raid_member_rank_reward>(Source::clan_raid);
    index.AddTable<tc_clan_raid_rank_reward>(Source::clan_raid);
    AddPackages(index);
    // Must stay last: the rows are moved out, and mPlaces would then point at places that are
    // gone.
    Put(std::move(index.rows));
}
