// The races for damage, the promotion and the arena.
#include "engine/ui/Canvas.h"
#include "game/battle/bosses/BossEffects.h"
#include "game/battle/units/UnitView.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GaugeType.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/net/ArenaCalls.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/RankCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/StageTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "server/Caller.h"
#include "server/social/Clans.h"
#include "server/social/Neighbours.h"
#include "tests/support/ModeFixture.h"

namespace {

using namespace testing;
using enum eContentType;
using enum eSubTypeResource;
using State = MonsterFSMState;
constexpr auto express = ZazodaExpressStage, zirev = ZirevBigBossStage, season = SeasonRankBigBossStage,
               raid = ClanRaidBigBossStage, promotion = PromotionBigBossStage, arena = PvpStage;

// Begin chains admission, the change of stage and the wait for the fight. The three accessors look
// the scene up anew on each call, so their results must not be kept across a change of stage.
// Boss() needs a monster already in the list, because at(0) throws on an empty one, and Enemy() is
// for modes that have a second team.
class BossStageTest : public ModeFixture {
protected:
    static UserInfoClient& User() { return MyTeam().User(); }
    static Monster& Boss() { return *Scene().monsters.GetAllMonsters().at(0); }
    static Team& Enemy() { return *::Ref(Scene().EnemyTeam()); }

    // Does what the mode's screen does before the fight, and plays until that begins.
    bool Begin(eContentType type, int tid = 1) { return IsAdmitted(type) && Enter(type, tid); }
    // Both kinds of ticket are given whatever the type, and Counted depends on this when it
    // subtracts from six. A promotion also needs cleared stages, which are written on the server.
    // The modes that are paid for on entering then send their calls. For express, zirev and
    // promotion the last expression is true without any call, since type != arena cuts EnterArena
    // off.
    bool IsAdmitted(eContentType type) {
        Give(ticket_content_type3, 3);
        Give(ticket_content_type4, 3);
        if (type == promotion) OnServer([](Caller& caller) { caller.user.userStageInfo.clear_stage_id = 50; });
        AppManager::I().CloseAllUI();
        return type == season ? EnterSeason() : type == raid ? EnterRaid() : type != arena || EnterArena();
    }

    // Every fight lasts so many seconds at most.
    static void SetLimit(int seconds) {
        // The rows are copied because GetAllList hands out pointers, and Put is given the whole
        // list, changed or not. The row with INDEX 0 keeps its value.
        std::vector<tc_const> rows;
        for (auto& row : TableMgr::GetAllList<tc_const>()) {
            rows.push_back(*row);
            if (row->KEY == "contents_timer" && row->INDEX != 0) rows.back().VALUE = seconds;
        }
        TableMgr::Put(std::move(rows));
    }

    // The fight is on, but only the test strikes.
    static void HoldAll() {
        // The boss itself isn't paused. The second team is asked for first, because races and
        // promotions have none and Enemy() would have nothing to refer to.
        MyTeam().PausePlayerFSM(true);
        if (Scene().EnemyTeam()) Enemy().PausePlayerFSM(true);
    }
    // False means that the fight was still on when the time ran out. Some tests expect just that,
    // so a short limit here is a check and not only a patience.
    bool Ends(double seconds = 100) {
        return PlayUntil([] { return Scene().CurStageCtrl()->IsOver(); }, seconds);
    }
    static const char* ResultOf(eContentType type) {
        return type == promotion ? "ClearPromotionPopup" : type == arena ? "PvpStageResultPopup" : "ResultContentPopup";
    }

private:
    // Being over isn't yet success: the call is played to its end first, and only then is its own
    // verdict read.
    bool Succeeds(const Network::SentCall& call) {
        return PlayUntil([&] { return call.IsOver(); }) && call;
    }

    // The reply names the boss and the background. Both must be in the scene before Begin goes on
    // to Enter, which builds the stage. If the call fails, the scene is left as it was.
    bool EnterSeason() {
        Give(season_rank_ticket, 1);
        auto entry = Network::SendEnterSeasonRankStage(false, false);
        if (!Succeeds(entry)) return false;
        Scene().RankBossTid = entry->targetBossTid;
        Scene().RankBossBgTid = entry->targetBossBgTid;
        return true;
    }

    bool EnterRaid() {
        // A clan is founded only where the player has none, so a test may enter the raid several
        // times. The client asks for its clan before it asks to enter, and && drops the second
        // call if the first fails.
        OnServer([](Caller& caller) {
            if (!Clans::Of(caller.realm, caller.user.uid)) Clans::Found(caller, {.clan_icon = 1});
        });
        return Succeeds(Network::SendGetMyClanInfo()) && Succeeds(Network::SendEnterClanRaid());
    }

    // Without neighbours it is against a player as new as this one.
    bool EnterArena() {
        // The exchange makes the second account on the first entry only. The arena test enters
        // five times, and would otherwise create an account for each fight.
        if (!std::exchange(mHasRival, true))
            server.With([](Realm& realm) { realm.StartSession(realm.CreateAccount("jun")); });
        return Succeeds(Network::SendEnterPvp(false, 0));
    }

    // It belongs to the fixture object, which the test framework makes anew for each test, so
    // every test starts without a rival.
    bool mHasRival = false;
};

// ---- Races for damage ----

TEST_F(BossStageTest, TheScoreClimbsTheLadderAndTheBossHasTheStrengthOfTheNextRung) {
    // Three copies of one row become a ladder of known numbers: goals 1000, 5000 and 20000, attack
    // 1, 2 and 3, and a need for pierce on the third rung only. The level is raised in the last
    // statement, because the ones before it still read the old value.
    std::vector rows(3, *TableMgr::Get<tc_zirev_bigboss_stage>(1));
    for (int level = 1; auto& row : rows) {
        row.VALUE = std::array{1000, 5000, 20000}[size_t(level - 1)];
        row.MOB_ATK = level;
        row.NEED_PIERCE = level == 3 ? 999 : 0;
        row.LEVEL = level++;
    }
    TableMgr::Put(std::move(rows));
    // The listener keeps only the latest values, in the order current, maximum, score, goal. It is
    // added before Begin, so it also hears what is raised at the start.
    std::vector<BigInteger> gauge;
    GlobalEvent::RefreshGauge.Add(listener, [&](auto& cur, auto& max, auto& score, auto& goal, eGaugeType) {
        gauge = {cur, max, score, goal};
    });
    ASSERT_TRUE(Begin(zirev));
    HoldAll();

    struct Case {
        int damage;
        std::vector<BigInteger> gauge;
        int next;
    };
    // Damage adds up. 400 of 1000 fills the first gauge in part; 600 more reach 1000, so the gauge
    // starts again at 0 of 5000 - 1000 = 4000 and the boss gets the second rung's strength. The
    // last hit leaps from 1001 to 25000, past both remaining goals. With no rung above, the goal
    // stays 20000, the maximum is 0 and the current value is the surplus, 5000.
    const Case cases[] = {{400, {400, 1000, 400, 1000}, 1},
                          {600, {0, 4000, 1000, 5000}, 2},
                          {1, {1, 4000, 1001, 5000}, 2},
                          {23999, {5000, 0, 25000, 20000}, 3}};
    for (auto& hit : cases) {
        SCOPED_TRACE(hit.damage);
        Boss().TakeDamage(hit.damage);
        EXPECT_EQ(gauge, hit.gauge);
        EXPECT_EQ(Boss().GetUnitStat().attack, hit.next);
        EXPECT_EQ(Boss().GetUnitStat().pierce, hit.next == 3 ? 999 : 0);
        EXPECT_EQ(IsShown("obj_pierce"), hit.next == 3);
        EXPECT_THAT(TextOf("txt_stage_name"), HasSubstr(std::to_string(hit.next)));
    }

    // The fall of the team closes the race. The hit after it must not reach the score, or the
    // total shown and the total recorded could differ.
    MyTeam().SetAllDie();
    ASSERT_TRUE(Ends(1));
    Boss().TakeDamage(1);
    EXPECT_EQ(gauge[2], 25000) << "the score is final";
    ASSERT_TRUE(ComesBack());
    // 25000 is above all three goals, so level 3 counts as cleared. One of the three tickets from
    // Begin is gone.
    EXPECT_EQ(Cleared(zirev), 3);
    EXPECT_EQ(FindHeld<ContentInfo>(User(), zirev)->GetValue(), 25000);
    EXPECT_EQ(Have(ticket_content_type4), 2);
}

TEST_F(BossStageTest, ARaceEndsByTheClockOrTheTeamsFallAndShowsItsScoreBesideTheBestBefore) {
    SetLimit(3);
    for (eContentType type : {express, zirev, season, raid}) {
        // The order matters: the late run comes first and leaves 700 as the best, so the fallen
        // run with 300 has something to be measured against and isn't called new.
        for (bool falls : {false, true}) {
            SCOPED_TRACE(fmt::format("content {}, {}", int(type), falls ? "fallen" : "late"));
            // The fraction is there for the display: 700.9 has to read "700", where rounding would
            // give 701.
            Scene().seasonRankScore = falls ? 700.9 : 0;
            ASSERT_TRUE(Begin(type));
            EXPECT_GT(Scene().CurStageCtrl()->RemainLimit(), 2.9f) << "the clock has waited for the entrance";
            HoldAll();
            // The boss is held on to here, because Boss() takes the first of the current monsters
            // on each call and this one is asked for its state after the fight has ended.
            Lent<Monster> boss = &Boss();
            boss->TakeDamage(falls ? 300 : 700);
            if (falls) MyTeam().SetAllDie();

            // The express doesn't mind fallen heroes.
            bool endsAtOnce = falls && type != express;
            // In zirev, season and raid the fallen team ends the fight within the second.
            // Otherwise this has to time out, and the end comes from the three-second clock while
            // the next line waits for the result.
            EXPECT_EQ(Ends(1), endsAtOnce);
            ASSERT_TRUE(Shows("ResultContentPopup/obj_score"));
            Wait(0.1);
            // The boss celebrates only when the team's fall decided the race. When the clock did,
            // it dies, and so it does in express even with all heroes down.
            EXPECT_EQ(boss->GetMobFSMState(), endsAtOnce ? State::Win : State::Dying);
            Wait(1.1);
            EXPECT_EQ(TextOf("txt_cur_score"), falls ? "300" : "700");
            EXPECT_EQ(IsShown("ResultContentPopup/obj_new"), !falls);
            if (falls) EXPECT_EQ(TextOf("txt_best_score"), "700");
            EXPECT_FALSE(IsShown("txt_unreported"));
            ASSERT_TRUE(Tap("btn_close"));
            ASSERT_TRUE(ComesBack(2));
        }
    }
}

TEST_F(BossStageTest, OnlyAFightThatIsNotPaidForYetCanBeLeft) {
    for (eContentType type : {express, zirev, promotion, season, raid, arena}) {
        SCOPED_TRACE(int(type));
        bool canLeave = type == express || type == zirev || type == promotion;
        ASSERT_TRUE(Begin(type));
        Wait(2);
        EXPECT_EQ(IsShown("obj_content_exit"), canLeave);
        // The event is raised directly, also where the button is hidden, so the mode itself has to
        // refuse and not just its screen. Where it refuses, the next Begin sets out from a fight
        // that may still be running.
        GlobalEvent::ExitContent();
        EXPECT_EQ(ComesBack(2), canLeave);
    }
    // Leaving early reports nothing: no reward is asked for, and no promotion.
    EXPECT_EQ(server.Count(RewardContentReq::path) + server.Count(ClearPromotionReq::path), 0);
}

TEST_F(BossStageTest, TheQuestionWhetherToLeaveEndsWithTheFight) {
    SetLimit(3);
    ASSERT_TRUE(Begin(express));
    // The question is left unanswered. The clock runs on behind it and ends the fight, and the
    // result must not appear with the question still open.
    ASSERT_TRUE(Tap("obj_content_exit") && Until("mBtn1"));
    ASSERT_TRUE(Ends());
    EXPECT_TRUE(Shows("ResultContentPopup"));
    EXPECT_FALSE(Sees("mBtn1"));
}

TEST_F(BossStageTest, ABossLeavesNothingLoadedBehindAndComesAgain) {
    const std::string folder = "01_Contents/World/Monster/BossMob_Zirev/RES/Bundle/";
    // The second visit shows that the boss can be loaded again after its bundle was closed.
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(Begin(zirev));
        ASSERT_TRUE(PlayUntil([] { return World::I().Find<FxBossMarker>(); }));
        ::Ref<Object> marker = &World::I().Find<FxBossMarker>()->Host(), boss = &Boss().Host();
        // The weak pointer watches the asset without keeping it. The test's own load is given back
        // on the next line, so what keeps the asset alive in the following check is the running
        // fight, and after the return nothing may.
        std::weak_ptr original = ResourceMgr::I().Load<Object>(folder + "Monster_BossMob_Zirev");
        ResourceMgr::I().UnLoadAsset(folder + "Monster_BossMob_Zirev", true);
        ASSERT_FALSE(original.expired());
        GlobalEvent::ExitContent();
        ASSERT_TRUE(ComesBack());
        Frame();
        EXPECT_FALSE(marker || boss);
        EXPECT_TRUE(original.expired()) << "the bundle is closed";
    }
}

// ---- The promotion ----

TEST_F(BossStageTest, APromotionIsLostByTheClockOrTheTeamsFallAndWonByAKillAtTheLastMoment) {
    // A fall shows the failure within 0.1 seconds, the clock only after its two seconds. The boss
    // wins in both cases, and neither is reported to the server.
    SetLimit(2);
    for (bool falls : {false, true}) {
        ASSERT_TRUE(Begin(promotion));
        if (falls) MyTeam().SetAllDie();
        ASSERT_TRUE(Shows("ClearPromotionPopup/obj_failed", falls ? 0.1 : 2.1));
        Wait(0.1);
        EXPECT_EQ(Boss().GetMobFSMState(), State::Win);
        ASSERT_TRUE(ComesBack(5));
    }
    EXPECT_EQ(server.Count(ClearPromotionReq::path), 0);

    ASSERT_TRUE(Begin(promotion));
    // The kill comes with less than 0.1 seconds left, so the clock may run out while the boss is
    // still falling. The kill has to count all the same, and raises the tier from 0 to 1.
    ASSERT_TRUE(PlayUntil([] { return Scene().CurStageCtrl()->RemainLimit() < 0.1f; }));
    Slay();
    ASSERT_TRUE(Shows("ClearPromotionPopup/obj_clear"));
    ASSERT_TRUE(ComesBack());
    EXPECT_EQ(User().user_tier, 1);
}

// ---- The arena ----

TEST_F(BossStageTest, TheArenaIsWonByWhoKeepsMoreOfHisHitPoints) {
    SetLimit(3);
    int reopened = 0;
    NetLinks::ShowArena.Add(listener, [&](auto&) { ++reopened; });
    struct Case {
        int own, enemy;  // per cent
        bool win;
    };
    // A tie goes to the player, both at 0 against 0 and at 100 against 100, while 60 against 61 is
    // already lost. A side at 0 ends the fight at once; the others are decided by the clock.
    const Case cases[] = {{1, 0, true}, {0, 1, false}, {0, 0, true}, {100, 100, true}, {60, 61, false}};
    for (auto& test : cases) {
        SCOPED_TRACE(fmt::format("{} against {}", test.own, test.enemy));
        BigInteger before = Have(pvp_point);
        ASSERT_TRUE(Begin(arena));
        HoldAll();
        // Health is set directly, with both teams held, so that nothing shifts the shares before
        // the end. The product is formed before the division: left / 100 alone would be 0 for
        // anything below 100.
        for (auto [team, left] : {std::pair(&MyTeam(), test.own), std::pair(&Enemy(), test.enemy)}) {
            for (Player* hero : team->Heroes()) hero->GetUnitStat().curHp = hero->GetUnitStat().viewMaxHp * left / 100;
        }
        EXPECT_EQ(Ends(0.1), test.own == 0 || test.enemy == 0);
        ASSERT_TRUE(Shows(test.win ? "PvpStageResultPopup/obj_win" : "PvpStageResultPopup/obj_lose", 2.1));
        // The losing team is felled even when the clock decided, as with 60 against 61.
        EXPECT_TRUE((test.win ? Enemy() : MyTeam()).IsAllDead());
        int64_t change = (Have(pvp_point) - before).ToInt64();
        EXPECT_EQ(change > 0, test.win);
        // The signed number must stand directly between two tags. The brackets keep a change of +1
        // from matching a text that says +12.
        EXPECT_THAT(TextOf("txt_score_add"), HasSubstr(fmt::format(">{:+}<", change)));
        ASSERT_TRUE(ComesBack(5));
        EXPECT_FALSE(Scene().EnemyTeam() || IsShown("PVPStartPopup"));
    }
    Wait(0.1);
    // The event comes once for each of the five fights, and the cases above hold three wins and
    // two losses.
    EXPECT_EQ(reopened, 5);
    EXPECT_EQ(std::pair(User().pvpInfo.win, User().pvpInfo.lose), std::pair(3, 2));
}

// ---- When the server fails ----

// It refuses the report, its reply is lost, it is away for seven seconds, or it was restarted during the fight.
enum Mishap { Refuses, LosesReply, IsAway, Restarts };
// Unreported is the result window with its mark that the server hasn't taken the score; Nothing
// means the window never came.
enum Shown { Nothing, Result, Unreported };

// The last field tells whether the server has counted the fight in the end. It is compared with a
// number, so true stands for exactly one and a fight counted twice fails as well.
struct Trouble {
    eContentType type;
    Mishap mishap;
    Shown shown;
    bool counts;
};

// A restart harms no mode, and a lost reply still counts in every mode, though express and zirev
// then show no result. While the server is away, only the modes paid for on entering (season,
// raid, arena) are counted later; the other three lose the fight. After a refusal only the raid
// shows its result, marked as unreported.
const Trouble troubles[] = {
    {express, Refuses, Nothing, false},  {express, LosesReply, Nothing, true}, {express, IsAway, Nothing, false},
    {express, Restarts, Result, true},   {zirev, Refuses, Nothing, false},     {zirev, LosesReply, Nothing, true},
    {zirev, IsAway, Nothing, false},     {zirev, Restarts, Result, true},      {season, Refuses, Nothing, false},
    {season, LosesReply, Result, true},  {season, IsAway, Result, true},       {season, Restarts, Result, true},
    {raid, Refuses, Unreported, false},  {raid, LosesReply, Result, true},     {raid, IsAway, Result, true},
    {raid, Restarts, Result, true},      {promotion, Refuses, Nothing, false}, {promotion, LosesReply, Result, true},
    {promotion, IsAway, Nothing, false}, {promotion, Restarts, Result, true},  {arena, Refuses, Nothing, false},
    {arena, LosesReply, Result, true},   {arena, IsAway, Result, true},        {arena, Restarts, Result, true}};

class BossStageTroubleTest : public BossStageTest, public WithParamInterface<Trouble> {
protected:
    static std::string ReportOf(eContentType type) {
        const std::map<eContentType, const char*> own{{season, LeaveSeasonRankStageReq::path},
                                                      {raid, LeaveClanRaidReq::path},
                                                      {promotion, ClearPromotionReq::path},
                                                      {arena, LeavePvpReq::path}};
        // Express and zirev have no report of their own and share the common one.
        return own.contains(type) ? own.at(type) : RewardContentReq::path;
    }

    // How many fights the server has counted.
    int64_t Counted(eContentType type) {
        // Each mode moves one of the four numbers, which start at zero for a new player. The arena
        // is seen through its wins alone, so the test must win there. Express and zirev are
        // counted by tickets: three of each kind were given, and after one fight 6 - 5 = 1.
        int64_t count = 0;
        OnServer([&](Caller& caller) {
            auto& user = caller.user;
            count = user.user_tier + user.pvpInfo.win + user.userSeasonRankInfo.playCount +
                    std::ssize(user.userClanRaidInfo.scoreInfos);
            if (type == express || type == zirev)
                count = 6 - (caller.Have(ticket_content_type3) + caller.Have(ticket_content_type4)).ToInt64();
        });
        return count;
    }

    // All that these fights pay and cost.
    static std::string Earnings(const auto& user) {
        // Text lets one comparison cover everything and print both sides when they differ. A
        // resource that isn't held is written as 0, so a missing record equals an empty one.
        std::string text = fmt::format("tier {}, wins {}", int(user.user_tier), user.pvpInfo.win);
        for (auto type : {ticket_content_type3, ticket_content_type4, player_stone, pvp_stone, pvp_point}) {
            auto held = FindHeld<ResourceInfo>(user, type);
            text += fmt::format(", {}: {}", int(type), held ? held->GetValue().ToString() : "0");
        }
        for (auto& ornament : user.zirevInfos) text += ToJson(*ornament);
        return text;
    }
};

TEST_P(BossStageTroubleTest, ThePlayerComesBackWithWhatTheServerHasCounted) {
    auto [type, mishap, shown, counts] = GetParam();
    const std::string report = ReportOf(type);
    SetLimit(3);
    // The trouble starts only after Begin, since entering needs working calls. A restart is a stop
    // and a start at once, before the fight ends, so the report meets a server that has been up
    // again for a while.
    ASSERT_TRUE(Begin(type));
    if (mishap == Refuses) Refuse(report);
    if (mishap == LosesReply) Silence(report);
    if (mishap == IsAway || mishap == Restarts) server.Stop();
    if (mishap == Restarts) server.Start();

    type == arena ? Enemy().SetAllDie() : Boss().TakeDamage(100'000);
    ASSERT_TRUE(Ends());
    Shown seen = Nothing;
    bool isTold = false;
    // It returns false always, so PlayUntil runs its full time and looks again at every step. What
    // was seen once is kept, even if the window has closed by the end.
    auto watch = [&] {
        if (IsShown(ResultOf(type))) seen = IsShown("txt_unreported") ? Unreported : Result;
        isTold |= Sees("mBtn1") || IsShown("GlobalFlowPopup");
        return false;
    };
    // The three spans make one timeline: replies come through again after one second, the server
    // is back after 1 + 6 = 7, and seven more are left for late reports.
    PlayUntil(watch, 1);
    if (mishap == LosesReply) Mend(report);
    PlayUntil(watch, 6);
    if (mishap == IsAway) server.Start();
    PlayUntil(watch, 7);
    ASSERT_TRUE(ComesBack());

    EXPECT_EQ(seen, shown);
    // The player is told about a refusal, and the same report isn't sent a second time.
    if (mishap == Refuses) {
        EXPECT_TRUE(isTold);
        EXPECT_EQ(server.Count(report), 1);
        // Only the reply was a refusal: what the server has done says nothing.
        return;
    }
    EXPECT_EQ(Counted(type), counts);
    std::string onServer;
    OnServer([&](Caller& caller) { onServer = Earnings(caller.user); });
    // The client must hold neither more nor less than the server, whether the reply came late,
    // twice or not at all.
    EXPECT_EQ(Earnings(User()), onServer);
}

std::string NameOf(const TestParamInfo<Trouble>& info) {
    // The names stand in the order of Mishap, whose values index them. Type and mishap together
    // are unique in the table, as the framework demands of test names.
    constexpr const char* mishaps[] = {"Refuses", "LosesReply", "IsAway", "Restarts"};
    return fmt::format("Content{}{}", int(info.param.type), mishaps[info.param.mishap]);
}
INSTANTIATE_TEST_SUITE_P(Each, BossStageTroubleTest, ValuesIn(troubles), NameOf);

TEST_F(BossStageTest, AScoreThatTheWeeksEndHasOvertakenIsNotCalledReported) {
    SetLimit(3);
    ASSERT_TRUE(Begin(raid));
    ASSERT_TRUE(Ends() && ComesBack());
    ASSERT_TRUE(Begin(raid));
    server.Stop();
    ASSERT_TRUE(Ends());
    Wait(1);
    server.Start();
    // The clock jumps by 604800 seconds, one week, after the server is back and before the waiting
    // result is shown.
    server.With([](Realm& realm) { realm.operation.clockAhead += 7 * 24 * 3600; });
    ASSERT_TRUE(Shows("ResultContentPopup"));
    // Either outcome is accepted, but screen and server must agree: the mark is missing exactly
    // when the server holds one score.
    OnServer([](Caller& caller) {
        EXPECT_EQ(!IsShown("txt_unreported"), caller.user.userClanRaidInfo.scoreInfos.size() == 1);
    });
}

// ---- The content ----

// He has no more than the main quest has made him get by then, and doesn't dodge.
TEST_F(BossStageTest, WhoFollowsTheMainQuestWinsWhatItAsksFor) {
    autoSkill = true;
    struct Case {
        int stage;
        eContentType type;
        int level;
    };
    const Case cases[] = {{20, promotion, 1}, {22, express, 1}, {23, zirev, 1}, {37, promotion, 2}};
    // The training follows the stage: at stage 20 the four heroes get 2 * (20 - hero), that is 38,
    // 36, 34 and 32.
    for (auto [stage, type, level] : cases) {
        SCOPED_TRACE(stage);
        // The heroes are trained by turns, so the last is three stages behind.
        for (int hero = 1; hero <= 4; ++hero)
            Merge(std::make_shared<PlayerEnchantInfo>(ePlayerType(hero), 2 * (stage - hero)));
        ASSERT_TRUE(Begin(type, level));
        Wait(8);
        Photograph(fmt::format("boss_at_stage_{}", stage));
        ASSERT_TRUE(Ends());
        ASSERT_TRUE(ComesBack());
        EXPECT_GE(type == promotion ? int(User().user_tier) : Cleared(type), level);
    }
}

// The player is the neighbour of this number.
class GrownArenaTest : public BossStageTest, public WithParamInterface<int> {
    // The base runs twice. The first run brings up the server, where the neighbours are then
    // grown. After End the data folder is emptied but for the guest's id, so the second run logs
    // in as that neighbour instead of as a new player.
    void SetUp() override {
        // The server has the tables that a first client loads.
        BossStageTest::SetUp();
        server.With(GrowNeighbours);
        End();
        std::filesystem::remove_all(mRoot / "data");
        std::filesystem::create_directories(mRoot / "data");
        TempFolder::Write(mRoot / "data/settings.json",
                          fmt::format(R"({{"vg_GuestUid":"{}"}})", NeighbourId(GetParam())));
        BossStageTest::SetUp();
    }
};

TEST_P(GrownArenaTest, AFightIsNeitherOverAtOnceNorLeftToTheClock) {
    // He takes up a fight against the next weaker one.
    int64_t rival = 0;
    server.WithAccount(NeighbourId(GetParam() + 1), [&](Account& account) { rival = account.Uid(); });
    // A fight already open on the server fixes the opponent. It has to be written before Begin,
    // whose entering call picks it up.
    OnServer([&](Caller& caller) {
        auto& open = caller.user.pvpInfo;
        open.is_playing = true;
        open.target_uid = rival;
        open.last_date = caller.realm.Now();
    });
    autoSkill = true;
    ASSERT_TRUE(Begin(arena));
    for (std::string side : {"side_my", "side_enemy"}) EXPECT_GT(std::stoi(TextOf(side + "/txt_pvp_score")), 100);
    EXPECT_FALSE(Ends(3));
    Photograph(fmt::format("arena_{}", GetParam()));
    ASSERT_TRUE(Ends());
    // Time left at the end proves that a team fell; a fight decided by the clock would have none.
    EXPECT_GT(Scene().CurStageCtrl()->RemainLimit(), 0);
    ASSERT_TRUE(ComesBack());
}
// One who has just reached the arena, and one far on.
INSTANTIATE_TEST_SUITE_P(Neighbour, GrownArenaTest, Values(23, 12));

// ---- What the player sees ----

// The size of the window.
class FirstSecondTest : public BossStageTest, public WithParamInterface<std::pair<int, int>> {
protected:
    void SetUp() override {
        // The size must be known before the base sets up, because the window is made there.
        std::tie(width, height) = GetParam();
        BossStageTest::SetUp();
    }

    // The part of a unit's picture that neither screens nor other units cover.
    double SeenPart(Player& unit) {
        // The unit's effect on the picture is measured twice, first as the player sees it and then
        // with canvases and other units hidden. If it changes the picture by 600 at first and by
        // 1000 uncovered, 0.6 of it is seen.
        double seen = Difference(unit);
        std::vector<Object*> covers;
        for (auto* scene : World::I().Scenes()) {
            for (auto& root : scene->Roots()) {
                for (auto* canvas : root->GetAllBelow<Canvas>()) covers.push_back(&canvas->Host());
                for (auto* other : root->GetAllBelow<Player>()) {
                    if (other != &unit) covers.push_back(&other->Host());
                }
            }
        }
        for (Object* cover : covers) cover->SetActive(false);
        double whole = Difference(unit);
        for (Object* cover : covers) cover->SetActive(true);
        return seen / whole;
    }

private:
    // How much the unit's body changes the picture.
    double Difference(Player& unit) {
        Pixels with = mEngine->Picture();
        unit.PlayerView().SetViewSpriteActive(false);
        Pixels without = mEngine->Picture();
        unit.PlayerView().SetViewSpriteActive(true);
        // The bytes are subtracted as ints, so a darker pixel gives a negative difference and
        // doesn't wrap. The sum starts from a double.
        return std::transform_reduce(with.rgba.begin(), with.rgba.end(), without.rgba.begin(), 0., std::plus(),
                                     [](int a, int b) { return std::abs(a - b); });
    }
};

TEST_P(FirstSecondTest, ShowsEveryFighter) {
    for (eContentType type : {raid, RazizBankStage, SpacePoliceStage, GameCenterStage, arena}) {
        ASSERT_TRUE(IsAdmitted(type));
        // The change is raised directly and not through Begin, which would wait until the fight is
        // on, and by then the first second would be past.
        GlobalEvent::ChangeContent(type, 1, true, true);
        ASSERT_TRUE(PlayUntil([&] { return Scene().CurContent() == type && Scene().CurStageCtrl(); }));
        Wait(1);
        Photograph(fmt::format("first_second_{}_{}x{}", int(type), width, height));
        for (Team* team : {&MyTeam(), Scene().EnemyTeam()}) {
            // Modes without a second team give a null pointer here, which turns into an empty
            // list.
            for (Player* unit : team ? team->Units() : std::vector<Player*>()) {
                EXPECT_GT(SeenPart(*unit), 0.6) << UnitNameOf(unit->playerType) << " in " << int(type);
            }
        }
        Scene().ReturnToBasicStage();
        ASSERT_TRUE(ComesBack());
    }
}
// The height stays 720 while the width makes the shapes 4:3, 16:9 and 21:9.
INSTANTIATE_TEST_SUITE_P(, FirstSecondTest, Values(std::pair(960, 720), std::pair(1280, 720), std::pair(1680, 720)));

}  // namespace
