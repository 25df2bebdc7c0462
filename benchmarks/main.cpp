// Runs the benchmarks and prints each figure beside its budget. It never fails a build: machines differ, ratios tell.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {

std::string Readable(double nanoseconds) {
    if (nanoseconds < 1e3) return fmt::format("{:.0f} ns", nanoseconds);
    if (nanoseconds < 1e6) return fmt::format("{:.1f} us", nanoseconds / 1e3);
    return fmt::format("{:.2f} ms", nanoseconds / 1e6);
}

class BudgetReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override {
        fmt::print("{:<52}{:>12}{:>12}{:>9}\n", "", "measured", "budget", "used");
        return true;
    }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (auto& run : runs) {
            if (run.error_occurred) {
                fmt::print("{:<52}{}\n", run.benchmark_name(), run.error_message);
                continue;
            }
            double time = run.real_accumulated_time / double(std::max<int64_t>(run.iterations, 1)) * 1e9;
            if (run.counters.contains("budget_mb")) {
                double used = run.counters.at("used_mb"), allowed = run.counters.at("budget_mb");
                fmt::print("{:<52}{:>9.2f} MB{:>9.2f} MB{:>8.0f}%\n", run.benchmark_name(), used, allowed,
                           used / allowed * 100);
                continue;
            }
            auto budget = run.counters.find("budget_ns");
            fmt::print("{:<52}{:>12}", run.benchmark_name(), Readable(time));
            if (budget != run.counters.end()) {
                fmt::print("{:>12}{:>8.0f}%", Readable(budget->second), time / budget->second * 100);
            }
            fmt::print("\n");
            std::fflush(stdout);
        }
    }
};

}  // namespace

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 2;
    BudgetReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
}
