// Combining butlers and accessories, which works the same for both: a set of unlocked copies of one tier gives one
// random copy of that tier or, with luck, of the next.
#include "game/records/calls/GearCalls.h"
#include "game/tables/BoxTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "server/Calls.h"

namespace {

struct Butlers {
    using Record = RuzazInfo;
    using Table = tc_ruzaz;
    using Chances = tc_ruzaz_combine;
    static constexpr auto copiesKey = "combine_ruzaz_count";
    static constexpr auto action = eQuestActionType::집사합성하기;
    static constexpr auto missing = eResult::not_have_ruzaz;
    static constexpr auto tooFew = eResult::not_enough_ruzaz;
    static constexpr auto mixedTiers = eResult::different_tier_ruzaz;
    static auto& ChangedIn(auto& reply) { return reply.ruzazInfos; }
};

struct Accessories {
    using Record = RuzazEquipmentInfo;
    using Table = tc_ruzaz_equipment;
    using Chances = tc_ruzaz_equipment_combine;
    static constexpr auto copiesKey = "combine_ruzaz_equipment_count";
    static constexpr auto action = eQuestActionType::집사장신구합성하기;
    static constexpr auto missing = eResult::not_have_ruzaz_equipment;
    static constexpr auto tooFew = eResult::not_enough_ruzaz_equipment;
    static constexpr auto mixedTiers = eResult::different_tier_ruzaz_equipment;
    static auto& ChangedIn(auto& reply) { return reply.ruzazEquipmentInfos; }
};

// How many of `tries` succeed. This is one roll instead of many, since a player may combine millions of copies at once.
int64_t Hits(Realm& realm, int64_t tries, int64_t chance, int64_t outOf) {
    if (chance <= 0 || tries == 0) return 0;
    if (chance >= outOf) return tries;
    return std::binomial_distribution<int64_t>(tries, double(chance) / double(outOf))(realm.dice);
}

// Carries out the combinations of one call and collects the results for its reply.
template <class Kind>
class Combining {
    using Record = typename Kind::Record;

public:
    explicit Combining(Caller& caller) : mCaller(caller) {}

    // Combines exactly these copies, which must make up one set.
    void Take(const std::vector<int>& materials) {
        Require(std::ssize(materials) == mSetSize, eResult::invalid_request);
        int tier = TierOf(materials.front());
        for (int tid : materials) {
            auto record = Require(FindHeld<Record>(mCaller.user, tid), Kind::missing);
            Require(TierOf(tid) == tier, Kind::mixedTiers);
            Require(!record->Lock, eResult::invalid_request);
            Require(record->count-- > 0, Kind::tooFew);
            Mention(changed, record);
        }
        Roll(tier, 1);
    }

    // Combines all complete sets of a tier. Returns false if there is none.
    bool TakeAll(int tier) {
        Records<Record> unlocked;
        int64_t copies = 0;
        for (auto& record : Held<Record>::In(mCaller.user)) {
            if (record->Lock || record->count == 0 || TierOf(record->tid) != tier) continue;
            unlocked.push_back(record);
            copies += record->count;
        }
        int64_t sets = copies / mSetSize;
        if (sets == 0) return false;
        int64_t needed = sets * mSetSize;
        for (auto& record : unlocked) {
            int64_t taken = std::min(needed, record->count);
            record->count -= taken;
            needed -= taken;
            Mention(changed, record);
        }
        Roll(tier, sets);
        return true;
    }

    Records<Record> changed;
    Records<Record> results;  // the records of what was gained, with the new copies
    std::vector<int> firsts;
    // For each tier from 1, how many combinations gave the next tier and how many didn't.
    std::vector<int> success = std::vector<int>(Const::MAX_TIER), failed = success;

private:
    static int TierOf(int tid) { return Row<typename Kind::Table>(tid).TIER; }

    void Roll(int tier, int64_t sets) {
        auto& row = Row<typename Kind::Chances>(tier);
        int64_t risen = Hits(mCaller.realm, sets, row.PROB, Const::DEFAULT_TENTHOUSANTH_PROB);
        Open(row.RANDOMBOX_1, sets - risen);
        Open(row.RANDOMBOX_2, risen);
        auto tally = [](int& sum, int64_t more) { sum = int(std::min<int64_t>(sum + more, INT_MAX)); };
        tally(success.at(size_t(tier - 1)), risen);
        tally(failed.at(size_t(tier - 1)), sets - risen);
        mCaller.Count(Kind::action, sets);
    }

    // Distributes `draws` among the contents of a random box by their weights.
    void Open(int box_tid, int64_t draws) {
        auto contents = TableMgr::GetList<tc_randombox>(box_tid);
        int64_t weights = 0;
        for (auto& row : contents) weights += row->PROB;
        for (auto& row : contents) {
            int64_t hits = Hits(mCaller.realm, draws, row->PROB, weights);
            if (hits > 0) Gain(*row, hits);
            draws -= hits;
            weights -= row->PROB;
        }
        Require(draws == 0, eResult::invalid_data);
    }

    // Each result is one copy, whatever the box says. So every combination reduces the number of copies.
    void Gain(const tc_randombox& content, int64_t copies) {
        int tid = content.REWARD_SUB_TYPE;
        if (!FindHeld<Record>(mCaller.user, tid)) firsts.push_back(tid);
        mCaller.Grant(RewardInfo{content.REWARD_TYPE, tid, copies});
        Mention(changed, Require(FindHeld<Record>(mCaller.user, tid), eResult::invalid_data));
        FindOrAdd(results, [&](auto& result) { return result->tid == tid; }, {.tid = tid})->count += copies;
    }

    Caller& mCaller;
    const int mSetSize = tc_const::Value(Kind::copiesKey);
};

template <class Kind, class Req, class Res>
Res CombineChosen(Caller& caller, const Req& request) {
    Combining<Kind> combining(caller);
    combining.Take(request.materials);
    Res reply;
    reply.reward_tid = combining.results.front()->tid;
    Kind::ChangedIn(reply) = combining.changed;
    return reply;
}

enum class Passes { One, UntilDone };

// With a single pass, tiers are combined from the highest down, so results are not combined again. Otherwise they are
// combined from the lowest up, results included.
template <class Kind, Passes passes, class Req, class Res>
Res CombineTiers(Caller& caller, const Req& request) {
    std::set<int> tiers(request.tier.begin(), request.tier.end());
    for (int tier : tiers) Require(tier >= 1 && tier <= Const::MAX_TIER, eResult::invalid_request);
    Combining<Kind> combining(caller);
    if constexpr (passes == Passes::One) {
        for (auto tier = tiers.rbegin(); tier != tiers.rend(); ++tier) combining.TakeAll(*tier);
    } else {
        for (int tier : tiers) {
            while (combining.TakeAll(tier)) {
            }
        }
    }
    Require(!combining.results.empty(), Kind::tooFew);
    Res reply;
    Kind::ChangedIn(reply) = combining.changed;
    reply.result_combine = combining.results;
    reply.success = combining.success;
    reply.failed = combining.failed;
    reply.newInfos = combining.firsts;
    return reply;
}

const Calls calls{
    CombineChosen<Butlers, CombineRuzazReq, CombineRuzazRes>,
    CombineTiers<Butlers, Passes::One, CombineOnceRuzazReq, CombineOnceRuzazRes>,
    CombineTiers<Butlers, Passes::UntilDone, CombineAllRuzazReq, CombineAllRuzazRes>,
    CombineChosen<Accessories, CombineRuzazEquipmentReq, CombineRuzazEquipmentRes>,
    CombineTiers<Accessories, Passes::One, CombineOnceRuzazEquipmentReq, CombineOnceRuzazEquipmentRes>,
    CombineTiers<Accessories, Passes::UntilDone, CombineAllRuzazEquipmentReq, CombineAllRuzazEquipmentRes>,
};

}  // namespace
