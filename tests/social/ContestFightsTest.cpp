// From the lobby into the fights of the arena and the season, and back.
#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/Session.h"
#include "game/records/calls/QuestCalls.h"
#include "game/records/calls/RankCalls.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "server/Caller.h"
#include "server/social/Neighbours.h"
#include "tests/support/ModeFixture.h"

namespace {

using enum eSubTypeResource;

// Plays the way from a tap in the lobby into a fight and back against a running server. The user
// exists twice, as the server's record and as the client's copy, so a test that changes progress
// by hand has to say which side it means.
class ContestFights : public ModeFixture {
protected:
    // Every content has opened and has been introduced.
    void SetUp() override {
        ModeFixture::SetUp();
        server.With(GrowNeighbours);
        // Applied to the server's user and to the client's copy alike, so that neither side holds
        // progress that the other lacks.
        auto open = [](auto& user) {
            HeldOrNew<QuestInfo>(user, Const::MAIN_QUEST_GROUP_ID)->step = 200;
            user.pvpInfo.open_step = 2;
        };
        OnServer([&](Caller& caller) { open(caller.user); });
        open(MyTeam().User());
        // The same 200 as the quest step above, so that step counts as announced already.
        Session::I().announcedStep = 200;
        // One ticket of each kind, so a count of 0 after an entry shows that it was paid.
        Give(ticket_pvp, 1);
        Give(season_rank_ticket, 1);
        AppManager::I().CloseAllUI();
        // The client's data was written directly above, so the change has to be marked by hand.
        UserState::MarkChanged();
    }
    // Presses a screen's button, and goes to another screen in the same frame.
    void EnterAndLeave(const std::string& path, const std::string& action) {
        // Calls the handler itself instead of tapping, so no frame passes before the next line and
        // the entry's reply finds its screen replaced. The screen has to be open already, which is
        // why the tests first wait for its button.
        AppManager::I().GetOpenUI("01_Contents/UI/" + path)->Call(action);
        AppManager::I().OpenUICloseOtherUI("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup");
    }
};

}  // namespace

TEST_F(ContestFights, APaidArenaEntryIsFoughtThoughItsScreenHasClosed) {
    ASSERT_TRUE(Tap("btn_pvp"));
    ASSERT_TRUE(Until("btn_battle"));
    EnterAndLeave("Pvp/RES/Bundle/PvpPopup", "OnClickBattle");
    ASSERT_TRUE(Fights(eContentType::PvpStage));
    EXPECT_FALSE(IsShown("InventoryPopup")) << "it would hide the fight";
    EXPECT_EQ(Have(ticket_pvp), 0);
    // A newcomer meets one of the five lowest of the thirty neighbours.
    EXPECT_GE(Scene().enemyRank, 26);

    // Ends the duel at once instead of waiting until the heroes have won it.
    Scene().EnemyTeam()->SetAllDie();
    ASSERT_TRUE(ComesBack());
    Give(ticket_pvp, 1);
    ASSERT_TRUE(Tap("btn_battle"));
    ASSERT_TRUE(Fights(eContentType::PvpStage));
    // One win must not carry a newcomer into the top three.
    EXPECT_GT(Scene().myRank, 3);

    Scene().EnemyTeam()->SetAllDie();
    ASSERT_TRUE(ComesBack() && Until("btn_battle"));
    // One step back closes one screen. Had the return from the second fight opened the popup
    // twice, the other one would still be showing. The waits let the opening and the closing
    // finish.
    Wait(1);
    Hand::Back();
    Wait(1);
    EXPECT_FALSE(IsShown("PvpPopup")) << "the second fight has opened it twice";
}

// The first reply is lost after the server has dealt with the entry. The client has to ask again,
// and the server must know the entry instead of charging anew. As the only ticket is gone by then,
// a second charge could fall only on the diamonds, so 1000 of them have to remain.
TEST_F(ContestFights, AnArenaEntryWithoutAReplyIsFoughtAndPaidOnce) {
    Give(diamond, 1000);
    ASSERT_TRUE(Tap("btn_pvp"));
    ASSERT_TRUE(Until("btn_battle"));
    // The exchange yields true once and false from then on: the first reply is dropped and the
    // repeated request is answered.
    server.Spoil(EnterPvpReq::path,
                 [isLost = true](auto& reply) mutable { reply.hangUp = std::exchange(isLost, false); });
    EnterAndLeave("Pvp/RES/Bundle/PvpPopup", "OnClickBattle");
    ASSERT_TRUE(Fights(eContentType::PvpStage));
    EXPECT_EQ(Have(ticket_pvp), 0);
    EXPECT_EQ(Have(diamond), 1000);
}

// Runs twice, once with the second entry answered and once with its reply lost. In both cases one
// fight and one ticket are the whole outcome.
TEST_F(ContestFights, ASecondTapForAnArenaFightBringsNoSecondOne) {
    for (bool isSecondLost : {false, true}) {
        SCOPED_TRACE(isSecondLost);
        // Give sets the count and doesn't add to it, so the second round starts from 2 again
        // although one ticket was left over.
        Give(ticket_pvp, 2);
        ASSERT_TRUE(Tap("btn_pvp"));
        ASSERT_TRUE(Until("btn_battle"));
        // Fetched once, so that both presses reach the same screen, whatever the first one has set
        // going by then.
        Object& arena = AppManager::I().GetOpenUI("01_Contents/UI/Pvp/RES/Bundle/PvpPopup")->Host();
        // Counts the replies of this round. The first passes untouched, and the second is dropped
        // only when isSecondLost is true.
        server.Spoil(EnterPvpReq::path, [=, entries = 0](auto& reply) mutable {
            if (++entries == 2) reply.hangUp = isSecondLost;
        });
        arena.Call("OnClickBattle");
        // The opponent has arrived but the fight hasn't begun: the second press has to fall into
        // this gap.
        ASSERT_TRUE(PlayUntil([] { return Scene().enemyInfo != nullptr; }));
        arena.Call("OnClickBattle");
        ASSERT_TRUE(Fights(eContentType::PvpStage));
        // Leaves a late second entry time to do harm before the fight ends. The wait after the
        // return does the same for a second fight that would start from the lobby.
        Wait(5);
        Scene().EnemyTeam()->SetAllDie();
        ASSERT_TRUE(ComesBack() && Until("btn_battle"));
        Wait(5);
        AppManager::I().CloseAllUI();
        EXPECT_EQ(Scene().CurContent(), eContentType::BasicStage);
        EXPECT_EQ(Have(ticket_pvp), 1);
    }
}

TEST_F(ContestFights, ATouchDuringADuelSteersNobodyAfterwards) {
    ASSERT_TRUE(Tap("btn_pvp") && Tap("btn_battle"));
    ASSERT_TRUE(Fights(eContentType::PvpStage));
    // The touch has to come while the duel is running, not while it is still being set up.
    Wait(0.5);
    ASSERT_TRUE(Tap("obj_canvas"));
    Scene().EnemyTeam()->SetAllDie();
    ASSERT_TRUE(ComesBack() && Until("btn_battle"));
    AppManager::I().CloseAllUI();
    OpenField();
    Wait(0.5);
    // The drag below begins on a button and so mustn't steer. If the touch from the duel were
    // still remembered, the hero would leave this spot.
    Vec2 from = Hero(ePlayerType::zoffle).Pos();
    ASSERT_TRUE(Play(Hand::Drag("btn_zoom_in", {200, 0}, 1)));
    EXPECT_EQ(Hero(ePlayerType::zoffle).Pos(), from);
}

TEST_F(ContestFights, TheFirstVisitToTheArenaTellsItsStory) {
    // Only the server's user goes back to step 1, while the client's copy still has the 2 from
    // SetUp. The story's button can appear only if the client takes over what the server says.
    OnServer([](Caller& caller) { caller.user.pvpInfo.open_step = 1; });
    ASSERT_TRUE(Tap("btn_pvp"));
    ASSERT_TRUE(Until("btn_story"));
    EXPECT_TRUE(PlayUntil([] { return MyTeam().User().pvpInfo.open_step == 2; }, 5));
}

TEST_F(ContestFights, APaidSeasonEntryIsFoughtThoughItsScreenHasClosed) {
    ASSERT_TRUE(Tap("btn_season_rank"));
    ASSERT_TRUE(Until("btn_enter"));
    EnterAndLeave("SeasonRank/RES/Bundle/SeasonRankPopup", "OnClickEnterSeasonRank");
    ASSERT_TRUE(Fights(eContentType::SeasonRankBigBossStage));
    EXPECT_FALSE(IsShown("InventoryPopup"));
    EXPECT_EQ(Have(season_rank_ticket), 0);

    // The season's fight ends with the player's own defeat. It still counts, so afterwards his row
    // must no longer say "순위 밖", which means unranked.
    MyTeam().SetAllDie();
    ASSERT_TRUE(ComesBack());
    ASSERT_TRUE(Until("btn_enter"));
    EXPECT_THAT(TextOf("myRankingSlot/txt_rank"), testing::Not(testing::HasSubstr("순위 밖")));
}

TEST_F(ContestFights, APaidSeasonEntryIsFoughtThoughTheGameHasStartedAnewBefore) {
    ASSERT_TRUE(Tap("btn_season_rank"));
    ASSERT_TRUE(Until("btn_enter"));
    EnterAndLeave("SeasonRank/RES/Bundle/SeasonRankPopup", "OnClickEnterSeasonRank");
    // Another stage is entered before the season's fight can begin. The ticket is spent by then,
    // so the fight is owed and has to survive the restart.
    ASSERT_TRUE(Enter(eContentType::ZirevBigBossStage));
    ASSERT_EQ(Have(season_rank_ticket), 0);
    GlobalFunces::I().GoPatchScene();
    // Waits until the old game scene is gone, as GetIn would otherwise meet the game that is being
    // left.
    ASSERT_TRUE(PlayUntil([] { return !GameSceneManager::Find(); }));
    GetIn();
    EXPECT_TRUE(Fights(eContentType::SeasonRankBigBossStage));
}

TEST_F(ContestFights, ASeasonEntryWithoutAReplyIsFoughtOnlyIfItWasPaid) {
    ASSERT_TRUE(Tap("btn_season_rank"));
    ASSERT_TRUE(Until("btn_enter"));
    // In the first half the request never reaches the server, so nothing is paid. Even ten seconds
    // after the server's return no fight may start by itself.
    server.Stop();
    ASSERT_TRUE(Tap("btn_enter"));
    Wait(1);
    server.Start();
    Wait(10);
    ASSERT_EQ(Scene().CurContent(), eContentType::BasicStage);

    // Now the server takes the ticket but its replies stay away for good. The client has to learn
    // in another way that it has paid, and then start the fight.
    Silence(EnterSeasonRankStageReq::path);
    ASSERT_TRUE(Tap("btn_enter"));
    ASSERT_TRUE(Fights(eContentType::SeasonRankBigBossStage));
    EXPECT_EQ(Have(season_rank_ticket), 0);
    EXPECT_FALSE(IsShown("SeasonRankPopup"));
}

TEST_F(ContestFights, ASecondTapWhileAnEntryIsUnansweredCostsNoSecondTicket) {
    // Two tickets, so that a second charge would show: 1 must be left, not 0.
    Give(season_rank_ticket, 2);
    ASSERT_TRUE(Tap("btn_season_rank"));
    ASSERT_TRUE(Until("btn_enter"));
    server.Spoil(EnterSeasonRankStageReq::path,
                 [isLost = true](auto& reply) mutable { reply.hangUp = std::exchange(isLost, false); });
    // The client can't catch up meanwhile.
    Silence(GetQuestInfoReq::path);
    ASSERT_TRUE(Tap("btn_enter"));
    // From here the client knows that it has missed something but can't fetch it. The second tap
    // falls into this state and must not buy another entry.
    ASSERT_TRUE(PlayUntil([] { return Session::I().catchUp.IsBehind(); }));
    ASSERT_TRUE(Tap("btn_enter"));
    Wait(1);
    // Only now can the client catch up, find the entry that was paid and begin its fight.
    Mend(GetQuestInfoReq::path);
    ASSERT_TRUE(Fights(eContentType::SeasonRankBigBossStage));
    EXPECT_EQ(Have(season_rank_ticket), 1);
}

TEST_F(ContestFights, AnAdvertisementBuysASeasonTicketOnceADay) {
    Give(season_rank_ticket, 0);
    Give(ad_ticket, 0);
    ASSERT_TRUE(Tap("btn_season_rank"));
    ASSERT_TRUE(Until("obj_ads"));
    ASSERT_TRUE(Tap("obj_ads"));
    ASSERT_TRUE(PlayUntil([] { return Have(season_rank_ticket) == 1; }, 10));
    Wait(0.1);
    EXPECT_FALSE(IsShown("obj_ads"));

    // The offer was hidden because there was a ticket. Taking the ticket away brings it back, now
    // used up for the day.
    Give(season_rank_ticket, 0);
    Wait(0.1);
    EXPECT_EQ(TextOf("obj_ads/txt_views"), "1 / 1");
    EXPECT_FALSE(Hand::Shown("obj_ads").at(0)->Get<Button>()->interactable);
}

TEST_F(ContestFights, AnAdvertisementPaysTheDailyRewardOnceMore) {
    // The daily reward for stage 40 counts as taken, so the diamonds below can come only from the
    // advertisement.
    auto takeFreeOne = [](auto& user) {
        user.userStageInfo.clear_stage_id = 40;
        user.userStageInfo.daily_stage_reward_flag = true;
    };
    OnServer([&](Caller& caller) { takeFreeOne(caller.user); });
    takeFreeOne(MyTeam().User());
    Give(ad_ticket, 0);
    Give(diamond, 0);
    AppManager::I().OpenUI("01_Contents/UI/Ranking/RES/Bundle/RankingPopup");
    // The offer belongs to the daily tab, so the tab's toggle has to be tapped first.
    for (auto* button : {"toggleStageDaily", "obj_ads"}) ASSERT_TRUE(Until(button) && Tap(button)) << button;
    ASSERT_TRUE(PlayUntil([] { return Have(diamond) == 250; }, 10));
    Wait(0.1);
    EXPECT_EQ(TextOf("obj_ads/txt_views"), "1 / 1");
    EXPECT_FALSE(Hand::Shown("obj_ads").at(0)->Get<Button>()->interactable);
}

TEST_F(ContestFights, TheLobbysButtonsFollowTicketsAndClock) {
    auto& data = UserDataManager::I();
    data.seasonRankEndDate = DateTime(2024, 6, 1);
    // The buttons of the two ranking events depend on these records, so both must exist before the
    // lobby is looked at.
    data.MyNewbieChannelInfo = std::make_shared<NewbieChannelInfo>();
    data.MySPRankChannelInfo = std::make_shared<SPRankChannelInfo>(1);
    auto showsAt = [&](DateTime time, const char* element) {
        // Dividing by one second turns the duration into a plain number of seconds.
        TimeManager::I().SetTimeManager(time.Since1970() / std::chrono::seconds(1));
        TimeManager::I().Refresh();
        Wait(0.1);
        return IsShown(element);
    };
    EXPECT_TRUE(showsAt(DateTime(2024, 5, 7, 21, 59), "playable"));
    EXPECT_TRUE(showsAt(DateTime(2024, 5, 7, 22, 30), "join_end_soon"));
    // A Sunday, the last day before the rounds turn on Monday.
    EXPECT_TRUE(showsAt(DateTime(2024, 5, 12, 10), "round_end_soon"));
    EXPECT_TRUE(IsShown("btn_newbie_ranking") && IsShown("btn_special_ranking"));
    Photograph("lobby-contests");

    Give(season_rank_ticket, 0);
    MyTeam().User().newbieRankReward = true;
    // An hour later on the same Sunday, but without a ticket there is nothing left to hurry for,
    // so the hint is gone.
    EXPECT_FALSE(showsAt(DateTime(2024, 5, 12, 11), "round_end_soon"));
    EXPECT_FALSE(IsShown("btn_newbie_ranking"));
    // The end date itself no longer belongs to the season: at its first moment the button has
    // disappeared.
    EXPECT_FALSE(showsAt(DateTime(2024, 6, 1), "btn_season_rank"));
}
