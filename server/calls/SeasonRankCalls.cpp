// The season ranking. A season has one boss and four weekly rounds, and players compete within their tier. After each
// round players who fought get a reward for their rank by mail, and the best third moves up a tier. A new season takes
// everybody down one tier.
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/RankCalls.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/AdTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/RankTables.h"
#include "server/Calls.h"
#include "server/social/Standings.h"

Ranking SeasonRanking(Realm& realm, int week, int tier) {
    // Players of other tiers yield no value and so aren't ranked. The lambda refers to the
    // parameter tier and mustn't outlive this call.
    return RankResults<SeasonResults>(realm, week, [&](const RoundResult& last) {
        return last.tier == tier ? std::optional(last.points) : std::nullopt;
    });
}

Ranking SeasonGroupSeenBy(Caller& caller, int tier) {
    auto places = SeasonRanking(caller.realm, ThisWeek(caller.realm), tier).All();
    // MoveTo enters a player into the new week with the points of the old one, so a result for
    // this week doesn't prove that the caller has fought. Until the first fight the caller is
    // taken out of the list.
    if (caller.Own<SeasonResults>().fights.empty())
        std::erase_if(places, [&](auto& place) { return place.uid == caller.user.uid; });
    return Ranking(std::move(places));
}

int SeasonTier(Realm& realm, int64_t uid) {
    auto* season = realm.Owned<SeasonResults>().Look(uid);
    // The tier comes from the latest result, however old, so it survives weeks without a fight.
    // Players without results are in tier 0.
    return season && !season->results.empty() ? season->results.back().tier : 0;
}

namespace {

constexpr auto kind = eSeasonRankType::season_rank_boss;
constexpr int roundsOfSeason = 4;

// ---- The calendar ----

int64_t SeasonEnd(int week) {
    // Seasons are counted from week 0 in blocks of four. For week 9, 9 / 4 + 1 is 3, so the season
    // covers weeks 8 to 11 and ends when week 12 starts.
    return StartOfWeek((week / roundsOfSeason + 1) * roundsOfSeason);
}

// The season's step in tc_season_rank_schedule; 0 if the table is empty.
int StepOf(int week) {
    auto steps = TableMgr::GetAllList<tc_season_rank_schedule>();
    // The rows take turns by season. With 3 rows, weeks 0 to 3 use the first, and so do weeks 12
    // to 15, since 12 / 4 % 3 is 0.
    return steps.empty() ? 0 : steps[week / roundsOfSeason % steps.size()]->STEP;
}

DateTime DateOf(int64_t time) {
    return DateTime(std::chrono::seconds(time));
}

// ---- The end of a round ----

void MoveTo(Caller& caller, int tier) {
    auto& season = caller.Own<SeasonResults>();
    // Read before Enter, which can add a new last result. There must be at least one result
    // already; PayRound and BeginSeason are both called or guarded so that this holds.
    double points = season.results.back().points;
    auto& result = season.Enter(ThisWeek(caller.realm));
    result.points = points;
    result.tier = std::clamp(tier, 0, int(eSeasonRankTier::champion));
}

void PayTiers(Caller& caller, int step) {
    int& paid = caller.user.userSeasonRankInfo.rewardedTierStep;
    int reached = SeasonTier(caller.realm, caller.user.uid);
    for (auto& row : tc_season_rank_tier_reward::Of(step)) {
        // Pays the tiers above the highest one paid so far. With paid at 1 and reached at 3, the
        // rows for tiers 2 and 3 are sent.
        if (row->TIER <= paid || row->TIER > reached) continue;
        SendMail(caller, "보스 습격 티어 보상", "이번 시즌에 도달한 티어의 보상입니다.", row->Rewards());
    }
    // The maximum keeps a player who has dropped to a lower tier from being paid again for the
    // same tiers.
    paid = std::max(paid, reached);
}

void PayRound(Caller& caller) {
    auto& season = caller.Own<SeasonResults>();
    // A copy, so it still describes the round that was fought after MoveTo has entered a new one.
    RoundResult last = season.results.back();
    auto group = SeasonRanking(caller.realm, last.round, last.tier);
    season.prevRank = int(group.Of(caller.user.uid).rank);
    // Renewed takes fights as the sign of an unpaid round, so they have to be cleared here. The
    // best score of the new round also starts from an empty list.
    season.fights.clear();
    // The step belongs to the season of the fought round, which may be over by now.
    int step = StepOf(last.round);
    if (auto band = BandOf(TableMgr::GetList<tc_season_rank_reward>(step, last.tier), season.prevRank)) {
        SendMail(caller, "보스 습격 순위 보상", "지난 라운드에서 그룹 {0}위를 했습니다.", band->Rewards(),
                 Const::default_notice_expire_time, std::vector{std::to_string(season.prevRank)});
    }
    // Adding 2 rounds the third up: 1 player gives 1, 4 give 2 and 7 give 3, so even somebody
    // alone in a group moves up.
    if (season.prevRank <= (std::ssize(group.All()) + 2) / 3) MoveTo(caller, last.tier + 1);
    // Follows MoveTo, so that a tier reached through this very round is paid too.
    PayTiers(caller, step);
}

void BeginSeason(Caller& caller, int week) {
    auto& info = caller.user.userSeasonRankInfo;
    // Needs the record of the old season, which is replaced below.
    MailPlayRewards<tc_season_rank_play_reward>(caller, "보스 습격 참여 보상", info);
    if (info.playCount > 0 && !caller.Own<SeasonResults>().results.empty()) {
        // PayRound may have moved the player up just before. Somebody from tier 2 who was in the
        // best third of the last round goes to 3 and then back to 2.
        MoveTo(caller, SeasonTier(caller.realm, caller.user.uid) - 1);
    }
    // The new value is built completely before it is assigned, so the two fields for the previous
    // season still read the old record. Fields not named here, such as playCount and best_score,
    // return to their defaults.
    info = {.targetSeasonUnixEndDate = SeasonEnd(week),
            .targetSeasonScheduleStep = StepOf(week),
            .prevSeasonScheduleStep = info.targetSeasonScheduleStep,
            .rewardedTierStepPrevSeason = info.rewardedTierStep};
}

// The player's record, updated if a new round has begun.
UserSeasonRankInfo& Renewed(Caller& caller) {
    auto& info = caller.user.userSeasonRankInfo;
    int week = ThisWeek(caller.realm);
    if (info.targetGroupUnixEndDate == StartOfWeek(week + 1)) return info;
    // The round has to be paid before the season changes, because PayTiers relies on the
    // rewardedTierStep of the old season, which BeginSeason resets.
    if (!caller.Own<SeasonResults>().fights.empty()) PayRound(caller);
    if (info.targetSeasonUnixEndDate != SeasonEnd(week)) BeginSeason(caller, week);
    // Set last, since BeginSeason replaces the whole record and would wipe it. From then on the
    // check above returns early until the next week.
    info.targetGroupUnixEndDate = StartOfWeek(week + 1);
    return info;
}

// For players who haven't fought this season, a new round changes nothing.
const Hook<NewDay> newDay{[](Caller& caller, const NewDay&) {
    if (caller.user.userSeasonRankInfo.playCount > 0) Renewed(caller);
}};

template <class Res>
void TellSeasonEnd(Caller& caller, const Replying<Res>& replying) {
    // Taken from the calendar and not from the player's record, which may still describe an older
    // season.
    replying.reply.seasonRankEndDate = DateOf(SeasonEnd(ThisWeek(caller.realm)));
}

const Hook<Replying<LoginRes<UserInfo>>> login{TellSeasonEnd};
const Hook<Replying<EventCheckTimerRes>> timer{TellSeasonEnd};

// ---- Standings ----

GetMySeasonRankInfoRes GetMySeasonRankInfo(Caller& caller, const GetMySeasonRankInfoReq&) {
    // Comes before the tier is read, since a new round or season can change it.
    auto& info = Renewed(caller);
    int tier = SeasonTier(caller.realm, caller.user.uid);
    auto reply = SeasonGroupSeenBy(caller, tier).Reply<GetMySeasonRankInfoRes>(caller, kind);
    reply.seasonEndDate = DateOf(info.targetSeasonUnixEndDate);
    reply.groupEndDate = DateOf(info.targetGroupUnixEndDate);
    reply.userSeasonRankInfo = std::make_shared<UserSeasonRankInfo>(info);
    reply.currentTier = tier;
    reply.prevRank = caller.Own<SeasonResults>().prevRank;
    reply.curScheduleStep = info.targetSeasonScheduleStep;
    return reply;
}

GetMySeasonRankScoreInGroupRes GetMySeasonRankScoreInGroup(Caller& caller, const GetMySeasonRankScoreInGroupReq&) {
    return {.myScoreInfos = caller.Own<SeasonResults>().fights};
}

GetSeasonRankInfoByTierRes GetSeasonRankInfoByTier(Caller& caller, const GetSeasonRankInfoByTierReq& request) {
    auto group = SeasonGroupSeenBy(caller, int(request.tier));
    return {.rankInfos = Ranking::RowsOf<SeasonRankInfo>(caller.realm, kind, group.Page())};
}

// ---- A fight ----

// If the daily limit is reached, the reply also carries the current counts, since the client's were out of date.
AdSeasonRankStageRes AdSeasonRankStage(Caller& caller, const AdSeasonRankStageReq&) {
    constexpr auto purpose = eAdRewardType::enter_seasonrank;
    auto watched = FindHeld<AdInfo>(caller.user, purpose);
    if (watched && watched->count >= Row<tc_ad_reward>(purpose).DAILY_COUNT) {
        AdSeasonRankStageRes reply{.adInfos = caller.user.adInfos, .resourceInfos = caller.user.resourceInfos};
        reply.result = eResult::max_daily_ad_reward;
        return reply;
    }
    // EnterSeasonRankStage passes the player's wish to use a ticket here; this call offers no such
    // choice. It gives a season_rank_ticket, with which a fight can be paid for later.
    caller.WatchAd(purpose, false);
    caller.Grant(eSubTypeResource::season_rank_ticket, 1);
    return {};
}

EnterSeasonRankStageRes EnterSeasonRankStage(Caller& caller, const EnterSeasonRankStageReq& request) {
    auto& info = Renewed(caller);
    // After Renewed the step is that of the current season. If the schedule is empty there is no
    // row to find, and the call is refused.
    auto boss =
        Require(TableMgr::Get<tc_season_rank_schedule>(info.targetSeasonScheduleStep), eResult::season_rank_closed);
    if (request.use_ads) {
        caller.WatchAd(eAdRewardType::enter_seasonrank, request.use_ticket);
    } else {
        caller.Pay(eSubTypeResource::season_rank_ticket, 1);
    }
    caller.Own<SeasonResults>().isFighting = true;
    return {.targetBossTid = boss->MOB_TID, .targetBossBgTid = boss->BG_TID};
}

LeaveSeasonRankStageRes LeaveSeasonRankStage(Caller& caller, const LeaveSeasonRankStageReq& request) {
    // If a new round began during the fight, the old one is settled first and the score counts for
    // the new one.
    auto& info = Renewed(caller);
    auto& season = caller.Own<SeasonResults>();
    // Each entry allows one result: the mark set on entering is taken back here, and sending the
    // result again is refused.
    Require(std::exchange(season.isFighting, false), eResult::season_rank_already_result);
    BigInteger score = ReadScore(request.score);
    // Read before Enter, whose new result would otherwise be the one that SeasonTier looks at.
    int tier = SeasonTier(caller.realm, caller.user.uid);
    season.fights.push_back(std::make_shared<SeasonRankMyScoreInfo>(score.ToDouble(), caller.realm.Now()));
    auto& result = season.Enter(ThisWeek(caller.realm));
    result.tier = tier;
    // The best fight of the week counts, not the sum: 300, 500 and 400 give 500. This also
    // replaces points that MoveTo carried over.
    result.points = std::ranges::max(season.fights, {}, &SeasonRankMyScoreInfo::point)->point;
    info.best_score = std::max(info.best_score, result.points);
    ++info.playCount;

    auto record = HeldOrNew<ContentInfo>(caller.user, eContentType::SeasonRankBigBossStage);
    // Unlike best_score, this record isn't reset by BeginSeason. It is compared as a BigInteger,
    // without the rounding of a double.
    record->SetValue(std::max(record->GetValue(), score));
    for (auto& level : TableMgr::GetAllList<tc_season_rank_bigboss_stage>()) {
        // Finds the highest level whose VALUE the score reaches, whatever the order of the rows,
        // and doesn't lower a level reached earlier.
        if (level->VALUE <= score) record->level = std::max(record->level, level->LEVEL);
    }
    return {.contentInfo = record};
}

SeasonRankPlayRewardRes SeasonRankPlayReward(Caller& caller, const SeasonRankPlayRewardReq&) {
    // If the season has changed, BeginSeason mails rewards of the old one first, and the claim
    // then applies to the new record.
    auto& info = Renewed(caller);
    ClaimPlayReward<tc_season_rank_play_reward>(caller, info);
    return {.userSeasonRankInfo = std::make_shared<UserSeasonRankInfo>(info)};
}

const Calls calls{GetMySeasonRankInfo,  GetMySeasonRankScoreInGroup, GetSeasonRankInfoByTier, AdSeasonRankStage,
                  EnterSeasonRankStage, LeaveSeasonRankStage,        SeasonRankPlayReward};

}  // namespace
