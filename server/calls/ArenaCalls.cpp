// The arena. The server picks the opponent and trusts the client's report of who won. A fight changes only the
// challenger's score. Scores are lowered at the start of each week.
#include "game/records/calls/RankCalls.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/RankTables.h"
#include "server/Calls.h"
#include "server/Profile.h"
#include "server/social/Standings.h"

// The points with which a player stands in a week.
static double PointsIn(int week, const RoundResult& last) {
    // Points entered for this very week count in full.
    if (last.round == week) return last.points;
    // An older result is lowered: the tier of the old points names a RESET_TIER, and the lowest
    // score of that tier is what remains. The stored points stay as they are, so a player who
    // stays away for five weeks is lowered no further than one who missed a single week.
    return Row<tc_pvp_tier>(tc_pvp_tier::Of(last.points).RESET_TIER).SCORE_MIN;
}

// The weekly lowering happens here, while the ranking is computed. Nothing has to rewrite the
// stored results when a new week begins.
Ranking ArenaRanking(Realm& realm, int week) {
    return RankResults<ArenaResults>(realm, week, [&](const RoundResult& last) { return PointsIn(week, last); });
}

namespace {

constexpr auto kind = eRankType::week_pvp;
constexpr int placesAround = 10, leaders = 10;
constexpr size_t rememberedOpponents = 3;

// The ranking shows the scores of the moment in which it is asked for. EndFight therefore asks
// twice, once before and once after it enters the new score.
Ranking ThisWeeksRanking(Caller& caller) {
    return ArenaRanking(caller.realm, ThisWeek(caller.realm));
}

// A player who didn't fight last week has no rank.
Ranking::Place LastWeeksPlace(Caller& caller) {
    int week = ThisWeek(caller.realm) - 1;
    // This check is needed because PointsIn also gives points for older results, so the ranking
    // alone could list somebody who didn't fight last week. Such a player gets a place that holds
    // nothing but his uid.
    if (!caller.Own<ArenaResults>().Has(week)) return {caller.user.uid};
    return ArenaRanking(caller.realm, week).Of(caller.user.uid);
}

// Makes a copy, so the reply must be built after the last change to the record.
Shared<PvpInfo> InfoOf(const Caller& caller) {
    return std::make_shared<PvpInfo>(caller.user.pvpInfo);
}

// ---- Standings ----

GetPvpInfoRes GetPvpInfo(Caller& caller, const GetPvpInfoReq&) {
    return {.pvpInfo = InfoOf(caller),
            .rankInfos = Ranking::RowsOf<RankInfo>(caller.realm, kind, ThisWeeksRanking(caller).Page(0, leaders)),
            .lastWeekRankInfo = Ranking::RowOf<RankInfo>(caller.realm, kind, LastWeeksPlace(caller))};
}

RefreshPvpInfoRes RefreshPvpInfo(Caller& caller, const RefreshPvpInfoReq&) {
    return {.pvpInfo = InfoOf(caller)};
}

GetPvpRankInfoRes GetPvpRankInfo(Caller& caller, const GetPvpRankInfoReq& request) {
    auto ranking = ThisWeeksRanking(caller);
    if (request.isTop100) return ranking.Reply<GetPvpRankInfoRes>(caller, kind);
    int64_t rank = ranking.Of(caller.user.uid).rank;
    // The number of players ahead of the caller. Without a rank he is treated as standing behind
    // the last player, so he sees the end of the list.
    int64_t ahead = rank > 0 ? rank - 1 : std::ssize(ranking.All());
    // Rank 25 has 24 players ahead, so the page starts at 14 and its 21 rows are the ranks 15 to
    // 35. Near the top the start becomes negative, for example -8 for rank 3.
    return ranking.Reply<GetPvpRankInfoRes>(caller, kind, ahead - placesAround, 2 * placesAround + 1);
}

OpenPvpRes OpenPvp(Caller& caller, const OpenPvpReq& request) {
    Require(request.open_step == 1 || request.open_step == 2, eResult::invalid_request);
    int& step = caller.user.pvpInfo.open_step;
    // The step can only rise. A late request with step 1 after step 2 leaves 2 and also returns 2.
    return {.open_step = step = std::max(step, request.open_step)};
}

// ---- A fight ----

// An opponent who asks for the deletion of his account leaves the ranking, but the fight goes on.
double PointsOfOpponent(Caller& caller) {
    int week = ThisWeek(caller.realm);
    auto* results = caller.realm.Owned<ArenaResults>().Look(caller.user.pvpInfo.target_uid);
    auto* last = results ? results->StandingIn(week) : nullptr;
    // Without a standing the opponent counts as 0 points, so ScoreAfter still has a number to work
    // with.
    return last ? PointsIn(week, *last) : 0;
}

// Picks an opponent with a similar score, but none of the last few if there are others. A player who has never fought
// has the score 0.
int64_t FindOpponent(Caller& caller, const Ranking& ranking) {
    double own = ranking.Of(caller.user.uid).points;
    std::map<int64_t, double> scores;
    // Kept by uid, because the second ranking below orders the same players by distance and no
    // longer shows their scores.
    for (auto& place : ranking.All()) scores[place.uid] = place.points;
    Ranking byNearness(caller.realm, [&](const UserInfo& user) -> std::optional<double> {
        if (user.uid == caller.user.uid) return std::nullopt;
        // The negative distance puts the nearest player first. With an own score of 1000, a player
        // with 950 gets -50 and comes before one with 1100, who gets -100. A user missing from the
        // map gets the score 0 from operator[].
        return -std::abs(scores[user.uid] - own);
    });

    auto& tier = tc_pvp_tier::Of(own);
    std::vector<int64_t> near;
    for (auto& place : byNearness.All()) {
        double lead = scores[place.uid] - own;
        // The window may be lopsided. With MATCHING_HIGH 100 and MATCHING_LOW 50, a player with
        // 1000 points meets opponents from 950 to 1100.
        bool isInRange = lead <= tier.MATCHING_HIGH && -lead <= tier.MATCHING_LOW;
        // The nearest MATCHING_COUNT players qualify at whatever distance, so a player with a
        // lonely score still finds somebody.
        if (isInRange || place.rank <= tier.MATCHING_COUNT) near.push_back(place.uid);
    }
    Require(!near.empty(), eResult::not_find_pvp_user);
    for (int64_t recent : caller.user.pvpInfo.last_uids) {
        // The size is tested before each removal, so one candidate remains. The list starts with
        // the latest opponent, so if all candidates are recent, the one fought longest ago stays.
        if (near.size() > 1) std::erase(near, recent);
    }
    return near[caller.realm.Roll(near.size())];
}

// The points follow the Elo formula: a win against a stronger opponent gives up to twice the usual points, and a defeat
// by a weaker one costs up to twice as many.
double ScoreAfter(double own, double other, bool win) {
    // The expected chance to win. Equal scores give 0.5, and an opponent 400 points ahead gives 1
    // / 11, about 0.09.
    double odds = 1 / (1 + std::pow(10, (other - own) / 400));
    // With pvp_win_score at 10, a win gives 10 points between equals and 18 against an opponent
    // 400 points ahead. Even a win against a very weak opponent gives 1 point.
    if (win) return own + std::max(1., std::round(2 * tc_const::Value("pvp_win_score") * (1 - odds)));
    // With pvp_lose_score at 10, losing to an opponent 400 points ahead costs 2 points. The score
    // doesn't fall below 0.
    return std::max(0., own - std::round(2 * tc_const::Value("pvp_lose_score") * odds));
}

void EndFight(Caller& caller, bool win) {
    auto& arena = caller.user.pvpInfo;
    auto& results = caller.Own<ArenaResults>();
    // Taken before the new score is entered. It gives the starting score, already lowered if the
    // last fight was in an earlier week.
    auto before = ThisWeeksRanking(caller);
    // Must run before target_uid is cleared below, since PointsOfOpponent reads it.
    double score = ScoreAfter(before.Of(caller.user.uid).points, PointsOfOpponent(caller), win);
    results.Enter(ThisWeek(caller.realm)).points = score;
    // The ranking is computed again here, because the one in `before` still has the old score.
    results.lastRank = ThisWeeksRanking(caller).Of(caller.user.uid).rank;

    arena.is_playing = false;
    arena.last_score = int64_t(score);
    // Keeps the resource that the player sees equal to the arena score.
    caller.SetResource(eSubTypeResource::pvp_point, arena.last_score);
    ++(win ? arena.win : arena.lose);
    // Puts the opponent at the front and clears the target in one step. FindOpponent relies on
    // this order, with the latest first.
    arena.last_uids.insert(arena.last_uids.begin(), std::exchange(arena.target_uid, 0));
    if (arena.last_uids.size() > rememberedOpponents) arena.last_uids.pop_back();
    // Tier 1 has no reward.
    if (int tier = tc_pvp_tier::Of(score, results.lastRank).TIER; tier > 1) {
        // The highest tier so far. It doesn't fall with the score, so RewardPvpTier can still pay
        // a tier that was lost again.
        arena.higher_tier = std::max(arena.higher_tier, tier);
    }
    caller.Grant(eSubTypeResource::pvp_stone, tc_const::Value(win ? "pvp_win_stone" : "pvp_lose_stone"));
}

void BeginFight(Caller& caller, const EnterPvpReq& request, const Ranking& ranking) {
    // Checked before the payment, so an unknown preset costs nothing.
    Require(FindHeld<MainPreset>(caller.user, request.preset), eResult::invalid_request);
    if (request.use_dia) {
        caller.Pay(eSubTypeResource::diamond, tc_const::Value("pvp_cost_dia"));
    } else {
        caller.Pay(eSubTypeResource::ticket_pvp, 1);
    }
    auto& arena = caller.user.pvpInfo;
    arena.target_uid = FindOpponent(caller, ranking);
    arena.is_playing = true;
    // EnterPvp counts the time for resuming from here.
    arena.last_date = caller.realm.Now();
    arena.preset = request.preset;
    // The score may have been lowered by a new week.
    caller.SetResource(eSubTypeResource::pvp_point, BigInteger(ranking.Of(caller.user.uid).points));
    caller.Count(eQuestActionType::결투장도전하기);
    caller.Count(eQuestActionType::시즌패스결투장참여);
}

// An interrupted fight can be resumed for some minutes at no cost. After that it counts as lost.
EnterPvpRes<UserInfo> EnterPvp(Caller& caller, const EnterPvpReq& request) {
    auto& arena = caller.user.pvpInfo;
    auto ranking = ThisWeeksRanking(caller);
    // A running fight keeps its opponent and preset, whatever the request says, and isn't paid for
    // again.
    if (!arena.is_playing) BeginFight(caller, request, ranking);
    auto* opponent = caller.realm.accounts.Look(arena.target_uid);
    EnterPvpRes<UserInfo> reply;
    // A fight that has just begun carries the current time and passes this test. An old one passes
    // until its time is over, provided that the opponent's account can still be found.
    if (opponent && caller.realm.Now() <= arena.last_date + tc_const::Value("pvp_resume_seconds")) {
        reply.targetUserInfo = PublicCopy(*opponent->user);
        // Replaces the opponent's resources with his arena points alone.
        reply.targetUserInfo->resourceInfos = {
            std::make_shared<ResourceInfo>(eSubTypeResource::pvp_point, BigInteger(PointsOfOpponent(caller)))};
        reply.myRank = ranking.Of(caller.user.uid).rank;
        reply.enemyRank = ranking.Of(arena.target_uid).rank;
    } else {
        // The defeat is entered before the copy for the reply is made. The code is set in the
        // reply and not thrown, so the client also receives the new state.
        EndFight(caller, false);
        reply.result = eResult::already_pvp_playing;
    }
    reply.pvpInfo = InfoOf(caller);
    return reply;
}

LeavePvpRes LeavePvp(Caller& caller, const LeavePvpReq& request) {
    auto& arena = caller.user.pvpInfo;
    // Accepts one report for each fight: EndFight clears is_playing, so a repeated report is
    // refused, and so is one that names another opponent.
    Require(arena.is_playing && request.target_uid == arena.target_uid, eResult::invalid_request);
    EndFight(caller, request.win);
    return {.pvpInfo = InfoOf(caller), .rank = caller.Own<ArenaResults>().lastRank, .score = arena.last_score};
}

// Reads back what EndFight stored and changes nothing, so it can be repeated.
RefreshLeavePvpRes RefreshLeavePvp(Caller& caller, const RefreshLeavePvpReq&) {
    return {.pvpInfo = InfoOf(caller),
            .last_rank = caller.Own<ArenaResults>().lastRank,
            .last_score = caller.user.pvpInfo.last_score};
}

// ---- Rewards ----

RewardPvpTierRes RewardPvpTier(Caller& caller, const RewardPvpTierReq& request) {
    auto& arena = caller.user.pvpInfo;
    Require(request.tier > 0 && request.tier <= arena.higher_tier, eResult::not_find_pvp_reward);
    Require(request.tier > arena.reward_tier, eResult::already_pvp_same_tier_reward);
    for (auto& tier : TableMgr::GetAllList<tc_pvp_tier>()) {
        // Pays the skipped tiers too. If tier 2 was the last one paid and tier 5 is requested, the
        // rewards of 3, 4 and 5 are granted.
        if (tier->TIER > arena.reward_tier && tier->TIER <= request.tier) caller.Grant(tier->Rewards());
    }
    return {.tier = arena.reward_tier = request.tier};
}

RewardPvpRankRes RewardPvpRank(Caller& caller, const RewardPvpRankReq&) {
    // Tests the old flag and sets it in one step, so a second claim is refused.
    Require(!std::exchange(caller.user.pvpInfo.reward_rank, true), eResult::already_pvp_rank_reward);
    auto band = BandOf(TableMgr::GetList<tc_rank_reward>(kind), LastWeeksPlace(caller).rank);
    caller.Grant(Require(band, eResult::not_find_pvp_reward)->Rewards());
    return {.reward = true};
}

WarCryLevelUpRes WarCryLevelUp(Caller& caller, const WarCryLevelUpReq&) {
    // The row of the next level holds the cost. If there is no such row, the highest level has
    // been reached.
    auto next = Require(TableMgr::Get<tc_pvp_war_cry>(++caller.user.war_cry_lv), eResult::max_user_stat_level);
    caller.Pay(eSubTypeResource::pvp_stone, next->COST);
    return {.war_cry_lv = next->LEVEL};
}

// The handlers are local to this file, so this list is what makes them reachable from outside. A
// new handler must be added here.
const Calls calls{GetPvpInfo, RefreshPvpInfo,  GetPvpRankInfo, OpenPvp,       EnterPvp,
                  LeavePvp,   RefreshLeavePvp, RewardPvpTier,  RewardPvpRank, WarCryLevelUp};

}  // namespace
