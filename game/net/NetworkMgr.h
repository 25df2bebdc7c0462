// The one sender of every server call. It knows where the servers are and posts requests as JSON; what a reply means is
// for those who sent the call.
//
// A player who taps twice asks once: a call that repeats the last one is dropped as long as no reply has come since.
#pragma once

#include <functional>
#include <string>

#include "engine/net/Http.h"

class NetworkMgr {
public:
    static NetworkMgr& Instance();

    static constexpr std::chrono::seconds timeout{5};
    // In a played run each request names the game's date, which a local server can take as its own clock.
    static inline bool tellsPlayedTime = false;

    // Where a start begins: the server of this run or of this build, until the master server names another.
    static inline std::string firstConnectMasterServerURL;

    // The master server from now on; empty goes back to the first one.
    void SetMasterURL(std::string targetURL) { mMasterServerIP = std::move(targetURL); }
    void SetServerURL(std::string serverURL) { mWebServerIP = std::move(serverURL); }
    // Of the chat hub; empty until a login names it.
    std::string ChatServerURL;
    // Whether an address that the game server (or the master server) has named may be used. A server that is reached by
    // https can only lead to encrypted addresses, because requests carry the key to the player's account.
    bool MayUse(std::string_view address, bool isNamedByMaster = false) const;

    // Posts a JSON text to the path `api` below a server's address. The callback comes in a later frame, whatever
    // happens; a dropped call has none, and gives false.
    bool SendPost(const std::string& api, std::string json, std::function<void(const HttpResult&)> callback,
                  bool isSendMaster);
    // Lets the last call be repeated at once: nobody waits for its reply any more.
    void ForgetLastPost() { mLastPost = {}; }

private:
    const std::string& Address(bool isSendMaster) const;

    std::string mMasterServerIP, mWebServerIP;
    std::string mLastCallApi;
    HttpCall mLastPost;
};
