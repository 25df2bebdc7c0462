/*
 * Plays the modes whose monsters come by the clock, from the entry to the return, and checks what
 * a run costs and pays. The fixture swaps the medicine table for three short levels; a test then
 * sets hit points, tickets or the state of the server, enters, slays until the run is over and
 * waits for the way back. The ticket is spent with the report of a win and not at the entry, so
 * the tests compare levels, stones and tickets afterwards, in places both in the game and on the
 * server.
 */
#include "game/core/app/AppManager.h"
#include "game/core/app/GaugeType.h"
#include "game/core/ui/UIBase.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/ModeTables.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "tests/support/ModeFixture.h"

namespace {

using namespace testing;
using enum eContentType;
constexpr auto ticket = eSubTypeResource::ticket_content_type2, stone = eSubTypeResource::ruzaz_stone;

// Three short levels of the medicine works, which pay 100, 200 and 300 stones.
class StreamStageTest : public ModeFixture {
protected:
    // The real levels are copied before PutLevels replaces their table, so that one test can put
    // them back. Five tickets and no stones make the later amounts easy to read: one win on level
    // 1 leaves 4 and 100.
    void SetUp() override {
        ModeFixture::SetUp();
        for (auto& row : TableMgr::GetAllList<tc_jj_medicine_stage>()) realLevels.push_back(*row);
        PutLevels(1);
        Give(ticket, 5);
        Give(stone, 0);
    }

    void PutLevels(const BigInteger& hp) {
        // The rows start as copies of level 1, so the fields that aren't set below keep its
        // values. This also works when a test calls PutLevels again, as the table then still has a
        // level 1.
        std::vector<tc_jj_medicine_stage> rows(3, *TableMgr::Get<tc_jj_medicine_stage>(1));
        for (int level = 1; auto& row : rows) {
            row.LEVEL = level++;
            row.MOB_TID = {101, 102, 103};
            row.BOSS_TID = 110;
            row.MOB_COUNT = 6;
            row.BOSS_COUNT = 3;
            row.GEN_TIME = 0.5f;
            row.MOB_HP = row.BOSS_HP = hp;
            row.REWARD_VALUE = {100 * row.LEVEL};
        }
        TableMgr::Put(std::move(rows));
    }

    // Returns as soon as the fight is over, before the result or an error is dealt with, so that
    // each test can follow its own ending.
    void Win() {
        ASSERT_TRUE(Enter(JJMedicineStage));
        ASSERT_TRUE(SlayUntilOver());
    }

    std::vector<tc_jj_medicine_stage> realLevels;
};

TEST_F(StreamStageTest, MonstersComeByTheClockAndTheLastKillPaysTheLevelAfterTheBest) {
    // With so many hit points nobody dies while the monsters are being counted.
    PutLevels(1'000'000);
    // Level 1 is the best so far, so the run is on level 2 and pays 200.
    SetCleared(JJMedicineStage, 1);
    std::vector<BigInteger> kills;
    GlobalEvent::RefreshGauge.Add(listener, [&](auto& cur, auto& max, auto&&, auto&&, eGaugeType type) {
        // Only the gauge that counts to the level's six monsters is of interest. The listener is
        // added before the entry, because the first value, 0, comes before any kill.
        if (type == eGaugeType::reverse && max == 6) kills.push_back(cur);
    });
    Protect();
    ASSERT_TRUE(Enter(JJMedicineStage));
    Wait(1.3);
    EXPECT_EQ(Scene().monsters.GetAllMonsters().size(), 2u);
    Wait(4);
    std::vector<int> kinds;
    for (Monster* monster : Scene().monsters.GetAllMonsters()) kinds.push_back(monster->GetTid());
    // Each third monster is a boss and takes the place of the ordinary one, which is why 103 never
    // comes.
    EXPECT_THAT(kinds, ElementsAre(101, 102, 110, 101, 102, 110));

    ASSERT_TRUE(SlayUntilOver());
    EXPECT_THAT(kills, ElementsAre(0, 1, 2, 3, 4, 5, 6));
    ASSERT_TRUE(Shows("ResultContentPopup/obj_clear"));
    Wait(0.5);
    EXPECT_EQ(TextOf("ResultContentPopup/obj_reward/txt_count"), "200");
    Photograph("medicine_won");
    Wait(2.3);
    EXPECT_TRUE(IsShown("ResultContentPopup"));
    ASSERT_TRUE(ComesBack(1));
    EXPECT_FALSE(IsShown("ResultContentPopup"));
    EXPECT_EQ(Cleared(JJMedicineStage), 2);
    EXPECT_EQ(Have(stone), 200);
    EXPECT_EQ(Have(ticket), 4);
}

TEST_F(StreamStageTest, HeroesWinTheRealFirstLevelFromTheMenuAndComeBackToItsCard) {
    TableMgr::Put(realLevels);
    autoSkill = true;
    AppManager::I().OpenUI("01_Contents/UI/Content/RES/Bundle/ContentPopup")->Call("Shortcut", "1");
    ASSERT_TRUE(Tap("btn_enter"));
    ASSERT_TRUE(Fights(JJMedicineStage));
    Wait(14);
    Photograph("medicine_fight");
    // The heroes fight for themselves here, without Slay, so the win may take up to a minute.
    ASSERT_TRUE(Shows("ResultContentPopup/obj_clear", 60));
    ASSERT_TRUE(Tap("btn_close"));
    ASSERT_TRUE(ComesBack(1));
    EXPECT_EQ(TextOf("ContentPopup/text_name"), "JJ제약");
    EXPECT_EQ(TextOf("ContentPopup/text_enter"), "Enter Level 2");
}

TEST_F(StreamStageTest, WhoFallsRunsOutOfTimeOrLeavesKeepsHisTicket) {
    PutLevels(1'000'000'000);
    // The retry is switched on and there are tickets left, and still a lost run has to lead back.
    ContentInfoExtension::SetAutoTry(JJMedicineStage, true);
    struct Case {
        const char* name;
        std::function<void()> during;
        bool hasResult;
    };
    const Case cases[] = {{"fallen", [] { MyTeam().SetAllDie(); }, true},
                          {"left", [] { GlobalEvent::ExitContent(); }, false},
                          {"late", [this] { Protect(), Wait(57.5); }, true}};
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        ASSERT_TRUE(Enter(JJMedicineStage));
        Wait(2);
        test.during();
        EXPECT_EQ(Shows("ResultContentPopup/obj_failed", 1), test.hasResult);
        if (test.hasResult) {
            EXPECT_THAT(Scene().monsters.GetAllMonsters(), IsEmpty());
            EXPECT_FALSE(IsShown("ResultContentPopup/obj_reward"));
            // The back key leads on as the button does, once the player has seen the result.
            Wait(0.4);
            Hand::Back();
        }
        ASSERT_TRUE(ComesBack(1));
    }
    // None of the three ends may send a report, and without a report no ticket is taken.
    EXPECT_EQ(server.Count(RewardContentReq::path), 0);
    EXPECT_EQ(Have(ticket), 5);
}

TEST_F(StreamStageTest, TheAutomaticRetryEndsWithTheTicketsAndWithTheLevels) {
    ContentInfoExtension::SetAutoTry(JJMedicineStage, true);
    Give(ticket, 2);
    Win();
    ASSERT_TRUE(Fights(JJMedicineStage));
    ASSERT_TRUE(SlayUntilOver());
    ASSERT_TRUE(ComesBack(4));
    // The first ticket won level 1 and the retry won level 2 with the second; then there was none
    // left for another.
    EXPECT_EQ(Have(stone), 100 + 200);

    Give(ticket, 2);
    Win();
    ASSERT_TRUE(ComesBack(4));
    EXPECT_EQ(Cleared(JJMedicineStage), 3);
    // Level 3 is the last, so the retry stops although a ticket remains.
    EXPECT_EQ(Have(ticket), 1);
}

TEST_F(StreamStageTest, ARefusedReportIsToldAndLeadsBack) {
    // The run itself can be played without a ticket; it is the report that the server turns down.
    Give(ticket, 0);
    Win();
    ASSERT_TRUE(Until("mBtn1"));
    EXPECT_FALSE(IsShown("ResultContentPopup"));
    ASSERT_TRUE(ComesBack());
    EXPECT_EQ(Cleared(JJMedicineStage), 0);
    EXPECT_EQ(Have(stone), 0);
}

TEST_F(StreamStageTest, AClearWhoseReplyIsLostIsFoundOutAndKept) {
    Silence(RewardContentReq::path);
    Win();
    ASSERT_TRUE(ComesBack());
    // The server has booked the win although its answer was lost. The game has to learn that
    // without a second report.
    EXPECT_EQ(server.Count(RewardContentReq::path), 1);
    EXPECT_EQ(Cleared(JJMedicineStage), 1);
    EXPECT_EQ(HaveOnServer(stone), 100);
    EXPECT_EQ(Have(stone), 100);
    EXPECT_EQ(Have(ticket), 4);
}

TEST_F(StreamStageTest, AServerThatIsRestartedCostsNothingThatItHadTaken) {
    // During the fight.
    ASSERT_TRUE(Enter(JJMedicineStage));
    server.Stop();
    server.Start();
    ASSERT_TRUE(SlayUntilOver());
    ASSERT_TRUE(Shows("ResultContentPopup/obj_clear"));
    // Away when the result closes.
    server.Stop();
    EXPECT_FALSE(ComesBack(8));
    server.Start();
    ASSERT_TRUE(ComesBack());

    // Away for the report, which never arrives.
    ASSERT_TRUE(Enter(JJMedicineStage));
    server.Stop();
    ASSERT_TRUE(SlayUntilOver());
    Wait(3);
    server.Start();
    ASSERT_TRUE(ComesBack());
    // These are the amounts of the first run alone: level 1, 100 stones and one ticket spent. The
    // second win never reached the server, so the game may not keep it either.
    EXPECT_EQ(Cleared(JJMedicineStage), 1);
    EXPECT_EQ(Have(stone), 100);
    EXPECT_EQ(HaveOnServer(stone), 100);
    EXPECT_EQ(Have(ticket), 4);
    EXPECT_EQ(HaveOnServer(ticket), 4);
}

TEST_F(StreamStageTest, TheSpacePoliceHasItsOwnLevels) {
    SetCleared(JJMedicineStage, 2);
    Give(eSubTypeResource::ticket_content_type5, 1);
    ASSERT_TRUE(Enter(SpacePoliceStage));
    ASSERT_TRUE(SlayUntilOver());
    ASSERT_TRUE(ComesBack());
    // Had the two modes shared their progress, this run would have led from 2 to 3.
    EXPECT_EQ(Cleared(SpacePoliceStage), 1);
    EXPECT_EQ(Cleared(JJMedicineStage), 2);
}

}  // namespace
