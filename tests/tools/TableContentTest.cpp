/*
 * Checks how the sources of the tables become what the game loads. FormulaTest evaluates formulas
 * and curves alone, while the fixture's tests put small files into a ContentTree and run
 * PrepareTables on it. That call rewrites the tree in place and collects its complaints in a list.
 * So a test first calls Prepare, then looks at mErrors and at the finished rows from Packed.
 */
#include "tools/TableContent.h"

#include <gmock/gmock.h>

#include "game/tables/TableCipher.h"
#include "game/tables/TableMgr.h"
#include "tools/SourceText.h"
#include "tools/tables/Formula.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

// Holds the tree and the complaints of the latest Prepare, which starts afresh each time, so one
// test can prepare several sets of files.
class TableContentTest : public testing::Test {
protected:
    // Prepares these files of the tables' folder.
    void Prepare(const std::map<std::string, std::string>& files) {
        mTree.files.clear();
        mErrors.clear();
        for (auto& [name, text] : files) mTree.files.push_back({mFolder + name, text});
        // Gives the pictures box_1 and box_2 and no others, which the test of the @asset rule
        // relies on.
        mTree.files.push_back({"Icons/pictures.txt", "box_{1..2} = box"});
        mTree.files.push_back({TableKeyFile, "0123456789abcdef"});
        PrepareTables(mTree, mErrors);
        // Complaints begin with the file's path. Without the folder the tests can compare them
        // with plain file names.
        for (auto& error : mErrors) error.erase(0, mFolder.size());
    }
    // The rows of a table as the game gets them.
    std::string Packed(const std::string& table) {
        // The table must exist in the tree, because the result of Find is used unchecked.
        std::string csv = mTree.Find(mFolder + table + ".csv")->bytes;
        // The localization table is the one that is packed as plain text.
        if (table != "tc_localization") csv = CryptoMgr::Decrypt(csv);
        return csv.substr(csv.find('\n') + 1);
    }

    const std::string mFolder{TableMgr::DATA_PATH};
    ContentTree mTree;
    std::vector<std::string> mErrors;
};

TEST(FormulaTest, Computes) {
    Curves curves("curves.txt", "rate = 2  # doubles\n\ncost(level, base) = base * rate ^ level");
    // Knows the one column LEVEL, which is 3. The lowercase level is a parameter of the curve
    // cost, so outside that curve it has to be refused.
    auto names = [](std::string_view name) { return name == "LEVEL" ? std::optional<Number>(3) : std::nullopt; };
    // Powers bind tighter than the minus sign and group from the right: -4 + 2 ^ 9 = 508. The
    // index of pick counts from 0 and wraps around, so index 4 of three values gives 20 and index
    // -1 of two gives 2. Since nice keeps three digits, 12355 becomes 12400. 2 ^ 62 + 1 must come
    // out exactly, which a double can't do.
    for (auto [formula, expected] : std::vector<std::pair<std::string, std::string>>{
             {"1 + 2 * 3 - 8 / 4 - 1", "4"},
             {"-2 ^ 2 + 2 ^ 3 ^ 2", "508"},
             {"(LEVEL + 4) % 5", "2"},
             {"cost(LEVEL, 10)", "80"},
             {"if(LEVEL >= 3, 7, 8) + (LEVEL == 4)", "7"},
             {"pick(LEVEL + 1, 10, 20, 30) + pick(-1, 1, 2)", "22"},
             {"nice(12355) + max(1, 5, 2)", "12405"},
             {"2 ^ 62 + 1", "4611686018427387905"},
             {"nice(1.2345 * 10 ^ 30)", "1230000000000000000000000000000"},
         }) {
        EXPECT_EQ(WholeText(curves.Evaluate(formula, names)), expected) << formula;
    }
    for (auto formula : {"", "1 +", "(1", "1 2", "level", "cost(1)", "1 / 0", "1x", "pick(0 / 0, 1)"}) {
        EXPECT_THROW(curves.Evaluate(formula, names), std::invalid_argument) << formula;
    }
    // A curve isn't known within its own formula, so one that calls itself is refused as soon as
    // the curves are read.
    EXPECT_THAT([] { Curves("curves.txt", "a = 1\nb(x) = b(x - 1)"); },
                testing::ThrowsMessage<ContentError>(HasSubstr("curves.txt:2: no column or curve is called b")));
}

TEST_F(TableContentTest, ALineStandsForManyRows) {
    // Two steps times two indexes make four rows, with INDEX running fastest. The list {a|b|c}
    // advances with each row and starts over at the fourth, while {0} stays as it is. In the first
    // row stage is 1 / 2, so gold(stage) is 50. The helper column stage isn't packed, names such
    // as gold become numbers, and NAME moves to the end.
    Prepare({{"curves.txt", "gold(stage) = 100 * stage"},
             {"tc_relay_package.csv",
              "# Steps of two offers.\n"
              "NAME,STEP,INDEX,PRODUCT_ID,FREE,REWARD_TYPE,REWARD_SUB_TYPE,REWARD_VALUE,stage\n"
              "\"{a|b|c}, {0}\",1..2,0..5 step 5,p_${STEP*10+INDEX},\"=max(0,1-INDEX)\",resource;1,gold;1,"
              "=gold(stage);5,=STEP/2\n"},
             {"tc_pvp_correct.csv", "TEAM,USE_SKILL_COUNT,DAMAGE\n1,1..3,=USE_SKILL_COUNT/2-1"}});
    EXPECT_THAT(mErrors, ElementsAre());
    EXPECT_EQ(Packed("tc_relay_package"),
              "1,0,p_10,1,1;1,2;1,50;5,\"a, {0}\"\n1,5,p_15,0,1;1,2;1,50;5,\"b, {0}\"\n"
              "2,0,p_20,1,1;1,2;1,100;5,\"c, {0}\"\n2,5,p_25,0,1;1,2;1,100;5,\"a, {0}\"\n");
    EXPECT_EQ(Packed("tc_pvp_correct"), "1,1,-0.5\n1,2,0\n1,3,0.5\n");
    // Curves serve only the preparation and leave the tree afterwards.
    EXPECT_FALSE(mTree.Find(mFolder + "curves.txt"));
}

TEST_F(TableContentTest, JoinsTheFilesOfAFolder) {
    std::string texts = "KEY,ENGLISH,CHINESESIMPLIFIED,CHINESETRADITIONAL\n검,Sword,剑,劍\n";
    // The second file has its own order of columns and other line ends, so cells must be matched
    // by column name. A # within quotes starts no comment.
    Prepare({{"tc_const.csv", "KEY,INDEX,VALUE\n\"two\n# lines\",0,1\n"},
             {"tc_const/shop.csv", "VALUE,KEY,INDEX\r\n2,b,0\r\n"},
             {"tc_localization/a.csv", texts},
             {"tc_localization/b.csv", texts}});
    EXPECT_THAT(mErrors, ElementsAre());
    EXPECT_EQ(Packed("tc_const"), "\"two\n# lines\",0,1\nb,0,2\n");
    // The line that both files share is packed once, and its key also fills the second column.
    EXPECT_EQ(Packed("tc_localization"), "검,검,Sword,剑,劍\n");
    EXPECT_FALSE(mTree.Find(mFolder + "tc_const/shop.csv"));

    // The range 1..5 already contains the row a,3 of the other file. Ranges must be spread out
    // before keys are compared, and the later line gets the complaint.
    Prepare({{"tc_const.csv", "KEY,INDEX,VALUE\n\"two\nlines\",0,1\na,1..5,0"},
             {"tc_const/shop.csv", "# Prices.\nKEY,INDEX,VALUE\nb,0,0\na,3,0\nc,0,0"}});
    EXPECT_THAT(mErrors, ElementsAre("tc_const/shop.csv:4: an earlier line has the same KEY, INDEX"));
}

TEST_F(TableContentTest, RefusesLinesThatTheGameWouldMisread) {
    // Each line breaks one rule. 3000000000 doesn't fit into 32 signed bits, and 2^40 is
    // 1099511627776. The unquoted comma in min(1,2) would split the cell in two.
    for (auto [line, complaint] : std::vector<std::pair<std::string, std::string>>{
             {"1,1;x,1,0,0", "column STAT_TYPE: the list can't hold \"x\""},
             {"1,3000000000,1,0,0", "the list can't hold \"3000000000\""},
             {"1,1,=0-2,0,0", "column STAT_VALUE: the list can't hold \"-2\""},
             {"1,1,1,=ICON,=TIME", "TIME depends on itself"},
             {"1,1,1,=min(1,2),0", "a cell with a comma needs double quotes"},
             {"5..1,1,1,0,0", "is no range like 1..10 or 10..50 step 10"},
             {"1,1,1,0,=2^40", "column ICON can't be \"1099511627776\""},
         }) {
        // The blank line counts too, which puts the tested line at 3.
        Prepare({{"tc_buff.csv", "TID,STAT_TYPE,STAT_VALUE,TIME,ICON\n\n" + line}});
        EXPECT_THAT(mErrors, ElementsAre(testing::AllOf(HasSubstr("tc_buff.csv:3: "), EndsWith(complaint)))) << line;
    }
}

TEST_F(TableContentTest, ChecksTheRulesOfATable) {
    Prepare({{"tc_const.csv",
              "@ids VALUE in tc_randombox.BOX_TID or 0 where KEY is box\n"
              "KEY,INDEX,VALUE\nbox,0,0\nbox,1,1\nbox,2..9,7\nspeed,0,7"},
             {"tc_localization.csv", "KEY,ENGLISH,CHINESESIMPLIFIED,CHINESETRADITIONAL\n상자,Box,箱,箱"},
             {"tc_payment_event.csv",
              "@rewards REWARD_TYPE REWARD_SUB_TYPE REWARD_VALUE\n@parallel STEP PRICE\n"
              "STEP,REWARD_TYPE,REWARD_SUB_TYPE,REWARD_VALUE\n"
              "1,resource;random_box,diamond;1,5;5\n2,1;1,2;2,5\n3,100,2,1\n4,1,99,1\n5,,,\n6,1,2,5"},
             {"tc_randombox.csv", "BOX_TID,REWARD_TYPE,REWARD_SUB_TYPE,VALUE,PROB,NEW\n1,1,1,1,1,0"},
             {"tc_randombox_description.csv",
              "@texts NAME DESC\n@asset Icons/box_${ICON_LINK}\n"
              "BOX_TID,TIER,ICON_LINK,NAME,DESC\n1,1,2,상자,\n2,1,3,상자,열쇠"}});
    EXPECT_THAT(mErrors, ElementsAre("tc_const.csv:5: VALUE \"7\" isn't in tc_randombox.BOX_TID",
                                     "tc_payment_event.csv:5: REWARD_VALUE isn't as long as REWARD_TYPE",
                                     "tc_payment_event.csv:6: no reward is of kind 100 and id 2",
                                     "tc_payment_event.csv:7: no reward is of kind 1 and id 99",
                                     "tc_payment_event.csv:9: gold that is the same at every stage is soon worth "
                                     "nothing: pay stones or tickets",
                                     "tc_payment_event.csv:2: there is no column PRICE",
                                     "tc_randombox_description.csv:5: DESC \"열쇠\" isn't in tc_localization.KEY",
                                     "tc_randombox_description.csv:5: there is no picture or file Icons/box_3"));
}

TEST_F(TableContentTest, OnlyRowsThatBelongToAStagePayGold) {
    // The rule names STEP as the stage. The row at step 0 belongs to none and is refused, while
    // the same gold at step 1 passes.
    Prepare({{"tc_payment_event.csv",
              "@rewards REWARD_TYPE REWARD_SUB_TYPE REWARD_VALUE at STEP\n"
              "STEP,REWARD_TYPE,REWARD_SUB_TYPE,REWARD_VALUE\n0,resource,gold,5\n1,resource,gold,5"}});
    EXPECT_THAT(mErrors, ElementsAre(HasSubstr("csv:3: gold that is the same at every stage")));
}

TEST_F(TableContentTest, ALadderEndsWithTheLastOfItsQuests) {
    // Three quest groups pay 10 each, 30 together. A last step of 20 would leave some of that
    // without use and 40 could never be reached, so both are refused.
    for (int last : {20, 30, 40}) {
        Prepare(
            {{"tc_have_resource_event.csv",
              "@ladder NEED_RESOURCE_TYPE NEED_VALUE\n"
              "GROUP_ID,STEP,NEED_RESOURCE_TYPE,NEED_VALUE,REWARD_TYPE,REWARD_SUB_TYPE,REWARD_VALUE\n"
              "1,0..1,have_resource_event_1,{10|" +
                  std::to_string(last) + "},,,"},
             {"tc_quest.csv",
              "GROUP_ID,STEP,GUIDE,QUEST_CATEGORY,ACTION_TYPE,TARGET,GOAL,REWARD_TYPE,REWARD_SUB_TYPE,VALUES,REPEAT,"
              "DESC\n1..3,1,0,1000,1,0,1,1;1,diamond;have_resource_event_1,100;10,none,"}});
        auto complaint = fmt::format("csv:3: the last step needs {}, but all quests together pay 30", last);
        EXPECT_THAT(mErrors, testing::Conditional(last == 30, ElementsAre(), ElementsAre(HasSubstr(complaint))));
    }
}
