// The messages of the SignalR hub protocol in its JSON encoding, for both ends of a connection. Each message is a JSON
// object followed by the byte 1E. The first one in each direction is the handshake.
#pragma once

#include <optional>
#include <vector>

#include "engine/reflect/JsonValue.h"

struct HubMessage {
    enum Kind { invocation = 1, completion = 3, ping = 6, close = 7 };

    int type = 0;
    std::string invocationId;  // empty: the caller wants no completion
    std::string target;
    std::vector<JsonValue> arguments;
    std::optional<std::string> error;
    bool allowReconnect = false;  // of a close message
    RECORD(HubMessage, type, invocationId, target, arguments, error, allowReconnect)

    // The bytes that are sent. Fields that this kind of message doesn't have are left out.
    std::string Frame() const;
};

struct HubHandshake {
    std::string protocol;
    int version = 0;
    RECORD(HubHandshake, protocol, version)
};

// Cuts received bytes into messages. A body may hold several, and a message may be spread over several bodies.
class HubReader {
public:
    static constexpr char separator = '\x1E';

    // Adds the bytes and returns the JSON texts of the messages that are complete now.
    std::vector<std::string> Read(std::string_view bytes);
    // How many bytes of an incomplete message are kept.
    size_t Unfinished() const { return mRest.size(); }

private:
    std::string mRest;
};
