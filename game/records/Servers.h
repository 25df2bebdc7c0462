// Builds and servers: which may play together, which are closed, and where they are.
#pragma once

#include "game/records/Messages.h"
#include "game/records/Result.h"
#include "game/util/Enums.h"

// ---- Servers and sessions ----

// A server in the list from which the player chooses. From Const::GLOBAL_SERVER_UID on they are global ones.
struct ServerInfo {
    int UID = 0;
    eServerState state{};
    std::string serverURL;
    std::string serverName;
    RECORD(ServerInfo, UID, state, serverURL, serverName)
};

struct DBLinkInfo {
    bool access_new_user = true;
    std::vector<std::string> server_urls;
    RECORD(DBLinkInfo, access_new_user, server_urls)
};

struct RedisDBInfo {
    int64_t UID = 0;
    std::string host;
    int port = 0;
    RECORD(RedisDBInfo, UID, host, port)
};

struct UIDInfo {
    eResult result{};
    int64_t uid = 0;
    int session_refresh_time = 0;
    RECORD(UIDInfo, result, uid, session_refresh_time)
};

struct SessionInfo {
    std::string session_id;
    int64_t expire = 0;
    RECORD(SessionInfo, session_id, expire)
};

// ---- Versions ----

// The build that speaks to the server, with the version of the content that it has downloaded.
struct ClientVersionInfo {
    eAppBuildType buildType{};
    std::string lastestVer;
    std::string resourceVer;
    RECORD(ClientVersionInfo, buildType, lastestVer, resourceVer)
};

struct ServerVersionInfo {
    std::vector<std::string> allowVersion;
    std::vector<std::string> recommendVersion;
    std::string resourceVer_AOS = "0";
    std::string resourceVer_IOS = "0";
    RECORD(ServerVersionInfo, allowVersion, recommendVersion, resourceVer_AOS, resourceVer_IOS)
};

struct CachedServerVersionInfo {
    eAppBuildType buildType{};
    std::string resourceVer;
    RECORD(CachedServerVersionInfo, buildType, resourceVer)
};

// ---- Switches and maintenance ----

// What the master server allows this client.
struct ServerConfigInfo {
    bool isQA = false;
    bool isWhiteUserQA = false;
    bool isWhiteUser = false;
    RECORD(ServerConfigInfo, isQA, isWhiteUserQA, isWhiteUser)
};

struct ServerMaintenanceInfo {
    int64_t uid = 0;
    DateTime startDate;
    DateTime endDate;
    std::string message;
    std::string linkURL;
    Records<LocaleStringInfo> localeMessages;
    Records<LocaleStringInfo> localeLinkURLs;
    RECORD(ServerMaintenanceInfo, uid, startDate, endDate, message, linkURL, localeMessages, localeLinkURLs)
};

// Someone who may play while the server is closed to others.
struct WhitelistInfo {
    int64_t uid = 0;
    std::string name;
    std::string message;
    RECORD(WhitelistInfo, uid, name, message)
};

struct ContentsSwitch {
    eLimitContentsType contentsType{};
    bool isPossible = false;
    RECORD(ContentsSwitch, contentsType, isPossible)
};
