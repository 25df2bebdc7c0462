// Everything that opens by itself, asked for at the moments when the player is busy. Nothing may cover a fight or what he
// reads, get lost, or come twice.
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UILinks.h"
#include "game/core/ui/UIManager.h"
#include "game/net/HeroCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/Reconnect.h"
#include "game/net/RewardCalls.h"
#include "game/net/Session.h"
#include "game/net/ShopCalls.h"
#include "game/net/SummonCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/HeroCalls.h"
#include "game/records/calls/RankCalls.h"
#include "game/ui/hud/SleepMod.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/util/Const.h"
#include "server/Caller.h"
#include "tests/support/ModeFixture.h"

namespace {

using testing::UnorderedElementsAreArray;
using enum eContentType;

using Names = std::vector<std::string>;

// A full path, not the name that Front returns: opening this shows a screen called InventoryPopup.
const std::string bag = "01_Contents/UI/Inventory/RES/Bundle/InventoryPopup";

struct PromptsTest : ModeFixture {
    void SetUp() override {
        ModeFixture::SetUp();
        if (HasFatalFailure()) return;
        // The first notices and whatever else a new player gets.
        ReadAll();
    }

    static UserInfoClient& User() { return MyTeam().User(); }
    // The same step and scenario go into the client's data and into the server's, so a later
    // answer from the server doesn't take the quest back. The main quest must already be held, as
    // the result of FindHeld is used unchecked.
    void ReachQuest(int step, int scenario) {
        auto reach = [=](auto& user) {
            FindHeld<QuestInfo>(user, Const::MAIN_QUEST_GROUP_ID)->step = step;
            user.scenario = scenario;
        };
        reach(User());
        OnServer([&](Caller& caller) { reach(caller.user); });
        NetLinks::QuestClaimed();
    }

    // What opens by itself, by the name of its screen.
    struct Prompt {
        std::string screen;
        std::function<void()> ask;
        // Set for screens that answer something the player did. Such a result is owed once for
        // each time it was asked for, while the others are read once however often they were asked
        // for.
        bool isResult = false;
    };
    // The names must match what Front returns, and asking must work a second time, as one test
    // asks for all of them twice before reading.
    const std::vector<Prompt> prompts{
        {"IdleRewardPopup",
         [] {
             // The hour stands only for the length of the call, so no idle time stays behind for
             // the prompts that follow.
             UserDataManager::I().idle_acc_second = 3600;
             UILinks::ShowIdleReward();
             UserDataManager::I().idle_acc_second = 0;
         }},
        {"InGameNoticePopup", [this] { BeginNextDay(); }},
        {"ReturnUserPopup",
         [this] {
             User().today_login = true;
             User().user_type = eUserType::return_user_lv2;
             OnServer([](Caller& caller) { caller.user.return_user_end = caller.realm.Now() + 7 * 24 * 3600; });
             NetLinks::CaughtUp();
             User().today_login = false;
         }},
        {"ScenarioPopup", [this] { ReachQuest(13, 2); }},
        {"OpenStickerContent", [this] { ReachQuest(120, 120); }},
        {"OpenNewbieRankingPopup", [] { NetLinks::AnnounceNewbieRanking(); }},
        {"OpenPvpContent", [] { NetLinks::AnnounceArena(); }},
        {"PvpPopup", [] { NetLinks::ShowArena({.pvpInfo = std::make_shared<PvpInfo>()}); }},
        {"ReviewPopup", [] { NetLinks::AskForReview(); }},
        {"TimePackageViewPopup",
         [] { Merge(std::make_shared<BillingView>("offer_level_60", TimeManager::I().GetUnixServerTime() + 7200)); }},
        {"HiddenPackagePopup",
         [this] {
             auto& bank = User().billingInfo.hiddenBMInfo;
             // Ending the old offer and reporting that first makes each asking a change from no
             // offer to an offer, even if one was set before. The server gets the same values, so
             // both sides agree.
             bank.end_date = 0;
             UserState::Changed();
             bank = {2, 1, 1, "hidden_1", TimeManager::I().GetUnixServerTime() + 3600};
             OnServer([&](Caller& caller) { caller.user.billingInfo.hiddenBMInfo = bank; });
             UserState::Changed();
         }},
        {"GlobalMsgPopup",
         [this] {
             // Forgetting the purchases on the server lets the free daily package be bought again,
             // so a second asking earns a second result.
             OnServer([](Caller& caller) { caller.user.buyLimitInfos = {}; });
             Network::SendFreeInappBilling("free_daily", false);
         },
         true},
        {"RewardResultPopup", [] { NetLinks::ShowRewardResult(std::make_shared<RewardResult>()); }, true},
    };

    void AskForAll(const std::string& except = "") {
        for (auto& prompt : prompts) {
            if (prompt.screen != except) prompt.ask();
        }
    }
    // What should be read after all were asked for so often, beside these.
    Names Expected(int times = 1, Names names = {}) const {
        // With times at 2 and ContentPopup in names this gives 16 entries: that one, the 11 plain
        // prompts once and the 2 results twice.
        for (auto& prompt : prompts) names.insert(names.end(), size_t(prompt.isResult ? times : 1), prompt.screen);
        return names;
    }

    // The name of what the player has in front of him, or nothing.
    static std::string Front() {
        // The time package is announced apart from the screens that the UI manager tracks, so it
        // is asked about first and wins over them.
        if (AppLinks::IsTimePackageAnnounced()) return "TimePackageViewPopup";
        UIBase* screen = AppManager::I().mUIManager()->GetLastOpenedUI();
        return screen ? screen->Host().name : "";
    }
    // Reads and closes all that opens, until nothing more comes.
    Names ReadAll() {
        Names read;
        // The loop ends when nothing has come to the front for 1.5 seconds, so each prompt has to
        // follow the last within that time.
        while (PlayUntil([] { return !Front().empty(); }, 1.5)) {
            read.push_back(Front());
            Wait(0.5);
            EXPECT_EQ(Front(), read.back()) << "it was covered or closed by another";
            if (read.back() == "TimePackageViewPopup") {
                Hand::Shown("TimePackageViewPopup").front()->Call("CloseUI");
            } else {
                AppManager::I().mUIManager()->GetLastOpenedUI()->SetActive(false);
            }
        }
        return read;
    }
};

TEST_F(PromptsTest, InTheBasicStageTheyOpenOneAfterTheOther) {
    OpenField();
    AskForAll();
    EXPECT_THAT(ReadAll(), UnorderedElementsAreArray(Expected()));
}

TEST_F(PromptsTest, NoneCoversAFightNorTheWayThere) {
    GlobalEvent::ChangeContent(RazizBankStage, int(RazizBankStage), true, true);
    AskForAll();
    Wait(0.1);
    // A screen opened on the way to the fight must be gone too: Front has to be empty once the
    // fight runs.
    AppManager::I().OpenUI(bag);
    ASSERT_TRUE(Fights(RazizBankStage));
    Protect();
    EXPECT_EQ(Front(), "");
    AskForAll();
    // The client signs in again after a lost reply.
    server.Spoil(EnchantPlayerStatReq::path, [](auto& reply) { reply.hangUp = true; });
    Network::SendEnchantPlayerStat(ePlayerType::zoffle, 1);
    // First the client has to fall behind, and only then can catching up be awaited; without this
    // line the next would be true at once.
    ASSERT_TRUE(PlayUntil([] { return Session::I().catchUp.IsBehind(); }));
    ASSERT_TRUE(PlayUntil([] { return !Session::I().catchUp.IsBehind(); }));
    Wait(1.5);
    EXPECT_EQ(Front(), "");
    Scene().ReturnToBasicStage();
    ASSERT_TRUE(ComesBack());
    // The first asking fell on the way there and the second in the fight, so the results are owed
    // twice.
    EXPECT_THAT(ReadAll(), UnorderedElementsAreArray(Expected(2, {"ContentPopup"})));
}

TEST_F(PromptsTest, NoneCoversTheResultOfAFight) {
    ASSERT_TRUE(Enter(RazizBankStage));
    Protect();
    NetLinks::ShowContentResult({.type = RazizBankStage, .clear = true});
    AskForAll();
    Wait(1.5);
    EXPECT_EQ(Front(), "ResultContentPopup");
    ASSERT_TRUE(ComesBack());
    EXPECT_THAT(ReadAll(), UnorderedElementsAreArray(Expected(1, {"ContentPopup"})));
}

// Who closes his screen with two quick presses of the back key closes nothing that has opened since the first.
TEST_F(PromptsTest, OverAnotherScreenOnlyResultsOpen) {
    OpenField();
    AppManager::I().OpenUI(bag);
    AskForAll();
    for (int results = 0; results < 2; ++results) {
        Wait(1);
        EXPECT_THAT(Front(), testing::AnyOf("GlobalMsgPopup", "RewardResultPopup"));
        Hand::Back();
    }
    Wait(1);
    EXPECT_EQ(Front(), "InventoryPopup");
    // The first press closes the bag; 0.2 seconds later a prompt may have taken its place, and the
    // second press must leave it open. So the 11 that aren't results are still read: 13 less 2.
    Hand::Back();
    Wait(0.2);
    Hand::Back();
    EXPECT_EQ(ReadAll().size(), prompts.size() - 2);
}

TEST_F(PromptsTest, NoneOpensUnderAnAutomaticSummon) {
    OpenField();
    Give(eSubTypeResource::diamond, 1'000'000);
    Network::SendBuySummon(eSummonType::weapon, 0, 10, false, false);
    Wait(0.8);
    ASSERT_TRUE(Tap("toggle_auto"));
    // Nobody can buy anything meanwhile.
    AskForAll("GlobalMsgPopup");
    Wait(6);
    EXPECT_EQ(Front(), "SummonResultPopup");
    // More than two purchases show that the summoning went on by itself while the prompts waited.
    EXPECT_GT(server.Count("api/v1/Shop/BuySummon"), 2);
    AppManager::I().LeaveAllUI();
    // The next draws may be paid already.
    EXPECT_GE(ReadAll().size(), prompts.size() - 1);
}

TEST_F(PromptsTest, AnotherSignInForgetsNoneButAnotherPlayerGetsNone) {
    server.With([](Realm& realm) { realm.CreateAccount("anna"); });
    for (bool isOther : {false, true}) {
        OpenField();
        AskForAll();
        Wait(1);
        EXPECT_EQ(Front(), "RewardResultPopup");
        // The other name must be set before the connection is cut, so that the next sign-in is
        // made with it.
        if (isOther) UserDataManager::I().user_id = "anna";
        Network::ForceDisconnectPopup("", false);
        ASSERT_TRUE(PlayUntil([] { return !GameSceneManager::Find(); }));
        GetIn();
        auto read = ReadAll();
        // The result in front was not closed, so it must come again after the sign-in too. A
        // sign-in may bring screens of its own, hence a superset.
        if (!isOther) EXPECT_THAT(read, testing::IsSupersetOf(Expected()));
        if (isOther) EXPECT_THAT(read, testing::IsEmpty());
    }
}

TEST_F(PromptsTest, FallingAsleepAnswersNothing) {
    OpenField();
    NetLinks::AskForReview();
    NetLinks::AnnounceArena();
    ASSERT_TRUE(Shows("ReviewPopup"));
    // Time runs a hundred times faster until the sleep screen comes, then normally again, so that
    // the waits below keep their length.
    mEngine->world.clock.timeScale = 100;
    ASSERT_TRUE(Shows("SleepMod"));
    mEngine->world.clock.timeScale = 1;
    NetLinks::ShowRewardResult(std::make_shared<RewardResult>());
    Wait(1);
    // Sleep takes the review prompt away, but that must not count as the player's answer: no
    // request goes out, and the prompt comes again after waking.
    EXPECT_EQ(server.Count(ReviewReq::path), 0);
    EXPECT_FALSE(IsShown("ReviewPopup") || IsShown("OpenPvpContent"));
    // A mode that is tried again and again goes on meanwhile.
    GlobalEvent::ChangeContent(RazizBankStage, int(RazizBankStage), true, true);
    ASSERT_TRUE(Fights(RazizBankStage));
    EXPECT_TRUE(Scene().effects.IsSleeping);
    Scene().ReturnToBasicStage();
    ASSERT_TRUE(ComesBack());
    AppManager::I().CloseUI(SleepMod::path);
    // Here the order counts: the result and the content popup come before the two prompts, which
    // keep the order in which they were asked for.
    EXPECT_THAT(ReadAll(), testing::ElementsAre("RewardResultPopup", "ContentPopup", "ReviewPopup", "OpenPvpContent"));
}

// A prize that an animation leads up to comes all the same.
TEST_F(PromptsTest, AFightEndsTheRouletteButThePrizeIsRead) {
    OpenField();
    const std::string roulette = "01_Contents/UI/Roulette/RES/Bundle/RoulettePopup";
    AppManager::I().OpenUI(roulette);
    Network::SendRoulette(false);
    // The back key is blocked while the roulette plays out, so this waits until the prize is on
    // its way but not yet shown.
    ASSERT_TRUE(PlayUntil([&] { return !AppManager::I().GetOpenUI(roulette)->isPossibleBackBtnEvent; }));
    ASSERT_TRUE(Enter(RazizBankStage));
    Protect();
    EXPECT_EQ(Front(), "");
    Scene().ReturnToBasicStage();
    ASSERT_TRUE(ComesBack());
    EXPECT_THAT(ReadAll(), testing::ElementsAre("RewardResultPopup", "ContentPopup"));
}

}  // namespace
