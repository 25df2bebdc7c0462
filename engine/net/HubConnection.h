// A client of a SignalR hub: its JSON protocol over long polling. The client calls methods of the hub, and the hub calls
// the handlers that were registered with On(). Everything runs on the main thread, inside HttpClient::Poll().
//
// A lost connection is negotiated anew after 0, 2, 10 and 30 seconds, and then given up. The waiting poll counts as a
// pending request only while the hub owes an answer, so a stepped run waits for answers but not for other players.
// Addresses may hold secrets and are never logged.
#pragma once

#include <map>

#include "engine/net/Http.h"
#include "engine/net/HubProtocol.h"
#include "engine/observe/Event.h"
#include "engine/time/Scope.h"

class HubConnection {
public:
    struct Options {
        // Returns the hub's address. Called before each attempt to connect.
        std::function<std::string()> address;
        // Whether this address, or one that the hub redirects to, may be used.
        std::function<bool(const std::string&)> mayUse = [](auto&) { return true; };
    };
    using Handler = std::function<void(const std::vector<JsonValue>& arguments)>;
    // Called with no value on success; otherwise with the hub's error or the reason why the connection was lost.
    using Completion = Callback<const std::optional<std::string>&>;

    HubConnection(HttpClient& http, Options options) : mHttp(http), mOptions(std::move(options)) {}
    ~HubConnection();

    // Begins to connect now, unless it is connected or an attempt is under way.
    void Start();
    // Ends the connection and tells the hub. It makes no further attempts.
    void Close();
    bool IsConnected() const { return mState == State::connected; }

    // A handler that throws loses only its own message.
    void On(const std::string& target, Handler handler) { mHandlers[target] = std::move(handler); }
    // Calls a method of the hub. Calls arrive in the order in which they were made. Without a connection the call fails
    // at once.
    void Invoke(const std::string& target, std::vector<JsonValue> arguments, Completion done = {});

    // Raised after each handshake, and when a connection that had completed its handshake ends.
    Event<void()> connected, disconnected;

private:
    enum class State { closed, waitingToRetry, negotiating, handshaking, connected };

    // The state of one attempt to connect. It is discarded with the attempt.
    struct Link {
        std::string url;  // with the connection's token; empty until the negotiation has ended
        std::string accessToken;
        int redirects = 0;
        double connectedAt = 0;
        HubReader reader;
        HttpCall poll, post;
        bool hasPolled = false;
        std::string outbox;
        int64_t lastDeliveredId = 0;         // the id of the last call that the hub has received
        std::map<int64_t, Completion> owed;  // calls awaiting completion, by invocation id
    };

    void Connect();
    void Negotiate(const std::string& address);
    void TakeNegotiation(const std::string& address, const HttpResult& result);

    void Poll();
    void TakePoll(const HttpResult& result, int64_t deliveredBefore);
    void TakeHandshake(const std::string& json);
    void TakeMessage(const HubMessage& message);
    void Complete(int64_t id, const std::optional<std::string>& error);
    void UpdateAwaited();
    void Post();

    HttpRequest Request(std::string method, std::string url) const;
    HttpCall Send(HttpRequest request, HttpCallback callback);
    void Lose(const std::string& reason);
    void End(State next, const std::string& reason);
    void DropLink();
    Task<> Retry(double seconds);

    HttpClient& mHttp;
    Options mOptions;
    std::map<std::string, Handler> mHandlers;

    State mState = State::closed;
    size_t mRetries = 0;
    int64_t mLastId = 0;
    Link mLink;
    // Owns the callbacks of the link's requests, and the wait for the next attempt.
    Scope mAttempt{[] { return std::string("the hub connection"); }};
};
