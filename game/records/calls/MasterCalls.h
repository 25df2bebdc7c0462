// The calls to the master server, made before anybody is signed in: where the servers are, which of them are open, and
// which version they need.
#pragma once

#include "game/records/Servers.h"
#include "game/records/calls/Call.h"

// Where this build finds its master server from now on.
struct GetMasterServerURLReq {
    static constexpr auto path = "api/v1/Master/GetMasterServerURL";
    eAppBuildType appBuildType{};
    RECORD(GetMasterServerURLReq, appBuildType)
};
struct GetMasterServerURLRes : DefaultRes {
    std::string masterServerURL;
    RECORD(GetMasterServerURLRes, masterServerURL)
};

struct GetServerConfigReq {
    static constexpr auto path = "api/v1/Master/GetServerConfig";
    eAppBuildType appBuildType{};
    RECORD(GetServerConfigReq, appBuildType)
};
struct GetServerConfigRes : DefaultRes {
    ServerConfigInfo configInfo;
    RECORD(GetServerConfigRes, configInfo)
};

// Whether the servers are closed for maintenance, and what to tell the player.
struct CheckServerMaintenanceReq {
    static constexpr auto path = "api/v1/Master/CheckServerMaintenance";
    std::string id;
    RECORD(CheckServerMaintenanceReq, id)
};
struct CheckServerMaintenanceRes : DefaultRes {
    Shared<ServerMaintenanceInfo> info;
    RECORD(CheckServerMaintenanceRes, info)
};

// Whether this build may play, and the version of the content that it needs.
struct SelectVersionReq {
    static constexpr auto path = "api/v1/Master/Version";
    ClientVersionInfo versionInfo;
    RECORD(SelectVersionReq, versionInfo)
};
struct VersionRes : DefaultRes {
    std::string serverResourceVer;
    RECORD(VersionRes, serverResourceVer)
};

struct ServerListReq {
    static constexpr auto path = "api/v1/Master/ServerList";
    std::string id;
    RECORD(ServerListReq, id)
};
struct ServerListRes : DefaultRes {
    Records<ServerInfo> serverInfos;
    RECORD(ServerListRes, serverInfos)
};

// Whether the player has an account on the chosen server.
struct CheckHaveIDReq {
    static constexpr auto path = "api/v1/Master/CheckHaveID";
    std::string id;
    RECORD(CheckHaveIDReq, id)
};
struct CheckHaveIDRes : DefaultRes {
    std::string server_url;
    bool isWhiteUser = false;
    RECORD(CheckHaveIDRes, server_url, isWhiteUser)
};

// ---- Lines for the server's log; nobody reads the replies ----

struct ServerLoggingReq : DefaultReq {
    static constexpr auto path = "api/v1/Common/ServerLogging";
    eClientLogType clientLogType{};
    std::string msg;
    RECORD(ServerLoggingReq, clientLogType, msg)
};
// Like ServerLoggingReq, but for use before anybody is signed in.
struct UnLoginedServerLoggingReq {
    static constexpr auto path = "api/v1/Common/UnLoginedServerLogging";
    std::optional<std::string> session_id;
    eClientLogType clientLogType{};
    std::string msg;
    RECORD(UnLoginedServerLoggingReq, session_id, clientLogType, msg)
};

// ---- Only the operators' tools send these ----

struct UpdateServerVersionReq {
    eAppBuildType buildType{};
    std::string resourceVersion;
    RECORD(UpdateServerVersionReq, buildType, resourceVersion)
};
struct UpdateServerVersionRes : DefaultRes {};

struct UpdateServerMaintenanceReq {
    std::string notice = "점검 중 입니다.<br>자세한 사항은 라운지를 참고하세요.";
    RECORD(UpdateServerMaintenanceReq, notice)
};
struct UpdateServerMaintenanceRes : DefaultRes {};

struct SelectNoticeReq {
    RECORD(SelectNoticeReq)
};

struct FindOtherServerUserReq {
    int64_t target_uid = 0;
    RECORD(FindOtherServerUserReq, target_uid)
};
