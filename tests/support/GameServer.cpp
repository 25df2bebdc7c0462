/*
 * Runs the game's LocalServer behind a real HttpServer, so that a test can be its client and also
 * reach into its Realm. Requests pass through Answer, which can refuse them, counts them and lets
 * the test spoil the replies. Ask goes to the LocalServer directly, past all of that. Stop and
 * Start imitate a restart, with mOperation carrying the settings across.
 */
#include "tests/support/GameServer.h"

#include "engine/time/Clock.h"
#include "game/tables/TextTables.h"
#include "server/LocalServer.h"
#include "server/Tables.h"
#include "tests/support/Seed.h"

GameServer::GameServer(std::filesystem::path content) : mContent(std::move(content)) {
    // A fixed moment in place of today, so that results don't depend on the day of the run.
    mOperation.playedTime = DateTime(2025, 3, 4, 12).Moment().time_since_epoch() / std::chrono::seconds(1);
    Start();
}

GameServer::~GameServer() {
    // The http side goes first, because its handler calls mServer.
    mHttp = nullptr;
    mServer = nullptr;
    // Clears the tables only if Ask loaded them; otherwise they belong to somebody else.
    if (mHasLoadedTables) TableMgr::Clear();
}

void GameServer::Start() {
    // Folder and port come from members that outlast the server, so a restarted one works on the
    // same folder.
    mServer = std::make_unique<LocalServer>(mFolder.Path(), mContent, mOperation);
    mServer->Seed(TestSeed());
    mHttp = std::make_unique<HttpServer>([this](const HttpServer::Request& request) { return Answer(request); },
                                         HttpServer::Options{.port = mPort.Number()});
}

void GameServer::Stop() {
    // Must come before the server goes: a test may have changed the operation in the realm, and
    // the next Start takes it from here.
    With([&](Realm& realm) { mOperation = realm.operation; });
    mHttp = nullptr;
    mServer = nullptr;
}

void GameServer::With(const std::function<void(Realm&)>& change) {
    mServer->With(change);
}

void GameServer::SetDateOf(Clock& device) {
    With([&](Realm& realm) {
        // playedTime has to be set here, as it is by the constructor.
        std::chrono::seconds date(*realm.operation.playedTime);
        device.SetDate(std::chrono::system_clock::time_point(date));
    });
}

void GameServer::WithAccount(const std::string& id, const std::function<void(Account&)>& change) {
    With([&](Realm& realm) {
        auto* account = realm.FindAccount(id);
        if (!account) throw std::logic_error("there is no account " + id);
        change(*account);
    });
}

void GameServer::Ban(const std::string& id, const std::string& message, std::chrono::seconds time) {
    With([&](Realm& realm) {
        auto ban = std::make_shared<BanUserInfo>();
        ban->message = message;
        // Counted from the realm's date, which needn't be the device's.
        ban->endDate = realm.Today() + time;
        realm.FindAccount(id)->ban = ban;
    });
}

void GameServer::ExpireSessions() {
    With([](Realm& realm) {
        for (auto& [uid, account] : realm.accounts.All()) realm.accounts.Find(uid)->user->session_id.clear();
    });
}

void GameServer::Spoil(const std::string& path, std::function<void(HttpServer::Reply&)> change) {
    std::lock_guard lock(mMutex);
    // The path is written without its leading slash, as Answer looks it up. An empty path stands
    // for all calls but the chat's, and an empty function ends the spoiling.
    mSpoils[path] = std::move(change);
}

int GameServer::Count(const std::string& path) const {
    std::lock_guard lock(mMutex);
    auto found = mCounts.find(path);
    return found == mCounts.end() ? 0 : found->second;
}

std::string GameServer::Ask(const std::string& path, const std::string& json) {
    // A test without a running game has no tables yet, so the first question loads them.
    if (!TableMgr::GetAllList<tc_localization>()) {
        LoadTables("build/content");
        mHasLoadedTables = true;
    }
    return mServer->Answer({.method = "POST", .path = "/" + path, .body = json}).body;
}

HttpServer::Reply GameServer::Answer(const HttpServer::Request& request) {
    std::string path = request.path.substr(1);
    // A refused call ends here: it doesn't reach the server, isn't counted and can't be spoiled.
    // Paths outside api/ go on as usual.
    if (eResult refusal = mRefusal; refusal != eResult::success && path.starts_with("api/"))
        return {.body = fmt::format(R"({{"result":{}}})", int(refusal))};
    auto reply = mServer->Answer(request);
    // A test may want to damage a download as well.
    if (!reply.file.empty()) reply.body = TempFolder::Read(std::exchange(reply.file, {}));
    // Taken after the server has answered, so slow calls don't wait for each other here. The
    // spoils do run under it and should not call Count or Spoil.
    std::lock_guard lock(mMutex);
    ++mCounts[path];
    // The general spoil comes first, then the one for this path, which sees the reply as already
    // changed.
    for (auto& key : {std::string(), path}) {
        // The chat's requests are no calls: only their own path spoils them.
        if (key.empty() && path.starts_with("chat")) continue;
        auto spoil = mSpoils.find(key);
        if (spoil != mSpoils.end() && spoil->second) spoil->second(reply);
    }
    return reply;
}
