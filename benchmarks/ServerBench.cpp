// The local server with thirty neighbours and a hundred more accounts: the commonest call, and those that look at
// everybody. The caller is the most advanced neighbour, whose account is the largest to store.
#include "benchmarks/Budget.h"
#include "game/records/calls/ClanCalls.h"
#include "game/records/calls/RankCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/records/calls/SummonCalls.h"
#include "server/Calls.h"
#include "server/Tables.h"
#include "server/social/Neighbours.h"
#include "tests/support/TempFolder.h"

namespace {

// In nanoseconds: 5 ms for a call.
constexpr double kCallBudget = 5e6;

// Measures a call from the request's text to the reply's text, so the JSON work on the server's
// side counts while writing the request doesn't. The request comes by value, and the session set
// below stays within this run.
template <class Req>
void ServerAnswers(benchmark::State& state, Req request) {
    LoadTables("build/content");
    // Declared before the realm that lives in it, and so destroyed after it.
    TempFolder folder;
    Realm realm(folder.Path());
    GrowNeighbours(realm);
    // Powers run from 1 for player0 to 100 for player99, so no two of these accounts tie in the
    // ranking.
    for (int i = 0; i < 100; ++i) realm.CreateAccount(fmt::format("player{}", i)).user->total_power = i + 1;
    Caller caller(realm, *realm.FindAccount(NeighbourId(1)));
    // Enough that the summons, repeated in each pass, don't run out of diamonds.
    caller.Grant(eSubTypeResource::diamond, INT64_MAX);
    // The same stage that the StageReward request below names.
    caller.user.userStageInfo.cur_stage_id = 200;
    realm.StartSession(caller.account);
    // Stores the accounts made above before the timing starts.
    realm.database.Save();

    // Requests without a clientVer skip this at compile time.
    if constexpr (requires { request.clientVer; }) request.clientVer.buildType = eAppBuildType::QA_AOS;
    request.session_id = caller.user.session_id;
    std::string json = ToJson(request), reply;
    for (auto _ : state) reply = *Calls::Answer(realm, Req::path, json);
    // Checked after the loop to keep the parsing out of the figure; it is the last reply that is
    // judged.
    if (FromJson<DefaultRes>(reply).result != eResult::success) state.SkipWithError("the call was refused");
    SetBudget(state, kCallBudget);
}

BENCHMARK_CAPTURE(ServerAnswers, StageReward, BasicStageRewardReq{.stage_tid = 200, .clear = true})
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswers, HundredSummons, BuySummonReq{.summonCount = 100})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswers, Ranking, RankListReq{.type = eRankType::power, .num = 100})
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswers, Arena, GetPvpInfoReq{})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswers, Clans, ClanListReq{})->Unit(benchmark::kMillisecond);

}  // namespace
