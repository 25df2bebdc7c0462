// All design tables together may take 250 ms to load: the player waits for them at every start.
#include "benchmarks/Budget.h"
#include "engine/math/BigInteger.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableCipher.h"
#include "game/tables/TableMgr.h"
#include "game/util/Enums.h"
#include "game/util/UserStatType.h"
#include "server/Tables.h"

namespace {

constexpr int tableCount = 112, rowCount = 50'000 / tableCount + 1;

// As wide as most tables are, with a column of every kind.
struct tc_usual {
    int TID = 0;
    int LEVEL = 0;
    eUserStatType STAT_TYPE{};
    eSubTypeResource COST_TYPE{};
    std::string NAME, DESC;
    float SPEED = 0;
    bool IS_OPEN = false;
    int64_t COST = 0;
    BigInteger HP, ATK;
    std::vector<int> REWARD_TYPE, REWARD_SUB_TYPE;
    std::vector<BigInteger> REWARD_VALUE;
    std::vector<float> STAT_VALUE;
    int ICON = 0;
    RECORD(tc_usual, TID, LEVEL, STAT_TYPE, COST_TYPE, NAME, DESC, SPEED, IS_OPEN, COST, HP, ATK, REWARD_TYPE,
           REWARD_SUB_TYPE, REWARD_VALUE, STAT_VALUE, ICON)
    TABLE_KEY(TID, LEVEL)
};

std::string UsualTable() {
    std::string csv =
        "TID,LEVEL,STAT_TYPE,COST_TYPE,NAME,DESC,SPEED,IS_OPEN,COST,HP,ATK,REWARD_TYPE,REWARD_SUB_TYPE,REWARD_VALUE,"
        "STAT_VALUE,ICON\n";
    for (int i = 0; i < rowCount; ++i) {
        csv += fmt::format(
            "{},{},{},gold,빛나는 검 {},\"공격력이 오르고, 적이 "
            "물러난다\",1.25,true,{},{}000000000000000000000,{},1;1;6,"
            "2;{};7,100;2000000000000000000000;3,0.5;1.25,{}\n",
            1000 + i, i % 100, i % 40, i, i * 1000, i + 1, i * 7, i, i % 50);
    }
    return csv;
}

// The game's own tables, out of their bundle and with all that is derived from them.
void LoadAllTables(benchmark::State& state) {
    for (auto _ : state) LoadTables("build/content");
    if (TableMgr::GetAllList<tc_const>().empty()) state.SkipWithError("the tables didn't load");
    TableMgr::Clear();
    SetBudget(state, 250e6);
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

// As many rows as the game may grow to.
void Load50000Rows(benchmark::State& state) {
    CryptoMgr::SetPrivateKey("0123456789abcdef");
    std::string secret = CryptoMgr::Encrypt(UsualTable());
    DesignTable table = TableMgr::Describe<tc_usual>(true);
    for (auto _ : state) {
        for (int i = 0; i < tableCount; ++i) {
            if (table.load(CryptoMgr::Decrypt(secret))) state.SkipWithError("the table has a fault");
        }
    }
    TableMgr::Clear();
    SetBudget(state, 250e6);
}
BENCHMARK(Load50000Rows)->Unit(benchmark::kMillisecond);

void FindRow(benchmark::State& state) {
    std::vector<tc_const> rows;
    for (int i = 0; i < 1000; ++i) rows.push_back({fmt::format("a_constant_{}", i / 10), i % 10, i});
    TableMgr::Put(std::move(rows));
    int index = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(TableMgr::Get<tc_const>("a_constant_77", index));
        index = (index + 1) % 10;
    }
    TableMgr::Clear();
    SetBudget(state, 50);
}
BENCHMARK(FindRow);

}  // namespace
