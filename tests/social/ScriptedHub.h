// A hub that is not ours: it lets everybody in, completes every call, and sends whatever bytes the test gives it.
#pragma once

#include <mutex>

#include "engine/net/HttpServer.h"
#include "engine/net/HubProtocol.h"

// Keeps one session at a time. What a POST brings is answered through mOutbox, which the client
// empties with its GETs; a GET that finds nothing is held until bytes are queued. The test and the
// server share all this under mMutex.
class ScriptedHub {
public:
    std::string Address() const { return "http://127.0.0.1:" + std::to_string(mServer.Port()); }

    // The answer to negotiations at this path.
    void Negotiates(const std::string& path, std::string json) {
        std::lock_guard lock(mMutex);
        mNegotiations[path] = std::move(json);
    }
    // The bytes go out as they are, without an end mark being added, so a test can send half a
    // message.
    void Push(const std::string& bytes) {
        std::lock_guard lock(mMutex);
        Queue(bytes);
    }
    // Each as "METHOD path?query authorization".
    std::vector<std::string> Requests() {
        std::lock_guard lock(mMutex);
        return mRequests;
    }

    static constexpr const char* version0 =
        R"({"connectionId":"a+b","availableTransports":[{"transport":"WebSockets"},{"transport":"LongPolling"}]})";

private:
    // The caller must hold mMutex already. Waking the held poll brings its request back to Answer,
    // which then finds the bytes.
    void Queue(const std::string& bytes) {
        mOutbox += bytes;
        if (mPoll) mPoll->Wake();
    }

    HttpServer::Reply Answer(const HttpServer::Request& request) {
        std::lock_guard lock(mMutex);
        // A held request comes here again when its hold ends. If a newer poll or negotiation has
        // taken its place, it must not take bytes meant for that one.
        if (request.endedHold && request.endedHold != mPoll) return {.status = 204};
        auto bearer = request.headers.find("authorization");
        mRequests.push_back(request.method + " " + request.path + "?" + request.query + " " +
                            (bearer == request.headers.end() ? "" : bearer->second));
        if (request.path.ends_with("/negotiate")) {
            // A negotiation begins a new session: bytes and polls left from the last one are
            // dropped.
            mIsFirstPoll = true;
            mPoll = nullptr;
            mOutbox.clear();
            return {.body = mNegotiations.contains(request.path) ? mNegotiations[request.path] : version0};
        }
        for (auto& json : HubReader().Read(request.body)) {
            auto call = FromJson<HubMessage>(json);
            // Type 0 is taken for the handshake and gets an empty object; other messages get a
            // completion with their own id.
            Queue(call.type == 0 ? "{}\x1E" : HubMessage{HubMessage::completion, call.invocationId}.Frame());
        }
        // The first GET of a session returns empty at once. The order of the conditions matters: a
        // POST must not use up the flag.
        if (request.method != "GET" || std::exchange(mIsFirstPoll, false)) return {};
        if (!mOutbox.empty()) return {.body = std::exchange(mOutbox, {})};
        return {.hold = mPoll = std::make_shared<HttpServer::Hold>(std::chrono::seconds(20))};
    }

    std::mutex mMutex;
    std::map<std::string, std::string> mNegotiations;
    std::vector<std::string> mRequests;
    std::string mOutbox;
    std::shared_ptr<HttpServer::Hold> mPoll;
    bool mIsFirstPoll = true;
    // Declared last, so it starts after the state that Answer uses and ends before it.
    HttpServer mServer{[this](const HttpServer::Request& request) { return Answer(request); }};
};
