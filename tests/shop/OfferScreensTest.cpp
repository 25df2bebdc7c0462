/*
 * Drives the lobby's offer buttons, announcements and popups by taps, and checks them by the texts
 * shown, the requests the test server has counted and the user data that results. A test prepares
 * the account through Change or the fixture's helpers, shows the lobby or a single popup, and then
 * presses controls by name. Two kinds of time matter: Wait and Steps let popups and shows proceed,
 * while Pass moves on by hours or days so that offers end and packages become free. Many checks
 * come in pairs, one for the popup and one for the lobby button that leads to it, since both must
 * vanish when an offer is used up.
 */
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/net/MessageCalls.h"
#include "game/net/PaidFight.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ShopTables.h"
#include "game/userdata/Merge.h"
#include "tests/shop/ShopFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using namespace std::chrono_literals;

namespace {

class OfferScreens : public ShopFixture {
protected:
    // The part of the lobby that belongs to the offers.
    Object& ShowLobby() {
        Object& lobby = Show(R"(<Object with="RectTransform" anchor="stretch">
            <Object template="01_Contents/UI/MainUI/RES/Bundle/Prefab/LobbyOffers"/>
            <TimePackagePopup template="01_Contents/UI/Offers/RES/Bundle/TimePackagePopup"/>
            <TimePackageViewPopup template="01_Contents/UI/Offers/RES/Bundle/TimePackageViewPopup"/>
          </Object>)");
        Steps(3);
        return lobby;
    }
    // Opens an offer on the server, and tells the client as a reply does.
    void Offer(const std::string& product, std::chrono::hours time) {
        // Dividing by 1s turns the hours into a plain count of seconds, so 2h adds 7200 to the
        // server's Unix time.
        auto offer = std::make_shared<BillingView>(product, TimeManager::I().GetUnixServerTime() + time / 1s);
        server.WithAccount("mina", [&](Account& account) {
            // The account gets its own copy, so that server and client never share one object and
            // a change on one side cannot leak into the other.
            account.user->billingViews.push_back(std::make_shared<BillingView>(*offer));
        });
        Merge(offer);
    }
    // Sets a bank of the given level that has been activated once and ends in an hour. A level is
    // full at 30 times its number, so (1, 20) is two thirds full and (2, 60) is full.
    void FillBank(int level, int count) {
        Change([=](Caller& caller) {
            caller.user.billingInfo.hiddenBMInfo = {1, count, level, fmt::format("hidden_{}", level),
                                                    caller.realm.Now() + 3600};
        });
    }
    void BeginRetention() {
        Change([](Caller& caller) { caller.user.billingInfo.retention_package_free_start_time = caller.realm.Now(); });
    }
    // Closes the reward popup or the message that a purchase has opened.
    void Dismiss() {
        AppManager::I().CloseUILast();
        Wait(0.4);
    }
};

}  // namespace

// Follows three valid offers through the queue: the first is bought, the second is dismissed with
// the back key and the third by its own close call. Buying takes an offer off the list, while
// dismissing only ends its announcement.
TEST_F(OfferScreens, NewOffersAreAnnouncedInTurnAndListedUntilBoughtOrOver) {
    ShowLobby();
    EXPECT_FALSE(Shown("btn_time_package"));
    Offer("offer_level_10", 1h);
    Offer("offer_quest", 2h);
    // A product that the tables don't know must be passed over without blocking the queue. It has
    // the longest time, so it would also show up in the button's clock and count if it were let
    // through.
    Offer("no_such_product", 9h);
    Offer("offer_weapon", 5h);
    Wait(0.4);
    Press("offer_level_10/btn_buy");
    Dismiss();
    Wave();
    EXPECT_TRUE(CanTouch("offer_quest/btn_buy"));
    Wait(0.4);
    Hand::Back();
    Wait(0.4);
    EXPECT_TRUE(CanTouch("offer_weapon/btn_buy"));
    Shown("Announcement")->CallAbove("CloseUI");
    Wait(0.4);
    EXPECT_FALSE(Shown("Announcement"));

    // The 5h offer has lost a few seconds to the waits, hence 04:59 and any seconds. The 2 counts
    // offer_quest and offer_weapon; the bought offer and the unknown product are left out.
    EXPECT_THAT(TextOf("btn_time_package"), testing::MatchesRegex("04:59:.. 2"));
    Press("btn_time_package");
    EXPECT_LT(OnScreen(*Shown("offer_weapon")).x, OnScreen(*Shown("offer_quest")).x);
    Object& above = Open("01_Contents/UI/Offers/RES/Bundle/FirstBillingPopup");
    Wait(0.4);
    // The first press closes the popup above the list. The second finds only the list, which has
    // to stay.
    for (int presses = 0; presses < 2; ++presses) {
        Hand::Back();
        Wait(0.4);
        EXPECT_FALSE(above.IsActive());
        EXPECT_TRUE(Shown("TimePackageList")) << "the back key does nothing to the list itself";
    }
    Pass(2h);
    EXPECT_FALSE(Shown("offer_quest"));
    // Together with the 2h before, this reaches the end of the 5h offer, the last one left.
    Pass(3h);
    EXPECT_TRUE(Shown("obj_empty"));
    EXPECT_FALSE(Shown("btn_time_package"));
}

// An announcement needs both conditions at once: no fight and no other screen open. Each is lifted
// separately here, and then a fight begins while the announcement is already showing.
TEST_F(OfferScreens, NewOffersWaitForTheLobbyWithNothingOpen) {
    Scope fight;
    bool isFighting = true;
    // The handler captures isFighting by reference, so each later assignment changes its answer
    // without a new registration.
    AppLinks::IsBattlefieldBusy.Add(fight, [&] { return isFighting; });
    ShowLobby();
    Offer("offer_promotion", 1h);
    Wait(0.4);
    EXPECT_FALSE(Shown("Announcement"));
    Open("01_Contents/UI/Offers/RES/Bundle/FirstBillingPopup");
    isFighting = false;
    Wait(0.4);
    EXPECT_FALSE(Shown("Announcement"));
    Dismiss();
    EXPECT_TRUE(CanTouch("offer_promotion/btn_buy"));
    isFighting = true;
    Wait(0.4);
    EXPECT_FALSE(Shown("Announcement"));
    isFighting = false;
    // An announcement that returns after a fight counts as newly opened. Touches are refused for
    // its first moments, so that a tap meant for the fight cannot buy something.
    Steps(2);
    EXPECT_TRUE(Input::I().IsTooEarly({})) << "nobody has seen it yet";
    Wait(0.4);
    EXPECT_FALSE(Input::I().IsTooEarly({}));
    EXPECT_TRUE(CanTouch("offer_promotion/btn_buy"));

    // The list of offers closes when another mode begins.
    Shown("Announcement")->CallAbove("CloseUI");
    Press("btn_time_package");
    // The first argument decides here: with true the list stays open, and with false and another
    // mode it closes.
    GlobalEvent::MoveContentPlay(true, 0);
    EXPECT_TRUE(Shown("TimePackageList"));
    GlobalEvent::MoveContentPlay(false, int(eContentType::PvpStage));
    EXPECT_FALSE(Shown("TimePackageList"));
}

TEST_F(OfferScreens, ButtonsFollowTheMainQuestAndTheFirstPurchase) {
    ReachMainQuest(39);
    ShowLobby();
    EXPECT_TRUE(Shown("btn_relay_package"));
    for (auto* name : {"btn_choice_package", "btn_retention_package", "btn_hidden_package", "btn_subscription"})
        EXPECT_FALSE(Shown(name)) << name;
    ReachMainQuest(241);
    Wave();
    EXPECT_TRUE(Shown("btn_choice_package"));
    EXPECT_TRUE(Shown("btn_first_billing"));
    // A free product is enough to count as the first purchase: it removes the first purchase
    // button and brings the subscription button.
    Network::GetFreeProduct("free_daily", false);
    Settle();
    Wave();
    EXPECT_FALSE(Shown("btn_first_billing"));
    EXPECT_TRUE(Shown("btn_subscription"));
}

// The final choice is 4 and then 1, reached by way of a discarded tab, an incomplete choice and
// one refused for being too many.
TEST_F(OfferScreens, AChoiceIsKeptLimitedAndSentInItsOrder) {
    ShowLobby();
    Press("btn_choice_package");
    Press("choice_0/slot");
    Press("tab_choice_2");
    Press("tab_choice_1");
    // Going to another tab and back has dropped choice_0, so the count starts again from zero.
    EXPECT_EQ(TextOf("txt_chosen"), "0 / 2");
    Press("choice_4/slot");
    // One of two places is filled, so the button must not send a request.
    Press("btn_buy");
    EXPECT_EQ(server.Count("api/v1/Shop/ChooseChoicePackageReward"), 0);
    Press("choice_0/slot");
    // Choices 4 and 0 already fill both places, so a third is refused with a message and changes
    // nothing. Pressing choice_0 again takes it out and makes room for choice_1.
    Press("choice_2/slot");
    EXPECT_THAT(TextOf(), HasSubstr("선택 가능한 최대갯수를 초과하였습니다."));
    Press("choice_0/slot");
    Press("choice_1/slot");
    Wave();
    Press("btn_buy");
    Dismiss();
    EXPECT_TRUE(Shown("obj_soldout"));
    std::vector<int> mailed;
    auto call = Network::SendGetMailInfo();
    Settle();
    for (auto& mail : call->mailInfos) {
        if (mail->title != "선택 패키지") continue;
        for (auto& reward : mail->rewardInfos) mailed.push_back(reward->sub_type);
    }
    // After the diamonds come 204 and 201, for choice_4 and choice_1 in the order they were
    // tapped, not in the order of their places.
    EXPECT_THAT(mailed, ElementsAre(int(eSubTypeResource::diamond), 204, 201));

    Press("tab_choice_2");
    for (auto* choice : {"choice_0/slot", "choice_2/slot", "choice_3/slot"}) Press(choice);
    Press("btn_buy");
    Dismiss();
    EXPECT_TRUE(Shown("obj_soldout"));
    EXPECT_FALSE(Shown("btn_choice_package")) << "the offer can be finished without money";
}

// The three lists are matched by position. The empty second type must drop the 7 along with it,
// leaving 300 and 50; if the gap were closed in one list only, the third type would be paired with
// the 7.
TEST_F(OfferScreens, AnEmptyPlaceInTheFirstPurchasesListsShiftsNoReward) {
    TableMgr::Put<tc_const_string>({{"first_billing_main_type", 0, "1;;1"},
                                    {"first_billing_sub_type", 0, "1;2;10"},
                                    {"first_billing_value", 0, "300;7;50"}});
    Open("01_Contents/UI/Offers/RES/Bundle/FirstBillingPopup");
    EXPECT_EQ(TextOf("slots"), "300 50");
}

TEST_F(OfferScreens, TheRelayIsTakenToItsEndAndEachCardWaitsForItsShow) {
    ShowLobby();
    Press("btn_relay_package");
    // The card after the current one cannot be taken early, so no request may go out.
    Press("step_next/btn_free");
    EXPECT_EQ(server.Count("api/v1/Shop/BuyRelayPackage"), 0);
    for (int step = 1; step <= 6; ++step) {
        Press("step_now/btn_free");
        // The user data advances at once, but the card still shows the step just taken and the
        // reward popup follows only after its show. A refresh that moved the card on immediately
        // would break these checks.
        EXPECT_EQ(User().relayPackageInfo.step, step);
        EXPECT_THAT(TextOf("step_now"), testing::EndsWith(" " + std::to_string(step)));
        EXPECT_FALSE(Shown("RewardResultPopup"));
        Wait(1);
        ASSERT_TRUE(Shown("RewardResultPopup"));
        Dismiss();
    }
    EXPECT_TRUE(Shown("obj_finished"));
    EXPECT_FALSE(Shown("btn_relay_package"));
}

TEST_F(OfferScreens, TheWeeksEndClosesTheRelayAndRenewsTheChoice) {
    Change([](Caller& caller) { caller.user.billingInfo.choicePackageInfo.buyPackageIds = {"choice_1", "choice_2"}; });
    ShowLobby();
    EXPECT_FALSE(Shown("btn_choice_package"));
    Press("btn_relay_package");
    // Seven full days cross a week's boundary whatever the weekday on which the test runs.
    Pass(7 * 24h);
    EXPECT_FALSE(Shown("RelayPackagePopup"));
    EXPECT_FALSE(Shown("btn_relay_package"));
    EXPECT_TRUE(Shown("btn_choice_package"));
}

TEST_F(OfferScreens, RetentionPackagesBecomeFreeOneAfterTheOther) {
    BeginRetention();
    ShowLobby();
    Press("btn_retention_package");
    Press("tab_retention_2");
    // The second package becomes free 48h after the start. With 5min 30s less than a day gone, 1
    // day, 5 minutes and under 30 seconds remain; the hours are zero and are left out of the text.
    Pass(24h - 5min - 30s);
    EXPECT_THAT(TextOf("RetentionPackagePopup"),
                testing::ContainsRegex("<color=yellow>1일 5분 [0-9]+초 </color> 후에"));
    EXPECT_FALSE(Shown("btn_free"));
    EXPECT_TRUE(Shown("retention_pipmark"));
    Press("tab_retention_1");
    Press("btn_free");
    Dismiss();
    // A package that has been taken leaves the list, so only the second and third remain.
    EXPECT_EQ(TextOf("tsf_content"), "2 3");
    EXPECT_FALSE(Shown("retention_pipmark"));

    // By now both remaining packages are free. Taking the last one closes the popup by itself and
    // removes the lobby button.
    Pass(5 * 24h);
    for (int i = 0; i < 2; ++i) {
        Press("btn_free");
        Dismiss();
    }
    EXPECT_FALSE(Shown("RetentionPackagePopup"));
    EXPECT_FALSE(Shown("btn_retention_package"));
}

TEST_F(OfferScreens, APiggyBankCountsUpOnceAndCanBeTakenWhenFull) {
    FillBank(1, 20);
    ShowLobby();
    Press("btn_hidden_package");
    // Works out the share for 20 of the 30 needed at level 1. The division comes first, as whole
    // numbers.
    int64_t collected = TableMgr::Get<tc_shop_billing>("hidden_1")->REWARD_VALUE[0] / 30 * 20;
    EXPECT_NE(TextOf("txt_dia_before"), std::to_string(collected));
    Wait(1);
    // The amount has finished counting up, and a refresh must not start the count again.
    Wave();
    EXPECT_EQ(TextOf("txt_dia_before"), std::to_string(collected));
    // At 20 of 30 the bank isn't full, so the press must not even ask the server about the buying
    // limit.
    Press("btn_buy");
    EXPECT_EQ(server.Count("api/v1/Shop/CheckBillingBuyLimit"), 0);
    Pass(1h);
    EXPECT_FALSE(Shown("HiddenPackagePopup"));

    // Each purchase raises the level by one and hides the bank until it is filled again, so the
    // levels are filled with 30, 60 and 90.
    for (int level = 1; level <= 3; ++level) {
        FillBank(level, level * 30);
        Wave();
        EXPECT_TRUE(Shown("hidden_pipmark"));
        Press("btn_hidden_package");
        Press("btn_buy");
        Dismiss();
        EXPECT_EQ(User().billingInfo.hiddenBMInfo.package_lv, level + 1);
        EXPECT_FALSE(Shown("HiddenPackagePopup"));
        EXPECT_FALSE(Shown("btn_hidden_package"));
    }
}

TEST_F(OfferScreens, OnlyAPiggyBankThatComesBackOpensByItself) {
    ShowLobby();
    // Replays the arrival of a bank: an empty one is merged first, so that the second merge is
    // always a change from none to active. The steps between them let the client notice both
    // states.
    auto opensAt = [&](int activeCount, bool isScreenOpen) {
        AppManager::I().CloseAllUI();
        if (isScreenOpen) Open("01_Contents/UI/Offers/RES/Bundle/FirstBillingPopup");
        Merge(std::make_shared<HiddenBMInfo>());
        Steps(2);
        Merge(std::make_shared<HiddenBMInfo>(activeCount, 0, 1, "hidden_1", TimeManager::I().GetUnixServerTime() + 60));
        Steps(2);
        return Shown("HiddenPackagePopup") != nullptr;
    };
    // A first activation doesn't open the popup, and a second one does only if no other screen is
    // open. After it has been closed, a mere refresh must not open it again.
    EXPECT_FALSE(opensAt(1, false));
    EXPECT_FALSE(opensAt(2, true));
    EXPECT_TRUE(opensAt(2, false));
    Dismiss();
    Wave();
    EXPECT_FALSE(Shown("HiddenPackagePopup"));
}

TEST_F(OfferScreens, TheirTextsFit) {
    BeginRetention();
    FillBank(3, 50);
    LookAt("offer-announcement", [&]() -> Object& {
        Object& lobby = ShowLobby();
        // Merged after the lobby is shown, so that it arrives as a new offer. Only the client gets
        // it; the server's account is left alone.
        Merge(std::make_shared<BillingView>("offer_level_60", TimeManager::I().GetUnixServerTime() + 7200));
        return lobby;
    });
    Offer("offer_quest", 2h);
    Offer("offer_hero", 30h);
    LookAt("offer-list", [&]() -> Object& {
        Object& lobby = ShowLobby();
        Press("btn_time_package");
        return lobby;
    });
    // Opens one popup, makes an optional tap, and waits for it to come to rest before it is looked
    // at.
    auto lookAt = [&](const std::string& name, const std::string& screen, const std::string& tap = "") {
        LookAt(name, [&]() -> Object& {
            Object& opened = Open("01_Contents/UI/" + screen);
            if (!tap.empty()) Press(tap);
            Wait(0.6);
            return opened;
        });
    };
    lookAt("offer-choice", "Offers/RES/Bundle/ChoicePackagePopup", "choice_1/slot");
    lookAt("offer-relay", "Offers/RES/Bundle/RelayPackagePopup");
    lookAt("offer-retention", "Offers/RES/Bundle/RetentionPackagePopup");
    lookAt("offer-first", "Offers/RES/Bundle/FirstBillingPopup");
    lookAt("offer-bank", "Goldpig/RES/Bundle/HiddenPackagePopup");

    Change([](Caller& caller) {
        caller.user.billingInfo.choicePackageInfo.buyPackageIds = {"choice_1"};
        // Relies on the start time set by BeginRetention above; moving it back 13 hours makes a
        // package free. Relay step 5 leaves only the last of the six cards.
        caller.user.billingInfo.retention_package_free_start_time -= 13 * 3600;
        caller.user.relayPackageInfo.step = 5;
    });
    lookAt("offer-choice-sold", "Offers/RES/Bundle/ChoicePackagePopup", "tab_choice_1");
    lookAt("offer-relay-last", "Offers/RES/Bundle/RelayPackagePopup");
    lookAt("offer-retention-free", "Offers/RES/Bundle/RetentionPackagePopup");
}
