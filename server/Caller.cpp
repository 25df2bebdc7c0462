/*
 * Carries out what a call does to its player: takes payments, hands out rewards and counts
 * actions. Pay lowers a balance through SetResource, while Grant looks up the function registered
 * for the kind of reward, lets it change the user and then raises Granted. Opening a box leads
 * back to Grant for each thing drawn. Payments and rewards lead on to Count, which informs the
 * quests and then the Counted hooks. Settle belongs after all of these, because it measures the
 * state they leave behind.
 */
#include "server/Caller.h"

#include "game/tables/AdTables.h"
#include "game/tables/BoxTables.h"
#include "game/tables/TableMgr.h"
#include "server/Quests.h"

// Returns the entry in the list itself, so that changes to it reach the list. A missing one is
// added with just its type set.
static Shared<ResourceInfo> EntryOf(Records<ResourceInfo>& list, eSubTypeResource type) {
    return FindOrAdd(list, [&](auto& entry) { return entry->sub_type == type; }, {type});
}

// ---- Paying ----

static eResult LackOf(eSubTypeResource type) {
    if (type == eSubTypeResource::diamond) return eResult::not_enough_diamond;
    if (type == eSubTypeResource::stat_point) return eResult::not_enough_stat_point;
    // Depends on the order of the enum: a ticket type declared outside this range is reported as a
    // lacking resource.
    bool isTicket = type >= eSubTypeResource::season_rank_ticket && type <= eSubTypeResource::ticket_content_type7;
    return isTicket ? eResult::not_enough_ticket : eResult::not_enough_resource;
}

// Paying with a ticket that isn't listed here, such as ticket_content_type7, counts for no quest.
static const std::map<eSubTypeResource, eQuestActionType> ticketActions{
    {eSubTypeResource::ticket_content_type1, eQuestActionType::갑부은행입장권소모하기},
    {eSubTypeResource::ticket_content_type2, eQuestActionType::JJ제약입장권소모하기},
    {eSubTypeResource::ticket_content_type3, eQuestActionType::덕배익스프레스입장권소모하기},
    {eSubTypeResource::ticket_content_type4, eQuestActionType::구루트전입장권소모하기},
    {eSubTypeResource::season_rank_ticket, eQuestActionType::보스습격입장권소모하기},
    {eSubTypeResource::ticket_content_type5, eQuestActionType::우주경찰서입장권소모하기},
    {eSubTypeResource::ticket_content_type6, eQuestActionType::퍼즐입장권소모하기},
};

BigInteger Caller::Have(eSubTypeResource type) const {
    auto held = Find(user.resourceInfos, [&](auto& entry) { return entry->sub_type == type; });
    return held ? held->GetValue() : 0;
}

void Caller::SetResource(eSubTypeResource type, const BigInteger& amount) {
    auto purse = EntryOf(user.resourceInfos, type);
    purse->SetValue(amount);
    // The reply gets the user's own record, not a copy, so it shows the final amount even if the
    // call changes it again.
    Mention(totals, purse);
}

void Caller::Pay(eSubTypeResource type, const BigInteger& amount) {
    // A negative amount would pass the check of the balance and add to it.
    Require(amount >= 0, eResult::invalid_request);
    if (amount.IsZero()) return;
    Require(Have(type) >= amount, LackOf(type));
    SetResource(type, Have(type) - amount);
    // Payments of one type are summed: 300 and then 200 leave a single entry of 500, at the place
    // of the first.
    EntryOf(paid, type)->strValue += amount;
    if (auto action = ticketActions.find(type); action != ticketActions.end()) Count(action->second, amount.ToInt64());
}

void Caller::WatchAd(eAdRewardType type, bool use_ticket) {
    auto row = TableMgr::Get<tc_ad_reward>(type);
    Require(row, eResult::invalid_request);
    adInfo = HeldOrNew<AdInfo>(user, type);
    // Tested before the count goes up, so a DAILY_COUNT of 5 allows the counts 0 to 4, which makes
    // five views. If Pay refuses afterwards, Calls::Answer rolls the raised count back.
    Require(adInfo->count < row->DAILY_COUNT, eResult::max_daily_ad_reward);
    ++adInfo->count;
    if (use_ticket && !user.billingInfo.skip_adv) Pay(eSubTypeResource::ad_ticket, 1);
    Count(eQuestActionType::광고보기);
}

// Without their records, all ad types count from zero again on the new day.
static const Hook<NewDay> forgetAds{[](Caller& caller, const NewDay&) { caller.user.adInfos.clear(); }};

// ---- Granting ----

std::map<eRewardMainType, Granting::Function>& Granting::All() {
    // Made on first use, because Granting objects in other source files register during static
    // initialisation, whose order between files isn't fixed.
    static std::map<eRewardMainType, Function> all;
    return all;
}

void Caller::Grant(const RewardInfo& reward) {
    Require(reward.GetValue() >= 0, eResult::invalid_request);
    // Zero ends here, before the lookup, so it raises no hook and passes even for an unknown kind.
    if (reward.GetValue().IsZero()) return;
    auto granting = Granting::All().find(eRewardMainType(reward.main_type));
    if (granting == Granting::All().end()) {
        throw std::logic_error(fmt::format("nobody can get a reward of the kind {}", reward.main_type));
    }
    bool isFirst = granting->second(*this, reward);
    // For a box, the hooks hear of the contents first, since these are granted inside the function
    // above.
    Hook<Granted>::Raise(*this, {reward, isFirst});
}

void Caller::Grant(eSubTypeResource type, const BigInteger& amount) {
    Grant(RewardInfo{int(eRewardMainType::resource), int(type), amount});
}

void Caller::Grant(const std::vector<RewardInfo>& rewards, const BigInteger& times) {
    // Multiplies instead of repeating: 50 of something, 3 times, is one grant of 150. With times
    // at zero nothing is granted.
    for (auto& reward : rewards) Grant(RewardInfo{reward.main_type, reward.sub_type, reward.GetValue() * times});
}

RewardInfo Caller::DrawFromBox(int box_tid) {
    auto contents = TableMgr::GetList<tc_randombox>(box_tid);
    auto& drawn = *realm.Draw(contents, [](auto& row) { return row->PROB; });
    return {drawn.REWARD_TYPE, drawn.REWARD_SUB_TYPE, drawn.VALUE};
}

static bool GrantResource(Caller& caller, const RewardInfo& reward) {
    auto type = eSubTypeResource(reward.sub_type);
    auto purse = EntryOf(caller.user.resourceInfos, type);
    purse->strValue += reward.GetValue();
    // curStackReward shows what the player now holds, addStackReward what the call has added: from
    // 100, gains of 30 and 20 give 150 and 50.
    Mention(caller.rewardResult.curStackReward.resourceInfos, purse);
    EntryOf(caller.rewardResult.addStackReward.resourceInfos, type)->strValue += reward.GetValue();
    // The cap comes before the conversion, as a BigInteger can exceed 64 bits.
    caller.Count(eQuestActionType::재화획득하기,
                 std::min<BigInteger>(reward.GetValue(), Const::MAX_QUEST_VALUE).ToInt64(), reward.sub_type);
    return false;
}

static bool OpenBoxes(Caller& caller, const RewardInfo& reward) {
    // Each box is drawn separately, and a box among the contents is opened in turn by the nested
    // Grant.
    for (int64_t left = reward.GetValue().ToInt64(); left > 0; --left)
        caller.Grant(caller.DrawFromBox(reward.sub_type));
    return false;
}

static const Granting resources{eRewardMainType::resource, GrantResource};
static const Granting boxes{eRewardMainType::random_box, OpenBoxes};
// These rewards only describe a product to the player. What it does is carried out elsewhere.
static const Granting descriptions{eRewardMainType::desc, [](Caller&, const RewardInfo&) { return false; }};

// ---- Counting ----

void Caller::Count(eQuestActionType action, int64_t amount, int64_t target) {
    if (amount <= 0) return;
    Quests::Count(*this, {action, amount, target});
    Hook<Counted>::Raise(*this, {action, amount, target});
}

void Caller::Settle() {
    // The hooks run before the quests are measured, so that what they change is included. The
    // level is read last for the same reason.
    Hook<Settling>::Raise(*this, {});
    Quests::Measure(*this);
    rewardResult.user_lv = user.user_lv;
}
