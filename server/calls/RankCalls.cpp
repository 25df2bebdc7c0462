// Public rankings, and the rankings shown in a profile.
#include "game/records/calls/RankCalls.h"

#include "server/Calls.h"
#include "server/social/Clans.h"
#include "server/social/Standings.h"

// Players without points are left out.
static Ranking By(const Realm& realm, double (*pointsOf)(const UserInfo&)) {
    return {realm, [&](const UserInfo& user) {
                // An infinite value, possible when a huge power is turned into a double, is
                // lowered to the largest finite number and so can still be ranked.
                double points = std::min(pointsOf(user), std::numeric_limits<double>::max());
                return points > 0 ? std::optional(points) : std::nullopt;
            }};
}

// The id of the highest cleared stage serves directly as the points, so a player who has cleared
// none has 0 and doesn't appear.
Ranking StageRanking(const Realm& realm) {
    return By(realm, [](auto& user) -> double { return user.userStageInfo.clear_stage_id; });
}

namespace {

// If the ranking is split into groups, this returns the group of the player `uid`.
Ranking RankingOf(Realm& realm, eRankType type, int64_t uid) {
    // The uid matters only for the clan, newbie and special rankings. The others are the same for
    // everybody.
    switch (type) {
        case eRankType::stage:
            return StageRanking(realm);
        case eRankType::user_lv:
            return By(realm, [](auto& user) -> double { return user.user_lv; });
        case eRankType::power:
            return By(realm, [](auto& user) -> double { return user.total_power.ToDouble(); });
        case eRankType::clan_raid:
            // Only the members of this player's own clan are ranked, by their raid share of the
            // current week. A player without a clan gets a refusal, not an empty list.
            return Clans::Members(*Require(Clans::Of(realm, uid), eResult::not_clan_member), &ClanShare::raid,
                                  ThisWeek(realm));
        case eRankType::week_pvp:
            return ArenaRanking(realm, ThisWeek(realm));
        case eRankType::newbie_ranking:
            return NewbieRanking(realm, uid);
        case eRankType::special_ranking:
            return SpecialRanking(realm, uid);
        default:
            // The type comes from the client, so values without a ranking here must end in a
            // refusal.
            throw Refusal{eResult::invalid_request};
    }
}

Shared<RankInfo> RowIn(Realm& realm, eRankType type, int64_t uid) {
    // The ranking is chosen for the same uid whose row is wanted, so a player in another group
    // than the caller is placed among that group.
    return Ranking::RowOf<RankInfo>(realm, type, RankingOf(realm, type, uid).Of(uid));
}

RankListRes RankList(Caller& caller, const RankListReq& request) {
    // The list is for the caller's own group, while the calls below follow the player they ask
    // about.
    auto ranking = RankingOf(caller.realm, request.type, caller.user.uid);
    auto reply = ranking.Reply<RankListRes>(caller, request.type, request.offset, request.num);
    reply.rankType = request.type;
    return reply;
}

GetTargetUserRankInfoRes GetTargetUserRankInfo(Caller& caller, const GetTargetUserRankInfoReq& request) {
    // Despite its name, the field carries the row of the requested player, who needn't be the
    // caller.
    return {.myRankInfo = RowIn(caller.realm, request.type, request.user_uid)};
}

UserRankInfoRes UserRankInfo(Caller& caller, const UserRankInfoReq& request) {
    auto& realm = caller.realm;
    int tier = SeasonTier(realm, request.user_uid);
    // The tier is that of the player in the profile and must be known first, because it selects
    // the season group. That group is taken as the caller sees it, and the player's place is then
    // looked up in it.
    auto place = SeasonGroupSeenBy(caller, tier).Of(request.user_uid);
    return {.stageRankInfo = RowIn(realm, eRankType::stage, request.user_uid),
            .seasonRankInfo = Ranking::RowOf<SeasonRankInfo>(realm, eSeasonRankType::season_rank_boss, place),
            .seasonRankTier = tier};
}

const Calls calls{RankList, GetTargetUserRankInfo, UserRankInfo};

}  // namespace
