// The player's way to the game server and back to it, with a real server at the other end.
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/AccountCalls.h"
#include "game/net/Login.h"
#include "game/net/MasterCalls.h"
#include "game/net/Reconnect.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/NetFixture.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

// The callbacks of a test leave short words in `notes`, in the order in which they run. One
// ElementsAre at the end so checks which of them ran, how often and in what order; a callback that
// ran twice, or beside its opposite, would show as an extra entry.
class SignInTest : public NetFixture {
protected:
    SignInTest() {
        Start(server.Address());
        server.SetDateOf(mEngine->world.clock);
    }

    // `what` is captured by value because the callback runs later, as a rule inside Settle, when
    // the argument is long gone.
    Callback<> Note(std::string what) {
        return [this, what] { notes.push_back(what); };
    }
    // A null reply means that nothing usable came back, and is told apart from a refusal that the
    // server put into words: a result of -9 is noted as "refused -9".
    Callback<const LoginReply*> NoteRefusal() {
        return [this](const LoginReply* res) {
            notes.push_back(res ? fmt::format("refused {}", int(res->result)) : "no reply");
        };
    }

    // What the login scene does.
    void CheckAccount(const std::string& id) {
        auto note = [this](CheckHaveIDRes& res) { notes.push_back(fmt::format("account {}", int(res.result))); };
        Network::SendCheckHaveID(id, note, Note("no account"));
        Settle();
    }
    // The id comes from UserDataManager and not from the test, so a CheckAccount has to come
    // first.
    void LogIn() {
        Network::SendLogin(UserDataManager::I().user_id, Note("in"), NoteRefusal());
        Settle();
    }
    // The id is given to the check alone: SendCreateID takes none, and LogIn reads the remembered
    // one. The three steps can't change places.
    void CreateAndLogIn(const std::string& id) {
        CheckAccount(id);
        Network::SendCreateID(Note("created"), Note("not created"));
        Settle();
        LogIn();
    }

    // Members are built before the constructor's body runs, so the server has its address when
    // Start asks for it.
    GameServer server;
    std::vector<std::string> notes;
};

TEST_F(SignInTest, TheMasterServerShowsTheWay) {
    // A build that knows an old address is sent to the new one, and starts there from then on.
    GameServer old;
    // Here the client knows the old server alone. `server` can be reached from now on just by what
    // the old one answers.
    NetworkMgr::firstConnectMasterServerURL = old.Address();
    old.Spoil(GetMasterServerURLReq::path,
              [&](auto& reply) { reply.body = R"({"masterServerURL":")" + server.Address() + "\"}"; });
    Network::GetMasterServerURL(AppVersion::RunOS(), Note("master"), Note("no master"));
    Settle();
    EXPECT_EQ(NetworkMgr::firstConnectMasterServerURL, server.Address());

    // The flag is set on the new server, so finding it in ServerConfigInfo, with one request
    // counted there, proves that the client moved without a restart.
    server.With([](Realm& realm) { realm.operation.config.isQA = true; });
    Network::GetServerConfig(AppVersion::RunOS(), Note("config"), Note("no config"));
    Settle();
    ASSERT_TRUE(AppManager::I().ServerConfigInfo);
    EXPECT_TRUE(AppManager::I().ServerConfigInfo->isQA);
    EXPECT_EQ(server.Count(GetServerConfigReq::path), 1);

    Network::SendCheckServerMaintenance(
        "mina", [&](auto& res) { notes.push_back(fmt::format("maintenance {}", int(res.result))); }, {});
    Settle();
    // Having a ServerMaintenanceInfo at all is what turns the answer from 0 to 3; its fields stay
    // at their defaults.
    server.With([](Realm& realm) { realm.operation.maintenance = std::make_shared<ServerMaintenanceInfo>(); });
    Network::SendCheckServerMaintenance(
        "mina", [&](auto& res) { notes.push_back(fmt::format("maintenance {}", int(res.result))); }, {});
    Settle();
    Network::SendServerList("mina", [&](auto& res) { notes.push_back(res.serverInfos.at(0)->serverURL); }, {});
    Settle();
    EXPECT_THAT(notes, ElementsAre("master", "config", "maintenance 0", "maintenance 3", server.Address()));

    // An answer without an address leads nowhere.
    server.Spoil(GetMasterServerURLReq::path, [](auto& reply) { reply.body = R"({"result":0})"; });
    // The result is 0, yet the failure callback has to run, and the address learned before has to
    // stay.
    Network::GetMasterServerURL(AppVersion::RunOS(), Note("master"), Note("no master"));
    Settle();
    EXPECT_EQ(notes.back(), "no master");
    EXPECT_EQ(NetworkMgr::firstConnectMasterServerURL, server.Address());
}

TEST_F(SignInTest, AnHttpsServerCannotLeadToAnUnencryptedOne) {
    auto& network = NetworkMgr::Instance();
    // The test's server names its own http address. Each reply is read as if it had come by https.
    auto replyByHttps = [&] {
        // This runs after the call and before Settle lets its reply in, so the reply meets an
        // https master. The URL is set back afterwards, or the next request would go to that
        // address instead of the test's server.
        network.SetMasterURL("https://master.example");
        Settle();
        network.SetMasterURL("");
    };
    Network::GetMasterServerURL(AppVersion::RunOS(), Note("master"), Note("no master"));
    replyByHttps();
    Network::SendServerList("mina", [&](auto& res) { notes.push_back(std::to_string(res.serverInfos.size())); }, {});
    replyByHttps();
    Network::SendCheckHaveID(
        "mina", [&](auto&) { notes.push_back("server"); }, Note("no server"));
    replyByHttps();
    // The calls turn the http address down in different ways: the first and the third run their
    // failure callbacks, while the list still counts as a success and comes without the entry.
    EXPECT_THAT(notes, ElementsAre("no master", "0", "no server"));

    EXPECT_TRUE(network.MayUse("ws://chat.example"));
    network.SetServerURL("HTTPS://game.example");
    for (auto* chat : {"https://chat.example", "wss://chat.example"}) EXPECT_TRUE(network.MayUse(chat)) << chat;
    // An address without a scheme counts as unencrypted and is refused as well.
    for (auto* chat : {"http://chat.example", "ws://chat.example", "chat.example"})
        EXPECT_FALSE(network.MayUse(chat)) << chat;
}

TEST_F(SignInTest, ANewerClientOnOfferIsNoError) {
    // The question mark shows whether `take` has ever handed over a resource version.
    std::string version = "?";
    auto take = [&](eResult result, const std::string& resources) {
        notes.push_back(fmt::format("version {}", int(result)));
        version = resources;
    };
    Network::SendGetVersion(take);
    Settle();
    server.With([](Realm& realm) { realm.operation.versions.recommendVersion = {"9.0"}; });
    Network::SendGetVersion(take);
    Settle();
    // With 9.0 as the one allowed version the client is shut out, and `take` isn't called. That is
    // why three requests leave two notes.
    server.With([](Realm& realm) { realm.operation.versions.allowVersion = {"9.0"}; });
    Network::SendGetVersion(take);
    Settle();
    EXPECT_THAT(notes, ElementsAre("version 0", "version 5"));
    // The last call of `take` was the one with result 5, so the resource version comes with that
    // result too.
    EXPECT_EQ(version, "0");
}

TEST_F(SignInTest, ANewAccountComesIntoTheGame) {
    CreateAndLogIn("mina");
    // An id that the server doesn't know is answered with 10, and one that it knows with 0, as the
    // second round below shows.
    EXPECT_THAT(notes, ElementsAre("account 10", "created", "in"));
    auto& data = UserDataManager::I();
    ASSERT_TRUE(data.userInfo);
    EXPECT_FALSE(data.userInfo->session_id.empty());
    EXPECT_TRUE(data.userInfo->IsCreate);
    EXPECT_FALSE(data.userInfo->today_login);
    server.With([&](Realm& realm) {
        // No zone is a whole day away from the server's time, so 24 * 3600 = 86400 seconds allow
        // for any offset and still catch a date that is plainly wrong.
        EXPECT_NEAR(double(data.userInfo->now_login_date), double(realm.Now()), 24 * 3600) << "in the device's zone";
        EXPECT_EQ(TimeManager::I().GetUnixServerTime(), realm.Now());
    });
    EXPECT_THAT(NetworkMgr::Instance().ChatServerURL, testing::StartsWith(server.Address() + "/chat?ticket="));
    EXPECT_EQ(mEngine->settings->GetString("user_id"), "mina");

    notes.clear();
    CheckAccount("mina");
    LogIn();
    EXPECT_THAT(notes, ElementsAre("account 0", "in"));
    EXPECT_FALSE(data.userInfo->IsCreate);
    EXPECT_FALSE(data.userInfo->today_login);
    for (auto& line : mLog.Lines()) {
        EXPECT_THAT(line.text, Not(testing::HasSubstr("mina")));
        EXPECT_THAT(line.text, Not(testing::HasSubstr(data.userInfo->session_id)));
    }
}

TEST_F(SignInTest, ARefusedLoginChangesNothing) {
    CreateAndLogIn("mina");
    auto before = UserDataManager::I().userInfo;
    notes.clear();
    std::string whole;
    // This one leaves the reply as it is and just copies it, so that a good answer can be cut in
    // half below.
    server.Spoil(LoginReq::path, [&](auto& reply) { whole = reply.body; });
    LogIn();
    // The login above succeeded and brought a new userInfo, so the one to compare with has to be
    // fetched again.
    before = UserDataManager::I().userInfo;

    // Five of these bodies can't be used, though three say 0: nothing, half an answer, no user, a
    // level given as text, and an empty user. They run the refusal callback with a null reply. The
    // sixth is a proper refusal, so its result gets through.
    for (auto& body : {std::string(), whole.substr(0, whole.size() / 2), std::string(R"({"result":0})"),
                       std::string(R"({"result":0,"user":{"user_lv":"7"}})"), std::string(R"({"result":0,"user":{}})"),
                       std::string(R"({"result":-9})")}) {
        server.Spoil(LoginReq::path, [&](auto& reply) { reply.body = body; });
        LogIn();
        EXPECT_EQ(UserDataManager::I().userInfo, before);
    }
    // The "in" belongs to the login that recorded the whole answer; the six others follow in the
    // order of the bodies.
    EXPECT_THAT(notes, ElementsAre("in", "no reply", "no reply", "no reply", "no reply", "no reply", "refused -9"));
}

}  // namespace
