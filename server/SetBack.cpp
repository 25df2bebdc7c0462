/*
 * Lowers the dates in a player's records that lie further ahead than the server's clock allows.
 * BoundDates reads the time and the week once into a Bounds and hands it to one helper each for
 * progress, shop, contests and social matters. Nearly every step takes a minimum, so values within
 * their bounds stay as they are. The server's own records of the player are fetched with Find,
 * which gives null instead of making an empty one.
 */
#include "server/SetBack.h"

#include "game/tables/AdTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ShopTables.h"
#include "server/chat/Backlog.h"
#include "server/chat/ChatTicket.h"
#include "server/social/Clans.h"
#include "server/social/Standings.h"

namespace {

constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

// One moment against which all dates of a run are held. The methods change the referenced value in
// place and can only lower it.
struct Bounds {
    int64_t now;
    int week;

    // For what has happened, such as the beginning of a day or a week.
    void Past(int64_t& date) const { date = std::min(date, now); }
    void Week(int& number) const { number = std::min(number, week); }
    // For what ends after so many seconds at most, which are a constant's value times `unit`.
    void End(int64_t& date, int64_t longest) const { date = std::min(date, now + longest); }
    // Dates that have passed, zero included, need no bound and skip the lookup. A constant of 2
    // with `hour` as its unit allows now + 7200 at most.
    void End(int64_t& date, std::string_view constant, int64_t unit) const {
        if (date > now) End(date, tc_const::Value(constant) * unit);
    }
};

void BoundProgress(UserInfo& user, const Bounds& bounds) {
    bounds.Past(user.last_login_date);
    bounds.Past(user.userStageInfo.basic_stage_reward_last);
    bounds.Past(user.userQuestInfo.new_user_quest_start_date);
    bounds.Past(user.pvpInfo.last_date);
    bounds.Week(user.pvpInfo.week);
    bounds.End(user.roulette_time, "roulette_wait_seconds", 1);
    // Start and end move back by the same amount, so the period keeps its length: now + 500 to now
    // + 1500 becomes now to now + 1000. A start that isn't ahead gives 0 and moves neither.
    int64_t returnedAhead = std::max<int64_t>(user.return_user_start - bounds.now, 0);
    user.return_user_start -= returnedAhead;
    user.return_user_end -= returnedAhead;
    for (auto& info : user.expeditionInfos) bounds.Past(info->start_date);
    for (auto& info : user.userAttendanceInfos) bounds.Past(info->refresh_date);
    for (auto& info : user.userSeasonPassInfos) bounds.Past(info->refresh_date);
    for (auto& dates : user.userFixedTimeEventInfo.updateDates) {
        bounds.Past(dates->update_date);
        bounds.Past(dates->last_get_resource_date);
    }
    for (auto& dates : user.userRateUpSummonEventInfo.updateDates) bounds.Past(dates->update_date);
    // A month's notice has the number of the month's first day.
    std::erase_if(user.userMailInfo.rewarded_notice_uid, [&](int64_t uid) { return uid > bounds.now / day; });
}

void BoundShop(UserInfo& user, const Bounds& bounds) {
    auto& billing = user.billingInfo;
    bounds.Past(billing.last_payment_unixtime);
    bounds.Past(billing.retention_package_free_start_time);
    bounds.Past(user.monthlyPackageCategoryOpenDate);
    bounds.End(billing.hiddenBMInfo.end_date, "hidden_package_hour", hour);
    // Both offers end with the current week at the latest, so the bound is the start of the next
    // one.
    for (int64_t* end : {&billing.choicePackageInfo.buy_end_date, &user.relayPackageInfo.buy_end_date})
        *end = std::min(*end, StartOfWeek(bounds.week + 1));
    for (auto& offer : user.billingViews) {
        // An offer whose row is gone from the table keeps its date, as there is no duration to
        // bound it by. The same holds for subscriptions and buffs below.
        if (auto row = TableMgr::Get<tc_time_package>(offer->product_id))
            bounds.End(offer->view_end_date, row->EXPIRE_HOUR * hour);
    }
    for (auto& subscription : billing.subscriptionInfos) {
        bounds.Past(subscription->last_reward_date);
        // The longest time left is that of all purchases together: a count of 2 with 30 days each
        // allows 60 days from now.
        if (auto row = TableMgr::Get<tc_subscription_reward>(subscription->product_id))
            bounds.End(subscription->expire_date, subscription->count * row->SUBS_DAY * day);
    }
    for (auto& buff : user.adBuffInfos) {
        // With 3 advertisements a day and a BUFF_TIME of 600, the bound is now + 2 * 3 * 600 = now
        // + 3600.
        auto row = TableMgr::Get<tc_ad_buff>(buff->buff_tid);
        auto ads = TableMgr::Get<tc_ad_reward>(eAdRewardType::ad_buff);
        // The advertisements of two days can follow each other around midnight.
        if (row && ads) bounds.End(buff->expire_date, int64_t(2) * ads->DAILY_COUNT * row->BUFF_TIME);
    }
}

// ---- The server's own records ----

void BoundRounds(RoundResults* results, int latest) {
    // Null means that the player has no such record, and there is nothing to bound.
    if (!results) return;
    // These rounds are numbered by weeks. In week 11, results of rounds 12 and 13 both become
    // round 11, while older ones keep their number.
    for (auto& result : results->results) result.round = std::min(result.round, latest);
}

void BoundContests(Realm& realm, int64_t uid, const Bounds& bounds) {
    BoundRounds(realm.Owned<ArenaResults>().Find(uid), bounds.week);
    BoundRounds(realm.Owned<SeasonResults>().Find(uid), bounds.week);
    auto* newbie = realm.Owned<NewbieResult>().Find(uid);
    if (newbie && newbie->channel) bounds.End(newbie->channel->expire_date, "newbie_ranking_days", day);
    // Here a round has the number of its first day. One that hasn't begun is forgotten.
    auto* special = realm.Owned<SpecialResults>().Find(uid);
    // Dividing by `day` gives the number of the current day. On day 20000 a channel numbered 20001
    // is dropped, but one numbered 20000 has begun and stays.
    if (special && special->channel && special->channel->channel_id > bounds.now / day) {
        special->channel = nullptr;
        std::erase_if(special->results, [&](auto& result) { return result.round > bounds.now / day; });
    }
}

void BoundSocial(Realm& realm, const UserInfo& user, const Bounds& bounds) {
    if (auto* member = realm.Owned<Membership>().Find(user.uid)) {
        bounds.Past(member->join_date);
        bounds.Past(member->answer_date);
        bounds.End(member->rejoin_date, "clan_rejoin_seconds", 1);
    }
    // The longest ban grows with the player's step: a constant of 10 at step 3 allows 10 * 3 * 60
    // = 1800 seconds from now.
    if (auto* ban = realm.Owned<ChatBan>().Find(user.uid))
        bounds.End(ban->expireDate, "chat_ban_minutes", user.chat_ban_step * minute);
    // This takes the whole realm, not just the player.
    Backlog::BoundDates(realm);
}

}  // namespace

void BoundDates(Caller& caller) {
    auto& realm = caller.realm;
    auto& account = caller.account;
    Bounds bounds{realm.Now(), ThisWeek(realm)};
    // Realm::SetClock never puts the clock before the latest dayBegan, login or LastSeen date of
    // any account, so one left ahead could push it forward again. BeginDay also waits until the
    // date has passed dayBegan; once that is lowered to now, the next day begins at midnight.
    bounds.Past(account.dayBegan);
    if (auto* seen = realm.Owned<LastSeen>().Find(account.Uid())) bounds.Past(seen->date);
    // This date is a DateTime and not a number of seconds, so it is bounded here without Bounds.
    if (account.deletion) {
        auto latest = realm.Today() + std::chrono::days(realm.operation.deletionDays);
        account.deletion->endDate = std::min(account.deletion->endDate, latest);
    }
    BoundProgress(caller.user, bounds);
    BoundShop(caller.user, bounds);
    BoundContests(realm, account.Uid(), bounds);
    BoundSocial(realm, caller.user, bounds);
}
