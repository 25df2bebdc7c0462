// HTTP requests that never hold up the frame. The client has no thread of its own: all work is done in Poll(), which
// the frame calls, and so every callback runs on the main thread, never inside Send().
//
// Certificates are checked. Redirects are followed only to other http and https addresses, and a request that began with
// https stays with https. Nothing of a request is logged or part of an error text but the names of its host and file.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct HttpRequest {
    std::string url;             // absolute
    std::string method = "GET";  // or "POST" or "DELETE"
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;

    std::chrono::milliseconds timeout{30'000};    // for the whole request; 0 waits as long as bytes arrive
    std::chrono::milliseconds connectTimeout{0};  // for connecting; 0 leaves it to the other time limits
    // Applies when `timeout` is 0: how long connecting may take, and how long the transfer may stay below a kilobyte a
    // second.
    std::chrono::seconds patience{30};
    // A longer body is an error. This is far above any answer of a game server.
    std::int64_t maxBytes = 256 << 20;

    // Closes kept connections that are older than a second, and opens a new one. When a server or proxy answers twice, the
    // later requests on the same connection get the answers of the ones before them.
    bool avoidsOldConnections = false;

    // With a path, the request is a download: the body is written there while it arrives. Only a whole body with a
    // status of success counts as finished; after anything else no file is left.
    std::filesystem::path file;

    // A PEM file of the certificates to trust, in place of the system's.
    std::filesystem::path trustedCertificates;
};

// Whether the address begins with http:// or https://.
bool IsHttpAddress(std::string_view url);
// Whether the address begins with https:// or wss://.
bool IsEncryptedAddress(std::string_view url);

enum class HttpOutcome { Finished, Error, TimedOut, Aborted };

struct HttpResult {
    HttpOutcome outcome = HttpOutcome::Finished;
    int status = 0;  // 0 if no answer came
    std::string body;
    std::string error;           // why it isn't finished, for the log
    bool isDiskAtFault = false;  // the download arrived, but couldn't be written to disk

    // Whether the server answered with success.
    bool Ok() const { return outcome == HttpOutcome::Finished && status / 100 == 2; }
};

using HttpCallback = std::function<void(HttpResult)>;

// A handle to watch or cancel a request. The request goes on if the handle is dropped.
class HttpCall {
public:
    HttpCall() = default;

    // Ends the request: its callback gets `Aborted` at the next poll.
    void Cancel();

    // Whether its callback is still to come.
    bool IsPending() const;

    // Sets whether the request counts in HttpClient::Pending(), which it does by default. An idle long poll doesn't
    // count, so that a stepped run doesn't wait for it.
    void SetAwaited(bool isAwaited);

    // Bytes of the body so far, and how many there will be: 0 until that is known.
    std::int64_t Received() const;
    std::int64_t Total() const;

private:
    friend class HttpClient;
    struct State;
    std::shared_ptr<State> mState;
};

class HttpClient {
public:
    HttpClient();
    // Aborts all open requests without calling their callbacks.
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;

    // Starts a request. The callback comes from a later Poll(), whatever happens.
    HttpCall Send(HttpRequest request, HttpCallback callback);

    // Advances all requests and calls back for those that have ended. Blocks for up to `wait` if nothing happens.
    void Poll(std::chrono::milliseconds wait = {});

    // While set, a POST is sent only after the one before it has ended. For runs that must repeat exactly.
    void SetPostsInOrder(bool isInOrder);

    // How many callbacks of awaited requests are still to come.
    int Pending() const;

private:
    struct Engine;
    std::shared_ptr<Engine> mEngine;  // shared, because a callback may destroy the client
};
