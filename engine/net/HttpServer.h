// A small HTTP server: one handler answers every request, one after another on the server's own thread, so that what
// the handler alone touches needs no lock. Replies can be made slow or broken, to see how a client takes that.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

class HttpServer {
public:
    // Lets a request wait without holding up the others. A handler that has no answer yet puts one into its reply. It is
    // asked again, with the same request, once Wake() has been called or the time is over.
    class Hold {
    public:
        explicit Hold(std::chrono::milliseconds longest) : longest(longest) {}
        const std::chrono::milliseconds longest;

        // May be called from any thread, and at any time.
        void Wake();
        // Used by the server: sets the function that Wake() calls. It is called at once if the hold has been woken
        // already.
        void OnWake(std::function<void()> notify);

    private:
        std::mutex mMutex;
        bool mIsWoken = false;
        std::function<void()> mNotify;
    };

    struct Request {
        std::string method;
        std::string path;                            // decoded, without the query
        std::string query;                           // as it came
        std::map<std::string, std::string> headers;  // names in lower case
        std::string body;
        std::shared_ptr<Hold> endedHold = {};  // set when the handler is called again after a hold
    };

    struct Reply {
        int status = 200;
        std::string body;
        std::map<std::string, std::string> headers = {};
        // Sent in place of the body, and read only as fast as the client takes it.
        std::filesystem::path file = {};

        std::chrono::milliseconds delay{0};         // before the first byte
        std::chrono::milliseconds pause{0};         // after each 4096 bytes
        std::optional<std::size_t> cutBodyAt = {};  // closes the connection after this many bytes
        bool hangUp = false;                        // closes the connection without an answer

        std::shared_ptr<Hold> hold = {};  // nothing is sent yet, and the other fields don't count
    };

    // An exception becomes status 500 and a line in the log.
    using Handler = std::function<Reply(const Request&)>;

    struct Options {
        std::string address = "127.0.0.1";
        std::uint16_t port = 0;  // 0 picks a free port
        std::size_t bodyLimit = 8 << 20;
        // Together with the size limit of a body, this bounds the memory. A connection beyond the limit replaces the
        // one that has kept the server waiting longest, for its request or for reading the reply, or waits itself.
        std::size_t maxConnections = 128;
        std::chrono::milliseconds timeout{30'000};  // for a silent or stuck connection
    };

    // Listens once this returns. Throws if the port is taken.
    explicit HttpServer(Handler handler) : HttpServer(std::move(handler), Options()) {}
    HttpServer(Handler handler, Options options);
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;

    std::uint16_t Port() const;

    // Stops accepting requests and gives started replies two seconds to finish. Must not be called from a handler.
    void Stop();

private:
    struct Engine;
    std::unique_ptr<Engine> mEngine;
};
