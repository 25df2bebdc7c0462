#include "game/net/NetworkMgr.h"

#include "engine/Engine.h"
#include "engine/asset/Assets.h"
#include "game/core/app/AppVersion.h"

using namespace std::chrono_literals;

NetworkMgr& NetworkMgr::Instance() {
    static NetworkMgr instance;
    return instance;
}

// The address of the master server that is asked first.
static std::string FirstMasterURL() {
    if (!AppVersion::server.empty()) return AppVersion::server;
    auto asset = Assets::I().Builtin().Load<TextAsset>("MasterServerURL");
    if (!asset) throw std::runtime_error("the built-in text MasterServerURL is missing");
    return asset->text.substr(0, asset->text.find_last_not_of(" \t\r\n") + 1);
}

const std::string& NetworkMgr::Address(bool isSendMaster) const {
    if (!isSendMaster) return mWebServerIP;
    if (!mMasterServerIP.empty()) return mMasterServerIP;
    if (firstConnectMasterServerURL.empty()) firstConnectMasterServerURL = FirstMasterURL();
    return firstConnectMasterServerURL;
}

// Calls that are asked several times at once, for other pages or other purposes.
bool NetworkMgr::ExceptionAPI(std::string_view api) {
    return api == "api/v1/BackOffice/GetServerTime" || api == "api/v1/Rank/RankList";
}

void NetworkMgr::SendPost(const std::string& api, std::string json, std::function<void(const HttpResult&)> callback,
                          bool isSendMaster) {
    if (api == mLastCallApi && mLastPost.IsPending() && !ExceptionAPI(api)) return;
    HttpRequest request{.url = Address(isSendMaster) + "/" + api,
                        .method = "POST",
                        .body = std::move(json),
                        .headers = {{"Content-Type", "application/json; charset=UTF-8"}},
                        .timeout = 5s};
    mLastPost = Engine::I().http->Send(std::move(request), [this, callback = std::move(callback)](HttpResult result) {
        ForgetLastPost();
        callback(result);
    });
    mLastCallApi = api;
}
