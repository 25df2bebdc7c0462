// The screens of the arena, the season and the two ranking events, without the fights that they lead to.
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/net/ArenaCalls.h"
#include "game/net/ClanCalls.h"
#include "game/net/RankCalls.h"
#include "game/ui/social/arena/PvpPopup.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/social/Neighbours.h"
#include "server/social/Standings.h"
#include "tests/support/GrowthScreenFixture.h"

namespace {

using namespace testing;
using enum eSubTypeResource;

// In seconds, like the clocks that they are added to: a day is 86,400 and a week 604,800.
constexpr int64_t day = 24 * 3600, week = 7 * day;
const std::string season = "01_Contents/UI/SeasonRank/RES/Bundle/SeasonRankPopup",
                  newbie = "01_Contents/UI/Ranking/RES/Bundle/NewbieRankingPopup",
                  special = "01_Contents/UI/Ranking/RES/Bundle/SpecialRankingPopup";

// Tests the screens against a running server, with network calls in place of played fights. Time
// moves in three ways. Pass shifts the server's clock with the screens closed,
// GrowthScreenFixture::Pass lets time go by with a screen left open, and SkipClockTo turns only
// the client's clock. The Pass below hides the inherited one, so the latter must be called by its
// full name.
class Contests : public GrowthScreenFixture {
protected:
    // At noon of a Monday on which a special ranking begins, early in a season. The newcomers' ranking
    // begins for the player then too.
    void SetUp() override {
        GrowthScreenFixture::SetUp();
        server.With([](Realm& realm) {
            // Begins with the coming week, so the clock only moves forward, and goes on to a
            // number that 4 divides: from week 101 it takes 102 and ends at 104.
            int first = ThisWeek(realm) + 1;
            while (first % 4 != 0) ++first;
            // 1 January 2024 was a Monday. If the chosen Monday lies an odd number of weeks after
            // it, one more week makes the number even, as 21 becomes 22.
            if ((StartOfWeek(first) - DateTime(2024, 1, 1).Since1970() / std::chrono::seconds(1)) % (2 * week)) ++first;
            // Adds the distance from now to the Monday's noon, 43,200 seconds after the week's
            // start. The neighbours grow only afterwards, so they do so in the week in which the
            // tests begin.
            realm.operation.clockAhead += StartOfWeek(first) + day / 2 - realm.Now();
            GrowNeighbours(realm);
        });
        Change([](Caller& caller) { caller.Own<NewbieResult>() = {}; });
    }
    // The player comes back after so many seconds.
    void Pass(int64_t seconds) {
        // Screens that stay open over a change of week are a case of their own, tested with the
        // inherited Pass.
        AppManager::I().CloseAllUI();
        Change([&](Caller& caller) { caller.realm.operation.clockAhead += seconds; });
        Wait(0.4);
    }
    // Waits for the reply and hands the call back, so that a test can read the reply from it. A
    // refusal is reported by its name, but the test goes on.
    template <class Call>
    Call Done(Call call) {
        Settle();
        EXPECT_TRUE(call) << NameOf(call.Result());
        return call;
    }
    Object& OpenArena() {
        // This popup takes the arena's data as an argument, so the data has to be fetched first.
        PvpPopup::Open(*Done(Network::SendGetPvpInfo()));
        Wait(0.4);
        Settle();
        return *Shown("PvpPopup");
    }
    void WinInArena() {
        auto entry = Done(Network::SendEnterPvp(false, 0));
        // Leaving must name the opponent whom the entry's reply has assigned. Without this second
        // call the duel stays unfinished, which other tests make use of.
        Done(Network::SendLeavePvp(entry->targetUserInfo->uid, true));
    }
    void FightSeasonBoss(int score) {
        Done(Network::SendEnterSeasonRankStage(false, false));
        LeaveSeasonRankStageReq result{.score = std::to_string(score)};
        // The result goes straight to the server and not through Network, so the session has to be
        // filled in by hand.
        result.session_id = User().session_id;
        EXPECT_EQ(server.Ask<LeaveSeasonRankStageRes>(result).result, eResult::success);
    }
    // The diamonds that a press brings.
    BigInteger Claim(const std::string& button) {
        // Compares before and after, so the result doesn't depend on what the player owned. A
        // reward in anything but diamonds counts as 0.
        BigInteger before = Have(diamond);
        Press(button);
        return Have(diamond) - before;
    }
    bool IsUsable(const std::string& button) { return Shown(button)->Get<Button>()->interactable; }
    void SkipClockTo(int64_t time) {
        // The server's clock stays where it is, so this shows what a screen does by its own clock.
        // Two steps let it react.
        TimeManager::I().SetTimeManager(time);
        TimeManager::I().Refresh();
        Steps(2);
    }
    void LookAtTab(const std::string& name, const std::function<Object&()>& open, const std::string& tab) {
        // The screen is opened inside the function, so LookAt gets it with the tab already pressed
        // whenever it calls. An empty tab leaves the screen as it opens.
        LookAt(name, [&]() -> Object& {
            Object& screen = open();
            if (!tab.empty()) Press(tab);
            return screen;
        });
    }
};

}  // namespace

// ---- The arena ----

TEST_F(Contests, WithoutATicketTheArenaAsksBeforeItTakesDiamonds) {
    Set(ticket_pvp, 0);
    // Enough for one entry at 50, with 10 left over.
    Set(diamond, 60);
    OpenArena();
    Press("btn_battle");
    EXPECT_THAT(TextOf(), HasSubstr("50개"));
    // The question alone must not send anything. Only the press on its button enters and pays.
    EXPECT_EQ(server.Count(EnterPvpReq::path), 0);
    Press("mBtn1");
    EXPECT_EQ(Have(diamond), 10);
}

TEST_F(Contests, AnUnfinishedFightIsTakenUpAgainForNothing) {
    Set(ticket_pvp, 1);
    // Entered but never left, so this duel is still open and has used up the only ticket.
    Done(Network::SendEnterPvp(false, 0));
    BigInteger diamonds = Have(diamond);
    OpenArena();
    Press("btn_battle");
    // One request from above and one from the press, which went out without a question about
    // diamonds.
    EXPECT_EQ(server.Count(EnterPvpReq::path), 2);
    EXPECT_EQ(Have(diamond), diamonds);
}

TEST_F(Contests, AFightThatWasLeftIsToldAsADefeatAndTheNewScoreShows) {
    Change([](Caller& caller) { caller.Own<ArenaResults>().Enter(ThisWeek(caller.realm)).points = 500; });
    Done(Network::SendEnterPvp(false, 0));
    // Ten minutes are too long for the duel to be resumed, unlike in the test before.
    Pass(600);
    OpenArena();
    // The old score still stands here, since the defeat is settled only when the player presses
    // for the next fight.
    EXPECT_THAT(TextOf("myRankingSlot"), HasSubstr("500"));
    Press("btn_battle");
    // Read after the press, because the new score comes with its reply.
    auto score = std::to_string(User().pvpInfo.last_score);
    EXPECT_THAT(TextOf(), HasSubstr("끝내지 못한 결투가 패배로 처리되었습니다.<br>결투장 점수 : " + score));
    EXPECT_THAT(TextOf("myRankingSlot"), AllOf(HasSubstr(score), Not(HasSubstr("500"))));
    Photograph("arena-left");
}

TEST_F(Contests, MatchingLastsUntilTheReplyAndARefusalEndsIt) {
    Object& arena = OpenArena();
    // Holds the server's handler back, so that the screen can be looked at while the request is
    // unanswered. The refusal is already in the reply by then.
    std::atomic<bool> isHeld = true;
    server.Spoil(EnterPvpReq::path, [&](HttpServer::Reply& reply) {
        reply.body = ToJson(DefaultRes{eResult::not_find_pvp_user});
        isHeld.wait(true);
    });
    // Called directly and followed by just two steps, as nothing may wait here for a reply that is
    // being held.
    arena.Call("OnClickBattle");
    Steps(2);
    EXPECT_TRUE(Shown("obj_matching"));
    Photograph("arena-matching");
    // The value changes before the notification. The other way round, the handler could wake,
    // still see true and sleep on.
    isHeld = false;
    isHeld.notify_all();
    Settle();
    EXPECT_FALSE(Shown("obj_matching"));
}

TEST_F(Contests, OneClaimTakesAllTiersThatWereReached) {
    // Tier 5 was reached and the rewards are paid up to 3, so 4 and 5 are due. One press brings
    // both sums, 2,250 diamonds.
    Change([](Caller& caller) { caller.user.pvpInfo.higher_tier = 5, caller.user.pvpInfo.reward_tier = 3; });
    OpenArena();
    Press("tab_tier_reward");
    EXPECT_THAT(TextOf("myRankingSlot"), HasSubstr(User().nick));
    EXPECT_TRUE(Shown("milestone_5")->Find("obj_active")->IsActive());
    EXPECT_FALSE(Shown("milestone_4")->Find("obj_active")->IsActive());
    EXPECT_EQ(Claim("btn_reward"), 1000 + 1250);
    EXPECT_TRUE(Shown("milestone_4")->Find("obj_complete")->IsActive());
    EXPECT_FALSE(Shown("obj_tier_pipmark"));
}

TEST_F(Contests, TheWarCrysGaugeRisesToTheLevelThatWasBought) {
    Change([](Caller& caller) { caller.user.war_cry_lv = 29; });
    Set(pvp_stone, 100'000);
    OpenArena();
    Press("btn_war_cry");
    auto gauge = [&](const char* row) { return Shown(row)->Find("img_gauge_bg/img_gauge")->Get<Image>()->amount; };
    // A half-filled gauge marks the level that the player has, and the row after it is empty.
    // These fractions are exact as floats, so comparing for equality works.
    EXPECT_EQ(std::pair(gauge("war_cry_29"), gauge("war_cry_30")), std::pair(0.5f, 0.f));
    Press("btn_enchant");
    // Checked right after the press, while the gauge is on its way from 0.5 to 1. The button stays
    // blocked meanwhile.
    EXPECT_FALSE(CanTouch("btn_enchant"));
    EXPECT_THAT(gauge("war_cry_29"), AllOf(Gt(0.5f), Lt(1.f)));
    Wait(1);
    EXPECT_EQ(std::pair(gauge("war_cry_29"), gauge("war_cry_30")), std::pair(1.f, 0.5f));
    EXPECT_TRUE(Shown("obj_clear"));
}

TEST_F(Contests, TheOpenArenaAndSeasonTurnToTheNewWeek) {
    // From Monday noon to one minute past the next midnight on which a week begins: 604,800 -
    // 43,200 + 60 = 561,660 seconds.
    constexpr auto untilMonday = std::chrono::seconds(week - day / 2 + 60);
    // Without a result in this week there would be no reward to claim in the next.
    WinInArena();
    OpenArena();
    Press("tab_rank_reward");
    EXPECT_FALSE(Shown("obj_rank_pipmark"));
    // The inherited Pass leaves the popup open, which is the point here: it has to turn by itself.
    GrowthScreenFixture::Pass(untilMonday);
    EXPECT_TRUE(Shown("obj_rank_pipmark"));
    std::string rank = TextOf("myRankingSlot");
    EXPECT_THAT(rank, HasSubstr(User().nick));
    EXPECT_GT(Claim("btn_reward"), 0);

    // Back to about noon, so that the same span leads past the following Monday's midnight again.
    Pass(day / 2);
    FightSeasonBoss(1234);
    Open(season);
    GrowthScreenFixture::Pass(untilMonday);
    EXPECT_TRUE(IsUsable("btn_enter"));
    EXPECT_THAT(TextOf("myRankingSlot"), HasSubstr("순위 밖"));
}

TEST_F(Contests, AnArenaThatCantTurnToTheNewWeekCloses) {
    OpenArena();
    // Set only after the arena has opened, because opening it asks for the same data.
    server.Spoil(GetPvpInfoReq::path,
                 [](auto& reply) { reply.body = ToJson(GetPvpInfoRes{{eResult::pvp_calculate_time}}); });
    GrowthScreenFixture::Pass(std::chrono::seconds(week - day / 2 + 60));
    EXPECT_FALSE(Shown("PvpPopup"));
    EXPECT_TRUE(Shown("mBtn1")) << "the reason";
}

// ---- The season ----

TEST_F(Contests, TheOwnRowOfTheSeasonIsUnrankedUntilHeHasFoughtInThisRound) {
    // A second view of the same rank. The profile has to say 0 when the season's own row says "순위
    // 밖".
    auto rankInProfile = [&] { return Done(Network::SendUserRankRankInfo(User().uid))->seasonRankInfo->rank; };
    for (int round = 0; round < 2; ++round) {
        Open(season);
        EXPECT_THAT(TextOf("myRankingSlot"), HasSubstr("순위 밖")) << round;
        EXPECT_EQ(rankInProfile(), 0) << round;
        FightSeasonBoss(1234);
        EXPECT_GT(rankInProfile(), 0) << round;
        // No time passes, but the player comes back, so the screen is opened anew with the fight's
        // result.
        Pass(0);
        Open(season);
        EXPECT_THAT(TextOf("myRankingSlot"), Not(HasSubstr("순위 밖")));
        Press("btn_scores");
        // The first and only score of this round. It has to read the same in the second round,
        // when last week's fight must no longer be listed.
        EXPECT_EQ(TextOf("listAdapter"), "1번째 1,234");
        Pass(week);
    }
}

TEST_F(Contests, TheSeasonOffersAnAdvertisementOnlyWithoutATicketAndFollowsItsClock) {
    Set(season_rank_ticket, 0);
    Open(season);
    EXPECT_TRUE(Shown("obj_ads"));
    Set(season_rank_ticket, 1);
    Steps(2);
    EXPECT_FALSE(Shown("obj_ads"));

    auto& data = UserDataManager::I();
    // The end of the group's round only blocks the entry. The end of the whole season, tested
    // next, closes the screen with a message.
    SkipClockTo(data.seasonRankGroupEndDate.Since1970() / std::chrono::seconds(1));
    EXPECT_FALSE(IsUsable("btn_enter"));
    SkipClockTo(data.seasonRankEndDate.Since1970() / std::chrono::seconds(1));
    Wait(0.3);
    EXPECT_THAT(TextOf(), HasSubstr("시즌이 종료 되었습니다."));
    EXPECT_FALSE(Shown("SeasonRankPopup"));
}

// ---- The events ----

TEST_F(Contests, AtItsEndAnEventClosesItsQuestsAndOpensItsReward) {
    auto& data = UserDataManager::I();
    ASSERT_TRUE(data.MyNewbieChannelInfo && data.MySPRankChannelInfo);
    // Both are read before the loop, since it moves the clock.
    int64_t start = TimeManager::I().GetUnixServerTime(), rewardEnd = data.MySPRankChannelInfo->reward_expire_date;
    for (auto [screen, end, quest] : {std::tuple(newbie, data.MyNewbieChannelInfo->expire_date, "quest_2001"),
                                      {special, data.MySPRankChannelInfo->event_expire_date, "quest_3001"}}) {
        SCOPED_TRACE(screen);
        AppManager::I().CloseAllUI();
        // The first event leaves the clock at its end, so the second one needs it turned back.
        SkipClockTo(start);
        Open(screen);
        Press("toggle_category_quest");
        EXPECT_TRUE(Shown(quest));
        EXPECT_FALSE(IsUsable("btn_reward"));
        SkipClockTo(end);
        Settle();
        EXPECT_FALSE(Shown("toggle_category_quest"));
        EXPECT_TRUE(Shown("myRankingSlot"));
        EXPECT_TRUE(IsUsable("btn_reward"));
    }
    // The clock still stands at the special ranking's end, so this is the span in which its reward
    // can be claimed: three days and no hours.
    EXPECT_EQ(TextOf("txt_remain_time"), "3일 0시간");
    SkipClockTo(rewardEnd);
    EXPECT_FALSE(IsUsable("btn_reward"));
}

// ---- All of them ----

TEST_F(Contests, EveryRankingPaysAlsoFiveWeeksLater) {
    // Leads to the newcomers' reward, since their ranking began with the test.
    Pass(week);
    Open(newbie);
    EXPECT_GT(Claim("btn_reward"), 0);

    // Both times in a week that ends with the special ranking's days of rewards.
    for (int time = 0; time < 2; ++time) {
        SCOPED_TRACE(time);
        Pass(0);
        WinInArena();
        FightSeasonBoss(1234);
        Open(season);
        Press("tab_play_reward");
        // What a single fight earns as a reward for playing.
        EXPECT_EQ(Claim("btn_claim"), 100);

        // From Monday noon to Saturday noon, when the special ranking is over and pays. Two more
        // days lead to the next Monday, when the arena pays for the week before.
        Pass(5 * day);
        Open(special);
        EXPECT_GT(Claim("btn_reward"), 0);
        EXPECT_FALSE(IsUsable("btn_reward"));

        Pass(2 * day);
        OpenArena();
        EXPECT_TRUE(Shown("obj_rank_pipmark"));
        Press("tab_rank_reward");
        EXPECT_GT(Claim("btn_reward"), 0);
        EXPECT_FALSE(Shown("obj_rank_pipmark"));

        // The season's reward comes by mail and not by a button, so the player has to come back to
        // find it.
        Pass(0);
        Open("01_Contents/UI/Mail/RES/Bundle/MailPopup");
        EXPECT_THAT(TextOf("scrollView"), HasSubstr("보스 습격 순위 보상"));
        // Empties the box, so that the second time can't pass on the first one's mail.
        Press("btn_open_all");
        // With the seven days above, the second time starts six weeks after the first, at noon on
        // a Monday again.
        Pass(5 * week);
    }
}

TEST_F(Contests, TheNeighboursRepeatTheirWeek) {
    auto leader = Done(Network::SendGetPvpInfo())->rankInfos.at(0);
    // Whole weeks, so both looks fall on the same hour of a Monday and the leader has to have the
    // same points.
    Pass(5 * week);
    EXPECT_EQ(Done(Network::SendGetPvpInfo())->rankInfos.at(0)->point, leader->point);
    // The fourth place is checked too, in this week's list and in the last one's, so a list with
    // only a few scores would fail.
    for (auto type : {eClanRankType::week_clan_exp, eClanRankType::clan_raid}) {
        for (bool prev : {false, true})
            EXPECT_GT(Done(Network::SendClanRankList(type, 0, 100, prev))->rankInfos.at(3)->point, 0) << prev;
    }

    auto points = [&] {
        return Done(Network::SendClanRankList(eClanRankType::clan_exp, 0, 1, false))->rankInfos.at(0)->point;
    };
    double onMonday = points();
    // Unlike the weekly lists, the clans' total must not change with the day of the week.
    Pass(day);
    EXPECT_EQ(points(), onMonday);
}

TEST_F(Contests, TheArenasTextsFit) {
    // A win and a new week make a reward due, so its tab is seen with something to claim.
    WinInArena();
    Pass(week);
    Change([](Caller& caller) {
        // Paid up to tier 2 and reached up to 4, so the tab shows paid, due and missing tiers
        // together.
        caller.user.pvpInfo.higher_tier = 4, caller.user.pvpInfo.reward_tier = 2, caller.user.war_cry_lv = 7;
    });
    for (std::string tab : {"", "tab_rank_reward", "tab_tier_reward"})
        LookAtTab(
            "arena" + tab, [&]() -> Object& { return OpenArena(); }, tab);
    LookAt("arena-war-cry", [&]() -> Object& { return Open("01_Contents/UI/Pvp/RES/Bundle/WarCryPopup"); });
}

TEST_F(Contests, TheSeasonsTextsFit) {
    // A long score, to see whether seven digits fit. Having no ticket brings the advertisement
    // into the picture as well.
    FightSeasonBoss(1234567);
    Set(season_rank_ticket, 0);
    for (std::string tab : {"", "tab_champions", "tab_rank_reward", "tab_tier_reward", "tab_play_reward"})
        LookAtTab(
            "season" + tab, [&]() -> Object& { return Open(season); }, tab);
    for (auto [button, popup] :
         {std::pair("btn_skills", "SeasonRankSkillInfoPopup"), {"btn_scores", "SeasonRankMyScoreInfoPopup"}}) {
        // The two names are captured one by one, as not every compiler lets a lambda capture
        // structured bindings by default.
        LookAt(popup, [&, button = button, popup = popup]() -> Object& {
            Open(season);
            Press(button);
            return *Shown(popup);
        });
    }
}

TEST_F(Contests, TheEventsTextsFit) {
    LookAtTab(
        "newbie-quests", [&]() -> Object& { return Open(newbie); }, "toggle_category_quest");
    LookAtTab(
        "special", [&]() -> Object& { return Open(special); }, "");
    // From Monday noon to the Saturday of the following week, within the special ranking's days of
    // rewards.
    Pass(12 * day);
    LookAtTab(
        "special-over", [&]() -> Object& { return Open(special); }, "tab_rewards");
}
