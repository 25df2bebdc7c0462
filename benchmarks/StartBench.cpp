// From the start of the program to the login scene for a player who has everything downloaded. The splash fades in and
// out meanwhile, in game time; that isn't counted.
#include "benchmarks/Budget.h"
#include "engine/Engine.h"
#include "engine/device/Files.h"
#include "engine/device/Settings.h"
#include "engine/net/Http.h"
#include "engine/net/HttpServer.h"
#include "game/boot/LoginSceneManager.h"
#include "game/boot/PatchSceneManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/net/NetworkMgr.h"
#include "game/tables/TableMgr.h"
#include "server/LocalServer.h"
#include "server/Realm.h"

namespace {

const std::filesystem::path folder = std::filesystem::temp_directory_path() / "start-benchmark";

Task<bool> Agree(int64_t) {
    co_return true;
}

// Starts the game, signs in at once, and ends with the list of servers on the screen.
void Start() {
    TableMgr::Clear();
    Engine engine({.title = "Benchmark", .content = "build/content", .data = folder / "player", .window = false});
    engine.settings->SetInt("agreement", 1);
    engine.world.LoadScene("Splash", LoadMode::Single);
    while (!engine.world.Find<SelectServer>()) {
        if (engine.world.clock.RealNow() > 60) throw std::runtime_error("the game doesn't get to the login");
        engine.Step(engine.http->Pending() ? 0 : 1 / 60.);
        engine.http->Poll();
        if (ResourceMgr::Exists()) ResourceMgr::I().askDownload = Agree;
        if (auto* scene = engine.world.Find<PatchSceneManager>()) scene->OnClickLoginDev();
    }
    benchmark::DoNotOptimize(engine.Picture());
}

void StartToLogin(benchmark::State& state) {
    std::filesystem::remove_all(folder);
    LocalServer server(folder / "server", "build/content");
    server.With([](Realm& realm) { realm.operation.config.isQA = true; });  // lets a typed account sign in
    HttpServer http([&](const HttpServer::Request& request) { return server.Answer(request); }, {});
    AppVersion::server = fmt::format("http://127.0.0.1:{}", http.Port());
    NetworkMgr::firstConnectMasterServerURL.clear();
    Start();  // downloads
    for (auto _ : state) Start();
    SetBudget(state, 2.5e9);
    std::filesystem::remove_all(folder);
}
BENCHMARK(StartToLogin)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
