// The game's screens before a player who owns everything, on a server whose rankings are full. Figures are the processor
// time of the game's thread in the slowest frame of what is measured. The fight stands still: it has its own budget.
#include "benchmarks/Budget.h"
#include "benchmarks/Game.h"
#include "engine/ui/Image.h"
#include "engine/ui/Input.h"
#include "game/ui/social/chat/SignalR.h"

namespace {

struct Screen {
    const char* name;
    // What the player taps to get there from the lobby.
    std::vector<const char*> taps;
};
const Screen screens[] = {
    {"butlers", {"btn_player", "tab_ruzaz"}},
    {"weapons", {"btn_inventory"}},
    {"artifacts", {"btn_inventory", "tab_artifact"}},
    {"puzzle", {"btn_inventory", "tab_puzzle"}},
    {"account", {"btn_growth", "tab_level"}},
    {"promotion", {"btn_growth", "tab_promotion"}},
    {"space-police", {"btn_growth", "tab_space_police"}},
    {"summon", {"btn_summon"}},
    {"rate-up", {"btn_summon", "tab_rate_up"}},
    {"modes", {"btn_contents"}},
    {"stages", {"btn_stage_list"}},
    {"profile", {"btn_user_info"}},
    {"quests", {"btn_quest"}},
    {"mail", {"btn_mail"}},
    {"attendance", {"btn_attendance"}},
    {"notices", {"btn_notice"}},
    {"expedition", {"btn_expedition"}},
    {"stickers", {"btn_sticker"}},
    {"settings", {"btn_setting"}},
    {"shop", {"btn_shop"}},
    {"shop-packages", {"btn_shop", "tab_daily"}},
    {"shop-goods", {"btn_shop", "tab_goods"}},
    {"buffs", {"btn_ad_buff"}},
    {"relay-offer", {"btn_relay_package"}},
    {"choice-offer", {"btn_choice_package"}},
    {"first-purchase", {"btn_first_billing"}},
    {"season-pass", {"btn_season_pass", "tab_stage"}},
    {"roulette", {"btn_roulette"}},
    {"event-board", {"btn_event"}},
    {"event-draw", {"btn_event", "tab_summon"}},
    {"event-words", {"btn_event", "tab_alphabet"}},
    {"event-treasure", {"btn_event", "tab_treasure"}},
    {"event-cards", {"btn_event", "tab_card"}},
    {"ranking", {"btn_ranking"}},
    {"newbie-ranking", {"btn_newbie_ranking"}},
    {"special-ranking", {"btn_special_ranking"}},
    {"arena", {"btn_pvp"}},
    {"season", {"btn_season_rank"}},
    {"clan", {"btn_clan"}},
    {"clan-ranking", {"btn_clan", "tab_ranking"}},
    {"clan-raid", {"btn_clan", "tab_raid"}},
    {"chat", {"btn_chat"}},
};

// A frame that takes longer than this is dropped.
constexpr double framePeriod = 1e9 / 60;
// Until nothing fades any more.
constexpr int framesToSettle = 20;

double Nanoseconds(const auto& work) {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e9 + double(time.tv_nsec);
    };
    double start = now();
    work();
    return now() - start;
}

double Median(int count, const auto& measure) {
    std::vector<double> times;
    while (count-- > 0) times.push_back(measure());
    std::ranges::sort(times);
    return times[times.size() / 2];
}

struct Cost {
    double logic = 0;  // with the replies that have come and the pictures that are unpacked, but without drawing
    double whole = 0;

    void KeepSlowest(Cost other) { logic = std::max(logic, other.logic), whole = std::max(whole, other.whole); }
};

// The game just after its login, with only the lobby's pictures unpacked.
class Client {
public:
    Client() {
        game.engine.world.OnPhase(Phase::Input, [this] {
            if (mLift) std::exchange(mLift, nullptr)();
        });
        game.engine.world.clock.timeScale = 0;
        Settle();
        draws = true;
        Frame();
    }

    Cost Open(const Screen& screen) {
        if (!Hand::Find(screen.taps.front())) Tap("btn_menu");
        Cost cost;
        for (const char* name : screen.taps) cost.KeepSlowest(Tap(name));
        if (AppManager::I().GetActiveUICount() == 0) throw std::runtime_error("no screen has opened");
        return cost;
    }
    void Close() {
        AppManager::I().CloseAllUI();
        Settle();
    }

    Cost Frame() {
        HttpClient& http = *game.engine.http;
        Cost cost;
        while (http.Pending() > 0) cost.logic += Nanoseconds([&] { http.Poll(std::chrono::milliseconds(5)); });
        cost.logic += Nanoseconds([&] { game.engine.Step(1 / 60.); });
        cost.logic += UnpackShownPictures();
        cost.whole = cost.logic + (draws ? Nanoseconds([&] { game.Draw(); }) : 0);
        return cost;
    }

    Game game{{.isGrown = true}};
    bool draws = false;

private:
    Cost Tap(const char* name) {
        auto pixel = Hand::Find(name);
        if (!pixel) throw std::runtime_error(fmt::format("{} can't be tapped", name));
        Input::I().Press(0, *pixel);
        Cost cost = Frame();
        mLift = [pixel] { Input::I().Release(0, *pixel); };
        cost.KeepSlowest(Frame());
        cost.KeepSlowest(Settle());
        return cost;
    }

    Cost Settle() {
        Cost cost;
        for (int frame = 0; frame < framesToSettle; ++frame) cost.KeepSlowest(Frame());
        return cost;
    }

    // Drawing would do this, but it belongs to the cost of opening a screen.
    static double UnpackShownPictures() {
        std::vector<const Texture*> shown;
        for (Canvas* canvas : Canvas::Shown()) {
            for (Image* image : canvas->Host().GetAllBelow<Image>()) {
                if (auto& sprite = image->instead ? image->instead : image->sprite)
                    shown.push_back(sprite->texture.get());
            }
        }
        return Nanoseconds([&] {
            for (const Texture* texture : shown) texture->ToDraw();
        });
    }

    // Takes the finger off at the beginning of the next frame, which is when the game looks at its input.
    std::function<void()> mLift;
};

void MeasureScreen(benchmark::State& state, const Screen& screen) {
    Client client;
    Cost first = client.Open(screen);
    SetFigure(state, "first", first.logic, 8e6);
    SetFigure(state, "first, drawn", first.whole, framePeriod);
    client.draws = false;
    auto openAgain = [&] {
        client.Close();
        return client.Open(screen).logic;
    };
    SetFigure(state, "again", Median(9, openAgain), 1e6);
    auto redraw = [&] {
        UserState::MarkChanged();
        return client.Frame().logic;
    };
    SetFigure(state, "redraw", Median(99, redraw), 1e6);
}

// Twenty lines a second arrive in the open chat, while the fight goes on.
void MeasureBusyChat(benchmark::State& state) {
    Client client;
    client.Open({"chat", {"btn_chat"}});
    client.game.engine.world.clock.timeScale = 1;
    std::string line;
    Cost cost;
    for (int number = 0; number < crowdSize; ++number) {
        line = fmt::format("{}번째 줄입니다. This line is long enough to wrap.", number);
        SayInChat(client.game.Server(), number, line);
        for (int frame = 0; frame < 3; ++frame) cost.KeepSlowest(client.Frame());
    }
    client.game.Play(1);
    if (SignalR::Find()->Channel(eChatType::global).NonBlocked().back()->msg != line)
        throw std::runtime_error("the last line hasn't arrived");
    SetFigure(state, "drawn", cost.whole, framePeriod);
}

// Each needs a client of its own, whose start takes far longer than what is measured.
void Register(const std::string& name, std::function<void(benchmark::State&)> measure) {
    auto once = [measure](benchmark::State& state) {
        try {
            for (auto _ : state) measure(state);
        } catch (const std::exception& error) {
            state.SkipWithError(error.what());
        }
    };
    benchmark::RegisterBenchmark(("Screen/" + name).c_str(), once)->Iterations(1);
}

[[maybe_unused]] const bool registered = [] {
    for (auto& screen : screens) Register(screen.name, [&](benchmark::State& state) { MeasureScreen(state, screen); });
    Register("busy-chat", MeasureBusyChat);
    return true;
}();

}  // namespace
