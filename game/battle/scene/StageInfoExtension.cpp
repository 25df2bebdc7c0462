/*
 * Judges whether the signed-in player is too weak for a stage, and picks a product to suggest.
 * Measure turns the player's data into one number for the kind of check that a row names, and
 * Check holds it against the row's VALUE. Where there is nothing to measure, some measures answer
 * with an infinity, which settles the comparison for any finite VALUE. Pierce and defence go
 * another way: Lacks compares a hero's stat in the loaded battle with the current stage's need.
 * GetRecommendStagePackage joins both ways.
 */
#include "game/battle/scene/StageInfoExtension.h"

#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/stats/UnitStat.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/PresetInfoExtension.h"

namespace {

// Results that are below, or not below, the value of any row.
constexpr float alwaysShort = -std::numeric_limits<float>::infinity(), neverShort = -alwaysShort;

// Takes records held by pointer, and a member pointer or a callable as the value. Adding up in
// double keeps small values from being lost in a big total; only the result is narrowed to float.
float Sum(const auto& records, auto value) {
    double sum = 0;
    for (auto& record : records) sum += double(std::invoke(value, *record));
    return float(sum);
}

// The caller chooses the verdict on an empty list through ofNone, which also avoids a division by
// zero.
float Average(const auto& records, auto value, float ofNone) {
    return records.empty() ? ofNone : Sum(records, value) / float(records.size());
}

// An id without a table row counts as tier 0, so it still pulls an average down.
template <class Row>
int TierOf(int tid) {
    auto row = TableMgr::Get<Row>(tid);
    return row ? row->TIER : 0;
}

// Starts from 1, so a player without records, or only with ids unknown to the table, measures as
// tier 1.
template <class Row>
float HighestTier(const auto& records) {
    int highest = 1;
    for (auto& record : records) highest = std::max(highest, TierOf<Row>(record->tid));
    return float(highest);
}

// Party members that the player doesn't hold are passed over. If none is held, the result stays
// 9999.
float LowestLevelInParty(const UserInfoClient& user) {
    PlayerEquipInfo party = PresetInfoExtension::GetPlayerEquipInfo(user, -1);
    int lowest = 9999;
    for (int tid : {party.zoffle, party.dorvik, party.pelmora, party.quillo}) {
        if (auto hero = FindHeld<PlayerInfo>(user, tid)) lowest = std::min(lowest, hero->lv);
    }
    return float(lowest);
}

float TitleStatTier(const UserInfoClient& user) {
    auto& titles = user.userTitleInfo;
    auto preset = Find(titles.presets, [&](auto& known) { return known->idx == titles.activePresetID; });
    if (!preset) return alwaysShort;
    return Average(
        preset->statInfos, [](auto& line) { return TierOf<tc_title_stat_option>(line.stat_tid); }, alwaysShort);
}

// One break limit weighs as much as 1000 levels: a limit of 2 with levels 30 and 40 gives 2070.
float Fitness(const UserInfoClient& user) {
    const Shared<UserBreakLimitInfo>& info = user.userBreakLimitInfo;
    return info ? float(info->user_break_limit * 1000) + Sum(info->player_infos, &UserBreakLimitPlayerLevelInfo::lv)
                : 0;
}

// A slot whose weapon isn't held counts as 0 but still divides the sum: levels 10 and 0 average 5.
float WeaponLevel(const UserInfoClient& user) {
    auto enchant = [&](auto& worn) {
        auto weapon = FindHeld<EquipmentInfo>(user, worn.weapon);
        return weapon ? weapon->enchant : 0;
    };
    return Average(user.playerEquipmentInfos, enchant, neverShort);
}

// Reads the preset, since the player's list of accessories doesn't change when one is put on or taken off.
float WornAccessoryTier(const UserInfoClient& user) {
    auto preset = FindHeld<RuzazEquipmentPreset>(user, int(user.userRuzazEquipmentInfo.activePresetID));
    auto tier = [](auto& worn) { return TierOf<tc_ruzaz_equipment>(worn.tid); };
    float average = preset ? Average(preset->equipInfos, tier, 0) : 0;
    // An average of 0 becomes alwaysShort, so that the check is true even for a row whose VALUE is
    // 0; 0 < 0 would be false.
    return average == 0 ? alwaysShort : average;
}

// The average tier of the five accessories of the lowest tiers. One that the player doesn't own counts as 0.
float PlainAccessoryTier(const UserInfoClient& user) {
    constexpr size_t counted = 5;
    auto all = TableMgr::GetAllList<tc_ruzaz_equipment>();
    std::vector<Shared<const tc_ruzaz_equipment>> rows(all.begin(), all.end());
    // Sorts a copy of the table's list. Rows of equal tier keep their table order, so the choice
    // of the five is stable.
    std::ranges::stable_sort(rows, {}, [](auto& row) { return row->TIER; });
    rows.resize(std::min(rows.size(), counted));
    float sum = Sum(rows, [&](auto& row) { return FindHeld<RuzazEquipmentInfo>(user, row.TID) ? row.TIER : 0; });
    // Divides by five even if the table has fewer rows. With tiers 1, 1, 1, 1 and 2, the last one
    // not owned, the result is 4 / 5 = 0.8.
    return sum == 0 ? alwaysShort : sum / counted;
}

float Measure(eStageFailedCheck type, const UserInfoClient& user) {
    using enum eStageFailedCheck;
    switch (type) {
        case player_tier_high:
            // Tier 4 measures as 13. The least result is 3.25, because HighestTier doesn't go
            // below 1.
            return 3.25f * HighestTier<tc_player>(user.playerInfos);
        case player_level_low:
            return LowestLevelInParty(user);
        case player_break_limit_sum:
            return Sum(user.playerInfos, &PlayerInfo::breaklimit);
        case ruzaz_tier_high:
            return HighestTier<tc_ruzaz>(user.ruzazInfos);
        case ruzaz_level_sum:
            return user.ruzazInfos.empty() ? alwaysShort : Sum(user.ruzazInfos, &RuzazInfo::enchant);
        case ruzaz_count:
            return Sum(user.ruzazInfos, &RuzazInfo::count);
        case gold_enchant_average:
            return Average(user.playerEnchantInfos, &PlayerEnchantInfo::lv, neverShort);
        case user_lv:
            return float(int(user.user_lv));
        case title_tier_average:
            return TitleStatTier(user);
        case player_equip_level_average:
            return Fitness(user);
        case equipment_tier_average:
            // Takes the last two digits of the weapon's id as its tier, without a table lookup:
            // 1203 counts as 3.
            return Average(
                user.playerEquipmentInfos, [](auto& worn) { return worn.weapon % 100; }, neverShort);
        case equipment_level_average:
            return WeaponLevel(user);
        case zirev_level_average:
            return Sum(user.zirevInfos, &ZirevInfo::enchant);
        case ruzaz_equipment_equip_average:
            return WornAccessoryTier(user);
        case ruzaz_equipment_enchant_average:
            return PlainAccessoryTier(user);
        // Pierce and defence end here, so Check is false for them; GetRecommendStagePackage tests
        // them through Lacks instead.
        default:
            return neverShort;
    }
}

// False when the stage's row or the battle scene is absent. Having exactly the needed amount is
// enough.
bool Lacks(auto stat, int64_t tc_stage::*need) {
    auto stage = TableMgr::Get<tc_stage>(User().userStageInfo.cur_stage_id);
    auto* scene = GameSceneManager::Find();
    return stage && scene && scene->MyTeam().StatOf(ePlayerType::zoffle).*stat < BigInteger((*stage).*need);
}

}  // namespace

namespace StageInfoExtension {

bool CheckPierce() {
    return Lacks(&UnitStat::pierce, &tc_stage::NEED_PIERCE);
}

bool CheckDefence() {
    return Lacks(&UnitStat::defence, &tc_stage::NEED_DEFENCE);
}

bool Check(const tc_stage_failed& row) {
    return Measure(row.TYPE, User()) < row.VALUE;
}

// The chapter comes from the last cleared stage, while the two stat checks look at the current
// one.
std::string GetRecommendStagePackage() {
    auto stage = TableMgr::Get<tc_stage>(User().userStageInfo.clear_stage_id);
    if (!stage) return "";
    // The same package helps with either stat.
    bool lacksStat = CheckPierce() || CheckDefence();
    // The first match wins, so the order of the rows is their priority. When a stat is lacking,
    // only a pierce row matches and the other checks aren't run; a chapter without such a row then
    // gives an empty result.
    for (auto& row : TableMgr::GetList<tc_stage_failed>(stage->CHAPTER_ID)) {
        if (lacksStat ? row->TYPE == eStageFailedCheck::pierce : Check(*row)) return row->PRODUCT_ID;
    }
    return "";
}

}  // namespace StageInfoExtension
