// The way into the game, played from the splash on.
#include <unistd.h>

#include "engine/ui/InputField.h"
#include "game/boot/LoginStep.h"
#include "game/core/assets/BundlePatch.h"
#include "game/core/ui/GlobalMsgPopup.h"
#include "game/net/Reconnect.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/boot/TestAccounts.h"
#include "tests/support/PlayFixture.h"

using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

// The path under which the server delivers the bundle of the login scene, used to count its
// downloads and to spoil them.
const std::string loginBundle = "AssetBundles_Shipping_A/Android/00_buildscenes_res_bundle_login.bundle";

class StartTest : public PlayFixture {
protected:
    void AcceptTerms() {
        // A failed ASSERT leaves just this helper, not the test that called it. The name of the
        // step is added to tell which tap found nothing.
        for (const char* step : {"Terms", "Privacy", "btn_ok"}) ASSERT_TRUE(Tap(step)) << step;
    }
    void SignInAsGuest() {
        for (const char* step : {"btnGuest", "mBtn1"}) ASSERT_TRUE(Tap(step)) << step;
    }
    // What the message box says, in Korean; empty while it is hidden.
    static std::string Said() {
        auto* box = World::I().Find<GlobalMsgPopup>();
        return box ? box->Host().Find("Window")->GetBelow<Text>()->text : "";
    }
    // Presses one of the ways on that the game offers, if it offers any.
    void TakeWayOn() {
        // The message box comes first, then the choice of a server, then the sign-in. At most one
        // button is pressed per call, since a press can change what is on the screen.
        for (const char* way : {"mBtn1", "btn_connect", "btnGuest"}) {
            if (Sees(way) && Play(Hand::Tap(way))) return;
        }
    }
    // Does so until the player is in; false when nothing leads there.
    bool TakeEveryWayOn(const char* goal = "Player") {
        // Gives up after 300 s of RealNow() or when the game quits. The frame is played after each
        // press, so the next look at the screen sees its effect.
        for (double end = Clock::I().RealNow() + 300; !Sees(goal); Frame()) {
            if (Clock::I().RealNow() > end || mEngine->HasQuit()) return false;
            TakeWayOn();
        }
        return true;
    }
    // Makes a player who has been in the game before, with everything downloaded.
    void PlayOnce() {
        // The next Start() in the same test finds the settings and downloads that this one left,
        // which makes it a second start.
        Start();
        AcceptTerms();
        ASSERT_TRUE(TakeEveryWayOn());
    }
    void TakeTypedAccounts(bool doesTake) {
        // The server's isQA decides whether the sign-in shows btnDev and its input field.
        server.With([=](Realm& realm) { realm.operation.config.isQA = doesTake; });
    }
};

TEST_F(StartTest, ASecondStartNeedsOnlyTheSignIn) {
    PlayOnce();
    std::string id = UserDataManager::I().user_id;
    EXPECT_EQ(server.Count(loginBundle), 1);
    // Without this there would be no input field whose text could be checked.
    TakeTypedAccounts(true);

    Start();
    ASSERT_TRUE(Until("btnDev"));
    EXPECT_NE(World::I().Find<InputField>()->text, id) << "whoever reads it has the account";
    SignInAsGuest();
    EXPECT_TRUE(Until("Player")) << "nothing else may need a tap";
    EXPECT_EQ(UserDataManager::I().user_id, id);
    EXPECT_EQ(server.Count(loginBundle), 1);

    // The id is all that guards a guest's account.
    EXPECT_THAT(id, testing::MatchesRegex("Guest_[0-9]{14}_[0-9a-f]{32}"));
    // The session id is looked for as well, because it too stands for the player.
    for (auto& line : mLog.Lines()) {
        EXPECT_THAT(line.text, Not(HasSubstr(id)));
        EXPECT_THAT(line.text, Not(HasSubstr(UserDataManager::I().userInfo->session_id)));
    }
}

TEST_F(StartTest, WhoSignedInWithThePhoneComesInWithoutATap) {
    PlayOnce();
    Start();
    // The accounts are put in place after Start(), which sets up the engine that holds them. Their
    // user is already signed in, as on a phone where the player did so earlier.
    auto accounts = std::make_unique<TestAccounts>();
    accounts->user = "mina";
    mEngine->services->signIn = std::move(accounts);
    // The guest from PlayOnce() was the last to sign in. With Google stored instead, the game logs
    // in by itself and doesn't wait at the sign-in.
    mEngine->settings->SetInt("scLastLoginAuthType", int(AuthType::Google));
    EXPECT_TRUE(Until("Player"));
    EXPECT_EQ(UserDataManager::I().user_id, "mina_Google");
}

TEST_F(StartTest, WhateverTheServerAnswersThePlayerGetsIn) {
    // Each call fails in every way before it works.
    const char* calls[] = {GetMasterServerURLReq::path,
                           GetServerConfigReq::path,
                           CheckServerMaintenanceReq::path,
                           SelectVersionReq::path,
                           ServerListReq::path,
                           CheckHaveIDReq::path,
                           CreateIDReq::path,
                           LoginReq::path};
    for (auto* call : calls) {
        // Each call gets its own copy of the counter, so its first four replies are spoiled
        // whatever the others do. From the fifth on the reply is left alone, which is why at least
        // five requests are expected below.
        server.Spoil(call, [attempt = 0](HttpServer::Reply& reply) mutable {
            switch (++attempt) {
                case 1:
                    // Half a reply is JSON that breaks off.
                    reply.body.resize(reply.body.size() / 2);
                    break;
                case 2:
                    reply.body.clear();
                    break;
                case 3:
                    // This one parses, but its fields have the wrong types: text for a number, a
                    // number for an object, an object for a list and a list for text. One body
                    // serves for several calls, since each looks at its own fields.
                    reply.body = R"({"result":"?","user":7,"serverInfos":{},"masterServerURL":[]})";
                    break;
                case 4:
                    reply = {.status = 503, .body = "busy"};
                    break;
                default:
                    break;
            }
        });
    }
    Start();
    AcceptTerms();
    EXPECT_TRUE(TakeEveryWayOn());
    for (auto* call : calls) EXPECT_GE(server.Count(call), 5) << call;
}

TEST_F(StartTest, AServerThatDiesAtAnyMomentIsWaitedFor) {
    PlayOnce();
    // The moments lie closest together between 3.0 and 3.4 s, so that the server stops at
    // different steps of the start.
    for (double moment : {0.1, 2.5, 3.0, 3.1, 3.2, 3.3, 3.4}) {
        Start();
        // The ways on are taken while the time runs, otherwise the start would wait at the sign-in
        // and the later moments would all hit the same place.
        for (double end = Clock::I().RealNow() + moment; Clock::I().RealNow() < end; Frame()) TakeWayOn();
        server.Stop();
        // The game has to sit through ten seconds without a server and neither quit nor end up
        // somewhere that offers no way on once it is back.
        Wait(10);
        EXPECT_FALSE(mEngine->HasQuit());
        server.Start();
        EXPECT_TRUE(TakeEveryWayOn()) << "stopped after " << moment << " s";
    }
}

TEST_F(StartTest, ADamagedDownloadIsNotTrusted) {
    // Flips one bit in the middle. The size stays right, so the content itself has to be checked
    // to notice it.
    server.Spoil(loginBundle, [](HttpServer::Reply& reply) { reply.body[reply.body.size() / 2] ^= 1; });
    Start();
    AcceptTerms();
    SignInAsGuest();
    ASSERT_TRUE(Tap("mBtn1"));  // the download
    ASSERT_TRUE(Until("mBtn1", 60));
    // The damaged bundle must not reach its final place, where a later start would take it for a
    // finished download.
    EXPECT_FALSE(std::filesystem::exists(mRoot / "data/AssetBundles/00_buildscenes_res_bundle_login"));
    EXPECT_THAT(Said(), HasSubstr("네트워크"));

    // An empty function ends the spoiling, and the next try gets the real bundle.
    server.Spoil(loginBundle, {});
    EXPECT_TRUE(TakeEveryWayOn());
}

TEST_F(StartTest, AFullDiskIsNoDeadEnd) {
    Start();
    AcceptTerms();
    // Nothing can be written where the settings and the downloads arrive.
    auto settings = mRoot / fmt::format("data/settings.json.new-{}", getpid()),
         parts = mRoot / "data/AssetBundles.parts";
    // A folder now has the name under which the new settings are written first, so that file can't
    // be created. The name contains the process id, which is the test's own because the game runs
    // inside it. The entry "full" keeps the folder from being empty, so it can't simply be
    // replaced.
    std::filesystem::create_directories(settings / "full");
    // A plain file where the folder of the unfinished downloads belongs: nothing can be created
    // below it.
    TempFolder::Write(parts, "full");
    SignInAsGuest();
    Wait(1);
    EXPECT_THAT(Said(), HasSubstr("저장 공간이 부족하여 계정"));
    // The maintenance check comes after the sign-in, so a count of 0 shows that the game went no
    // further.
    EXPECT_EQ(server.Count(CheckServerMaintenanceReq::path), 0) << "nobody plays on an account that he would lose";
    ASSERT_TRUE(Tap("mBtn1"));

    // The settings can be written again while the downloads are still blocked, so the second
    // message is about the download.
    std::filesystem::remove_all(settings);
    SignInAsGuest();
    ASSERT_TRUE(Tap("mBtn1"));  // the download
    ASSERT_TRUE(Until("mBtn1"));
    EXPECT_THAT(Said(), HasSubstr("저장 공간이 부족하여 다운로드"));
    std::filesystem::remove(parts);
    EXPECT_TRUE(TakeEveryWayOn());
}

TEST_F(StartTest, AListThatLacksASceneLeavesAWayOn) {
    const std::string path = "AssetBundles_Shipping_A/Android/BundleInfo.json";
    auto bundles = FromJson<BundleList>(TempFolder::Read("build/content/BundleInfo.json"));
    // Takes the login scene out of an otherwise real list. The result is still valid JSON, so
    // parsing alone doesn't reveal it.
    std::erase_if(bundles, [](auto& bundle) { return bundle.ABName.ends_with("_login"); });
    server.Spoil(path, [list = ToJson(bundles)](HttpServer::Reply& reply) { reply.body = list; });
    Start();
    AcceptTerms();
    SignInAsGuest();
    ASSERT_TRUE(Until("mBtn1"));
    EXPECT_THAT(Said(), HasSubstr("네트워크")) << "it isn't the list of the server's version";

    // A server whose version says nothing of the list.
    server.With([](Realm& realm) { realm.operation.versions.resourceVer_AOS = "7"; });
    // The first tap closes the message, the second agrees to the download.
    for (const char* step : {"mBtn1", "mBtn1"}) ASSERT_TRUE(Tap(step));
    ASSERT_TRUE(Until("mBtn1", 60));
    // This time the list is accepted, and its gap shows when the scene is needed. The message
    // therefore speaks of the game's data, no longer of the network.
    EXPECT_THAT(Said(), HasSubstr("게임 데이터"));
    server.Spoil(path, {});
    EXPECT_TRUE(TakeEveryWayOn());
}

TEST_F(StartTest, AWrongAddressFromTheFirstServerIsNotKept) {
    server.Spoil(GetMasterServerURLReq::path, [attempt = 0](HttpServer::Reply& reply) mutable {
        // The first reply is well formed but names an address where no server answers. Later
        // replies are untouched, so the game gets to the terms if it asks the first server again.
        if (++attempt == 1) reply.body = ToJson(GetMasterServerURLRes{.masterServerURL = "http://127.0.0.1:1"});
    });
    Start();
    EXPECT_TRUE(Until("Terms"));
}

TEST_F(StartTest, WhoDeclinesTheGuestsWarningHearsOfNoFailure) {
    Start();
    AcceptTerms();
    for (const char* step : {"btnGuest", "mBtn2"}) ASSERT_TRUE(Tap(step));
    // Gives a late message time to appear before its absence is checked.
    Wait(1);
    EXPECT_EQ(Said(), "");
    EXPECT_TRUE(Sees("btnGuest"));
}

TEST_F(StartTest, TheBannedCanLeaveAndTheDeletedCanComeBack) {
    PlayOnce();
    std::string id = UserDataManager::I().user_id;
    server.Ban(id, "매크로", 48h);
    Start();
    SignInAsGuest();
    // Closing the message about the ban must lead back to the sign-in, where another account could
    // be chosen.
    ASSERT_TRUE(Tap("mBtn1"));
    ASSERT_TRUE(Until("btnGuest")) << "back at the sign-in";
    // Changed while the game waits at the sign-in, so the next login meets it. The deletion is due
    // in 72 hours, so the account still exists and can be kept.
    server.With([&](Realm& realm) {
        Account& account = *realm.FindAccount(id);
        account.ban = nullptr;
        account.deletion = std::make_shared<DeleteAccountInfo>(realm.Today(), realm.Today() + 72h);
    });
    SignInAsGuest();
    ASSERT_TRUE(Tap("btn_connect"));
    // The popup offers the logout as well as the way back; the test takes the way back.
    ASSERT_TRUE(Until("btn_logout"));
    ASSERT_TRUE(Tap("btn_cancel_delete"));
    EXPECT_TRUE(Until("Player"));
}

TEST_F(StartTest, WhoIsSignedInAnewIsBackInTheGame) {
    PlayOnce();
    Network::ForceDisconnectPopup("돌아오세요", true);
    ASSERT_TRUE(Tap("mBtn1"));
    EXPECT_TRUE(Until("Player")) << "and nothing covers it";
}

TEST_F(StartTest, OnlyTestServersTakeTypedAccounts) {
    TakeTypedAccounts(true);
    Start();
    AcceptTerms();
    EXPECT_TRUE(Until("btnDev"));
    TakeTypedAccounts(false);
    Start();
    // Waits for the sign-in first. Before it is shown, btnDev would be missing in any case.
    ASSERT_TRUE(Until("btnGuest"));
    EXPECT_FALSE(Sees("btnDev"));
}

TEST_F(StartTest, MaintenanceIsToldOfAndEnds) {
    PlayOnce();
    server.With([](Realm& realm) {
        auto info = std::make_shared<ServerMaintenanceInfo>();
        info->message = "점검";
        info->linkURL = "https://example.com/news";
        realm.operation.maintenance = info;
    });
    Start();
    SignInAsGuest();
    ASSERT_TRUE(Tap("mBtn1"));  // more about it
    Wait(1);
    // Reading more about it must leave the message open, or there would be no button to try again
    // with.
    EXPECT_TRUE(Sees("mBtn2"));
    server.With([](Realm& realm) { realm.operation.maintenance = nullptr; });
    ASSERT_TRUE(Tap("mBtn2"));
    EXPECT_TRUE(Until("Player"));
}

TEST_F(StartTest, WhoComesBackAfterAMonthIsAskedForTheDate) {
    PlayOnce();
    // The clock is set ahead in seconds: 30 days are 2,592,000. The date expected in the message
    // follows this clock, not the device's.
    auto month = [](Realm& realm) { realm.operation.clockAhead += 30 * 24 * 3600; };
    server.With([&](Realm& realm) {
        realm.operation.asksForDate = true;
        month(realm);
    });
    Start();
    SignInAsGuest();
    ASSERT_TRUE(Until("mBtn1"));
    EXPECT_THAT(Said(), HasSubstr("2025-04-03"));
    ASSERT_TRUE(Tap("mBtn1"));
    ASSERT_TRUE(Until("ReturnUserPopup"));

    // A second month passes while the game is open. The session has ended, and after signing in
    // again the player counts as returning once more, so the goal is the popup and not the player.
    server.With(month);
    ASSERT_TRUE(Until("mBtn1")) << "a game that was left open says that the session is over";
    EXPECT_TRUE(TakeEveryWayOn("ReturnUserPopup"));
}

}  // namespace
