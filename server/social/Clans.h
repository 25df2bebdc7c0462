// What the server keeps of clans and of their members, and how the two change together. Clans grow by the clan points
// that their members are granted.
#pragma once

#include "server/social/Ranking.h"

// What one member did for the clan in one week. It stays with the clan when the member leaves.
struct ClanShare {
    int week = 0;
    int64_t uid = 0;
    double exp = 0, raid = 0;
    RECORD(ClanShare, week, uid, exp, raid)
};

struct Clan {
    ClanInfo info;  // with the members in the order of their joining
    int64_t exp = 0;
    std::vector<ClanShare> shares;  // of a year, since a member is paid for his last raid only when he comes back
    RECORD(Clan, info, exp, shares)

    int64_t Uid() const { return info.clan_uid; }
    bool IsWhole(int64_t uid) const { return Uid() == uid; }
    int Level() const;
    bool IsFull() const;
    Shared<ClanInfo> Info() const { return std::make_shared<ClanInfo>(info); }
    Shared<ClanSimpleInfo> SimpleInfo() const;
    // To be changed; made when there is none.
    ClanShare& ShareOf(int64_t uid, int week);
};

// A player's clan membership and open requests.
struct Membership {
    int64_t clan_uid = 0;  // 0 is none
    eClanMemberGrade grade{};
    int64_t join_date = 0;
    int64_t contribute = 0;
    bool isRaiding = false;
    std::vector<int64_t> requests;  // the clans whose answer the player waits for
    int64_t rejoin_date = 0;        // after leaving a clan, the earliest time to join another
    int64_t answer_date = 0;        // when a clan that a neighbour leads accepts the player's request
    RECORD(Membership, clan_uid, grade, join_date, contribute, isRaiding, requests, rejoin_date, answer_date)
};

namespace Clans {

// Read-only look-ups. The clan is null for a player without one.
const Membership& MembershipOf(Realm& realm, int64_t uid);
const Clan* Of(Realm& realm, int64_t uid);
Shared<ClanMemberInfo> MemberInfo(Realm& realm, int64_t uid);

// The caller's clan, to be changed. Refuses the call unless the caller is a member of this grade or a higher one.
Clan& Own(Caller& caller, eClanMemberGrade least = eClanMemberGrade::member);

// Makes the caller the master of a new clan.
Clan& Found(Caller& caller, ClanInfo info);
// Adds a member and withdraws the player's requests to other clans. Refuses the call if the clan is full.
void Admit(Realm& realm, Clan& clan, int64_t uid, eClanMemberGrade grade = eClanMemberGrade::member);
// Removes a member. A master is succeeded by the highest and oldest member, and a clan without members is deleted.
void Dismiss(Realm& realm, Clan& clan, int64_t uid);

// Neighbours make no calls, so the server acts for them. A clan that one of them leads accepts a request after a
// minute; this admits the caller if that minute is over.
void AcceptDueRequest(Caller& caller);
// Has two neighbours without a clan ask to join this one.
void AttractNeighbours(Realm& realm, const Clan& clan);
// Stores the caller's request to join.
void Apply(Caller& caller, const Clan& clan);

// Rankings of the clans by total experience, by a week's experience or by a week's raid, and of one clan's members by
// either of the weekly figures.
Ranking ByExp(Realm& realm);
Ranking ByWeek(Realm& realm, double ClanShare::*points, int week);
Ranking Members(const Clan& clan, double ClanShare::*points, int week);

Shared<ClanRankInfo> RankRow(Realm& realm, eClanRankType type, const Ranking::Place& place);

}  // namespace Clans
