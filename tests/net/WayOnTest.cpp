// What the player is shown when a call fails, and the way on that each failure leaves.
#include "game/net/Reconnect.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/SceneController.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/GlobalMsgPopup.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/AccountCalls.h"
#include "game/net/HeroCalls.h"
#include "game/net/Login.h"
#include "game/net/MasterCalls.h"
#include "game/net/ResultCheck.h"
#include "game/net/ServerCall.h"
#include "game/net/StageCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/tables/TextTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/NetFixture.h"

using testing::HasSubstr;

namespace {

// A failed call shows itself in three places that the tests look at: the popup's text, the active
// scene and the blur. Press answers the popup as the player would, and WaitFor follows the change
// of scene that comes of it.
class WayOnTest : public NetFixture {
protected:
    WayOnTest() {
        // Message reads one Text below the popup. In this tree mMsg stands ahead of the texts of
        // the two buttons, and it should stay there.
        builtin["First.scene"] = R"(<Scene>
            <AppManager>
                <GlobalMsgPopup id="mGlobalMsgPopup" active="false">
                    <Button id="btn_bg_close"/>
                    <Text id="mMsg"/>
                    <Object id="mBtnRootObj">
                        <Button id="mBtn1"><Text/></Button>
                        <Button id="mBtn2"><Text/></Button>
                    </Object>
                    <Object id="mPendingObj"/>
                </GlobalMsgPopup>
            </AppManager>
        </Scene>)";
        // A new login leads into the downloaded scenes.
        std::filesystem::create_directories(mRoot / "data/AssetBundles");
        // The scenes in the bundles are empty, since WaitFor knows them by their names alone.
        for (auto& [scene, bundle] : SceneDefine::BUNDLE_NAME()) {
            ArchiveWriter archive;
            archive.Add(scene + ".scene", "<Scene/>");
            TempFolder::Write(mRoot / "data/AssetBundles" / bundle, archive.Finish());
        }
        Start(server.Address());
        UserDataManager::I().user_id = "mina";
        LoadingUIChecker::ActiveLoadingBlurUIEvent.Add(scope, [this](bool shown) { isBlurred = shown; });
        // These codes have a text of their own. A test that needs the text of another one has to
        // put its row in first, as the one with -100 and -107 does.
        TableMgr::Put<tc_error>({{-4, "지금은 할 수 없는 요청입니다."},
                                 {-9, "이용이 제한된 계정입니다."},
                                 {-1101, "클리어할 수 없는 스테이지입니다."}});
    }

    // The message that the player reads; empty when there is none.
    std::string Message() {
        // No popup and a popup without text both give the empty string. Press tells them apart,
        // because it insists on a popup.
        auto* popup = mEngine->world.Find<GlobalMsgPopup>();
        return popup ? popup->Host().GetBelow<Text>(true)->text : "";
    }
    void Press(int button = 0) {
        auto* popup = mEngine->world.Find<GlobalMsgPopup>();
        // ASSERT leaves Press and not the test that called it, so the test goes on to its next
        // check after this failure.
        ASSERT_TRUE(popup) << "there is no message";
        popup->OnClickBtn(button);
        Settle();
    }

    // The account is made by asking the server directly, past the client. The login then is the
    // client's first, so a LoginReq count of 2 in a test means exactly one relogin.
    void SignIn() {
        server.Ask<CreateIDRes>(CreateIDReq{"mina"});
        Network::SendLogin("mina", {}, {});
        Settle();
        ASSERT_TRUE(UserDataManager::I().userInfo);
    }
    // Any call of a player who is signed in.
    void Play() {
        Network::Call<RegistDeleteAccountReq, RegistDeleteAccountRes>().Send();
        Settle();
    }
    // Gives up after 30 steps. The scene is compared before each step, so nothing is stepped when
    // it's already there. Settle comes last, to let the calls that the new scene starts run out.
    void WaitFor(const std::string& scene) {
        for (int i = 0; i < 30 && ActiveScene() != scene; ++i) Steps(1);
        EXPECT_EQ(ActiveScene(), scene);
        Settle();
    }

    GameServer server;
    Scope scope;
    bool isBlurred = false;
};

TEST_F(WayOnTest, EveryErrorSaysWhatItIs) {
    // Success isn't the same as 0, since 10 passes too. The codes 12, -7, -10 and -2502 fail
    // without a word. -4 and -1101 find their rows in tc_error, -12345 has none and is shown by
    // its number, and 1 asks about the store without needing a row.
    const struct {
        int result;
        bool isSuccess;
        std::string message;
    } cases[] = {
        {0, true, ""},
        {10, true, ""},
        {12, false, ""},
        {-7, false, ""},
        {-10, false, ""},
        {-2502, false, ""},
        {-4, false, "지금은 할 수 없는 요청입니다."},
        {-1101, false, "클리어할 수 없는 스테이지입니다."},
        {-12345, false, "알 수 없는 에러입니다.<br>(error code : -12345)"},
        {1, false, "클라이언트 버전이 맞지 않습니다.<br> 스토어로 이동하시겠습니까?"},
    };
    for (auto& [result, isSuccess, message] : cases) {
        // The message of the case before would otherwise still stand when a silent code is
        // checked.
        AppManager::I().CloseGlobalMsg();
        EXPECT_EQ(Network::IsSuccess(eResult(result), false), isSuccess) << result;
        EXPECT_EQ(Message(), message) << result;
    }
}

TEST_F(WayOnTest, ARefusedVictoryNeedsNoMessageIfThePlayerHasJustLeftThatStage) {
    SignIn();
    server.Spoil(BasicStageRewardReq::path, [](auto& reply) { reply.body = R"({"result":-1101})"; });
    // The victory is for stage 1 both times. With 2 as the current stage the player has moved on
    // and the refusal stays silent; with 1 he is still there and has to be told.
    for (auto& [stage, message] : {std::pair{2, ""}, {1, "클리어할 수 없는 스테이지입니다."}}) {
        auto victory = Network::SendRewardBasicStage(1, true);
        // The reply to the player's choice comes before the one to his victory.
        UserDataManager::I().userInfo->userStageInfo.cur_stage_id = stage;
        Settle();
        // Silence concerns the popup alone: whoever holds the call still sees the refusal.
        EXPECT_EQ(victory.Result(), eResult::cant_clear_stage);
        EXPECT_EQ(Message(), message);
    }

    // The reply to his choice takes longer than the one to his victory.
    AppManager::I().ClearGlobalMsgs();
    // With this answer the choice of stage 2 isn't over when the refusal of the victory comes in,
    // as the check of IsOver below confirms. The loop left cur_stage_id at 1, with which the
    // refusal was told, so the silence has to come from the waiting choice.
    server.Spoil(BasicStageEnterReq::path, [](auto& reply) { reply.body = R"({"result":12})"; });
    auto chosen = Network::SendEnterBasicStage(2, true);
    Network::SendEnterBasicStage(2, true);  // a double tap
    auto victory = Network::SendRewardBasicStage(1, true);
    Settle();
    EXPECT_TRUE(victory.IsOver() && !chosen.IsOver());
    EXPECT_EQ(Message(), "");
}

TEST_F(WayOnTest, ACallThatEndsWithItsSessionLetsGoOfItsCallbacks) {
    SignIn();
    server.ExpireSessions();
    // `held` counts the living callbacks. Both lambdas copy it, so it would stand at 3 if they
    // were kept, and 1 means that both are gone.
    auto held = std::make_shared<int>();
    {
        auto call = Network::Call<RegistDeleteAccountReq, RegistDeleteAccountRes>().Send();
        // The callbacks hold the very call that holds them. Such a ring doesn't come apart when
        // the block ends; the call has to drop its callbacks once it's over, here by the end of
        // its session.
        call.Then([call, held] {}).Else([call, held] {});
    }
    Settle();
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(WayOnTest, TheEndOfADialogueIsToldAgainWhenTheServerDidNotHearIt) {
    SignIn();
    server.Stop();
    // Settle runs while the server is down, so this first attempt can't arrive. If the call is a
    // success in the end, it was sent again after the start, within the 200 steps.
    auto call = Network::SendEndScenario(0);
    Settle();
    server.Start();
    Steps(200);
    Settle();
    EXPECT_TRUE(call);
}

TEST_F(WayOnTest, ALostConnectionIsToldAfterHalfAMinuteAndUntilTheServerIsBack) {
    // One second is taken as 56 steps, with a Settle after each second so that replies and new
    // attempts get their turn.
    auto wait = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) Steps(56), Settle();
    };
    SignIn();
    server.Stop();
    Network::Call<ReviewReq, ReviewRes>({}, {.background = true}).Send();
    // After 25 seconds there is nothing to see, and after 25 + 10 = 35 there is the message: the
    // half minute lies between the two checks.
    wait(25);
    EXPECT_EQ(Message(), "");
    wait(10);
    EXPECT_EQ(Message(), "서버와의 연결이 끊어졌습니다.<br>재접속 부탁드립니다");
    server.Start();
    // The session is gone as well when the server returns, so the client has to log in anew. It
    // does so without a press of a button and without leaving the scene: the second LoginReq is
    // the proof.
    server.ExpireSessions();
    wait(5);
    EXPECT_EQ(Message(), "");
    EXPECT_EQ(ActiveScene(), "First");
    EXPECT_EQ(server.Count(LoginReq::path), 2);
}

TEST_F(WayOnTest, WhoIsRefusedWhileCatchingUpIsSentToSignInAgain) {
    SignIn();
    // This path alone is spoiled and logins still work. So it's the repeated call that fails again
    // and again, and it leads out to a new sign-in.
    server.Spoil(RegistDeleteAccountReq::path, [](auto& reply) { reply.hangUp = true; });
    Play();
    WaitFor("Wait");
    EXPECT_EQ(Message(), "로그인이 실패 하였습니다. 재접속 부탁드립니다.");
}

TEST_F(WayOnTest, AStepTowardsTheGameIsOfferedAgain) {
    std::vector<std::string> reached;
    // `step` is copied into the callback and `reached` is shared, so the callbacks can outlive the
    // call of `note` and still write into one list.
    auto note = [&](std::string step) { return [&reached, step] { reached.push_back(step); }; };
    const std::pair<std::string, std::function<void()>> steps[] = {
        {SelectVersionReq::path, [&] { Network::SendGetVersion([&](auto...) { reached.push_back("version"); }); }},
        {CreateIDReq::path, [&] { Network::SendCreateID(note("create"), {}); }},
        {CancelDeleteAccountReq::path, [&] { Network::SendCancelDeleteAccount(note("cancel")); }},
    };
    // Each step goes through both endings. The server first drops the connection, and a press
    // sends the same step again, which adds one entry to `reached`. Then it refuses with -4, and
    // the press leads to the patch scene without adding another: the count is still before + 1.
    for (auto& [path, send] : steps) {
        SCOPED_TRACE(path);
        size_t before = reached.size();
        server.Spoil(path, [](auto& reply) { reply.hangUp = true; });
        send();
        Settle();
        EXPECT_EQ(Message(), "서버가 혼잡합니다. 잠시 후 다시 시도해주세요.");
        server.Spoil(path, {});
        Press();
        EXPECT_EQ(Message(), "");
        EXPECT_EQ(reached.size(), before + 1) << "also when the lost answer was a good one";

        // What is refused would be refused again: the game starts over.
        server.Spoil(path, [](auto& reply) { reply.body = R"({"result":-4})"; });
        send();
        Settle();
        EXPECT_EQ(Message(), "지금은 할 수 없는 요청입니다.");
        server.Spoil(path, {});
        Press();
        WaitFor("Patch");
        EXPECT_EQ(Message(), "");
        EXPECT_EQ(reached.size(), before + 1);
    }
}

TEST_F(WayOnTest, AnExpiredSessionLeadsThroughANewLogin) {
    SignIn();
    auto before = UserDataManager::I().userInfo;
    server.ExpireSessions();
    Play();
    // Two calls meet the expired session, but there is one message, and no login is sent before
    // the player presses: the count is still the 1 of SignIn.
    Play();
    WaitFor("Wait");
    EXPECT_EQ(Message(), "장시간 부재중으로 인해 재연결을 시도합니다.");
    EXPECT_EQ(server.Count(LoginReq::path), 1);

    // The server doesn't answer; the player tries until it does.
    server.Stop();
    Press();
    EXPECT_EQ(Message(), "로그인이 실패 하였습니다. 재접속 부탁드립니다.");
    Press();
    EXPECT_EQ(Message(), "로그인이 실패 하였습니다. 재접속 부탁드립니다.");
    // The old data stays in place through both failed attempts and is replaced by the login that
    // succeeds.
    EXPECT_EQ(UserDataManager::I().userInfo, before);
    server.Start();
    Press();
    EXPECT_EQ(Message(), "");
    EXPECT_NE(UserDataManager::I().userInfo, before);
    EXPECT_EQ(ActiveScene(), "UIScene") << "which comes on top of the game";
}

TEST_F(WayOnTest, ASessionThatTheServerDoesNotKnowLeadsThroughANewLoginToo) {
    const std::vector<tc_error> refusals{{-100, "다시 접속해 주세요."}, {-107, "다른 기기에서 접속 중입니다."}};
    TableMgr::Put(refusals);
    SignIn();
    for (auto& [result, message] : refusals) {
        // Fetched anew in each round, because the login of the round before has replaced it.
        auto before = UserDataManager::I().userInfo;
        server.RefuseAll(eResult(result));
        Play();
        WaitFor("Wait");
        EXPECT_EQ(Message(), message);
        // While the server refuses everything it would refuse the login too, so this has to be
        // lifted before the press.
        server.RefuseAll(eResult::success);
        Press();
        EXPECT_NE(UserDataManager::I().userInfo, before);
        EXPECT_EQ(ActiveScene(), "UIScene");
    }
}

TEST_F(WayOnTest, AReloginThatCannotSucceedLeadsBackToTheStart) {
    SignIn();
    server.With([](Realm& realm) { realm.operation.versions.resourceVer_AOS = "7"; });
    // With false the relogin starts without asking: its outcome is on the screen before any button
    // has been pressed. With true, as in a test below, the text comes first and the login waits
    // for the press.
    Network::ForceDisconnectPopup("", false);
    WaitFor("Wait");
    EXPECT_EQ(Message(), "추가리소스 다운로드가 있습니다<br> 초기화면으로 이동합니다");
    EXPECT_FALSE(isBlurred);
    Press();
    WaitFor("Patch");
    EXPECT_EQ(mEngine->world.clock.timeScale, 1);

    server.With([](Realm& realm) { realm.operation.versions = {}; });
    // The first half ended in the patch scene, so the player logs in again. The ban comes after
    // that, so that it's the relogin which meets it.
    Network::SendLogin("mina", {}, {});
    Settle();
    server.Ban("mina", "욕설", std::chrono::hours(1));
    Network::ForceDisconnectPopup("", false);
    WaitFor("Wait");
    EXPECT_EQ(Message(), "로그인이 실패 하였습니다. 재접속 부탁드립니다.");
    EXPECT_FALSE(isBlurred);
    Press();
    WaitFor("Patch");
}

TEST_F(WayOnTest, TheSessionAndItsClockEndOnTheWayToThePatchScene) {
    SignIn();
    GlobalFunces::I().GoPatchScene();
    WaitFor("Patch");
    Scope watch;
    // Added when the patch scene has been reached, so ticks on the way there don't count. From
    // here on a single one fails the test.
    TimeManager::RefreshTimeEvent.Add(watch, [](DateTime) { ADD_FAILURE() << "the clock goes on"; });
    server.ExpireSessions();
    // A call with an expired session would elsewhere lead to the waiting scene and its message.
    // Here the player has already left the game, so neither may appear.
    Play();
    Steps(200);
    EXPECT_EQ(ActiveScene(), "Patch");
    EXPECT_EQ(Message(), "");
}

TEST_F(WayOnTest, AReloginBeginsAlsoInTheWaitingScene) {
    SignIn();
    // The scene that a relogin normally goes to is already the active one, so no change of scene
    // can set things going.
    mEngine->world.LoadScene("Wait", LoadMode::Single);
    WaitFor("Wait");
    Network::ForceDisconnectPopup("돌아오세요", true);
    Settle();
    EXPECT_EQ(Message(), "돌아오세요");
    Press();
    EXPECT_EQ(server.Count(LoginReq::path), 2);
    EXPECT_TRUE(isBlurred) << "until the game is built";
}

TEST_F(WayOnTest, AfterALogOutTheNextPlayerSignsIn) {
    SignIn();
    // The answers to these come when the player is on the way out.
    server.ExpireSessions();
    Network::Call<RegistDeleteAccountReq, RegistDeleteAccountRes>().Send();
    // The login would succeed on the server, but its answer belongs to the player who is leaving,
    // so the callback must not run.
    Network::SendLogin("mina", [] { ADD_FAILURE() << "the player has left"; }, {});
    AppLinks::Disconnect();
    Settle();
    Play();
    WaitFor("First");
    EXPECT_EQ(Message(), "") << "nobody who leaves is thrown out";

    UserDataManager::I().user_id = "otto";
    server.Ask<CreateIDRes>(CreateIDReq{"otto"});
    bool isIn = false;
    Network::SendLogin("otto", [&] { isIn = true; }, {});
    Settle();
    EXPECT_TRUE(isIn);
    // Expired sessions were ignored on the way out. Reaching the waiting scene shows that this
    // ended with the new login and that otto's session is watched again.
    server.ExpireSessions();
    Play();
    WaitFor("Wait");
}

}  // namespace
