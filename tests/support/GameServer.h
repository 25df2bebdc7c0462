// The local game server inside a test, on a free port and with a folder of its own. Its replies can be delayed, damaged
// or dropped, and it can be stopped and restarted with its accounts.
//
// Its clock begins on a Tuesday at noon, always the same one, and follows the client's game time. So no test meets a
// midnight or a new week that it didn't ask for.
#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

#include "engine/net/HttpServer.h"
#include "engine/reflect/Json.h"
#include "server/Realm.h"
#include "tests/support/OwnPort.h"
#include "tests/support/TempFolder.h"

class Clock;
class LocalServer;

class GameServer {
public:
    // Without a content folder clients have nothing to download.
    explicit GameServer(std::filesystem::path content = {});
    ~GameServer();

    // The master address for clients.
    const std::string& Address() const { return mAddress; }
    // Where its files lie.
    const std::filesystem::path& Folder() const { return mFolder.Path(); }

    // Looks at or changes what the server works on: realm.operation has the switches for maintenance, versions and the
    // clock.
    void With(const std::function<void(Realm&)>& change);
    // Sets a client's device to the server's date, not counting what `clockAhead` adds.
    void SetDateOf(Clock& device);
    // The same with the account of a sign-in id, which must exist.
    void WithAccount(const std::string& id, const std::function<void(Account&)>& change);

    void Ban(const std::string& id, const std::string& message, std::chrono::seconds time);
    void ExpireSessions();

    // Changes every reply to this call, such as "api/v1/User/Login", before it is sent: delays it, cuts it, closes the
    // connection. An empty path means all calls, an empty function ends it.
    void Spoil(const std::string& path, std::function<void(HttpServer::Reply&)> change);

    // Answers every call with this result without carrying it out; `success` ends that.
    void RefuseAll(eResult result) { mRefusal = result; }

    // How often a call came in.
    int Count(const std::string& path) const;

    // Connections are refused from now on; Start brings the server back at its old address, with what was stored.
    void Stop();
    void Start();

    // Asks the server without a client, as `server.Ask<LoginRes<UserInfo>>(LoginReq{.id = "mina"})`.
    template <class Res, class Req>
    Res Ask(const Req& request) {
        return FromJson<Res>(Ask(Req::path, ToJson(request)));
    }
    std::string Ask(const std::string& path, const std::string& json);

private:
    HttpServer::Reply Answer(const HttpServer::Request& request);

    TempFolder mFolder;
    std::filesystem::path mContent;
    Operation mOperation;  // the operator's settings at the next start
    OwnPort mPort;
    const std::string mAddress = "http://127.0.0.1:" + std::to_string(mPort.Number());

    std::atomic<eResult> mRefusal = eResult::success;
    mutable std::mutex mMutex;
    std::map<std::string, std::function<void(HttpServer::Reply&)>> mSpoils;
    std::map<std::string, int> mCounts;
    bool mHasLoadedTables = false;  // without a client nobody else does

    std::unique_ptr<LocalServer> mServer;
    std::unique_ptr<HttpServer> mHttp;  // declared last, so it is destroyed first
};
