// Runs the benchmarks and prints each figure beside its budget. It never fails a build: machines differ, ratios tell.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {

std::string Readable(double nanoseconds) {
    if (nanoseconds < 1e3) return fmt::format("{:.0f} ns", nanoseconds);
    if (nanoseconds < 1e6) return fmt::format("{:.1f} us", nanoseconds / 1e3);
    return fmt::format("{:.2f} ms", nanoseconds / 1e6);
}

// Prints one line for a run, or one for each figure that the run has set. The counters of a run
// decide its form: budget_mb means memory, figure_ns/ means named figures, and otherwise it is the
// time of an iteration.
class BudgetReporter : public benchmark::BenchmarkReporter {
public:
    // Returning false would keep the library from running the benchmarks.
    bool ReportContext(const Context&) override {
        fmt::print("{:<52}{:>12}{:>12}{:>9}\n", "", "measured", "budget", "used");
        return true;
    }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (auto& run : runs) Report(run);
        // Shows each result as soon as it is there, even when the output goes to a pipe or a file.
        std::fflush(stdout);
    }

private:
    static void Report(const Run& run) {
        const std::string name = run.benchmark_name();
        // Errors come first, since a run that stopped early may lack the counters that the code
        // below takes for granted.
        if (std::string error = ErrorOf(run); !error.empty()) return fmt::print("{:<52}{}\n", name, error);
        if (run.counters.contains("budget_mb")) {
            // Both counters must be set together, as at() throws for a missing one.
            double used = run.counters.at("used_mb"), allowed = run.counters.at("budget_mb");
            return fmt::print("{:<52}{:>9.2f} MB{:>9.2f} MB{:>8.0f}%\n", name, used, allowed, used / allowed * 100);
        }
        if (ReportFigures(run)) return;
        // The accumulated time is in seconds over all iterations: 0.5 s in 1000 iterations gives
        // 500,000 ns. The max avoids a division by zero.
        double time = run.real_accumulated_time / double(std::max<int64_t>(run.iterations, 1)) * 1e9;
        auto budget = run.counters.find("budget_ns");
        PrintTime(name, time, budget == run.counters.end() ? 0 : budget->second.value);
    }

    // What a benchmark passed to SkipWithError, or nothing. Google Benchmark 1.8 has renamed the member.
    static std::string ErrorOf(const auto& run) {
        // The parameter is auto so that this is a template; only then is the branch with the
        // missing member dropped instead of failing to compile.
        if constexpr (requires { run.skip_message; })
            return run.skip_message;
        else
            return run.error_message;
    }

    // False when the run has set none.
    static bool ReportFigures(const Run& run) {
        // Figures and budgets pair up by the rest of their names: "figure_ns/load" needs a
        // "budget_ns/load", or at() throws.
        constexpr std::string_view prefix = "figure_ns/";
        bool hasFigures = false;
        for (auto& [key, time] : run.counters) {
            if (!key.starts_with(prefix)) continue;
            std::string figure = key.substr(prefix.size());
            PrintTime(run.run_name.function_name + ": " + figure, time, run.counters.at("budget_ns/" + figure));
            hasFigures = true;
        }
        return hasFigures;
    }

    // A budget of 0 stands for none and leaves the last two columns empty. With one, 200 ms of 250
    // ms shows as 80%.
    static void PrintTime(const std::string& name, double time, double budget) {
        fmt::print("{:<52}{:>12}", name, Readable(time));
        if (budget > 0) fmt::print("{:>12}{:>8.0f}%", Readable(budget), time / budget * 100);
        fmt::print("\n");
    }
};

}  // namespace

int main(int count, char** arguments) {
    // Initialize takes the library's own flags out of the arguments, so whatever remains is
    // unknown and ends the program with 2.
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 2;
    BudgetReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
}
