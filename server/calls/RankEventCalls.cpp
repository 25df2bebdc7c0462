// Two ranking events for points from special quests. The newcomers' event takes place once for each player; the special
// event returns regularly. A step of the main quest admits the player. Points count until the event ends, and then the
// player can claim the reward for the rank.
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/QuestCalls.h"
#include "game/records/calls/RankCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/RankTables.h"
#include "server/Calls.h"
#include "server/Quests.h"
#include "server/social/Standings.h"

using namespace std::chrono_literals;

namespace {

// Dividing one duration by another gives a plain number, here 86400, which can be added to times
// in seconds.
constexpr int64_t day = 24h / 1s;

// A constant that is missing from the table counts as a step not reached, so nobody can join the
// event that depends on it.
bool HasReached(const Caller& caller, const char* stepKey) {
    auto step = TableMgr::Get<tc_const>(stepKey, 0);
    return step && Quests::MainStep(caller.user) >= step->VALUE;
}

// ---- The newcomers' event. Groups are filled in the order in which players join ----

Shared<NewbieChannelInfo> NewbieChannel(Realm& realm, int64_t uid) {
    auto* result = realm.Owned<NewbieResult>().Look(uid);
    return result ? result->channel : nullptr;
}

bool IsNewbieRacing(Caller& caller) {
    auto channel = NewbieChannel(caller.realm, caller.user.uid);
    return channel && caller.realm.Now() < channel->expire_date;
}

void JoinNewbies(Caller& caller) {
    // The channel stays in the record after expire_date, so having one at all bars a second turn.
    if (NewbieChannel(caller.realm, caller.user.uid) || !HasReached(caller, "newbie_ranking_open_main_quest")) return;
    // Counted before Own can add the caller's record, so the caller isn't included. With a group
    // size of 100, a player with 99 others before them would get group 1, and the next one group
    // 2.
    int before = int(caller.realm.Owned<NewbieResult>().All().size());
    caller.Own<NewbieResult>().channel =
        std::make_shared<NewbieChannelInfo>(1 + before / tc_const::Value("newbie_ranking_channel_size"),
                                            caller.realm.Now() + tc_const::Value("newbie_ranking_days") * day);
}

// ---- The special event. Everybody who takes part at the same time is in one group ----

// The event that started most recently, in its current repetition; no value before the first. The day on which a
// repetition began is the number of its group.
std::optional<SPRankChannelInfo> HeldNow(const Realm& realm) {
    Shared<const tc_special_rank> event;
    for (auto& row : TableMgr::GetAllList<tc_special_rank>()) {
        // An event that starts today already counts. If several rows share the latest start date,
        // the first in the table wins, since the comparison is strict.
        if (row->START_DATE <= realm.Today() && (!event || row->START_DATE > event->START_DATE)) event = row;
    }
    if (!event || event->EVENT_DAY <= 0) return std::nullopt;
    int64_t length = (event->EVENT_DAY + event->REWARD_DAY) * day;
    int64_t first = event->START_DATE.Since1970() / 1s;
    // Whole division drops the part of the current repetition that has passed. With 5 event days
    // and 2 reward days a repetition takes 7 days. 16 days after the first start, 16 / 7 * 7 gives
    // 14, so the current one began on day 14, takes points until day 19 and allows claims until
    // day 21.
    int64_t start = first + (realm.Now() - first) / length * length;
    return SPRankChannelInfo{event->TID, int(start / day), start + event->EVENT_DAY * day, start + length};
}

// Null after the last day for claiming rewards.
Shared<SPRankChannelInfo> SpecialChannel(Realm& realm, int64_t uid) {
    auto* results = realm.Owned<SpecialResults>().Look(uid);
    // While this holds, JoinSpecial leaves the player alone, so someone who can still claim a
    // reward isn't moved into a newer event.
    bool lasts = results && results->channel && realm.Now() < results->channel->reward_expire_date;
    return lasts ? results->channel : nullptr;
}

// The event in which the caller can earn points now, or null.
Shared<const tc_special_rank> SpecialRace(Caller& caller) {
    auto channel = SpecialChannel(caller.realm, caller.user.uid);
    // On the days for claiming rewards the channel still exists but there is no race.
    // SpecialRankReward recognizes its time by this difference.
    if (!channel || caller.realm.Now() >= channel->event_expire_date) return nullptr;
    return TableMgr::Get<tc_special_rank>(channel->open_tid);
}

void JoinSpecial(Caller& caller) {
    if (SpecialChannel(caller.realm, caller.user.uid) || !HasReached(caller, "special_ranking_open_main_quest")) return;
    auto held = HeldNow(caller.realm);
    if (!held || caller.realm.Now() >= held->event_expire_date) return;
    auto& results = caller.Own<SpecialResults>();
    results.channel = std::make_shared<SPRankChannelInfo>(*held);
    results.Enter(held->channel_id);
    // Without this, the mark from an earlier event would make SpecialRankReward refuse the reward
    // of the new one.
    caller.user.specialRankReward = false;
    auto points = Row<tc_special_rank>(held->open_tid).RESOURCE_TYPE;
    // The points are also held as a resource. What is left from before joining is cleared, so the
    // amount held starts at 0 with the event.
    if (caller.Have(points) > 0) caller.SetResource(points, 0);
}

// ---- Additions to other calls ----

template <class Res>
void TellChannels(Caller& caller, const Replying<Res>& replying) {
    auto& reply = replying.reply;
    // Decided at compile time, so one template serves the three replies below. A reply without
    // this field doesn't admit anybody to the newcomers' event either.
    if constexpr (requires { reply.myNewbieChannelInfo; }) {
        JoinNewbies(caller);
        reply.myNewbieChannelInfo = NewbieChannel(caller.realm, caller.user.uid);
    }
    JoinSpecial(caller);
    reply.mySPRankChannelInfo = SpecialChannel(caller.realm, caller.user.uid);
    // Has to follow JoinSpecial, which may just have reset the flag.
    if constexpr (requires { reply.specialRankReward; }) reply.specialRankReward = caller.user.specialRankReward;
}

const Hook<Replying<LoginRes<UserInfo>>> login{TellChannels};
const Hook<Replying<QuestRewardRes>> questReward{TellChannels};
const Hook<Replying<BasicStageRewardRes>> stageReward{TellChannels};

const Hook<QuestClaimed> racersOnly{[](Caller& caller, const QuestClaimed& claim) {
    using enum eQuestCategory;
    auto category = claim.row.QUEST_CATEGORY;
    if (category == newbie_ranking_quest) Require(IsNewbieRacing(caller), eResult::quest_expired_event);
    // The special categories are compared as a range, so their enum values must stay together with
    // no other category between them.
    if (category < special_ranking_quest_1 || category > special_ranking_quest_10) return;
    auto race = SpecialRace(caller);
    Require(race && race->QUEST_CATEGORY_ID == int(category), eResult::quest_expired_event);
}};

const Hook<Granted> countPoints{[](Caller& caller, const Granted& granted) {
    if (granted.reward.main_type != int(eRewardMainType::resource)) return;
    auto type = eSubTypeResource(granted.reward.sub_type);
    double points = granted.reward.GetValue().ToDouble();
    if (type == eSubTypeResource::newbie_point && IsNewbieRacing(caller)) caller.Own<NewbieResult>().points += points;
    if (auto race = SpecialRace(caller); race && type == race->RESOURCE_TYPE) {
        // JoinSpecial enters the round whenever it sets the channel, so during a race the last
        // result is the one for this event.
        caller.Own<SpecialResults>().results.back().points += points;
    }
}};

// ---- The calls ----

void PayRank(Caller& caller, eRankType bands, const Ranking& ranking) {
    auto place = ranking.Of(caller.user.uid);
    auto band = BandOf(TableMgr::GetList<tc_rank_reward>(bands), place.rank);
    // Players without points get the reward of the last band, however few took part.
    if (place.points <= 0) band = BandOf(TableMgr::GetList<tc_rank_reward>(bands), 999999);
    caller.Grant(Require(band, eResult::not_have_reward)->Rewards());
}

GetMyNewbieRankInfoRes GetMyNewbieRankInfo(Caller& caller, const GetMyNewbieRankInfoReq&) {
    return NewbieRanking(caller.realm, caller.user.uid)
        .Reply<GetMyNewbieRankInfoRes>(caller, eRankType::newbie_ranking);
}

NewbieRankRewardRes NewbieRankReward(Caller& caller, const NewbieRankRewardReq&) {
    // The order matters: std::exchange sets the mark and is reached only when the race is over, so
    // asking too early doesn't use up the claim. A second claim finds the mark set and is refused.
    Require(!IsNewbieRacing(caller) && !std::exchange(caller.user.newbieRankReward, true), eResult::not_have_reward);
    PayRank(caller, eRankType::newbie_ranking, NewbieRanking(caller.realm, caller.user.uid));
    return {.newbieRankReward = true};
}

GetMySpecialRankInfoRes GetMySpecialRankInfo(Caller& caller, const GetMySpecialRankInfoReq&) {
    return SpecialRanking(caller.realm, caller.user.uid)
        .Reply<GetMySpecialRankInfoRes>(caller, eRankType::special_ranking);
}

SpecialRankRewardRes SpecialRankReward(Caller& caller, const SpecialRankRewardReq&) {
    auto channel = SpecialChannel(caller.realm, caller.user.uid);
    // Claims are open from event_expire_date until reward_expire_date, when SpecialChannel turns
    // null. The mark is again set last, after the other conditions hold.
    Require(channel && !SpecialRace(caller) && !std::exchange(caller.user.specialRankReward, true),
            eResult::cant_sprank_reward);
    auto bands = eRankType(Row<tc_special_rank>(channel->open_tid).REWARD_TYPE);
    PayRank(caller, bands, SpecialRanking(caller.realm, caller.user.uid));
    return {.specialRankReward = true};
}

const Calls calls{GetMyNewbieRankInfo, NewbieRankReward, GetMySpecialRankInfo, SpecialRankReward};

}  // namespace

void JoinRankEvents(Caller& caller) {
    JoinNewbies(caller);
    JoinSpecial(caller);
}

Ranking NewbieRanking(Realm& realm, int64_t uid) {
    int group = Require(NewbieChannel(realm, uid), eResult::closed_contents)->channel_id;
    auto& all = realm.Owned<NewbieResult>();
    // No value leaves a player out of the ranking. The lambda refers to the local group, so it may
    // be called only while the Ranking is being built.
    return {realm, [&](const UserInfo& user) -> std::optional<double> {
                auto* result = all.Look(user.uid);
                if (!result || !result->channel || result->channel->channel_id != group) return std::nullopt;
                return result->points;
            }};
}

Ranking SpecialRanking(Realm& realm, int64_t uid) {
    int round = Require(SpecialChannel(realm, uid), eResult::closed_contents)->channel_id;
    // JoinSpecial entered the round under the channel number, so this picks the players of the
    // same repetition.
    return RankResults<SpecialResults>(realm, round, [](const RoundResult& last) { return last.points; });
}
