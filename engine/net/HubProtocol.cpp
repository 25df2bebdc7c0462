/*
 * Writes messages with a closing separator and cuts received bytes at that same separator,
 * carrying an unfinished tail over to the next call.
 */
#include "engine/net/HubProtocol.h"

std::string HubMessage::Frame() const {
    std::string json = R"({"type":)" + std::to_string(type);
    if (!invocationId.empty()) json += R"(,"invocationId":)" + ToJson(invocationId);
    if (type == invocation) json += R"(,"target":)" + ToJson(target) + R"(,"arguments":)" + ToJson(arguments);
    if (error) json += R"(,"error":)" + ToJson(*error);
    if (allowReconnect) json += R"(,"allowReconnect":true)";
    return json + '}' + HubReader::separator;
}

std::vector<std::string> HubReader::Read(std::string_view bytes) {
    std::vector<std::string> messages;
    for (size_t end; (end = bytes.find(separator)) != bytes.npos; bytes.remove_prefix(end + 1)) {
        // Only the first message gets the kept tail, since exchange empties it: with "ab" kept and
        // | as separator, "c|d|e" yields "abc" and "d" and keeps "e".
        messages.push_back(std::exchange(mRest, {}).append(bytes.substr(0, end)));
    }
    mRest += bytes;
    return messages;
}
