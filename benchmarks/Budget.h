// How a benchmark states what one iteration may cost; the report shows the measured time as a ratio to it.
#pragma once

#include <benchmark/benchmark.h>

inline void SetBudget(benchmark::State& state, double nanoseconds) {
    state.counters["budget_ns"] = nanoseconds;
}

// For one that takes several times itself. Each gets a line of its own in the report.
inline void SetFigure(benchmark::State& state, const std::string& name, double nanoseconds, double budgetNanoseconds) {
    state.counters["figure_ns/" + name] = nanoseconds;
    state.counters["budget_ns/" + name] = budgetNanoseconds;
}

// For one that measures memory in place of time.
inline void SetMemory(benchmark::State& state, double usedMegabytes, double budgetMegabytes) {
    state.counters["used_mb"] = usedMegabytes;
    state.counters["budget_mb"] = budgetMegabytes;
}
