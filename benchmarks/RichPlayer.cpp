/*
 * Builds an account by hand from the design tables instead of playing it up. OwnAll covers the
 * kinds whose record needs nothing but a row's TID, and MakeRich then goes on to the records that
 * need levels, steps, points or a place in a preset. Both go through HeldOrNew, so rows that share
 * a key work on one record and the last of them decides its plain fields.
 */
#include "benchmarks/RichPlayer.h"

#include "game/records/UserInfoClient.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/NewMarks.h"

// One of each row without spare copies, seen long ago.
template <class Record, class Row>
static void OwnAll(UserInfoClient& user, eRewardMainType kind) {
    for (auto& row : TableMgr::GetAllList<Row>()) {
        HeldOrNew<Record>(user, row->TID);
        // Add comes before Clear for the same key; the other way round would leave each row marked
        // as new.
        NewMarks::Add(kind, row->TID);
        NewMarks::Clear(kind, row->TID);
    }
}

void MakeRich(UserInfoClient& user) {
    OwnAll<PlayerInfo, tc_player>(user, eRewardMainType::player);
    OwnAll<RuzazInfo, tc_ruzaz>(user, eRewardMainType::ruzaz);
    OwnAll<EquipmentInfo, tc_equipment>(user, eRewardMainType::equipment);
    OwnAll<RuzazEquipmentInfo, tc_ruzaz_equipment>(user, eRewardMainType::ruzaz_equipment);
    OwnAll<ZirevInfo, tc_zirev>(user, eRewardMainType::zirev);
    OwnAll<StickerInfo, tc_sticker>(user, eRewardMainType::sticker);
    OwnAll<PlayerIconInfo, tc_player_icon>(user, eRewardMainType::player_icon);
    OwnAll<PuzzlePieceInfo, tc_puzzle_piece>(user, eRewardMainType::puzzle_piece);
    HeldOrNew<PlayerEquipPreset>(user, 0)->equipInfo = {1005, 2005, 3005, 4005, 1};
    auto& placed = HeldOrNew<EquipPuzzlePiecePresetInfo>(user, 0)->equipPuzzlePieceInfos;
    for (auto& piece : TableMgr::GetAllList<tc_puzzle_piece>()) {
        if (piece->TIER == 1) placed.push_back(std::make_shared<EquipPuzzlePieceInfo>(piece->PUZZLE_TID, piece->SLOT));
    }
    auto artifacts = TableMgr::GetAllList<tc_artifact>();
    // Artifacts are held by uid, not by TID, so one row may be owned several times. The remainder
    // deals the rows out in turn: with 7 rows, uid 1 takes row 1, uid 7 takes row 0 and uid 8 row
    // 1 again. The table must not be empty, as the remainder divides by its size.
    for (int64_t uid = 1; uid <= 300; ++uid) {
        auto artifact = HeldOrNew<ArtifactInfo>(user, uid);
        artifact->tid = artifacts[uid % artifacts.size()]->TID;
        artifact->open = true;
    }
    for (int type = 1; type <= 60; ++type) HeldOrNew<ResourceInfo>(user, eSubTypeResource(61 - type));
    user.userBreakLimitInfo = std::make_shared<UserBreakLimitInfo>();
    for (auto& step : TableMgr::GetAllList<tc_space_police_stat>())
        HeldOrNew<SpacePoliceStepInfo>(user, step->STEP)->level = step->NEED_LEVEL;
    // Each group at its last step, which opens every content.
    for (auto& quest : TableMgr::GetAllList<tc_quest>())
        HeldOrNew<QuestInfo>(user, quest->GROUP_ID)->step = quest->STEP;
    // The rows of one pass gather in one record. Rows with steps 1, 2, 3 and points 10, 20, 30
    // leave 30 points and both lists at 1, 2, 3, so each step counts as claimed, free and paid
    // alike.
    for (auto& step : TableMgr::GetAllList<tc_season_pass_reward>()) {
        auto pass = HeldOrNew<UserSeasonPassInfo>(user, step->PASS_TID);
        pass->pass_point = step->NEED_POINT;
        pass->rewarded_free_reward_step.push_back(step->REWARD_STEP);
        pass->rewarded_paid_reward_step.push_back(step->REWARD_STEP);
    }
    user.billingInfo.active_season_pass_tids = {1, 2, 3, 4};
}
