#include "server/shop/Seasons.h"

#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/QuestCalls.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/EventTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/SummonTables.h"
#include "server/Mail.h"

namespace Seasons {

static constexpr int64_t day = 24 * 60 * 60, length = 14 * day;
static constexpr int64_t firstMonday = 4 * day;
// The set of rewards, coins and shop goods in the tables that all events use.
static constexpr int shopCategory = 1;

// The number of the season at a Unix time.
static int64_t SeasonAt(int64_t time) {
    return (time - firstMonday) / length;
}

int64_t Start(const Realm& realm) {
    return firstMonday + SeasonAt(realm.Now()) * length;
}

template <class Event>
static Shared<Event> ForThisSeason(const Realm& realm, Event event) {
    event.start_date = DateTime(std::chrono::seconds(Start(realm)));
    event.end_date = event.start_date + std::chrono::seconds(length - 1);
    return std::make_shared<Event>(std::move(event));
}

Records<FixedTimeEventInfo> Events(const Realm& realm) {
    Records<FixedTimeEventInfo> events;
    for (int kind = 0; kind <= int(eFixedTimeEventType::treasure); ++kind) {
        auto title = TableMgr::Get<tc_const_string>("fixed_time_event_title", kind);
        auto desc = TableMgr::Get<tc_const_string>("fixed_time_event_desc", kind);
        if (!title || !desc) continue;
        events.push_back(ForThisSeason(
            realm, FixedTimeEventInfo{eFixedTimeEventType(kind), kind, title->VALUE, desc->VALUE, shopCategory}));
    }
    return events;
}

// For each kind, two events run at a time. They move on by one row each season, half of the table apart.
Records<RateUpSummonEventInfo> RateUps(const Realm& realm) {
    std::map<eRateUpSummonEventType, std::vector<int>> turns;
    for (auto& row : TableMgr::GetAllList<tc_rate_up_summon>()) {
        bool isHero = row->SummonType() == eSummonType::limit_player;
        turns[isHero ? eRateUpSummonEventType::player : eRateUpSummonEventType::ruzaz].push_back(row->TID);
    }
    Records<RateUpSummonEventInfo> events;
    for (auto& [kind, tids] : turns) {
        for (size_t i = 0; i < std::min<size_t>(tids.size(), 2); ++i) {
            int tid = tids[(size_t(SeasonAt(realm.Now())) + i * tids.size() / 2) % tids.size()];
            events.push_back(ForThisSeason(realm, RateUpSummonEventInfo{kind, tid}));
        }
    }
    return events;
}

// ---- The player's progress ----

static bool IsOfEvents(eShopCategory category) {
    return category >= eShopCategory::fixed_time_event_package;
}

static bool IsOfEvents(const BuyLimitInfo& limit) {
    if (auto goods = TableMgr::Get<tc_shop>(limit.shop_tid)) return IsOfEvents(goods->CATEGORY);
    auto product = TableMgr::Get<tc_shop_billing>(limit.product_id);
    return product && IsOfEvents(product->CATEGORY);
}

static Shared<FixedTimeEventUpdateDate> DatesOf(Caller& caller, eFixedTimeEventType type) {
    return FindOrAdd(caller.user.userFixedTimeEventInfo.updateDates,
                     [&](auto& dates) { return dates->eventType == type; }, {type});
}

static void GiveDailyCoins(Caller& caller, const FixedTimeEventInfo& event) {
    auto daily = TableMgr::Get<tc_const>("fixed_time_event_daily", int(event.eventType));
    if (!daily) return;
    if (event.eventType != eFixedTimeEventType::alphabet)
        return caller.Grant(event.GetResourceTypeByEventType(), daily->VALUE);
    int letters = tc_const::Value("fixed_time_event_alphabet_box", 0);
    caller.Grant(RewardInfo{int(eRewardMainType::random_box), letters, daily->VALUE});
}

void Join(Caller& caller) {
    int64_t now = caller.realm.Now(), start = Start(caller.realm);
    auto& progress = caller.user.userFixedTimeEventInfo;
    if (Exists(progress.updateDates, [&](auto& dates) { return dates->update_date < start; })) {
        progress = {};
        for (auto& limit : caller.user.buyLimitInfos) {
            if (IsOfEvents(*limit)) limit->buy_count = 0;
        }
    }
    for (auto& event : Events(caller.realm)) {
        auto dates = DatesOf(caller, event->eventType);
        if (!dates->update_date) dates->update_date = now;
        if (dates->last_get_resource_date / day >= now / day) continue;
        dates->last_get_resource_date = now;
        GiveDailyCoins(caller, *event);
    }
}

FixedTimeEventInfo Joined(Caller& caller, eFixedTimeEventType type) {
    auto event = Find(Events(caller.realm), [&](auto& running) { return running->eventType == type; });
    Require(event && DatesOf(caller, type)->update_date >= Start(caller.realm), eResult::fixed_time_event_not_open);
    return *event;
}

static bool HasJoined(Caller& caller) {
    return Exists(caller.user.userFixedTimeEventInfo.updateDates,
                  [&](auto& dates) { return dates->update_date >= Start(caller.realm); });
}

void RequireOnSale(Caller& caller, eShopCategory category) {
    if (!IsOfEvents(category)) return;
    // A category's number is that of its event, a multiple of 50, plus that of its set of goods. Goods without a set are
    // sold in every season.
    bool isOfSeason = int(category) % 50 == 0 || int(category) % 50 == shopCategory;
    Require(isOfSeason && HasJoined(caller), eResult::fixed_time_event_not_open);
}

Shared<RateUpSummonEventRewardInfo> RateUpProgress(Caller& caller, int tid) {
    auto isIt = [&](auto& record) { return record->tid == tid; };
    Require(Exists(RateUps(caller.realm), isIt), eResult::not_open_limit_summon);
    auto progress = HeldOrNew<RateUpSummonEventRewardInfo>(caller.user, tid);
    auto dates = FindOrAdd(caller.user.userRateUpSummonEventInfo.updateDates, isIt, {tid});
    if (dates->update_date < Start(caller.realm)) {
        dates->update_date = caller.realm.Now();
        *progress = {tid};
    }
    return progress;
}

// The login also carries the points of past events. They are reset, because one of them may come back before the next
// login.
static void ForgetPastRateUps(Caller& caller) {
    for (auto& dates : caller.user.userRateUpSummonEventInfo.updateDates) {
        if (dates->update_date < Start(caller.realm))
            *HeldOrNew<RateUpSummonEventRewardInfo>(caller.user, dates->tid) = {dates->tid};
    }
}

// ---- What wasn't claimed ----

static void MailMilestones(Caller& caller) {
    auto title = TableMgr::Get<tc_const_string>("fixed_time_event_title", int(eFixedTimeEventType::marble));
    auto& board = caller.user.userFixedTimeEventInfo.marbleInfo;
    std::vector<RewardInfo> due;
    for (auto& milestone : TableMgr::GetAllList<tc_marble_event_reward>()) {
        bool isSquare = milestone->GetKind() == tc_marble_event_reward::Kind::Square;
        if (!isSquare && milestone->IsReached(board) && !milestone->IsReceived(board))
            std::ranges::copy(milestone->Rewards(), std::back_inserter(due));
    }
    MailUnclaimed(caller, title ? title->VALUE : "", due);
}

static void MailPoints(Caller& caller, int rateUp) {
    auto progress = FindHeld<RateUpSummonEventRewardInfo>(caller.user, rateUp);
    auto event = TableMgr::Get<tc_rate_up_summon>(rateUp);
    if (!progress || !event) return;
    auto rewards = event->Rewards();
    rewards.resize(size_t(event->StepsReached(progress->reward_point)));
    rewards.erase(rewards.begin(), rewards.begin() + progress->reward_step);
    MailUnclaimed(caller, "포인트 보상", rewards);
}

struct MailedSeasons {
    static constexpr bool canBeginAnew = true;
    // The number of the first season whose unclaimed rewards haven't been mailed.
    int64_t next = 0;
    RECORD(MailedSeasons, next)
};

// Mails what is left of past seasons, once. The player's records stay as they are until a reply can carry the new season's,
// but nothing of them can be claimed any more.
static void MailPastSeasons(Caller& caller) {
    int64_t now = SeasonAt(caller.realm.Now()), next = std::exchange(caller.Own<MailedSeasons>().next, now);
    auto isDue = [=](auto& dates) {
        int64_t season = SeasonAt(dates->update_date);
        return season >= next && season < now;
    };
    if (Exists(caller.user.userFixedTimeEventInfo.updateDates, isDue)) MailMilestones(caller);
    for (auto& dates : caller.user.userRateUpSummonEventInfo.updateDates) {
        if (isDue(dates)) MailPoints(caller, dates->tid);
    }
}

static const Hook<NewDay> mailUnclaimed{[](Caller& caller, const NewDay&) { MailPastSeasons(caller); }};

// ---- Replies ----

template <class Res>
static void TellEvents(Caller& caller, const Replying<Res>& replying) {
    replying.reply.fixedTimeEventInfos = Events(caller.realm);
    replying.reply.rateupSummonEventInfos = RateUps(caller.realm);
}

static const Hook<Replying<EventCheckTimerRes>> tellAtTimer{TellEvents};
static const Hook<Replying<LoginRes<UserInfo>>> joinAtLogin{
    [](Caller& caller, const Replying<LoginRes<UserInfo>>& replying) {
        // An earlier version may have begun this day without mailing anything.
        MailPastSeasons(caller);
        Join(caller);
        ForgetPastRateUps(caller);
        TellEvents(caller, replying);
    }};
// This reply can't carry the progress of a new season. A new season therefore begins when the client asks for its
// events.
static const Hook<Replying<MidnightRefreshRes>> coinsAtMidnight{
    [](Caller& caller, const Replying<MidnightRefreshRes>& replying) {
        if (!HasJoined(caller)) return;
        Join(caller);
        replying.reply.resourceInfos = caller.user.resourceInfos;
    }};

}  // namespace Seasons
