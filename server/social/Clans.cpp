/*
 * Keeps a clan's member list and each player's own membership record in step, and carries
 * requests, weekly points and rankings on top of them. Admit and Dismiss change both sides
 * together, while MembershipOf, Of and MemberInfo only read. Apply stores a request that
 * AcceptDueRequest grants at a later login if a neighbour leads the clan. Granted clan points feed
 * the clan's total, the member's weekly share and his contribution, from which the rankings are
 * then computed. The hooks at the end tie this to quests, login and the deletion of accounts.
 */
#include "server/social/Clans.h"

#include "game/records/calls/AccountCalls.h"
#include "game/tables/ClanTables.h"
#include "game/userdata/queries/ClanExtension.h"
#include "server/Quests.h"
#include "server/social/Neighbours.h"

// The level isn't stored but computed from the experience, so added points can raise the member
// limit in IsFull at once.
int Clan::Level() const {
    return ClanExtension::GetCalcClanLevel(exp);
}

bool Clan::IsFull() const {
    return std::ssize(info.member_uids) >= Row<tc_clan_exp>(Level()).MEMBER_COUNT;
}

Shared<ClanSimpleInfo> Clan::SimpleInfo() const {
    return std::make_shared<ClanSimpleInfo>(Uid(), info.clan_icon, info.clan_frame, info.clan_name,
                                            int(info.member_uids.size()), info.clan_state, Level());
}

// Old shares are dropped here and nowhere else: a call for week 100 erases those before week 48.
// The result points into `shares`, so another call can invalidate it.
ClanShare& Clan::ShareOf(int64_t uid, int week) {
    constexpr int weeksKept = 52;
    std::erase_if(shares, [&](auto& share) { return share.week < week - weeksKept; });
    auto own = std::ranges::find_if(shares, [&](auto& share) { return share.uid == uid && share.week == week; });
    return own == shares.end() ? shares.emplace_back(week, uid) : *own;
}

// ---- Members ----

const Membership& Clans::MembershipOf(Realm& realm, int64_t uid) {
    // Stands in for players without a record. Its clan_uid of 0 means no clan, and callers get a
    // valid reference in either case.
    static const Membership none;
    auto* membership = realm.Owned<Membership>().Look(uid);
    return membership ? *membership : none;
}

const Clan* Clans::Of(Realm& realm, int64_t uid) {
    return realm.Kept<Clan>().Look(MembershipOf(realm, uid).clan_uid);
}

Shared<ClanMemberInfo> Clans::MemberInfo(Realm& realm, int64_t uid) {
    auto& user = *Require(realm.accounts.Look(uid), eResult::invalid_uid)->user;
    auto& member = MembershipOf(realm, uid);
    return std::make_shared<ClanMemberInfo>(member.clan_uid, uid, user.nick, member.grade, member.join_date,
                                            realm.LastSeenOf(user), std::make_shared<UserViewInfo>(user.viewInfo),
                                            member.contribute);
}

Clan& Clans::Own(Caller& caller, eClanMemberGrade least) {
    auto& member = MembershipOf(caller.realm, caller.user.uid);
    auto& clan = *Require(caller.realm.Kept<Clan>().Find(member.clan_uid), eResult::not_clan_member);
    // A smaller grade value is a higher rank, so the default `least` admits ordinary members and
    // `master` only the master.
    Require(member.grade <= least, eResult::lack_of_authority);
    return clan;
}

// The uid and creation date in `info` are overwritten, but its member list is kept and Admit
// appends the caller to it, so it has to come in empty.
Clan& Clans::Found(Caller& caller, ClanInfo info) {
    auto& clans = caller.realm.Kept<Clan>();
    info.clan_uid = clans.NewUid();
    info.create_date = caller.realm.Now();
    auto& clan = clans.Get(info.clan_uid) = {.info = info};
    Admit(caller.realm, clan, caller.user.uid, eClanMemberGrade::master);
    return clan;
}

void Clans::Admit(Realm& realm, Clan& clan, int64_t uid, eClanMemberGrade grade) {
    // Checked before anything changes, so a refusal leaves the clan and the membership as they
    // were.
    Require(!clan.IsFull(), eResult::max_member);
    clan.info.member_uids.push_back(uid);
    // Replaces the whole record: the contribution starts at 0, and open requests and both waiting
    // dates are gone.
    realm.Owned<Membership>().Get(uid) = {.clan_uid = clan.Uid(), .grade = grade, .join_date = realm.Now()};
}

void Clans::Dismiss(Realm& realm, Clan& clan, int64_t uid) {
    auto& memberships = realm.Owned<Membership>();
    auto& members = clan.info.member_uids;
    // Clears the membership and reads the old grade in one step. As this resets rejoin_date too, a
    // waiting time must be set after Dismiss, not before.
    bool wasMaster = std::exchange(memberships.Get(uid), {}).grade == eClanMemberGrade::master;
    std::erase(members, uid);
    // The clan is gone after this, so callers must not use their reference to it without knowing
    // that members remain.
    if (members.empty()) return realm.Kept<Clan>().Remove(clan.Uid());
    if (!wasMaster) return;
    // Somebody whose membership is damaged comes last.
    int64_t heir = std::ranges::min(members, {}, [&](int64_t member) {
        // False sorts before true, so intact records come first, then the highest grade. Among
        // equals min takes the first, which is the oldest member because the list is in order of
        // joining.
        return std::pair(memberships.IsDamaged(member), MembershipOf(realm, member).grade);
    });
    if (auto* master = memberships.Find(heir)) master->grade = eClanMemberGrade::master;
}

// ---- Requests to and from neighbours ----

// Once somebody has signed in to a computer-made account, the server no longer acts for it.
static bool IsNeighbour(const Account& account) {
    if (!account.user->session_id.empty()) return false;
    for (int number = 1; number <= neighbourCount; ++number) {
        if (account.id == NeighbourId(number)) return true;
    }
    return false;
}

static bool IsLedByNeighbour(Realm& realm, const Clan& clan) {
    return std::ranges::any_of(clan.info.member_uids, [&](int64_t uid) {
        // The account is null if it is damaged.
        auto* account = realm.accounts.Look(uid);
        return account && Clans::MembershipOf(realm, uid).grade == eClanMemberGrade::master && IsNeighbour(*account);
    });
}

void Clans::Apply(Caller& caller, const Clan& clan) {
    constexpr int secondsToAnswer = 60;
    auto& applicant = caller.Own<Membership>();
    applicant.requests.push_back(clan.Uid());
    // One date serves all requests, so a later one postpones the earlier: after requests at 1000
    // and 1030, both wait until 1090.
    if (IsLedByNeighbour(caller.realm, clan)) applicant.answer_date = caller.realm.Now() + secondsToAnswer;
}

void Clans::AcceptDueRequest(Caller& caller) {
    auto& realm = caller.realm;
    auto& applicant = MembershipOf(realm, caller.user.uid);
    // The date is also 0 when no neighbour was asked; the check of the clan's leader below then
    // keeps such requests waiting.
    if (realm.Now() < applicant.answer_date) return;
    for (int64_t clan_uid : applicant.requests) {
        auto* clan = realm.Kept<Clan>().Look(clan_uid);
        if (!clan || clan->IsFull() || !IsLedByNeighbour(realm, *clan)) continue;
        // Must leave the loop at once, because Admit replaces the record whose `requests` are
        // being iterated. The oldest request that can be granted wins.
        return Admit(realm, realm.Kept<Clan>().Get(clan_uid), caller.user.uid);
    }
}

void Clans::AttractNeighbours(Realm& realm, const Clan& clan) {
    int wanted = 2;
    for (auto& [uid, account] : realm.accounts.All()) {
        if (!IsNeighbour(account) || Of(realm, uid) || realm.Owned<Membership>().IsDamaged(uid)) continue;
        // No answer_date is set, since here the clan has to answer and not the neighbour.
        realm.Owned<Membership>().Get(uid).requests.push_back(clan.Uid());
        if (--wanted == 0) return;
    }
}

// ---- Rankings ----

Ranking Clans::ByExp(Realm& realm) {
    std::vector<Ranking::Place> places;
    for (auto& [uid, clan] : realm.Kept<Clan>().All()) places.push_back({uid, double(clan.exp)});
    return Ranking(std::move(places));
}

// The points that a member earned for the clan in a week; with uid 0, those of all members.
static double Sum(const Clan& clan, double ClanShare::*points, int week, int64_t uid = 0) {
    double sum = 0;
    for (auto& share : clan.shares) {
        // With uid 0 the shares of members who have left count too, so a clan's sum can exceed
        // that of the members listed by Members.
        if (share.week == week && (uid == 0 || share.uid == uid)) sum += share.*points;
    }
    return sum;
}

// For equal points, the clan with more experience is ahead.
Ranking Clans::ByWeek(Realm& realm, double ClanShare::*points, int week) {
    // Starting from the order by experience is what settles ties, so Ranking has to keep the order
    // of equal places. Clans without points that week stay in with 0.
    auto places = ByExp(realm).All();
    for (auto& place : places) place.points = Sum(*realm.Kept<Clan>().Look(place.uid), points, week);
    return Ranking(std::move(places));
}

Ranking Clans::Members(const Clan& clan, double ClanShare::*points, int week) {
    std::vector<Ranking::Place> places;
    for (int64_t uid : clan.info.member_uids) places.push_back({uid, Sum(clan, points, week, uid)});
    return Ranking(std::move(places));
}

// The place must come from a ranking of clans that still exist, not from Members, whose uids are
// players.
Shared<ClanRankInfo> Clans::RankRow(Realm& realm, eClanRankType type, const Ranking::Place& place) {
    return std::make_shared<ClanRankInfo>(type, place.points, place.rank,
                                          realm.Kept<Clan>().Look(place.uid)->SimpleInfo());
}

// ---- Additions to other calls ----

// Clan points go to the player's clan. Without a clan they are lost.
static bool GrantClanPoints(Caller& caller, const RewardInfo& reward) {
    // Asked first because Own would refuse the whole call, and with it the other rewards.
    if (!Clans::Of(caller.realm, caller.user.uid)) return false;
    int64_t points = reward.GetValue().ToInt64();
    auto& clan = Clans::Own(caller);
    clan.exp += points;
    clan.ShareOf(caller.user.uid, ThisWeek(caller.realm)).exp += double(points);
    caller.Own<Membership>().contribute += points;
    // The predicate accepts any entry, so several grants in one call add up in a single one.
    FindOrAdd(caller.rewardResult.addStackReward.clanPointInfos, [](auto&) { return true; }, {})->count += points;
    return false;
}

static const Granting clanPoints{eRewardMainType::clan_point, GrantClanPoints};

static const Hook<QuestClaimed> membersOnly{[](Caller& caller, const QuestClaimed& claim) {
    // Called only for its refusal when the player has no clan; the clan itself isn't needed.
    if (claim.row.QUEST_CATEGORY == eQuestCategory::clanQuest) Clans::Own(caller);
}};

static const Hook<Replying<LoginRes<UserInfo>>> login{[](Caller& caller, const Replying<LoginRes<UserInfo>>& login) {
    // Comes before the look-up, so that a player admitted just now already sees the new clan in
    // this reply.
    Clans::AcceptDueRequest(caller);
    auto* clan = Clans::Of(caller.realm, caller.user.uid);
    if (!clan) return;
    login.reply.my_clan_uid = clan->Uid();
    login.reply.myClanMemberInfo = Clans::MemberInfo(caller.realm, caller.user.uid);
}};

// Players must leave their clan before they can delete their account, and can't join one while the deletion is pending.
static const Hook<Replying<RegistDeleteAccountRes>> deletion{
    [](Caller& caller, const Replying<RegistDeleteAccountRes>&) {
        Require(!Clans::Of(caller.realm, caller.user.uid), eResult::delete_account_clan_joined);
        caller.Own<Membership>().requests.clear();
    }};

// An account deleted by an operator may still be in a clan, so it is removed there.
static const Hook<Leaving> leaving{[](Caller& caller, const Leaving&) {
    if (Clans::Of(caller.realm, caller.user.uid)) Clans::Dismiss(caller.realm, Clans::Own(caller), caller.user.uid);
}};
