// A web server for tests: it serves a folder, and handlers of the test's own at single paths. Every reply can be
// spoiled on its way out, to see how a client takes a slow server, a truncated reply or a dropped connection.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "engine/net/HttpServer.h"

class FileServer {
public:
    explicit FileServer(std::filesystem::path folder = {});
    ~FileServer();

    // The address of a path that starts with a slash.
    std::string Url(const std::string& path = "/") const;

    // Answers this path from now on, in place of a file. The handler runs on the server's thread.
    void On(const std::string& path, HttpServer::Handler handler);
    void Serve(const std::string& path, HttpServer::Reply reply);

    // Changes every reply before it is sent. An empty function ends that.
    void Spoil(std::function<void(HttpServer::Reply&)> change);

    // How often a path was asked for.
    int Count(const std::string& path) const;

    // From now on, connections are refused.
    void Stop();

private:
    HttpServer::Reply Answer(const HttpServer::Request& request);
    HttpServer::Reply AnswerFromFolder(const std::string& path) const;

    std::filesystem::path mFolder;
    mutable std::mutex mMutex;
    std::map<std::string, HttpServer::Handler> mHandlers;
    std::function<void(HttpServer::Reply&)> mSpoil;
    std::map<std::string, int> mCounts;
    std::unique_ptr<HttpServer> mServer;
};
