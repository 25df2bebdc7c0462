/*
 * Plays the modes that send their monsters in waves, and with them the card event and the
 * roguelike, on the game's own tables, in which single tests change a few rows. WaveOutcomeTest
 * takes five modes through the same wins, losses and server troubles; the other tests look at the
 * gauge, header, clock or banners of one mode. Banners are collected from an event, and
 * SlayUntilBanner and WaveIsOut use them and the monsters on the field to stop a run at a known
 * point, where its numbers can be read.
 */
#include "game/battle/units/effects/FxDropItem.h"
#include "game/core/app/GaugeType.h"
#include "game/net/EventCalls.h"
#include "game/records/calls/ClanCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ModeTables.h"
#include "server/Caller.h"
#include "server/social/Clans.h"
#include "tests/support/ModeFixture.h"

namespace {

using namespace testing;
using enum eContentType;
using Resource = eSubTypeResource;

// The game's own levels, and a player who may enter them all.
class WaveStageTest : public ModeFixture {
protected:
    void SetUp() override {
        ModeFixture::SetUp();
        for (auto ticket :
             {Resource::ticket_content_type1, Resource::ticket_content_type6, Resource::ticket_content_type7})
            Give(ticket, 9);
        // The clan dungeon needs a player who is in a clan.
        OnServer([](Caller& caller) { Clans::Found(caller, {.clan_icon = 1, .clan_name = "Owls"}); });
        GlobalEvent::OpenStageWaveInfoFlowUI.Add(listener, [this](int wave) {
            // The basic stage has waves too, and its banners would mix with those of the mode
            // under test.
            if (Scene().CurContent() != BasicStage) banners.push_back(wave);
        });
    }

    static StageCtrlBase& Run() { return *Scene().CurStageCtrl(); }
    static std::string Gauge() { return TextOf("obj_stage_info/gauge/txt_gauge"); }
    static std::string Header() { return TextOf("obj_stage_info/txt_stage_name"); }
    static std::vector<Monster*> Standing() {
        auto monsters = Scene().monsters.GetAllMonsters();
        // Monsters that can't be aimed at yet are left out along with the dead, so a wave counts
        // only once it can be fought.
        std::erase_if(monsters, [](Monster* monster) { return monster->IsDead() || !monster->IsTarget; });
        return monsters;
    }

    // Plays until the next wave is out. Meanwhile nobody strikes.
    bool WaveIsOut(size_t count) {
        // The heroes stay paused after the return as well, so that the hit points and counts read
        // next hold still. Further kills come from Slay or TakeDamage.
        MyTeam().PausePlayerFSM(true);
        bool isOut = PlayUntil([count] { return Standing().size() == count; }, 8);
        Wait(0.1);
        return isOut;
    }
    // Stops at the end of the run too, or a banner that never comes would keep it going forever.
    // The list isn't emptied between runs, so a number that is still the last one from the run
    // before ends the loop at once.
    void SlayUntilBanner(int number) {
        while (!Run().IsOver() && (banners.empty() || banners.back() != number)) Slay();
    }

    static void SetConst(const std::string& key, int index, int value) {
        // Put replaces the whole table, so all rows are copied and only the one with this key and
        // index is changed. If there is no such row, the table stays as it was.
        std::vector<tc_const> rows;
        for (auto& row : TableMgr::GetAllList<tc_const>()) {
            rows.push_back(*row);
            if (row->KEY == key && row->INDEX == index) rows.back().VALUE = value;
        }
        TableMgr::Put(std::move(rows));
    }

    std::vector<int> banners;
};

// ---- Every mode to every end ----

struct Mode {
    eContentType type;
    // The request that reports a win, which the tests refuse, silence or count.
    const char* report;
    int best, won;  // the player's level before the run, and after a win
    // With none, the checks of the payment are skipped.
    Resource pay;

    // Also gives the test instances their names, through PrintToStringParamName.
    friend std::ostream& operator<<(std::ostream& out, const Mode& mode) { return out << NameOf(mode.type); }
};

class WaveOutcomeTest : public WaveStageTest, public WithParamInterface<Mode> {
protected:
    void SetUp() override {
        WaveStageTest::SetUp();
        // Keeps the heroes from falling by chance, so that a run ends in the way the test has
        // chosen.
        Protect();
    }

    // The clan dungeon has to be told its level, the one after the best; the others are entered
    // with 0 and find theirs themselves.
    void Begin() { ASSERT_TRUE(Enter(mode.type, mode.type == ClanDungeonStage ? Cleared(mode.type) + 1 : 0)); }

    const Mode mode = GetParam();
};

TEST_P(WaveOutcomeTest, AWinIsKeptWheneverTheServerHasTakenIt) {
    enum Server { Answers, Refuses, IsSilent, Restarts, IsAway };
    struct Case {
        Server server;
        bool hasResult, isKept;
    };
    for (auto [state, hasResult, isKept] :
         {Case{Answers, true, true}, Case{IsSilent, false, true}, Case{Restarts, true, true},
          Case{IsAway, false, false}, Case{Refuses, false, false}}) {
        SCOPED_TRACE(state);
        // One player goes through all five cases, so the level and the payment are set back before
        // each.
        SetCleared(mode.type, mode.best);
        if (mode.pay != Resource::none) Give(mode.pay, 0);
        Begin();
        // The trouble starts after the entry, which has to succeed, and before the last kill,
        // which sends the report.
        if (state == Refuses) Refuse(mode.report);
        if (state == IsSilent) Silence(mode.report);
        if (state == Restarts || state == IsAway) server.Stop();
        if (state == Restarts) server.Start();
        ASSERT_TRUE(SlayUntilOver());

        EXPECT_EQ(Shows("ResultContentPopup/obj_clear", 1), hasResult);
        if (state == Refuses) EXPECT_TRUE(Sees("mBtn1"));
        // The return needs the server as well, so it has to be up again before ComesBack.
        if (state == IsAway) server.Start();
        if (state == Answers) Wait(0.6), Photograph(fmt::format("{}_won", NameOf(mode.type)));
        ASSERT_TRUE(ComesBack());
        // Lifts the refusal or the silence, which would otherwise reach into the next case.
        Mend(mode.report);
        EXPECT_EQ(Cleared(mode.type), isKept ? mode.won : mode.best);
        if (mode.pay == Resource::none || state == Refuses) continue;
        EXPECT_EQ(Have(mode.pay) > 0, isKept);
        // The game may not show an amount that the server doesn't have, whether the win was kept
        // or not.
        EXPECT_EQ(Have(mode.pay), HaveOnServer(mode.pay));
    }
}

TEST_P(WaveOutcomeTest, WhoFallsRunsOutOfTimeOrLeavesReportsNothing) {
    enum End { Falls, IsLate, Leaves };
    // A limit of five seconds lets the late run end soon. It is still longer than the 3.5 seconds
    // in which leaving must not bring up a result.
    SetConst("contents_timer", int(mode.type), 5);
    for (End end : {Falls, IsLate, Leaves}) {
        SCOPED_TRACE(end);
        Begin();
        // Without the pause the heroes might win before the time is up.
        MyTeam().PausePlayerFSM(true);
        if (end == Falls) MyTeam().SetAllDie();
        if (end == Leaves) ASSERT_TRUE(Tap("obj_content_exit") && Tap("mBtn1"));
        EXPECT_EQ(Shows("ResultContentPopup/obj_failed", end == IsLate ? 9 : 3.5), end != Leaves);
        ASSERT_TRUE(ComesBack());
        EXPECT_EQ(Cleared(mode.type), 0);
    }
    // Counted over all three ends together.
    EXPECT_EQ(server.Count(mode.report), 0);
}

TEST_P(WaveOutcomeTest, TheFightStandsUnderTheHeaderOfItsLevel) {
    SetCleared(mode.type, 6);
    Begin();
    Wait(3.4);
    // After level 6 the other modes go on with 7, but the puzzle starts further back, at 2.
    EXPECT_THAT(Header(), HasSubstr(mode.type == PuzzleStage ? "2" : "7"));
    EXPECT_THAT(Standing(), Not(IsEmpty()));
    Photograph(fmt::format("{}_fight", NameOf(mode.type)));
}

// The puzzle starts with 49 because its run goes on from level to level: slain to the end, it
// stops at 50, the last.
INSTANTIATE_TEST_SUITE_P(, WaveOutcomeTest,
                         Values(Mode{RazizBankStage, RewardContentReq::path, 1, 2, Resource::gold},
                                Mode{GameCenterStage, RewardContentReq::path, 0, 1, Resource::title_stone},
                                Mode{PuzzleStage, RewardContentReq::path, 49, 50, Resource::puzzle_piece_stone},
                                Mode{ClanDungeonStage, ClearClanDungeonReq::path, 2, 3, Resource::none},
                                Mode{LimitDungeonPelmora, RewardContentReq::path, 0, 1, Resource(24)}),
                         PrintToStringParamName());

// ---- What is each mode's own ----

TEST_F(WaveStageTest, TheFirstLevelsThatTheMainQuestAsksForAreWonWithoutAnyGrowth) {
    for (auto type : {RazizBankStage, GameCenterStage}) {
        for (int level : {1, 2}) {
            SCOPED_TRACE(fmt::format("{} {}", NameOf(type), level));
            // Level 1 has to be won even without skills.
            autoSkill = level > 1;
            ASSERT_TRUE(Enter(type));
            ASSERT_TRUE(PlayUntil([] { return Run().IsOver(); }, 100));
            ASSERT_TRUE(ComesBack());
            // A lost run is over as well, so only the level tells that it was won.
            EXPECT_EQ(Cleared(type), level);
        }
    }
}

TEST_F(WaveStageTest, TheBankCountsAllWavesDownAndItsClockRunsOnlyWhileOneIsOut) {
    ASSERT_TRUE(Enter(RazizBankStage));
    EXPECT_EQ(Gauge(), "30 / 30");
    ASSERT_TRUE(WaveIsOut(8));
    std::vector<int> kinds;
    for (Monster* monster : Standing()) kinds.push_back(monster->GetTid() % 10);
    // The kinds take turns, and eight monsters end on the second of them.
    EXPECT_THAT(kinds, ElementsAre(1, 2, 3, 1, 2, 3, 1, 2));
    Wait(1);
    SlayUntilBanner(2);
    // The gauge counts the monsters of all waves together: 30 less the 8 of the first wave.
    EXPECT_EQ(Gauge(), "22 / 30");
    ASSERT_TRUE(WaveIsOut(10));
    // The turns begin again with each wave; carried on from the first, this would be kind 3.
    EXPECT_EQ(Standing()[0]->GetTid() % 10, 1);
    // About one second was used up while the first wave stood. The banner between the waves took
    // nothing from the clock.
    EXPECT_NEAR(Run().RemainLimit(), 59, 0.3);
}

TEST_F(WaveStageTest, TheGameCenterShowsTheHitPointsOfAWaveAndAnnouncesNoSingleOne) {
    ChangeRow<tc_game_center_stage>(1, [](auto& row) { row.WAVE = {3, 2}, row.MOB_HP = 100; });
    ChangeRow<tc_game_center_stage>(2, [](auto& row) { row.WAVE = {1}; });
    ASSERT_TRUE(Enter(GameCenterStage));
    ASSERT_TRUE(WaveIsOut(3));
    // The blow of 500 takes only the 100 that the monster had. It is then no longer among the
    // standing, so the 30 hit the next one: 300 - 100 - 30 = 170.
    Standing()[0]->TakeDamage(500);
    Standing()[0]->TakeDamage(30);
    EXPECT_EQ(Gauge(), "170 / 300");
    SlayUntilBanner(2);
    // The gauge starts afresh with each wave, here two monsters of 100.
    EXPECT_EQ(Gauge(), "200 / 200");
    ASSERT_TRUE(SlayUntilOver() && ComesBack());

    ASSERT_TRUE(Enter(GameCenterStage));
    EXPECT_THAT(Standing(), SizeIs(1));
    // Both banners are from the first run. The second level has a single wave, which stands there
    // at once and adds none.
    EXPECT_THAT(banners, ElementsAre(1, 2));
}

TEST_F(WaveStageTest, TheClanDungeonEndsWithItsBoss) {
    Protect();
    ASSERT_TRUE(Enter(ClanDungeonStage, 1));
    SlayUntilBanner(0);
    // The boss is announced as wave 0, after the three ordinary ones.
    EXPECT_THAT(banners, ElementsAre(1, 2, 3, 0));
    ASSERT_TRUE(WaveIsOut(1));
    Monster& boss = *Standing()[0];
    boss.TakeDamage(boss.GetUnitStat().maxHp / 2);
    EXPECT_THAT(Gauge(), AllOf(StartsWith("50"), EndsWith("%")));
    // The boss gets the full time, whatever the waves before him took.
    EXPECT_NEAR(Run().RemainLimit(), 90, 0.5);
}

TEST_F(WaveStageTest, ThePuzzlePaysForTheLastLevelThatWasCleared) {
    Protect();
    SetCleared(PuzzleStage, 6);
    ASSERT_TRUE(Enter(PuzzleStage));
    SlayUntilBanner(9);
    EXPECT_THAT(banners, ElementsAre(2, 3, 4, 5, 6, 7, 8, 9));
    EXPECT_THAT(Header(), HasSubstr("9"));
    EXPECT_EQ(Gauge(), "8 / 8");
    // One clock, which runs through seven banners.
    EXPECT_LT(Run().RemainLimit(), 90 - 7 * 2);
    // The fall on level 9 still ends in a clear, since level 8 is done and beats the best of 6.
    MyTeam().SetAllDie();
    ASSERT_TRUE(Shows("ResultContentPopup/obj_clear"));
    ASSERT_TRUE(ComesBack());
    EXPECT_EQ(Cleared(PuzzleStage), 8);
}

TEST_F(WaveStageTest, AnExitFromThePuzzleWaitsForTheLevelAndGivesWayToTheReportOfTheLast) {
    Protect();
    SetCleared(PuzzleStage, 49);
    // Level 49 is already the player's best, so leaving after it reports nothing. Level 50 is new
    // and the last, so the end of the run sends one report.
    for (int level : {49, 50}) {
        ASSERT_TRUE(Enter(PuzzleStage));
        SlayUntilBanner(level);
        ASSERT_TRUE(WaveIsOut(8));
        // Counted before the exit, to show that the request to leave and the end of the run
        // together lead back only once.
        int returns = server.Count(BasicStageEnterReq::path);
        GlobalEvent::ExitContent();
        // The message says that the game returns to the adventure when this level is over.
        EXPECT_EQ(TextOf("GlobalFlowPopup"), "이번 단계가 끝나면 모험으로 돌아갑니다.");
        EXPECT_FALSE(ComesBack(1));
        ASSERT_TRUE(SlayUntilOver() && ComesBack());
        EXPECT_EQ(Cleared(PuzzleStage), level);
        EXPECT_EQ(server.Count(RewardContentReq::path), level - 49);
        EXPECT_EQ(server.Count(BasicStageEnterReq::path), returns + 1);
    }
}

TEST_F(WaveStageTest, EachHeroFightsHisOwnWayThroughTheFencesToTheBoss) {
    std::vector<tc_limit_stage> rows;
    for (int hero = 0; hero < 4; ++hero) {
        // The table is keyed by hero and level. Only the first level of each of the four is put
        // back, with hit points that go quickly.
        auto& row = rows.emplace_back(*TableMgr::Get<tc_limit_stage>(hero, 1));
        row.MOB_HP = row.BOSS_HP = 10;
        row.NEED_PIERCE = 0;
    }
    TableMgr::Put(std::move(rows));
    Protect();
    for (auto type : {LimitDungeonZoffle, LimitDungeonDorvik, LimitDungeonPelmora, LimitDungeonQuillo}) {
        SCOPED_TRACE(NameOf(type));
        ASSERT_TRUE(Enter(type));
        // The number of the mode less 100 is its hero, who has to stand alone on the field.
        ASSERT_THAT(MyTeam().Units(), ElementsAre(MyTeam().Get(ePlayerType(int(type) - 100))));
        EXPECT_NEAR(Run().RemainLimit(), 90 - 1.2, 0.1);
        // The boss is there from the start but can't be aimed at until the hero has come through
        // to him.
        Lent<Monster> boss = Scene().monsters.GetAllMonsters().at(0);
        ASSERT_TRUE(PlayUntil([&] { return boss->IsTarget; }, 80));
        // He still has all 10 hit points, so nothing struck him before his turn.
        EXPECT_EQ(boss->GetUnitStat().curHp, 10);
        EXPECT_EQ(Scene().mapInfo.max.x, 18);
        ASSERT_TRUE(Shows("ResultContentPopup/obj_clear"));
        Hand::Back();
        ASSERT_TRUE(ComesBack());
        EXPECT_EQ(Cleared(type), 1);
    }
}

// ---- The card event ----

class CardEventTest : public WaveStageTest {
protected:
    static constexpr auto normal = Resource::fixed_time_event_zedada_card_normal,
                          flex = Resource::fixed_time_event_zedada_card_flex;

    void Begin() {
        // One of this resource is the price of an entry.
        Give(Resource(800), 1);
        Network::SendEnterEventZedada(false);
        ASSERT_TRUE(Fights(EventZedadaCardStage));
    }
    static std::vector<FxEventDropItem*> Cards() {
        std::vector<FxEventDropItem*> cards;
        for (auto* scene : World::I().Scenes()) {
            for (auto& root : scene->Roots()) {
                // Cards under roots that are switched off don't count as lying on the field.
                if (root->IsActive()) std::ranges::copy(root->GetAllBelow<FxEventDropItem>(), back_inserter(cards));
            }
        }
        return cards;
    }
    // Picks up a card by setting the hero down on it. The wait comes even when there is no card,
    // so a loop around this call always moves the clock on.
    void Collect() {
        if (auto cards = Cards(); !cards.empty())
            Hero(ePlayerType::ruzaz).Host().SetWorldPosition(cards[0]->Host().WorldPosition());
        Wait(0.1);
    }
};

TEST_F(CardEventTest, CardsWaitForTheButlerAndNoMoreOfThemThanThereIsRoomFor) {
    SetConst("event_zedada_card_time", 0, 500);
    SetConst("event_zedada_card_time", 1, 900);
    Begin();
    EXPECT_FALSE(IsShown("obj_content_exit"));
    EXPECT_THAT(Cards(), IsEmpty());
    Player& butler = Hero(ePlayerType::ruzaz);
    // Not one card lies there until the butler has moved.
    ASSERT_TRUE(Play(Hand::Drag("obj_canvas", {-80, 0}, 0.4f)));
    EXPECT_LT(butler.Pos().x, -1);

    Wait(6);
    // There is room for five cards of one kind and two of the other, and six seconds fill it.
    ASSERT_THAT(Cards(), SizeIs(5 + 2));
    Photograph("cards_fight");
    // The sum is taken because the card picked up may be of either kind.
    int before = GlobalEvent::GetCardCount(0) + GlobalEvent::GetCardCount(1);
    Collect();
    EXPECT_GT(GlobalEvent::GetCardCount(0) + GlobalEvent::GetCardCount(1), before);
    // The place that was freed has been filled again.
    EXPECT_THAT(Cards(), SizeIs(5 + 2));
}

TEST_F(CardEventTest, APaidEntryIsPlayedThoughItsReplyWasLost) {
    // Silenced before the entry, so Begin only passes if the game gets into the fight without the
    // reply.
    Silence(EnterEventZedadaReq::path);
    Begin();
    EXPECT_EQ(Have(Resource(800)), 0);
}

TEST_F(CardEventTest, AllCardsOfAPerfectRunAreKeptWheneverTheServerHasTakenThem) {
    enum Server { Answers, IsSilent, Restarts, Refuses };
    SetConst("contents_timer", int(EventZedadaCardStage), 11);
    for (Server state : {Answers, IsSilent, Restarts, Refuses}) {
        SCOPED_TRACE(state);
        Give(normal, 0);
        Give(flex, 0);
        Begin();
        if (state == IsSilent) Silence(UseZedadaCoinReq::path);
        if (state == Restarts) server.Stop(), server.Start();
        if (state == Refuses) Refuse(UseZedadaCoinReq::path);
        while (!Run().IsOver()) Collect();
        Wait(0.6);
        // Unlike in the wave modes, the result appears even when the server is silent or refuses.
        EXPECT_TRUE(IsShown("EventZedadaStageResultPopup"));
        if (state == Answers) Photograph("cards_over");
        ASSERT_TRUE(ComesBack());
        Mend(UseZedadaCoinReq::path);
        EXPECT_FALSE(IsShown("EventZedadaStageResultPopup"));
        // A perfect run brings three normal cards and two flex ones, and a refusal leaves none of
        // them.
        EXPECT_EQ(Have(normal), state == Refuses ? 0 : 3);
        EXPECT_EQ(Have(flex), state == Refuses ? 0 : 2);
        // The butler was on his own in the event; afterwards all four heroes have to be back.
        EXPECT_THAT(MyTeam().Heroes(), SizeIs(4));
        if (state == Answers)
            EXPECT_TRUE(IsShown("FixedTimeEventGroupZedadaCard")) << "back where the player came from";
    }
}

// ---- The roguelike ----

TEST_F(WaveStageTest, TheRoguelikeBuildsThePickedUnitAndGoesNoFurther) {
    ASSERT_TRUE(Enter(RoguelikeStage));
    Wait(1);
    EXPECT_THAT(MyTeam().Units(), IsEmpty());
    Photograph("roguelike_pick");
    ASSERT_TRUE(Tap("btn_start_pelmora"));
    Wait(2);
    Photograph("roguelike_picked");
    EXPECT_THAT(MyTeam().Units(), ElementsAre(MyTeam().Get(ePlayerType::pelmora)));
    EXPECT_FALSE(Run().IsOver() || IsShown("obj_rg_start") || IsShown("obj_content_exit"));
    // Two seconds after the pick the clock still shows its full time, so the run hasn't begun to
    // count.
    EXPECT_EQ(TextOf("obj_stage_info/timer/txt_gauge"), "90.00");

    // There is no exit button in this mode, so the test goes back by the call itself.
    Scene().ReturnToBasicStage();
    ASSERT_TRUE(ComesBack());
    ASSERT_TRUE(Enter(RoguelikeStage));
    // The pick is remembered: on the second entry the unit stands there without a tap.
    EXPECT_THAT(MyTeam().Units(), ElementsAre(MyTeam().Get(ePlayerType::pelmora)));
}

}  // namespace
