/*
 * Carries the client from its first contact with a master server to the point where a login can be
 * sent. Each step stores what its reply brings before calling back, because the next request
 * depends on it: the master and game server addresses go to NetworkMgr, the configuration to
 * AppManager, the account id to UserDataManager. AskMaster gives the start calls their common
 * settings, while log lines go through SendLine and report no failure to the caller.
 */
#include "game/net/MasterCalls.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/net/NetworkMgr.h"
#include "game/net/ResultCheck.h"
#include "game/net/ServerCall.h"
#include "game/records/calls/MasterCalls.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

// A call during the start, without which the player can't go on.
template <class Req, class Res>
static Call<Req, Res> AskMaster(Callback<> failedCallback) {
    Call<Req, Res> call;
    call.isSendMaster = true;
    call.mustSucceed = true;
    call.failed = std::move(failedCallback);
    return call;
}

// The test for an empty address is needed because MayUse judges only encryption: if the master
// server itself is reached without https, MayUse accepts anything, even an empty text.
static bool IsUsable(const std::string& address) {
    return !address.empty() && NetworkMgr::Instance().MayUse(address, true);
}

void GetMasterServerURL(eAppBuildType buildType, Callback<> successCallback, Callback<> failedCallback) {
    auto call = AskMaster<GetMasterServerURLReq, GetMasterServerURLRes>(failedCallback);
    call.request.appBuildType = buildType;
    call.isWhole = [](auto& res) { return IsUsable(res.masterServerURL); };
    call.success = [=](auto& res) {
        // Both addresses are set before the callback, so calls made from it already go to the new
        // server. Replacing the first address too means that a later SetMasterURL with an empty
        // URL falls back to this server, not to the one from the build settings.
        NetworkMgr::Instance().SetMasterURL(res.masterServerURL);
        NetworkMgr::firstConnectMasterServerURL = res.masterServerURL;
        successCallback();
    };
    call.Send();
}

void GetServerConfig(eAppBuildType buildType, Callback<> successCallback, Callback<> failedCallback) {
    auto call = AskMaster<GetServerConfigReq, GetServerConfigRes>(failedCallback);
    call.request.appBuildType = buildType;
    call.success = [=](auto& res) {
        // The whole object is replaced, so `isWhiteUser` is what this reply holds until
        // SendCheckHaveID writes it.
        AppManager::I().ServerConfigInfo = std::make_shared<ServerConfigInfo>(res.configInfo);
        successCallback();
    };
    call.Send();
}

void SendCheckServerMaintenance(const std::string& id, Callback<CheckServerMaintenanceRes&> resultCallback,
                                Callback<> failedCallback) {
    auto call = AskMaster<CheckServerMaintenanceReq, CheckServerMaintenanceRes>(failedCallback);
    call.request.id = id;
    // `any` is set in place of `success`, since a result other than success is an answer here that
    // the caller has to see.
    call.any = resultCallback;
    call.Send();
}

void SendGetVersion(Callback<eResult, const std::string&> resultCallback) {
    auto call = AskMaster<SelectVersionReq, VersionRes>({});
    call.accepts = eResult::not_lastest_client_version;
    // Two results lead here, success and the accepted one, so the result is passed on for the
    // caller to tell them apart.
    call.success = [=](auto& res) { resultCallback(res.result, res.serverResourceVer); };
    call.Send();
}

void SendServerList(const std::string& id, Callback<ServerListRes&> resultCallback, Callback<> failedCallback) {
    auto call = AskMaster<ServerListReq, ServerListRes>(failedCallback);
    call.request.id = id;
    call.any = [=](auto& res) {
        // With a master server on https, a listed server on plain http is removed; with a master
        // on plain http, all entries stay. Null entries are not matched and remain in the list.
        auto isUnsafe = [](auto& server) { return server && !NetworkMgr::Instance().MayUse(server->serverURL, true); };
        std::erase_if(res.serverInfos, isUnsafe);
        resultCallback(res);
    };
    call.Send();
}

void SendCheckHaveID(const std::string& user_id, Callback<CheckHaveIDRes&> callback, Callback<> failedCallback) {
    auto call = AskMaster<CheckHaveIDReq, CheckHaveIDRes>(failedCallback);
    call.request.id = user_id;
    call.isWhole = [](auto& res) { return IsUsable(res.server_url); };
    call.success = [=](auto& res) {
        // Address and id must be in place before the callback, because a login sent from there
        // goes to this server.
        NetworkMgr::Instance().SetServerURL(res.server_url);
        UserDataManager::I().user_id = user_id;
        Engine::I().settings->SetString("user_id", user_id);
        auto& config = AppManager::I().ServerConfigInfo;
        // The configuration may not have been fetched yet, and the flag needs an object to live
        // in.
        if (!config) config = std::make_shared<ServerConfigInfo>();
        config->isWhiteUser = res.isWhiteUser;
        callback(res);
    };
    call.Send();
}

template <class Req>
static void SendLine(eClientLogType logType, const std::string& msg, bool isSendMaster) {
    Call<Req, DefaultRes> call;
    call.request.clientLogType = logType;
    call.request.msg = msg;
    call.isSendMaster = isSendMaster;
    call.background = true;
    // The reply is taken and ignored whatever its result, as nothing in the game waits for a log
    // line.
    call.any = [](auto&) {};
    call.Send();
}

void SendUnLoginedServerLogging(eClientLogType logType, const std::string& msg) {
    SendLine<UnLoginedServerLoggingReq>(logType, msg, true);
}

void SendServerLogging(eClientLogType logType, const std::string& msg) {
    SendLine<ServerLoggingReq>(logType, msg, false);
}

}  // namespace Network
