// What every call of the server can rely on, and the files behind it.
#include <gmock/gmock.h>

#include "engine/device/Log.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/tables/StageTables.h"
#include "server/Calls.h"
#include "server/LocalServer.h"
#include "server/Tables.h"
#include "server/social/Neighbours.h"
#include "tests/support/GameServer.h"

namespace {

// A call made for these tests. Its sender chooses how it ends, so one call can show every outcome.
struct RenameReq : DefaultReq {
    static constexpr auto path = "test/Rename";
    std::string nick;
    int result = 0;  // how the call ends once the name has changed; 1 breaks, an error is thrown
    RECORD(RenameReq, nick, result)
};

// Kept by the realm and not by an account, so that a call changes two separate places, which must
// be kept or dropped together.
struct Register {
    int renames = 0;
    RECORD(Register, renames)
};

// Changes the name, an amount and the register before it looks at the wanted result. That order
// matters: a call that threw first would leave nothing to undo, and the tests would prove nothing.
DefaultRes Rename(Caller& caller, const RenameReq& request) {
    caller.user.nick = request.nick;
    caller.user.resourceInfos.at(0)->SetValue(5);
    ++caller.realm.Kept<Register>().Get(1).renames;
    if (request.result == 1) throw std::runtime_error("the call broke");
    if (request.result < 0) throw Refusal{eResult(request.result)};
    return {eResult(request.result)};
}

// Constructed before any test runs, it lets the server answer Rename like its own calls.
const Calls calls{Rename};

class CallTest : public testing::Test {
protected:
    CallTest() {
        server.Ask<CreateIDRes>(CreateIDReq{"mina"});
        session = server.Ask<LoginRes<UserInfo>>(LoginReq{{eAppBuildType::DEV_AOS}, "mina"}).user->session_id;
    }

    // The name and the first amount that the player has, and how many names the realm has seen change.
    std::string State() {
        std::string state;
        server.WithAccount("mina", [&](Account& account) {
            state = account.user->nick + " " + account.user->resourceInfos.at(0)->GetValue().ToString();
        });
        server.With([&](Realm& realm) { state += fmt::format(" {}", realm.Kept<Register>().Get(1).renames); });
        return state;
    }

    // Works on the database directly, past the realm's records in memory. The tests use it for
    // triggers that make writes fail and for damaging stored parts.
    void Execute(const char* sql) {
        server.With([&](Realm& realm) { realm.database.Execute(sql); });
    }

    GameServer server;
    std::string session;
};

TEST_F(CallTest, WhatACallThrowsLeavesNoTrace) {
    std::string before = State();
    LogCapture log;
    // The sender learns only unknown_error from an exception, whereas a Refusal keeps its own
    // code, as the next line shows.
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨", 1}).result, eResult::unknown_error);
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨", -2001}).result, eResult::not_enough_resource);
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{"another"}, "밤톨"}).result, eResult::expired_session_id);
    EXPECT_EQ(State(), before);
    EXPECT_FALSE(log.Has(LogLevel::Info, session));

    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"}).result, eResult::success);
    // Starting again reads everything from the disk. The count of 1 shows that the refused calls
    // before have left nothing in the register.
    server.Stop();
    server.Start();
    EXPECT_EQ(State(), "밤톨 5 1");

    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "도토리", 12}).result, eResult::tran_error_retry);
    EXPECT_EQ(State(), "도토리 5 2") << "what a call returns is kept, whatever its result";
}

TEST_F(CallTest, WhatTheDiskDoesNotTakeIsNoSuccess) {
    std::string before = State();
    // The register is written first, then the name fails.
    Execute(
        "CREATE TRIGGER full BEFORE INSERT ON parts WHEN NEW.path = 'user.nick' BEGIN SELECT RAISE(FAIL, 'full'); END");
    LogCapture log;
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"}).result, eResult::unknown_error);
    // The memory must go back as well, or players would see a name that the next start forgets.
    EXPECT_EQ(State(), before);
    // The same check against the disk: the register's row, written before the failure, must not
    // have stayed.
    server.Stop();
    server.Start();
    EXPECT_EQ(State(), before);
}

TEST_F(CallTest, OnlyThePartsThatChangedAreWritten) {
    // Any write to another part fails and would turn the answer into an error. Success therefore
    // proves that just the changed parts were written.
    Execute(
        "CREATE TRIGGER few BEFORE INSERT ON parts WHEN NEW.path NOT IN ('user.nick', 'user.resourceInfos', 'renames') "
        "BEGIN SELECT RAISE(FAIL, 'unchanged'); END");
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"}).result, eResult::success);
}

TEST_F(CallTest, ASecondServerLeavesTheAccountsAlone) {
    EXPECT_THAT([&] { LocalServer(server.Folder(), {}); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("another server uses it")));
}

TEST_F(CallTest, AFileThatIsNoDatabaseTellsHowToBeginAnew) {
    TempFolder folder;
    // Long enough to be read as a file with content, but without the header of an SQLite database.
    TempFolder::Write(folder / "realm.db", std::string(5000, 'x'));
    EXPECT_THAT(
        [&] { LocalServer(folder.Path(), {}); },
        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("rename the folder " + folder.Path().string())));
}

TEST_F(CallTest, ADamagedAccountHarmsNobodyElse) {
    server.Ask<CreateIDRes>(CreateIDReq{"jun"});
    // Breaks one part of the second account, which has the number 100002, with JSON that ends too
    // soon.
    Execute("UPDATE parts SET json = '[{' WHERE uid = 100002 AND path = 'user.playerInfos'");
    // Without the stored counters the next number has to be found from the accounts themselves,
    // the damaged one included. Counting only the readable ones would give 100002 a second time.
    Execute("DELETE FROM numbers");
    server.Stop();
    LogCapture log;
    server.Start();
    EXPECT_TRUE(log.Has(LogLevel::Error, "100002 is damaged"));
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"}).result, eResult::success);
    // The damaged account waits for its rescue: nobody gets its number.
    EXPECT_EQ(server.Ask<CreateIDRes>(CreateIDReq{"sol"}).result, eResult::success);
    server.WithAccount("sol", [](Account& account) { EXPECT_EQ(account.Uid(), 100003); });
}

TEST_F(CallTest, ADamagedAccountIsRefusedUntilItIsRescued) {
    server.Ask<DefaultRes>(RenameReq{{session}, "밤톨"});
    // The parts are read when the server starts, so a change to the tables only shows after a
    // restart.
    auto restartAfter = [&](const char* sql) {
        Execute(sql);
        server.Stop();
        server.Start();
    };
    LogCapture log;
    // A character put in front makes the JSON unreadable but loses nothing. substr(json, 2) starts
    // at the second character and so restores it.
    restartAfter("UPDATE parts SET json = '?' || json WHERE path = 'user.playerInfos' OR path = 'renames'");
    EXPECT_EQ(server.Ask<CheckHaveIDRes>(CheckHaveIDReq{"mina"}).result, eResult::success);
    // The name stays taken while its account is damaged. Creating it anew would replace what can
    // still be rescued.
    EXPECT_EQ(server.Ask<CreateIDRes>(CreateIDReq{"mina"}).result, eResult::unknown_db_error);
    EXPECT_EQ(server.Ask<DefaultRes>(LoginReq{{eAppBuildType::DEV_AOS}, "mina"}).result, eResult::unknown_db_error);

    // Rescues the account but not the register, so the player is known again while a call that
    // needs the register must still fail.
    restartAfter("UPDATE parts SET json = substr(json, 2) WHERE path = 'user.playerInfos'");
    EXPECT_EQ(server.Ask<DefaultRes>(RenameReq{{session}, "도토리"}).result, eResult::unknown_error)
        << "it would write over the damaged register";
    restartAfter("UPDATE parts SET json = substr(json, 2) WHERE path = 'renames'");
    // The state from before the damage: the refused renaming to "도토리" has changed neither the name
    // nor the count.
    EXPECT_EQ(State(), "밤톨 5 1");
}

TEST_F(CallTest, OnlyTheOwnerCanReadTheAccounts) {
    using std::filesystem::perms;
    // The write-ahead log holds the latest changes before they reach the main file, so it needs
    // the same permissions.
    for (auto* name : {"realm.db", "realm.db-wal"}) {
        EXPECT_EQ(std::filesystem::status(server.Folder() / name).permissions(),
                  perms::owner_read | perms::owner_write);
    }
}

TEST(LocalServerTest, ServesTheBuiltContentAndNothingElse) {
    TempFolder folder;
    std::filesystem::create_directory(folder / "content");
    TempFolder::Write(folder / "content/BundleInfo.json", "[]");
    // Lies beside the content folder, where the paths with ".." below would lead.
    TempFolder::Write(folder / "secret", "-");
    LocalServer server(folder / "data", folder / "content");
    auto get = [&](const std::string& path) { return server.Answer({.method = "GET", .path = path}); };

    // The two leading parts of the path only name a variant and a platform; the rest is looked up
    // in the content folder.
    EXPECT_EQ(TempFolder::Read(get("/AssetBundles_Shipping_A/Android/BundleInfo.json").file), "[]");
    // No name, no such file, a folder instead of a file, and ways out of the content folder: each
    // gets the same 404, which tells nothing about what exists.
    for (std::string path :
         {"", "/", "/BundleInfo.json", "/AssetBundles_Dev/Android/none.bundle", "/AssetBundles_Dev/Android/..",
          "/AssetBundles_Dev/Android/../../secret", "/AssetBundles_Dev/../secret", "/AssetBundles_Dev/Android/"}) {
        EXPECT_EQ(get(path).status, 404) << path;
    }
}

TEST_F(CallTest, AContentFaultAtTheStartNamesItsTable) {
    // An empty stage table stands for faulty content; the error has to name it.
    TableMgr::Put<tc_stage>({});
    EXPECT_THAT([this] { server.With(GrowNeighbours); },
                testing::ThrowsMessage<std::exception>(testing::HasSubstr("tc_stage")));
    // The tables are shared by all tests of the process, so they are loaded again. EXPECT_THAT
    // above lets this line run even when the check fails.
    LoadTables("build/content");
}

}  // namespace
