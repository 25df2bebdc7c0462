// The most memory that the client holds while a grown player visits every screen and mode. The client runs as a process
// of its own and draws, and the system tells its peak.
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "benchmarks/Budget.h"

namespace {

namespace fs = std::filesystem;

// The peak so far of the process that this one has started; nothing when there is none.
std::optional<double> PeakMegabytesOfChild(pid_t parent) {
    pid_t child = 0;
    std::ifstream(fmt::format("/proc/{0}/task/{0}/children", parent)) >> child;
    std::ifstream status(fmt::format("/proc/{}/status", child));
    for (std::string word; status >> word;) {
        if (double kilobytes = 0; word == "VmHWM:" && status >> kilobytes) return kilobytes / 1024;
    }
    return {};
}

void PeakMemory(benchmark::State& state, const char* size, double budgetMegabytes) {
    const fs::path folder = fs::temp_directory_path() / "memory-benchmark";
    fs::remove_all(folder);
    fs::create_directories(folder);
    // The server starts the client. Dice and date are those that the steps were written for.
    std::string command = fmt::format(
        "p=$PWD both='--seed 1 --date 2025-03-04T09:00' && cd '{}' && "
        R"(exec "$p/build/release/game-server" $both --qa --content "$p/build/content" --data server -- )"
        R"("$p/build/release/client" $both --content "$p/build/content" --data data --headless --draw 10 --size {} )"
        R"(--play "$p/tests/play/everything.txt" >log.txt 2>&1)",
        folder.string(), size);
    const char* arguments[] = {"sh", "-c", command.c_str(), nullptr};
    for (auto _ : state) {
        pid_t server = 0;
        int status = posix_spawnp(&server, "sh", nullptr, nullptr, const_cast<char**>(arguments), environ);
        double peak = 0;
        while (status == 0 && waitpid(server, &status, WNOHANG) == 0) {
            peak = PeakMegabytesOfChild(server).value_or(peak);
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        if (status != 0 || peak == 0) {
            state.SkipWithError(fmt::format("the run has failed; see {}/log.txt", folder.string()).c_str());
            return;
        }
        SetMemory(state, peak, budgetMegabytes);
    }
    fs::remove_all(folder);
}
BENCHMARK_CAPTURE(PeakMemory, 1280x720, "1280x720", 200)->Iterations(1);
BENCHMARK_CAPTURE(PeakMemory, 1920x1080, "1920x1080", 280)->Iterations(1);

}  // namespace
