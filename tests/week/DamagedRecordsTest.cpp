// One damaged record, of each kind in turn. Whom it belongs to may be refused; everybody else plays on.
#include <sqlite3.h>

#include "game/records/UserInfoClient.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/ClanCalls.h"
#include "game/records/calls/RankCalls.h"
#include "server/chat/Backlog.h"
#include "server/social/Neighbours.h"
#include "tests/week/WeekFixture.h"

namespace {

// A test damages stored rows through Execute, restarts the server so that it reads them, and asks
// BrokenNextWeek what no longer works. An empty answer means that nothing broke.
class DamagedRecordsTest : public WeekFixture {
protected:
    void Finish(const Network::SentCall& call, int) override { Await(call); }

    // The names of all kinds of records that the server has stored.
    std::vector<std::string> Kinds() {
        // Stopped while this second connection reads the file, so that the two don't meet in it.
        server.Stop();
        std::vector<std::string> names;
        // SQLite calls this once for each row. It takes a plain function, so the lambda captures
        // nothing and the list comes in as a void pointer; any return value but 0 would end the
        // query early.
        auto add = [](void* list, int, char** values, char**) {
            static_cast<std::vector<std::string>*>(list)->push_back(values[0]);
            return 0;
        };
        sqlite3* file = nullptr;
        sqlite3_open((server.Folder() / "realm.db").c_str(), &file);
        sqlite3_exec(file, "SELECT DISTINCT shelf FROM parts", add, &names, nullptr);
        sqlite3_close(file);
        server.Start();
        return names;
    }

    void Execute(const std::string& sql) {
        // Changes the rows behind the back of the objects in memory. Tests restart the server
        // afterwards to see the effect.
        server.With([&](Realm& realm) { realm.database.Execute(sql.c_str()); });
    }

    // What breaks for a player who signs in on the first day of a new week.
    std::string BrokenNextWeek(const std::string& id = "jun") {
        // Adds a week to wherever the clock stands, so repeated calls go further and further
        // ahead. Neighbours and greetings are made after that, in the new week.
        server.With([](Realm& realm) {
            realm.operation.clockAhead += 7 * 24 * 3600;
            GrowNeighbours(realm);
            Backlog::AddGreetings(realm);
        });
        auto login = server.Ask<LoginRes<UserInfoClient>>(LoginReq{{eAppBuildType::DEV_AOS}, id});
        // Without a login there is no session for the other requests, so its failure is the whole
        // answer.
        if (login.result != eResult::success) return fmt::format("the login: {}", int(login.result));
        std::string broken;
        auto ask = [&](auto request) {
            request.session_id = login.user->session_id;
            eResult result = server.Ask<DefaultRes>(request).result;
            // Only the two unknown errors count as broken. Any other refusal, such as for a player
            // without a clan, is a proper answer.
            if (result == eResult::unknown_error || result == eResult::unknown_db_error)
                broken += fmt::format("{} ", request.path);
        };
        ask(RankListReq{.type = eRankType::stage, .num = 100});
        ask(GetPvpRankInfoReq{});
        ask(GetMySeasonRankInfoReq{});
        ask(ClanListReq{});
        ask(GetClanInfoReq{.target_clan_uid = 1});
        ask(ClanRankListReq{.type = eClanRankType::week_clan_exp, .num = 100});
        ask(EnterPvpReq{});
        return broken;
    }
};

TEST_F(DamagedRecordsTest, HarmNobodyElseAlsoInTheNextWeek) {
    int64_t neighbour = 0;
    server.With([&](Realm& realm) {
        GrowNeighbours(realm);
        Backlog::AddGreetings(realm);
        realm.CreateAccount("jun");
        // His records are the ones damaged first, while jun is the one who must not notice.
        neighbour = FindNeighbour(realm, 1)->Uid();
    });
    SignIn("noa");
    Play(60);
    auto kinds = Kinds();
    // Keeps the loop below from passing because it found next to nothing to damage.
    EXPECT_GE(kinds.size(), 12u);
    LogCapture log;
    auto restart = [&] {
        server.Stop();
        server.Start();
    };
    for (auto& kind : kinds) {
        SCOPED_TRACE(kind);
        // One field is enough.
        std::string field =
            fmt::format("rowid = (SELECT rowid FROM parts WHERE shelf = '{}' ORDER BY uid = {} DESC, uid, path DESC)",
                        kind, neighbour);
        // The row is the neighbour's if he has one of this kind, else that of the lowest uid, and
        // of several the one with the last path. The mark makes its JSON unreadable but loses
        // nothing: {"a":1} becomes ?{"a":1}.
        Execute("UPDATE parts SET json = '?' || json WHERE " + field);
        restart();
        EXPECT_EQ(BrokenNextWeek(), "");
        // Cuts the mark off again, so that only one kind is damaged at a time. A row that was
        // written anew in the meantime has no mark and stays as it is.
        Execute("UPDATE parts SET json = substr(json, 2) WHERE json LIKE '?%'");
        restart();
    }
    // The last one leaves an account without its player.
    for (auto& damage : {std::string("UPDATE parts SET json = '[\"?\"]' WHERE path = 'lines'"),
                         std::string("DELETE FROM parts WHERE path = 'info.clan_uid' AND uid = 1"),
                         fmt::format("DELETE FROM parts WHERE path LIKE 'user.%' AND uid = {}", neighbour)}) {
        // These damages are not undone, so each comes on top of the ones before.
        Execute(damage);
        restart();
        EXPECT_EQ(BrokenNextWeek(), "") << damage;
    }
}

TEST_F(DamagedRecordsTest, BesideTheAccountAreSetAsideAndItsPlayerGoesOn) {
    int64_t uid = 0;
    server.With([&](Realm& realm) {
        GrowNeighbours(realm);
        uid = FindNeighbour(realm, 1)->Uid();
    });
    // Replaces the whole value, so nothing in these rows can be read back. Only the account itself
    // stays whole.
    Execute(fmt::format("UPDATE parts SET json = '?' WHERE uid = {} AND shelf LIKE 'own %' AND shelf <> 'own Account'",
                        uid));
    LogCapture log;
    server.Stop();
    server.Start();
    // This time the owner of the damaged records signs in himself.
    EXPECT_EQ(BrokenNextWeek(NeighbourId(1)), "");
    // The unreadable mailbox is kept under a name of its own, beside a new one under the usual
    // name.
    EXPECT_THAT(Kinds(), testing::IsSupersetOf({"own Mailbox", "own Mailbox damaged", "own ArenaResults damaged"}));
}

}  // namespace
