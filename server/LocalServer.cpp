/*
 * Sorts each request by path and method into chat, a game call or a file download. Calls and chat
 * share the realm, so both hold the one mutex and set the realm's clock before they work.
 * Downloads take no lock, as they only read the content path, which stays the same after
 * construction.
 */
#include "server/LocalServer.h"

#include "engine/device/Files.h"
#include "engine/reflect/Text.h"
#include "game/core/assets/BundlePatch.h"
#include "server/Calls.h"
#include "server/chat/ChatHub.h"

namespace fs = std::filesystem;

static const HttpServer::Reply notFound{.status = 404, .body = "there is nothing here"};

// In played runs the clients send their game time, and the server's clock follows. It never goes back.
static void FollowPlayedTime(Operation& operation, const HttpServer::Request& request) {
    // Without the header, with an unreadable one or outside played runs, nothing changes. If 500
    // is stored and a request brings 300, it stays 500.
    auto header = request.headers.find("played-time");
    int64_t time = 0;
    if (!operation.playedTime || header == request.headers.end() || !ReadText(header->second, time)) return;
    operation.playedTime = std::max(*operation.playedTime, time);
}

// The chat keeps to the realm it is given here, so mRealm must be declared before mChat: it is
// then built first and destroyed last.
LocalServer::LocalServer(const fs::path& data, fs::path content, Operation operation)
    : mRealm(std::make_unique<Realm>(data, std::move(operation))),
      mChat(std::make_unique<ChatHub>(*mRealm)),
      mContent(std::move(content)) {
    if (mContent.empty()) return;
    // The list of bundles has the checksum of each, so any change of the content gives a new version.
    std::string version = BundlePatch::VersionOf(ReadWhole(mContent / "BundleInfo.json"));
    // Both platforms get one version because they download the same files.
    mRealm->operation.versions.resourceVer_AOS = mRealm->operation.versions.resourceVer_IOS = version;
}

// Defined here because the header only declares ChatHub, and unique_ptr needs the whole class to
// delete it.
LocalServer::~LocalServer() = default;

HttpServer::Reply LocalServer::Answer(const HttpServer::Request& request) {
    // The chat paths come before the test for POST, or a POST to them would be taken for a game
    // call.
    if (request.path == "/chat" || request.path == "/chat/negotiate") return AnswerChat(request);
    if (request.method == "POST") return AnswerCall(request);
    return AnswerDownload(request.path);
}

void LocalServer::Seed(uint32_t seed) {
    With([=](Realm& realm) { realm.dice.seed(seed); });
}

void LocalServer::With(const std::function<void(Realm&)>& change) {
    // The mutex isn't recursive, so `change` must not call Answer, With or Seed.
    std::lock_guard lock(mMutex);
    change(*mRealm);
    mRealm->database.Save();
}

HttpServer::Reply LocalServer::AnswerCall(const HttpServer::Request& request) {
    std::lock_guard lock(mMutex);
    auto host = request.headers.find("host");
    // The address is the one by which this client reached the server. Without a host header, the
    // last one stays.
    if (host != request.headers.end()) mRealm->address = "http://" + host->second;
    FollowPlayedTime(mRealm->operation, request);
    mRealm->SetClock();
    // The path must begin with a slash, which is cut off: "/abc" is looked up as "abc".
    auto reply = Calls::Answer(*mRealm, request.path.substr(1), request.body);
    if (!reply) return notFound;
    return {.body = std::move(*reply), .headers = {{"Content-Type", "application/json; charset=UTF-8"}}};
}

HttpServer::Reply LocalServer::AnswerChat(const HttpServer::Request& request) {
    std::lock_guard lock(mMutex);
    mRealm->SetClock();
    return request.path == "/chat" ? mChat->Answer(request, mRealm->Now()) : mChat->Negotiate(request, mRealm->Now());
}

HttpServer::Reply LocalServer::AnswerDownload(const std::string& path) const {
    // Paths look like /AssetBundles_LINE/PLATFORM/FILE. Every line and platform gets the same files.
    auto name = fs::path(path).filename();
    // "/AssetBundles_1/x/a.bin" has three slashes and gives a.bin; a deeper or shallower path is
    // not found.
    bool isContent = path.starts_with("/AssetBundles_") && std::ranges::count(path, '/') == 3;
    if (!isContent || mContent.empty() || !fs::is_regular_file(mContent / name)) return notFound;
    return {.file = mContent / name};
}
