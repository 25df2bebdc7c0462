/*
 * Signs a client in to a server inside the test, and gives tests ways to call it, to change its
 * records and to move its clock. Calls go out through Network and are played to their end by
 * Await. Changes go straight to the realm through server.With, and a new login then brings the
 * client's copy up to date. The account that Change and Differences work on is the one in
 * signedIn, so SignIn must come before both. Differences turns the two copies of the player into
 * lines of path and value, and reports where the lines don't match.
 */
#include "tests/support/SignedInFixture.h"

#include "game/core/app/TimeManager.h"
#include "game/net/Login.h"
#include "game/net/MessageCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "server/Tables.h"

void SignedInFixture::SetUp() {
    // The engine comes first, since its clock is handed over below, and the tables, the date and
    // the session's length are set before the login makes use of them.
    Start(server.Address());
    LoadTables("build/content");
    server.SetDateOf(mEngine->world.clock);
    // Pass may move the clock by days, and a session of ordinary length would run out on the way.
    server.With([](Realm& realm) { realm.operation.sessionSeconds = INT_MAX; });
    SignIn("mina");
}

void SignedInFixture::SignIn(const std::string& id) {
    server.With([&](Realm& realm) {
        // An account that is there already is kept, so Change can sign in again without losing
        // what it has just done.
        if (!realm.FindAccount(id)) realm.CreateAccount(id);
    });
    UserDataManager::I().user_id = signedIn = id;
    Network::SendLogin(id, {}, [](const LoginReply*) { ADD_FAILURE() << "the login failed"; });
    Settle();
}

BigInteger SignedInFixture::Have(eSubTypeResource type) {
    return ResourceInfoExtension::GetAmount(type);
}

std::vector<std::string> SignedInFixture::MailTitles() {
    std::vector<std::string> titles;
    auto mailbox = Do(Network::SendGetMailInfo());
    for (auto& mail : mailbox->mailInfos) titles.push_back(mail->title);
    return titles;
}

void SignedInFixture::Await(const Network::SentCall& call) {
    // The limit of 500 rounds turns a call that gets no answer into a failed test rather than one
    // that hangs.
    for (int rounds = 0; rounds < 500 && !call.IsOver(); ++rounds) Settle();
    EXPECT_TRUE(call.IsOver());
    for (auto& line : mLog.Lines()) {
        // Only an unknown_error leaves the cause open, so the log's errors are printed for that
        // result alone; a refusal that has its own result stays quiet, as tests may expect it.
        bool broke = call.Result() == eResult::unknown_error && line.level == LogLevel::Error;
        if (broke) std::cerr << line.text << '\n';
    }
}

void SignedInFixture::Change(const std::function<void(Caller&)>& change) {
    server.With([&](Realm& realm) {
        // SignIn has made the account if there was none, so the lookup finds it.
        Caller caller(realm, *realm.FindAccount(signedIn));
        change(caller);
    });
    SignIn(signedIn);
}

void SignedInFixture::Give(eSubTypeResource type, const BigInteger& amount) {
    // A resource is a reward of the kind `resource` whose tid is the number of the currency, so
    // both overloads end in Caller::Grant.
    Give(eRewardMainType::resource, int(type), amount);
}

void SignedInFixture::Give(eRewardMainType kind, int tid, const BigInteger& amount) {
    Change([&](Caller& caller) { caller.Grant(RewardInfo{int(kind), tid, amount}); });
}

void SignedInFixture::Pass(std::chrono::seconds time) {
    int64_t now = 0;
    server.With([&](Realm& realm) {
        // The lead adds up: two passes of 60 seconds leave the server 120 seconds ahead. The time
        // is read after the step, so that the client is set to the new one.
        realm.operation.clockAhead += time.count();
        now = realm.Now();
    });
    TimeManager::I().Correct(now);
    // At the 60 frames a second that Wait reckons with, this is a little more than one second, in
    // which the client can act on the new time; Settle then plays out what that set off.
    Steps(70);
    Settle();
}

std::string SignedInFixture::Errors(const LogCapture& log) {
    std::string text;
    for (auto& line : log.Lines()) {
        if (line.level == LogLevel::Error && !line.text.starts_with("can't open the archive")) text += line.text + "\n";
    }
    return text;
}

namespace {

// What the server keeps for itself in the player's record, or tells only with the login.
const std::set<std::string> neverSent{
    "last_login_date",
    "chat_ban_step",
    "pvpInfo.week",
    "last_artifact_uniqueid",
    "total_power",  // the client reckons it anew at every login, and reports only changes
    "userStageInfo.basic_stage_reward_last",
    "userQuestInfo.last_quest_update_date",
    "buyLimitInfos.update_date",
    "userFixedTimeEventInfo.updateDates",
    "userRateUpSummonEventInfo.updateDates",
    "billingInfo.choicePackageInfo.choosenRewards",
    "pipmarkProductIds",
    "monthlyPackageCategoryOpenDate",
    "useCouponKeys",
};

// Adds a line for each value below this one. The order within lists doesn't count, and so they are lines of their own.
void Flatten(const Type& type, const void* value, const std::string& path, const std::set<std::string>& except,
             std::vector<std::string>& lines) {
    // Paths hold field names but no places in lists, so "buyLimitInfos.update_date" leaves that
    // field out of every element. A path that names a class or a list leaves out everything below
    // it too.
    if (neverSent.contains(path) || except.contains(path)) return;
    if (type.kind == Type::Kind::Holder) {
        // An empty holder adds no line, so it equals a field that the other side doesn't have.
        if (auto* held = type.held(value)) Flatten(*type.element, held, path, except, lines);
    } else if (type.kind == Type::Kind::Class) {
        for (auto& field : type.classInfo().fields) {
            Flatten(*field.type, field.In(value), path + (path.empty() ? "" : ".") + std::string(field.name), except,
                    lines);
        }
    } else if (type.kind == Type::Kind::List) {
        // Each element becomes one line with its sorted parts, cut free of the common path:
        // "x.a=1" and "x.b=2" below the list "x" make "x: .a=1 .b=2". Thus values of two elements
        // can't be mixed up, and an empty list gives no line.
        type.each(value, [&](void* element) {
            std::vector<std::string> parts;
            Flatten(*type.element, element, path, except, parts);
            std::ranges::sort(parts);
            std::string line = path + ":";
            for (auto& part : parts) line += " " + part.substr(path.size());
            // An amount that the player never had is none.
            if (path != "resourceInfos" || line.find("=\"0\"") == line.npos) lines.push_back(line);
        });
    } else {
        WriteJson(type, value, lines.emplace_back(path + "="));
    }
}

}  // namespace

std::string SignedInFixture::Differences(const std::set<std::string>& except) {
    return DifferencesFrom(server, signedIn, except);
}

std::string DifferencesFrom(GameServer& server, const std::string& id, const std::set<std::string>& except) {
    std::vector<std::string> client, truth;
    // The two sides are different types, so they are matched by the names of their fields and the
    // written values alone.
    Flatten(typeOf<UserInfoClient>, UserDataManager::I().userInfo.get(), "", except, client);
    server.WithAccount(id, [&](Account& account) { Flatten(typeOf<UserInfo>, &*account.user, "", except, truth); });
    std::string text;
    for (auto& line : client) {
        // Counting finds repeated lines as well. If the client has a line once and the server
        // twice, it is reported as the client's; the loop below adds only lines that the client
        // lacks altogether.
        if (std::ranges::count(client, line) != std::ranges::count(truth, line)) text += "client: " + line + "\n";
    }
    for (auto& line : truth) {
        if (!std::ranges::count(client, line)) text += "server: " + line + "\n";
    }
    return text;
}
