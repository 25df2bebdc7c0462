// The calls before the login: where the master server is, whether the game is open and this client new enough, which
// servers there are, and whether the player has an account on the chosen one.
#pragma once

#include <string>

#include "engine/observe/Callback.h"

enum class eAppBuildType : int32_t;
enum class eClientLogType : int32_t;
enum class eResult : int32_t;
struct CheckHaveIDRes;
struct CheckServerMaintenanceRes;
struct ServerListRes;

namespace Network {

// Asks the master server that this build knows for the one to use from now on.
void GetMasterServerURL(eAppBuildType buildType, Callback<> successCallback, Callback<> failedCallback);
// Asks what this client may do; AppManager::ServerConfigInfo holds it then.
void GetServerConfig(eAppBuildType buildType, Callback<> successCallback, Callback<> failedCallback);
// The caller reads the reply's result itself: only `success` means that the servers are open.
void SendCheckServerMaintenance(const std::string& id, Callback<CheckServerMaintenanceRes&> resultCallback,
                                Callback<> failedCallback);
// Fetches the content version that the servers require. The callback gets `success`, or `not_lastest_client_version` if
// a newer client is available. Any other result shows an error message in place of the callback.
void SendGetVersion(Callback<eResult, const std::string&> resultCallback);
void SendServerList(const std::string& id, Callback<ServerListRes&> resultCallback, Callback<> failedCallback);
// Asks the chosen server for the player's account; the result `create_id` means that there is none yet. From then on
// calls go to the game server that the reply names.
void SendCheckHaveID(const std::string& user_id, Callback<CheckHaveIDRes&> callback, Callback<> failedCallback);

// Writes a line into the server's log: the master server's before anybody is signed in, then the game server's.
void SendUnLoginedServerLogging(eClientLogType logType, const std::string& msg);
void SendServerLogging(eClientLogType logType, const std::string& msg);

}  // namespace Network
