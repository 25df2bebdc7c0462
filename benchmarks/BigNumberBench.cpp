// Big numbers in a fight. A busy fight deals 5000 hits a second; their arithmetic may take 1 % of a core, so 2 us a hit.
#include "benchmarks/Budget.h"
#include "game/util/UtilBigInteger.h"

namespace {

constexpr double kHitBudget = 2000;

BigInteger PowerOfTen(int64_t exponent) {
    return UtilBigInteger::BIntPow(10, static_cast<int>(exponent));
}

// The dearest hit there is: a skill with every bonus and all eight critical tiers, which lowers the hit points.
void DealHit(benchmark::State& state) {
    BigInteger attack = PowerOfTen(state.range(0)) * 3;
    BigInteger maxHp = attack * 1'000'000'000'000;
    BigInteger hp = maxHp;
    for (auto _ : state) {
        BigInteger damage = attack * 250'000 * 130'000 / 10'000'000'000;
        damage = damage * 112'000 * 104'000 / 10'000'000'000;
        BigInteger unit = 1;
        for (int tier = 0; tier < 8; ++tier) {
            damage *= 150'000;
            unit *= 100'000;
        }
        damage = UtilBigInteger::BigIntegerMultiplyByFloat(damage / unit, 0.75f, 1000);
        hp -= damage;
        if (hp < 1) hp = maxHp;
        benchmark::DoNotOptimize(UtilBigInteger::BitintegerDivide(maxHp, hp));
    }
    SetBudget(state, kHitBudget);
}
BENCHMARK(DealHit)->ArgName("digits")->Arg(5)->Arg(15)->Arg(40)->Arg(100);

// The number that floats up from a hit.
void ShowAmount(benchmark::State& state) {
    BigInteger amount = PowerOfTen(state.range(0)) * 3;
    for (auto _ : state) benchmark::DoNotOptimize(UtilBigInteger::BigIntegerToString(amount, 2));
    SetBudget(state, kHitBudget);
}
BENCHMARK(ShowAmount)->ArgName("digits")->Arg(5)->Arg(15)->Arg(40)->Arg(100);

}  // namespace
