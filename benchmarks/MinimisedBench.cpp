// What the game costs while nobody sees its window: the processor time of all threads for each second of real time. The
// window lies on SDL's dummy screen, which can't minimise it, so it is hidden instead; the engine treats both alike.
#include <SDL.h>

#include "benchmarks/Budget.h"
#include "benchmarks/Game.h"

namespace {

constexpr int seconds = 15;

Task<double> CostOfASecond() {
    std::clock_t start = std::clock();
    co_await RealDelay(seconds * 1000);
    co_return double(std::clock() - start) / CLOCKS_PER_SEC * 1e9 / seconds;
}

Task<> Compare(benchmark::State* state, SDL_Window* window) {
    double shown = co_await CostOfASecond();
    SDL_HideWindow(window);
    double hidden = co_await CostOfASecond();
    SetFigure(*state, "a second, against a fifth of shown", hidden, shown / 5);
    Engine::I().Quit();
}

// The engine keeps its window to itself. SDL numbers its windows from 1.
SDL_Window* OpenedWindow() {
    for (Uint32 id = 1; id < 1000; ++id) {
        if (SDL_Window* window = SDL_GetWindowFromID(id)) return window;
    }
    throw std::runtime_error("no window is open");
}

void Minimised(benchmark::State& state) {
    SDL_setenv("SDL_VIDEODRIVER", "dummy", true);
    SDL_setenv("SDL_AUDIODRIVER", "dummy", true);
    Game game({.hasWindow = true});
    game.SkipFirstQuests();
    game.Play(10);
    for (auto _ : state) {
        game.scope.Run(Compare(&state, OpenedWindow()));
        game.engine.Run();
    }
}
BENCHMARK(Minimised)->Iterations(1);

}  // namespace
