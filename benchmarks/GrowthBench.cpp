// The dearest screens of growth before a player who owns everything: opening one for the first time, opening it again,
// and drawing it anew after his state has changed. Each figure is the whole frame in which that happens, without pixels.
#include "benchmarks/Budget.h"
#include "benchmarks/Game.h"
#include "benchmarks/RichPlayer.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"
#include "game/userdata/client/UserState.h"

namespace {

struct Page {
    const char* name;
    const char* screen;
    int tab;
};
constexpr Page pages[] = {
    {"butlers", "Player/RES/Bundle/PlayerPopup", 4},         {"weapons", "Inventory/RES/Bundle/InventoryPopup", 0},
    {"artifacts", "Inventory/RES/Bundle/InventoryPopup", 3}, {"account", "Growth/RES/Bundle/GrowthPopup", 1},
    {"promotion", "Growth/RES/Bundle/GrowthPopup", 2},
};

// The game just after its login, with no more pictures read than that takes.
class Client {
public:
    Client() {
        MakeRich(*UserDataManager::I().userInfo);
        UserState::MarkChanged();
        mGame.Play(3);
    }

    void Open(const Page& page) {
        mScreen = AppManager::I().OpenUI(std::string("01_Contents/UI/") + page.screen);
        mScreen->Host().Call("Shortcut", std::to_string(page.tab));
        Frame();
    }
    void Close() {
        mScreen->CloseUI();
        Settle();
    }
    void Frame() { mGame.engine.Step(1 / 60.); }
    // Until nothing fades any more.
    void Settle() {
        for (int frame = 0; frame < 30; ++frame) Frame();
    }

private:
    Game mGame;
    UIBase* mScreen = nullptr;
};

void OpenFirst(benchmark::State& state, Page page) {
    std::optional<Client> client;
    for (auto _ : state) {
        state.PauseTiming();
        client.emplace();
        state.ResumeTiming();
        client->Open(page);
    }
    SetBudget(state, 8'000'000);
}

void OpenAgain(benchmark::State& state, Page page) {
    Client client;
    client.Open(page);
    for (auto _ : state) {
        state.PauseTiming();
        client.Close();
        state.ResumeTiming();
        client.Open(page);
    }
    SetBudget(state, 1'000'000);
}

void Redraw(benchmark::State& state, Page page) {
    Client client;
    client.Open(page);
    client.Settle();
    for (auto _ : state) {
        UserState::MarkChanged();
        client.Frame();
    }
    SetBudget(state, 1'000'000);
}

[[maybe_unused]] const bool registered = [] {
    for (auto& page : pages) {
        auto add = [&](const char* what, auto measure) {
            return benchmark::RegisterBenchmark(fmt::format("Growth/{}/{}", page.name, what).c_str(), measure, page);
        };
        // Starting a client and letting a screen fade take far longer than what is measured.
        add("OpenFirst", OpenFirst)->Iterations(5);
        add("OpenAgain", OpenAgain)->Iterations(100);
        add("Redraw", Redraw);
    }
    return true;
}();

}  // namespace
