// Everything that the server's calls work on: the accounts, the clock, and the switches of those who run a server.
#pragma once

#include <random>

#include "game/records/Servers.h"
#include "game/util/Const.h"
#include "server/Account.h"
#include "server/Refusal.h"
#include "server/Store.h"

// What operators decide. It starts open to every version of the client; tests change it while it runs.
struct Operation {
    ServerConfigInfo config;  // with isQA, clients take typed accounts and show the testers' controls
    // Empty lists take every version of the client; a resource version of "0" asks for no download.
    ServerVersionInfo versions;
    Shared<ServerMaintenanceInfo> maintenance;  // while there is one, nobody gets in
    int sessionSeconds = Const::session_timeout;
    int deletionDays = 7;    // how long a player can take back the deletion of the account
    int64_t clockAhead = 0;  // seconds added to the clock, to reach a later day at once
    // Players who come back after weeks are asked whether the date is right, since the machine's clock may be wrong.
    bool asksForDate = false;
    // In a scripted run this replaces the machine's clock, in seconds since 1970 in UTC. The client advances it.
    std::optional<int64_t> playedTime;
};

class Realm {
public:
    explicit Realm(const std::filesystem::path& folder, Operation operation = {});

    // The records of a class that belong to everybody, such as the clans.
    template <class Record>
    Store<Record>& Kept() {
        return Open<Record>("");
    }
    // The records of a class that each player has one of, by the player's uid. They are deleted with the account.
    template <class Record>
    Store<Record>& Owned() {
        return Open<Record>(ownedPrefix);
    }

    // Seconds since 1970, as a wall clock shows them in the machine's time zone: the player's day begins at his midnight.
    // The machine's clock may be corrected, but this one never goes back: players would have to wait until it has passed
    // the dates that they have got.
    int64_t Now() const;
    DateTime Today() const { return DateTime(std::chrono::seconds(Now())); }
    // Sets the server's clock by the machine's. Called before each request.
    void SetClock();
    // Whether to ask this player for the date before he signs in. Whoever comes again after reading it has confirmed it.
    // Until then nobody gets in, because a wrong date would end everything that is limited in time.
    bool AsksForDate(const std::string& id);

    // The account of a sign-in id, or null. An account whose deletion period has passed is gone. Refuses the call for a
    // damaged account, so that it isn't replaced by an empty one.
    Account* FindAccount(std::string_view id);
    // Whether the account of this id is on the disk, but can't be read.
    bool IsDamaged(std::string_view id) const;
    Account& CreateAccount(const std::string& id);

    // Begins the player's day, unless that has happened today.
    void BeginDay(Account& account);

    // Begins a session and ends the one that the player had before.
    void StartSession(Account& account);
    // The account of a valid session, whose time-out starts anew; null for any other session.
    Account* FindSession(std::string_view session);
    // When the player was last signed in, to the minute.
    int64_t LastSeenOf(const UserInfo& user);

    // Throw a Refusal when the client must be updated first, or has to download newer content.
    void CheckVersion(const ClientVersionInfo& client) const;
    void CheckResources(const ClientVersionInfo& client) const;
    // The version of the content for this kind of build.
    const std::string& ResourceVersion(eAppBuildType build) const;

    // A whole number from 0 up to, not including, the bound.
    int64_t Roll(int64_t bound) {
        return std::uniform_int_distribution<int64_t>(0, std::max<int64_t>(bound, 1) - 1)(dice);
    }
    // Picks a random element by weight. Throws if no element has a weight.
    const auto& Draw(const auto& list, auto weightOf) {
        int64_t sum = 0;
        for (auto& entry : list) sum += weightOf(entry);
        int64_t roll = Roll(sum);
        for (auto& entry : list) {
            if ((roll -= weightOf(entry)) < 0) return entry;
        }
        throw std::logic_error("there is nothing to draw from");
    }
    // The server's own generator, since a client may run in the same program.
    std::mt19937_64 dice{std::random_device()()};

    Operation operation;
    Database database;
    Store<Account>& accounts;
    std::string address;  // the address by which the caller reached this server

private:
    template <class Record>
    Store<Record>& Open(const std::string& prefix) {
        auto make = []() -> std::unique_ptr<Shelf> { return std::make_unique<Store<Record>>(); };
        return static_cast<Store<Record>&>(database.Open(prefix + std::string(ClassOf<Record>().name), make));
    }
    static constexpr const char* ownedPrefix = "own ";

    // How far the server's clock is ahead of the machine's.
    struct ClockLead {
        static constexpr bool canBeginAnew = true;
        int64_t seconds = 0;
        RECORD(ClockLead, seconds)
    };
    // What the machine's wall clock shows, or would show if summer time had neither begun nor ended since the start.
    int64_t MachineTime() const;
    // Sets how far the server's clock is ahead; `latest` is the latest date that it has reached.
    void SetLead(int64_t latest);
    // Decides whether players are asked for the date.
    void JudgeDate(int64_t lastVisit);

    // Seconds that the machine's wall clock is ahead of UTC. Read only at the start, because sessions would time out when
    // the clock skips an hour.
    int64_t mTimeZone = 0;
    bool mHasStarted = false;  // false until SetClock is first called
    Store<ClockLead>& mClockLeads;
    enum class Date { certain, doubtful, confirmed } mDate = Date::certain;
    std::map<std::string, DateTime> mAskedOn;  // for each player who was asked, the date that he read
    std::map<int64_t, int64_t> mLastCalls;     // for each account, when it last used its session
};
