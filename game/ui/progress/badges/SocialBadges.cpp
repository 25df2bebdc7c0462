// The badges of the boss season, the ranking events and the clan.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/ClanTables.h"
#include "game/tables/RankTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

namespace {

using namespace badges;

// Looks up the row for the step after the last one paid, so the badge concerns one step at a time.
// With rewardedPlayCountStep 2, it reads row 3, and if that row's PLAY_COUNT is 30, the reward is
// due from the 30th play on. After the last step there is no row, and the answer is false.
template <class Step>
bool IsPlayRewardDue(const auto& record) {
    auto next = TableMgr::Get<Step>(record.rewardedPlayCountStep + 1);
    return next && record.playCount >= next->PLAY_COUNT;
}

bool SeasonTicket(const Facts&) {
    return ResourceInfoExtension::GetAmount(eSubTypeResource::season_rank_ticket) > 0;
}

bool SeasonReward(const Facts& f) {
    return IsPlayRewardDue<tc_season_rank_play_reward>(f.user.userSeasonRankInfo);
}

// Shares its channel and its end time with NewbieReward: the quest counts before expire_date, the
// reward from that very second on, so the two badges are never lit together.
bool NewbieQuest(const Facts& f) {
    auto& channel = f.data.MyNewbieChannelInfo;
    bool isRacing = channel && f.unixNow < channel->expire_date && !f.user.newbieRankReward;
    return isRacing && Has(f.completeQuests, eQuestCategory::newbie_ranking_quest);
}

bool NewbieReward(const Facts& f) {
    auto& channel = f.data.MyNewbieChannelInfo;
    return channel && !f.user.newbieRankReward && f.unixNow >= channel->expire_date;
}

bool SpecialQuest(const Facts& f) {
    auto& channel = f.data.MySPRankChannelInfo;
    if (!channel || f.unixNow >= channel->event_expire_date) return false;
    // The quest category comes from the table row of the event that is open, not from a constant;
    // without a row the badge stays dark.
    auto race = TableMgr::Get<tc_special_rank>(channel->open_tid);
    return race && Has(f.completeQuests, eQuestCategory(race->QUEST_CATEGORY_ID));
}

bool SpecialReward(const Facts& f) {
    auto& channel = f.data.MySPRankChannelInfo;
    return channel && !f.user.specialRankReward && channel->event_expire_date < f.unixNow &&
           f.unixNow < channel->reward_expire_date;
}

// Wraps a question so that it is asked only of clan members. The lambda captures by value because
// it outlives this call inside the rules.
Question InClan(Question question) {
    return [=](const Facts& f) { return f.data.MyClanUid > 0 && question(f); };
}

bool ClanDungeonReward(const Facts& f) {
    auto dungeon = FindHeld<ContentInfo>(f.user, eContentType::ClanDungeonStage);
    return dungeon && dungeon->level > 0 && !f.user.userStageInfo.daily_clandungeon_reward_flag;
}

bool RaidRewardOrPlay(const Facts& f) {
    auto& raid = f.user.userClanRaidInfo;
    return IsPlayRewardDue<tc_clan_raid_play_reward>(raid) || raid.playCount < Constant("clan_raid_play_count");
}

const Rules rules{
    {season_rank_ticket, SeasonTicket},
    {season_rank_reward, SeasonReward},
    {newbie_ranking_quest, NewbieQuest},
    {newbie_ranking_reward, NewbieReward},
    {special_ranking_quest, SpecialQuest},
    {special_ranking_reward, SpecialReward},
    {clan_quest, InClan(QuestDone(eQuestCategory::clanQuest)), Unlock::clan},
    {clan_dungeon, InClan(ClanDungeonReward), Unlock::clan},
    {clan_raid, InClan(RaidRewardOrPlay)},
};

}  // namespace
