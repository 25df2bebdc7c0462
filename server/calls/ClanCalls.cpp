// Finding, joining and leading a clan. Vice masters handle requests and settings. Only the master changes grades or the
// name, or disbands the clan.
#include "game/records/calls/ClanCalls.h"

#include "engine/draw/Utf8.h"
#include "engine/reflect/Letters.h"
#include "game/core/ui/UtilHelper.h"
#include "game/tables/ClanTables.h"
#include "game/tables/ConstTables.h"
#include "server/Calls.h"
#include "server/Profile.h"
#include "server/social/Clans.h"

using enum eClanMemberGrade;

namespace {

constexpr size_t longestName = 8, longestNotice = 200, longestList = 50;

bool Contains(const std::vector<int64_t>& uids, int64_t uid) {
    return std::ranges::find(uids, uid) != uids.end();
}

// Requests are stored with the applicant and not with the clan, so all memberships must be
// searched.
std::vector<int64_t> Applicants(Realm& realm, const Clan& clan) {
    std::vector<int64_t> uids;
    for (auto& [uid, membership] : realm.Owned<Membership>().All()) {
        if (Contains(membership.requests, clan.Uid())) uids.push_back(uid);
    }
    return uids;
}

Records<ClanMemberInfo> MemberInfos(Realm& realm, const std::vector<int64_t>& uids) {
    Records<ClanMemberInfo> infos;
    for (int64_t uid : uids) {
        // Members whose account is damaged are left out.
        if (realm.accounts.Look(uid)) infos.push_back(Clans::MemberInfo(realm, uid));
    }
    // The master has the lowest grade value and ordinary members the highest, so the master comes
    // first. Members of equal grade keep the order of the uids.
    std::ranges::stable_sort(infos, {}, &ClanMemberInfo::member_grade);
    return infos;
}

// ---- Checking the input ----

const std::string& CheckedName(Realm& realm, const std::string& name) {
    // Counts characters and not bytes. A Korean name of 3 letters takes 9 bytes in UTF-8 but has
    // the length 3.
    size_t length = FromUtf8(name).size();
    Require(length >= 2 && length <= longestName, eResult::clan_name_length_over);
    Require(IsFitName(name, longestName), eResult::cant_use_nick);
    // The comparison is exact, so names that differ only in upper and lower case count as
    // different. The caller's own clan is compared too, so renaming it to its present name is
    // refused.
    auto hasIt = [&](auto& entry) { return entry.second.info.clan_name == name; };
    Require(!Exists(realm.Kept<Clan>().All(), hasIt), eResult::exist_clan_name);
    return name;
}

const std::string& CheckedNotice(const std::string& notice) {
    Require(FromUtf8(notice).size() <= longestNotice, eResult::clan_notice_length_over);
    // A negative start means that the filter found nothing.
    Require(UtilHelper::BadWordFilter(notice).start < 0, eResult::invalid_request);
    return notice;
}

eClanState CheckedState(eClanState state) {
    // The number comes from the client and may lie outside the enum. The test relies on open being
    // the first state and close the last.
    Require(state >= eClanState::open && state <= eClanState::close, eResult::invalid_request);
    return state;
}

int CheckedMark(int tid, bool isFrame) {
    // Icons and frames share one table, so the kind must be checked, or a frame could be used as
    // an icon.
    Require(Row<tc_clan_icon>(tid).IsFrame() == isFrame, eResult::invalid_data);
    return tid;
}

// ---- Looking at clans ----

GetMyClanInfoRes GetMyClanInfo(Caller& caller, const GetMyClanInfoReq& request) {
    // The uid 0 stands for the caller himself.
    int64_t uid = request.target_user_uid ? request.target_user_uid : caller.user.uid;
    if (request.target_user_uid == 0) {
        caller.Count(eQuestActionType::길드살펴보기);
        // Comes before the clan is looked up, so a player who is accepted now sees his clan in
        // this same reply.
        Clans::AcceptDueRequest(caller);
    }
    auto* clan = Clans::Of(caller.realm, uid);
    // Having no clan isn't an error. The reply is simply empty.
    if (!clan) return {};
    return {.clan_info = clan->Info(), .clan_exp = clan->exp, .myClanMemberInfo = Clans::MemberInfo(caller.realm, uid)};
}

GetClanInfoRes GetClanInfo(Caller& caller, const GetClanInfoReq& request) {
    auto& realm = caller.realm;
    auto& clan = *Require(realm.Kept<Clan>().Look(request.target_clan_uid), eResult::invalid_clan);
    // Compares addresses, so it is true only for the very clan that was looked up, and false for a
    // player without a clan. Outsiders get 0 as the number of join requests.
    bool isOwn = Clans::Of(realm, caller.user.uid) == &clan;
    return {.clan_info = clan.Info(),
            .clan_exp = clan.exp,
            .clanMemberInfos = MemberInfos(realm, clan.info.member_uids),
            .rankInfo = Clans::RankRow(realm, eClanRankType::clan_exp, Clans::ByExp(realm).Of(clan.Uid())),
            .isMyClan = isOwn,
            .joinRequestMemberCount = isOwn ? int(Applicants(realm, clan).size()) : 0};
}

// An empty part gives false, because the range found is empty. ClanList handles an empty name
// separately.
bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
    return !std::ranges::search(text, part, {}, LowerLetter, LowerLetter).empty();
}

ClanListRes ClanList(Caller& caller, const ClanListReq& request) {
    ClanListRes reply;
    // The order by experience decides which clans make it into a list that is cut off at
    // longestList.
    auto ranking = Clans::ByExp(caller.realm);
    for (auto& place : ranking.All()) {
        auto& clan = *caller.realm.Kept<Clan>().Look(place.uid);
        // Without a name, the list shows clans that aren't closed and have room. A search by name
        // also finds closed and full ones.
        bool fits = request.clan_name.empty() ? clan.info.clan_state != eClanState::close && !clan.IsFull()
                                              : ContainsIgnoringCase(clan.info.clan_name, request.clan_name);
        if (fits && reply.clan_infos.size() < longestList) reply.clan_infos.push_back(clan.SimpleInfo());
    }
    return reply;
}

// ---- Joining and leaving ----

void RequireFreedom(Caller& caller) {
    Require(!Clans::Of(caller.realm, caller.user.uid), eResult::already_join_clan);
    // The waiting time is set by ClanLeave.
    Require(caller.realm.Now() >= caller.Own<Membership>().rejoin_date, eResult::unabletojoin_clan);
}

// The clans that the player has asked to join, without those that no longer exist.
std::vector<int64_t>& OpenRequests(Caller& caller) {
    auto& requests = caller.Own<Membership>().requests;
    // Cleans the stored list itself and returns a reference to it, so callers work with the real
    // requests and can rely on each clan being there.
    std::erase_if(requests, [&](int64_t uid) { return !caller.realm.Kept<Clan>().Look(uid); });
    return requests;
}

ClanCreateRes ClanCreate(Caller& caller, const ClanCreateReq& request) {
    RequireFreedom(caller);
    // The checks run while the arguments are built. If one of them throws, Found isn't called and
    // no clan comes into being.
    auto& clan = Clans::Found(caller, {.clan_icon = CheckedMark(request.clan_icon, false),
                                       .clan_frame = CheckedMark(request.clan_frame, true),
                                       .clan_name = CheckedName(caller.realm, request.clan_name),
                                       .clan_notice = CheckedNotice(request.clan_notice),
                                       .clan_state = CheckedState(request.state)});
    caller.Pay(eSubTypeResource::diamond, tc_const::Value("clan_create_cost"));
    // A closed clan takes no new members, so it attracts none.
    if (request.state != eClanState::close) Clans::AttractNeighbours(caller.realm, clan);
    return {.clan_info = clan.Info()};
}

ClanRequestJoinRes ClanRequestJoin(Caller& caller, const ClanRequestJoinReq& request) {
    RequireFreedom(caller);
    auto& clan = *Require(caller.realm.Kept<Clan>().Find(request.target_clan_uid), eResult::invalid_clan);
    // An open clan takes the player at once, without a request.
    if (clan.info.clan_state == eClanState::open) {
        Clans::Admit(caller.realm, clan, caller.user.uid);
        return {.clanState = eClanState::open, .joinedClanInfo = clan.Info()};
    }
    // What remains is a clan that decides on requests itself. A closed one is refused here.
    Require(clan.info.clan_state == eClanState::accept, eResult::clan_join_req_impossible);
    Require(!clan.IsFull(), eResult::max_member);
    // The list is cleaned before it is counted, so requests to vanished clans don't use up the
    // limit.
    auto& requests = OpenRequests(caller);
    Require(!Contains(requests, clan.Uid()), eResult::already_join_request);
    // With a limit of 5, the fifth request is still accepted and the sixth is refused.
    Require(std::ssize(requests) < tc_const::Value("clan_join_request_max_count"), eResult::max_clan_join_request);
    Clans::Apply(caller, clan);
    return {.clanState = eClanState::accept, .requestClanSimpleInfo = clan.SimpleInfo()};
}

// The largest clan that anybody can join.
RecommendClanJoinRes RecommendClanJoin(Caller& caller, const RecommendClanJoinReq&) {
    RequireFreedom(caller);
    auto& clans = caller.realm.Kept<Clan>();
    auto ranking = Clans::ByExp(caller.realm);
    for (auto& place : ranking.All()) {
        auto& clan = *clans.Look(place.uid);
        // The ranking goes from the most experience down, so the first clan that passes this test
        // is the one to join.
        if (clan.info.clan_state != eClanState::open || clan.IsFull()) continue;
        Clans::Admit(caller.realm, clans.Get(place.uid), caller.user.uid);
        return {.joinedClanInfo = clan.Info()};
    }
    // Reached if no open clan has room.
    throw Refusal{eResult::unabletojoin_clan};
}

GetClanRequestJoinListRes GetClanRequestJoinList(Caller& caller, const GetClanRequestJoinListReq&) {
    // A request that is due is handled first, so the list shows what is left after that.
    Clans::AcceptDueRequest(caller);
    GetClanRequestJoinListRes reply;
    // OpenRequests has just removed the vanished clans, so the lookup below needs no check for
    // null.
    for (int64_t uid : OpenRequests(caller))
        reply.clan_infos.push_back(caller.realm.Kept<Clan>().Look(uid)->SimpleInfo());
    return reply;
}

ClanRequestJoinCancelRes ClanRequestJoinCancel(Caller& caller, const ClanRequestJoinCancelReq& request) {
    // The number of erased entries is the condition, so cancelling a request that doesn't exist is
    // refused.
    Require(std::erase(caller.Own<Membership>().requests, request.target_clan_uid), eResult::not_join_request_member);
    return {};
}

ClanLeaveRes ClanLeave(Caller& caller, const ClanLeaveReq&) {
    auto& clan = Clans::Own(caller);
    // The master must hand over his grade first, or disband the clan when he is its last member.
    Require(caller.Own<Membership>().grade != master, eResult::not_leave_clan_master);
    Clans::Dismiss(caller.realm, clan, caller.user.uid);
    // Set after leaving. RequireFreedom refuses to join or found a clan until this time has come.
    caller.Own<Membership>().rejoin_date = caller.realm.Now() + tc_const::Value("clan_rejoin_seconds");
    return {};
}

// ---- Leading ----

Membership& FellowOf(Caller& caller, const Clan& clan, int64_t uid) {
    // Nobody can use this on himself, so a master can't lower his own grade directly and leave the
    // clan without a master.
    Require(uid != caller.user.uid && Contains(clan.info.member_uids, uid), eResult::invalid_clan_member);
    // Returns a reference to the stored record, through which ChangeMemberGrade writes the new
    // grade.
    return caller.realm.Owned<Membership>().Get(uid);
}

GetClanJoinRequestMembersRes GetClanJoinRequestMembers(Caller& caller, const GetClanJoinRequestMembersReq&) {
    return {.clanMemberInfos = MemberInfos(caller.realm, Applicants(caller.realm, Clans::Own(caller, sub_master)))};
}

ClanRequestJoinResponseRes ClanRequestJoinResponse(Caller& caller, const ClanRequestJoinResponseReq& request) {
    auto& clan = Clans::Own(caller, sub_master);
    auto* applicant = caller.realm.Owned<Membership>().Find(request.target_uid);
    // Erases the request while testing for it. An answer uses the request up, whether it is
    // accepted or declined, so a second answer is refused.
    Require(applicant && std::erase(applicant->requests, clan.Uid()), eResult::not_join_request_member);
    if (request.accept) Clans::Admit(caller.realm, clan, request.target_uid);
    return {.clanInfo = clan.Info()};
}

KickMemberRes KickMember(Caller& caller, const KickMemberReq& request) {
    auto& clan = Clans::Own(caller, sub_master);
    auto grade = FellowOf(caller, clan, request.target_user_uid).grade;
    // A vice master can remove only ordinary members. The master can remove vice masters as well.
    Require(grade == member || caller.Own<Membership>().grade == master, eResult::lack_of_authority);
    Clans::Dismiss(caller.realm, clan, request.target_user_uid);
    return {.clanMemberInfos = MemberInfos(caller.realm, clan.info.member_uids)};
}

ChangeMemberGradeRes ChangeMemberGrade(Caller& caller, const ChangeMemberGradeReq& request) {
    auto& clan = Clans::Own(caller, master);
    // The grades run from master, the lowest value, to member, the highest. The number comes from
    // the client, so both ends are tested.
    Require(request.grade >= master && request.grade <= member, eResult::invalid_request);
    FellowOf(caller, clan, request.target_user_uid).grade = request.grade;
    // Naming a new master is a handover: the old one becomes an ordinary member, so the clan keeps
    // exactly one master.
    if (request.grade == master) caller.Own<Membership>().grade = member;
    auto isVice = [&](int64_t uid) { return Clans::MembershipOf(caller.realm, uid).grade == sub_master; };
    // Counted after the change, so the new grade is included. With a limit of 2, a third vice
    // master exceeds it.
    Require(std::ranges::count_if(clan.info.member_uids, isVice) <= tc_const::Value("clan_sub_master_max_count"),
            eResult::sub_master_is_max);
    return {};
}

ClanStateChangeRes ClanStateChange(Caller& caller, const ClanStateChangeReq& request) {
    // Affects new applicants only. Requests that were already made are left as they are here.
    Clans::Own(caller, sub_master).info.clan_state = CheckedState(request.clanState);
    return {};
}

ClanMarkChangeRes ClanMarkChange(Caller& caller, const ClanMarkChangeReq& request) {
    auto& info = Clans::Own(caller, sub_master).info;
    // The type 0 means the icon, and other values mean the frame. CheckedMark then demands a row
    // of the same kind.
    bool isFrame = request.mark_type != 0;
    (isFrame ? info.clan_frame : info.clan_icon) = CheckedMark(request.mark_idx, isFrame);
    return {};
}

ChangeClanNoticeRes ChangeClanNotice(Caller& caller, const ChangeClanNoticeReq& request) {
    auto& info = Clans::Own(caller, sub_master).info;
    // Stores the checked notice and returns the stored text in one step.
    return {.change_clan_notice = info.clan_notice = CheckedNotice(request.notice)};
}

ChangeClanNameRes ChangeClanName(Caller& caller, const ChangeClanNameReq& request) {
    auto& info = Clans::Own(caller, master).info;
    // The name is checked before it is assigned and paid for, so an unfit or taken name costs
    // nothing.
    info.clan_name = CheckedName(caller.realm, request.change_clan_name);
    caller.Pay(eSubTypeResource::diamond, tc_const::Value("clan_change_name_cost"));
    return {.change_clan_name = info.clan_name};
}

ClanDissolutionRes ClanDissolution(Caller& caller, const ClanDissolutionReq&) {
    auto& clan = Clans::Own(caller, master);
    // Only the master may be left. Other members must leave or be removed first.
    Require(clan.info.member_uids.size() == 1, eResult::member_still_exist);
    Clans::Dismiss(caller.realm, clan, caller.user.uid);
    return {};
}

// Nothing else in this file refers to these handlers, so one that is left out of the list can't be
// called.
const Calls calls{GetMyClanInfo,
                  GetClanInfo,
                  ClanList,
                  ClanCreate,
                  ClanRequestJoin,
                  RecommendClanJoin,
                  GetClanRequestJoinList,
                  ClanRequestJoinCancel,
                  ClanLeave,
                  GetClanJoinRequestMembers,
                  ClanRequestJoinResponse,
                  KickMember,
                  ChangeMemberGrade,
                  ClanStateChange,
                  ClanMarkChange,
                  ChangeClanNotice,
                  ChangeClanName,
                  ClanDissolution};

}  // namespace
