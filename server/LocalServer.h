// The game server for playing and testing on one machine: it answers the client's calls, runs the chat and serves the
// content that the client downloads. It knows no network of its own, only requests and replies, so that a program or a
// test decides how they arrive. Requests may come from any thread; they are answered one after another.
#pragma once

#include <filesystem>
#include <mutex>

#include "engine/net/HttpServer.h"
#include "server/Realm.h"

class ChatHub;

class LocalServer {
public:
    // The accounts lie in the data folder. Without a content folder there is nothing to download.
    LocalServer(const std::filesystem::path& data, std::filesystem::path content, Operation operation = {});
    ~LocalServer();

    HttpServer::Reply Answer(const HttpServer::Request& request);

    // Runs `change` on the server's state while no call is being answered.
    void With(const std::function<void(Realm&)>& change);
    // Seeds the server's random generator. Without this call the numbers differ from run to run.
    void Seed(uint32_t seed);

private:
    HttpServer::Reply AnswerCall(const HttpServer::Request& request);
    HttpServer::Reply AnswerChat(const HttpServer::Request& request);
    HttpServer::Reply AnswerDownload(const std::string& path) const;

    std::mutex mMutex;
    std::unique_ptr<Realm> mRealm;
    std::unique_ptr<ChatHub> mChat;
    std::filesystem::path mContent;
};
