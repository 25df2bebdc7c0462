// Everything that the server's calls work on: the accounts, the clock, and the switches of those who run a server.
#pragma once

#include <random>

#include "game/core/util/Const.h"
#include "game/userdata/models/Servers.h"
#include "server/Account.h"
#include "server/Refusal.h"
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
    // In a played run this takes the place of the machine's clock, in seconds since 1970. The client moves it on.
    std::optional<int64_t> playedTime;
};

class Realm {
public:
    explicit Realm(const std::filesystem::path& folder);

    // The records of a class that belong to everybody, such as the clans.
    template <class Record>
    Store<Record>& Kept() {
        return Open<Record>("");
    }
    // Those of which each player has one, under the player's uid. They go with the account.
    template <class Record>
    Store<Record>& Owned() {
        return Open<Record>(ownedPrefix);
    }

    // Seconds since 1970.
    int64_t Now() const;
    DateTime Today() const { return DateTime(std::chrono::seconds(Now())); }

    // The account of a sign-in id, or null. One whose deletion was not taken back in time is gone. Refuses the call
    // for a damaged account, so that no empty one takes its place.
    Account* FindAccount(std::string_view id);
    // Whether the account of this id is on the disk, but can't be read.
    bool IsDamaged(std::string_view id) const;
    Account& CreateAccount(const std::string& id);

    // Begins the player's day, unless that has happened today.
    void BeginDay(Account& account);

    // Begins a session and ends the one that the player had before.
    void StartSession(Account& account);
    // The account of a session that still runs, which goes on from now; null for any other.
    Account* FindSession(std::string_view session);

    // Throw a Refusal when the client must be updated first, or has to download newer content.
    void CheckVersion(const ClientVersionInfo& client) const;
    void CheckResources(const ClientVersionInfo& client) const;
    // The version of the content for this kind of build.
    const std::string& ResourceVersion(eAppBuildType build) const;

    // A whole number from 0 up to, not including, the bound.
    int64_t Roll(int64_t bound) {
        return std::uniform_int_distribution<int64_t>(0, std::max<int64_t>(bound, 1) - 1)(dice);
    }
    // One of the list, each as likely as its weight says. Throws when nothing has a weight.
    const auto& Draw(const auto& list, auto weightOf) {
        int64_t sum = 0;
        for (auto& entry : list) sum += weightOf(entry);
        int64_t roll = Roll(sum);
        for (auto& entry : list) {
            if ((roll -= weightOf(entry)) < 0) return entry;
        }
        throw std::logic_error("there is nothing to draw from");
    }
    // The server's own, since a client may run in the same program.
    std::mt19937_64 dice{std::random_device()()};

    Operation operation;
    Database database;
    Store<Account>& accounts;
    std::string address;  // by which the caller reached this server

private:
    template <class Record>
    Store<Record>& Open(const std::string& prefix) {
        auto make = []() -> std::unique_ptr<Shelf> { return std::make_unique<Store<Record>>(); };
        return static_cast<Store<Record>&>(database.Open(prefix + std::string(ClassOf<Record>().name), make));
    }
    static constexpr const char* ownedPrefix = "own ";

    std::map<int64_t, int64_t> mLastCalls;  // of each account: when it used its session
};
