/*
 * Runs an HTTP/1.1 server on one thread that drives an io_context. The acceptor only watches for
 * newcomers; AdmitAll() then takes them in, if need be after closing the connection that has idled
 * longest. Each Connection goes round a loop of asynchronous steps: Read, OnRead, Answer, Send,
 * SendOn for each piece, OnSent and Read again. A held request leaves that loop in Wait() and
 * comes back through Answer(). Connections are owned by the handlers of their pending operations,
 * and the engine keeps only weak pointers. Wake() and Stop(), which come from other threads, post
 * their work to the server's thread.
 */
#include "engine/net/HttpServer.h"

#include <fmt/format.h>
#include <poll.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <fstream>
#include <future>
#include <thread>
#include <vector>

#include "engine/device/Bytes.h"
#include "engine/device/Log.h"
#include "engine/reflect/Letters.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using boost::system::error_code;
using tcp = asio::ip::tcp;

namespace {

constexpr std::size_t kPiece = 64 << 10;  // bytes that are sent at once
constexpr std::size_t kSlowPiece = 4096;  // the same between two pauses of a slow reply
// How long a connection may keep the server waiting before it has to make room for others.
constexpr std::chrono::milliseconds kGrace{250};
// Between two looks for room.
constexpr std::chrono::milliseconds kRest{10};

using Time = std::chrono::steady_clock::time_point;

// One connection: reads a request, answers it and goes on with the next, until either side has enough.
// It lives as long as an operation of it is under way.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    // Handler and options are kept by reference. The Engine declares them ahead of its io_context,
    // so they outlive it and the pending handlers that own the connections.
    Connection(tcp::socket socket, const HttpServer::Handler& handler, const HttpServer::Options& options)
        : mStream(std::move(socket)), mTimer(mStream.get_executor()), mHandler(handler), mOptions(options) {}

    // A hold is left here only if the io_context was destroyed before the timer's handler ran.
    // Others may still own the hold, and a later Wake() must not post to an executor that is gone.
    ~Connection() {
        if (mHold) mHold->OnWake(nullptr);
    }

    // A parser serves for one message, so each request gets a new one. mBuffer is kept, because it
    // may already hold the start of the next request. The time limit also ends a connection that
    // idles between requests.
    void Read() {
        mWaitsSince = std::chrono::steady_clock::now();
        mParser.emplace();
        mParser->body_limit(mOptions.bodyLimit);
        mStream.expires_after(mOptions.timeout);
        http::async_read(mStream, mBuffer, *mParser,
                         [self = shared_from_this()](error_code error, std::size_t) { self->OnRead(error); });
    }

    // Closes at once between two requests, else after the reply that is being sent.
    void Stop() {
        // A request that is held or delayed isn't being sent yet, so it is dropped: Close()
        // cancels its timer, whose handler then finds the socket closed.
        mLast = true;
        if (!mSending) Close();
    }

    // Closes at once, whatever it does.
    void Close() {
        mTimer.cancel();
        mStream.close();
    }

    // Since when it waits for the client, to send a request or to read the reply; the end of time while it is busy.
    Time WaitsSince() const { return mWaitsSince; }

private:
    void OnRead(error_code error) {
        mWaitsSince = Time::max();
        if (!error) return Answer(TakeRequest());
        // Only a message that breaks the rules of HTTP or a size limit gets an answer. Network
        // errors, a timeout and a client that has hung up just end the connection.
        bool isHttp = error.category() == make_error_code(http::error::bad_method).category();
        if (!isHttp || error == http::error::end_of_stream || error == http::error::partial_message) return Close();
        mLast = true;
        Send({.status = error == http::error::body_limit ? 413 : error == http::error::header_limit ? 431 : 400});
    }

    HttpServer::Request TakeRequest() {
        auto message = mParser->release();
        if (!message.keep_alive()) mLast = true;

        HttpServer::Request request;
        request.method = std::string(message.method_string());
        std::string target(message.target());
        // The query is split off before decoding, so an encoded question mark stays in the path:
        // /a%3Fb?x=1 gives the path /a?b and the query x=1.
        auto question = target.find('?');
        request.path = UrlDecode(target.substr(0, question));
        if (question != std::string::npos) request.query = target.substr(question + 1);
        for (const auto& field : message) {
            request.headers[LowerCase(std::string(field.name_string()))] = std::string(field.value());
        }
        request.body = std::move(message.body());
        return request;
    }

    // Runs for a new request and again after a hold. The file is opened within the try block, so a
    // missing one becomes status 500 while no header has been sent yet.
    void Answer(HttpServer::Request request) {
        HttpServer::Reply reply;
        try {
            reply = mHandler(request);
            if (!reply.file.empty()) Open(reply.file);
        } catch (const std::exception& failure) {
            Log::Error("answering {} {} failed: {}", request.method, request.path, failure.what());
            reply = {.status = 500};
        }
        if (reply.hold) return Wait(std::move(request), std::move(reply.hold));
        if (reply.hangUp) return Close();
        mTimer.expires_after(reply.delay);
        mTimer.async_wait([self = shared_from_this(), reply = std::move(reply), isHead = request.method == "HEAD"](
                              error_code) mutable { self->Send(std::move(reply), isHead); });
    }

    void Open(const std::filesystem::path& file) {
        mFileLeft = std::filesystem::file_size(file);
        mFile = std::ifstream(file, std::ios::binary);
        if (!mFile) throw std::runtime_error(file.string() + " can't be read");
    }

    // The wait ends in the timer's handler, whether the time runs out, Wake() cancels the timer or
    // Close() does. After Close() the socket is no longer open, and the request isn't answered
    // again.
    void Wait(HttpServer::Request request, std::shared_ptr<HttpServer::Hold> hold) {
        mHold = std::move(hold);
        mTimer.expires_after(mHold->longest);
        mTimer.async_wait([self = shared_from_this(), request = std::move(request)](error_code) mutable {
            request.endedHold = std::exchange(self->mHold, nullptr);
            request.endedHold->OnWake(nullptr);
            if (self->mStream.socket().is_open()) self->Answer(std::move(request));
        });
        // Wake() may come from another thread, so it only posts, and the timer is touched on the
        // server's thread. With a weak pointer, a hold that is kept elsewhere doesn't keep the
        // connection alive.
        mHold->OnWake([executor = mStream.get_executor(), weak = weak_from_this(), woken = mHold.get()] {
            asio::post(executor, [weak, woken] {
                // The time may have run out meanwhile, and the timer be in other use.
                if (auto self = weak.lock(); self && self->mHold.get() == woken) self->mTimer.cancel();
            });
        });
    }

    void Send(HttpServer::Reply reply, bool isHead = false) {
        if (!mStream.socket().is_open()) return;
        std::string reason(http::obsolete_reason(static_cast<http::status>(reply.status)));
        // Content-Length states the full length, and `sent` is how much of it really follows. With
        // a body of 100 bytes and cutBodyAt 40, the client is promised 100 and gets 40; for HEAD
        // it gets none. A cut beyond the end is limited to the length.
        std::size_t length = reply.file.empty() ? reply.body.size() : mFileLeft;
        std::size_t sent = isHead ? 0 : std::min(length, reply.cutBodyAt.value_or(length));
        mOutput = fmt::format("HTTP/1.1 {} {}\r\nContent-Length: {}\r\n", reply.status, reason, length);
        if (mLast) mOutput += "Connection: close\r\n";
        for (const auto& [name, value] : reply.headers) mOutput += name + ": " + value + "\r\n";
        mOutput += "\r\n";
        if (reply.file.empty()) mOutput.append(reply.body, 0, sent);
        mFileLeft = reply.file.empty() ? 0 : sent;
        if (reply.cutBodyAt) mLast = true;
        mSent = 0;
        mSending = true;
        SendOn(reply.pause);
    }

    void SendOn(std::chrono::milliseconds pause) {
        if (mSent == mOutput.size()) ReadFile();
        // With a pause, 10,000 bytes go out as 4096, 4096 and 1808, and the pause comes after the
        // first two.
        auto piece = std::min(mOutput.size() - mSent, pause.count() ? kSlowPiece : kPiece);
        mWaitsSince = std::chrono::steady_clock::now();
        // The limit starts anew for each piece, so a slow client is cut off only if a single piece
        // takes too long.
        mStream.expires_after(mOptions.timeout);
        asio::async_write(mStream, asio::buffer(mOutput.data() + mSent, piece),
                          [self = shared_from_this(), pause](error_code error, std::size_t count) {
                              error ? self->Close() : self->OnPieceSent(count, pause);
                          });
    }

    void OnPieceSent(std::size_t count, std::chrono::milliseconds pause) {
        mWaitsSince = Time::max();
        mSent += count;
        if (mSent == mOutput.size() && mFileLeft == 0) return OnSent();
        if (pause.count() == 0) return SendOn(pause);
        mTimer.expires_after(pause);
        mTimer.async_wait([self = shared_from_this(), pause](error_code) { self->SendOn(pause); });
    }

    // Takes the next piece of the file for sending.
    void ReadFile() {
        mOutput.resize(std::min(mFileLeft, kPiece));
        mFileLeft -= mOutput.size();
        mSent = 0;
        // If the file has shrunk since Open(), the promised length can't be kept. The write that
        // SendOn() starts next then fails on the closed socket.
        if (!mFile.read(mOutput.data(), std::streamsize(mOutput.size()))) Close();
        if (mFileLeft == 0) mFile.close();
    }

    void OnSent() {
        mSending = false;
        if (!mLast) return Read();
        if (mParser->is_done()) return Close();
        // Closing with unread bytes would take the reply back: the other side is told and heard out.
        error_code none;
        mStream.socket().shutdown(tcp::socket::shutdown_send, none);
        // Drain() doesn't renew this limit, so a client that goes on sending is heard for one
        // second in all.
        mStream.expires_after(std::chrono::seconds(1));
        Drain();
    }

    void Drain() {
        mBuffer.clear();
        mStream.async_read_some(mBuffer.prepare(1 << 16), [self = shared_from_this()](error_code error, std::size_t) {
            error ? self->Close() : self->Drain();
        });
    }

    beast::tcp_stream mStream;
    beast::flat_buffer mBuffer;
    std::optional<http::request_parser<http::string_body>> mParser;
    asio::steady_timer mTimer;
    std::shared_ptr<HttpServer::Hold> mHold;  // while a request waits

    Time mWaitsSince;
    std::string mOutput;
    std::size_t mSent = 0;
    bool mSending = false;
    std::ifstream mFile;        // follows mOutput
    std::size_t mFileLeft = 0;  // bytes
    bool mLast = false;         // no further request on this connection

    const HttpServer::Handler& mHandler;
    const HttpServer::Options& mOptions;
};

}  // namespace

void HttpServer::Hold::Wake() {
    // mNotify runs under the lock, so it must not call back into the hold. In return, once
    // OnWake(nullptr) has returned, the earlier function is neither running nor called again.
    std::lock_guard lock(mMutex);
    if (!std::exchange(mIsWoken, true) && mNotify) mNotify();
}

void HttpServer::Hold::OnWake(std::function<void()> notify) {
    std::lock_guard lock(mMutex);
    mNotify = std::move(notify);
    if (mIsWoken && mNotify) mNotify();
}

struct HttpServer::Engine {
    Handler handler;
    Options options;
    asio::io_context io{1};
    tcp::acceptor acceptor{io};
    asio::steady_timer rest{io};
    std::uint16_t port = 0;
    std::vector<std::weak_ptr<Connection>> connections;
    std::promise<void> ended;
    std::thread thread;

    void Listen() {
        tcp::endpoint place(asio::ip::make_address(options.address), options.port);
        acceptor.open(place.protocol());
        acceptor.set_option(asio::socket_base::reuse_address(true));
        error_code failure;
        acceptor.bind(place, failure);
        if (failure) {
            throw std::runtime_error(fmt::format("can't listen on port {}: {}", options.port, failure.message()));
        }
        acceptor.listen();
        // If the newcomer has left meanwhile, accept() in Admit() then returns an error instead of
        // blocking the thread.
        acceptor.non_blocking(true);
        port = acceptor.local_endpoint().port();
    }

    // Looks at newcomers only once there is one, so that nobody makes room in vain.
    void Accept() {
        acceptor.async_wait(tcp::acceptor::wait_read, [this](error_code) { AdmitAll(); });
    }

    void AdmitAll() {
        if (!acceptor.is_open()) return;
        while (HasNewcomer()) {
            if (Admit()) continue;
            // A closed connection still counts until its cancelled handlers have run and released
            // it. The timer gives them that turn before the next try, even with a wait of zero.
            rest.expires_after(MakeRoom() ? kRest.zero() : kRest);
            return rest.async_wait([this](error_code) { AdmitAll(); });
        }
        Accept();
    }

    bool HasNewcomer() {
        pollfd listening{.fd = acceptor.native_handle(), .events = POLLIN, .revents = 0};
        return poll(&listening, 1, 0) > 0;
    }

    // False when there is no room, or the system has no file handle left.
    bool Admit() {
        std::erase_if(connections, [](const auto& connection) { return connection.expired(); });
        if (connections.size() >= options.maxConnections) return false;
        error_code error;
        tcp::socket socket = acceptor.accept(error);
        if (error) return false;
        auto connection = std::make_shared<Connection>(std::move(socket), handler, options);
        connections.push_back(connection);
        connection->Read();
        return true;
    }

    // Closes the connection that has waited for its client longest; false when all are busy or new.
    bool MakeRoom() {
        std::shared_ptr<Connection> idlest;
        for (const auto& weak : connections) {
            auto connection = weak.lock();
            if (connection && (!idlest || connection->WaitsSince() < idlest->WaitsSince())) idlest = connection;
        }
        // A busy connection reports the end of time and so is never closed here. One that has
        // waited 300 ms may go, one that has waited 100 ms stays.
        if (!idlest || idlest->WaitsSince() > std::chrono::steady_clock::now() - kGrace) return false;
        idlest->Close();
        return true;
    }

    void StopListening() {
        acceptor.close();
        for (const auto& weak : connections) {
            if (auto connection = weak.lock()) connection->Stop();
        }
    }
};

HttpServer::HttpServer(Handler handler, Options options) : mEngine(std::make_unique<Engine>()) {
    mEngine->handler = std::move(handler);
    mEngine->options = std::move(options);
    // Listen() runs on the caller's thread, so that its exception reaches the caller. Accept()
    // comes before run(), which would return at once if it had no work.
    mEngine->Listen();
    mEngine->Accept();
    mEngine->thread = std::thread([engine = mEngine.get()] {
        engine->io.run();
        engine->ended.set_value();
    });
}

HttpServer::~HttpServer() {
    Stop();
}

std::uint16_t HttpServer::Port() const {
    return mEngine->port;
}

void HttpServer::Stop() {
    // Lets the destructor follow an earlier Stop(): the thread is joined by then, and the future
    // can be taken only once.
    if (!mEngine->thread.joinable()) return;
    asio::post(mEngine->io, [engine = mEngine.get()] { engine->StopListening(); });
    // io.stop() drops the replies that aren't finished by then. A handler that is still running is
    // waited for by join().
    if (mEngine->ended.get_future().wait_for(std::chrono::seconds(2)) != std::future_status::ready) mEngine->io.stop();
    mEngine->thread.join();
}
