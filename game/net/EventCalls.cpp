/*
 * Sends the requests of the limited-time events and takes their replies into the player's data.
 * Each sender fills a request, gives it a handler that merges what the reply brings, and returns
 * the handle so that the caller can go on from the outcome. The lists of running events live in
 * UserDataManager: TakeRunningEvents and TakeRunningRateUps replace them and act on the entries
 * that are new, and the card stage looks up its coin type there. Entering the card stage is the
 * one call that also starts a fight, so it keeps a way to tell afterwards whether the player has
 * paid.
 */
#include "game/net/EventCalls.h"

#include "game/core/app/AppManager.h"
#include "game/net/PaidFight.h"
#include "game/net/SendForReward.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

namespace Network {

Sent<GetFixedTimeEventRes> SendGetFixedTimeEvent(bool background) {
    Call<GetFixedTimeEventReq, GetFixedTimeEventRes> call;
    call.background = background;
    // Not only a query: the server grants the first coins of a new event.
    call.unguarded = call.changesPlayer = true;
    call.success = [](auto& res) {
        // A reply without a list leaves the known one in place. The list is assigned directly,
        // because TakeRunningEvents would answer each new event with another fetch.
        if (res.eventInfos) UserDataManager::I().fixedTimeEventInfos = *res.eventInfos;
        Merge(res.resourceInfos, res.buyLimitInfos, res.userFixedTimeEventInfo);
    };
    return call.Send();
}

// Replaces the list of events that run. Returns those that have begun since, among them those that come back.
template <class Event>
static Records<Event> TakeRunning(Records<Event>& known, const Records<Event>& events, auto Event::*id) {
    Records<Event> begun;
    for (auto& event : events) {
        // An event is known only if both its id and its start date match. If the old list has type
        // A from the 1st and the new list has type A from the 15th, the second counts as begun,
        // which is how a returning event is noticed. With an empty old list, every event counts as
        // begun.
        auto isIt = [&](auto& old) {
            return old.get()->*id == event.get()->*id && old->start_date == event->start_date;
        };
        if (!Exists(known, isIt)) begun.push_back(event);
    }
    // Must come after the loop: if the list were replaced first, it would be compared with itself
    // and nothing would ever count as begun.
    known = events;
    return begun;
}

void TakeRunningEvents(const Records<FixedTimeEventInfo>& events) {
    auto begun = TakeRunning(UserDataManager::I().fixedTimeEventInfos, events, &FixedTimeEventInfo::eventType);
    // One fetch covers all new events, so three that begin together cause a single request.
    if (!begun.empty()) SendGetFixedTimeEvent(true);
}

void TakeRunningRateUps(const Records<RateUpSummonEventInfo>& events) {
    for (auto& event : TakeRunning(UserDataManager::I().rateupSummonEventInfos, events, &RateUpSummonEventInfo::tid)) {
        // Only a player who already has a record for this tid gets a fresh one, built from the tid
        // alone. Without a record there are no old points to clear.
        if (FindHeld<RateUpSummonEventRewardInfo>(User(), event->tid))
            Merge(std::make_shared<RateUpSummonEventRewardInfo>(event->tid));
    }
}

Sent<SummonRandomShopRes> SendSummonRandomShop(int buy_count) {
    Call<SummonRandomShopReq, SummonRandomShopRes> call({.buy_count = buy_count});
    call.success = [](auto& res) {
        Merge(res.resourceInfos, res.summonLimitInfos, res.rewardResult, res.questUpdateInfo);
    };
    return call.Send();
}

// ---- Letters ----

Sent<AlphabetEventRewardRes> SendAlphabetReward(int tid) {
    return SendForReward<AlphabetEventRewardRes>(AlphabetEventRewardReq{.tid = tid},
                                                 [](auto& res) { Merge(res.resourceInfos, res.alphabetInfo); });
}

Sent<DecomposeAlphabetRes> SendDecomposeAlphabet(eSubTypeResource type, int count) {
    return SendForReward<DecomposeAlphabetRes>(DecomposeAlphabetReq{.sub_type = type, .count = count},
                                               [](auto& res) { Merge(res.resourceInfos); });
}

// ---- The board ----

Sent<UseMarbleDiceRes> SendUseMarbleDice(bool use_ads, bool use_ticket) {
    Call<UseMarbleDiceReq, UseMarbleDiceRes> call({.use_ads = use_ads, .use_ticket = use_ticket});
    call.success = [](auto& res) {
        Merge(res.adInfo, res.resourceInfos, res.rewardResult, res.questUpdateInfo, res.marbleInfo);
    };
    return call.Send();
}

// Neither type can be deduced from `tid`, so callers must name both. Req needs a `reqTid` field
// and Res a `marbleInfo`.
template <class Req, class Res>
static Sent<Res> SendMarbleMilestone(int tid) {
    return SendForReward<Res>(Req{.reqTid = tid}, [](Res& res) { Merge(res.marbleInfo); });
}

Sent<ReceiveMarbleFinishRewardRes> SendReceiveMarbleFinishReward(int tid) {
    return SendMarbleMilestone<ReceiveMarbleFinishRewardReq, ReceiveMarbleFinishRewardRes>(tid);
}

Sent<ReceiveUseMarbleDiceRewardRes> SendReceiveUseMarbleDiceReward(int tid) {
    return SendMarbleMilestone<ReceiveUseMarbleDiceRewardReq, ReceiveUseMarbleDiceRewardRes>(tid);
}

// ---- The treasure hunt ----

Sent<OpenTreasureBoxRes> SendOpenTreasureBox(int level, int index) {
    Call<OpenTreasureBoxReq, OpenTreasureBoxRes> call({.level = level, .index = index}, {.retry = 300ms});
    call.success = [](auto& res) { Merge(res.resourceInfos, res.treasureInfo, res.rewardResult, res.questUpdateInfo); };
    return call.Send();
}

Sent<NextTreasureLevelRes> SendNextTreasureLevel(int level) {
    Call<NextTreasureLevelReq, NextTreasureLevelRes> call({.level = level}, {.retry = 300ms});
    call.success = [](auto& res) { Merge(res.treasureInfo); };
    return call.Send();
}

// ---- Cards ----

static void BeginCardStage() {
    // This runs on success and is also handed to RecoverLostEntry, so it must not depend on
    // anything from the reply.
    AppManager::I().CloseUI("01_Contents/UI/FixedTimeEvent/RES/Bundle/FixedTimeEventPopup");
    StartPaidFight(eContentType::EventZedadaCardStage, 0);
}

// The coin type comes from the running event, so without a running card event the amount is zero.
static BigInteger CardCoins() {
    auto event = Find(UserDataManager::I().fixedTimeEventInfos,
                      [](auto& running) { return running->eventType == eFixedTimeEventType::zedadaCard; });
    return event ? ResourceInfoExtension::GetAmount(event->GetResourceTypeByEventType()) : BigInteger();
}

// A missing record counts as 0, so the first ad ever watched still shows as a rise from 0 to 1.
static int CardAdsWatched() {
    auto watched = FindHeld<AdInfo>(User(), eAdRewardType::event_zedada);
    return watched ? watched->count : 0;
}

Sent<EnterEventZedadaRes> SendEnterEventZedada(bool use_ads) {
    Call<EnterEventZedadaReq, EnterEventZedadaRes> call({.use_ads = use_ads}, {.retry = 300ms});
    call.success = [](auto& res) {
        // The payment is merged before the stage starts, so the fight begins with the amounts
        // already updated.
        Merge(res.resourceInfo, res.rewardResult, res.adInfo, res.questUpdateInfo);
        BeginCardStage();
    };
    call.refused = [](auto& res) {
        // The server found fewer coins than the entry costs, so its amount replaces the one held
        // here.
        if (res.result == eResult::not_enough_zedada_coin) Merge(res.resourceInfo);
    };
    auto entry = call.Send();
    // The captures are evaluated once, here, while the body reads the current amounts at each
    // call. An entry is paid with coins or with an ad, hence the two tests: 5 coins that become 4,
    // or 0 ads that become 1, both mean that it was charged.
    auto isCharged = [coins = CardCoins(), ads = CardAdsWatched()] {
        return CardCoins() < coins || CardAdsWatched() > ads;
    };
    RecoverLostEntry(entry, isCharged, BeginCardStage);
    return entry;
}

Sent<UseZedadaCoinRes> SendUseZedadaCoin(int normal, int flex) {
    Call<UseZedadaCoinReq, UseZedadaCoinRes> call({.normal = normal, .flex = flex}, {.retry = 600ms});
    call.success = [](auto& res) { Merge(res.adInfo, res.rewardResult, res.resourceInfos, res.questUpdateInfo); };
    return call.Send();
}

}  // namespace Network
