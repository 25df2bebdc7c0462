/*
 * Runs HTTP requests through curl's multi interface, without a thread of its own. Send puts a
 * State into the engine's list and starts it; Poll lets curl move on, takes out the calls that
 * have ended or were cancelled, and passes what Finish makes of each to its callback. The HttpCall
 * handle shares the State with the engine, so it can cancel and ask for progress while the
 * transfer runs. Our own failures go through State::Fail, which marks a call as ended just as a
 * result from curl does. Nothing here locks, so a client and its handles must not be used from
 * several threads at once.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <optional>

#include "engine/reflect/Letters.h"
#include "engine/time/Failure.h"

namespace fs = std::filesystem;

// One request from Send to its callback. curl keeps plain pointers to this object, its error
// buffer and its POST body, so it must neither move nor change its request while the transfer
// runs.
struct HttpCall::State {
    HttpRequest request;
    HttpCallback callback;

    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    char curlText[CURL_ERROR_SIZE] = "";

    std::FILE* file = nullptr;
    bool fileOpened = false;
    std::string body;
    std::int64_t received = 0;

    // Only Pending looks at this; the transfer runs the same either way.
    bool isAwaited = true;
    bool isStarted = false;
    // Just a wish: the transfer goes on until the next Poll takes the call out, and the callback
    // then still gets an Aborted result.
    bool cancelled = false;
    bool done = false;             // the callback has been called or never will be
    std::optional<CURLcode> code;  // set once the transfer has ended
    std::string error;             // what went wrong on our side
    bool isDiskAtFault = false;

    ~State() {
        // Tests file and not fileOpened: after a finished download the file is closed, and
        // DropFile would delete it.
        if (file) DropFile();
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }

    // Notes a failure of our own; always false.
    bool Fail(std::string text) {
        error = std::move(text);
        // The value makes Ended find the call, even one that curl never got, and sends Finish down
        // the error path. The message comes from the text above.
        code = CURLE_WRITE_ERROR;
        return false;
    }

    bool Prepare();
    HttpResult Finish();

    static std::size_t OnBytes(char* bytes, std::size_t, std::size_t count, void* state) {
        // Returning fewer bytes than offered tells curl to stop the transfer. The unnamed argument
        // is the item size, which curl passes as 1.
        return static_cast<State*>(state)->Take(bytes, count) ? count : 0;
    }
    bool Take(const char* bytes, std::size_t count);

    // When a kept connection closes without an answer, curl sends the request again on a new one. The server may have
    // carried a POST out already, so it is sent again only after an answer, which is a redirect.
    bool awaitsAnswer = false;
    static int BeforeSending(void* state, char*, char*, int, int) {
        auto& call = *static_cast<State*>(state);
        // The first sending sets the flag and a header line clears it, so a redirect passes.
        // Finding it still set means that the same request is about to go out twice.
        if (!std::exchange(call.awaitsAnswer, true)) return CURL_PREREQFUNC_OK;
        call.Fail("the connection was closed without an answer");
        return CURL_PREREQFUNC_ABORT;
    }
    static std::size_t OnHeader(char*, std::size_t, std::size_t count, void* state) {
        static_cast<State*>(state)->awaitsAnswer = false;
        return count;
    }

    bool OpenFile();
    bool CompleteFile(long status);
    void DropFile();
    bool FailFile() {
        isDiskAtFault = true;
        // errno still has to be that of the failed call, so nothing may come between the two.
        return Fail(fmt::format("can't write {}: {}", request.file.string(), std::strerror(errno)));
    }
};

namespace {

bool HasScheme(std::string_view url, std::string_view scheme) {
    return url.size() > scheme.size() && SameIgnoringCase(url.substr(0, scheme.size()), scheme);
}

bool HasLineBreak(const std::string& text) {
    // The explicit length 3 keeps the NUL in the set. A line break would end the header early, and
    // a NUL would cut it off at c_str().
    return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos;
}

// A proxy of the environment is no way to this machine itself.
const std::string& HostsWithoutProxy() {
    static const std::string hosts = [] {
        std::string local = "localhost,127.0.0.1,::1";
        for (auto name : {"no_proxy", "NO_PROXY"}) {
            if (const char* more = std::getenv(name)) return std::string(more) == "*" ? "*" : local + "," + more;
        }
        return local;
    }();
    return hosts;
}

}  // namespace

bool IsHttpAddress(std::string_view url) {
    return HasScheme(url, "http://") || HasScheme(url, "https://");
}

bool IsEncryptedAddress(std::string_view url) {
    return HasScheme(url, "https://") || HasScheme(url, "wss://");
}

// Hands the request over to curl. False if it can't be sent at all.
bool HttpCall::State::Prepare() {
    if (!IsHttpAddress(request.url)) return Fail("not an http or https address");
    bool isHttps = HasScheme(request.url, "https://");
    for (const auto& [name, value] : request.headers) {
        if (HasLineBreak(name) || HasLineBreak(value)) return Fail("a line break in a header");
        // curl takes "Name:" as an order to leave the header out; "Name;" sends it with an empty
        // value.
        headers = curl_slist_append(headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    }
    // Without this, a long body waits a second for a "100 Continue" that few servers send.
    headers = curl_slist_append(headers, "Expect:");

    easy = curl_easy_init();
    auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_ERRORBUFFER, curlText);
    set(CURLOPT_HTTPHEADER, headers);
    set(CURLOPT_WRITEFUNCTION, OnBytes);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a cancelled request doesn't wait for the name look-up
    set(CURLOPT_NOPROXY, HostsWithoutProxy().c_str());

    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, isHttps ? "https" : "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    if (!request.trustedCertificates.empty()) set(CURLOPT_CAINFO, request.trustedCertificates.c_str());

    set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout.count()));
    // Without a limit on the whole transfer, patience limits standstill instead: the time to
    // connect, and the time spent below the lowest speed. A long download may then take as long as
    // it keeps moving.
    if (!request.timeout.count()) {
        set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(request.patience.count()));
        set(CURLOPT_LOW_SPEED_LIMIT, 1024L);  // bytes a second
        set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.patience.count()));
    }
    // Has to follow the block above: of curl's two connect timeouts, the one set last counts.
    if (request.connectTimeout.count()) {
        set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.connectTimeout.count()));
    }

    if (request.avoidsOldConnections) set(CURLOPT_MAXLIFETIME_CONN, 1L);  // in whole seconds

    // The body isn't copied, and its size is given so that a NUL inside doesn't end it.
    if (request.method == "POST") {
        set(CURLOPT_POST, 1L);
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        set(CURLOPT_POSTFIELDS, request.body.data());
        set(CURLOPT_PREREQFUNCTION, BeforeSending);
        set(CURLOPT_PREREQDATA, this);
        set(CURLOPT_HEADERFUNCTION, OnHeader);
        set(CURLOPT_HEADERDATA, this);
    } else if (request.method == "DELETE") {
        set(CURLOPT_CUSTOMREQUEST, "DELETE");
    } else if (request.method != "GET") {
        return Fail(fmt::format("unknown method {}", request.method));
    }

    // Only answers kept in memory are requested compressed.
    if (request.file.empty()) {
        set(CURLOPT_ACCEPT_ENCODING, "");  // whatever curl can unpack
    } else {
        set(CURLOPT_FAILONERROR, 1L);      // an error page is not the file
        set(CURLOPT_BUFFERSIZE, 262144L);  // a frame may be long: take what has arrived meanwhile
    }
    return true;
}

// Keeps a part of the body. False ends the transfer.
bool HttpCall::State::Take(const char* bytes, std::size_t count) {
    received += static_cast<std::int64_t>(count);
    // Checked before the bytes are kept, so neither body nor file grows beyond the limit. The
    // count is of unpacked bytes.
    if (received > request.maxBytes) return Fail(fmt::format("the answer is longer than {} bytes", request.maxBytes));
    if (request.file.empty()) {
        body.append(bytes, count);
        return true;
    }
    // Opened only when the first bytes arrive, because opening empties the file: a request that
    // fails earlier leaves an existing one alone.
    if (!fileOpened && !OpenFile()) return false;
    return std::fwrite(bytes, 1, count, file) == count || FailFile();
}

bool HttpCall::State::OpenFile() {
    std::error_code none;
    // An error here is ignored, since fopen then fails as well and reports it.
    fs::create_directories(request.file.parent_path(), none);
    file = std::fopen(request.file.c_str(), "wbe");
    if (!file) return FailFile();
    fileOpened = true;
    std::setvbuf(file, nullptr, _IONBF, 0);  // a full disk shows at once
    return true;
}

bool HttpCall::State::CompleteFile(long status) {
    // curl's fail option covers only 400 and above, so a 304, for example, has to be turned down
    // here.
    if (status / 100 != 2) return Fail(fmt::format("no file but status {}", status));
    if (!fileOpened && !OpenFile()) return false;  // an empty file is a file too
    // The pointer is cleared first, so that DropFile won't close the file a second time if closing
    // fails.
    return std::fclose(std::exchange(file, nullptr)) == 0 || FailFile();
}

void HttpCall::State::DropFile() {
    if (file) std::fclose(std::exchange(file, nullptr));
    std::error_code none;
    // Never a device such as /dev/full.
    if (fileOpened && fs::is_regular_file(request.file, none)) fs::remove(request.file, none);
}

// Needs a call that has a code or was cancelled, which is what Ended selects. Without a file, a
// status such as 404 is no failure: the caller gets status and body.
HttpResult HttpCall::State::Finish() {
    HttpResult result;
    long status = 0;
    if (easy) curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    result.status = static_cast<int>(status);

    // Comes first, so a cancelled call is reported as such even if its transfer has meanwhile
    // succeeded.
    if (cancelled) {
        Fail("cancelled");
    } else if (code == CURLE_OK && !request.file.empty()) {
        CompleteFile(status);
    }
    // Asked again because CompleteFile may have replaced the code through Fail.
    if (code == CURLE_OK) {
        result.body = std::move(body);
        return result;
    }

    bool timedOut = code == CURLE_OPERATION_TIMEDOUT;
    result.outcome = cancelled ? HttpOutcome::Aborted : timedOut ? HttpOutcome::TimedOut : HttpOutcome::Error;
    // The most precise text wins: our own, then curl's details, then its general words for the
    // code.
    result.error = !error.empty() ? error : *curlText ? curlText : curl_easy_strerror(*code);
    result.isDiskAtFault = isDiskAtFault;
    DropFile();
    return result;
}

void HttpCall::Cancel() {
    if (mState) mState->cancelled = true;
}

bool HttpCall::IsPending() const {
    // Already false inside the callback, since Remove sets done before it runs.
    return mState && !mState->done;
}

void HttpCall::SetAwaited(bool isAwaited) {
    if (mState) mState->isAwaited = isAwaited;
}

std::int64_t HttpCall::Received() const {
    return mState ? mState->received : 0;
}

std::int64_t HttpCall::Total() const {
    curl_off_t total = 0;
    if (mState && mState->easy) curl_easy_getinfo(mState->easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
    // curl gives -1 for an unknown length, which becomes 0. For a compressed answer this is the
    // packed size, so Received may exceed it.
    return std::max<std::int64_t>(total, 0);
}

struct HttpClient::Engine {
    using Call = std::shared_ptr<HttpCall::State>;

    CURLM* multi = curl_multi_init();
    std::vector<Call> calls;
    bool postsInOrder = false;

    ~Engine() { curl_multi_cleanup(multi); }

    // Hands the requests whose turn has come over to curl.
    void StartDue() {
        bool isPostAhead = false;
        for (const auto& call : calls) {
            bool isPost = call->request.method == "POST";
            bool waits = postsInOrder && isPost && isPostAhead;
            isPostAhead |= isPost;
            // With POST A, GET B and POST C in order, A and B start while C waits until A has left
            // the list. A waiting call skips the exchange, so a later pass looks at it again; a
            // started one isn't prepared twice, even if Prepare failed.
            if (waits || std::exchange(call->isStarted, true)) continue;
            if (call->Prepare()) curl_multi_add_handle(multi, call->easy);
        }
    }

    // Takes the call out. False if somebody else did so already.
    bool Remove(const Call& call) {
        if (std::erase(calls, call) == 0) return false;
        // Has to happen before ~State cleans the handle up; it also breaks off a running transfer.
        if (call->easy) curl_multi_remove_handle(multi, call->easy);
        call->done = true;
        return true;
    }

    // Passes a copy of the pointer, because Remove erases the very element that a reference would
    // point to. No callbacks are called.
    void Clear() {
        while (!calls.empty()) Remove(Call(calls.back()));
    }

    // Only notes results. The callbacks are left to Poll, so Send doesn't call back into its
    // caller, not even for a bad address.
    void Work() {
        StartDue();
        int running = 0;
        curl_multi_perform(multi, &running);
        int left = 0;
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            HttpCall::State* call = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &call);
            // A code that is already there comes from Fail and is more precise than curl's report
            // of the stopped transfer.
            if (message->msg == CURLMSG_DONE && !call->code) call->code = message->data.result;
        }
    }

    std::vector<Call> Ended() const {
        std::vector<Call> ended;
        for (const auto& call : calls) {
            if (call->code || call->cancelled) ended.push_back(call);
        }
        return ended;
    }
};

HttpClient::HttpClient() {
    // Runs once per program; a failure is remembered, so later clients throw as well.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (started != CURLE_OK) throw std::runtime_error("the HTTP library doesn't start");
    mEngine = std::make_shared<Engine>();
}

HttpClient::~HttpClient() {
    mEngine->Clear();
}

HttpCall HttpClient::Send(HttpRequest request, HttpCallback callback) {
    HttpCall call;
    call.mState = std::make_shared<HttpCall::State>();
    call.mState->request = std::move(request);
    call.mState->callback = std::move(callback);
    mEngine->calls.push_back(call.mState);
    mEngine->Work();  // on its way at once, not only with the next frame
    return call;
}

void HttpClient::Poll(std::chrono::milliseconds wait) {
    if (mEngine->calls.empty()) return;
    // Keeps the engine alive if a callback destroys the client. From here on mEngine must not be
    // touched.
    auto engine = mEngine;
    engine->Work();
    auto ended = engine->Ended();
    // Waits only if nothing has ended yet, and at most once, so it may return without having
    // finished a call.
    if (ended.empty() && wait.count() > 0) {
        curl_multi_poll(engine->multi, nullptr, 0, static_cast<int>(wait.count()), nullptr);
        engine->Work();
        ended = engine->Ended();
    }
    // A callback may send, cancel, poll and destroy the client.
    for (const auto& call : ended) {
        // False if an earlier callback of this round took the call out, by a nested Poll or by
        // destroying the client.
        if (!engine->Remove(call)) continue;
        // Moved out so that what it captured is released after this turn, even its own HttpCall,
        // which would otherwise keep the State alive in a circle.
        auto callback = std::move(call->callback);
        try {
            callback(call->Finish());
        } catch (...) {
            LogFailure("handling the answer to an HTTP request");
        }
    }
}

void HttpClient::SetPostsInOrder(bool isInOrder) {
    mEngine->postsInOrder = isInOrder;
}

int HttpClient::Pending() const {
    return static_cast<int>(std::ranges::count_if(mEngine->calls, [](auto& call) { return call->isAwaited; }));
}
