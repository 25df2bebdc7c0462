// Summons. Each draw picks a tier by the odds of the current summon level, and then an item from the box of that tier.
// It counts towards the next level at once.
#include "game/records/calls/SummonCalls.h"

#include "game/tables/ConstTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/SummonTables.h"
#include "game/userdata/queries/SummonInfoExtension.h"
#include "server/Calls.h"
#include "server/shop/Seasons.h"

using SummonInfoExtension::GetAdRewardType;
using SummonInfoExtension::GetSummonInfoType;

// Draws of this tier or above are shown with a special effect.
static constexpr int rareTier = 5;

// The free tutorial summons that the player has already used.
struct TutorialSummons {
    static constexpr bool canBeginAnew = true;
    std::vector<eTutorialType> taken;
    RECORD(TutorialSummons, taken)
};

// Grants the result of a draw, and counts the draw towards the summon level.
static Shared<RewardInfo> TakeDraw(Caller& caller, SummonInfo& summons, const RewardInfo& drawn) {
    caller.Grant(drawn);
    auto& level = Row<tc_summon>(summons.type, summons.level);
    // With a COUNT of 10, the tenth draw sets the count back to 0 and raises the level. Draws
    // arrive one by one, so there is never a surplus to carry over. At the last level the count
    // stands still.
    if (!level.IsLastLevel() && ++summons.count >= level.COUNT) {
        summons.count = 0;
        ++summons.level;
    }
    return std::make_shared<RewardInfo>(drawn);
}

static void CountDraws(Caller& caller, eSummonType type, int count) {
    caller.Count(eQuestActionType::특정타입소환하기, count, int(type));
    caller.Count(eQuestActionType::아무거나소환하기, count);
}

static void PayForSummon(Caller& caller, const BuySummonReq& request) {
    auto size = eSummonCountType(request.summonCount);
    // use_ticket means two things: with use_ads it is passed on to WatchAd, and without it the
    // summon is paid in summon tickets.
    if (request.use_ads) {
        Require(size == eSummonCountType::type2, eResult::invalid_request);
        return caller.WatchAd(GetAdRewardType(request.type), request.use_ticket);
    }
    // Limits summonCount to the three known sizes. BuySummon relies on this for its loop and for
    // the event points.
    Require(size == eSummonCountType::type1 || size == eSummonCountType::type2 || size == eSummonCountType::type3,
            eResult::invalid_request);
    // One ticket pays for one draw.
    if (request.use_ticket) return caller.Pay(tc_summon::Ticket(request.type), request.summonCount);
    auto cost = *Require(tc_summon::Cost(request.type, request.summonCount), eResult::invalid_data);
    caller.Pay(cost.sub_type, cost.GetValue());
}

// The event of a rate-up summon; null for an ordinary one.
static const tc_rate_up_summon* RateUpOf(const Caller& caller, const BuySummonReq& request) {
    // A rate-up type is mapped to the ordinary type whose summon level it shares. An ordinary type
    // is mapped to itself, which is how the two are told apart.
    if (GetSummonInfoType(request.type) == request.type) return nullptr;
    auto event = TableMgr::Get<tc_rate_up_summon>(request.rate_up_tid);
    // The event must belong to the requested type; otherwise a summon could be combined with the
    // odds of an unrelated event.
    Require(event && event->SummonType() == request.type, eResult::invalid_limit_summon_tid);
    Require(tc_unlock::IsOpen(eLimitContentsType::summon_limit_player, caller.user), eResult::need_player_summon_level);
    return event.get();
}

static BuySummonRes BuySummon(Caller& caller, const BuySummonReq& request) {
    // Called only for its check: an unknown type is refused before anything is paid or stored.
    Row<tc_summon>(request.type, 1);
    BuySummonRes reply;
    auto* event = RateUpOf(caller, request);
    if (event) reply.rateUpSummonEventRewardInfo = Seasons::RateUpProgress(caller, event->TID);
    PayForSummon(caller, request);
    // One point for each draw, added once PayForSummon has accepted the count and taken the
    // payment.
    if (event) reply.rateUpSummonEventRewardInfo->reward_point += request.summonCount;

    // A rate-up summon advances the record of its ordinary type, while the odds below are looked
    // up under the requested type at that shared level.
    auto summons = HeldOrNew<SummonInfo>(caller.user, GetSummonInfoType(request.type));
    for (int i = 0; i < request.summonCount; ++i) {
        // Looked up anew for each draw, because TakeDraw may have raised the level. If the third
        // draw of ten does so, the fourth already uses the new odds.
        auto tiers = Row<tc_summon>(request.type, summons->level).Tiers(event);
        auto& tier = caller.realm.Draw(tiers, [](auto& odds) { return odds.weight; });
        reply.summon_result.push_back(TakeDraw(caller, *summons, caller.DrawFromBox(tier.box)));
        // One rare draw is enough to set the effect for the whole batch.
        reply.fx_result |= tier.tier >= rareTier;
        if (request.type != eSummonType::ruzaz) continue;
        // A tier without an entry in the constants gives no bonus stones.
        if (auto bonus = TableMgr::Get<tc_const>("ruzaz_summon_bonus", tier.tier))
            caller.Grant(eSubTypeResource::ruzaz_stone, bonus->VALUE);
    }
    CountDraws(caller, summons->type, request.summonCount);
    reply.summonInfos = caller.user.summonInfos;
    return reply;
}

static TutorialBuySummonRes TutorialBuySummon(Caller& caller, const TutorialBuySummonReq& request) {
    bool isButler = request.type == eTutorialType::summon_ruzaz;
    Require(isButler || request.type == eTutorialType::summon_player, eResult::invalid_request);
    // A reference into the stored record, so the push_back below is what blocks a second summon of
    // the same kind.
    auto& taken = caller.Own<TutorialSummons>().taken;
    Require(!std::ranges::count(taken, request.type), eResult::billing_already_rewarded);
    taken.push_back(request.type);

    auto summons = HeldOrNew<SummonInfo>(caller.user, isButler ? eSummonType::ruzaz : eSummonType::player);
    // The tutorial gives a fixed item from the constants instead of drawing one. It still goes
    // through TakeDraw, so it counts towards the summon level like any other draw.
    int tid = tc_const::Value("tutorial_summon", int(summons->type));
    auto gift = TakeDraw(caller, *summons, {int(isButler ? eRewardMainType::ruzaz : eRewardMainType::player), tid, 1});
    CountDraws(caller, summons->type, 1);
    return {.summonInfos = caller.user.summonInfos, .summon_result = {gift}};
}

static RewardSummonRes RewardSummon(Caller& caller, const RewardSummonReq& request) {
    auto summons = FindHeld<SummonInfo>(caller.user, GetSummonInfoType(request.type));
    Require(summons && summons->level_reward < summons->level, eResult::not_have_reward);
    // level_reward is the last level whose reward was taken, and a call pays for one level only.
    // With level_reward at 2 and the level at 4, this call pays for level 3 and the next for level
    // 4.
    caller.Grant(Row<tc_summon>(summons->type, ++summons->level_reward).Rewards());
    return {.summonInfos = caller.user.summonInfos};
}

static RewardRateUpSummonRes RewardRateUpSummon(Caller& caller, const RewardRateUpSummonReq& request) {
    auto progress = Seasons::RateUpProgress(caller, request.tid);
    auto& event = Row<tc_rate_up_summon>(request.tid);
    auto rewards = event.Rewards();
    int reached = event.StepsReached(progress->reward_point);
    // reward_step counts the steps already paid and is also the index of the next one. With 1 paid
    // and 3 reached, the loop grants the rewards at 1 and 2 and ends with reward_step at 3.
    Require(progress->reward_step < reached, eResult::not_have_reward);
    while (progress->reward_step < reached) caller.Grant(rewards.at(size_t(progress->reward_step++)));
    return {.rateUpSummonEventRewardInfo = progress};
}

static ChangePlayerCardRes ChangePlayerCard(Caller& caller, const ChangePlayerCardReq&) {
    ChangePlayerCardRes reply;
    int64_t units = 0;
    for (auto& hero : caller.user.playerInfos) {
        auto exchange = PlayerCardExchange::Of(*hero);
        // Heroes with nothing to exchange keep their cards and are left out of the reply, which
        // lists only changed ones.
        if (!exchange.units) continue;
        hero->count -= exchange.cards;
        units += exchange.units;
        reply.playerInfos.push_back(hero);
    }
    // The total is known only after the loop. If it is 0, the loop skipped all heroes, so no cards
    // were taken.
    Require(units > 0, eResult::not_enough_player);
    caller.Grant(eSubTypeResource::ticket_summon_limit_player, units);
    return reply;
}

static const Calls calls{BuySummon, TutorialBuySummon, RewardSummon, RewardRateUpSummon, ChangePlayerCard};
