/*
 * Tests the HTTP client and server against each other, and each against a peer written by hand
 * where a well-behaved one would not show the problem. The fixture holds a folder, a server for
 * its files and a client, and work on a request advances as the test polls the client. Ask sends
 * one request and polls until its callback has come. OneHttpsAnswer, RawClient and a bare
 * listening socket play the peers that refuse, stall or repeat themselves.
 */
#include "engine/net/Http.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/resource.h>
#include <unistd.h>

#include <thread>

#include "engine/device/Log.h"
#include "tests/support/FileServer.h"
#include "tests/support/OwnPort.h"
#include "tests/support/TempFolder.h"

using namespace std::chrono_literals;
using testing::HasSubstr;

class HttpTest : public testing::Test {
protected:
    // Polls until every callback has come.
    void Finish() {
        // The deadline turns a request that never ends into a failed check instead of a test that
        // hangs.
        auto end = std::chrono::steady_clock::now() + 20s;
        while (client->Pending() && std::chrono::steady_clock::now() < end) client->Poll(10ms);
        EXPECT_EQ(client->Pending(), 0);
    }

    // The callback writes to locals of this method, so Finish has to see it through before the
    // return. It must come from a poll and exactly once.
    HttpResult Ask(HttpRequest request) {
        HttpResult result;
        int calls = 0;
        client->Send(std::move(request), [&](HttpResult answer) { result = std::move(answer), calls++; });
        EXPECT_EQ(calls, 0) << "called back inside Send";
        Finish();
        EXPECT_EQ(calls, 1);
        return result;
    }

    TempFolder folder;
    // Members are destroyed in reverse order: the client ends first, then the server, and the
    // folder that it serves goes last.
    FileServer server{folder.Path()};
    std::unique_ptr<HttpClient> client = std::make_unique<HttpClient>();
};

TEST_F(HttpTest, SendsAndReceivesAnyBytes) {
    // The handler is registered under the decoded path but sees the query undecoded, as "a=b%20c".
    // Header names reach it in lower case.
    server.On("/echo me", [](const HttpServer::Request& request) {
        return HttpServer::Reply{.status = 201,
                                 .body = request.method + request.query + request.headers.at("x-token") + request.body};
    });
    std::string bytes(3'000'000, '\0');
    // Covers every byte value, and i / 256 shifts the pattern by one after each 256 bytes. Byte 0
    // is 0 and byte 256 is 1, so a block that is lost or misplaced shows.
    for (std::size_t i = 0; i < bytes.size(); i++) bytes[i] = static_cast<char>(i * 7 + i / 256);

    auto result = Ask({.url = server.Url("/echo%20me?a=b%20c"),
                       .method = "POST",
                       .body = bytes,
                       .headers = {{"X-Token", "secret"}, {"Content-Type", "application/octet-stream"}}});
    EXPECT_TRUE(result.Ok());
    EXPECT_EQ(result.status, 201);
    EXPECT_EQ(result.body, "POSTa=b%20csecret" + bytes);
}

TEST_F(HttpTest, APostWhoseAnswerIsLostIsNotSentAgainButOneThatIsRedirectedIs) {
    server.On("/echo", [](auto& request) { return HttpServer::Reply{.body = request.body}; });
    // Status 307 asks for the same method and body at the new place, so "sword" has to be sent a
    // second time.
    server.Serve("/moved", {.status = 307, .headers = {{"Location", "/echo"}}});
    server.Serve("/buy", {.hangUp = true});
    // This leaves a connection open, and only on such a one does the library repeat a request.
    EXPECT_EQ(Ask({.url = server.Url("/moved"), .method = "POST", .body = "sword"}).body, "sword");
    EXPECT_EQ(Ask({.url = server.Url("/buy"), .method = "POST", .body = "sword"}).outcome, HttpOutcome::Error);
    EXPECT_EQ(server.Count("/buy"), 1);
}

TEST_F(HttpTest, TellsHowARequestEnded) {
    server.Serve("/fine", {.body = "fine"});
    server.Serve("/broken", {.status = 500, .body = "sorry"});
    server.Serve("/slow", {.delay = 1min});
    server.Serve("/cut", {.body = "only half of this", .cutBodyAt = 8});
    server.Serve("/rude", {.hangUp = true});
    server.Serve("/moved", {.status = 302, .headers = {{"Location", "/fine"}}});
    server.Serve("/circle", {.status = 302, .headers = {{"Location", "/circle"}}});
    server.Serve("/escape", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});

    // The expected status is that of the last answer whose head arrived. A body that was cut keeps
    // its 200 and a refused redirect its 302, while 0 means that no answer came. The body is
    // handed over only if the request finished.
    const struct {
        std::string url;
        HttpOutcome outcome;
        int status;
        std::string body;
        std::chrono::milliseconds timeout = 1min;
    } cases[] = {
        {server.Url("/fine"), HttpOutcome::Finished, 200, "fine"},
        {server.Url("/broken"), HttpOutcome::Finished, 500, "sorry"},
        {server.Url("/slow?token=secret"), HttpOutcome::TimedOut, 0, "", 300ms},
        {server.Url("/cut"), HttpOutcome::Error, 200, ""},
        {server.Url("/rude"), HttpOutcome::Error, 0, ""},
        {server.Url("/moved"), HttpOutcome::Finished, 200, "fine"},
        {server.Url("/circle"), HttpOutcome::Error, 302, ""},
        {server.Url("/escape"), HttpOutcome::Error, 302, ""},
        {"http://127.0.0.1:1/?token=secret", HttpOutcome::Error, 0, ""},
        // Too long for a name, so no name server is asked.
        {"http://" + std::string(64, 'x') + "/?token=secret", HttpOutcome::Error, 0, ""},
        {"file:///etc/hostname", HttpOutcome::Error, 0, ""},
        {"127.0.0.1/?token=secret", HttpOutcome::Error, 0, ""},
        {"http://a b/?token=secret", HttpOutcome::Error, 0, ""},
    };
    for (const auto& expected : cases) {
        auto result = Ask({.url = expected.url, .timeout = expected.timeout});
        SCOPED_TRACE(expected.url + ": " + result.error);
        EXPECT_EQ(result.outcome, expected.outcome);
        EXPECT_EQ(result.status, expected.status);
        EXPECT_EQ(result.body, expected.body);
        // An answer of 500 counts as finished and has no error text, because the server did
        // answer.
        EXPECT_EQ(result.error.empty(), expected.outcome == HttpOutcome::Finished);
        // Several addresses carry a token in their query, and error texts tend to end up in logs.
        EXPECT_THAT(result.error, Not(HasSubstr("secret")));
    }
    // A line break inside a value would start a second header, so the client must refuse to send
    // it.
    EXPECT_EQ(Ask({.url = server.Url("/fine"), .headers = {{"X", "a\r\nY: b"}}}).outcome, HttpOutcome::Error);
    // One visit came directly and one through /moved. The request with the broken header never got
    // there.
    EXPECT_EQ(server.Count("/fine"), 2);
}

TEST_F(HttpTest, CallbacksMayDoAnythingToTheClient) {
    server.Serve("/a", {.body = "a"});
    server.Serve("/slow", {.delay = 10s});

    // Send from a callback, and fail in one.
    std::string second;
    // The new request is sent before the callback throws, and the exception must neither leave
    // Poll nor keep the second answer from coming.
    client->Send({.url = server.Url("/a")}, [&](HttpResult) {
        client->Send({.url = server.Url("/a")}, [&](HttpResult result) { second = result.body; });
        throw std::runtime_error("broken handler");
    });
    {
        LogCapture log;
        Finish();
        EXPECT_TRUE(log.Has(LogLevel::Error, "broken handler"));
    }
    EXPECT_EQ(second, "a");

    HttpResult cancelled;
    auto call = client->Send({.url = server.Url("/slow")}, [&](HttpResult result) { cancelled = result; });
    client->Poll(50ms);
    EXPECT_TRUE(call.IsPending());
    call.Cancel();
    // Cancel only marks the request. It stays pending until a later poll calls back with Aborted.
    EXPECT_EQ(client->Pending(), 1);
    Finish();
    EXPECT_FALSE(call.IsPending());
    EXPECT_EQ(cancelled.outcome, HttpOutcome::Aborted);

    // Two requests end in one poll; the first callback destroys the client, and the second never comes.
    int calls = 0;
    // Each callback still uses its captures after the reset, so the function that is running must
    // not be destroyed together with the client.
    for (int i = 0; i < 2; i++) client->Send({.url = "nowhere"}, [&](HttpResult) { client.reset(), calls++; });
    client->Poll();
    EXPECT_EQ(calls, 1);
}

TEST_F(HttpTest, DownloadsToAFileAndTellsHowFar) {
    std::string bytes(1'000'000, '\0');
    // The value changes every 1000 bytes, so a piece that is missing or written twice is noticed
    // when the file is compared.
    for (std::size_t i = 0; i < bytes.size(); i++) bytes[i] = static_cast<char>(i / 1000);
    TempFolder::Write(folder / "big", bytes);
    TempFolder::Write(folder / "empty", "");

    // The folder "new" does not exist yet, so the download has to create it.
    auto target = folder / "new/copy";
    // Only the first part comes.
    server.Spoil([](HttpServer::Reply& reply) { reply.pause = 1min; });
    auto call = client->Send({.url = server.Url("/big"), .file = target}, [](HttpResult) {});
    while (call.IsPending() && !call.Received()) client->Poll(10ms);
    EXPECT_LT(call.Received(), 1'000'000);
    EXPECT_EQ(call.Total(), 1'000'000);
    // What the call reports as received must already be in the file, not in a buffer.
    EXPECT_EQ(std::filesystem::file_size(target), call.Received());
    call.Cancel();
    Finish();

    // An empty function takes the pause away, so the same file now comes whole.
    server.Spoil({});
    auto result = Ask({.url = server.Url("/big"), .file = target});
    EXPECT_TRUE(result.Ok()) << result.error;
    EXPECT_EQ(TempFolder::Read(target), bytes);

    // Even an answer without any bytes has to replace the older file of a million bytes.
    EXPECT_TRUE(Ask({.url = server.Url("/empty"), .file = target}).Ok());
    EXPECT_EQ(TempFolder::Read(target), "");
}

TEST_F(HttpTest, AFailedDownloadLeavesNoFile) {
    server.Serve("/whole", {.body = std::string(100'000, 'x')});
    server.Serve("/cut", {.body = std::string(100'000, 'x'), .cutBodyAt = 50'000});
    server.Serve("/half", {.body = std::string(200'000, 'x'), .pause = 1min});
    TempFolder::Write(folder / "file", "");

    // The targets fail in different ways: /dev/full opens but takes no bytes, one path has a plain
    // file as its parent, and one is itself a folder. The other cases fail on the server's side.
    const struct {
        std::string path;
        std::filesystem::path file;
        std::string error;
        std::chrono::milliseconds timeout = 1min;
    } cases[] = {
        {"/whole", "/dev/full", "No space left"},    {"/whole", folder / "file/below", "Not a directory"},
        {"/whole", folder.Path(), "Is a directory"}, {"/cut", folder / "copy", "50000 bytes"},
        {"/missing", folder / "copy", "404"},        {"/half", folder / "copy", "timed out", 300ms},
    };
    for (const auto& expected : cases) {
        auto result = Ask({.url = server.Url(expected.path), .timeout = expected.timeout, .file = expected.file});
        // When the answer goes to a file, a 404 counts as a failure too. Otherwise the error page
        // would be stored as if it were the content.
        EXPECT_NE(result.outcome, HttpOutcome::Finished);
        EXPECT_THAT(result.error, HasSubstr(expected.error));
        EXPECT_FALSE(std::filesystem::exists(folder / "copy")) << expected.path;
    }
    // Clearing up after a failure must not delete a target that is not a regular file.
    EXPECT_TRUE(std::filesystem::exists("/dev/full"));

    // An older file stays until new bytes arrive, and a client that ends takes its half file along.
    TempFolder::Write(folder / "copy", "old");
    Ask({.url = server.Url("/missing"), .file = folder / "copy"});
    EXPECT_EQ(TempFolder::Read(folder / "copy"), "old");
    // The callback fails the test if it is called at all, since a client that is destroyed gives
    // no more answers.
    auto call = client->Send({.url = server.Url("/half"), .file = folder / "copy"}, [](HttpResult) { FAIL(); });
    while (!call.Received()) client->Poll(10ms);
    // The handle goes before the client, so the file's removal can't depend on it.
    call = {};
    client.reset();
    EXPECT_FALSE(std::filesystem::exists(folder / "copy"));
}

// Answers one https request on localhost, with a certificate that it has signed itself.
class OneHttpsAnswer {
public:
    // The certificate names localhost as subject and issuer and is valid from an hour ago until an
    // hour from now. It is signed last, because the signature covers the fields set before.
    explicit OneHttpsAnswer(std::string answer) {
        X509_gmtime_adj(X509_getm_notBefore(mCertificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(mCertificate), 3600);
        X509_set_pubkey(mCertificate, mKey);
        auto* name = X509_get_subject_name(mCertificate);
        auto* host = reinterpret_cast<const unsigned char*>("localhost");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, host, -1, -1, 0);
        X509_set_issuer_name(mCertificate, name);
        X509_sign(mCertificate, mKey, EVP_sha256());
        SSL_CTX_use_certificate(mContext, mCertificate);
        SSL_CTX_use_PrivateKey(mContext, mKey);

        // The first call only binds and listens; the next one, in Serve, waits for a connection.
        // The system picks the port, so the address can be put together only after this.
        EXPECT_EQ(BIO_do_accept(mListener), 1);
        url = std::string("https://localhost:") + BIO_get_accept_port(mListener);
        mThread = std::thread([this, answer] { Serve(answer); });
    }
    ~OneHttpsAnswer() {
        // Serve returns after one connection, so a test has to connect once or this waits forever.
        // The thread must be done before the objects that it uses are freed.
        mThread.join();
        BIO_free(mListener);
        SSL_CTX_free(mContext);
        X509_free(mCertificate);
        EVP_PKEY_free(mKey);
    }

    void WriteCertificate(const std::filesystem::path& path) const {
        BIO* file = BIO_new_file(path.c_str(), "w");
        PEM_write_bio_X509(file, mCertificate);
        BIO_free(file);
    }

    std::string url;

private:
    void Serve(const std::string& answer) {
        BIO_do_accept(mListener);
        SSL* ssl = SSL_new(mContext);
        // Takes the accepted connection off the listener. The SSL object then owns it, and
        // SSL_free releases both.
        BIO* connection = BIO_pop(mListener);
        SSL_set_bio(ssl, connection, connection);
        char request[4096];
        // If the client rejects the certificate, the handshake fails and nothing is sent.
        if (SSL_accept(ssl) == 1 && SSL_read(ssl, request, sizeof request) > 0) {
            SSL_write(ssl, answer.data(), int(answer.size()));
        }
        SSL_free(ssl);
    }

    EVP_PKEY* mKey = EVP_EC_gen("P-256");
    X509* mCertificate = X509_new();
    SSL_CTX* mContext = SSL_CTX_new(TLS_server_method());
    BIO* mListener = BIO_new_accept("127.0.0.1:0");
    std::thread mThread;
};

TEST_F(HttpTest, RefusesACertificateThatNobodyVouchesFor) {
    OneHttpsAnswer https("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    // The client is given no certificate to trust, so the self-signed one has to fail.
    auto result = Ask({.url = https.url});
    EXPECT_EQ(result.outcome, HttpOutcome::Error);
    EXPECT_THAT(result.error, HasSubstr("certificate"));
}

TEST_F(HttpTest, AnHttpsRequestIsNotRedirectedIntoTheClear) {
    server.Serve("/clear", {.body = "overheard"});
    OneHttpsAnswer https("HTTP/1.1 307 Moved\r\nContent-Length: 0\r\nLocation: " + server.Url("/clear") + "\r\n\r\n");
    // The certificate is trusted here so that the handshake succeeds and the redirect alone is
    // left to cause the error. The status of 307 shows that the answer was read.
    https.WriteCertificate(folder / "own.pem");
    auto result = Ask({.url = https.url, .trustedCertificates = folder / "own.pem"});
    EXPECT_EQ(result.status, 307);
    EXPECT_EQ(result.outcome, HttpOutcome::Error);
}

TEST_F(HttpTest, TheServerDefendsItself) {
    HttpServer small([](const HttpServer::Request&) -> HttpServer::Reply { throw std::runtime_error("oops"); },
                     {.bodyLimit = 1000});
    // The %0A decodes to a newline. Written to the log as it is, it would begin a line that looks
    // like a separate entry.
    auto url = "http://127.0.0.1:" + std::to_string(small.Port()) + "/a%0Aforged?token=secret";
    LogCapture log;
    // A body of 1000 bytes is exactly at the limit and still reaches the handler, whose exception
    // becomes a 500.
    EXPECT_EQ(Ask({.url = url, .method = "POST", .body = std::string(1000, 'x')}).status, 500);
    EXPECT_TRUE(log.Has(LogLevel::Error, "oops"));
    EXPECT_FALSE(log.Has(LogLevel::Info, "secret"));
    EXPECT_FALSE(log.Has(LogLevel::Info, "\nforged"));
    // The refusal must reach the client even though it still has a large body to send.
    EXPECT_EQ(Ask({.url = url, .method = "POST", .body = std::string(200'000, 'x')}).status, 413);
    // The server holds its port, so a second one has to fail while it is constructed and name the
    // port in the message.
    auto takeSamePort = [&] { HttpServer([](auto&) { return HttpServer::Reply(); }, {.port = small.Port()}); };
    EXPECT_THAT(takeSamePort,
                testing::ThrowsMessage<std::runtime_error>(HasSubstr("port " + std::to_string(small.Port()))));
}

TEST_F(HttpTest, ADownloadThatStandsStillIsGivenUp) {
    server.Serve("/", {.body = std::string(100'000, 'x'), .pause = 1min});
    // The server pauses for a minute but patience is one second, so the wait ends long before the
    // rest could come. The part that did arrive is not passed on as a body.
    auto result = Ask({.url = server.Url(), .timeout = 0ms, .patience = 1s});
    EXPECT_EQ(result.outcome, HttpOutcome::TimedOut);
    EXPECT_EQ(result.body, "");
}

// A client that writes to the server by hand. It takes its file handle before it connects.
struct RawClient {
    int handle = socket(AF_INET, SOCK_STREAM, 0);
    ~RawClient() { close(handle); }

    // Returns void because ASSERT_EQ needs that. The receive timeout keeps Receive from blocking
    // for more than 10 seconds, and MSG_NOSIGNAL keeps a connection that the server has closed
    // from ending the process with a signal.
    void Send(uint16_t port, std::string_view text) {
        sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        timeval patience{.tv_sec = 10};
        setsockopt(handle, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        ASSERT_EQ(connect(handle, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
        send(handle, text.data(), text.size(), MSG_NOSIGNAL);
    }
    // Returns at most 100 bytes, enough for the status line. An error gives -1 and a closed
    // connection 0, and both become an empty string.
    std::string Receive() {
        char bytes[100];
        return {bytes, size_t(std::max<ssize_t>(recv(handle, bytes, sizeof bytes, 0), 0))};
    }
    // EAGAIN means that the connection is open with nothing to read. On a closed one recv returns
    // 0, which does not count as held.
    bool IsHeld() {
        char byte;
        return recv(handle, &byte, 1, MSG_DONTWAIT) < 0 && errno == EAGAIN;
    }
};

TEST_F(HttpTest, ClientsWhoLetTheServerWaitMakeRoomForOthers) {
    // More than memory could hold for all who ask for it.
    TempFolder::Write(folder / "huge", "");
    std::filesystem::resize_file(folder / "huge", 10'000'000'000);
    // Announces 1000 bytes but sends 4, so the server waits for the rest. The other request asks
    // for a huge file that its client does not read while the player waits for an answer.
    constexpr auto unfinished = "POST / HTTP/1.1\r\nContent-Length: 1000\r\n\r\nhalf";
    constexpr auto unread = "GET /huge HTTP/1.1\r\n\r\n";
    // The second round allows 100 connections, more than the 13 clients need, so there the
    // shortage of file handles is what forces the server to make room.
    for (auto [request, lacksHandles] : {std::pair(unfinished, false), {unfinished, true}, {unread, false}}) {
        SCOPED_TRACE(fmt::format("{}{}", request, lacksHandles ? "with few file handles" : ""));
        HttpServer small(
            [&](const HttpServer::Request& asked) {
                return asked.path == "/huge" ? HttpServer::Reply{.file = folder / "huge"} : HttpServer::Reply();
            },
            {.maxConnections = lacksHandles ? 100u : 4u});
        // The sockets are opened here, before the limit drops. New handles take the lowest free
        // number, so the player, declared last, has the highest of them.
        RawClient idlers[12], player;
        rlimit before{};
        getrlimit(RLIMIT_NOFILE, &before);
        // Leaves four numbers above the player's: if that is 30, the limit is 35 and 31 to 34
        // remain for the server. The hard limit stays as it was, so the old one can be restored.
        rlimit tight{rlim_t(player.handle) + 1 + 4, before.rlim_max};
        if (lacksHandles) setrlimit(RLIMIT_NOFILE, &tight);
        for (auto& idler : idlers) idler.Send(small.Port(), request);
        player.Send(small.Port(), "GET / HTTP/1.1\r\n\r\n");
        std::string answer = player.Receive();
        // Has to be counted before Stop, which would let go of the idlers in any case.
        auto held = std::ranges::count_if(idlers, &RawClient::IsHeld);
        small.Stop();
        // The limit holds for the whole process, so it is restored before anything else needs a
        // file. In the rounds that never lowered it this changes nothing.
        setrlimit(RLIMIT_NOFILE, &before);
        EXPECT_THAT(answer, HasSubstr("200 OK"));
        EXPECT_LT(held, 4);
    }
}

TEST_F(HttpTest, AStoppedServerFinishesWhatItSends) {
    server.Serve("/", {.body = std::string(20'000, 'x'), .pause = 20ms});
    server.Serve("/later", {.delay = 1min});
    HttpResult started, waiting;
    auto call = client->Send({.url = server.Url()}, [&](HttpResult result) { started = result; });
    client->Send({.url = server.Url("/later")}, [&](HttpResult result) { waiting = result; });
    while (!call.Received()) client->Poll(10ms);
    // Stop runs on a thread of its own, because the answer under way can only finish while this
    // thread goes on polling.
    std::thread stop([&] { server.Stop(); });
    Finish();
    stop.join();
    EXPECT_EQ(started.body.size(), 20'000u) << started.error;
    // An answer that has not begun is dropped, since waiting out its delay would hold up the stop
    // for a minute.
    EXPECT_EQ(waiting.outcome, HttpOutcome::Error);
}

TEST_F(HttpTest, AnAnswerThatCameTwiceIsNotTakenForTheNextOnANewConnection) {
    OwnPort port;
    // Checked before the thread starts, since an early return with a running std::thread would end
    // the program.
    ASSERT_EQ(listen(port.Handle(), 2), 0);
    std::thread twice([&] {
        timeval patience{.tv_sec = 10};
        // On Linux this timeout also limits accept, so the thread ends even if a second connection
        // never comes.
        setsockopt(port.Handle(), SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        int connections[2];
        for (int& connection : connections) {
            connection = accept(port.Handle(), nullptr, nullptr);
            char request[1000];
            recv(connection, request, sizeof request, 0);
            // The text tells which connection answered. Both words have five letters, to match the
            // Content-Length.
            std::string answer = &connection == connections ? "first" : "other";
            answer = "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\n" + answer;
            send(connection, answer.data(), answer.size(), MSG_NOSIGNAL);
            // The pause lets the client finish with the first copy, so the second one arrives on a
            // connection that is idle.
            std::this_thread::sleep_for(100ms);
            send(connection, answer.data(), answer.size(), MSG_NOSIGNAL);
        }
        for (int connection : connections) close(connection);
    });
    std::string url = fmt::format("http://127.0.0.1:{}/", port.Number());
    EXPECT_EQ(Ask({.url = url}).body, "first");
    // By now the spare copy of "first" lies on the old connection. A request that reused it would
    // take that copy for its own answer.
    std::this_thread::sleep_for(2100ms);
    // Only the second accepted connection sends "other", so this body proves that a new one was
    // opened.
    EXPECT_EQ(Ask({.url = url, .avoidsOldConnections = true}).body, "other");
    twice.join();
}
