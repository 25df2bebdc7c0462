/*
 * Plays the summon window and its result window by taps against the local server, and judges a
 * draw by what the account holds afterwards and by the number of purchase calls that arrived. A
 * test prepares the account, opens a tab, presses a button and then has to let time run with
 * Watch, since both the show and the replies need it. Many tests are about the automatic repeat:
 * DrawAutomatically starts it, and obj_blur_auto is on screen while it runs. The server's count of
 * calls grows through a whole test, so loops compare it with a value read beforehand.
 */
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/NetLinks.h"
#include "game/net/RewardCalls.h"
#include "game/net/SummonCalls.h"
#include "game/ui/shop/SummonSlot.h"
#include "game/ui/widgets/ContentsManager.h"
#include "server/shop/Seasons.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr auto diamond = eSubTypeResource::diamond;
constexpr auto weaponTicket = eSubTypeResource::ticket_summon_weapon;
// These are places in the row of tabs, as the screen's Shortcut expects them; 0 is the tab of the
// heroes.
constexpr int weaponTab = 1, butlerTab = 4;
const std::string buyCall = "api/v1/Shop/BuySummon";

// Touches an exact pixel, whatever lies there at that moment, where Press looks for an object by
// its name.
Task<bool> TapAt(Vec2 pixel) {
    co_await Hand::Touch(pixel, 0.05f);
    co_return true;
}

// The helpers bring an account to the state a test needs, run the show, and read the result grid
// as plain texts.
class SummonScreens : public GrowthScreenFixture {
protected:
    Object& OpenAt(int tab) {
        Object& screen = Open("01_Contents/UI/Summon/RES/Bundle/SummonPopup");
        screen.Call("Shortcut", std::to_string(tab));
        Steps(3);
        return screen;
    }
    // Creates the progress if the account has none of this kind yet. The level and the last
    // claimed reward are set apart, so a test can leave rewards waiting: (4, 2) leaves those of
    // levels 3 and 4.
    void ReachLevel(eSummonType type, int level, int claimed) {
        Change([&](Caller& caller) {
            auto progress = HeldOrNew<SummonInfo>(caller.user, type);
            progress->level = level;
            progress->level_reward = claimed;
        });
    }
    void DrawAutomatically() {
        // Ten draws cost 300, so 9000 diamonds pay for 30 rounds, and the repeat doesn't run dry
        // while a test watches it for a few seconds.
        Set(diamond, 9000);
        OpenAt(weaponTab);
        Press("btn_summon_10");
        // The switch is on the result window, so it can be pressed only after a first draw.
        Press("toggle_auto");
    }
    // Lets the show run, and the server answer whatever it asks meanwhile.
    void Watch(int seconds) {
        // In quarters of a second, because a repeat sends its next request only after the last
        // reply. One long wait followed by a single Settle would let just one draw through.
        for (int i = 0; i < seconds * 4; ++i) {
            Wait(0.25);
            Settle();
        }
    }
    // The texts on each result in the grid.
    std::vector<std::string> Results() {
        std::vector<std::string> results;
        for (auto* rect : Shown("grid")->GetAllBelow<RectTransform>()) {
            if (rect->Host().name != "resultSlot") continue;
            // The entry is added before its texts are read, so a result without any text still
            // counts, as an empty string. The checks of 10 and 100 results rely on that.
            auto& words = results.emplace_back();
            for (Text* text : rect->Host().GetAllBelow<Text>()) words += text->text;
        }
        return results;
    }
    static Shared<RewardInfo> Hero(int tid, int amount) {
        return std::make_shared<RewardInfo>(RewardInfo{int(eRewardMainType::player), tid, amount});
    }
};

}  // namespace

TEST_F(SummonScreens, DrawsArePaidWithDiamondsOrTicketsAndEachGetsItsPlace) {
    // Exactly the price of a hundred draws, so that nothing is left for the single draw at the
    // end. Ten tickets are too few for a hundred draws, so that ticket button is missing.
    Set(diamond, 3000);
    Set(weaponTicket, 10);
    OpenAt(weaponTab);
    EXPECT_EQ(TextOf("btn_summon_100"), "100회 3,000");
    EXPECT_FALSE(Shown("btn_ticket_100"));
    Press("btn_summon_100");
    Watch(6);
    EXPECT_EQ(Results().size(), 100u);
    for (auto& result : Shown("grid")->Children()) {
        // The grid may hold slots that are switched off, and these are skipped. The others must
        // have grown to full size, give or take 0.01.
        if (result->IsActive()) ASSERT_NEAR(result->Scale().x, 1, 0.01) << "it stayed as it was while another appeared";
    }
    EXPECT_EQ(Have(diamond), 0);

    Press("btn_ticket_10");
    Watch(3);
    EXPECT_EQ(Results().size(), 10u);
    // The ten tickets are gone, so not even the button for one ticket is left.
    EXPECT_FALSE(Shown("btn_ticket_1"));

    Press("btn_summon_1");
    // Still the two purchases from above: the lack of diamonds is reported without asking the
    // server.
    EXPECT_EQ(server.Count(buyCall), 2);
    EXPECT_THAT(TextOf(), HasSubstr("부족"));
}

TEST_F(SummonScreens, TicketsUsedUpOnOneSpotCostNoDiamonds) {
    Set(diamond, 100'000);
    for (int count : {1, 10, 100}) {
        for (bool staysInResults : {true, false}) {
            SCOPED_TRACE(fmt::format("{} draws, {}", count, staysInResults ? "results" : "summon screen"));
            // Tickets for two draws against eight taps, so six taps land on the spot after the
            // ticket button has gone. Whatever takes its place there must not spend diamonds.
            Set(weaponTicket, 2 * count);
            OpenAt(weaponTab);
            // The edges of the button count too.
            Rect button = OnScreen(*Shown(fmt::format("btn_ticket_{}", count)));
            for (int tap = 0; tap < 8; ++tap) {
                // The spot was measured before the first draw and stays the same. Even taps hit 3
                // pixels inside the right edge, odd ones 3 inside the left.
                Play(TapAt({button.x + (tap % 2 ? 3 : button.w - 3), button.y + button.h / 2}));
                Watch(count == 100 ? 6 : 3);
                // In the second round each draw is followed by a return to the summon window, so
                // its buttons are tested as well as those of the results.
                if (!staysInResults && Shown("SummonResultPopup")) Press("btn_back");
            }
            EXPECT_EQ(Have(weaponTicket), 0);
            EXPECT_EQ(Have(diamond), 100'000);
            AppManager::I().CloseAllUI();
        }
    }
}

TEST_F(SummonScreens, ATapThatComesTooLateToSkipBuysNothing) {
    Set(diamond, 100'000);
    // Goes straight to the input, with one step after the press and one after the release, so the
    // tap lands at the very moment the test has chosen. The button must exist, as the place found
    // is used unchecked.
    auto tap = [&](const char* name) {
        Vec2 place = *Hand::Find(name);
        Input::I().Press(0, place);
        Steps(1);
        Input::I().Release(0, place);
        Steps(1);
        Settle();
    };
    for (bool wantsRepeat : {false, true}) {
        SCOPED_TRACE(wantsRepeat);
        OpenAt(weaponTab);
        int before = server.Count(buyCall);
        Press("btn_summon_1");
        ASSERT_TRUE(Shown("btn_skip"));
        // The repeat begins with the next draw, so the prices of this one lie bare.
        Steps(15);
        if (wantsRepeat) tap("toggle_auto");
        // Ends in the first step without the skip button, which is when a tap meant for it would
        // hit a price. The bound of 100 keeps a hanging show from blocking the test.
        for (int step = 0; step < 100 && Shown("btn_skip"); ++step) Steps(1);
        tap("btn_summon_100");
        EXPECT_EQ(server.Count(buyCall), before + 1);
        // The repeat goes on buying by itself, so the counts below would no longer hold. That is
        // why this case comes last.
        if (wantsRepeat) break;
        // After a second the same tap on the same button counts again.
        Watch(1);
        tap("btn_summon_100");
        EXPECT_EQ(server.Count(buyCall), before + 2) << "this one was meant";
        Watch(6);
        AppManager::I().CloseAllUI();
    }
}

TEST_F(SummonScreens, TheFirstHeroIsAGiftAndIsIntroduced) {
    OpenAt(0);
    EXPECT_TRUE(CanTouch("btn_summon_1") && CanTouch("btn_tutorial"));
    // Makes the account look as if a hero had already been drawn, without the gift being taken.
    Change([](Caller& caller) { HeldOrNew<SummonInfo>(caller.user, eSummonType::player)->count = 1; });
    Steps(3);
    ASSERT_TRUE(CanTouch("btn_tutorial")) << "a paid draw doesn't forfeit the gift";
    Photograph("summon-gift");
    Press("btn_tutorial");
    // The first skip ends the build-up, the second the introduction of the new hero.
    Press("btn_skip");
    EXPECT_THAT(TextOf(), HasSubstr("새로운 쿠뮬라!"));
    Press("btn_skip");
    EXPECT_THAT(Results(), ElementsAre("신규"));
    Press("btn_back");
    EXPECT_FALSE(Shown("btn_tutorial"));
    EXPECT_TRUE(CanTouch("btn_summon_1"));
}

TEST_F(SummonScreens, NewHeroesComeFirstAndTakeOneCopyFromTheirDraws) {
    // The result is shown without a purchase. Each new hero gets a place of its own and gives one
    // copy for it: 3001 keeps 3 - 1 = 2, while 2001 has 1 - 1 = 0 left and no second place. Hero
    // 1000 isn't new and keeps all 7.
    NetLinks::ShowSummonResult({.type = eSummonType::player,
                                .draws = {Hero(1000, 7), Hero(2001, 1), Hero(3001, 3)},
                                .firstPlayer = {2001, 3001}});
    Watch(5);
    EXPECT_THAT(Results(), ElementsAre("신규", "신규", "7", "2"));
}

TEST_F(SummonScreens, TheAutomaticRepeatGoesOnUntilTheMeansRunOut) {
    // 1499 diamonds pay for four rounds of 300, and the 299 left are one short of a fifth.
    Set(diamond, 4 * 300 + 299);
    OpenAt(weaponTab);
    Press("btn_summon_10");
    Press("toggle_auto");
    Watch(12);
    EXPECT_EQ(server.Count(buyCall), 4);
    EXPECT_EQ(Have(diamond), 299);
    // The switch has to turn itself off, and the way back has to open again without a tap.
    EXPECT_FALSE(Shown("toggle_auto")->Get<Toggle>()->on);
    EXPECT_TRUE(CanTouch("btn_back"));
}

TEST_F(SummonScreens, WhereTheRepeatHasEndedByItselfNothingIsBoughtAtOnce) {
    DrawAutomatically();
    Watch(3);
    // The connection breaks in the middle of a purchase, so the repeat ends without the player
    // having done anything.
    server.Spoil(buyCall, [](auto& reply) { reply.hangUp = true; });
    for (int step = 0; step < 3000 && Shown("obj_blur_auto"); ++step) Steps(1);
    ASSERT_TRUE(CanTouch("btn_summon_100"));
    // The button can be touched again but doesn't take a tap yet, since a finger on its way to
    // stop the repeat could land on a price.
    EXPECT_TRUE(Input::I().IsTooEarly(*Hand::Find("btn_summon_100")));
}

TEST_F(SummonScreens, ClosingTheResultStopsTheRepeat) {
    DrawAutomatically();
    // The repeat has been switched on but begins with the next draw, so closing now leaves it at
    // the one call.
    AppManager::I().CloseUILast();
    Watch(4);
    EXPECT_EQ(server.Count(buyCall), 1);
    EXPECT_FALSE(Shown("toggle_auto"));
}

TEST_F(SummonScreens, GoingBackStopsTheRepeatAndThenCloses) {
    auto arrow = [this] { Press("btn_back"); };
    auto key = [] { AppManager::I().CloseUILast(); };
    // The two lambdas have different types, so both are wrapped in std::function to share a list.
    // The on-screen arrow and the back key have to behave alike.
    for (auto& goBack : {std::function<void()>(arrow), std::function<void()>(key)}) {
        DrawAutomatically();
        Watch(3);
        ASSERT_TRUE(Shown("obj_blur_auto"));
        goBack();
        EXPECT_FALSE(Shown("obj_blur_auto"));
        int draws = server.Count(buyCall);
        Watch(4);
        EXPECT_LE(server.Count(buyCall), draws + 1) << "one may have been under way";
        // The first step back only ended the repeat and left the results open; this second one
        // closes them.
        goBack();
        Watch(1);
        EXPECT_FALSE(Shown("SummonResultPopup"));
        AppManager::I().CloseAllUI();
    }
}

TEST_F(SummonScreens, TheBackKeyStopsTheRepeatWhileTheServerIsBusyToo) {
    DrawAutomatically();
    Watch(2);
    // The server now answers that it is to be tried again, so a purchase hangs and the loading
    // cover lies over the screen.
    server.RefuseAll(eResult::tran_error_retry);
    Watch(3);
    ASSERT_TRUE(Shown("obj_blur_auto"));
    ASSERT_TRUE(LoadingUIChecker::IsCovered());
    BigInteger before = Have(diamond);
    // The key has to work through the cover, although the buttons beneath it can't be reached.
    Hand::Back();
    server.RefuseAll(eResult::success);
    Watch(6);
    // The hanging purchase is completed once the server answers again, so one round of 300 is
    // paid, but no other follows.
    EXPECT_EQ(Have(diamond), before - 300) << "the draw that was under way";
    EXPECT_TRUE(Shown("SummonResultPopup"));
    EXPECT_TRUE(CanTouch("btn_back"));
}

TEST_F(SummonScreens, WhoGoesElsewhereStopsTheRepeat) {
    DrawAutomatically();
    Watch(3);
    ASSERT_TRUE(Shown("obj_blur_auto"));
    int draws = server.Count(buyCall);
    // Moving to the shop closes the results from outside, without any of their own buttons, and
    // not one more draw may follow.
    ContentsManager::MoveContents(eLimitContentsType::billing, 0);
    Watch(6);
    EXPECT_FALSE(Shown("SummonResultPopup"));
    EXPECT_TRUE(Shown("ShopPopup"));
    EXPECT_EQ(server.Count(buyCall), draws);
}

TEST_F(SummonScreens, ARefusedRepeatGivesTheScreenBack) {
    DrawAutomatically();
    Watch(3);
    ASSERT_TRUE(Shown("obj_blur_auto"));
    // The diamonds are taken away on the server only, so the client still believes it can pay and
    // sends a purchase that is refused.
    server.With([](Realm& realm) { Caller(realm, *realm.FindAccount("mina")).SetResource(diamond, 0); });
    Watch(4);
    EXPECT_FALSE(Shown("obj_blur_auto"));
}

TEST_F(SummonScreens, LevelRewardsAreClaimedInOrder) {
    ReachLevel(eSummonType::weapon, 4, 2);
    auto before = Have(weaponTicket);
    OpenAt(weaponTab);
    Press("btn_info");
    EXPECT_EQ(TextOf("txt_lv"), "Lv.3");
    // The window starts at level 3, the next to be claimed. One step on, level 4 is reached but
    // has to wait for 3; another step on, level 5 isn't reached yet.
    for (auto [turn, refusal] : {std::pair("btn_next", "이전 보상을 먼저"), {"btn_next", "뽑기 레벨이 부족"}}) {
        Press(turn);
        Press("btn_claim");
        EXPECT_THAT(TextOf(), HasSubstr(refusal));
        // Lets the message disappear, so the next check can't find the old text.
        Wait(1);
    }
    // Two steps back from level 5 to level 3, which can be claimed.
    Press("btn_prev");
    Press("btn_prev");
    Press("btn_claim");
    Press("obj_close");
    EXPECT_TRUE(Shown("obj_receive"));
    Press("btn_claim");
    EXPECT_THAT(TextOf(), HasSubstr("이미 받은"));

    AppManager::I().CloseUILast();
    Press("btn_reward");
    // The claim in the window and the one from the button outside, for level 4, bring 15 and 20
    // tickets.
    EXPECT_EQ(Have(weaponTicket), before + 15 + 20);
    EXPECT_FALSE(Shown("btn_reward"));
}

TEST_F(SummonScreens, ARateUpEventThatComesBackBeginsWithNoPoints) {
    auto running = [] { return UserDataManager::I().rateupSummonEventInfos; };
    // Keeps the event as it is now, because its start date is compared with that of the later run
    // under the same number.
    auto event = running().at(0);
    auto points = [&] { return FindHeld<RateUpSummonEventRewardInfo>(User(), event->tid)->reward_point; };
    Change([&](Caller& caller) { Seasons::RateUpProgress(caller, event->tid)->reward_point = 7; });
    auto isBack = [&] {
        return Exists(running(),
                      [&](auto& now) { return now->tid == event->tid && now->start_date > event->start_date; });
    };
    EXPECT_EQ(points(), 7);
    // Jumps ahead two weeks at a time, as other events may come in between, and gives up after
    // four. The timer call makes the client fetch the current list after each jump.
    for (int season = 0; season < 4 && !isBack(); ++season) {
        Pass(std::chrono::hours(14 * 24));
        Network::SendEventCheckTimer(eTimerType::minute_5);
        Settle();
    }
    ASSERT_TRUE(isBack());
    EXPECT_EQ(points(), 0);
}

TEST_F(SummonScreens, ALockedKindStaysShut) {
    // The butlers ask for main quest 166, so at 45 the screen must show the heroes instead of the
    // tab asked for, while the weapons are open.
    ReachMainQuest(45);
    OpenAt(butlerTab);
    EXPECT_EQ(TextOf("txt_title"), "쿠뮬라 뽑기");
    Press("lock_ruzaz");
    EXPECT_THAT(TextOf(), HasSubstr("166번"));
    Press("tab_weapon");
    EXPECT_EQ(TextOf("txt_title"), "무기 뽑기");
}

TEST_F(SummonScreens, TheyFitInEveryLanguageAndShape) {
    Set(diamond, 987'654);
    Set(weaponTicket, 1000);
    // Rewards from level 3 on are unclaimed, so the pictures include the sign of a waiting reward.
    ReachLevel(eSummonType::weapon, 12, 2);
    ReachLevel(eSummonType::ruzaz, 15, 2);
    LookAt("summon", [&]() -> Object& { return OpenAt(weaponTab); });
    LookAt("summon-chances", [&]() -> Object& {
        OpenAt(butlerTab);
        Press("btn_info");
        return *Shown("SummonInfoPopup");
    });
    LookAt("summon-hundred", [&]() -> Object& {
        OpenAt(weaponTab);
        Press("btn_summon_100");
        Photograph("summon-build-up");
        Watch(7);
        return *Shown("SummonResultPopup");
    });
    LookAt("summon-heroes", [&]() -> Object& {
        NetLinks::ShowSummonResult({.type = eSummonType::player,
                                    .draws = {Hero(1000, 1), Hero(2004, 1), Hero(3001, 3), Hero(4002, 1), Hero(4003, 1),
                                              Hero(1001, 1), Hero(2000, 1)},
                                    .firstPlayer = {2004}});
        // Stops while the new hero is being introduced, takes the picture, and lets the rest run
        // before the results are handed over.
        Wait(1.5);
        Photograph("summon-new-hero");
        Watch(2);
        return *Shown("SummonResultPopup");
    });
}
