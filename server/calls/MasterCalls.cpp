// Calls before the login: the list of servers, maintenance, and whether an account exists.
#include "game/records/calls/MasterCalls.h"

#include "server/Calls.h"

static GetMasterServerURLRes GetMasterServerURL(Realm& realm, const GetMasterServerURLReq&) {
    return {.masterServerURL = realm.address};
}

static GetServerConfigRes GetServerConfig(Realm& realm, const GetServerConfigReq&) {
    return {.configInfo = realm.operation.config};
}

static CheckServerMaintenanceRes CheckServerMaintenance(Realm& realm, const CheckServerMaintenanceReq&) {
    auto& maintenance = realm.operation.maintenance;
    return {{maintenance ? eResult::server_maintenance : eResult::success}, maintenance};
}

static VersionRes Version(Realm& realm, const SelectVersionReq& request) {
    realm.CheckVersion(request.versionInfo);
    auto& recommended = realm.operation.versions.recommendVersion;
    bool isRecommended =
        recommended.empty() || std::ranges::find(recommended, request.versionInfo.lastestVer) != recommended.end();
    return {{isRecommended ? eResult::success : eResult::not_lastest_client_version},
            realm.ResourceVersion(request.versionInfo.buildType)};
}

// This server is the only entry.
static ServerListRes ServerList(Realm& realm, const ServerListReq&) {
    ServerInfo server{.UID = 1, .state = eServerState::recommend, .serverURL = realm.address, .serverName = "서버 1"};
    return {.serverInfos = {std::make_shared<ServerInfo>(std::move(server))}};
}

static CheckHaveIDRes CheckHaveID(Realm& realm, const CheckHaveIDReq& request) {
    if (request.id.empty()) throw Refusal{eResult::invalid_id};
    // A damaged account counts as existing. The login then reports the damage.
    bool exists = realm.IsDamaged(request.id) || realm.FindAccount(request.id);
    return {{exists ? eResult::success : eResult::create_id}, realm.address};
}

static const Calls calls{GetMasterServerURL, GetServerConfig, CheckServerMaintenance, Version, ServerList, CheckHaveID};
