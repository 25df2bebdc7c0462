// Replies that come late, when the player is elsewhere.
#include "game/core/app/AppManager.h"
#include "game/net/DailyRefresh.h"
#include "game/net/GearCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/ProfileCalls.h"
#include "game/net/ReplyLine.h"
#include "game/net/RewardCalls.h"
#include "game/records/calls/ShopCalls.h"
#include "tests/shop/ShopFixture.h"

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::Not;
using enum eSubTypeResource;

namespace {

// Adds a fixed delay to the replies of the server, so that a test can act between a request and
// its answer. Tests usually load what they need first, call BeLate, act, and then call Arrive.
class LateReply : public ShopFixture {
protected:
    // The delay is static and would otherwise carry over into the next test.
    ~LateReply() override { ReplyLine::delay = {}; }
    // Both ends of the range are equal, so the delay is exact and not drawn by chance.
    void BeLate(int milliseconds = 1000) { ReplyLine::delay = {milliseconds, milliseconds}; }
    // Lets game time pass once the server has answered, so that the delay alone decides when a reply comes.
    void Wait(double seconds) {
        Settle();
        ShopFixture::Wait(seconds);
    }
    // Half a second more than the longest delay. This covers one round trip; calls that follow one
    // another need one Arrive each.
    void Arrive() { Wait(ReplyLine::delay.most / 1000. + 0.5); }
    void PressAll(const std::vector<std::string>& names) {
        for (auto& name : names) Press(name);
    }
};

}  // namespace

TEST_F(LateReply, ARewardIsSeenAlthoughItsScreenHasClosed) {
    Change([](Caller& caller) {
        for (auto coin :
             {fixed_time_event_resource_travel_1, fixed_time_event_resource_summon_1, fixed_time_event_treasure_key})
            caller.SetResource(coin, 10);
        caller.user.userFixedTimeEventInfo.marbleInfo.curNodeIdx = 1;
    });
    const std::string events = "FixedTimeEvent/RES/Bundle/FixedTimeEventPopup",
                      relay = "Offers/RES/Bundle/RelayPackagePopup", wheel = "Roulette/RES/Bundle/RoulettePopup";
    // The screen closes before the reply, or during the animation after it.
    constexpr double before = 0.1, after = 1;
    // Screen, taps and moment of closing. The wheel has no taps, because its request is sent
    // directly below.
    const struct {
        std::string screen;
        std::vector<std::string> taps;
        double closedAfter;
    } cases[] = {{events, {"tab_marble", "mBtnRollDice"}, before},
                 {events, {"tab_marble", "mBtnRollDice"}, after},
                 {events, {"tab_summon", "btn_draw", "btn_confirm"}, before},
                 {events, {"tab_summon", "btn_draw", "btn_confirm"}, after},
                 {events, {"tab_treasure", "place_1/obj_close"}, before},
                 {events, {"tab_treasure", "place_3/obj_close"}, after},
                 {relay, {"step_now/btn_free"}, before},
                 {relay, {"step_now/btn_free"}, after},
                 {wheel, {}, after}};
    for (auto& [screen, taps, closedAfter] : cases) {
        // The previous case left a delay behind. Opening has to happen without it, so that only
        // the reply to the taps is late.
        ReplyLine::delay = {};
        Open("01_Contents/UI/" + screen);
        BeLate();
        PressAll(taps);
        if (taps.empty()) Network::SendRoulette(false);
        Wait(closedAfter);
        // Makes sure that the screen is closed before the reward is seen; otherwise the case would
        // prove nothing.
        EXPECT_FALSE(Shown("RewardResultPopup"));
        AppManager::I().LeaveAllUI();
        Arrive();
        EXPECT_TRUE(Shown("RewardResultPopup")) << testing::PrintToString(taps) << closedAfter;
        AppManager::I().LeaveAllUI();
        Wait(0.4);
    }
}

TEST_F(LateReply, TheRelayStaysOpenUntilItsRewardIsSeenOrTheCallHasFailed) {
    Object& relay = Open("01_Contents/UI/Offers/RES/Bundle/RelayPackagePopup");
    BeLate();
    // The order matters: after the successful round the relay is still open, and the second round
    // presses its button again.
    for (bool isLost : {false, true}) {
        if (isLost) server.Spoil(BuyRelayPackageReq::path, [](auto& reply) { reply.hangUp = true; });
        Press("step_now/btn_free");
        // The reply is still on its way, so this attempt to close must have no effect.
        AppManager::I().CloseUILast();
        EXPECT_TRUE(relay.IsActive());
        Arrive();
        Wait(1);
        EXPECT_EQ(Shown("RewardResultPopup") != nullptr, !isLost);
        // In the first round this closes the reward and leaves the relay beneath it open. After
        // the lost call there is no reward, and the relay must be gone.
        AppManager::I().CloseUILast();
        Wait(0.4);
        EXPECT_EQ(relay.IsActive(), !isLost);
    }
}

TEST_F(LateReply, TheGameCanBeLeftDuringAnAnimation) {
    for (bool endsGame : {true, false}) {
        // Filled up in each round, since the draw of the round before may have used some.
        Set(fixed_time_event_resource_summon_1, 10);
        Open("01_Contents/UI/FixedTimeEvent/RES/Bundle/FixedTimeEventPopup");
        PressAll({"tab_summon", "btn_draw", "btn_confirm"});
        // Both ways out destroy what the animation works on: a new start of the game, or a reset
        // of the canvas alone. The second that follows gives leftover steps time to run and
        // complain.
        endsGame ? Start() : AppManager::I().ResetUICanvas();
        Wait(1);
        EXPECT_THAT(Complaints(), testing::IsEmpty());
    }
}

TEST_F(LateReply, WhatOpensByItselfWaitsForTheResultThatTheReplyBrings) {
    // The mail has to be known before it can be claimed, so it is loaded while replies still come
    // at once.
    Network::SendGetMailInfo();
    Settle();
    BeLate();
    Network::SendOpenMail(0, true);
    AppManager::I().OpenLater("01_Contents/UI/Notice/RES/Bundle/InGameNoticePopup");
    // Half of the delay: the request is under way and nothing is on the screen, yet the notice
    // must hold back.
    Wait(0.5);
    EXPECT_FALSE(Shown("InGameNoticePopup"));
    Arrive();
    EXPECT_TRUE(Shown("RewardResultPopup"));
    // The result goes first, and only closing it lets the notice open.
    EXPECT_FALSE(Shown("InGameNoticePopup"));
    AppManager::I().CloseUILast();
    Wait(0.4);
    EXPECT_TRUE(Shown("InGameNoticePopup"));
}

TEST_F(LateReply, ResultsOfCombiningLineUp) {
    // Two results at once, with no server involved. The second must neither replace the first nor
    // get lost.
    for (int tid : {3, 5}) NetLinks::ShowCombinedOne(eRewardMainType::ruzaz, tid);
    Wait(0.4);
    auto first = TextOf("CombineRewardResultPopup");
    AppManager::I().CloseUILast();
    Wait(0.6);
    EXPECT_TRUE(Shown("CombineRewardResultPopup"));
    // A different text shows that this is the second result and not the first one again.
    EXPECT_NE(TextOf("CombineRewardResultPopup"), first);
}

TEST_F(LateReply, APurchaseIsOneActUntilTheProductHasCome) {
    BeLate();
    // A purchase takes two calls in a row, the check of the limit and the purchase itself, each
    // answered after a second. Taps at 0, 0.3 and so on up to 1.5 seconds fall into both of them,
    // so the lock has to last from the first call to the end of the second.
    for (int tap = 0; tap < 6; ++tap) {
        Network::GetFreeProduct("free_daily", false);
        Wait(0.3);
    }
    for (int reply = 0; reply < 2; ++reply) Arrive();
    EXPECT_EQ(server.Count(CheckBillingBuyLimitReq::path), 1);
    EXPECT_EQ(server.Count(FreeInappBillingReq::path), 1);
    EXPECT_THAT(TextOf(), HasSubstr("우편으로 지급되었습니다"));
}

TEST_F(LateReply, WhoClaimsOneAndThenAllIsNotToldThatThereIsNothing) {
    ClearStage(12);
    // Gives something to combine, and an expedition that started long enough ago to be claimed.
    Change([](Caller& caller) {
        caller.Grant(RewardInfo{int(eRewardMainType::equipment), 1001, 5});
        *HeldOrNew<ExpeditionInfo>(caller.user, 1) = {
            .tid = 1, .start_date = caller.realm.Now() - 36'000, .start = true};
    });
    // The lists are loaded before the delay starts, because the claims below refer to them.
    Network::SendGetMailInfo();
    Network::SendGetSeasonPassInfo();
    Settle();
    int64_t mail = UserDataManager::I().userMailInfos.at(0)->uniqueID;
    BeLate();
    // Each claim sends the single request and the one for everything without waiting. The first
    // may leave nothing for the second, whose refusal would then confuse a player who has just
    // been paid.
    const std::function<void()> claims[] = {
        [=] { Network::SendOpenMail(mail, false), Network::SendOpenMail(0, true); },
        [] {
            for (int level : {1, 2}) Network::SendSeasonPassReward(1, level, true);
            Network::SendSeasonPassRewardAll(1);
        },
        [] { Network::SendRewardExpedition(1, false, false), Network::SendRewardExpeditionAll(false, false); },
        [] {
            Network::SendCombineEquipment(1001, eEquipSlotType::weapon, ePlayerType::zoffle);
            Network::SendCombineEquipmentAll(eEquipSlotType::weapon, ePlayerType::zoffle);
        }};
    for (auto& claim : claims) {
        claim();
        // The season pass sends three requests, the most of these claims, so three rounds are
        // enough even if they are answered one after another.
        for (int reply = 0; reply < 3; ++reply) Arrive();
        EXPECT_FALSE(Shown("GlobalMsgPopup")) << TextOf("GlobalMsgPopup");
        AppManager::I().LeaveAllUI();
        Wait(0.4);
    }
    // Alone, the refusal is told.
    Network::SendOpenMail(0, true);
    // The claims above have emptied the mail, so the same request is now refused with nothing else
    // to explain it.
    Arrive();
    EXPECT_THAT(TextOf("GlobalMsgPopup"), HasSubstr("보상이 없는 우편입니다."));
}

TEST_F(LateReply, OneThatTheDeviceHasSleptOverDoesNotBringYesterdayBack) {
    BeLate();
    // This request leaves before the clock jumps, so its reply carries a time from before the
    // jump.
    Network::SendMidnightRefresh(0);
    Wait(0.2);
    // Until two seconds before midnight, so that no new day has been asked for yet.
    DateTime evening = TimeManager::I().GetServerTime(), midnight = evening.Date() + std::chrono::days(1);
    // Moves the device's clock on by what server time has left until midnight, less two seconds.
    // At 15:00:00 that is nine hours less two seconds, which leads to 23:59:58.
    Clock::I().SetDate(Clock::I().Date() + std::chrono::round<std::chrono::seconds>(midnight - evening) - 2s);
    // Five rounds of 1.5 seconds make 7.5, enough to pass midnight and to receive what is asked
    // for then. If the old reply set the time back, it would still be the day before.
    for (int reply = 0; reply < 5; ++reply) Arrive();
    EXPECT_GE(TimeManager::I().GetServerTime(), midnight);
}

TEST_F(LateReply, AScreenThatIsClosedAndOpenedAgainStaysOpen) {
    BeLate();
    for (auto* path : {"SeasonPass/RES/Bundle/SeasonPassPopup", "Attendance/RES/Bundle/AttendancePopup"}) {
        Open(std::string("01_Contents/UI/") + path);
        // The screen is closed while what it asked for on opening is still under way. That reply
        // must not act on the screen opened next.
        AppManager::I().CloseUILast();
        Object& screen = Open(std::string("01_Contents/UI/") + path);
        Arrive();
        EXPECT_TRUE(screen.IsActive()) << path;
        AppManager::I().LeaveAllUI();
    }
}

TEST_F(LateReply, AProfileThatIsAskedForAgainAfterGoingBackOpens) {
    BeLate();
    Open("01_Contents/UI/Growth/RES/Bundle/GrowthPopup");
    Network::SendTargetUserInfo(User().uid, nullptr, false);
    // Going back gives up the first request. The second must not be dropped as a repeat of it,
    // although it asks for the same player and the first is still unanswered.
    AppManager::I().CloseUILast();
    Network::SendTargetUserInfo(User().uid, nullptr, false);
    Arrive();
    EXPECT_TRUE(Shown("PlayerUserInfoPopup"));
}

TEST_F(LateReply, WhatThePlayerHasChosenSinceStaysChosen) {
    Change([](Caller& caller) {
        for (int tid : {301, 302}) caller.Grant(RewardInfo{int(eRewardMainType::artifact), tid, 1});
        for (auto& artifact : caller.user.artifactInfos) artifact->open = true;
        // Nine of each, enough to wear one and still lay out a set of four for combining.
        for (int tid : {1001, 1002}) caller.Grant(RewardInfo{int(eRewardMainType::ruzaz_equipment), tid, 9});
    });
    Open("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup").Call("Shortcut", "3");
    Wait(0.3);
    BeLate();
    // The second artifact is chosen while the request to wear the first is unanswered. The reply
    // must not close or change what is shown now.
    PressAll({"artifact_301", "btn_equip", "artifact_302"});
    Arrive();
    EXPECT_TRUE(Shown("obj_detail")) << "the first one is worn, and the second is being looked at";

    Shown("InventoryPopup")->Call("Shortcut", "4");
    Wait(0.3);
    PressAll({"btn_slot_0", "accessory_1001", "btn_equip", "accessory_1002"});
    Arrive();
    EXPECT_TRUE(Shown("RuzazEquipmentDetailPopup"));

    // Lays out four of one kind, combines them, and begins a new set before the reply. The reply
    // may clear only the set that was sent.
    PressAll({"btn_combine", "accessory_1001", "accessory_1001", "accessory_1001", "accessory_1001", "btn_combine",
              "btn_reset", "accessory_1002"});
    Arrive();
    // Closes the result of the combining, which lies on top of the layout.
    AppManager::I().CloseUILast();
    EXPECT_THAT(TextOf("accessory_1002"), testing::StartsWith("1/")) << "it is laid out for the next set";
}

TEST_F(LateReply, ALevelThatWasHeldUpIsStillShownWhenItsHeroIsChosenAgain) {
    Change([](Caller& caller) {
        for (int tid : {1001, 1002}) caller.Grant(RewardInfo{int(eRewardMainType::player), tid, 1});
        // Plenty of stones, so that holding the button isn't cut short by the cost.
        caller.SetResource(player_stone, 1'000'000'000);
    });
    Open("01_Contents/UI/Player/RES/Bundle/PlayerPopup");
    Press("hero_1001");
    // Longer than the hold of one second, so the level seen below is raised by the client before
    // any reply.
    BeLate(3000);
    Hold("btn_levelup", 1);
    std::string risen = TextOf("txt_lv");
    // The space ends the number, so only level 0 itself matches.
    EXPECT_THAT(risen, Not(HasSubstr("Lv.0 ")));
    Press("hero_1002");
    EXPECT_THAT(TextOf("txt_lv"), HasSubstr("Lv.0 "));
    Press("hero_1001");
    // The reply is still missing, so the raised level must have been kept for this hero while the
    // other was shown.
    EXPECT_EQ(TextOf("txt_lv"), risen);
    Arrive();
    // The reply must confirm the level without a jump back or a second rise.
    EXPECT_EQ(TextOf("txt_lv"), risen);
}
