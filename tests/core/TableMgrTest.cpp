/*
 * Feeds CSV texts to TableMgr and checks which rows can be found afterwards, by key, as lists or
 * summed up. Load hands Initialize a function that returns the text for a path or nothing, and
 * most texts are enciphered first, as Initialize expects them. Rows are shared, so they stay valid
 * when their table is replaced. Faults don't throw on loading: they are logged, and the table
 * keeps few rows or none. The tables are static and are cleared after each test.
 */
#include "game/tables/TableMgr.h"

#include <gmock/gmock.h>

#include "engine/device/Log.h"
#include "engine/math/BigInteger.h"
#include "game/core/ui/UtilHelper.h"
#include "game/tables/BoxTables.h"
#include "game/tables/ClanTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/SoundTables.h"
#include "game/tables/TableCipher.h"
#include "game/tables/TextTables.h"

using testing::ElementsAre;

namespace {

// Has a column of every kind.
struct tc_example {
    // The order of the fields differs from that of the columns in the test's text, so columns must
    // be matched by name.
    eLocale LOCALE{};
    int TID = 0;
    float SPEED = 0;
    bool IS_OPEN = false;
    BigInteger HP;
    std::string NAME;
    std::vector<int> KINDS;
    std::vector<float> RATES;
    std::vector<BigInteger> AMOUNTS;
    std::vector<std::string> WORDS;
    RECORD(tc_example, LOCALE, TID, SPEED, IS_OPEN, HP, NAME, KINDS, RATES, AMOUNTS, WORDS)
    TABLE_KEY(LOCALE, TID)
};

// True if Get accepts keys of these types for the row, so that calls which must not compile can be
// tested too.
template <class Row, class... Key>
concept CanGet = requires(Key... key) { TableMgr::Get<Row>(key...); };

std::string Rows(std::string_view key, int value) {
    return fmt::format("KEY,INDEX,VALUE\n{},0,{}\n", key, value);
}

}  // namespace

class TableMgrTest : public testing::Test {
protected:
    // Load enciphers and deciphers with the same static key, so it has to be set before a test
    // loads anything.
    TableMgrTest() { CryptoMgr::SetPrivateKey("abcdefghijklmnop"); }
    ~TableMgrTest() override { TableMgr::Clear(); }

    // Loads all tables; those that the test doesn't give are missing.
    void Load(const std::map<std::string, std::string>& assets) {
        TableMgr::Initialize([&](const std::string& path) -> std::optional<std::string> {
            // Nothing is returned for an unknown path, which counts as a missing table and is
            // logged, not thrown.
            auto asset = assets.find(path);
            return asset == assets.end() ? std::nullopt : std::optional(asset->second);
        });
    }
    void LoadConst(const std::string& csv) { Load({{Path("tc_const"), CryptoMgr::Encrypt(csv)}}); }
    static std::string Path(const std::string& table) { return "03_Datas/Datas/RES/Bundle/" + table; }

    LogCapture mLog;
};

TEST_F(TableMgrTest, FindsRowsByTheirKeys) {
    LoadConst("KEY,INDEX,VALUE\nclan_create_cost,0,500\ncontents_timer,1,60\ncontents_timer,2,90\n");
    EXPECT_EQ(TableMgr::Get<tc_const>("contents_timer", 2)->VALUE, 90);
    EXPECT_EQ(TableMgr::Get<tc_const>(std::string("clan_create_cost"), 0)->VALUE, 500);
    EXPECT_FALSE(TableMgr::Get<tc_const>("contents_timer", 3));
    // Keys are compared with regard to case.
    EXPECT_FALSE(TableMgr::Get<tc_const>("Contents_Timer", 1));
    EXPECT_EQ(TableMgr::GetAllList<tc_const>().size(), 3);

    static_assert(CanGet<tc_example, eLocale, int>);
    static_assert(!CanGet<tc_example, int, int>, "a number is no language");
    static_assert(!CanGet<tc_example, eLocale>);
    static_assert(!CanGet<tc_randombox, int>, "a table of lists has no single row");
}

TEST_F(TableMgrTest, GathersListsUnderTheirKeys) {
    Load({{Path("tc_randombox"), CryptoMgr::Encrypt("BOX_TID,REWARD_TYPE,REWARD_SUB_TYPE,VALUE,PROB,NEW\n"
                                                    "7,1,1,1,10,0\n5,1,2,1,10,0\n7,1,3,1,10,0\n5,1,4,1,10,1\n")}});
    auto kindsOf = [](auto rows) {
        std::vector<int> kinds;
        for (auto& row : rows) kinds.push_back(row->REWARD_SUB_TYPE);
        return kinds;
    };
    EXPECT_THAT(kindsOf(TableMgr::GetList<tc_randombox>(5)), ElementsAre(2, 4));
    // All rows come group by group, and the groups in the order in which their keys first appear:
    // box 7 with 1 and 3, then box 5 with 2 and 4.
    EXPECT_THAT(kindsOf(TableMgr::GetAllList<tc_randombox>()), ElementsAre(1, 3, 2, 4));
    // A key without rows gives no list at all, not an empty one.
    EXPECT_FALSE(TableMgr::GetList<tc_randombox>(6));
}

TEST_F(TableMgrTest, RowsOutliveTheirTable) {
    LoadConst(Rows("speed", 1));
    auto row = TableMgr::Get<tc_const>("speed", 0);
    auto all = TableMgr::GetAllList<tc_const>();
    // Loading again replaces the table while the row and the list from the first load are still
    // held.
    LoadConst(Rows("speed", 2));
    EXPECT_EQ(row->VALUE, 1);
    EXPECT_EQ(all[0]->KEY, "speed");
    EXPECT_EQ(TableMgr::Get<tc_const>("speed", 0)->VALUE, 2);
}

TEST_F(TableMgrTest, ATableWithAFaultKeepsWhatIsSureAndSaysSo) {
    struct Case {
        std::string csv;
        size_t kept;
        std::string complaint;
    };
    std::string head = "KEY,INDEX,VALUE\n";
    for (auto& [csv, kept, complaint] : std::vector<Case>{
             {head + "a,0,1\n\"b\nb\",0,2\na,0,3\nc,0,4\n", 2,
              "table tc_const, line 5: an earlier line has the same KEY, INDEX"},
             {head + "a,0,1\nb,x,2\n", 0, "table tc_const, line 3: column INDEX can't be \"x\""},
             {head + "a,0,\n", 0, "line 2: column VALUE can't be \"\""},
             {head + "a,0\n", 0, "line 2: it ends before column VALUE"},
             {head + "\"a,0,1\n", 0, "line 2: a quoted cell doesn't end"},
             {"KEY,INDEX,Value\na,0,1\n", 0, "line 1: there is no column VALUE"},
         }) {
        LoadConst(csv);
        EXPECT_EQ(TableMgr::GetAllList<tc_const>().size(), kept) << csv;
        // A table that lost all its rows still gives a list, though an empty one.
        EXPECT_TRUE(TableMgr::GetAllList<tc_const>());
        EXPECT_TRUE(mLog.Has(LogLevel::Error, complaint)) << complaint;
    }
}

TEST_F(TableMgrTest, ATableThatCantBeHadIsEmptyAndTheOthersLoad) {
    // The first text isn't enciphered, so deciphering it fails, which must not keep the next table
    // from loading.
    Load({{Path("tc_const"), "no cipher"},
          {Path("tc_sound"), CryptoMgr::Encrypt("SOUND_TID,FILE_PATH,IS_BUILTIN\n1,a,0")}});
    EXPECT_TRUE(TableMgr::GetAllList<tc_const>());
    EXPECT_FALSE(TableMgr::Get<tc_const>("a", 0));
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "table tc_const is empty"));
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "table tc_error is empty: its text is missing"));
    EXPECT_EQ(TableMgr::Get<tc_sound>(1)->FILE_PATH, "a");
    // A loaded table without rows gives an empty list; a table that isn't among the loaded ones
    // gives none.
    EXPECT_FALSE(TableMgr::GetAllList<tc_selectbox>()) << "the game doesn't load it";
}

TEST_F(TableMgrTest, SpeaksBeforeAnythingIsDownloaded) {
    // The text has a byte order mark, Windows line ends, columns in another order, one that the
    // table doesn't know, and a quoted cell with a comma and doubled quotes.
    std::string text =
        "\uFEFFKEY,ENGLISH,KOREAN,CHINESETRADITIONAL,CHINESESIMPLIFIED,REMARK\r\n확인,\"OK, "
        "\"\"go\"\"\",확인,確認,确认,x\r\n";
    // This text is taken as it is, without deciphering.
    TableMgr::TempInitializeLocalization(text);
    auto row = TableMgr::Get<tc_localization>("확인");
    ASSERT_TRUE(row);
    EXPECT_EQ(*row->LOCALIZED_TEXT.Find(eLocale::English), "OK, \"go\"");
    EXPECT_EQ(*row->LOCALIZED_TEXT.Find(eLocale::ChineseTraditional), "確認");
    EXPECT_EQ(row->LOCALIZED_TEXT.Find(eLocale::none), nullptr);
    // It works only once as long as the table is there.
    EXPECT_THROW(TableMgr::TempInitializeLocalization(text), std::logic_error);

    LoadConst(Rows("speed", 1));
    EXPECT_FALSE(TableMgr::Get<tc_localization>("확인")) << "the downloaded tables take the place of the copies";
}

TEST_F(TableMgrTest, ReadsEveryKindOfColumn) {
    // FromCsv turns the text into rows directly, without TableMgr, so the example needs no place
    // among the game's tables.
    auto rows = FromCsv<tc_example>(
        "NAME,LOCALE,TID,SPEED,IS_OPEN,HP,KINDS,RATES,AMOUNTS,WORDS\n"
        " a b,english,-5,0.25,TRUE,123456789012345678901234567890,1;; -8 ;x;3000000000;3;,0.5;-1;1e3;2,"
        "123456789012345678901;1, a;;b;\n"
        ",3,+5,-1,0,-1,,,,\n");
    ASSERT_EQ(rows.size(), 2);
    // A language may be given by name in any case or by number, as in the second row, where 3
    // stands for simplified Chinese.
    EXPECT_EQ(rows[0].LOCALE, eLocale::English);
    EXPECT_EQ(rows[0].TID, -5);
    EXPECT_EQ(rows[0].SPEED, 0.25f);
    EXPECT_TRUE(rows[0].IS_OPEN);
    EXPECT_EQ(rows[0].HP.ToString(), "123456789012345678901234567890");
    // Blanks belong to a text and are kept.
    EXPECT_EQ(rows[0].NAME, " a b");
    // In a list of numbers, entries that don't fit are left out instead of spoiling the row: the
    // empty ones, x, and 3000000000, which exceeds an int. Blanks around -8 do no harm.
    EXPECT_THAT(rows[0].KINDS, ElementsAre(1, -8, 3));
    // Neither -1 nor 1e3 is accepted in this list, so two of four entries remain.
    EXPECT_THAT(rows[0].RATES, ElementsAre(0.5f, 2.f));
    EXPECT_THAT(rows[0].AMOUNTS, ElementsAre(*BigInteger::Parse("123456789012345678901"), BigInteger(1)));
    // In a list of words an empty entry in the middle counts, but the semicolon at the end opens
    // no further one.
    EXPECT_THAT(rows[0].WORDS, ElementsAre(" a", "", "b"));
    EXPECT_EQ(rows[1].LOCALE, eLocale::ChineseSimplified);
    EXPECT_THAT(rows[1].KINDS, ElementsAre());
    EXPECT_THAT(rows[1].RATES, ElementsAre());
}

TEST_F(TableMgrTest, SumsUpTheExperienceOfLevels) {
    // Level 3 stands before level 2, and its value is too large for 64 bits, so the sum needs
    // BigInteger.
    Load({{Path("tc_account_exp"), CryptoMgr::Encrypt("LEVEL,EXP\n1,0\n3,20000000000000000000\n2,30\n")},
          {Path("tc_clan_exp"), CryptoMgr::Encrypt("LEVEL,EXP,MEMBER_COUNT\n1,10,15\n2,20,16\n")}});
    EXPECT_EQ(TableMgr::Get<tc_account_exp>(1)->ACCUMULATED_EXP, BigInteger(0));
    // 0, then 20000000000000000000 for level 3, then 30 more for level 2; sorted by level it would
    // be just 30.
    EXPECT_EQ(TableMgr::Get<tc_account_exp>(2)->ACCUMULATED_EXP.ToString(), "20000000000000000030")
        << "in the order of the lines";
    EXPECT_EQ(TableMgr::Get<tc_clan_exp>(2)->ACCUMULATED_EXP, 30);
    EXPECT_EQ(TableMgr::Get<tc_clan_exp>(2)->MEMBER_COUNT, 16);
}

TEST_F(TableMgrTest, FindsForbiddenWords) {
    // The entry that is only a blank must never match, though the texts below contain blanks.
    TableMgr::Put<tc_bad_word>({{"나쁜 말"}, {"bad"}, {" "}, {"LOUD"}});
    auto find = [](std::string_view text) {
        auto span = UtilHelper::BadWordFilter(text);
        return std::pair(span.start, span.length);
    };
    // The word is found without its blank, at the eleventh character and 3 long.
    EXPECT_EQ(find("a BAD, 아주 나쁜말"), std::pair(10, 3)) << "the first word of the table, not of the text";
    // Positions count characters and not bytes: É takes two bytes in UTF-8 but moves BAD only by
    // one.
    EXPECT_EQ(find("É BAD bad"), std::pair(2, 3));
    // A blank inside the text does prevent a match here, unlike one in the table's word.
    EXPECT_EQ(find("나쁜 말, loud"), std::pair(-1, -1));

    TableMgr::Put<tc_bad_word_character>({{"So Bad"}});
    // This filter ignores blanks and case on both sides, so "SOB ad" matches, and it returns the
    // word as the table spells it. Other signs count, which is why the comma below prevents a
    // match.
    EXPECT_EQ(UtilHelper::BadWordFilterCharacter("it's SOB ad!"), "So Bad");
    EXPECT_EQ(UtilHelper::BadWordFilterCharacter("so, bad"), std::nullopt);
}
