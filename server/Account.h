// What the server keeps of a player: the state that the player sees, and what only the server knows.
#pragma once

#include "game/records/Accounts.h"
#include "game/records/UserInfo.h"

struct Account {
    std::string id;         // from the sign-in
    Shared<UserInfo> user;  // includes the session id, so that a session survives a restart
    Records<ChatBlockInfo> chatBlockList;
    Shared<BanUserInfo> ban;             // while set, the player can't log in until the ban ends
    Shared<DeleteAccountInfo> deletion;  // asked for by the player, who can still take it back
    int64_t dayBegan = 0;                // when the player first called on the latest day
    RECORD(Account, id, user, chatBlockList, ban, deletion, dayBegan)

    int64_t Uid() const { return user->uid; }
    bool IsWhole(int64_t uid) const { return !id.empty() && user && user->uid == uid; }
};

// When the player last made a call. It is updated once a minute at most, so that not every call has to store it.
struct LastSeen {
    static constexpr bool canBeginAnew = true;
    int64_t date = 0;
    RECORD(LastSeen, date)
};

// The cards and the butler that everybody has from the start, by their rows in tc_player and tc_ruzaz.
constexpr PlayerEquipInfo firstParty{.zoffle = 1000, .dorvik = 2000, .pelmora = 3000, .quillo = 4000, .ruzaz = 1};

// The state in which everybody starts.
Shared<UserInfo> MakeNewUser(int64_t uid, int64_t now);
