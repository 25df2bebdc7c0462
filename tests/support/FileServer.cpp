/*
 * Answers requests from handlers set for single paths, or else from files in a folder. Answer runs
 * on the server's thread while the test changes handlers or reads counts, so these are shared
 * under mMutex. A spoiling function has the last word on each reply, including those for missing
 * files.
 */
#include "tests/support/FileServer.h"

#include "tests/support/TempFolder.h"

FileServer::FileServer(std::filesystem::path folder) : mFolder(std::move(folder)) {
    mServer = std::make_unique<HttpServer>([this](const HttpServer::Request& request) { return Answer(request); });
}

FileServer::~FileServer() {
    // Stops the server before the fields go that its handler reads.
    Stop();
}

std::string FileServer::Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(mServer->Port()) + path;
}

void FileServer::On(const std::string& path, HttpServer::Handler handler) {
    std::lock_guard lock(mMutex);
    mHandlers[path] = std::move(handler);
}

void FileServer::Serve(const std::string& path, HttpServer::Reply reply) {
    // Returns a fresh copy each time, so spoiling one reply leaves the next one whole.
    On(path, [reply = std::move(reply)](const HttpServer::Request&) { return reply; });
}

void FileServer::Spoil(std::function<void(HttpServer::Reply&)> change) {
    std::lock_guard lock(mMutex);
    mSpoil = std::move(change);
}

int FileServer::Count(const std::string& path) const {
    std::lock_guard lock(mMutex);
    auto found = mCounts.find(path);
    return found == mCounts.end() ? 0 : found->second;
}

void FileServer::Stop() {
    mServer->Stop();
}

HttpServer::Reply FileServer::Answer(const HttpServer::Request& request) {
    HttpServer::Handler handler;
    std::function<void(HttpServer::Reply&)> spoil;
    {
        // Only copies are taken under the lock. Handler and spoil run after it is released, so a
        // slow one doesn't block the test, and they may call On or Count themselves.
        std::lock_guard lock(mMutex);
        mCounts[request.path]++;
        if (auto found = mHandlers.find(request.path); found != mHandlers.end()) handler = found->second;
        spoil = mSpoil;
    }
    auto reply = handler ? handler(request) : AnswerFromFolder(request.path);
    if (spoil) spoil(reply);
    return reply;
}

HttpServer::Reply FileServer::AnswerFromFolder(const std::string& path) const {
    // The leading slash is cut because joining an absolute path would replace the folder.
    // Normalizing turns "a/../b.txt" into "b.txt" before the check.
    auto file = (mFolder / path.substr(1)).lexically_normal();
    // Without a folder no file is served, and paths without a handler get 404.
    bool inside = !mFolder.empty() && file.string().starts_with(mFolder.string());
    if (!inside || !std::filesystem::is_regular_file(file)) return {.status = 404, .body = "no such file"};
    return {.body = TempFolder::Read(file)};
}
