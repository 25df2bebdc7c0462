// Everything that the server's calls work on: the accounts, the clock, and the switches of those who run a server.
#pragma once

#include "game/core/util/Const.h"
#include "game/userdata/models/Servers.h"
#include "server/Account.h"
#include "server/Store.h"

// What operators decide. It starts as a test environment that lets every version in; tests change it while it runs.
struct Operation {
    ServerConfigInfo config{.isQA = true};  // so that clients offer the guest sign-in
    // Empty lists take every version of the client; a resource version of "0" asks for no download.
    ServerVersionInfo versions;
    Shared<ServerMaintenanceInfo> maintenance;  // while there is one, nobody gets in
    int sessionSeconds = Const::session_timeout;
    int deletionDays = 7;    // how long a player can take back the deletion of the account
    int64_t clockAhead = 0;  // seconds: tomorrow without waiting for it
};

class Realm {
public:
    explicit Realm(const std::filesystem::path& folder) : accounts(folder / "accounts", Const::userStartAID) {}

    // Seconds since 1970.
    int64_t Now() const;
    DateTime Today() const { return DateTime(std::chrono::seconds(Now())); }

    // The account of a sign-in id, or null. One whose deletion was not taken back in time is gone.
    Account* FindAccount(std::string_view id);
    Account& CreateAccount(const std::string& id);

    // Begins a session and ends the one that the player had before.
    void StartSession(Account& account);
    // The account of a session that still runs, which goes on from now; null for any other.
    Account* FindSession(std::string_view session);

    // Throw a Refusal when the client must be updated first, or has to download newer content.
    void CheckVersion(const ClientVersionInfo& client) const;
    void CheckResources(const ClientVersionInfo& client) const;
    // The version of the content for this kind of build.
    const std::string& ResourceVersion(eAppBuildType build) const;

    Operation operation;
    Store<Account> accounts;
    std::string address;  // by which the caller reached this server

private:
    std::map<int64_t, int64_t> mLastCalls;  // of each account: when it used its session
};

// Ends a call with this result; what the call had changed is taken back.
struct Refusal {
    eResult result;
};
