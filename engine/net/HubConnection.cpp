/*
 * Keeps a connection to a hub by HTTP long polling. Connect() leads through negotiation, a first
 * poll and the handshake to the connected state. From then on a GET waits for what the hub sends,
 * and beside it at most one POST carries calls. Failures go through Lose(), which may plan a
 * retry, and a final end through Close(); both meet in End(). The state of one connection lies in
 * mLink, which DropLink() replaces as a whole, and the callbacks of its requests are bound to
 * mAttempt.
 */
#include "engine/net/HubConnection.h"

#include <charconv>

#include "engine/device/Bytes.h"
#include "engine/device/Log.h"
#include "engine/time/Clock.h"

using namespace std::chrono_literals;

namespace {

// Indexed by mRetries: four losses in a row are followed by waits of 0, 2, 10 and 30 seconds, and
// the fifth closes the connection.
constexpr double retrySeconds[] = {0, 2, 10, 30};
// A connection that ends sooner counts as a failed attempt. Otherwise a hub that hangs up on everybody would be asked
// again without a pause, for ever.
constexpr double provenAfterSeconds = 10;
constexpr int maxRedirects = 5;
constexpr size_t maxBytes = 1 << 20;  // of a reply, and of a message
constexpr auto pollTimeout = 100s, requestTimeout = 15s;

struct HubTransport {
    std::string transport;
    RECORD(HubTransport, transport)
};

// Carries an error, a redirect with `url` and a token for it, or the id of a new connection with
// the transports on offer.
struct HubNegotiation {
    int negotiateVersion = 0;
    std::string connectionId, connectionToken, url, accessToken, error;
    std::vector<HubTransport> availableTransports;
    RECORD(HubNegotiation, negotiateVersion, connectionId, connectionToken, url, accessToken, error,
           availableTransports)
};

std::string WithParameter(const std::string& url, const std::string& parameter) {
    return url + (url.find('?') == url.npos ? '?' : '&') + parameter;
}

// The address keeps its own query.
std::string NegotiationUrl(std::string address) {
    // For /chat?k=1 pathEnd is 5, which gives /chat/negotiate?k=1&negotiateVersion=1. Without a
    // query it is the end of the address.
    size_t pathEnd = std::min(address.find('?'), address.size());
    address.insert(pathEnd, address.substr(0, pathEnd).ends_with('/') ? "negotiate" : "/negotiate");
    return WithParameter(address, "negotiateVersion=1");
}

std::string FailureOf(const HttpResult& result) {
    return result.error.empty() ? "status " + std::to_string(result.status) : result.error;
}

template <class T>
std::optional<T> TryRead(const std::string& json) {
    try {
        return FromJson<T>(json);
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

}  // namespace

HubConnection::~HubConnection() {
    // Goes past End(), so neither disconnected() nor the completions still owed are called.
    DropLink();
}

// ---- Connecting ----

void HubConnection::Start() {
    if (mState != State::closed && mState != State::waitingToRetry) return;
    mRetries = 0;
    // Ends a retry that is still waiting, which would otherwise connect a second time.
    mAttempt.End();
    Connect();
}

void HubConnection::Connect() {
    mState = State::negotiating;
    Negotiate(mOptions.address());
}

void HubConnection::Negotiate(const std::string& address) {
    if (address.empty()) return Close();
    // Redirects come through here too, so each address is checked before anything is sent to it. A
    // refusal closes the connection instead of planning a retry.
    if (!mOptions.mayUse(address)) {
        Log::Warning("the hub's address is not safe to use");
        return Close();
    }
    mLink.post = Send(Request("POST", NegotiationUrl(address)),
                      [this, address](HttpResult result) { TakeNegotiation(address, result); });
}

void HubConnection::TakeNegotiation(const std::string& address, const HttpResult& result) {
    if (!result.Ok()) return Lose(FailureOf(result));
    auto answer = TryRead<HubNegotiation>(result.body);
    if (!answer || !answer->error.empty()) return Lose("the negotiation failed");
    if (!answer->url.empty()) {
        if (++mLink.redirects > maxRedirects) return Lose("too many redirects");
        mLink.accessToken = answer->accessToken;
        return Negotiate(answer->url);
    }
    auto& token = answer->negotiateVersion > 0 ? answer->connectionToken : answer->connectionId;
    auto isLongPolling = [](auto& offer) { return offer.transport == "LongPolling"; };
    if (token.empty() || std::ranges::none_of(answer->availableTransports, isLongPolling)) {
        return Lose("the hub offers no long polling");
    }
    mLink.url = WithParameter(address, "id=" + UrlEncode(token));
    mState = State::handshaking;
    Poll();
}

void HubConnection::TakeHandshake(const std::string& json) {
    auto answer = TryRead<HubMessage>(json);
    if (!answer || answer->error || answer->type != 0) return Lose("the handshake failed");
    mState = State::connected;
    mLink.connectedAt = Clock::I().RealNow();
    connected();
}

// ---- Receiving ----

void HubConnection::Poll() {
    auto request = Request("GET", mLink.url);
    if (IsConnected()) request.timeout = pollTimeout;
    mLink.poll = Send(std::move(request),
                      [this, delivered = mLink.lastDeliveredId](HttpResult result) { TakePoll(result, delivered); });
    // A new call counts as awaited by default, so this is needed after each poll is sent.
    UpdateAwaited();
}

void HubConnection::UpdateAwaited() {
    mLink.poll.SetAwaited(!IsConnected() || !mLink.owed.empty());
}

void HubConnection::TakePoll(const HttpResult& result, int64_t deliveredBefore) {
    // Ok() accepts 204, yet here it means that the connection is over.
    if (!result.Ok() || result.status == 204) return Lose(FailureOf(result));
    // Only once the first poll has returned is the handshake posted. If the answer is still
    // missing, a later poll must not come back empty.
    if (!std::exchange(mLink.hasPolled, true)) {
        mLink.outbox = ToJson(HubHandshake{"json", 1}) + HubReader::separator;
        Post();
    } else if (!IsConnected() && result.body.empty()) {
        return Lose("the handshake got no answer");
    }

    // Any handler may end the connection.
    Life link = mAttempt.GetLife();
    for (auto& json : mLink.reader.Read(result.body)) {
        if (!IsConnected()) {
            TakeHandshake(json);
        } else if (auto message = TryRead<HubMessage>(json)) {
            TakeMessage(*message);
        } else {
            Lose("a message can't be read");
        }
        if (!link.Goes()) return;
    }
    if (mLink.reader.Unfinished() > maxBytes) return Lose("a message is too long");
    // A call that the hub had during a whole poll without completing it will not be completed any more.
    while (result.body.empty() && !mLink.owed.empty() && mLink.owed.begin()->first <= deliveredBefore) {
        Complete(mLink.owed.begin()->first, "the hub didn't answer");
        if (!link.Goes()) return;
    }
    Poll();
}

void HubConnection::TakeMessage(const HubMessage& message) {
    if (message.type == HubMessage::close) {
        return message.allowReconnect ? Lose("the hub has closed the connection") : Close();
    }
    if (message.type == HubMessage::completion) {
        int64_t id = 0;
        // An id that isn't a number leaves 0, and Complete() ignores an id that isn't owed.
        std::from_chars(message.invocationId.data(), message.invocationId.data() + message.invocationId.size(), id);
        return Complete(id, message.error);
    }
    auto handler = mHandlers.find(message.target);
    if (message.type != HubMessage::invocation || handler == mHandlers.end()) return;
    try {
        handler->second(message.arguments);
    } catch (const std::exception& error) {
        Log::Warning("the hub's call of {} was dropped: {}", handler->first, error.what());
    }
}

void HubConnection::Complete(int64_t id, const std::optional<std::string>& error) {
    // Taken out before it is called, so a call completes only once and its callback may change
    // `owed`.
    if (auto call = mLink.owed.extract(id)) call.mapped()(error);
}

// ---- Sending ----

void HubConnection::Invoke(const std::string& target, std::vector<JsonValue> arguments, Completion done) {
    if (!IsConnected()) return done("there is no connection");
    mLink.owed[++mLastId] = std::move(done);
    mLink.outbox += HubMessage{HubMessage::invocation, std::to_string(mLastId), target, std::move(arguments)}.Frame();
    UpdateAwaited();
    Post();
}

// One at a time, so that nothing overtakes.
void HubConnection::Post() {
    // Calls made while a POST is under way gather in the outbox and go out together in the next
    // one.
    if (mLink.post.IsPending() || mLink.outbox.empty()) return;
    auto request = Request("POST", mLink.url);
    request.body = std::exchange(mLink.outbox, {});
    // The body holds the calls up to mLastId, so its success delivers them all. With 3 and 4 in
    // the body and 5 made meanwhile, lastDeliveredId becomes 4.
    mLink.post = Send(std::move(request), [this, lastId = mLastId](HttpResult result) {
        if (!result.Ok()) return Lose(FailureOf(result));
        mLink.lastDeliveredId = lastId;
        Post();
    });
}

HttpRequest HubConnection::Request(std::string method, std::string url) const {
    HttpRequest request{.url = std::move(url), .method = std::move(method), .timeout = requestTimeout};
    request.maxBytes = maxBytes;
    if (request.method == "POST") request.headers.emplace_back("Content-Type", "text/plain; charset=UTF-8");
    if (!mLink.accessToken.empty()) request.headers.emplace_back("Authorization", "Bearer " + mLink.accessToken);
    return request;
}

HttpCall HubConnection::Send(HttpRequest request, HttpCallback callback) {
    return mHttp.Send(std::move(request), Callback<HttpResult>(mAttempt, std::move(callback)));
}

// ---- Ending ----

void HubConnection::Close() {
    End(State::closed, "the connection was closed");
}

void HubConnection::Lose(const std::string& reason) {
    Log::Info("no connection to the hub: {}", reason);
    if (IsConnected() && Clock::I().RealNow() - mLink.connectedAt >= provenAfterSeconds) mRetries = 0;
    End(mRetries < std::size(retrySeconds) ? State::waitingToRetry : State::closed, reason);
}

// The order matters. The owed calls are saved before DropLink() empties mLink, and the retry
// starts after it, because DropLink() ends mAttempt. The callbacks come last, when the new state
// stands, so an Invoke() from them is refused at once.
void HubConnection::End(State next, const std::string& reason) {
    bool wasConnected = std::exchange(mState, next) == State::connected;
    auto owed = std::move(mLink.owed);
    DropLink();
    if (next == State::waitingToRetry) mAttempt.Run(Retry(retrySeconds[mRetries++]));
    if (wasConnected) disconnected();
    for (auto& [id, done] : owed) done(reason);
}

void HubConnection::DropLink() {
    mAttempt.End();
    mLink.poll.Cancel();
    mLink.post.Cancel();
    // Sent past Send(), because mAttempt has just ended and the answer doesn't matter. It must be
    // built before mLink is emptied, since the address and the token come from there.
    if (!mLink.url.empty()) mHttp.Send(Request("DELETE", mLink.url), [](HttpResult) {}).SetAwaited(false);
    mLink = {};
}

Task<> HubConnection::Retry(double seconds) {
    co_await RealDelay(seconds * 1000);
    Connect();
}
