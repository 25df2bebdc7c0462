// What clan members do together: the dungeon, the raid, and the rankings for both.
#include "game/records/calls/ClanCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/RankTables.h"
#include "game/userdata/SocialWeek.h"
#include "server/Calls.h"
#include "server/social/Clans.h"

using enum eClanRankType;

namespace {

// ---- Rankings ----

double ClanShare::*PointsOf(eClanRankType type) {
    // The check relies on the order of the enum's values. Within the range, whatever isn't
    // week_clan_exp reads the raid member, so a new kind placed between these bounds would be
    // ranked by raid damage unless the next line is changed too.
    Require(type >= week_clan_exp && type <= clan_raid_prev, eResult::invalid_request);
    return type == week_clan_exp ? &ClanShare::exp : &ClanShare::raid;
}

int WeekOf(const Realm& realm, const auto& request) {
    // The condition counts as 0 or 1. A request that sets prev and also asks for clan_raid_prev
    // therefore goes back one week, not two: in week 40 both give 39.
    return ThisWeek(realm) - (request.prev || request.type == clan_raid_prev);
}

ClanRankListRes ClanRankList(Caller& caller, const ClanRankListReq& request) {
    auto& realm = caller.realm;
    auto type = request.type;
    // Only the chosen branch is evaluated, so clan_exp never reaches PointsOf or WeekOf, and prev
    // has no effect on it.
    auto ranking =
        type == clan_exp ? Clans::ByExp(realm) : Clans::ByWeek(realm, PointsOf(type), WeekOf(realm, request));
    ClanRankListRes reply{.rankType = type};
    for (auto& place : ranking.Page(request.offset, request.num)) {
        reply.rankInfos.push_back(Clans::RankRow(realm, type, place));
    }
    // The player's own clan is looked up in the whole ranking, so its row is sent even when it
    // lies outside the requested page. Without a clan, myRankInfo is left as it is and the list is
    // still sent.
    if (auto* own = Clans::Of(realm, caller.user.uid))
        reply.myRankInfo = Clans::RankRow(realm, type, ranking.Of(own->Uid()));
    return reply;
}

MyClanRankListRes MyClanRankList(Caller& caller, const MyClanRankListReq& request) {
    auto& clan = Clans::Own(caller);
    Require(request.clan_uid == clan.Uid(), eResult::not_clan_member);
    auto ranking = Clans::Members(clan, PointsOf(request.type), WeekOf(caller.realm, request));
    // For each row, the client takes from the kind only the format of the points.
    auto kind = request.type == week_clan_exp ? eRankType::none : eRankType::clan_raid;
    auto reply = ranking.Reply<MyClanRankListRes>(caller, kind, request.offset, request.num);
    reply.rankType = request.type;
    return reply;
}

ClanMemberRankListRes ClanMemberRankList(Caller& caller, const ClanMemberRankListReq& request) {
    int week = ThisWeek(caller.realm) - (request.type == eRankDateType::prev);
    return Clans::Members(Clans::Own(caller), &ClanShare::raid, week)
        .Reply<ClanMemberRankListRes>(caller, eRankType::clan_raid);
}

// Pays for last week's experience. Only players who were members then have a rank.
RewardClanRankRes RewardClanRank(Caller& caller, const RewardClanRankReq& request) {
    auto& clan = Clans::Own(caller);
    // Weekly experience is the one ranking paid here, and the request must name the caller and the
    // caller's own clan.
    Require(request.rank_type == week_clan_exp && request.clan_uid == clan.Uid() && request.user_uid == caller.user.uid,
            eResult::invalid_request);
    int week = ThisWeek(caller.realm);
    // The comparison is strict: someone who joined at the very start of this week, or later, took
    // no part in the week being paid and is refused.
    Require(caller.Own<Membership>().join_date < StartOfWeek(week), eResult::clan_conents_not_allow_by_join_date);
    // The exchange sets the flag and tests its old value in one step, so a second claim finds it
    // already true.
    Require(!std::exchange(caller.user.userStageInfo.weekly_clan_exp_reward_flag, true),
            eResult::already_reward_clan_rank);
    auto place = Clans::ByWeek(caller.realm, &ClanShare::exp, week - 1).Of(clan.Uid());
    auto band = BandOf(TableMgr::GetList<tc_clan_rank_reward>(week_clan_exp), place.rank);
    // A rank outside the bands of the table pays nothing, and neither does a rank reached without
    // any points.
    Require(band && place.points > 0, eResult::not_have_reward_clan_rank);
    caller.Grant(band->Rewards());
    return {.reward_flag = true};
}

// ---- The dungeon. Its rewards are paid daily for the highest level, not for clearing one ----

ClearClanDungeonRes ClearClanDungeon(Caller& caller, const ClearClanDungeonReq& request) {
    Clans::Own(caller);
    auto record = HeldOrNew<ContentInfo>(caller.user, eContentType::ClanDungeonStage);
    // Levels can't be skipped, but lower ones may be repeated. With a record of 5, level 6 is
    // accepted and 7 is refused; clearing 3 again passes, and the maximum below keeps the record
    // at 5.
    Require(Row<tc_clan_dungeon_stage>(request.level).LEVEL <= record->level + 1, eResult::not_clear_content);
    record->level = std::max(record->level, request.level);
    return {.contentInfo = record};
}

RewardClanDungeonRes RewardClanDungeon(Caller& caller, const RewardClanDungeonReq&) {
    Clans::Own(caller);
    auto record = FindHeld<ContentInfo>(caller.user, eContentType::ClanDungeonStage);
    Require(record && record->level > 0, eResult::not_have_clandungeon_reward);
    // The flag is cleared by the NewDay hook at the end of this file, which makes this one claim a
    // day.
    Require(!std::exchange(caller.user.userStageInfo.daily_clandungeon_reward_flag, true),
            eResult::already_receive_clandungeon_reward);
    caller.Grant(Row<tc_clan_dungeon_stage>(record->level).Rewards());
    caller.Count(eQuestActionType::길드던전보상받기);
    return {.reward_flag = true};
}

// ---- The raid. The damage of all fights in a week is added up ----

Shared<UserClanRaidInfo> RaidInfo(const Caller& caller) {
    // The reply gets its own copy of the record, so later changes to the user's counters don't
    // alter it.
    return std::make_shared<UserClanRaidInfo>(caller.user.userClanRaidInfo);
}

EnterClanRaidRes EnterClanRaid(Caller& caller, const EnterClanRaidReq&) {
    Clans::Own(caller);
    auto& raid = caller.user.userClanRaidInfo;
    // The count is raised before it is compared, so the limit itself is still allowed: with a
    // limit of 3, the third entry compares 3 and passes, the fourth compares 4 and fails.
    Require(++raid.playCount <= tc_const::Value("clan_raid_play_count"), eResult::max_play_clan_raid);
    caller.Own<Membership>().isRaiding = true;
    caller.Count(eQuestActionType::길드레이드참여하기);
    return {.userClanRaidInfo = RaidInfo(caller), .week = raid.week};
}

LeaveClanRaidRes LeaveClanRaid(Caller& caller, const LeaveClanRaidReq& request) {
    auto& clan = Clans::Own(caller);
    Require(request.clan_uid == clan.Uid(), eResult::not_clan_member);
    // Clearing the mark set by EnterClanRaid means that a score is accepted once per entry. The
    // mark is a bool, so entering twice without leaving still allows just one score.
    Require(std::exchange(caller.Own<Membership>().isRaiding, false), eResult::invalid_request);
    double score = ReadScore(request.score).ToDouble();
    // The damage goes to the week in which the fight is reported, even if it was entered before
    // the week changed.
    clan.ShareOf(caller.user.uid, ThisWeek(caller.realm)).raid += score;
    auto& raid = caller.user.userClanRaidInfo;
    // The clan share is a sum, while this is the best single fight. Scores of 300 and 200 add 500
    // to the share and leave at least 300 here.
    raid.best_score = std::max(raid.best_score, score);
    raid.scoreInfos.push_back(
        std::make_shared<MyClanRaidSocreInfo>(raid.week, clan.Uid(), score, caller.realm.Today()));
    return {.userClanRaidInfo = RaidInfo(caller)};
}

ClanRaidPlayRewardRes ClanRaidPlayReward(Caller& caller, const ClanRaidPlayRewardReq&) {
    ClaimPlayReward<tc_clan_raid_play_reward>(caller, caller.user.userClanRaidInfo);
    return {.userClanRaidInfo = RaidInfo(caller)};
}

// Mails the rewards of a week's raid to a member who took part: for the clan's rank, and for the player's rank within
// the clan.
void PayRaid(Caller& caller, int week) {
    auto* clan = Clans::Of(caller.realm, caller.user.uid);
    if (!clan) return;
    // The clan is the one the player belongs to now, but the points are those of the given week. A
    // member with no damage for this clan in that week gets no mail, whatever the clan's rank.
    auto own = Clans::Members(*clan, &ClanShare::raid, week).Of(caller.user.uid);
    int64_t rank = Clans::ByWeek(caller.realm, &ClanShare::raid, week).Of(clan->Uid()).rank;
    auto band = BandOf(TableMgr::GetAllList<tc_clan_raid_rank_reward>(), rank);
    if (own.points <= 0 || !band) return;
    auto rewards = band->Rewards();
    // The clan's band selects which list of member bands applies, so the same rank within a clan
    // can pay differently in differently ranked clans. If no member band matches, the mail carries
    // the clan's rewards alone.
    if (auto extra = BandOf(TableMgr::GetList<tc_clan_raid_member_rank_reward>(band->MEMBER_REWARD_ID), own.rank)) {
        std::ranges::copy(extra->Rewards(), std::back_inserter(rewards));
    }
    SendMail(caller, "길드 레이드 보상", "지난 길드 레이드에서 길드가 {0}위를 했습니다.", rewards,
             Const::default_notice_expire_time, std::vector{std::to_string(rank)});
    caller.user.userClanRaidInfo.weekly_clan_raid_reward_flag = true;
}

const Hook<NewDay> newDay{[](Caller& caller, const NewDay&) {
    // This must stay above the early return, since it is due on each new day and the rest only in
    // a new week.
    caller.user.userStageInfo.daily_clandungeon_reward_flag = false;
    int week = ThisWeek(caller.realm);
    if (week <= caller.user.pvpInfo.week) return;
    // The week of the last visit is kept before it is overwritten, because that is the raid to be
    // paid. A player last here in week 40 who returns in week 43 is paid for week 40. Storing the
    // new week also makes later days of the same week stop at the check above.
    int lastVisit = std::exchange(caller.user.pvpInfo.week, week);
    MailPlayRewards<tc_clan_raid_play_reward>(caller, "길드 레이드 참여 보상", caller.user.userClanRaidInfo);
    RenewSocialWeek(caller.user, caller.realm.Today());
    PayRaid(caller, lastVisit);
}};

const Calls calls{ClanRankList,      MyClanRankList, ClanMemberRankList, RewardClanRank,    ClearClanDungeon,
                  RewardClanDungeon, EnterClanRaid,  LeaveClanRaid,      ClanRaidPlayReward};

}  // namespace
