// The server as the program that it is, killed without warning while it answers.
#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <thread>

#include "game/core/assets/BundlePatch.h"
#include "game/net/Session.h"
#include "game/records/calls/ClanCalls.h"
#include "game/records/calls/HeroCalls.h"
#include "game/records/calls/SummonCalls.h"
#include "server/social/Clans.h"
#include "server/social/Neighbours.h"
#include "tests/support/Seed.h"
#include "tests/week/WeekFixture.h"

using namespace std::chrono_literals;
namespace fs = std::filesystem;

namespace {

// Clears the target first, so that no file of an earlier copy mixes with the new ones. Without a
// recursive option only the files directly in the folder are copied.
void CopyFiles(const fs::path& from, const fs::path& to) {
    fs::remove_all(to);
    fs::copy(from, to);
}

// The fixture's own server plays no part: it prepares the program's files, and looks into copies of them.
class KilledServerTest : public WeekFixture {
protected:
    // Otherwise the program would outlive the test. This runs before the members go, so also
    // before its folder does.
    ~KilledServerTest() override { Kill(); }

    // Hands the accounts over to the program.
    void Launch() {
        // Both sides are at rest during the copy: the server is stopped and the program isn't
        // started yet.
        server.Stop();
        CopyFiles(server.Folder(), mData.Path());
        server.Start();
        mEngine->settings->SetString("vt_resource_version", contentVersion);
        Restart();
    }

    void Restart() {
        // Expects the server's program in the same folder as the running test.
        std::string program = fs::read_symlink("/proc/self/exe").replace_filename("game-server");
        std::string log = mRoot / "server.log";
        std::string date, seed = std::to_string(TestSeed());
        // The program gets the day of the fixture's server, so that both agree on what today is.
        server.With([&](Realm& realm) { date = ToText(realm.Today()); });
        // The array ends with a null, as the new process expects. It holds bare pointers, so the
        // strings above must live until the spawn.
        const char* arguments[] = {program.c_str(), "--data", mData.Path().c_str(), "--date",
                                   date.c_str(),    "--seed", seed.c_str(),         nullptr};
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        // Emptying the log matters on a restart: the loop below would otherwise find the address
        // of the killed run.
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
        int error = posix_spawn(&mProgram, arguments[0], &files, nullptr, const_cast<char**>(arguments), environ);
        posix_spawn_file_actions_destroy(&files);
        // The spawn returns its error as a number instead of setting errno.
        if (error) throw std::runtime_error(program + " can't be started");
        // At most 6000 waits of 10 ms, which is about a minute.
        for (int waits = 0; waits < 6000; ++waits) {
            std::this_thread::sleep_for(10ms);
            std::string said = TempFolder::Read(log);
            size_t start = said.find("http://"), end = said.find('\n', start);
            // Waits for the line break after the address, since a log read in the middle of a
            // write may hold only half of it.
            if (end != said.npos) return NetworkMgr::Instance().SetServerURL(address = said.substr(start, end - start));
        }
        throw std::runtime_error("the server doesn't listen: " + TempFolder::Read(log));
    }

    void Kill() {
        if (!mProgram) return;
        // This signal can't be caught, so the program gets no chance to finish or store anything.
        kill(mProgram, SIGKILL);
        // Waits until the process is really gone; only then are its files final. Setting the id to
        // 0 makes a second call do nothing.
        waitpid(std::exchange(mProgram, 0), nullptr, 0);
    }

    // Kills the program at some moment within so much time, while this goes on. `server` then shows what it left.
    void KillDuring(std::chrono::microseconds within, const std::function<void()>& work) {
        // The dice are thrown here, before the thread starts, so only one thread uses them. A
        // throw of 500 within 20 ms waits 10 ms; the full time is never reached.
        std::thread killer([this, wait = within * int(dice() % 1000) / 1000] {
            std::this_thread::sleep_for(wait);
            Kill();
        });
        work();
        // The files may be copied only after the kill. The work may well have ended before it.
        killer.join();
        server.Stop();
        CopyFiles(mData.Path(), server.Folder());
        server.Start();
    }

    void Finish(const Network::SentCall& call, int line) override {
        // Every 60th call of a play is the one to be killed; the others are just awaited.
        if (++calls % 60 != 0) return Await(call);
        SCOPED_TRACE(fmt::format("killed in the call in line {}", line));
        KillDuring(20ms, [&] { Settle(); });
        // What no reply told of may have happened or not.
        if (call) EXPECT_EQ(Differences(), "");
        // Noted before the restart and the new login, as what the player had been told up to the
        // kill.
        int stage = ClearedStage(), step = MainStep();
        Restart();
        Await(call);
        if (call) return;
        // As the game does before a new login: a repeat with the old session would throw him out of the new one.
        Session::I().Renew();
        SignIn(signedIn);
        // Not equal but at least: the call without a reply may have been stored and have taken him
        // further.
        EXPECT_GE(ClearedStage(), stage);
        EXPECT_GE(MainStep(), step);
    }

    // For the moments of the kills.
    std::mt19937 dice{TestSeed()};
    const std::string contentVersion = BundlePatch::VersionOf(TempFolder::Read("build/content/BundleInfo.json"));
    std::string address;
    int calls = 0;

private:
    TempFolder mData;
    // Zero while no program runs.
    pid_t mProgram = 0;
};

TEST_F(KilledServerTest, APlayGoesOnWithAllThatThePlayerWasTold) {
    // His first day was yesterday.
    server.With([](Realm& realm) {
        // The clock goes back only while the account and neighbours are made. It is set right
        // again before Launch, which hands today's date to the program.
        realm.operation.clockAhead = -24 * 3600;
        realm.CreateAccount("noa");
        GrowNeighbours(realm);
        realm.operation.clockAhead = 0;
    });
    Launch();
    SignIn("noa");
    Play(30);
    EXPECT_GE(ClearedStage(), 20);
    // Killed at once, with no call under way. Nothing is in doubt, so what is stored must match
    // what the player knows.
    KillDuring(0ms, [] {});
    EXPECT_EQ(Differences(), "");
}

// What the calls of the next test change, but for what the dice decide.
std::string Summary(Realm& realm) {
    std::string text;
    for (auto& [uid, account] : realm.accounts.All()) {
        auto& user = *account.user;
        int64_t weapons = 0;
        // The dice decide which weapons come, but not how many, so only their number is compared.
        for (auto& piece : user.equipmentInfos) weapons += piece->count;
        auto& membership = Clans::MembershipOf(realm, uid);
        text += fmt::format("{}: {} weapons {} {} clan {} as {}, asks {}\n", account.id, weapons,
                            ToJson(user.resourceInfos), ToJson(user.summonInfos), membership.clan_uid,
                            int(membership.grade), ToJson(membership.requests));
    }
    for (auto& [uid, clan] : realm.Kept<Clan>().All()) text += ToJson(clan.info.member_uids);
    return text;
}

TEST_F(KilledServerTest, CallsOfTwoPlayersAndTheirClanAreKeptWholeOrNotAtAll) {
    int64_t mina = 0, jun = 0, clan = 0;
    server.With([&](Realm& realm) {
        GrowNeighbours(realm);
        // The fixture's server prepares everything directly in its realm, without calls, before
        // its files go to the program and the twin.
        Caller master(realm, *realm.FindAccount("mina"));
        master.Grant(eSubTypeResource::diamond, 100'000'000);
        // With session ids set by hand, the requests below can be written once and need no login.
        master.user.session_id = "mina";
        mina = master.user.uid;
        clan = Clans::Found(master, {.clan_name = "밤톨", .clan_state = eClanState::accept}).Uid();
        auto& other = *realm.CreateAccount("jun").user;
        other.session_id = "jun";
        jun = other.uid;
        // No day begins in between.
        for (int64_t uid : {mina, jun}) realm.accounts.Get(uid).dayBegan = realm.Now();
    });
    // Makes the finished text of a request, so that the program and the twin are sent exactly the
    // same.
    auto call = [](auto request, const char* session) {
        request.session_id = session;
        return std::pair<std::string, std::string>(request.path, ToJson(request));
    };
    // One round leads the clan back to where it began: jun asks, is let in, becomes master, hands
    // that back and is kicked. So it can be repeated without end; only the ten weapons and their
    // price add up.
    const std::array round{
        call(ClanRequestJoinReq{.target_clan_uid = clan}, "jun"),
        call(ClanRequestJoinResponseReq{.accept = true, .target_uid = jun}, "mina"),
        call(ChangeMemberGradeReq{.target_user_uid = jun, .grade = eClanMemberGrade::master}, "mina"),
        call(BuySummonReq{.type = eSummonType::weapon, .summonCount = 10}, "mina"),
        call(ChangeMemberGradeReq{.target_user_uid = mina, .grade = eClanMemberGrade::master}, "jun"),
        call(KickMemberReq{.target_user_uid = jun}, "mina"),
    };

    // A twin that nobody kills says how things stand after so many calls.
    GameServer twin;
    // Stopped so that its files can be replaced by those the program starts with.
    twin.Stop();
    Launch();
    CopyFiles(server.Folder(), twin.Folder());
    twin.Start();
    // Calls done so far by the program and by the twin. They index the round by their remainder:
    // call 7 is entry 1 again.
    size_t answered = 0, twinAnswered = 0;
    auto summaryOf = [](GameServer& which) {
        std::string text;
        which.With([&](Realm& realm) { text = Summary(realm); });
        return text;
    };
    auto expectedAfter = [&](size_t count) {
        // The twin only goes forward and can't show an earlier state, so counts passed in must not
        // fall.
        for (; twinAnswered < count; ++twinAnswered) {
            auto& [path, json] = round[twinAnswered % round.size()];
            twin.Ask(path, json);
        }
        return summaryOf(twin);
    };

    auto ask = [&] {
        // Doesn't count the call itself. One that got no reply stays next in line, and is sent
        // again if it turns out not to be stored.
        auto& [path, json] = round[answered % round.size()];
        HttpResult reply;
        HttpClient http;
        http.Send({.url = address + "/" + path, .method = "POST", .body = json}, [&](auto result) { reply = result; });
        while (http.Pending()) http.Poll(1ms);
        // Any answer must be a success. A call done twice or skipped would upset the round and
        // show here.
        if (reply.Ok()) EXPECT_EQ(FromJson<DefaultRes>(reply.body).result, eResult::success) << path;
        return reply.Ok();
    };
    for (int kills = 0; kills < 8 && !HasFailure(); ++kills) {
        // Asks without a pause until the kill leaves a call unanswered, which ends the loop.
        KillDuring(150ms, [&] {
            while (ask()) ++answered;
        });
        // Must equal the twin after the answered calls or after one more, and nothing in between.
        // After 9 answers that is 9 or 10; if it is 10, the count moves on so that the call isn't
        // sent twice.
        std::string left = summaryOf(server);
        // The call that got no reply may have been stored.
        if (left != expectedAfter(answered)) EXPECT_EQ(left, expectedAfter(++answered));
        Restart();
    }
    // After the last restart the next call in line still works.
    EXPECT_TRUE(ask());
}

}  // namespace
