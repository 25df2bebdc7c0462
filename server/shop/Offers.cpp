/*
 * Opens, fills and renews the shop's offers in the player's own records. Hooks do this at a
 * quest's reward, a stage's reward, a new day and a login, while OpenNext is there for other code
 * to call. The piggy bank, the choice package and the relay store the time at which they end.
 * Nothing runs in between: the first matching call after that time starts them anew.
 */
#include "server/shop/Offers.h"

#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/QuestCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/ShopTables.h"
#include "server/Quests.h"

namespace Offers {

static constexpr int64_t hour = 60 * 60;

// A missing constant counts as 0, so a threshold or a duration read from it is 0 too.
static int ConstOr0(const char* key) {
    auto row = TableMgr::Get<tc_const>(key, 0);
    return row ? row->VALUE : 0;
}

bool HasReachedStep(const Caller& caller, const char* constant) {
    return Quests::MainStep(caller.user) >= ConstOr0(constant);
}

// ---- Offers for some hours ----

static bool HasReached(const UserInfo& user, eTimePackageActionType action, int condition) {
    // A player without a record of this summon counts as level 1, so a condition of 1 is met and
    // one of 2 isn't.
    auto hasSummonLevel = [&](eSummonType type) {
        auto summons = FindHeld<SummonInfo>(user, type);
        return (summons ? summons->level : 1) >= condition;
    };
    auto hasGear = [&](eEquipSlotType slot) {
        return Exists(user.equipmentInfos, [&](auto& piece) {
            auto row = TableMgr::Get<tc_equipment>(piece->tid);
            return row && row->SLOT_TYPE == slot && row->TIER >= condition;
        });
    };
    auto isAccessory = [&](auto& piece) {
        auto row = TableMgr::Get<tc_ruzaz_equipment>(piece->tid);
        return row && row->TIER >= condition;
    };
    // The condition is an id, a quest step, a level or a tier, depending on the action. An action
    // that isn't listed never opens its offer.
    switch (action) {
        using enum eTimePackageActionType;
        case 특정영웅최초획득:
            return FindHeld<PlayerInfo>(user, condition) != nullptr;
        case 특정집사최초획득:
            return FindHeld<RuzazInfo>(user, condition) != nullptr;
        case 특정가이드퀘스트클리어:
            // Here the main quest must be past the condition: at step 5, a 4 is met and a 5 isn't.
            // HasReachedStep also accepts the step itself.
            return Quests::MainStep(user) > condition;
        case 계정레벨달성:
            return user.user_lv >= condition;
        case 계정승급달성:
            return user.user_tier >= condition;
        case 무기소환레벨달성:
            return hasSummonLevel(eSummonType::weapon);
        case 애장품소환레벨달성:
            return hasSummonLevel(eSummonType::cherish);
        case 집사소환레벨달성:
            return hasSummonLevel(eSummonType::ruzaz);
        case 집사장신구소환레벨달성:
            return hasSummonLevel(eSummonType::ruzaz_equipment);
        case 캐릭터소환레벨달성:
            return hasSummonLevel(eSummonType::player);
        case 무기특정등급최초획득:
            return hasGear(eEquipSlotType::weapon);
        case 애장품특정등급최초획득:
            return hasGear(eEquipSlotType::cherish);
        case 집사장신구특정등급최초획득:
            return Exists(user.ruzazEquipmentInfos, isAccessory);
        default:
            return false;
    }
}

Shared<BillingView> OpenNext(Caller& caller) {
    for (auto& row : TableMgr::GetAllList<tc_time_package>()) {
        // A held record rules its product out even after its time has passed, so an offer doesn't
        // open twice. Only the first match in the table's order opens; others that the player has
        // earned wait for later calls.
        if (FindHeld<BillingView>(caller.user, row->PRODUCT_ID)) continue;
        if (!HasReached(caller.user, row->ACTION_TYPE, row->CONDITION)) continue;
        auto offer = HeldOrNew<BillingView>(caller.user, row->PRODUCT_ID);
        offer->view_end_date = caller.realm.Now() + row->EXPIRE_HOUR * hour;
        return offer;
    }
    return nullptr;
}

// ---- Packages ----

static const Hook<Replying<QuestRewardRes>> openRetention{[](Caller& caller, const Replying<QuestRewardRes>&) {
    auto& start = caller.user.billingInfo.retention_package_free_start_time;
    // A start time of 0 means not opened yet, so later rewards don't move the start.
    if (!start && HasReachedStep(caller, "retention_package_open_mainquest_step")) start = caller.realm.Now();
}};

// If the player doesn't buy the piggy bank in time, it starts again empty. The next level only begins after the time of
// the last one has passed.
static void FillPiggyBank(Caller& caller) {
    auto& bank = caller.user.billingInfo.hiddenBMInfo;
    auto level = TableMgr::Get<tc_hidden_stage_bm>(bank.package_lv);
    if (!level || caller.user.userStageInfo.clear_stage_id < ConstOr0("hidden_package_open_stage")) return;
    if (int64_t now = caller.realm.Now(); now >= bank.end_date)
        bank = {bank.active_count + 1, 0, level->LEVEL, level->PRODUCT_ID,
                now + ConstOr0("hidden_package_hour") * hour};
    // The fight that starts a bank anew also counts in it: the count is set to 0 above and becomes
    // 1 here. A full bank, or one without a product, stays as it is.
    if (!bank.product_id.empty() && !level->IsFull(bank)) ++bank.condition_count;
}

static const Hook<Replying<BasicStageRewardRes>> fillPiggyBank{
    [](Caller& caller, const Replying<BasicStageRewardRes>& replying) {
        // The bank is filled before it is copied, so that the reply includes the fight it answers.
        FillPiggyBank(caller);
        replying.reply.hiddenBMInfo = std::make_shared<HiddenBMInfo>(caller.user.billingInfo.hiddenBMInfo);
    }};

static int64_t EndOfWeek(const Realm& realm) {
    auto today = realm.Today().Date();
    // The result is the start of the next Monday, never today. Differences of weekdays run from 0
    // to 6 days, so from a Wednesday it is 4 + 1 days away, from a Sunday 1 and from a Monday 7.
    auto monday = today + (std::chrono::Sunday - today.DayOfWeek()) + std::chrono::days(1);
    return monday.Since1970() / std::chrono::seconds(1);
}

static const Hook<NewDay> renewChoice{[](Caller& caller, const NewDay&) {
    auto& choice = caller.user.billingInfo.choicePackageInfo;
    int64_t now = caller.realm.Now();
    if (now >= choice.buy_end_date) choice = {.last_update_date = now, .buy_end_date = EndOfWeek(caller.realm)};
}};

static void RenewRelay(Caller& caller) {
    auto& relay = caller.user.relayPackageInfo;
    if (caller.realm.Now() < relay.buy_end_date) return;
    relay = {.last_update_date = caller.realm.Now(), .buy_end_date = EndOfWeek(caller.realm)};
    std::map<int, std::vector<int>> packages;
    for (auto& row : TableMgr::GetAllList<tc_relay_package>()) packages[row->STEP].push_back(row->INDEX);
    // Each step gets one of its packages, all with the same weight. The map sorts the steps, so
    // the list is in ascending order of steps.
    for (auto& [step, indexes] : packages) relay.packages.push_back(caller.realm.Draw(indexes, [](int) { return 1; }));
}

static void Recommend(UserInfo& user) {
    // The list is built anew at each login, so products that have sold out since the last one drop
    // out.
    user.recommend_package.clear();
    for (auto& product : TableMgr::GetAllList<tc_shop_billing>()) {
        if (product->RECOMMEND > 0 && !product->IsSoldOut(user.buyLimitInfos))
            user.recommend_package.push_back(product->PRODUCT_ID);
    }
}

static const Hook<Replying<LoginRes<UserInfo>>> renewAtLogin{[](Caller& caller, const Replying<LoginRes<UserInfo>>&) {
    RenewRelay(caller);
    Recommend(caller.user);
}};

}  // namespace Offers
