/*
 * Turns a call's path and JSON text into an HTTP POST to the game server or the master server.
 * Address makes that choice for SendPost and MayUse alike, so a newly named address is judged
 * against the server in use at that moment.
 */
#include "game/net/NetworkMgr.h"

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/records/calls/AccountCalls.h"

using namespace std::chrono_literals;

NetworkMgr& NetworkMgr::Instance() {
    static NetworkMgr instance;
    return instance;
}

const std::string& NetworkMgr::Address(bool isSendMaster) const {
    if (!isSendMaster) return mWebServerIP;
    if (!mMasterServerIP.empty()) return mMasterServerIP;
    // Filled on first need and then kept; an address in AppVersion takes precedence over the build
    // settings.
    if (firstConnectMasterServerURL.empty()) {
        firstConnectMasterServerURL =
            AppVersion::server.empty() ? AppManager::I().BuildSettingInfo->MasterServerURL : AppVersion::server;
    }
    return firstConnectMasterServerURL;
}

bool NetworkMgr::MayUse(std::string_view address, bool isNamedByMaster) const {
    // Only the step from https down to an unencrypted address is refused.
    if (IsEncryptedAddress(address) || !IsEncryptedAddress(Address(isNamedByMaster))) return true;
    Log::Warning("an https server named an address that is not encrypted; it is not used");
    return false;
}

void NetworkMgr::SendPost(const std::string& api, std::string json, std::function<void(const HttpResult&)> callback,
                          bool isSendMaster) {
    HttpRequest request{.url = Address(isSendMaster) + "/" + api,
                        .method = "POST",
                        .body = std::move(json),
                        .headers = {{"Content-Type", "application/json; charset=UTF-8"}},
                        .timeout = timeout,
                        .avoidsOldConnections = api == LoginReq::path};
    if (isScripted) {
        request.timeout = 10min;
        // Dividing by `1s` turns the duration into a plain number of seconds for the header.
        request.headers.emplace_back("Played-Time", std::to_string(Clock::I().Date().time_since_epoch() / 1s));
    }
    Engine::I().http->Send(std::move(request), std::move(callback));
}
