/*
 * Hands faulty table rows and a faulty clip to the battle checks, and expects one message for each
 * fault. The first test fills sheets that have the game's own columns and looks for table and line
 * in the messages; the second looks into an effect object with an animation.
 */
#include "tools/BattleChecks.h"

#include <gmock/gmock.h>

#include "engine/animate/Animator.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/tables/TableMgr.h"

using testing::ElementsAre;
using testing::HasSubstr;

TEST(BattleChecksTest, RefusesRowsThatWouldStopAFight) {
    Sheets sheets;
    for (auto& table : TableMgr::Tables()) sheets.emplace(table.name, *table.row);
    auto add = [&](const std::string& table, int line, std::map<std::string, std::string> cells) {
        Sheet& sheet = sheets.at(table);
        // Columns that a test doesn't name hold "0", so a row shows just what matters.
        Sheet::Row row{{table, line}, std::vector<std::string>(sheet.columns.size(), "0")};
        for (auto& [column, cell] : cells) row.cells[sheet.IndexOf(column)] = cell;
        sheet.rows.push_back(row);
    };
    add("tc_player", 2, {{"NORMAL_ATTACK_1", "A"}, {"NORMAL_ATTACK_2", "B"}, {"NORMAL_ATTACK_3", "C"}});
    add("tc_player", 3, {{"NORMAL_ATTACK_1", "A"}, {"NORMAL_ATTACK_2", "B"}, {"NORMAL_ATTACK_3", "A"}});
    add("tc_buff", 2, {{"STAT_TYPE", "310"}});
    add("tc_buff", 3, {{"STAT_VALUE", "4"}});
    add("tc_buff", 4, {});
    add("tc_map_info", 2, {{"HEIGHT", "11"}, {"SIZE_Y", "8"}});
    for (int line = 2; const char* value : {"100", "500", "500", "900"})
        add("tc_zirev_bigboss_stage", line++, {{"VALUE", value}});
    std::vector<std::string> errors;
    CheckBattleTables(sheets, errors);
    EXPECT_THAT(errors, ElementsAre(HasSubstr("tc_player:3"), HasSubstr("tc_buff:4"), HasSubstr("tc_map_info:2"),
                                    HasSubstr("tc_zirev_bigboss_stage:4")));
}

TEST(BattleChecksTest, RefusesClipsWhoseEventsComeToNothing) {
    auto effect = Object::NewTemplate("Effect");
    effect->Add<FxBase>();
    // Three faults: damage at time 0, damage without a collider on the object, and the unknown
    // event "Ende". The proper End at the end draws no message.
    effect->Add<Animator>().animations =
        ParseAnimation("state BOOM length 1\n  at 0 ApplyDamage\n  at 0.5 Ende\n  at end End\n", "boom.anim");
    EXPECT_THAT(BattleFaultsOf(*effect), ElementsAre(HasSubstr("time 0"), HasSubstr("no collider"), HasSubstr("Ende")));
}
