// An account's way through the server's calls, from the first question to its end.
#include <gmock/gmock.h>

#include "engine/device/Log.h"
#include "engine/net/Http.h"
#include "game/records/UserInfoClient.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "tests/support/GameServer.h"

using namespace std::chrono_literals;

namespace {

using Login = LoginRes<UserInfoClient>;

// Each test has a GameServer of its own and speaks for the one account "mina". The helpers send
// real requests, while With reaches into the realm to move the clock or to change what operators
// decide.
class AccountTest : public testing::Test {
protected:
    // The last "0" is the client's resource version: the login passes while the operators'
    // resourceVer_AOS is "0" and fails once it is "5".
    Login LogIn(const std::string& version = "1.0") {
        return server.Ask<Login>(LoginReq{{eAppBuildType::DEV_AOS, version, "0"}, "mina"});
    }
    eResult Create() { return server.Ask<CreateIDRes>(CreateIDReq{"mina"}).result; }
    eResult Check() { return server.Ask<CheckHaveIDRes>(CheckHaveIDReq{"mina"}).result; }
    // The request carries no account name; the session alone tells whose account is to end.
    eResult EndAccount(const std::string& session) {
        return server.Ask<RegistDeleteAccountRes>(RegistDeleteAccountReq{{session}}).result;
    }

    GameServer server;
};

TEST_F(AccountTest, ANewPlayerGetsAllThatTheGameNeeds) {
    EXPECT_EQ(Check(), eResult::create_id);
    EXPECT_EQ(LogIn().result, eResult::invalid_id);
    EXPECT_EQ(Create(), eResult::success);
    EXPECT_EQ(Create(), eResult::exist_id);
    EXPECT_EQ(Check(), eResult::success);

    auto login = LogIn();
    ASSERT_EQ(login.result, eResult::success);
    EXPECT_FALSE(login.today_login) << "the login that creates the account";
    server.With([&](Realm& realm) { EXPECT_EQ(login.unix_server_time, realm.Now()); });
    auto& user = *login.user;
    EXPECT_FALSE(user.session_id.empty());
    EXPECT_EQ(user.userStageInfo.cur_stage_id, 1);
    // The party refers to heroes by tid. A new account must also own each of them, or the client
    // would equip someone who isn't there.
    auto& party = *user.playerEquipInfo.Value();
    for (int tid : {party.zoffle, party.dorvik, party.pelmora, party.quillo}) {
        EXPECT_TRUE(Exists(user.playerInfos, [&](auto& hero) { return hero->tid == tid; })) << tid;
    }
    EXPECT_TRUE(Exists(user.ruzazInfos, [&](auto& butler) { return butler->tid == party.ruzaz; }));

    EXPECT_FALSE(LogIn().today_login) << "the second login of the day";
}

TEST_F(AccountTest, AnsweredOverHttpWhereverTheServerIs) {
    HttpClient client;
    HttpResult result;
    // The answer is delivered while the client is polled, so the loop has to go on until nothing
    // is pending before the result is read.
    client.Send({.url = server.Address() + "/" + GetMasterServerURLReq::path, .method = "POST", .body = "{}"},
                [&](HttpResult answer) { result = std::move(answer); });
    while (client.Pending()) client.Poll(10ms);
    EXPECT_EQ(FromJson<GetMasterServerURLRes>(result.body).masterServerURL, server.Address());
}

TEST_F(AccountTest, ASessionOutlivesTheServerButNotALongPause) {
    Create();
    auto session = LogIn().user->session_id;
    server.Stop();
    server.Start();
    server.With([](Realm& realm) {
        EXPECT_EQ(realm.FindSession(""), nullptr);
        // One minute short of the timeout, after a restart in between: the session must have been
        // stored and still be valid.
        realm.operation.clockAhead += Const::session_timeout - 60;
    });
    server.With([&](Realm& realm) {
        EXPECT_NE(realm.FindSession(session), nullptr);
        // Another such span makes nearly two timeouts since the login. The session can only live
        // because the lookup before has renewed it. The full timeout added after that ends it.
        realm.operation.clockAhead += Const::session_timeout - 60;
        EXPECT_NE(realm.FindSession(session), nullptr) << "each use prolongs it";
        realm.operation.clockAhead += Const::session_timeout;
    });
    EXPECT_EQ(EndAccount(session), eResult::expired_session_id);

    session = LogIn().user->session_id;
    // A fresh session ended by the server gets the same answer as one that timed out.
    server.ExpireSessions();
    EXPECT_EQ(EndAccount(session), eResult::expired_session_id);
}

TEST_F(AccountTest, ABannedPlayerReadsWhyAndUntilWhen) {
    Create();
    server.Ban("mina", "욕설", 1h);
    auto login = LogIn();
    EXPECT_EQ(login.result, eResult::banned_user);
    EXPECT_EQ(login.banned_user_msg, "욕설");
    // The end of the ban is compared with the server's time in the same reply, so the hour is
    // exact however long the test takes.
    EXPECT_EQ(login.banEndDate - DateTime(std::chrono::seconds(login.unix_server_time)), 1h);
    EXPECT_EQ(login.user, nullptr);
    // At exactly 3600 seconds the ban is over, not one second later.
    server.With([](Realm& realm) { realm.operation.clockAhead += 3600; });
    EXPECT_EQ(LogIn().result, eResult::success);
}

TEST_F(AccountTest, ADeletionCanBeTakenBackUntilItsDay) {
    Create();
    ASSERT_EQ(EndAccount(LogIn().user->session_id), eResult::success);
    // The login is refused while a deletion is pending, but it tells both dates, here seven days
    // apart.
    auto login = LogIn();
    EXPECT_EQ(login.result, eResult::regist_delete_account_user);
    EXPECT_EQ(login.banEndDate - login.deleteAccountStartDate, 7 * 24h);
    EXPECT_EQ(server.Ask<CancelDeleteAccountRes>(CancelDeleteAccountReq{"mina"}).result, eResult::success);

    ASSERT_EQ(EndAccount(LogIn().user->session_id), eResult::success);
    // After the second request nobody cancels. Once the seven days have passed, the name is free
    // and has to be created anew.
    server.With([](Realm& realm) { realm.operation.clockAhead += 7 * 24 * 3600; });
    EXPECT_EQ(Check(), eResult::create_id);
}

TEST_F(AccountTest, DaysGoOnWhateverTheMachinesClockDoes) {
    Create();
    // Puts the clock a number of days ahead of the real one, not ahead of the last call, and tells
    // whether BeginDay started a day. The date is set to 0 beforehand as a mark: if it is still 0
    // afterwards, nothing was refreshed.
    auto beginsADay = [&](int daysAhead) {
        bool begins = false;
        server.With([&](Realm& realm) {
            realm.operation.clockAhead = daysAhead * 24 * 3600;
            realm.SetClock();
            auto& account = *realm.FindAccount("mina");
            int64_t& refreshed = account.user->userQuestInfo.last_quest_update_date = 0;
            realm.BeginDay(account);
            begins = refreshed != 0;
        });
        return begins;
    };
    // Going back from 1 to 0 and on to 1 begins nothing, so a day can't be had twice. After a trip
    // to day 400 and back, day 1 begins nothing either, but day 2 does: the account needn't wait
    // for day 401.
    for (auto [day, begins] : {std::pair{1, true}, {0, false}, {1, false}, {400, true}, {1, false}, {2, true}}) {
        EXPECT_EQ(beginsADay(day), begins) << "day " << day;
    }
}

TEST_F(AccountTest, OperatorsDecideWhoGetsIn) {
    Create();
    auto ask = [&](const std::string& version) {
        return server.Ask<VersionRes>(SelectVersionReq{{eAppBuildType::DEV_AOS, version, "0"}}).result;
    };
    EXPECT_EQ(ask("1.0"), eResult::success);
    server.With([](Realm& realm) {
        // Three outcomes follow: 0.9 is not allowed, 1.0 is allowed but not recommended, and 1.1
        // is both.
        realm.operation.versions.allowVersion = {"1.0", "1.1"};
        realm.operation.versions.recommendVersion = {"1.1"};
    });
    EXPECT_EQ(ask("0.9"), eResult::missmatch_client_version);
    EXPECT_EQ(ask("1.0"), eResult::not_lastest_client_version);
    EXPECT_EQ(ask("1.1"), eResult::success);
    EXPECT_EQ(LogIn("0.9").result, eResult::missmatch_client_version);

    server.With([](Realm& realm) { realm.operation.versions.resourceVer_AOS = "5"; });
    EXPECT_EQ(LogIn().result, eResult::missmatch_resource_version);
    server.With([](Realm& realm) {
        // Puts the resource version back first, so that maintenance is the only reason left to
        // refuse a login.
        realm.operation.versions.resourceVer_AOS = "0";
        realm.operation.maintenance = std::make_shared<ServerMaintenanceInfo>();
        realm.operation.maintenance->message = "점검 중";
    });
    auto maintenance = server.Ask<CheckServerMaintenanceRes>(CheckServerMaintenanceReq{"mina"});
    EXPECT_EQ(maintenance.result, eResult::server_maintenance);
    EXPECT_EQ(maintenance.info->message, "점검 중");
    EXPECT_EQ(LogIn().result, eResult::server_maintenance);
}

TEST_F(AccountTest, ABrokenRequestChangesNothingAndTellsNobody) {
    LogCapture log;
    // Nothing, an object cut short, a list, a number and a null in place of the text, and a string
    // that never ends. They are sent as raw text, since a typed request couldn't be malformed.
    for (std::string json : {"", "{", "[]", R"({"id":5})", R"({"id":null})", R"({"id":"secret-id)"}) {
        auto reply = FromJson<CreateIDRes>(server.Ask(CreateIDReq::path, json));
        EXPECT_LT(int(reply.result), 0) << json;
    }
    server.With([](Realm& realm) { EXPECT_TRUE(realm.accounts.All().empty()); });
    // The last request holds "secret-id"; a report about unreadable input must not quote it.
    EXPECT_FALSE(log.Has(LogLevel::Info, "secret"));
}

}  // namespace
