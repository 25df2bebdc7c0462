/*
 * Carries messages between the server and hub clients over ordinary HTTP requests. Negotiate makes
 * a connection with a random token, and Answer finds it again by token and ticket, then hands a
 * POST to Receive and a GET to Poll. Whatever goes to the client is queued in the connection's
 * outbox, which wakes the held poll; that request then comes back to Answer with endedHold set and
 * collects the queue. An ended connection stays in the list until its outbox is fetched, unless it
 * is removed sooner.
 */
#include "server/chat/HubEndpoint.h"

#include "engine/device/Bytes.h"
#include "engine/device/Log.h"

namespace {

// The added separators let the first and last parameters match like the others, and keep a name
// from matching inside a longer one. For id in "id=a&ticket=b" the value runs from 4 up to the
// separator at 5. Decoding comes after the cut, so that an encoded & stays part of the value. A
// missing parameter reads as empty text.
std::string Parameter(const HttpServer::Request& request, const std::string& name) {
    std::string query = "&" + request.query + "&", key = "&" + name + "=";
    size_t start = query.find(key);
    if (start == query.npos) return "";
    start += key.size();
    return UrlDecode(query.substr(start, query.find('&', start) - start));
}

HttpServer::Reply JsonReply(std::string json) {
    return {.body = std::move(json), .headers = {{"Content-Type", "application/json"}}};
}

std::string ErrorJson(const std::string& error) {
    return R"({"error":)" + ToJson(error) + "}";
}

}  // namespace

// ---- One connection ----

void HubEndpoint::Connection::Push(const std::string& target, const std::string& argument) {
    Send(HubMessage{.type = HubMessage::invocation, .target = target, .arguments = {JsonValue::Of(argument)}}.Frame());
}

void HubEndpoint::Connection::Send(const std::string& bytes) {
    if (mHasEnded) return;
    // A client that doesn't fetch its messages would make the queue grow without end. At the limit
    // the queue is discarded, so the next poll finds nothing left to deliver and gets the status
    // 204.
    if (mOutbox.size() + bytes.size() > maxOutboxBytes) {
        mOutbox = {};
        return End();
    }
    mOutbox += bytes;
    WakePoll();
}

void HubEndpoint::Connection::End() {
    mHasEnded = true;
    WakePoll();
}

void HubEndpoint::Connection::WakePoll() {
    if (auto poll = mPoll.lock()) poll->Wake();
}

// ---- Connecting and disconnecting ----

HttpServer::Reply HubEndpoint::Negotiate(const HttpServer::Request& request, int64_t now) {
    if (request.method != "POST") return {.status = 405};
    std::string ticket = Parameter(request, "ticket");
    int64_t uid = Identify(ticket);
    if (uid == 0) return JsonReply(ErrorJson("The ticket is not valid."));
    // Silent connections go first, so that they take up no place. MakeRoomFor also runs before the
    // check of the total: if all 48 places are taken and this player holds 4, the oldest is closed
    // and the new one fits.
    DropSilent(now);
    MakeRoomFor(uid);
    if (mConnections.size() >= maxConnections) return JsonReply(ErrorJson("The hub is full."));

    auto& connection = mConnections.emplace_back();
    connection.uid = uid;
    connection.mTicket = ticket;
    connection.mToken = ToHex(RandomBytes(16));
    connection.mLastPoll = now;
    // In version 0 of the protocol the connection id is also the token.
    std::string version = Parameter(request, "negotiateVersion");
    std::string names = version.empty() || version == "0"
                            ? fmt::format(R"("negotiateVersion":0,"connectionId":"{}")", connection.mToken)
                            : fmt::format(R"("negotiateVersion":1,"connectionId":"{}","connectionToken":"{}")",
                                          ToHex(RandomBytes(8)), connection.mToken);
    return JsonReply("{" + names +
                     R"(,"availableTransports":[{"transport":"LongPolling","transferFormats":["Text"]}]})");
}

void HubEndpoint::DropSilent(int64_t now) {
    mConnections.remove_if(
        [&](auto& connection) { return connection.mPoll.expired() && now - connection.mLastPoll > silentSeconds; });
}

// If the player has too many connections, closes the oldest. It most likely belongs to a client that was killed.
void HubEndpoint::MakeRoomFor(int64_t uid) {
    if (size_t(std::ranges::count(mConnections, uid, &Connection::uid)) < maxConnectionsOfPlayer) return;
    auto oldest = std::ranges::find(mConnections, uid, &Connection::uid);
    oldest->End();
    mConnections.erase(oldest);
}

HttpServer::Reply HubEndpoint::Answer(const HttpServer::Request& request, int64_t now) {
    auto found = std::ranges::find(mConnections, Parameter(request, "id"), &Connection::mToken);
    if (found == mConnections.end() || found->mTicket != Parameter(request, "ticket")) {
        // A request whose hold has ended may find its connection already removed. It gets 204, the
        // regular end of a connection, while a fresh request with an unknown token or another
        // ticket gets 404.
        return {.status = request.endedHold ? 204 : 404};
    }
    if (request.method == "POST") return Receive(*found, request.body);
    if (request.method == "DELETE") {
        found->End();
        mConnections.erase(found);
        return {.status = 202};
    }
    if (request.method != "GET") return {.status = 405};
    if (found->mHasEnded && found->mOutbox.empty()) {
        mConnections.erase(found);
        return {.status = 204};
    }
    // Mark this connection as alive before dropping silent ones, since the clock may have jumped.
    found->mLastPoll = now;
    DropSilent(now);
    return Poll(*found, request);
}

// ---- To the client ----

HttpServer::Reply HubEndpoint::Poll(Connection& connection, const HttpServer::Request& request) {
    // The first poll is answered at once with an empty body, which tells a SignalR client that the
    // transport works. Messages queued by then wait for the next poll.
    if (!std::exchange(connection.mHasPolled, true)) return {};
    // A newer poll has replaced this one.
    if (request.endedHold && request.endedHold != connection.mPoll.lock()) return {.status = 204};
    // Only one poll may wait. An older one is woken, and since mPoll no longer points to its hold,
    // its request ends in the 204 above instead of taking messages from the newer one.
    connection.WakePoll();
    connection.mPoll.reset();
    if (request.endedHold || !connection.mOutbox.empty()) {
        return {.body = std::exchange(connection.mOutbox, {}),
                .headers = {{"Content-Type", "text/plain; charset=UTF-8"}}};
    }
    auto hold = std::make_shared<HttpServer::Hold>(pollTime);
    connection.mPoll = hold;
    return {.hold = hold};
}

void HubEndpoint::CloseWithError(Connection& connection, const std::string& error) {
    // Before the handshake is done the client expects a handshake response, so the error takes
    // that form. It must be queued before End, because Send ignores whatever comes after.
    connection.Send(connection.mHasHandshake ? HubMessage{.type = HubMessage::close, .error = error}.Frame()
                                             : ErrorJson(error) + HubReader::separator);
    connection.End();
}

// ---- From the client ----

HttpServer::Reply HubEndpoint::Receive(Connection& connection, const std::string& body) {
    if (connection.mHasEnded) return {.status = 404};
    if (body.size() > maxBodyBytes) {
        CloseWithError(connection, "The request is too long.");
        return {.status = 413};
    }
    try {
        for (auto& json : connection.mReader.Read(body)) {
            if (json.size() > maxMessageBytes) {
                CloseWithError(connection, "The message is too long.");
            } else if (connection.mHasHandshake) {
                TakeMessage(connection, FromJson<HubMessage>(json));
            } else {
                TakeHandshake(connection, json);
            }
            if (connection.mHasEnded) break;
        }
    } catch (const JsonError&) {
        // Reached for text that isn't a readable handshake or message. Unreadable arguments of a
        // call are caught in TakeMessage and cost only that call.
        CloseWithError(connection, "The message can't be read.");
    }
    // A message without its separator is kept for the next POST, so its length is checked too;
    // otherwise it could grow with each request. If the connection has already ended, Send ignores
    // this error.
    if (connection.mReader.Unfinished() > maxMessageBytes) CloseWithError(connection, "The message is too long.");
    return {};
}

void HubEndpoint::TakeHandshake(Connection& connection, const std::string& json) {
    auto handshake = FromJson<HubHandshake>(json);
    if (handshake.protocol != "json" || handshake.version != 1) {
        return CloseWithError(connection, "Only version 1 of the protocol json is supported.");
    }
    connection.mHasHandshake = true;
    connection.Send(std::string("{}") + HubReader::separator);
}

void HubEndpoint::TakeMessage(Connection& connection, const HubMessage& message) {
    if (message.type == HubMessage::close) return connection.End();
    if (message.type != HubMessage::invocation) return;
    HubMessage completion{.type = HubMessage::completion, .invocationId = message.invocationId};
    // HubRefusal must be caught before std::exception, its base, or the client would get the
    // general error instead of the reason.
    try {
        Invoke(connection, message.target, message.arguments);
    } catch (const HubRefusal& refusal) {
        completion.error = refusal.what();
    } catch (const JsonError&) {
        completion.error = "The arguments can't be read.";
    } catch (const std::exception& error) {
        Log::Error("a call of the hub failed: {}", error.what());
        completion.error = "The call failed.";
    }
    if (!message.invocationId.empty()) connection.Send(completion.Frame());
}
