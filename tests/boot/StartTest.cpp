// The way into the game, played from the splash on.
#include "game/boot/LoginStep.h"
#include "game/net/Reconnect.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/records/AccountCalls.h"
#include "game/userdata/records/MasterCalls.h"
#include "tests/boot/TestAccounts.h"
#include "tests/support/PlayFixture.h"

using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

const std::string loginBundle = "AssetBundles_Shipping_A/Android/00_buildscenes_res_bundle_login.bundle";

class StartTest : public PlayFixture {
protected:
    void AcceptTerms() {
        for (const char* step : {"Terms", "Privacy", "btn_ok"}) ASSERT_TRUE(Tap(step)) << step;
    }
    void SignInAsGuest() {
        for (const char* step : {"btnGuest", "mBtn1"}) ASSERT_TRUE(Tap(step)) << step;
    }
    // Presses one of the ways on that the game offers, if it offers any.
    void TakeWayOn() {
        for (const char* way : {"mBtn1", "btn_connect", "btnGuest"}) {
            if (Sees(way) && Play(Hand::Tap(way))) return;
        }
    }
    // Does so until the player is in; false when nothing leads there.
    bool TakeEveryWayOn() {
        for (double end = Clock::I().RealNow() + 300; !Sees("Player"); Frame()) {
            if (Clock::I().RealNow() > end || mEngine->HasQuit()) return false;
            TakeWayOn();
        }
        return true;
    }
    // Makes a player who has been in the game before, with everything downloaded.
    void PlayOnce() {
        Start();
        AcceptTerms();
        ASSERT_TRUE(TakeEveryWayOn());
    }
};

TEST_F(StartTest, ASecondStartNeedsOnlyTheSignIn) {
    PlayOnce();
    std::string id = UserDataManager::I().user_id;
    EXPECT_EQ(server.Count(loginBundle), 1);

    Start();
    SignInAsGuest();
    EXPECT_TRUE(Until("Player")) << "nothing else may need a tap";
    EXPECT_EQ(UserDataManager::I().user_id, id);
    EXPECT_EQ(server.Count(loginBundle), 1);

    // The id is all that guards a guest's account.
    EXPECT_THAT(id, testing::MatchesRegex("Guest_[0-9]{14}_[0-9a-f]{32}"));
    for (auto& line : mLog.Lines()) {
        EXPECT_THAT(line.text, Not(HasSubstr(id)));
        EXPECT_THAT(line.text, Not(HasSubstr(UserDataManager::I().userInfo->session_id)));
    }
}

TEST_F(StartTest, WhoSignedInWithThePhoneComesInWithoutATap) {
    PlayOnce();
    Start();
    auto accounts = std::make_unique<TestAccounts>();
    accounts->user = "mina";
    mEngine->services->signIn = std::move(accounts);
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
        server.Spoil(call, [attempt = 0](HttpServer::Reply& reply) mutable {
            switch (++attempt) {
                case 1:
                    reply.body.resize(reply.body.size() / 2);
                    break;
                case 2:
                    reply.body.clear();
                    break;
                case 3:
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
    for (double moment : {0.1, 2.5, 3.0, 3.1, 3.2, 3.3, 3.4}) {
        Start();
        for (double end = Clock::I().RealNow() + moment; Clock::I().RealNow() < end; Frame()) TakeWayOn();
        server.Stop();
        Wait(10);
        EXPECT_FALSE(mEngine->HasQuit());
        server.Start();
        // A download that failed asks for a new start.
        if (!TakeEveryWayOn()) Start();
        EXPECT_TRUE(TakeEveryWayOn()) << "stopped after " << moment << " s";
    }
}

TEST_F(StartTest, ADamagedDownloadIsNotTrusted) {
    server.Spoil(loginBundle, [](HttpServer::Reply& reply) { reply.body[reply.body.size() / 2] ^= 1; });
    Start();
    AcceptTerms();
    SignInAsGuest();
    ASSERT_TRUE(Tap("mBtn1"));  // the download
    ASSERT_TRUE(Until("mBtn1", 60));
    EXPECT_FALSE(std::filesystem::exists(mRoot / "data/AssetBundles/00_buildscenes_res_bundle_login"));
    Tap("mBtn1");
    EXPECT_TRUE(mEngine->HasQuit());

    server.Spoil(loginBundle, {});
    Start();
    EXPECT_TRUE(TakeEveryWayOn());
}

TEST_F(StartTest, AFullDiskIsNoDeadEnd) {
    // Nothing can be written where the downloads arrive.
    std::filesystem::create_directories(mRoot / "data/AssetBundles.part/full");
    Start();
    AcceptTerms();
    SignInAsGuest();
    ASSERT_TRUE(Tap("mBtn1"));
    ASSERT_TRUE(Tap("mBtn1"));
    EXPECT_TRUE(mEngine->HasQuit());
    std::filesystem::remove_all(mRoot / "data/AssetBundles.part");
    Start();
    EXPECT_TRUE(TakeEveryWayOn());
}

TEST_F(StartTest, TheBannedCanLeaveAndTheDeletedCanComeBack) {
    PlayOnce();
    std::string id = UserDataManager::I().user_id;
    server.Ban(id, "매크로", 48h);
    Start();
    SignInAsGuest();
    ASSERT_TRUE(Tap("mBtn1"));
    ASSERT_TRUE(Until("btnGuest")) << "back at the sign-in";
    server.WithAccount(id, [](Account& account) {
        DateTime now(std::chrono::seconds(time(nullptr)));
        account.ban = nullptr;
        account.deletion = std::make_shared<DeleteAccountInfo>(now, now + 72h);
    });
    SignInAsGuest();
    ASSERT_TRUE(Tap("btn_connect"));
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
    Start();
    AcceptTerms();
    EXPECT_TRUE(Until("btnDev"));
    server.With([](Realm& realm) { realm.operation.config.isQA = false; });
    Start();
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
    EXPECT_TRUE(Sees("mBtn2"));
    server.With([](Realm& realm) { realm.operation.maintenance = nullptr; });
    ASSERT_TRUE(Tap("mBtn2"));
    EXPECT_TRUE(Until("Player"));
}

}  // namespace
