// Asking all badges once, as after every change of the player's state. The dearest player owns everything and has
// nothing waiting, so that no question ends early.
#include "benchmarks/Budget.h"
#include "benchmarks/RichPlayer.h"
#include "engine/Engine.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Tables.h"

namespace {

void AskAllBadges(benchmark::State& state) {
    Engine engine({.content = "build/content",
                   .data = std::filesystem::temp_directory_path() / "badge-benchmark",
                   .window = false});
    LoadTables("build/content");
    MakeRich(*(UserDataManager::I().userInfo = std::make_shared<UserInfoClient>()));
    for (auto _ : state) benchmark::DoNotOptimize(PipmarkRules::AskAll({}));
    SetBudget(state, 150'000);
}
BENCHMARK(AskAllBadges);

}  // namespace
