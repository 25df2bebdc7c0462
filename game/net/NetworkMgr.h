// Sends every server call. It knows where the servers are and posts requests as JSON; the callers interpret the
// replies.
#pragma once

#include <functional>
#include <string>

#include "engine/net/Http.h"

class NetworkMgr {
public:
    static NetworkMgr& Instance();

    static constexpr std::chrono::seconds timeout{5};
    // A scripted run must not depend on how busy the machine is: no reply comes too late. Each request carries the game's
    // date, which a local server can use as its clock.
    static inline bool isScripted = false;

    // The master server to contact first, from the command line or the build settings.
    static inline std::string firstConnectMasterServerURL;

    // Sets the master server to use from now on. An empty URL goes back to the first one.
    void SetMasterURL(std::string targetURL) { mMasterServerIP = std::move(targetURL); }
    void SetServerURL(std::string serverURL) { mWebServerIP = std::move(serverURL); }
    // The chat hub's address; empty until a login provides it.
    std::string ChatServerURL;
    // Whether an address that the game server (or the master server) has named may be used. A server that is reached by
    // https can only lead to encrypted addresses, because requests carry the key to the player's account.
    bool MayUse(std::string_view address, bool isNamedByMaster = false) const;

    // Posts a JSON text to the path `api` below a server's address. The callback is always called, in a later frame.
    void SendPost(const std::string& api, std::string json, std::function<void(const HttpResult&)> callback,
                  bool isSendMaster);

private:
    const std::string& Address(bool isSendMaster) const;

    std::string mMasterServerIP, mWebServerIP;
};
