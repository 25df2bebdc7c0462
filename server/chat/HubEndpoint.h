// The server's end of SignalR connections over long polling: negotiation, polls, handshake and framing. It knows nothing of
// chat; a subclass says who may connect and what the calls do. Its caller lets in one request at a time.
//
// Everything that a client can make it keep is bounded. A client that breaks the protocol, or doesn't fetch its messages,
// loses its connection.
#pragma once

#include <list>

#include "engine/net/HttpServer.h"
#include "engine/net/HubProtocol.h"
#include "game/util/Enums.h"

// Thrown by a method of the hub: the call is completed with this error, and the connection goes on.
struct HubRefusal : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// What the hub's methods know of a connected client.
struct HubClient {
    int64_t uid = 0;
    eLocale locale = eLocale::none;  // none until the client has registered
    int64_t clan_uid = 0;            // the clan whose channel it has joined
};

class HubEndpoint {
public:
    // Each connection holds at most one poll, so that most of the HTTP server's connections stay free for game calls.
    static constexpr size_t maxConnections = 48, maxConnectionsOfPlayer = 4;
    static constexpr size_t maxMessageBytes = 8 << 10, maxBodyBytes = 256 << 10, maxOutboxBytes = 512 << 10;
    static constexpr std::chrono::seconds pollTime{20};
    // A client that hasn't polled for so long is dropped.
    static constexpr int64_t silentSeconds = 60;

    virtual ~HubEndpoint() = default;

    // `now` is the server's time in seconds.
    HttpServer::Reply Negotiate(const HttpServer::Request& request, int64_t now);
    // Answers the GET, POST and DELETE of a negotiated connection.
    HttpServer::Reply Answer(const HttpServer::Request& request, int64_t now);

protected:
    class Connection : public HubClient {
    public:
        // Queues a call of one of the client's methods, and wakes its poll.
        void Push(const std::string& target, const std::string& argument);

    private:
        friend class HubEndpoint;
        void Send(const std::string& bytes);
        // What is queued is still delivered; the poll after that gets the status 204.
        void End();
        void WakePoll();

        std::string mTicket, mToken;
        bool mHasPolled = false, mHasHandshake = false, mHasEnded = false;
        int64_t mLastPoll = 0;
        std::weak_ptr<HttpServer::Hold> mPoll;  // expired while no poll waits
        HubReader mReader;
        std::string mOutbox;
    };

    // The uid of the player to whom a ticket belongs; 0 when it isn't valid.
    virtual int64_t Identify(const std::string& ticket) = 0;
    // Runs a method. Throws HubRefusal, or JsonError for arguments of the wrong kind.
    virtual void Invoke(Connection& caller, const std::string& target, const std::vector<JsonValue>& arguments) = 0;

    std::list<Connection> mConnections;  // the oldest first

private:
    void DropSilent(int64_t now);
    void MakeRoomFor(int64_t uid);
    HttpServer::Reply Poll(Connection& connection, const HttpServer::Request& request);
    HttpServer::Reply Receive(Connection& connection, const std::string& body);
    void TakeHandshake(Connection& connection, const std::string& json);
    void TakeMessage(Connection& connection, const HubMessage& message);
    void CloseWithError(Connection& connection, const std::string& error);
};
